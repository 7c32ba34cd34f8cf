// Presses, clicks, touches, types, turns and resizes at random, to find what crashes:
// monkey SEED [STEPS] [PLACE…]
// The program goes from one kind of game to the next, all of PLACES or those that are named, on a device that the seed
// chooses. Servers send anything, break the connection, and start rounds at any time; half of the settings and replays
// are damaged. A build with SANITIZE=ON finds the most. The same seed does the same as long as the screens do.
#include "app/services.h"
#include "base/random.h"
#include "core/i18n.h"
#include "core/palette.h"
#include "core/themes.h"
#include "game/game.h"
#include "game/replay.h"
#include "net/net.h"
#include "platform/controls/controls.h"
#include "platform/system/files.h"
#include "platform/system/headless.h"
#include "support/game_server.h"
#include "support/net_fuzz.h"
#include "support/scratch_folder.h"
#include "support/settled.h"
#include "ui/campaign/palisar.h"
#include "ui/connect/connection.h"
#include "ui/connect/host_game.h"
#include "ui/fight/training.h"
#include "ui/frame/main_screen.h"
#include "ui/frame/screens.h"
#include "ui/help/tutorial_practice.h"
#include "ui/records/records.h"
#include "ui/records/replays.h"
#include "ui/solo/solo_start.h"
#include "ui/solo/two_players.h"
#include "ui/trials/zodiac_trials.h"
#include <iostream>

namespace {

struct Monkey : Headless {
    explicit Monkey(uint64_t seed) : dice(seed) {
        settle_in();
        const int device = any(4);   // a window, one with a pad, a phone lying flat or upright
        set_pad(device == 1);
        set_phone(device >= 2);
        resize(device < 2 ? Vec2{1280, 860} : device == 2 ? Vec2{844, 390} : Vec2{390, 844});
        Settings->zodiac_cleared = any(13);
        Settings->zodiac_intro_seen = Settings->palisar_intro_seen = any(2);
        Settings->shell_ui = any(5) > 0;
        for (GameServer& server : servers) {
            server.rooms["ring"] = {.versus = true, .count = 3};
            server.join("Kelda"), server.join("Bram"), server.join("Rex", "ring");
        }
        main.start();
    }
    ~Monkey() override {
        scene.root().clear();
        frame();
    }
    int any(int below) { return dice.range(0, below - 1); }
    template <class T> const T& one_of(const std::vector<T>& all) { return all[size_t(any(int(all.size())))]; }
    void frames(int count) {
        while (count-- > 0) frame();
    }

    void log_in(GameServer& server) {
        main.connection->connect("127.0.0.1", server.port(), Protocol::MODE_ZELVARIN);
        for (int i = 0; i < 300 && Net->current_channel.empty(); ++i) frame();
    }
    Value spoilt(const Value&);   // with values of other kinds here and there
    void spoil(const std::string& file) { write_file(file, to_json(spoilt(load_json(file)))); }
    std::unique_ptr<Services> start();
    void act();
    void tell();

    const ScratchFolder own;
    Random dice;
    const std::unique_ptr<Services> services = start();
    GameServer servers[2];
    MainScreen& main = scene.root().add<MainScreen>();
};

const std::map<std::string, void (*)(Monkey&)> PLACES = {
    {"front", [](Monkey& m) { m.main.screens->show_front(); }},
    {"server",
        [](Monkey& m) {
            GameServer& server = m.servers[m.any(2)];
            m.log_in(server);
            Net->join_channel(m.one_of<std::string>({"lobby", "duel", "pugilox"}));
            m.frames(20);
            server.act("Kelda", "startgame");
        }},
    {"ring",
        [](Monkey& m) {
            m.log_in(m.servers[0]);
            Net->join_channel("ring");
            m.frames(20);
            m.servers[0].act("Rex", "startgame");
        }},
    {"host",
        [](Monkey& m) {
            m.main.host_game->start(0);
            m.frames(60);
            Net->send_startgame(true);
        }},
    {"training", [](Monkey& m) { m.main.training->start_match(1 + m.any(5)); }},
    {"campaign",
        [](Monkey& m) {
            m.main.palisar->start();
            m.main.palisar->switch_episode(m.any(5));
            m.main.palisar->briefing(m.any(3));
            if (m.any(4)) m.main.palisar->start_mission();
        }},
    {"trials", [](Monkey& m) { m.main.trials->start(); }},
    {"two", [](Monkey& m) { m.main.two_players->start({}, m.any(2)); }},
    {"solo", [](Monkey& m) { m.main.solo->start(std::string(SOLO_MODES[size_t(m.any(int(SOLO_MODES.size())))].id)); }},
    {"cpu", [](Monkey& m) { m.main.solo->start_cpu_game({.bots = 2 + m.any(5), .specials = m.any(2) == 1}); }},
    {"lessons", [](Monkey& m) { m.main.lessons->start(); }},
    {"replay",
        [](Monkey& m) {
            const auto all = Replay->list();
            if (all.empty()) return;
            const std::string path = m.one_of(all).path;
            if (m.any(2)) m.spoil(path);
            m.main.records->replays->play(path);
        }},
};

Value Monkey::spoilt(const Value& value) {
    if (any(30) == 0)
        return one_of<Value>({{}, -1, 0, 7, 1e300, INT64_MAX, INT64_MIN, true, "", "[b]", "-5", std::string(5000, 'x'),
            List{}, List{1, "a", Map{}}, Map{}, Map{{"1", List{}}}});
    if (value.is_list()) {
        List list;
        for (const Value& one : value.list()) list.push_back(spoilt(one));
        return list;
    }
    if (!value.is_map()) return value;
    Map map;
    for (auto& [key, one] : value.map()) map.set(key, spoilt(one));
    return map;
}
std::unique_ptr<Services> Monkey::start() {
    auto first = std::make_unique<Services>();
    if (any(2)) return first;
    Settings->save_settings();
    first.reset();
    spoil(SettingsStore::PATH);
    return std::make_unique<Services>();
}

void Monkey::tell() {   // in any order
    GameServer& server = servers[any(2)];
    const int what = any(60);
    if (what == 0) server.drop(Net->nick);
    else if (what == 1) server.kick(Net->nick, "Enough");
    else if (what < 30)
        server.send_all(one_of<std::string>({"vs 2 1 60 1 2 0 0", "vsround 1 1 4000", "vsround 1 -1 9000",
            "vsround 1 -2 3000", "vsmatch 2", "vsfx mirror 1 8000", "vsfx brimstone 2 8000", "vsev kd 1 200",
            "vsev sup 7 20", "vscombo 2 5 4", "vstaunt 1 1800", "vschar 1 vex", "vschar 2 nobody",
            "vscostume 1 vex_vampire", "vsarena nowhere", "pline 0 Game starting in 3", "pline 0 Game starting in 1",
            "vsmode 0", "vsmode 1", "vslobby 0", "mwait 1 5 ring", "mwait 0", "vsmeter 2 100", "endgame", "playernum 3",
            "user 1 Zoe", "leave 1", "pause", "unpause", "startgame on 1 2 1 off 1 1 18 0 0 0 0 0 0 0 0 0 0 0 1",
            "bmode orbit", "raid 900 1000 1 2 10 20 2", "raid over 1", "playerlost 1", "playerlost 2", "playerwon 1",
            "spectate 1", "spectate 0"}));
    else
        for (const std::string& line : split(random_input(dice), '\n')) server.send_all(line);
}

void Monkey::act() {
    static const std::vector<Key> KEYS{Key::enter, Key::escape, Key::space, Key::tab, Key::left, Key::right, Key::up,
        Key::down, Key::backspace, Key::f1, Key('z'), Key('x'), Key('c'), Key('1'), Key('2'), Key('d'), Key('t')};
    const auto place = [this] { return Vec2{float(any(int(scene.size().x))), float(any(int(scene.size().y)))}; };
    const int what = any(100);
    if (what < 45) {
        const Key key = one_of(KEYS);
        hold(key);
        frames(any(4));
        release(key);
    } else if (what < 75) {
        std::vector<Control*> buttons;
        scene.root().walk([&buttons](Control& control) {
            if (control.visible() && (dynamic_cast<Button*>(&control) || dynamic_cast<TextField*>(&control)))
                buttons.push_back(&control);
            return control.visible();
        });
        click(buttons.empty() || !any(5) ? place() : one_of(buttons)->rect_in(scene.root()).center());
    } else if (what < 85) {   // a finger, while others may lie there
        const int finger = any(3);
        Vec2 at = place();
        send({.kind = Event::press, .finger = finger, .at = at, .button = 1});
        for (int moves = any(6); moves > 0; --moves) {
            const Vec2 by{float(any(200) - 100), float(any(200) - 100)};
            send({.kind = Event::move, .finger = finger, .at = at = at + by, .moved = by, .button = 1});
            frames(any(3));
        }
        if (any(8)) send({.kind = any(5) ? Event::release : Event::cancel, .finger = finger, .at = at, .button = 1});
    } else if (what < 90) {
        const int button = any(15);
        send({.kind = Event::pad_down, .button = button});
        frame();
        send({.kind = Event::pad_up, .button = button});
    } else if (what < 91) send({.kind = Event::pad_axis, .axis = any(6), .value = float(any(3) - 1)});
    else if (what < 93)
        any(3) ? resize({scene.size().y, scene.size().x}) : resize({float(320 + any(1200)), float(300 + any(800))});
    else if (what < 95)
        type(one_of<std::string>({"hello [b]", "/msg Kelda hi", "/join #duel", "/nick Zoe", "😀é", "99999999999"}));
    else if (what < 96) Palette->apply_theme(THEMES[size_t(any(int(THEMES.size())))].name);
    else if (what < 97) I18n->set_language(any(2) ? "de" : "en");
    else if (what < 98) set_pad(any(2));
    else if (what < 99) advance_ms(any(5000));
    else send({.kind = Event::wheel, .at = place(), .moved = {0, any(2) ? 1.f : -1.f}});
    frames(1 + (any(8) ? 0 : any(20)));
}

}

int main(int count, char** words) {
    const int seed = count > 1 ? std::atoi(words[1]) : 1, steps = count > 2 ? std::atoi(words[2]) : 2000;
    std::vector<std::string> places(words + std::min(count, 3), words + count);
    if (places.empty())
        for (auto& [name, go] : PLACES) places.push_back(name);
    {
        Monkey monkey{uint64_t(seed)};
        for (int step = 0; step < steps && monkey.main.alive(); ++step) {
            if (step % 150 == 0) {
                const std::string& place = monkey.one_of(places);
                std::cout << "seed " << seed << ", step " << step << ": " << place << ", " << memory_used() / 1'000'000
                          << " MB" << std::endl;
                monkey.main.screens->show_front();
                PLACES.at(place)(monkey);
            }
            if (monkey.any(5) == 0) monkey.tell();
            monkey.act();
        }
    }
    std::cout << "seed " << seed << " done\n";
}
