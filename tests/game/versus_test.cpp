#include "core/settings.h"
#include "game_fixture.h"

namespace {

struct Referee : VsReferee, TrainingReferee {
    std::string log;
    bool ends_rounds = false;
    void on_clear(int, int lines) override { log += "clear" + std::to_string(lines) + " "; }
    void on_knockdown(int) override {
        log += "down ";
        if (ends_rounds) Game->vs_intermission();
    }
    void on_taunt(int) override { log += "taunt "; }
    void on_super(int) override { log += "super "; }
    void player_sent(int) override {}
    void tick_bot(BlockBot&, double) override {}
    void bot_topped(BlockBot&) override {}
};

struct VersusTest : GameTest {
    Referee referee;
    VersusTest() {
        Game->start_local_game({.specials = false});
        Game->local_vs = &referee;
        Net->local_vs = &referee;
        Net->vs_taunts_ok = true;
        Game->lesson.no_gravity = true;
    }
    void clear_rows(int count) {
        Game->field = board(Board(size_t(count), "222222.22222"));
        const Cells* upright = nullptr;
        int rot = 0;
        for (; !upright; ++rot)
            if (Pieces::cells(6, rot)[0].x == Pieces::cells(6, rot)[3].x) upright = &Pieces::cells(6, rot);
        drop(6, rot - 1, 7 - (*upright)[0].x);
    }
};

}

TEST_F(VersusTest, AKnockdownWipesTheBoardAndPlayGoesOn) {
    Game->inventory = {9};
    Game->tricks.meter = 0.5f;
    const int pieces = Game->pieces_dropped;
    Game->field.fill(GameRules::CONCRETE);
    Game->active = {};
    steps(2);   // the next piece has no room
    EXPECT_EQ(referee.log, "down ");
    EXPECT_FALSE(Game->dead);
    EXPECT_EQ(Game->field, Field{});
    EXPECT_NE(Game->active.type, 0);
    EXPECT_EQ(Game->pieces_dropped, pieces + 1);
    EXPECT_EQ(Game->inventory, std::vector<int>{9});
    EXPECT_EQ(Game->tricks.meter, 0.5f);
}

TEST_F(VersusTest, ClearsFillTheMeterAndASuperEmptiesIt) {
    clear_rows(1);
    EXPECT_NEAR(Game->tricks.meter, 0.085, 1e-5);
    clear_rows(2);
    EXPECT_NEAR(Game->tricks.meter, 0.085 + 0.17 * 1.12, 1e-5);
    EXPECT_FALSE(Game->tricks.fire_super());
    clear_rows(4);
    EXPECT_EQ(Game->tricks.meter, 1);
    EXPECT_TRUE(Game->tricks.taunt());
    EXPECT_FALSE(Game->tricks.fire_super()) << "while a taunt runs";
    advance_ms(1900);
    EXPECT_TRUE(Game->tricks.fire_super());
    EXPECT_FALSE(Game->tricks.taunt()) << "15 s after the last one";
    EXPECT_EQ(referee.log, "clear1 clear2 clear4 taunt super ");
}

TEST_F(VersusTest, RoundsWipeAndPausesHoldTheBoard) {
    Game->field = board({"2.2.2.2.2.2."});
    Net->vs_state.emit(1);
    Game->vs_intermission(false);
    EXPECT_FALSE(Game->playing);
    Net->vs_state.emit(1);
    EXPECT_FALSE(Game->playing) << "the same number again";
    Net->vs_state.emit(2);
    EXPECT_TRUE(Game->playing);
    EXPECT_EQ(rows_of(Game->field), Board{"2.2.2.2.2.2."});
    Game->inventory = {9};
    Net->our_slot = 1;
    Net->vs_fx.emit("mirror", 1, 60'000);
    Game->vs_intermission();
    EXPECT_EQ(Game->field, Field{});
    EXPECT_TRUE(Game->inventory.empty());
    Net->vs_state.emit(3);
    EXPECT_TRUE(Game->playing);
    EXPECT_FALSE(Game->tricks.on("mirror")) << "it was fired in the last round";
    EXPECT_NE(Game->active.type, 0);
}

// Fault: the referee ended the round at a knockdown, and a piece entered the board during the break.
TEST_F(VersusTest, AKnockdownMayEndTheRound) {
    referee.ends_rounds = true;
    Game->field.fill(GameRules::CONCRETE);
    Game->active = {};
    steps(2);
    EXPECT_FALSE(Game->playing);
    EXPECT_EQ(Game->active.type, 0);
    advance_ms(2000);
    Game->end_game(false);
    const double pace = Game->ppm();
    advance_ms(2000);
    EXPECT_EQ(Game->ppm(), pace) << "the break ended with the match";
}

TEST_F(VersusTest, Tricks) {
    Net->our_slot = 1;
    Net->vs_fx.emit("pounce", 1, 5000);
    for (int i = 0; i < 40; ++i) {
        for (int type = 1; type <= 7; ++type) EXPECT_NE(Game->tricks.shown_type(type, i % 3), type);
        advance_ms(100);
    }
    Net->vs_fx.emit("crosswind", 2, 5000);
    EXPECT_FALSE(Game->tricks.on("crosswind")) << "meant for another seat";
    Net->vs_fx.emit("crosswind", 1, 2000);
    put(7, 0, 1, 5);
    while (Game->move(-1)) {}
    const int col = Game->active.col;
    advance_ms(700);
    EXPECT_EQ(Game->active.col, col + 1) << "away from the wall, whatever was drawn";
    Net->vs_fx.emit("brimstone", 1, 5000);
    clear_rows(2);
    EXPECT_EQ(Game->tricks.meter, 0);
}

TEST_F(VersusTest, ARefereesTableStays) {
    Game->abort_game();
    Table table;
    table.our_slot = 1;
    table.versus_mode = true;
    table.vs_seats = {1, 2};
    table.players = {{1, {.nick = "NOVA"}}, {2, {.nick = "SPARRING LYNX", .cpu = true}}};
    Net->show_table(table);
    Game->local_vs = &referee;
    Net->local_vs = &referee;
    std::string seen;
    Game->game_started.connect(this, [&] { seen = Net->players.at(2).nick + (Net->versus_mode ? " versus" : ""); });
    Game->start_local_game({.bots = 1});
    EXPECT_EQ(seen, "SPARRING LYNX versus");
    EXPECT_TRUE(Game->versus_active());
    EXPECT_EQ(Game->bots.size(), 1u);
}

TEST_F(VersusTest, AVillainPlaysAsHisMissionSays) {
    Game->abort_game();
    Game->local_vs = nullptr;
    Settings->bot_difficulty = 1;
    Settings->bot_speed = 5;
    Game->mission.start({{"type", "showdown"}, {"cpu_level", 5}, {"cpu_speed", 2}, {"villain", "vanta"}}, {});
    const double at_2 = Game->bots.at(0)->drop_interval;
    EXPECT_TRUE(Game->bots[0]->boss);
    EXPECT_EQ(at_2, BlockBot(2, 5, 2).drop_interval);
    EXPECT_EQ(Settings->bot_speed, 5);
    EXPECT_EQ(Net->players.at(2).nick, "VANTA");
}
TEST_F(VersusTest, ARoundsEndHoldsTheBoardWithoutAnyView) {
    Net->vs_state.emit(1);
    Net->vs_round_over.emit(1, 2, 4000);
    EXPECT_FALSE(Game->playing);
    EXPECT_EQ(Game->field, Field{});
    Net->vs_state.emit(2);
    EXPECT_TRUE(Game->playing);
}
