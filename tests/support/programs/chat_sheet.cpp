// Draws the room's chat on a lively evening: chat_sheet FOLDER [--size=1280x860] [--phone] [--theme=NAME]
// [--language=de] [--only=WORD]
#include "net/net.h"
#include "support/shots.h"
#include "ui/frame/screens.h"
#include "ui/lobby/chat_pickers.h"
#include "ui/lobby/chat_rows.h"
#include "ui/lobby/chat_text.h"
#include "ui/lobby/chat_view.h"
#include "ui/lobby/composer.h"
#include "ui/lobby/poll_card.h"

static void talk(ChatView& chat) {
    Net->game_stats.emit(2, {{2, 0, 61, 4, 38, 22, 31, 74, 0, 24.8, 62}, {1, 0, 58, 5, 33, 27, 36, 71, 0, 21.5, 57},
                                {4, 0, 44, 2, 21, 35, 41, 66, 0, 15.2, 48}});
    chat.post(3, "опять башня до потолка… кто кинул Block Quake на последней секунде? :cry:", false);
    chat.post(2, "Das war ich. Entschuldigung, **Revanche**? :joy:", false);
    for (const int who : {1, 3, 4})
        Net->react.emit(who, 2, Protocol::msg_hash("Das war ich. Entschuldigung, **Revanche**? :joy:"), 0, 3, true);
    Net->react.emit(4, 2, Protocol::msg_hash("Das war ich. Entschuldigung, **Revanche**? :joy:"), 0, 8, true);
    chat.post(4, "@Nova that double bomb into left gravity was filthy", false);
    chat.post(4, "who's in for #fastcookies after this one? (https://play.example.org/rules).", false);
    chat.say(rich("→ [b]%s[/b] is watching", "oda"), Tone::join);
    Net->quote_hint.emit(2, "ferrovipathe", "who's in for #FastCookies");
    chat.post(2, "me, *always*, `/join` and go [b]now[/b]", false);
    chat.post(5, Protocol::sticker_tag(3), false);
    chat.post(5, "waves", true);
    Net->poll_state.emit(Map{{"id", 1}, {"by", "BRAM"}, {"q", "Which rules tonight?"},
        {"opts", List{"Classic", "2.0 specials", "Pure"}}, {"counts", List{1, 3, 0}}, {"mine", 1}});
    chat.post(1, "gg! one more, then sleep. Promise.", false);
}

int main(int count, char** words) {
    Shots shots(count, words);
    const bool phone = is_phone();
    Settings->shell_ui = false;
    Settings->cos_avatar = "cat";
    Settings->partyline_style = phone ? 2 : 0;
    auto& main = shots.open();
    Net->our_slot = 1;
    Net->players = {
        {1, {"Nova"}}, {2, {"Kristallwächter_Omega"}}, {3, {"милена_85"}}, {4, {"ferrovipathe"}}, {5, {"BRAM"}}};
    Net->channels = {{.name = "FastCookies"}, {.name = "lobby"}};
    main.screens->show_lobby();
    shots.frame();
    ChatView& chat = *main.chat;
    talk(chat);
    const auto point_at = [&](const Control& at) {
        shots.send({.kind = Event::move, .at = at.rect_in(scene.root()).at() + Vec2{20, 10}});
        shots.frame();
        shots.frame();
    };
    shots.shoot("end");
    if (!phone) point_at(*chat.blocks()[4]);
    else shots.click(*chat.blocks()[4]);
    shots.shoot("tools");
    open_emoji_picker(main, *chat.blocks()[4], {&main, [] {}});
    shots.shoot("emoji");
    main.popups->close_all();
    open_sticker_picker(main, *main.chat_composer->field(), {&main, [] {}});
    shots.shoot("stickers");
    main.popups->close_all();
    open_poll_dialog(main);
    shots.shoot("poll");
    main.popups->close_all();
    follow_link(main, "https://play.example.org/rules");
    shots.shoot("link");
    main.popups->close_all();
    for (const char* style : {"identicon", "pixel", "monogram", "ring"}) {
        Settings->chat_avatar_style = style;
        chat.replay();
        if (!phone) shots.shoot(style);
    }
    Settings->modern_chat = false;
    chat.replay();
    shots.shoot("log");
}
