// Draws the room's chat on a lively evening: chat_sheet FOLDER [THEME] [phone].
#include "app/services.h"
#include "base/clock.h"
#include "core/palette.h"
#include "core/settings.h"
#include "net/net.h"
#include "platform/controls/controls.h"
#include "support/scratch_folder.h"
#include "support/sheet.h"
#include "ui/frame/main_screen.h"
#include "ui/frame/popups.h"
#include "ui/frame/screens.h"
#include "ui/lobby/chat_rows.h"
#include "ui/lobby/chat_view.h"
#include "ui/lobby/lobby.h"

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
    Settings->nick = "Nova";
    Settings->nick_chosen = true;
    Settings->cos_avatar = "cat";
    auto& main = scene.root().add<MainScreen>();
    main.start();
    program.frame();
    program.frame();
    while (main.popups->back()) program.frame();
    Net->our_slot = 1;
    Net->players = {{1, {"Nova"}}, {2, {"Kristallwächter_Omega"}}, {3, {"милена_85"}}, {4, {"ferrovipathe"}}, {5, {"BRAM"}}};
    Net->channels = {{.name = "FastCookies"}, {.name = "lobby"}};
    main.screens->show_lobby();
    Control* holder = main.lobby->panel()->find("chat");
    if (!holder) {
        auto& panel = main.lobby->panel()->add<Panel>(Box{.fill = Palette->BG_PANEL.alpha(0.92f), .inner = 12});
        panel.set_rect({phone ? 20.f : 600.f, 40, phone ? scene.size().x - 40 : 640.f, scene.size().y - 80});
        main.chat->build(panel.add());
    }
    talk(*main.chat);
    const auto shoot = [&](const std::string& name) {
        program.advance_ms(1500);
        save(program.picture(), folder + "/" + name + ".png");
    };
    shoot("end");
    ChatRows* rows = nullptr;
    scene.root().walk([&](Control& c) { return rows = rows ? rows : dynamic_cast<ChatRows*>(&c), !rows; });
    rows->scroll.area().scroll({0, -2000});
    shoot("start");
    for (const char* style : {"identicon", "pixel", "monogram", "ring"}) {
        Settings->chat_avatar_style = style;
        main.chat->replay();
        shoot(style);
    }
    Settings->modern_chat = false;
    main.chat->replay();
    shoot("log");
    scene.root().clear();
    program.frame();
    services.reset();
}
