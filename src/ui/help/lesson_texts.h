// What the coach says in the interactive lessons, in their order. Keys and buttons stand beside the text, as they are
// bound.
#pragma once
#include <string_view>

// several actions are separated by a space
struct LessonUse {
    std::string_view what, actions;
};
struct LessonText {
    const char *title, *body, *hint;
    const char* picture;   // of TutorialArt, where there is room; empty: none
    LessonUse uses[3];
};
inline constexpr LessonText LESSON_TEXTS[] = {
    {"Move", "Slide the piece across the field.\nTouch both walls.",
        "Tip: the frame lights up where the piece hits the wall.", "move", {{"Move", "move_left move_right"}}},
    {"Rotate", "Turn a piece, and it fits into tight places.\nTurn the piece once all the way round.", "", "rotate",
        {{"Turn", "rotate_cw"}, {"The other way", "rotate_ccw"}}},
    {"Drop",
        "In no hurry? Use the soft drop. In a hurry? The hard drop takes the piece down at once.\nHard-drop the piece.",
        "Keep your stack low: when it reaches the top, you are out.", "drop",
        {{"Soft drop", "soft_drop"}, {"Hard drop", "hard_drop"}}},
    {"Clear a line", "A full row clears.\nMove the square over the gap in the bottom row, and drop it in.",
        "A cleared line drops everything above it down.", "lineclear",
        {{"Move", "move_left move_right"}, {"Hard drop", "hard_drop"}}},
    {"4Tris: the big one",
        "Clear several rows at once, and your opponents get garbage: rows that push their stack up. Four rows, a 4Tris, send the most.\n"
        "Stand the I piece upright, and drop it into the deep well on the right.",
        "1 line sends nothing; 2 sends 1; 4 sends 4. Always aim big.", "garbage",
        {{"Turn", "rotate_cw"}, {"Move", "move_left move_right"}, {"Hard drop", "hard_drop"}}},
    {"Hold", "Put a piece away and take it back when you need it. An I piece is worth keeping.\nHold the piece now.",
        "", "hold", {{"Hold", "hold_piece"}}},
    {"Specials",
        "In games with specials, cleared lines fill your inventory. You choose the target of each: yourself or an opponent.\n"
        "Here is a Clear Line for you. Use it on yourself, and the bottom row will vanish.",
        "", "targets", {{"Use it", "special_fire"}}},
    {"You're ready!",
        "Keep your stack low and flat.\nSave your I pieces for a 4Tris.\nClear big.\nAnd keep Clear Line, Nuke and Gravity for an emergency.",
        "", "", {}},
};
// The hint of the last lesson, by the device that the player uses. %s: the keys of the first and last seat, and of the
// target; the buttons that choose the target, and the one that fires.
inline constexpr const char *TARGET_BY_KEYS =
                                "Number keys %s to %s use it on that player's seat; %s fires at your target.",
                            *TARGET_BY_PAD = "%s and %s choose your target: yourself or an opponent. %s fires at it.",
                            *TARGET_BY_TOUCH =
                                "In a match, tap an opponent's field to fire at them. SELF is always you.";
