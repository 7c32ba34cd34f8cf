// The levels of everything that lies over the screens: a higher number lies above a lower one. Dialogs have no fixed
// level: Popups puts each one over all that is open.
#pragma once

namespace Layer {
constexpr int ROOM_BROWSER = 80;
constexpr int JOURNEY = 90, RANK_CEREMONY = 90;
constexpr int POST_EFFECT = 100;   // an effect on the whole picture beneath it
constexpr int CALL_WORDS = 118;
constexpr int VS_CARD = 120, PREVIEW = 120;
constexpr int CAMPAIGN_TRANSITION = 126, PAUSE = 126;
constexpr int TOASTS = 128, PRIVATE_MESSAGES = 128;
constexpr int INTRO_VIDEO = 130, START_TRANSITION = 130;
constexpr int CONNECT_SWEEP = 190;
constexpr int THEME_WIPE = 200, SUGGESTIONS = 200, REPLAY_BAR = 200;
constexpr int PLAYER_CARD = 210;
constexpr int IDENTIFY = 250, LINK_PROMPT = 250, DEVELOPER = 250;
constexpr int CHALLENGE = 260;
constexpr int KEYBOARD = 900;   // the keyboard on the screen, which types into fields of any layer
constexpr int FOCUS_RING = 910;
}
