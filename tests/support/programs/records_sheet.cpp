// Draws what the records show, to look at: records_sheet FOLDER. Cards to post, crests, the replay's bar and list.
#include "base/clock.h"
#include "core/looks.h"
#include "game/replay.h"
#include "support/services.h"
#include "support/sheet.h"
#include "ui/frame/popups.h"
#include "ui/records/recap_card.h"
#include "ui/records/replay_bar.h"
#include "ui/records/replay_list.h"
#include "ui/records/seat_crest.h"
#include "ui/records/share_card.h"

namespace {

void save_card(const CardExport::Paint& paint, const std::string& path) {
    Target target(1);
    target.paint(CardExport::SIZE, paint);
    save(target.pixels(), path);
}

void cards(const std::string& folder) {
    const ShareCard full{.nick = "Nova_Kestrel", .tier = 7, .rating = 2043, .best = ShareCard::Ladder{"Pure", 2043, "Master"}, .games = 1240, .wins = 702,
        .axes = radar_axes_for({{"ppm", 82}, {"apm", 44}, {"winpct", 57}, {"tetpct", 31}, {"yield", 74}, {"down", 52}}), .registered = true, .banner = "storm", .mastery = "Volt Master"};
    save_card([&](Canvas& c) { full.draw(c); }, folder + "/share_full.png");
    const ShareCard fresh{.nick = "Player", .games = 3, .wins = 1};
    save_card([&](Canvas& c) { fresh.draw(c); }, folder + "/share_new.png");

    const RecapCard month{.summary = {{"key", "2026-11"}, {"month", "November"}, {"year", "2026"}, {"games", 143}, {"online", 101}, {"wins", 47}, {"streak", 6}, {"solo", 42},
        {"secs", 52260}, {"lines", 3120}, {"room", List{"pure", 61}}, {"rival", List{"Wanderer_of_the_North", 17}}, {"mode", List{"Sprint", 12}},
        {"achv", List{List{"★", "First Blood"}, List{"🛡", "Centurion"}, List{"⚡", "Speedster"}, List{"💎", "Ascendant"}, List{"🌩", "Tempest"}}}}, .nick = "Nova_Kestrel"};
    save_card([&](Canvas& c) { month.draw(c); }, folder + "/recap.png");
}

void crests(const std::string& folder) {
    Headless screen({1280, 420});
    Control& root = scene.root();
    root.set_skin(ui_skin());
    auto& ground = root.add<Panel>(Box{.fill = Palette->BG_DEEP});
    auto& rows = ground.add<Column>(24);
    rows.set_margin(20);
    for (const auto label : {SeatCrest::below, SeatCrest::after}) {
        auto& row = rows.add<Row>(6);
        for (int tier = -2; tier <= 8; ++tier) {
            if (tier > -2) Net->ratings[tier + 2] = {tier, tier % 2 == 0};
            else Net->ratings.erase(0);
            row.add<SeatCrest>(tier + 2, SeatCrest::Style{.width = label == SeatCrest::below ? 52.f : 20.f, .letter = label == SeatCrest::below ? 32.f : 12.f, .name = 10, .label = label});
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
        ReplayFiles::write(ReplayFiles::path_of(1790000000 + i * 5400), {{"date", 1790000000 + i * 5400}, {"duration_ms", 80000 + i * 7000}, {"fav", i == 5}, {"channel", "pure"}, {"versus", i == 2},
            {"players", Map{{"1", Map{{"nick", "Nova"}}}, {"2", Map{{"nick", "Kite"}}}, {"3", Map{{"nick", i == 3 ? "Wanderer of the far North" : "Bram"}}}}}, {"events", events}});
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

}

int main(int count, char** arguments) {
    const std::string folder = count > 1 ? arguments[1] : "records_sheet";
    GameServices services;
    Replay.start();
    { Headless screen({64, 64}); cards(folder); }
    crests(folder);
    replays(folder, {1280, 800}, "replay");
    replays(folder, {420, 800}, "replay_narrow");
    Replay.stop();
}
