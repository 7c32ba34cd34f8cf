// Draws what the records show, to look at: records_sheet FOLDER [THEME]. Cards to post, crests, the replay's bar and
// list.
#include "base/encoding.h"
#include "core/looks.h"
#include "core/maker.h"
#include "game/replay.h"
#include "support/services.h"
#include "support/settled.h"
#include "support/sheet.h"
#include "ui/frame/main_screen.h"
#include "ui/kit/popups.h"
#include "ui/people/challenges.h"
#include "ui/people/name_prompts.h"
#include "ui/people/people.h"
#include "ui/people/player_card.h"
#include "ui/records/recap_card.h"
#include "ui/records/records.h"
#include "ui/records/replay_bar.h"
#include "ui/records/replay_list.h"
#include "ui/records/replays.h"
#include "ui/records/seat_crest.h"
#include "ui/records/share_card.h"
#include "ui/records/solo_badges.h"

namespace {

void save_card(const CardExport::Paint& paint, const std::string& path) {
    Target target(1);
    target.paint(CardExport::SIZE, paint);
    save(target.pixels(), path);
}

void cards(const std::string& folder) {
    const ShareCard full{.nick = "Nova_Kestrel",
        .tier = 7,
        .rating = 2043,
        .best = ShareCard::Ladder{"Pure", 2043, "Master"},
        .games = 1240,
        .wins = 702,
        .axes = radar_axes_for({{"ppm", 82}, {"apm", 44}, {"winpct", 57}, {"tetpct", 31}, {"yield", 74}, {"down", 52}}),
        .registered = true,
        .banner = "storm",
        .mastery = "Volt Master"};
    save_card([&](Canvas& c) { full.draw(c); }, folder + "/share_full.png");
    ShareCard longest = full;
    longest.nick = "Wanderer_of_the_far_North_Sea";
    longest.tier = 2;
    longest.best->name = "Sticks & Squares";
    longest.banner = "none";
    save_card([&](Canvas& c) { longest.draw(c); }, folder + "/share_long.png");
    const ShareCard fresh{.nick = "Player", .games = 3, .wins = 1};
    save_card([&](Canvas& c) { fresh.draw(c); }, folder + "/share_new.png");

    const RecapCard month{
        .summary = {{"key", "2026-11"}, {"month", "November"}, {"year", "2026"}, {"games", 143}, {"online", 101},
            {"wins", 47}, {"streak", 6}, {"solo", 42}, {"secs", 52260}, {"lines", 3120}, {"room", List{"pure", 61}},
            {"rival", List{"Wanderer_of_the_North", 17}}, {"mode", List{"Sprint", 12}},
            {"achv", List{List{"★", "First Blood"}, List{"🛡", "Centurion"}, List{"⚡", "Speedster"},
                         List{"💎", "Ascendant"}, List{"🌩", "Tempest"}}}},
        .nick = "Nova_Kestrel"};
    save_card([&](Canvas& c) { month.draw(c); }, folder + "/recap.png");
}

void crests(const std::string& folder) {   // at the sizes in use; in the last rows every second crest is provisional
    PlainScreen screen({1500, 780});
    Control& root = scene.root();
    root.set_skin(ui_skin());
    auto& ground = root.add<Panel>(Box{.fill = Palette->BG_DEEP});
    auto& rows = ground.add<Column>(26);
    rows.set_margin(30);
    struct {
        float width, letter, name;
        SeatCrest::Where label;
        bool all_verified;
    } sizes[] = {{96, 54, 10, SeatCrest::below, true}, {52, 30, 10, SeatCrest::below, true},
        {30, 17, 10, SeatCrest::below, true}, {26, 16, 10, SeatCrest::below, true},
        {18, 11, 10, SeatCrest::after, true}, {14, 10, 9, SeatCrest::in_tooltip, true},
        {52, 30, 10, SeatCrest::below, false}, {18, 11, 10, SeatCrest::after, false}};
    int seat = 0;
    for (const auto& size : sizes) {
        auto& row = rows.add<Row>(size.width > 80 ? 30 : 14);
        for (int tier = -2; tier <= 8; ++tier, ++seat) {
            if (tier > -2) Net->ratings[seat] = {tier, size.all_verified || tier % 2 == 0};
            row.add<SeatCrest>(seat,
                SeatCrest::Style{.width = size.width, .letter = size.letter, .name = size.name, .label = size.label});
        }
    }
    screen.frame(), screen.frame();
    save(screen.picture(), folder + "/crests.png");
    root.clear();
    Net->ratings.clear();
    screen.frame();
}

std::string a_replay() {
    List events;
    for (int i = 0; i < 40; ++i) events.push_back(Map{{"k", "d"}, {"t", i * 2000}, {"s", 3}});
    for (int i = 0; i < 8; ++i)
        ReplayFiles::write(ReplayFiles::path_of(1790000000 + i * 5400),
            {{"date", 1790000000 + i * 5400}, {"duration_ms", 80000 + i * 7000}, {"fav", i == 5}, {"channel", "pure"},
                {"versus", i == 2},
                {"players", Map{{"1", Map{{"nick", "Nova"}}}, {"2", Map{{"nick", "Kite"}}},
                                {"3", Map{{"nick", i == 3 ? "Wanderer of the far North" : "Bram"}}}}},
                {"events", events}});
    return ReplayFiles::path_of(1790000000);
}

void replays(const std::string& folder, Vec2 size, const std::string& name) {
    Headless screen(size);
    Control& root = scene.root();
    root.set_skin(ui_skin());
    root.add<PictureBox>(load_picture(Palette->backdrop), Fit::cover).set_own_tint(Palette->backdrop_tint);
    Popups popups(root);
    Replay->play(a_replay());
    Replay->seek(23000);
    auto& bar = root.add<ReplayBar>();
    for (int i = 0; i < 5; ++i) screen.frame();
    save(screen.picture(), folder + "/" + name + "_bar.png");
    bar.remove();
    Replay->stop();
    open_replay_list(popups, {});
    for (int i = 0; i < 30; ++i) screen.frame();
    save(screen.picture(), folder + "/" + name + "_list.png");
    root.clear();
    screen.frame();
}

struct Windows {   // one after the other over the backdrop
    Headless screen;
    std::string folder;
    explicit Windows(const std::string& folder, Vec2 size, bool phone) : screen(size), folder(folder) {
        screen.set_phone(phone);
        Control& root = scene.root();
        root.set_skin(ui_skin());
        root.add<PictureBox>(load_picture(Palette->backdrop), Fit::cover).set_own_tint(Palette->backdrop_tint);
    }
    ~Windows() {
        scene.root().clear();
        screen.frame();
    }
    void save(const std::string& name) {
        for (int i = 0; i < 30; ++i) screen.frame();
        ::save(screen.picture(), folder + "/" + name + ".png");
    }
};

void people(const std::string& folder, const std::string& name, Vec2 size, bool phone) {
    Windows windows(folder, size, phone);
    auto& main = scene.root().add<MainScreen>();
    Popups& popups = *main.popups;
    Net->players[2] = {.nick = "Wanderer", .team = "Night Shift"};
    Net->flair[2].emblem = 3;
    auto& card = popups.open<PlayerCard>(0, main, 2, "Wanderer", PlayerCard::Place{{40, 40}});
    card.on_whois({{"nick", "Wanderer"}, {"chan", "#pure"}, {"idle", "150"}, {"ping", "79"}, {"reg", "1"},
        {"vet", "Wanderer\x1eHigh Scores\x1e"
                "4\x1e"
                "100"},
        {"rating", "1620|Platinum|40|1"}, {"purl", "https://game.example/p"}, {"games", "204"}, {"wins", "90"},
        {"winpct", "44"}, {"ppm", "78"}, {"apm", "31"}, {"tetpct", "22"}, {"yield", "70"}, {"down", "35"},
        {"tglvl", "8"}, {"tgpieces", "140"}});
    windows.save(name + "_card");
    card.find("stats")->take_focus();
    static_cast<Button*>(card.find("stats"))->press();
    windows.save(name + "_card_stats");
    static_cast<Button*>(card.find("game"))->press();
    windows.save(name + "_card_game");
    card.remove();

    Net->vs_challenge.emit("Wanderer");
    windows.save(name + "_challenge");
    main.people->challenges->answer(false);
    main.people->name_prompts->edit();
    windows.save(name + "_name");
    popups.top()->remove();
    Settings->solo_achv = {"solo_first", "solo_bot_slayer", "solo_high_climber"};
    Settings->solo_games = 34;
    Settings->solo_lines_total = 1234;
    open_solo_achievements(popups);
    windows.save(name + "_achievements");
}

void watching(const std::string& folder) {   // on the game screen
    Headless screen({1280, 800});
    auto& main = scene.root().add<MainScreen>();
    settle_in();
    main.start();
    List events;
    Map players;
    for (int seat = 1; seat <= 6; ++seat) {
        players.set(std::to_string(seat), Map{{"nick", "Player " + std::to_string(seat)}});
        std::string board(264, '\0');
        for (size_t i = 264 - size_t(seat) * 24; i < 264; ++i) board[i] = char((i * i + size_t(seat)) % 6);
        events.push_back(Map{{"k", "f"}, {"t", 100 * seat}, {"s", seat}, {"b", to_base64(board)}});
    }
    ReplayFiles::write(
        ReplayFiles::path_of(5), {{"date", 5}, {"duration_ms", 60000}, {"players", players}, {"events", events}});
    main.records->replays->play(ReplayFiles::path_of(5));
    for (int i = 0; i < 90; ++i) screen.frame();
    save(screen.picture(), folder + "/watching.png");
    main.records->replays->exit();
    scene.root().clear();
    screen.frame();
}

}

int main(int count, char** arguments) {
    const std::string folder = count > 1 ? arguments[1] : "records_sheet";
    GameServices services;
    set_maker_values({{"site", "https://zelvarin.example"}});
    if (count > 2) Palette->apply_theme(arguments[2]);
    Replay.start();
    {
        Headless screen({64, 64});
        cards(folder);
    }
    crests(folder);
    replays(folder, {1280, 800}, "replay");
    people(folder, "desktop", {1280, 800}, false);
    people(folder, "phone", {430 * 2, 860 * 2}, true);
    watching(folder);
    Replay.stop();
}
