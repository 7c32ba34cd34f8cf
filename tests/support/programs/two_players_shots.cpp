// Plays a match of two on one device without a display and saves pictures to look at:
// two_players_shots FOLDER [setup|count|play|clear|blackout|end|result|paused …] [--across] [--size=1280x860] [--phone]
//     [--pad] [--theme=NAME] [--language=de] [--frame=ID] [--clear=STYLE] [--at=0.1,0.2]
// Without names: all of them. at: the seconds of each scene at which pictures are taken.
#include "support/shots.h"
#include "ui/frame/screens.h"
#include "ui/solo/two_players.h"

namespace {

void fill(LocalVersus::Player& p, int top, int hole) {
    for (int row = top; row <= 22; ++row)
        for (int col = 1; col <= 12; ++col)
            p.board.field[size_t(Protocol::idx(col, row))] =
                uint8_t(col == hole + row % 3 ? 0 : (col + 2 * row) % 5 + 1);
}
void set_up(LocalVersus& match, const std::string& name) {
    auto& [one, two] = match.players;
    fill(one, 15, 4);
    fill(two, 10, 6);
    one.board.field[size_t(Protocol::idx(2, 18))] = 14;
    two.board.field[size_t(Protocol::idx(9, 16))] = 9;
    one.held = 6;
    if (match.rules.specials) one.board.inventory = {8, 14, 10, 18, 6}, two.board.inventory = {12};
    one.level = 3;
    if (name == "blackout") {
        two.fog = 8;
        one.board.shield = true;
        one.board.shield_t = 12;
    }
    if (name == "clear")
        for (LocalVersus::Player* p : {&one, &two})
            for (int row = p == &one ? 19 : 20; row <= 22; row += p == &one ? 1 : 3)
                for (int col = 1; col <= 12; ++col)
                    p->board.field[size_t(Protocol::idx(col, row))] = uint8_t(col % 5 + 1);
    if (name == "end" || name == "result") fill(two, 1, 6);
}

}

int main(int count, char** words) {
    Shots shots(count, words);
    const bool across = shots.options.has("across");
    Settings->cos_frame = shots.options.text("frame", "none");
    Settings->cos_clear_fx = shots.options.text("clear", "default");
    Settings->fx_cascade = !shots.options.has("clear");
    auto& main = shots.open();
    for (const std::string& name : shots.words("setup count play clear blackout end result paused")) {
        if (name == "setup") {
            if (across)
                shots.send({.kind = Event::press, .finger = 0, .at = {1, 1}}),
                    shots.send({.kind = Event::release, .finger = 0, .at = {1, 1}}), shots.frame();
            main.two_players->open();
        } else {
            main.two_players->start({}, across);
            shots.frame();
            if (name != "count") shots.advance_ms(3100);
            LocalVersus& match = *main.two_players->match();
            if (name != "count") set_up(match, name);
            if (name == "paused") shots.press(Key::escape);
            if (name == "clear" || name == "end" || name == "result") match.hard_drop(0), match.hard_drop(1);
            if (name == "result") shots.advance_ms(3000);
        }
        shots.shoot_at(name, "0.3");
        main.popups->close_all();
        main.screens->show_front();
        shots.advance_ms(100);
    }
}
