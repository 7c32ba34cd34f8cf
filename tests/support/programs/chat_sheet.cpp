// Draws the room's chat on a lively evening: chat_sheet FOLDER [THEME] [phone].
#include "app/services.h"
#include "base/clock.h"
#include "core/palette.h"
#include "core/settings.h"
#include "net/net.h"
#include "platform/controls/controls.h"
#include "support/scratch_folder.h"
#include "support/settled.h"
#include "support/sheet.h"
#include "ui/frame/main_screen.h"
#include "ui/frame/screens.h"
#include "ui/kit/popups.h"
#include "ui/lobby/chat_pickers.h"
#include "ui/lobby/chat_rows.h"
#include "ui/lobby/chat_text.h"
#include "ui/lobby/chat_view.h"
#include "ui/lobby/composer.h"
#include "ui/lobby/poll_card.h"

static void talk(ChatView& chat) {
    Net->game_stats.emit(2, {{2, 0, 61, 4, 38, 22, 31, 74, 0, 24.8, 62}, {1, 0, 58, 5, 33, 27, 36, 71, 0, 21.5, 57}, {4, 0, 44, 2, 21, 35, 41, 66, 0, 15.2, 48}});
    chat.post(3, "опять башня до потолка… кто кинул Block Quake на последней секунде? :cry:", false);
    chat.post(2, "Das war ich. Entschuldigung, **Revanche**? :joy:", false);
    for (const int who : {1, 3, 4}) Net->react.emit(who, 2, Protocol::msg_hash("Das war ich. Entschuldigung, **Revanche**? :joy:"), 0, 3, true);
    Net->react.emit(4, 2, Protocol::msg_hash("Das war ich. Entschuldigung, **Revanche**? :joy:"), 0, 8, true);
    chat.post(4, "@Nova that double bomb into left gravity was filthy", false);
    chat.post(4, "who's in for #fastcookies after this one? (https://play.example.org/rules).", false);
    chat.say(rich("→ [b]%s[/b] is watching", "oda"), Tone::join);
    Net->quote_hint.emit(2, "ferrovipathe", "who's in for #FastCookies");
    chat.post(2, "me, *always*, `/join` and go [b]now[/b]", false);
    chat.post(5, Protocol::sticker_tag(3), false);
    chat.post(5, "waves", true);
    Net->poll_state.emit(Map{{"id", 1}, {"by", "BRAM"}, {"q", "Which rules tonight?"}, {"opts", List{"Classic", "2.0 specials", "Pure"}}, {"counts", List{1, 3, 0}}, {"mine", 1}});
    chat.post(1, "gg! one more, then sleep. Promise.", false);
}

int main(int count, char** given) {
    const std::string folder = count > 1 ? given[1] : ".", theme = count > 2 ? given[2] : "Synthwave";
    const bool phone = count > 3;
    Headless program(phone ? Vec2{720, 1600} : Vec2{1280, 860});
    program.set_phone(phone);
    const ScratchFolder own;
    auto services = std::make_unique<Services>();
    Settings->theme = theme;
    Palette->apply_theme(theme);
    Settings->nick = "Nova";
    Settings->shell_ui = false;                   // the classic menus
    Settings->nick_chosen = true;
    Settings->cos_avatar = "cat";
    auto& main = scene.root().add<MainScreen>();
    settle_in();
    main.start();
    program.frame();
    program.frame();
    while (main.popups->back()) program.frame();
    Net->our_slot = 1;
    Net->players = {{1, {"Nova"}}, {2, {"Kristallwächter_Omega"}}, {3, {"милена_85"}}, {4, {"ferrovipathe"}}, {5, {"BRAM"}}};
    Net->channels = {{.name = "FastCookies"}, {.name = "lobby"}};
    Settings->partyline_style = phone ? 2 : 0;
    main.screens->rebuild();
    program.frame();
    main.screens->show_lobby();
    program.frame();
    ChatView& chat = *main.chat;
    talk(chat);
    const auto shoot = [&](const std::string& name) {
        program.advance_ms(1500);
        save(program.picture(), folder + "/chat_" + name + ".png");
    };
    const auto point_at = [&](const Control& at) {
        program.send({.kind = Event::move, .at = at.rect_in(scene.root()).at() + Vec2{20, 10}});
        program.frame();
        program.frame();
    };
    shoot("end");
    if (!phone) point_at(*chat.blocks()[4]);
    else program.click(*chat.blocks()[4]);
    shoot("tools");
    open_emoji_picker(main, *chat.blocks()[4], {&main, [] {}});
    shoot("emoji");
    main.popups->close_all();
    open_sticker_picker(main, *main.chat_composer->field(), {&main, [] {}});
    shoot("stickers");
    main.popups->close_all();
    open_poll_dialog(main);
    shoot("poll");
    main.popups->close_all();
    follow_link(main, "https://play.example.org/rules");
    shoot("link");
    main.popups->close_all();
    for (const char* style : {"identicon", "pixel", "monogram", "ring"}) {
        Settings->chat_avatar_style = style;
        chat.replay();
        if (!phone) shoot(style);
    }
    Settings->modern_chat = false;
    chat.replay();
    shoot("log");
    scene.root().clear();
    program.frame();
    services.reset();
}
