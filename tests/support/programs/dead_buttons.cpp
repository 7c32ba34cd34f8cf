// Presses every button that other buttons lead to, each in a fresh game, and prints those that do nothing: nothing is
// written, sent, said, copied or opened, and the picture stays as it was. Also prints buttons that lie below something
// else. With each button stands what was pressed to get there.
// dead_buttons [offline] [online] [round] [--phone] [--size=844x390] [--classic]
// Without words: all three, some 700 presses in a few minutes. Some printed buttons are not dead: EXIT, which ends the
// program, those that open the desktop's window for files, and on phones the button that sends a line, while the line
// is empty.
#include "core/audio.h"
#include "game/game.h"
#include "net/net.h"
#include "platform/system/system.h"
#include "support/game_server.h"
#include "support/shots.h"
#include "ui/connect/connection.h"
#include "ui/frame/screens.h"
#include "ui/play/round_flow.h"
#include "ui/shell/shell.h"
#include "ui/shell/turning.h"
#include <deque>
#include <iostream>
#include <typeinfo>

namespace {

constexpr size_t MOST_PRESSES = 4;   // from a page of the shell to a place
constexpr int MOST_ALIKE = 12;       // buttons of one list that are pressed

struct Place {
    std::string start, page{};            // page: of the shell; empty: the one to which the start leads
    std::vector<std::string> presses{};   // from there on
    std::string way() const {
        std::string all = start + " " + page;
        for (const std::string& button : presses) all += " > " + button;
        return all;
    }
};

struct FreshGame : Shots {
    FreshGame(int count, char** given, const Place& place) : Shots(count, given) {
        Settings->shell_ui = !options.has("classic");
        Settings->bg_effects = false, Settings->ambience = 0;   // else the picture always changes
        main = open();
        for (const char* room : {"Pure", "Cookies"}) server.rooms[room] = {.desc = room, .pri = 1};
        server.join("Bob"), server.join("Cid"), server.join("Dee", "Pure");
        if (place.start != "offline") {
            main->connection->connect("127.0.0.1", server.port(), Protocol::MODE_ZELVARIN);
            wait_until([] { return !Net->current_channel.empty(); });
        }
        if (place.start == "round") {
            Net->send_startgame(true);
            wait_until([this] { return main->round->in_progress; });
        }
        advance_ms(2000);
        if (!place.page.empty()) main->shell->go(place.page), main->screens->show(*main->shell), advance_ms(100);
        for (const std::string& name : place.presses)
            if (Button* button = find(name)) button->press(), advance_ms(300);
    }

    // The buttons that can be pressed now, by name and words without numbers
    std::vector<std::pair<std::string, Button*>> buttons() const {
        std::vector<std::pair<std::string, Button*>> all;
        std::map<std::string, int> same;
        std::map<Control*, int> alike;
        (layer() ? layer() : &scene.root())->walk([&](Control& c) {
            auto* const button = dynamic_cast<Button*>(&c);
            // Cards turn by themselves, so a dot may belong to the present card
            if (!button || button->disabled() || !button->shown() || c.above<Dots>()) return c.visible();
            if (++alike[c.parent()] > MOST_ALIKE) return true;
            std::string name = c.name + "|";
            c.walk([&name](Control& part) { return part.visible() && (name += words(part), true); });
            std::erase_if(name, [](char letter) { return letter >= '0' && letter <= '9'; });
            const int number = ++same[name];
            all.emplace_back(number > 1 ? fmt("%s (%d)", name, number) : name, button);
            return true;
        });
        return all;
    }
    Button* find(const std::string& name) const {
        for (auto& [known, button] : buttons())
            if (known == name) return button;
        return nullptr;
    }

    Control* layer() const { return main->popups->top() ? main->popups->top() : scene.modal(); }
    std::string where() const {   // the same for all dialogs with one title
        if (Control* const over = layer()) {
            std::string title;
            over->walk([&title](Control& c) { return c.visible() && title.empty() && (title = words(c), true); });
            return typeid(*over).name() + title;
        }
        if (!main->shell->showing()) return typeid(*main->screens->current()).name() + Game->solo_mode;
        return main->shell->at().starts_with("who/") ? "who" : main->shell->at();
    }

    // Whether the player notices that the button was pressed. painted: goes by the picture, too, which takes long
    bool answers(const std::string& name, bool painted) {
        if (painted) advance_ms(4000);   // the count before a round and the search for games are over then
        const Look first = look(painted);
        sent();
        advance_ms(1200);
        const Look before = look(painted);
        const std::set<std::string> chatter = sent();
        set_clipboard({});
        Button* const button = find(name);
        if (!button) return true;   // the button stood on a card that has turned by itself
        covered = !press(*button);
        advance_ms(400);
        for (const std::string& line : sent())
            if (!chatter.contains(line)) return true;
        const Look after = look(painted);
        const auto restless = differences(first, before);
        for (const void* part : differences(before, after))
            if (!restless.contains(part)) return true;
        int changed = 0;
        for (size_t i = 0; i < after.picture.rgba.size(); ++i) {
            const auto differ = [i](const Look& a, const Look& b) {
                return std::abs(a.picture.rgba[i] - b.picture.rgba[i]) > 10;
            };
            changed += !differ(first, before) && differ(before, after);
        }
        return changed > 30;
    }

    bool covered = false;   // something else has heard the last press
    Weak<MainScreen> main;

private:
    struct Look {
        std::map<const void*, std::string> parts{};   // by control, and what is no control
        Pixels picture{};
    };
    static std::string words(Control& of) {
        if (auto* label = dynamic_cast<Label*>(&of)) return label->text();
        if (auto* rich = dynamic_cast<RichText*>(&of)) return rich->text();
        if (auto* field = dynamic_cast<TextField*>(&of)) return field->text() + field->hint() + field->selected();
        if (auto* slider = dynamic_cast<Slider*>(&of)) return fmt("%f", slider->value());
        if (auto* area = dynamic_cast<ScrollArea*>(&of)) return fmt("%.0f %.0f", area->offset().x, area->offset().y);
        auto* const button = dynamic_cast<Button*>(&of);
        return button ? button->text() : "";
    }
    Look look(bool painted) const {
        Look now;
        scene.root().walk([&now](Control& c) {
            const auto* const button = dynamic_cast<Button*>(&c);
            const auto* const toggle = dynamic_cast<Toggle*>(&c);
            if (c.visible())
                now.parts[&c] = fmt("%s %.0f %.0f %d %d", words(c), c.size().x, c.size().y,
                    button && button->disabled(), toggle && toggle->on());
            return c.visible();
        });
        std::string& others = now.parts[nullptr] = last_opened;
        if (scene.typing()) others += " typing";
        if (Audio->voice_busy_ms() > 0) others += " speaks";
        read_clipboard({main.get(), [&others](const std::string& text) { others += text; }});
        if (Game->in_game) now.parts[&Game->active] = fmt("%d %d", Game->active.rot, Game->active.col);
        if (painted) now.picture = picture();
        return now;
    }
    static std::set<const void*> differences(const Look& a, const Look& b) {
        std::set<const void*> all;
        for (const Look* look : {&a, &b})
            for (auto& [part, is] : look->parts) {
                const auto& others = (look == &a ? b : a).parts;
                if (const auto other = others.find(part); other == others.end() || other->second != is)
                    all.insert(part);
            }
        return all;
    }
    std::set<std::string> sent() {   // the kinds of lines that were sent
        std::set<std::string> all;
        for (const std::string& line : server.take_lines("Nova")) all.insert(line.substr(0, line.find(' ')));
        return all;
    }
    bool press(Button& button) {   // as players do; false: something else hears it
        for (auto* area = button.above<ScrollArea>(); area; area = area->above<ScrollArea>()) area->reveal(button);
        frame(), frame();
        Event event{.kind = Event::press, .at = button.rect_in(scene.root()).center(), .button = 1};
        if (is_phone()) event.finger = 0;
        const Weak<Button> pressed = button;
        send(event);
        frame();
        const Control* const hit = scene.pressed();
        const bool hears = !pressed || (hit && (pressed->contains(hit) || hit->contains(pressed.get())));
        event.kind = Event::release;
        send(event);
        frame();
        if (!is_phone()) send({.kind = Event::move, .at = {-1, -1}});   // a button under the mouse looks different
        return hears;
    }

    GameServer server;
};

}

int main(int count, char** given) {
    std::vector<std::string> starts = FreshGame(count, given, {"offline"}).options.words;
    if (starts.empty()) starts = {"offline", "online", "round"};
    int presses = 0;
    for (const std::string& start : starts) {
        std::set<std::string> known, alive;   // places; buttons that stand on many pages
        std::deque<Place> places{{start}};
        for (; !places.empty(); places.pop_front()) {
            const Place place = places.front();
            std::vector<std::string> names;
            {
                const FreshGame game(count, given, place);
                known.insert(game.where());
                for (auto& [name, button] : game.buttons()) names.push_back(name);
            }
            for (const std::string& name : names) {
                auto game = std::make_unique<FreshGame>(count, given, place);
                const Button* const button = game->find(name);
                if (!button) continue;
                const Vec2 at = button->rect_in(scene.root()).center();
                const std::string what = fmt("%s at %.0f,%.0f", name, at.x, at.y);
                if (!game->layer() && !alive.insert(what).second) continue;
                const auto* const toggle = dynamic_cast<const Toggle*>(button);
                const bool chosen = toggle && toggle->on(), opens_list = dynamic_cast<const Choice*>(button);
                ++presses;
                if (game->answers(name, false)) {
                    if (game->covered) std::cout << "Covered: " << place.way() << " > " << what << std::endl;
                    if (opens_list || place.presses.size() == MOST_PRESSES || !known.insert(game->where()).second)
                        continue;
                    const bool on_page = game->main->shell->showing() && !game->layer();
                    places.push_back(on_page ? Place{start, game->main->shell->at()} : place);
                    if (!on_page) places.back().presses.push_back(name);
                } else if (!chosen) {
                    game.reset();   // a program has only one game at a time
                    game = std::make_unique<FreshGame>(count, given, place);
                    if (!game->answers(name, true)) std::cout << "Dead: " << place.way() << " > " << what << std::endl;
                }
            }
        }
    }
    std::cout << presses << " presses\n";
}
