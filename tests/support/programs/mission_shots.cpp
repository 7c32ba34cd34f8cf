// Plays a mission of the campaign without a display and saves pictures to look at:
// mission_shots FOLDER [SECONDS…] [--mission=e1m1] [--theme=Palisar] [--size=1280x860] [--phone] [--pace=900] [--strip=8,120] [--level=1] [--squad=marshal,anchor,stitch] [--still] [--intro] [--bare] [--clears=4,2]
// A CPU player steers: a piece every `pace` ms. Seconds count from GO. strip: from the next shot after each moment on so many pictures, as many ms apart;
// clears: at each moment the mission takes these, as if the player had just made them;
// intro: one more while the first line is said; bare: without the scene, to see what it costs
#include "app/services.h"
#include "base/clock.h"
#include "base/counters.h"
#include "core/palette.h"
#include "core/settings.h"
#include "game/episode.h"
#include "game/game.h"
#include "support/settled.h"
#include "support/sheet.h"
#include "ui/campaign/scene_view.h"
#include "ui/frame/main_screen.h"
#include "ui/frame/screens.h"
#include "ui/play/game_view.h"
#include "ui/play/round_flow.h"
#include "ui/play/round_lead.h"
#include <chrono>
#include <cstdio>

struct Lead : RoundLead {                          // the scene shows the end
    bool round_over(bool) override { return true; }
    void close() override {}
};

struct Steers : Owner {                            // as a player would: a turn or a step at a time, then down
    explicit Steers(int ms) : pace(ms) { waits = every_ms(this, 60, [this] { act(); }); }
    void act() {
        if (!Game->can_act()) return;
        if (Game->pieces_dropped != piece) {
            piece = Game->pieces_dropped;
            since = now_ms();
            search.field = Game->field;
            to = search.choose_placement(Game->active.type).value_or(BlockBot::Placement{Game->active.rot, Game->active.col});
        }
        if (now_ms() - since < pace / 3) return;
        if (Game->active.rot != to.rot && turns++ < 4) return Game->rotate(1);
        const int way = to.col - Game->active.col;
        if (way && moves++ < 12) return void(Game->move(way > 0 ? 1 : -1));
        if (now_ms() - since < pace) return;
        turns = moves = 0;
        Game->hard_drop();
    }
    BlockBot search{1, 5, 3, Random(5)};
    BlockBot::Placement to;
    int64_t since = 0;
    int pace, piece = -1, turns = 0, moves = 0;
    Wait waits;
};

int main(int count, char** words) {
    std::string folder = "/tmp", theme = "Palisar", id = "e1m1";
    Vec2 size{1280, 860};
    std::vector<int> moments;
    std::vector<std::string> squad, clears;
    int pace = 900, strip = 0, apart = 120, level = 1;
    bool phone = false, still = false, intro = false, bare = false;
    for (int i = 1; i < count; ++i) {
        const std::string word = words[i], value = word.substr(std::min(word.size(), word.find('=') + 1));
        if (word.starts_with("--theme=")) theme = value;
        else if (word.starts_with("--mission=")) id = value;
        else if (word.starts_with("--size=")) size = {std::stof(value), std::stof(value.substr(value.find('x') + 1))};
        else if (word.starts_with("--pace=")) pace = std::stoi(value);
        else if (word.starts_with("--level=")) level = std::stoi(value);
        else if (word.starts_with("--squad=")) squad = split(value, ',');
        else if (word.starts_with("--clears=")) clears = split(value, ',');
        else if (word.starts_with("--strip=")) strip = std::stoi(value), apart = std::stoi(value.substr(value.find(',') + 1));
        else if (word == "--phone") phone = true;
        else if (word == "--still") still = true;
        else if (word == "--intro") intro = true;
        else if (word == "--bare") bare = true;
        else if (const auto number = whole_number(word)) moments.push_back(int(*number));
        else folder = word;
    }
    if (moments.empty()) moments = {3, 20};

    Headless display(size);
    display.set_phone(phone);
    auto services = std::make_unique<Services>();
    Settings->nick = "NOVA";
    Settings->nick_chosen = true;
    auto& main = scene.root().add<MainScreen>();
    settle_in();
    main.start();
    Palette->apply_theme(theme);
    display.frame();

    const int episode = std::clamp(id.size() > 1 ? id[1] - '1' : 0, 0, 4), number = std::clamp(id.size() > 3 ? id[3] - '1' : 0, 0, 2);
    if (squad.empty()) squad = Episode::squad_of(episode, number);
    Game->round_seed = 7;
    Game->episode_cfg = Episode::finished(Episode::find_mission(id), level);
    Game->episode_squad = squad;
    Game->start_local_game(0, false, "episode");
    Game->episode_hold(-1, "launch");
    Lead lead;
    main.round->set_lead(&lead);
    main.screens->show_game();
    EpisodeScene story(Game->episode_cfg, squad);
    if (!bare) main.game_view->play_area->add<SceneView>(story, *main.game_view);
    bool go = false;
    story.begin_intro([&go] {
        Game->episode_release("launch");
        go = true;
    });
    std::unique_ptr<Steers> player;
    if (!still) player = std::make_unique<Steers>(pace);

    display.set_frame_ms(33);                      // drawing is slow without a graphics card
    int frames = 0;
    const auto began = std::chrono::steady_clock::now();
    const auto save_now = [&](const std::string& name) { save(display.picture(), fmt("%s/%s_%s.png", folder, id, name)); };
    int64_t from = -1;
    for (const int moment : moments) {
        while (from < 0 || now_ms() - from < moment * 1000) {
            display.frame();
            ++frames;
            if (go && from < 0) from = now_ms();
            if (intro && frames == 50) save_now("intro");
        }
        for (const std::string& rows : clears)
            if (const auto rules = Runner::running()) rules->on_clear(*Game.operator->(), std::stoi(rows), {19, 20, 21, 22});
        for (int i = 0; strip && i < 900 && story.lights.empty(); ++i) display.frame();
        save_now(fmt("%03d", moment));
        for (int i = 1; i < strip; ++i) {
            for (int64_t until = now_ms() + apart; now_ms() < until;) display.frame();
            save_now(fmt("%03d_%02d", moment, i));
        }
        const auto rules = Runner::running();
        std::printf("%3d s  draw calls %3d  %.1f ms a frame  clears %d/%d/%d/%d  fell %d  rows in %d  %s\n", moment, int(draw_calls.last()), std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - began).count() / std::max(1, frames), rules->clears[0],
            rules->clears[1], rules->clears[2], rules->clears[3], rules->fell, rules->rows_in, rules->done ? rules->why.c_str() : "runs");
    }
    main.round->set_lead(nullptr);
    scene.root().clear();
    display.frame();
    services.reset();
}
