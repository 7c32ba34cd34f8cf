// Draws the opponents' view to look at: opponents_sheet FOLDER [NAME]. A picture for each layout, mark and theme.
#include "base/frame_loop.h"
#include "core/looks.h"
#include "support/services.h"
#include "support/sheet.h"
#include "ui/field/board_view.h"
#include "ui/field/opponents.h"

namespace {
std::map<int, Field> played;   // fields of CPU players after half a minute

struct PlayRoom {   // a play screen of own well and opponents
    static constexpr const char* NAMES[] = {"NOVA", "KITE", "[ABC] BRAM", "ODA", "PIXEL9", "JUNO", "OVERSEER"};

    Headless screen;
    Opponents* view = nullptr;

    explicit PlayRoom(const std::string& theme = "Synthwave", Vec2 pixels = {1600, 900}) : screen(pixels) {
        Palette->apply_theme(theme);
        Game.start();
        Net->mode = Protocol::MODE_ZELVARIN;
    }
    ~PlayRoom() {
        scene.root().clear();
        screen.frame();
        Game.stop();
        Net.start();
        Settings.start();
    }
    void seat(std::initializer_list<int> slots) {
        for (const int slot : slots) {
            Net->players[slot] = {.nick = NAMES[slot - 1], .team = slot == 2 ? "Night Shift" : ""};
            Game->opp_fields[slot] = played[slot == 7 ? 2 : slot];
            Game->opp_added.emit(slot);
        }
    }
    void build(float well = 1) {
        Control& root = scene.root();
        root.set_skin(ui_skin());
        root.add<PictureBox>(load_picture(Palette->backdrop), Fit::cover).set_own_tint(Palette->backdrop_tint);
        auto& row = root.add<Row>(18);
        row.set_margin(20);
        if (well > 0) row.add<BoardView>().expand(well);
        view = &row.add<Opponents>();
        view->expand(1.7f);
        frames(2);
    }
    void frames(int count) {
        for (int i = 0; i < count; ++i) screen.frame();
    }
    void save(const std::string& path) const { ::save(screen.picture(), path); }
};

void play() {   // without drawing
    FakeTime time;
    Settings->bot_difficulty = 3;
    Game.start();
    Game->round_seed = 11;
    Game->start_local_game({.bots = 5});
    for (int i = 0; i < 60 * 28; ++i) time.frame();
    for (auto& [slot, field] : Game->opp_fields) played[slot] = field;
    Game.stop();
}

const std::vector<std::pair<std::string, std::function<void(PlayRoom&)>>> PICTURES = {
    {"one",
        [](PlayRoom& t) {
            t.seat({2});
            t.build();
        }},
    {"two",
        [](PlayRoom& t) {
            t.seat({2, 3});
            t.build();
        }},
    {"three",
        [](PlayRoom& t) {
            t.seat({2, 3, 4});
            t.build();
        }},
    {"four",
        [](PlayRoom& t) {
            t.seat({2, 3, 4, 5});
            t.build();
        }},
    {"five",
        [](PlayRoom& t) {
            t.seat({2, 3, 4, 5, 6});
            t.build();
        }},
    {"zoom",
        [](PlayRoom& t) {
            t.seat({2, 3, 4, 5, 6});
            t.build();
            const Vec2 at = t.view->slot_center_global(4) + t.view->rect_in(scene.root()).at() * 0;
            t.screen.send({.kind = Event::press, .at = at, .button = 1, .double_click = true});
            t.screen.send({.kind = Event::release, .at = at, .button = 1});
            t.frames(20);
        }},
    {"raid",
        [](PlayRoom& t) {
            Net->raid_active = true;
            Net->raid_hull = 300, Net->raid_hull_max = 1000;
            t.seat({2, 3, 4, 5, 7});
            t.build();
            t.view->raid_boss_hit(12, "hull");
            t.frames(12);
            t.view->raid_boss_hit(0, "break");
            t.frames(12);
        }},
    {"duel",
        [](PlayRoom& t) {
            Net->versus_mode = true;
            t.seat({2});
            t.build();
        }},
    {"band",
        [](PlayRoom& t) {
            Net->versus_mode = Net->is_spectating = true;
            Net->vs_seats = {3, 2};
            t.seat({2, 3});
            t.build(0);
        }},
    {"marks",
        [](PlayRoom& t) {
            t.seat({2, 3, 4, 5, 6});
            Game->in_game = true;
            for (int row = 2; row < 12; ++row)
                for (int col = 0; col < 8; ++col)
                    Game->opp_fields[5][size_t(row * 12 + col)] = uint8_t(1 + (row + col) % 5);
            t.build();
            Game->targets.changed.emit(3);
            Game->targets.revenge_changed.emit(4);
            t.frames(14);
            Game->attack_event.emit(1, 6, 8);
            t.view->play_ko(2, KoFinisher::make("shatter", Game->opp_fields[2], "NOVA", Palette->player_accent(1)));
            t.frames(12);
        }},
    {"leaving",
        [](PlayRoom& t) {
            t.seat({2, 3, 4, 5, 6});
            t.build();
            Game->opp_fields.erase(3);
            Game->opp_removed.emit(3);
            t.frames(12);
        }},
    {"garbage",
        [](PlayRoom& t) {
            t.seat({2, 3, 4, 5, 6});
            for (int i = 180; i < 264; ++i)
                for (int slot = 2; slot <= 6; ++slot)
                    Game->opp_garbage[slot][size_t(i)] = uint8_t(slot == 6 ? 101 : slot);
            for (int i = 140; i < 150; ++i) Game->opp_fields[2][size_t(i)] = 40;
            for (int i = 200; i < 264; ++i) Game->opp_garbage[3][size_t(i)] = 1;
            Settings->mono_garbage = true;
            for (int slot = 2; slot <= 5; ++slot) Net->flair[slot].well = slot - 1;
            t.build();
        }},
    {"balls",
        [](PlayRoom& t) {   // a replay
            t.seat({2, 3});
            Replay->ball_state[2] = {.balls = {{5.5f, 8}, {2, 12.4f}},
                .bullets = {{8.5f, 6}},
                .caps = {{9, 9, 23}, {1, 5, 26}},
                .ptype = 3,
                .pcells = {{4, 3}, {5, 3}, {6, 3}, {5, 4}}};
            t.build();
            Replay->ball_state.clear();
        }},
    {"scores",
        [](PlayRoom& t) {
            List scores{Value(91250)};
            for (int i = 0; i < 9; ++i)
                scores.push_back(Map{{"name", PlayRoom::NAMES[i % 6]}, {"score", 84000 - i * 7300}});
            Settings->mode_scores.set("marathon", scores);
            Game->solo_mode = "marathon";
            Game->score = 69400;
            t.build();
        }},
    {"daily",
        [](PlayRoom& t) {
            Settings->daily_local_best_day = Settings->daily_submit_day = Game->daily.puzzle().day;
            Settings->daily_local_best = 2310, Settings->daily_submit_score = 1980;
            Game->solo_mode = "daily";
            t.build();
        }},
    {"god",
        [](PlayRoom& t) {
            Game->solo_mode = "zodiac";
            t.build();
            t.view->set_story_god(load_picture("assets/images/zodiac/aries.jpg"),
                load_picture("assets/images/zodiac/aries_roar.jpg"), Palette->NEON_ORANGE);
            Game->trial.progressed.emit(0.6f);
            t.frames(2);
        }},
    {"rage",
        [](PlayRoom& t) {
            Game->solo_mode = "zodiac";
            t.build();
            t.view->set_story_god(load_picture("assets/images/zodiac/leo.jpg"),
                load_picture("assets/images/zodiac/leo_roar.jpg"), Palette->NEON_YELLOW);
            t.view->story_god_rage();
            t.frames(15);
        }},
};
}   // namespace

int main(int count, char** arguments) {
    if (count < 2) return 1;
    const std::string folder = std::string(arguments[1]) + "/", only = count > 2 ? arguments[2] : "";
    const GameServices services;
    play();
    for (auto& [name, fill] : PICTURES) {
        if (!only.empty() && only != name) continue;
        PlayRoom room;
        fill(room);
        room.save(folder + name + ".png");
    }
    for (const char* theme : {"Classic", "Retro", "Ukiyo-e", "Paper", "Zodiac", "Stone"}) {
        if (!only.empty() && only != "themes") continue;
        PlayRoom room(theme);
        room.seat({2, 3, 4, 5, 6});
        room.build();
        Game->targets.changed.emit(5);
        Game->targets.revenge_changed.emit(2);
        room.frames(30);
        room.save(folder + "theme_" + Palette->current_theme + ".png");
    }
    for (const char* frame : {"chunky", "pixel", "marquee"}) {
        if (!only.empty() && only != "frames") continue;
        PlayRoom room;
        Settings->cos_frame = frame;
        room.seat({2, 3, 4, 5, 6});
        room.build();
        room.save(folder + "frame_" + frame + ".png");
    }
    for (const Vec2 pixels : {Vec2{2340, 1080}, Vec2{1024, 768}, Vec2{2560, 1080}}) {
        if (!only.empty() && only != "windows") continue;
        PlayRoom room("Synthwave", pixels);
        room.screen.set_phone(pixels.x == 2340);
        Net->raid_active = pixels.x == 2340;
        room.seat({2, 3, 4, 5, 6});
        if (Net->raid_active) room.seat({7});
        room.build();
        room.save(folder + fmt("window_%d.png", pixels.x));
    }
}
