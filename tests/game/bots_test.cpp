// CPU players: where they place pieces, what happens to their boards, and how they fight.
#include "core/settings.h"
#include "game_fixture.h"
#include "base/clock.h"
#include "game/field_effects.h"

using Codes = std::vector<int>;
enum { T = 1, L, J, Z, S, I, O };

// ---- One alone

class Bots : public GameTest {
protected:
    Bots() { bot.skill = {.mistake = 0, .look_beam = 1}; }

    void deal(int type) {   // from now on only this piece comes
        rules.piece_weights = {};
        rules.piece_weights[size_t(type)] = 1;
        bot.reset_queue();
    }
    Board after_placing(int type, const Board& before) {
        bot.field = board(before);
        bot.alive = true;
        deal(type);
        EXPECT_TRUE(bot.tick(100).placed);
        return rows_of(bot.field);
    }
    Board after(int code, const Board& before, int mark = 1) {
        bot.field = board(before);
        bot.garbage = {};
        bot.alive = true;
        bot.apply_special(code, mark);
        return rows_of(bot.field);
    }
    RoomRules rules;
    BlockBot bot{2, 3, 3, Random(1), rules};
};

TEST_F(Bots, PlaceThePieceWhereItLeavesTheBestBoard) {
    struct {
        int type;
        Board before, after;
    } cases[] = {
        {O, {"1..111111111", "1..111111111"}, {}},
        {I, {"111111....11"}, {}},
        {I, {"11111111111.", "11111111111.", "11111111111.", "11111111111."}, {}},
        {T, {"11111...1111", "111111.11111"}, {}},
        {L, {"1111111111..", "11111111111.", "11111111111."}, {}},
        {O, {"11111.......", "11111......."}, {"1111122.....", "1111122....."}},
    };
    for (auto& [type, before, after] : cases) EXPECT_EQ(after_placing(type, before), after) << "piece " << type;
}

// A CPU player that also looks at the next piece keeps the gap for it: rows that the present piece clears don't count.
TEST_F(Bots, TheNextPieceMayDecide) {
    const Board gap = {"1..111111111", "1..111111111"};
    bot.skill.look_beam = 3;
    EXPECT_EQ(after_placing(O, gap).size(), 4u);
}

TEST_F(Bots, TheBossBuildsForLargeClears) {
    std::map<bool, std::map<int, int>> clears;   // boss? -> rows at once -> how often
    for (const bool boss : {false, true}) {
        BlockBot one(2, 5, 3, Random(2), rules);
        one.boss = boss;
        for (int i = 0; i < 1000 && one.alive; ++i) ++clears[boss][one.tick(100).lines];
        EXPECT_TRUE(one.alive);
    }
    EXPECT_GT(clears[true][4], 4 * clears[false][4]);
    EXPECT_LT(clears[true][1], clears[false][1] / 2);
}

TEST_F(Bots, AFumbleIsNeverTheBestChoice) {
    bot.field = board({"111111....11"});
    const auto best = bot.choose_placement(I);
    bot.skill = {.mistake = 1, .fumble_pool = 3, .look_beam = 3};
    std::set<int> columns;
    for (int i = 0; i < 100; ++i) columns.insert(bot.choose_placement(I)->col);
    EXPECT_FALSE(columns.contains(best->col));
    EXPECT_EQ(columns.size(), 2u);
}

// Fault: CPU players that avoided every hole built towers of 17 rows, beside rows that were nearly empty.
TEST_F(Bots, BuildNoTowersBesideFreeRoom) {
    for (int level = 1; level <= 4; ++level) {
        int boards = 0, towers = 0;
        for (uint64_t seed = 1; seed <= 20; ++seed) {
            BlockBot one(2, level, 3, Random(seed), rules);
            for (int pieces = 1; pieces <= 100 && one.alive; ++pieces, ++boards) {
                one.tick(100);
                if (pieces % 8 == 0) one.add_garbage(1);
                auto heights = BlockStack(one.field).heights();
                std::sort(heights.begin(), heights.end());
                towers += heights.back() - heights[heights.size() / 2] >= 8;
            }
        }
        EXPECT_LT(towers, boards / 20) << "level " << level;
    }
}

TEST_F(Bots, SpeedAndWhatClearsAddToIt) {
    struct {
        int speed;
        double first, fastest;
    } cases[] = {{0, 2.6, 1.6}, {1, 2.6, 1.6}, {3, 1.725, 1.125}, {5, 0.85, 0.65}, {9, 0.85, 0.65}};
    for (auto [speed, first, fastest] : cases) {
        BlockBot one(2, 3, speed, Random(), rules);
        EXPECT_DOUBLE_EQ(one.drop_interval, first) << speed;
        one.drop_interval = fastest + 0.01;
        rules.piece_weights = {0, 0, 0, 0, 0, 0, 1, 0};
        one.reset_queue();
        one.skill = {};
        one.field = board({"111111....11"});
        EXPECT_EQ(one.tick(100).lines, 1);
        EXPECT_DOUBLE_EQ(one.drop_interval, fastest) << speed;
    }
}

TEST_F(Bots, OneThatMayNotPlaceYetStaysDue) {
    const auto waited = bot.tick(100, false);
    EXPECT_TRUE(waited.due && !waited.placed);
    EXPECT_TRUE(bot.tick(0.001).placed);
    EXPECT_FALSE(bot.tick(0.001).due);
}

TEST_F(Bots, HoldTheWorsePiece) {
    const Board well(4, "11111111111.");
    bot.field = board(well);
    deal(O);
    rules.piece_weights = {0, 0, 0, 0, 0, 0, 1, 0};   // an I follows two squares
    EXPECT_TRUE(bot.tick(100).placed);
    EXPECT_TRUE(bot.tick(100).placed);
    EXPECT_TRUE(bot.tick(100).placed);
    EXPECT_EQ(bot.lines, 4);
}

TEST_F(Bots, TopOut) {
    Board full(22, "1.1111111111");
    full[0] = full[1] = "............";
    EXPECT_EQ(after_placing(I, full).size(), 16u);
    EXPECT_TRUE(bot.alive);
    full[1] = full[2];
    bot.field = board(full);
    deal(O);
    EXPECT_FALSE(bot.tick(100).placed) << "nothing fits";
    EXPECT_FALSE(bot.alive);
    EXPECT_FALSE(bot.tick(100).due);

    full[1] = "............";
    after_placing(O, full);
    EXPECT_FALSE(bot.alive) << "a block is left in the top row";
}

TEST_F(Bots, TricksBendWhatTheyChose) {
    rules.specials_added = 0;
    const Board gap = {"....11111111"};
    struct {
        const char* trick;
        int type;
        Board before, after;
    } cases[] = {
        {"mirror", I, Board(22, gap[0]), Board(21, gap[0])},   // no room on the mirrored side: as chosen
        {"clothesline", I, {"1111.1111111", "1111.1111111"}, {"..1111......", "1111.1111111", "1111.1111111"}},
    };
    for (auto& [trick, type, before, after] : cases) {
        bot.vs_fx_clear();
        bot.vs_fx_arm(trick, 100'500);   // placing takes 100 seconds here
        EXPECT_EQ(after_placing(type, before), after) << trick;
    }
    bot.vs_fx_clear();
    bot.vs_fx_arm("mirror", 100'000'000);
    int fooled = 0;
    for (int i = 0; i < 200; ++i) fooled += after_placing(I, gap) == Board{"........1111", "....11111111"};
    EXPECT_NEAR(fooled, 80, 30) << "a mirror is seen through at times";
    bot.vs_fx_clear();
    EXPECT_EQ(after_placing(I, gap), Board()) << "it is over";
}

TEST_F(Bots, OverclockLastsForThreePiecesAtLeast) {
    const auto seconds = [&] {
        int steps = 1;
        while (!bot.tick(0.01).placed) ++steps;
        bot.field = {};
        return steps * 0.01;
    };
    constexpr int TIMES = 200;   // the CPU player's pace varies, so the mean counts
    std::array<double, 4> sums{};
    for (int i = 0; i < TIMES; ++i) {
        bot.vs_fx_arm("overclock", 1);
        for (double& sum : sums) sum += seconds();
    }
    for (size_t piece = 0; piece < sums.size(); ++piece)
        EXPECT_NEAR(sums[piece] / TIMES, piece < 3 ? 1.21 : 1.725, 0.07) << piece;
    bot.vs_fx_arm("deadweight", 100'000);   // nothing drops it: 20 rows at 990 ms each
    bot.row_seconds = 0.99;
    EXPECT_NEAR(seconds(), 19.8, 0.5);
}

TEST_F(Bots, TheirShields) {
    struct {
        int code;
        bool up, acts;
    } cases[] = {{6, false, false}, {19, false, false}, {7, true, true}, {8, true, true}, {12, true, true},
        {16, true, true}, {20, true, false}};
    const Board before = {".2..........", "1..........."};
    for (auto [code, up, acts] : cases) {
        bot.shield = true;
        EXPECT_EQ(after(code, before) != before, acts) << code;
        EXPECT_EQ(bot.shield, up) << code;
    }
    bot.add_garbage(3);
    EXPECT_EQ(bot.height(), 2);
    EXPECT_FALSE(bot.shield);
    bot.apply_special(20);
    bot.tick(11.9, false);
    EXPECT_TRUE(bot.shield);
    bot.tick(0.2, false);
    EXPECT_FALSE(bot.shield);
}

TEST_F(Bots, WhatSpecialsDoToThem) {
    EXPECT_EQ(after(22, {}, 5).size(), 1u) << "any other code is a garbage row";
    EXPECT_EQ(std::count(bot.garbage.begin(), bot.garbage.end(), 1), 11);
    after(6, {"1...........", "1..........."}, 5);
    EXPECT_EQ(bot.height(), 3);
    EXPECT_EQ(bot.garbage[size_t(Protocol::idx(1, 20))], 0);
    EXPECT_GT(std::count(bot.garbage.begin(), bot.garbage.end(), 5), 0);

    int most = 0;
    for (int i = 0; i < 50; ++i) {
        after(9, Board(22, "111111111111"));
        most = std::max(most, int(std::count(bot.field.begin(), bot.field.end(), 0)));
    }
    EXPECT_EQ(most, 12);

    for (const int code : {6, 17}) {   // a block in the top row
        after(code, Board(22, "1..........."));
        EXPECT_FALSE(bot.alive) << code;
    }

    after(21, {});
    for (int i = 0; i < 7; ++i) {
        bot.field = {};
        bot.tick(100);
        EXPECT_EQ(264 - std::count(bot.field.begin(), bot.field.end(), 0), i < 5 ? 5 : 4);
    }

    const double mistake = (bot.apply_difficulty(3), bot.skill.mistake);
    after(18, {});
    EXPECT_GT(bot.skill.mistake, mistake);
    bot.tick(8.1, false);
    EXPECT_EQ(bot.skill.mistake, mistake);
}

TEST_F(Bots, CollectAndEarnSpecials) {
    bot.field = board({"a11111111111", "222222222222", "11111c111111", "1.1111111111"});
    EXPECT_EQ(bot.clear_lines(), 3);
    EXPECT_EQ(bot.inventory, (Codes{6, 6, 6, 7, 7, 7}));
    rules.inventory_cap = 8;
    bot.field = board({"ggg111111111"});
    bot.clear_lines();
    EXPECT_EQ(bot.inventory, (Codes{6, 6, 6, 7, 7, 7, 12, 12}));

    rules.special_weights = {0, 1};
    rules.lines_per_special = 2;
    rules.specials_added = 3;
    const Board two = {"11111.......", "11111..11111", "11111..11111"};
    const auto specials = [&] { return std::count(bot.field.begin(), bot.field.end(), 6); };
    after_placing(O, two);
    EXPECT_EQ(specials(), 3);
    bot.specials_enabled = false;
    after_placing(O, two);
    EXPECT_EQ(specials(), 0);
}

// ---- Several, and the player

class Seats : public GameTest {
protected:
    Seats() {
        Game->attack_event.connect(this, [this](int from, int to, int code) { attacks.push_back({from, to, code}); });
        Game->game_ended.connect(this, [this](bool won) { ended += won ? "won " : "lost "; });
        Net->player_won.connect(this, [this](int slot) { ended += std::to_string(slot) + " "; });
    }
    void start(int bots, bool specials = true) {
        Game->start_local_game({.bots = bots, .specials = specials});
        Game->active = {};
        Game->piece_delay_ms = 1'000'000'000;   // the player looks on
        attacks.clear();
    }
    BlockBot& bot(int slot) { return *Game->bot_for_slot(slot); }
    void kill(int slot) {
        bot(slot).field = board(Board(22, "1..........."));
        bot(slot).add_garbage(1);
        Game->bot_died(bot(slot));
    }
    void clears_four(int slot) {
        Game->piece_weights = {0, 0, 0, 0, 0, 0, 1, 0};
        bot(slot).reset_queue();
        bot(slot).skill = {};
        bot(slot).field = board(Board(4, "11111111111."));
        bot(slot).tick(100, false);
    }
    std::vector<std::array<int, 3>> attacks;
    std::string ended;
};

TEST_F(Seats, AreTakenByNameAndStrength) {
    Settings->bot_difficulty = 5;
    Settings->bot_speed = 1;
    start(9, false);
    EXPECT_EQ(Game->bots.size(), 5u);
    EXPECT_EQ(Net->players[2].nick, "CPU BOSS");
    EXPECT_EQ(Net->players[6].nick, "CPU 6");
    EXPECT_TRUE(bot(2).boss && !bot(3).boss && !bot(3).specials_enabled);
    EXPECT_EQ(bot(3).drop_interval, 2.6);
    EXPECT_EQ(Game->opp_fields.size(), 5u);
    EXPECT_EQ(Game->round_standing().alive, 5);
    EXPECT_EQ(Game->round_standing().total, 6);
}

TEST_F(Seats, OneOfThemPlacesAtATime) {
    start(5);
    for (auto& one : Game->bots) one->tick(100, false);
    for (int step = 1; step <= 5; ++step) {
        steps(1);
        for (int slot = 2; slot <= 6; ++slot) EXPECT_EQ(Game->opp_fields[slot] != Field{}, slot < 2 + step) << step;
    }
}

TEST_F(Seats, RowsGoToAllOthers) {
    for (const bool shielded : {false, true}) {
        start(3);
        if (shielded) Game->apply_special_local(20, 1);
        clears_four(3);
        steps(1);
        EXPECT_EQ(Game->field_height(), shielded ? 0 : 4);
        EXPECT_EQ(bot(2).height(), 4);
        EXPECT_EQ(bot(3).height(), 0);
        EXPECT_EQ(Game->opp_garbage[4], bot(4).garbage);
        EXPECT_EQ(attacks, (std::vector<std::array<int, 3>>{{3, 0, -4}}));
    }
    start(2);
    Game->classic = false;
    clears_four(3);
    steps(1);
    EXPECT_TRUE(attacks.empty());

    start(2);   // and our attack reaches the CPU players
    Game->field = board({"1111111111..", "1111111111.."});
    drop(O, 0, 10);
    EXPECT_EQ(bot(2).height(), 1);
    EXPECT_EQ(bot(3).height(), 1);
}

TEST_F(Seats, WhatACpuPlayerDoesWithItsFirstSpecial) {
    const Board low = {"111111......"}, tall(16, "1.11111111.1"), six(6, "11111.......");
    struct {
        const char* why;
        Codes holds;
        Board board;
        bool used;
        std::array<int, 3> attack;
    } cases[] = {
        {"nothing there", {}, low, false, {}},
        {"a shield at once", {20}, low, true, {2, 2, 20}},
        {"an attack on the tallest", {6}, low, true, {2, 4, 6}},
        {"bombs only where one lies", {14}, low, false, {}},
        {"special blocks only where some are", {11}, low, true, {2, 4, 11}},
        {"a helping one waits", {7}, low, false, {}},
        {"until there is something to clear", {7}, six, true, {2, 2, 7}},
        {"in trouble it helps itself first", {8, 6}, tall, true, {2, 2, 8}},
        {"or switches with the lowest", {10}, tall, true, {2, 3, 10}},
        {"or gets at what helps", {6, 8}, tall, true, {}},
        {"it never switches for fun", {10}, low, false, {}},
        {"a full bag makes room", Codes(11, 10), low, true, {}},
    };
    for (auto& [why, holds, own, used, attack] : cases) {
        start(3);
        Game->field = board({"1...........", "1..........."});
        bot(3).field = board({"1..........."});
        bot(4).field = board({"a...........", "1...........", "1..........."});
        bot(2).field = board(own);
        bot(2).inventory = holds;
        EXPECT_EQ(Game->bot_strategy(bot(2)), used) << why;
        EXPECT_EQ(bot(2).inventory.size(), holds.size() - used) << why;
        if (attack[0]) EXPECT_EQ(attacks, (std::vector{attack})) << why;
        else EXPECT_TRUE(attacks.empty()) << why;
    }
}

// Of equal enemies, an attack takes the first, which may be the player, and a switch takes the last.
TEST_F(Seats, EqualEnemies) {
    start(3);
    bot(2).inventory = {6};
    Game->bot_strategy(bot(2));
    EXPECT_EQ(attacks.back(), (std::array{2, 1, 6}));
    EXPECT_EQ(Game->targets.attacker, 2);
    EXPECT_EQ(Game->field_height(), 1);

    start(3);
    bot(2).field = board(Board(16, "1.11111111.1"));
    bot(2).inventory = {10};
    Game->bot_strategy(bot(2));
    EXPECT_EQ(attacks.back(), (std::array{2, 4, 10}));
    EXPECT_EQ(bot(4).height(), 16);
    EXPECT_EQ(Game->opp_fields[2], Field{});
}

TEST_F(Seats, ASwitchTakesTheGarbageAlong) {
    start(1);
    bot(2).add_garbage(19, 7);
    bot(2).inventory = {10};
    Game->add_lines(1, true, 3);
    Game->bot_strategy(bot(2));
    EXPECT_EQ(Game->field_height(), 19) << "untrimmed";
    EXPECT_EQ(std::count(Game->garbage.begin(), Game->garbage.end(), 7), 19 * 11);
    EXPECT_EQ(std::count(bot(2).garbage.begin(), bot(2).garbage.end(), 3), 11);
    EXPECT_EQ(bot(2).height(), 1);

    Game->inventory = {10};   // ours back: both are cut to 16 rows
    Game->use_special(2);
    EXPECT_EQ(Game->field_height(), 1);
    EXPECT_EQ(bot(2).height(), 16);
    Game->inventory = {6};
    Game->use_special(2);
    EXPECT_EQ(bot(2).height(), 17);
}

TEST_F(Seats, TheLastOneOutLosesToThePlayer) {
    start(2);
    kill(2);
    EXPECT_FALSE(Game->opp_fields.contains(2));
    EXPECT_TRUE(Game->is_slot_dead(2));
    EXPECT_EQ(ended, "");
    bot(3).field = board(Board(22, "1..........."));
    Game->field = board({"1111111111..", "1111111111.."});
    drop(O, 0, 10);   // our row ends the last CPU player, and `bots` is emptied
    EXPECT_EQ(ended, "won ");
    EXPECT_TRUE(Game->bots.empty());
}

TEST_F(Seats, WithoutThePlayerTheyPlayOn) {
    start(3);
    Game->field = board(Board(22, "1..........."));
    Game->add_lines(1);
    EXPECT_TRUE(Game->dead && Game->in_game);
    EXPECT_EQ(Game->round_standing().alive, 3);
    EXPECT_EQ(fmt("%d of %d", Game->out_place, Game->out_total), "4 of 4");
    advance_ms(5000);
    EXPECT_EQ(ended, "lost ");   // the screens may show it now
    EXPECT_TRUE(Game->in_game);
    kill(2);
    EXPECT_EQ(ended, "lost ");
    kill(4);
    EXPECT_EQ(ended, "lost 3 lost ");
    EXPECT_FALSE(Game->in_game);
}

TEST_F(Seats, AWholeRoundHasOneWinner) {
    Settings->bot_speed = 5;
    for (int round = 1; round <= 12; ++round) {
        Settings->bot_difficulty = 1 + round % 5;
        Game->round_seed = uint32_t(round);
        start(1 + round % 5, round % 3 != 0);
        ended.clear();
        const int64_t until = now_ms() + 30 * 60'000;
        while (Game->in_game && now_ms() < until) frame();
        EXPECT_FALSE(Game->in_game) << round;
        EXPECT_TRUE(Game->bots.empty());
        const auto wins =
            std::count_if(ended.begin(), ended.end(), [](char c) { return c == 'w' || std::isdigit(uint8_t(c)); });
        EXPECT_LE(wins, 1) << ended;
    }
}

// ---- The game plays itself

TEST_F(Seats, TheDemonstrationNeverEnds) {
    Game->round_seed = 3;
    int games = 0;
    Game->game_started.connect(this, [&] { ++games; });
    Settings->bot_speed = 5;
    Game->autopilot.start_demo(2);
    EXPECT_EQ(Game->bots.size(), 2u);
    advance_ms(10 * 60'000);
    EXPECT_GT(games, 2);
    EXPECT_TRUE(Game->playing);
    EXPECT_EQ(Game->bots.size(), 5u);
    EXPECT_EQ(ended.find("lost"), std::string::npos) << ended;
}

TEST_F(Seats, TheDrainClientOnlySteers) {
    Game->start_local_game({.specials = false});
    Game->autopilot.take_over(Autopilot::lets_fall);
    put(O);
    for (const auto& [piece, col] : {std::pair{1, 5}, {2, 10}, {3, 3}, {5, 1}}) {
        Game->pieces_dropped = piece;
        put(O);
        advance_ms(600);
        EXPECT_EQ(Game->active.col, col) << piece;
    }
    EXPECT_EQ(Game->field_height(), 0);
}

TEST_F(Seats, TheTSpinIsShownAgainAndAgain) {
    int spins = 0;
    Game->lines_event.connect(this, [&](int rows) { spins += rows == 2; });
    Game->autopilot.start_tspin();
    advance_ms(15'000);
    EXPECT_GE(spins, 2);
    Game->end_game(false);
    advance_ms(5000);
    EXPECT_FALSE(Game->playing);
}
