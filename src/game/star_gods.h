// The gods of the zodiac trials, in the order in which they are fought. The blurb tells a god's rule and how to meet
// it; the last line of the dialogue names the goal.
#pragma once
#include "game/zodiac.h"
#include <array>

static const std::array<StarGod, Zodiac::GODS> STAGES{{
    {"aries", "ARIES", "The Ram of the First Fire", "fire", {1.0f, 0.62f, 0.2f}, "♈", {"survive", 55},
     "Every 15 seconds I charge for 3, and your pieces race down with me. Keep your stack low, and let me run past.",
     {"I was the first star. Ask anyone who came late.", "I do not knock. I charge!", "Stand for 55 seconds. Go! Why are you not done yet?"},
     "You let me run past. Nobody lets me run past!"},
    {"taurus", "TAURUS", "The Bull of the Fixed Earth", "earth", {0.55f, 0.9f, 0.5f}, "♉", {"survive", 70},
     "Your pieces fall heavily, and every 5.2 seconds I push up a row of garbage. Clear every line as soon as you can, and do not wait for four.",
     {"I have stood here since the ground was soft.", "I am not slow. I arrived early.", "The field rises. Stay on it for 70 seconds."},
     "You moved me. One step. I will talk about it for years."},
    {"cancer", "CANCER", "The Crab of the Cardinal Tide", "water", {0.5f, 0.85f, 1.0f}, "♋", {"lines", 20},
     "Every 5.5 seconds I pull your whole stack one column aside, first right, then left, and the edge loses its blocks. Wait for the pull, then "
     "drop.",
     {"Straight ahead? I do not know that direction.", "The moon pulls the sea. The sea pulls your floor.",
      "Clear 20 lines. I will watch, from the side."},
     "You came from the front. Nobody ever comes from the front."},
    {"gemini", "GEMINI", "The Twins of the Mutable Sky", "air", {0.7f, 0.6f, 1.0f}, "♊", {"lines", 24},
     "Every 11 seconds we swap the left and the right of your field, without a warning. Build both sides alike, and you will hardly notice.",
     {"Welcome! - Go away. - We are so happy to see you.", "His left is my right. - That is why he is lost.",
      "Clear 24 lines. - Yes, 24. - Oh. We agree?"},
     "You lost. - No, you lost. - Fine. We lost together."},
    {"leo", "LEO", "The Lion of the Fixed Fire", "fire", {1.0f, 0.85f, 0.27f}, "♌", {"survive", 65},
     "Every 12 seconds I close my eyes, and your board is dark for 5. Remember the top of your stack, and lay your pieces flat until I look again.",
     {"Yes, it is really me. You may look.", "When I blink, the world goes dark. I blink often.", "Survive 65 seconds, and try not to stare."},
     "You won in the dark? Without looking at ME?"},
    {"virgo", "VIRGO", "The Maiden of the Mutable Earth", "earth", {0.6f, 1.0f, 0.7f}, "♍", {"lines", 28},
     "Every 6.5 seconds I put a stray block into an empty cell of your stack. Leave no deep wells open, and my tidying will help you.",
     {"You left a gap. There. No, there.", "Do not worry. I tidy up after everyone.", "Clear 28 lines. Neatly, please. I count the corners."},
     "Not one gap left. So this is what a free evening is."},
    {"libra", "LIBRA", "The Scales of the Cardinal Air", "air", {0.4f, 0.95f, 0.95f}, "♎", {"lines", 28},
     "I compare the two halves of your stack all the time: 3 rows apart costs you a row of garbage, 6 rows apart costs two. Keep them level.",
     {"I weigh everything. Your boots. Your doubts. Your left side.", "Too high on the left? A fine. On the right? The same fine.",
      "Clear 28 lines, and I will call it fair."},
     "You win, by exactly the right amount."},
    {"scorpio", "SCORPIO", "The Scorpion of the Fixed Tide", "water", {0.6f, 0.4f, 1.0f}, "♏", {"survive", 60},
     "Every 4.2 seconds I push a row of garbage up from below. Clear something small each time, and never stop.",
     {"Do not look up. I never come from up there.", "One small sting. Then another. I have all night.",
      "Keep me busy for 60 seconds, and I will let go."},
     "You stood on my tail. On purpose. I like you."},
    {"sagittarius", "SAGITTARIUS", "The Archer of the Mutable Fire", "fire", {1.0f, 0.55f, 0.35f}, "♐", {"survive", 68},
     "Every 6 seconds I mark a column; a second later my arrow empties it, and a row of garbage rises. Fill the hole with a long piece, and whole "
     "rows are yours.",
     {"See those two stars? That was one, before I aimed.", "I always say where I shoot. Otherwise it is too easy.",
      "Dance for 68 seconds. Mind the bright column."},
     "So many arrows, and I hit everything but you."},
    {"capricorn", "CAPRICORN", "The Sea-Goat of the Cardinal Earth", "earth", {0.5f, 0.85f, 0.6f}, "♑", {"height", 16},
     "Build 16 rows high and 60 percent full; the higher you stand, the faster pieces fall, and every 5 or 6 seconds I eat a block from below. Leave "
     "one gap in each row, or it clears away under your feet.",
     {"The view is better from up here. Everything is.", "I climb. I swim. I also eat blocks. Sorry.", "Come up to row 16. I will only nibble."},
     "You made it up here, and you left me lunch. Thank you."},
    {"aquarius", "AQUARIUS", "The Bearer of the Fixed Air", "air", {0.4f, 0.8f, 1.0f}, "♒", {"lines", 22},
     "Your pieces sink slowly, and every 2.2 seconds my current pushes them one column aside, right, then left. Drop them hard, right after a push.",
     {"Careful, the jug is full. It is always full.", "I only pour. Where it flows is not my business.",
      "Clear 22 lines before your fingers wrinkle."},
     "The jug is empty. What do I do with my arms now?"},
    {"pisces", "PISCES", "The Fishes of the Mutable Tide", "water", {0.55f, 0.55f, 1.0f}, "♓", {"lines", 30},
     "For 18 seconds your pieces rush down, for the next 18 they drift. Just survive the rush, and clear your big lines in the calm.",
     {"Quick, quick, quick, quick... and now... nothing.", "One of us is early. The other... will be here... soon.",
      "Clear 30 lines. Hurry! Or... when you are ready."},
     "Over so soon? Yes. So... very... soon."},
}};

static const StarGod PANTHEON{
    "pantheon", "The Pantheon", "Where All Gods Reign", "cosmic", {1.0f, 0.86f, 0.45f}, "✦", {"endless", 0},
    "There is no goal and no end here, and every 30 seconds another god reigns. Change your plan with us, and survive as long as you can.",
    {"We are twelve. You are one. We will take turns.", "Every 30 seconds, another god. Stay as long as you can."},
    "At last. Some of us were out of ideas."};
