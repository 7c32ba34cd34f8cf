// Episode 1, The Morning Is Late: two pieces of the sun are back, the others went to a cook.
#include "cast.h"
#include "film.h"

CLIP(e1_open_1) {   // Breakfast in the dark.
    cut("courtyard", DARK);
    camera({640, 400}, 1.1f);
    music(SNEAKING);
    Actor& longsight = enter("longsight", 440, 520, 740).hold(WATCH);
    Actor& blastcap = enter("blastcap", 860, 470, 740).turn();
    put(TABLE, {640, 740}, 430);
    put(LANTERN, {640, 434}, 300).shine(0xffc878, 520);
    wait(0.6);
    blastcap.act(LOOK_UP), wait(0.5);
    blastcap.say("What time is it?");
    blastcap.act(STAND);
    const auto squint = [](Pose& p) { p.lids = 0.5f, p.brow = 0.8f, p.elbow[1] = 1; };
    longsight.act(both(squint, [](Pose& p) { p.hand[1] = {-42, 0.4f}, p.nod = 14; }));
    sound(SQUEAK), wait(1.1);
    longsight.act(both(squint, [](Pose& p) { p.hand[1] = {-14, 1.05f}, p.lean = -9, p.nod = -14; }), 0.4);
    sound(WHOOSH, -6), wait(1.2);
    music(SILENCE);
    longsight.act(SHRUG), wait(0.5);
    longsight.act(LOOK_AT_US), wait(0.8);
    longsight.say("Late.");
    sound(CLICK), wait(0.9);
}

CLIP(e1_open_2) {   // Tracks in the snow lead to a fence that was not there yesterday.
    const Prop fence = [](Sketch& s, const Place& at) {
        for (int i = 0; i < 7; ++i) {
            s.part();
            const float x = -78 + 26 * float(i);
            s.fill(at({{x - 11, 0}, {x - 11, -150}, {x, -162}, {x + 11, -150}, {x + 11, 0}}), 0x9a5aff);
            // Wet paint that still runs
            for (const float y : {-120.f, -70.f})
                s.patch(at({{x - 5, y}, {x - 1, y}, {x - 1, y + 26}, {x - 5, y + 20}}), 0xd0b0ff);
        }
    };
    const Prop paint = [](Sketch& s, const Place& at) {
        s.part();
        s.fill(at(disc({2, 0}, 9)), 0x9a5aff);
        s.fill(at(tube({{{6, 4}, 5}, {{7, 19}, 4}})), 0x9a5aff);
    };
    cut("perimeter", DARK);
    camera({470, 430}, 1.25f), camera({700, 430}, 1.25f, 4.2, Ease::even);
    snow(), music(SNEAKING);
    put(TRACKS, {420, 640}, 330), put(TRACKS, {780, 640}, 330), put(TRACKS, {1140, 640}, 330);
    Actor& marshal = enter("marshal", 130, 370, 660).hold(LANTERN);
    lamp({}, 0xffd890, 330).ride(marshal, {60, -90});
    marshal.walk(480, 1.7);
    for (int i = 0; i < 4; ++i) sound(STEP), wait(0.42);
    marshal.act(STOOP), wait(0.9);
    marshal.act(STAND), marshal.walk(900, 1.5);
    for (int i = 0; i < 4; ++i) sound(STEP), wait(0.37);

    cut("perimeter", DARK);
    camera({800, 430}, 1.15f), snow();
    put(fence, {1000, 690}, 400), put(fence, {1420, 690}, 400);
    put(block(0xf4ecd8, 60), {1010, 510}, 150), write("WET", {1010, 434}, 40, 0x4a2a9c),
        write("PAINT", {1010, 472}, 34, 0x4a2a9c);
    Actor& hand = enter("marshal", 590, 500, 740).hold(LANTERN, 0);
    lamp({}, 0xffd890, 560).ride(hand, {120, -260});
    wait(0.5);
    hand.act([](Pose& p) { p.hand[1] = {-8, 1.1f}, p.elbow[1] = 0, p.lean = 10, p.hips.x = 8; }), wait(0.4);
    sound(SQUEAK), wait(0.4);
    hand.hold(paint).act([](Pose& p) { p.hand[1] = {-40, 0.6f}, p.elbow[1] = 1, p.nod = 8, p.gaze = {0.8f, 0}; }),
        sound(POP);
    music(SILENCE), wait(1);
    hand.act(
        [](Pose& p) { p.hand[1] = {-40, 0.6f}, p.elbow[1] = 1, p.look = {0.05f, 0}, p.gaze = {0, 0}, p.brow = 0.8f; });
    hand.say("We have thieves.");
    wait(0.5);
    hand.say("Tidy ones.");
    wait(0.8);
}

CLIP(e1_escape) {   // A fan snaps shut, and all lamps go out.
    const auto hanging = [](int kind) {
        return [=](Sketch& s, const Place& at) {
            s.part();
            s.fill(at(tube({{{0, -150}, 2.5f}, {{0, 0}, 2.5f}}, false)), 0x8a97c0);
            piece(kind, 14)(s, at);
        };
    };
    cut("hangar");
    camera({640, 420}, 1.1f);
    music(SNEAKING);
    Thing& first = put(hanging(2), {640, 210}, 230);
    Thing& second = put(hanging(4), {760, 280}, 230);
    Thing& skiff = put(draw_craft("skiff_flow"), {1040, 510}, 440);
    Actor& longsight = enter("longsight", 190, 400, 680).act(POINT);
    Actor& blastcap = enter("blastcap", 480, 350, 690).act(STARTLED);
    Actor& marshal = enter("marshal", 330, 410, 710).act(POINT);
    Actor& vanta = enter("vanta", 820, 430, 710).turn();
    wait(0.9);
    vanta.say("Keep two.");
    wait(0.2);
    vanta.say("I have read that one should share.");
    wait(0.3);
    vanta.act([](Pose& p) { p.extra[3] = 0, p.lids = 0.6f, p.smile = 1; }, 0.1);
    sound(SNAP), wait(0.15);

    light(BLACK), music(SILENCE);   // all that is left of her are two eyes
    Thing& look = put(eyes({-0.5f, 0}), {790, 385}, 170).layer(2);
    wait(0.9);
    look.show(0), wait(0.17);
    look.show(1), wait(0.5);
    look.move({1000, 420}, 0.4), sound(STEP), wait(0.5);
    sound(WHOOSH), look.move({1450, 200}, 0.5, Ease::slow), wait(0.7);
    skiff.show(0), vanta.show(0);
    wait(0.4);

    const Gesture gaze = both(LOOK_UP, HAPPY);
    longsight.act(gaze), marshal.act(gaze), blastcap.act(gaze);
    sound(SPARKLE), music(MORNING);
    light(NIGHT, 0.8), first.shine(0xc07830, 700, 0.8), second.shine(0xc07830, 700, 0.8);
    camera({500, 390}, 1.35f, 2.2), wait(1.6);
    blastcap.act(CHEER).hop(26, 0.4), wait(1.2);
}

CLIP(e1_psa) {   // Longsight before a plain wall, which he takes for a window.
    Image wall(1280, 720);
    wall.paint(wall.all(), [](V2 p) {
        if (p.y > 640) return solid(hex(0x5a3a6a) * (fract(p.x / 128) < 0.02f ? 0.5f : 1));
        const float row = whole(p.y / 40), x = p.x / 84 + (int(row) % 2 ? 0.5f : 0);
        const float seam =
            std::min(std::min(fract(x), 1 - fract(x)) * 84, std::min(fract(p.y / 40), 1 - fract(p.y / 40)) * 40);
        return solid(seam < 2.5f ? hex(0x4a3060) : hex(0xb0688a) * (0.8f + 0.35f * chance(int(whole(x)), int(row))));
    });
    const auto curtain = [](Sketch& s, const Place& at) {
        s.part();
        s.fill(at({{-42, -150}, {42, -150}, {42, 0}, {-42, 0}}), 0x3a9ad8);
        for (const float x : {-30.f, -8.f, 14.f, 34.f})
            s.patch(at({{x, -150}, {x + 7, -150}, {x + 9, 0}, {x - 2, 0}}), 0x2a74b8);
    };
    const auto button = [](Sketch& s, const Place& at) {
        s.part(), s.fill(at(disc({}, 12)), 0xffe45c);
        for (const V2 hole : {V2{-3.5f, -3.5f}, V2{3.5f, -3.5f}, V2{-3.5f, 3.5f}, V2{3.5f, 3.5f}})
            s.mark(at(disc(hole, 2)), INK);
    };
    const auto rail = [](Sketch& s, const Place& at) {
        s.part(), s.fill(at(tube({{{-155, 0}, 7}, {{155, 0}, 7}})), GOLD.face);
    };
    cut(wall);
    music(TENDER);
    put(button, {735, 300}, 150);   // what he sees from here
    Thing& left = put(curtain, {602, 520}, 400);
    Thing& right = put(curtain, {826, 520}, 400);
    put(rail, {714, 118}, 330);
    Actor& longsight = enter("longsight", 330, 500);
    wait(0.5);
    longsight.act(HANDS_UP, 0.3), sound(WHOOSH);
    left.move({500, 520}, 0.6), right.move({930, 520}, 0.6);
    wait(1);
    longsight.act(both(PROUD, HAPPY)), wait(0.9);   // what a view
    longsight.act(both(LOOK_AT_US, POINT));
    longsight.say("Give your eyes a rest.");
    longsight.say("Look at something far away.");
    longsight.act(PEER), music(SILENCE);
    camera({590, 330}, 1.7f, 1.3), wait(1.7);
    longsight.say("I recommend a button.");
    sound(SPARKLE), wait(1);
}
