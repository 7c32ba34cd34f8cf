// The stage between the wells, alone: what it shows of a fight that the rules tell.
#include "base/jobs.h"
#include "game/fighters.h"
#include "game/game.h"
#include "platform/system/files.h"
#include "support/compare.h"
#include "support/main_screen_fixture.h"
#include "ui/fight/versus_hud.h"
#include "ui/field/particles.h"

namespace {

struct StageTest : MainScreenTest {
    VersusHud* stage = nullptr;

    StageTest() {
        services = std::make_unique<Services>();
        Settings->ambience = 0;   // no lamps that sway
        resize({475, 520});
        set_frame_ms(20);
        meet("Ann", "Bob");
        stage = &scene.root().add<VersusHud>();
        stage->anchor({0, 0, 1, 1});
        settle_in();
        frame();
    }
    static void meet(const std::string& one, const std::string& other, int round = 0) {
        Table table;
        table.our_slot = 1;
        table.players = {{1, {.nick = one}}, {2, {.nick = other}}};
        table.versus_mode = true;
        table.vs_seats = {1, 2};
        table.vs_round = round;
        table.vs_chars = {{1, "jolt"}, {2, "vex"}};
        table.vs_arena = "temple";
        Net->show_table(table);
    }
    const FighterView& left() const { return stage->fighter(0); }
    void begin() {
        stage->stage();
        Game->game_started.emit();
        Net->vs_state.emit(Net->vs_round = 1);
    }
};

}

// Fault: where the server names no arena, each player saw another one.
TEST_F(StageTest, BothFightersSeeTheSameArena) {
    const auto seen_by = [](int seat) {
        Table table = Net->server_table();
        table.our_slot = seat;
        table.players = {{1, {.nick = "Ann"}}, {2, {.nick = "Bob"}}};
        table.versus_mode = true;
        table.vs_seats = {1, 2};
        Net->show_table(table);
        return match_arena();
    };
    EXPECT_EQ(seen_by(1), seen_by(2));
}

// Fault: what a fight left behind was put back line by line, and a combo of the first one broke in the second.
TEST_F(StageTest, ASecondFightLooksLikeTheFirst) {
    const auto opening = [this] {
        fx_random = Random(7);
        begin();
        advance_ms(300);
        return picture();
    };
    const Pixels first = opening();
    Net->vs_hp = {{1, 20}, {2, 0}};
    Net->vs_combo_changed.emit(1, 3, 4);
    Net->vs_taunt.emit(2, 1800);
    Net->vs_fx.emit("overclock", 2, 5000);
    Net->vs_event.emit("kd", 2, 40);
    Net->vs_match_over.emit(1);
    advance_ms(3000);
    EXPECT_TRUE(says("YOU WIN"));
    Net->vs_event.emit("kd", 1, 40);   // still on its way as the next one begins
    frame();
    meet("Ann", "Bob");
    stage->stage();
    advance_ms(4000);   // the crowd calms down
    EXPECT_EQ(different(opening(), first), 0);
    Net->vs_combo_changed.emit(1, 0, 0);
    frame();
    EXPECT_FALSE(says("BROKEN"));
}

// Where both play the same fighter, only the seat tells who fires a super.
TEST_F(StageTest, ASuperIsFiredByItsOwner) {
    for (const std::string& fighter : Fighters::roster()) {
        const FighterSuper& super = Fighters::super_of(fighter);
        meet("Ann", "Bob");
        Net->vs_chars = {{1, fighter}, {2, fighter}};
        begin();
        advance_ms(2000);
        Net->vs_fx.emit(std::string(super.kind), super.on_self ? 1 : 2, 3000);
        EXPECT_EQ(left().pose(), FighterView::attack) << fighter;
    }
}

TEST_F(StageTest, ATauntEndsWhenItsTimeIsOver) {
    begin();
    advance_ms(1500);
    Net->vs_taunt.emit(1, 1800);
    advance_ms(1700);
    EXPECT_EQ(left().pose(), FighterView::taunt);
    advance_ms(200);
    EXPECT_TRUE(left().waits());
    Net->vs_round_over.emit(1, 1, 5000);
    advance_ms(500);
    Net->vs_taunt.emit(1, 1800);
    frame();
    EXPECT_EQ(left().pose(), FighterView::win) << "he is celebrated already";
}

// Fault: where a server tells health before the blow, a blow of 42 that left 38 counted as a knockout.
TEST_F(StageTest, ABlowDecidesWhenNoHealthIsLeft) {
    const struct {
        const char* name;
        int before, damage, after;
        bool health_first, decides;
    } cases[] = {{"health first, some left", 80, 42, 38, true, false},
        {"health first, none left", 40, 40, 0, true, true}, {"blow first, some left", 80, 42, 38, false, false},
        {"blow first, none left", 30, 40, 0, false, true}};
    for (const auto& [name, before, damage, after, health_first, decides] : cases) {
        begin();
        advance_ms(2000);
        Net->vs_hp[2] = health_first ? after : before;
        Net->vs_event.emit("kd", 2, damage);
        Net->vs_hp[2] = after;
        advance_ms(800);
        EXPECT_EQ(says("K.O."), decides) << name;
        meet("Ann", "Bob");
    }
}

TEST_F(StageTest, ItSaysWhoLeft) {
    begin();
    Net->players.erase(2);
    Net->player_left.emit(2, "Bob");
    Net->vs_match_over.emit(1);
    advance_ms(1500);
    EXPECT_TRUE(says("YOU WIN") && says("Bob has left"));
}

TEST_F(StageTest, AFrozenFighterIdlesAgain) {
    FightWatch watch;
    auto &one = scene.root().add<FighterView>(), &other = scene.root().add<FighterView>();
    for (FighterView* fighter : {&one, &other}) fighter->set_skin("jolt", false);
    one.play(FighterView::hit);
    one.pace = 0;
    watch.note("vs_event kd 1");
    const auto look = [&](int ms, float stopped) {
        for (; ms > 0; ms -= 20) {
            frame();
            watch.look(one, other, {.seconds = 0.02f, .pace = 1, .stopped = stopped, .plays = true});
        }
    };
    look(400, 0);
    EXPECT_EQ(one.pose(), FighterView::hit);
    look(200, 0);
    EXPECT_EQ(one.pose(), FighterView::idle);
    look(100, 0.4f);
    finish_jobs();
    const std::string log = read_file(FightWatch::LOG).value_or("");
    EXPECT_NE(log.find("STALL me jolt state=hit"), log.npos) << log;
    EXPECT_NE(log.find("last=vs_event kd 1 "), log.npos) << log;
    EXPECT_EQ(std::count(log.begin(), log.end(), '\n'), 2)
        << "one for the fighter, one for the blow that never ends: " << log;
}
