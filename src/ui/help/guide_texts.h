// The pages of the how-to-play guide, in order. Lists have no body.
#pragma once

struct GuidePage {
    enum Kind { text, picture, art, keys, specials, new_specials, modes } kind;
    const char *heading, *body;
    const char* shown = "";        // the picture's file in assets/images, or the kind of a TutorialArt
    const char* in_shell = body;   // the text for the arcade menus, if it differs
    const char* upright = "";      // one more line on a phone that is held upright
};
inline constexpr GuidePage GUIDE_PAGES[] = {
    {GuidePage::text, "Welcome to Zelvarin",
        "Blocks fall. Stack them, fill whole lines to clear them, and keep your stack away from the top.\n"
        "Your clears send garbage and special attacks to your opponents.\n"
        "Bury them before they bury you.\n\n"
        "Learn by doing: press ▶ INTERACTIVE LESSONS at the top. Or go on through this guide. Both are in Settings at any time."},
    {.kind = GuidePage::picture,
        .heading = "Your screen",
        .body = "Left: your FIELD.\n"
                "Middle: the NEXT piece, the HOLD slot, your special INVENTORY, your STATS and the log of ATTACKS.\n"
                "Right: the fields of your opponents.",
        .shown = "tut_screen.jpg",
        .upright = "On a phone held upright, your opponents are at the top."},
    {GuidePage::art, "Touch controls",
        "Tap: rotate. Drag left or right: move.\n"
        "Drag down: soft drop. Flick down: hard drop.\n"
        "Flick up: use a special on yourself. Tap an opponent's field: fire it at them.\n"
        "With ASSIST (Settings → Controls) the piece drops exactly where you tap.",
        "controls"},
    {GuidePage::keys, "Keyboard & controller", "You can change every key in Settings → Controls."},
    {GuidePage::art, "Clearing lines",
        "A full row clears, and everything above it drops.\n"
        "Clear more rows at once: it is worth far more, in points and in garbage for the others.",
        "lineclear"},
    {GuidePage::art, "Sending garbage",
        "Clear 2 lines, and every opponent gets 1 garbage line. 3 lines send 2.\n"
        "4 lines at once are a 4Tris and send 4.\n"
        "A single line sends nothing.",
        "garbage"},
    // %s: the key or gesture that holds a piece
    {GuidePage::picture, "Hold & Next",
        "NEXT shows the pieces that come.\n"
        "HOLD keeps the current piece for later: press %s. Press it again to swap the piece back.\n"
        "Keep an I piece there, and take it out for a 4Tris.",
        "tut_holdnext.jpg"},
    {GuidePage::art, "Collecting specials",
        "In games with specials, your clears drop special blocks into your stack.\n"
        "Clear the line that a special sits in, and it goes into your INVENTORY.\n"
        "The leftmost special is the next one that you fire.",
        "collect"},
    {GuidePage::specials, "Specials: what each does", ""},
    {GuidePage::new_specials, "Zelvarin 2.0 specials", ""},
    {GuidePage::modes, "Game modes", ""},
    {GuidePage::picture, "Online: connecting",
        "Press CONNECT in the main menu. Choose a server from the live list, take a recent one, or type an address.\n"
        "Set your nickname and the mode, then press CONNECT.\n"
        "You arrive in the partyline. The game starts when the host begins.",
        "tut_connect.jpg",
        "QUICK MATCH on the Home screen finds you a game. ROOMS shows where others play.\n"
        "The pill at the top names your server. Press it to choose another one, or to type an address.\n"
        "You arrive in the lobby. Press READY: the game starts when everybody is."},
    {GuidePage::text, "Online: the lobby & chat",
        "The PARTYLINE is the chat between games. Names have colors, links can be clicked, and you can mention players and react to messages.\n"
        "Tap a player's name to write to them, see their profile or mute them.\n"
        "Type / for quick commands: /me, /whois, /roll, /poll and more.\n"
        "Type /register to make your nickname yours. It is free, and then nobody else can use it."},
    {GuidePage::art, "Online: hosting & sharing",
        "Start Hosting runs a server on your device, on port 30777.\n"
        "Friends in the same network join at your local address.\n"
        "Friends on the internet need your EXTERNAL address, and your router must forward port 30777 to your device.",
        "online_host"},
    {GuidePage::text, "You're ready!",
        "Keep your stack low and flat.\n"
        "Save an I piece for a 4Tris.\n"
        "Keep Clear Line, Gravity and Nuke for an emergency. It will come.\n"
        "On 2.0 servers, use a Shield when a hit is on its way.\n\n"
        "Tap DONE to play."},
};

// several actions are separated by a space
struct GuideUse {
    const char *what, *actions;
};
inline constexpr GuideUse GUIDE_USES[] = {
    {"Move", "move_left move_right"},
    {"Turn", "rotate_cw rotate_ccw"},
    {"Soft drop", "soft_drop"},
    {"Hard drop", "hard_drop"},
    {"Hold", "hold_piece"},
    {"Special on a seat", "attack_1 – attack_6"},
    {"Choose the target", "target_prev target_next"},
    {"Fire at your target", "special_fire"},
    {"Throw the special away", "discard_special"},
    {"Turn the NEXT piece", "next_rotate_cw next_rotate_ccw"},
};

struct GuideMode {
    const char *picture, *title, *about;
};
inline constexpr GuideMode GUIDE_MODES[] = {
    {"specials", "SPECIALS", "Full game vs CPU bots: collect & fire specials."},
    {"pure", "PURE", "Vs CPU bots, no specials: pure stacking."},
    {"marathon", "MARATHON", "Endless: rack up the highest score."},
    {"puresurvival", "SURVIVAL", "Garbage rises; survive as long as you can."},
    {"tetris", "FASTEST 4TRIS", "Clear one 4-line 4Tris as fast as possible."},
    {"7tetris", "7-4TRIS", "Clear seven 4Trises against the clock."},
    {"quick", "QUICK", "Send the most lines in 3 minutes."},
    {"map", "MAP", "Designer puzzle maps with their own rules."},
};
