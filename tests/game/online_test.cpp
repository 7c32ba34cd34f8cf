// The rules on a server: what goes out, what comes in, and whose round it is.
#include "game/game.h"
#include "support/game_server.h"
#include "support/net_fixture.h"

using Lines = std::vector<std::string>;

class Online : public NetTest, public Owner {
protected:
    Online() {
        Net.start();
        Game.start();
        server.on_line = [](auto&, auto&) { return true; };   // the test is the server
    }
    ~Online() override {
        Game.stop();
        Net.stop();
    }
    void connect(const char* mode = Protocol::MODE_ZELVARIN) {
        const bool native = mode == std::string(Protocol::MODE_ZELVARIN);
        Net->connect_to_server("127.0.0.1", native ? server.port() : server.tetrinet_port(), "Ann", "", mode);
        ASSERT_TRUE(frames_until([] { return Net->server_table().our_slot == 1; }));
        say({native ? "user 2 Bob" : "playerjoin 2 Bob", native ? "user 3 Cid" : "playerjoin 3 Cid"});
    }
    void say(const Lines& lines) {
        for (auto& line : lines) server.send("Ann", line);
        settle();
    }
    void start(const char* mode = Protocol::MODE_ZELVARIN) {
        connect(mode);
        say({mode == std::string(Protocol::MODE_ZELVARIN) ? "newgame on 1 2 1 off 1 0 18 0 0 0 0 0 0 0 0 0 0 0"
                                                          : "newgame 0 1 2 1 1 0 18 1234567 123 0 1"});
        ASSERT_TRUE(Game->in_game);
        sent();
    }
    Lines sent(const char* keyword = "") {   // since the last call
        settle();
        Lines out;
        for (auto& line : server.take_lines("Ann"))
            if (line.starts_with(keyword)) out.push_back(line);
        return out;
    }
    static void clear_rows(int count) {
        Game->field = {};
        for (int row = 23 - count; row <= 22; ++row)
            for (int col = 1; col <= 11; ++col) Game->field[size_t(Protocol::idx(col, row))] = 1;
        Game->active = {6, 1, 10, 1, {}};
        Game->hard_drop();
    }

    GameServer server;
};

TEST_F(Online, AClearSendsRowsInTheServersWords) {
    start();
    clear_rows(3);
    EXPECT_EQ(sent("al"), Lines{"al 1 3"});
    EXPECT_EQ(sent("lvl"), Lines{});
    int attacks = 0;
    Game->attack_made.connect(this, [&] { ++attacks; });
    clear_rows(1);
    const Lines told = sent();
    EXPECT_EQ(std::count(told.begin(), told.end(), "lvl 1 3"), 1);
    EXPECT_TRUE(std::none_of(told.begin(), told.end(), [](auto& line) { return line.starts_with("al"); }))
        << "a single row is no attack";
    EXPECT_EQ(attacks, 0);
    say({"smode 1"});
    clear_rows(4);
    EXPECT_EQ(sent("al"), Lines{});
    EXPECT_EQ(attacks, 0);
}

TEST_F(Online, AClassicServerKnowsNeitherHoldNorKicks) {
    start(Protocol::MODE_TETRINET);
    EXPECT_TRUE(Game->classic_server());
    EXPECT_EQ(Game->active.type, 0);
    for (int i = 0; i < 70 && !Game->active.type; ++i) frame();
    ASSERT_NE(Game->active.type, 0) << "after a second";
    Game->hold();
    EXPECT_EQ(Game->held_type, 0);

    Game->active = {6, 0, 4, 19, {}};
    Game->field[size_t(Protocol::idx(6, 21))] = 1;
    Game->rotate();
    EXPECT_EQ(Game->active.rot, 0);
    clear_rows(3);
    EXPECT_EQ(sent("sb"), Lines{"sb 0 cs2 1"});
}

TEST_F(Online, EveryTwelfthFieldIsWhole) {
    start();
    Game->send_field(true);
    EXPECT_EQ(sent("gb").size(), 1u);
    for (int i = 1; i <= 12; ++i) {
        Game->field[size_t(i)] = 1;
        Game->send_field();
        EXPECT_EQ(sent("gb").size(), i == 12 ? 1u : 0u) << i;
    }
}

// Fault: whoever came into a round saw bits of our board in the air until our next clear.
TEST_F(Online, ANewcomerGetsTheWholeBoard) {
    start();
    Game->field[200] = 1;
    Game->send_field();
    sent();
    say({"user 4 Dan"});
    EXPECT_EQ(sent("gb").size(), 1u);
}

TEST_F(Online, SpecialsReachTheirTargets) {
    start();
    Game->inventory = {9, 9, 9, 9, 8};
    advance_ms(100);
    Game->use_special(2);
    Game->use_special(2);   // too soon
    advance_ms(60);
    Game->use_special(5);   // nobody there
    EXPECT_EQ(sent("sb"), Lines{"sb 2 1 9"});
    EXPECT_EQ(Game->inventory.size(), 4u);
    Game->targets.attacked_by(3);
    Game->use_special_revenge();
    EXPECT_EQ(sent("sb"), Lines{"sb 3 1 9"});
    EXPECT_EQ(Game->targets.attacker, 0) << "revenge is taken once";
    say({"raid 900 1000 1 0 0 0 2"});
    for (int i = 0; i < 3; ++i) {
        advance_ms(60);
        Game->use_special(2);
    }
    EXPECT_EQ(sent("sb"), (Lines{"sb 7 1 9", "sb 7 1 9", "sb 1 1 8"})) << "what helps us comes to us";
}

TEST_F(Online, ASwitchTakesTheOthersFieldAtOnce) {
    start();
    Game->opp_fields[2][263] = 5;
    Game->inventory = {10};
    advance_ms(100);
    Game->use_special(2);
    EXPECT_EQ(Game->field[263], 5);
}

TEST_F(Online, CleanGarbageKeepsItsHole) {
    start();
    for (const int chance : {0, 100}) {
        say({"cgmode 1 " + std::to_string(chance)});
        Game->field = {};
        Game->active = {};
        Game->add_lines(20);
        std::set<int> holes;
        for (int i = 24; i < 264; ++i)
            if (!Game->field[size_t(i)]) holes.insert(i % 12);
        EXPECT_EQ(holes.size() == 1, chance == 0);
    }
}

TEST_F(Online, TheRoomsSpeedIsTheAverage) {
    connect();
    say({"newgame on 4 99 1 on 1 0 18 0 0 0 0 0 0 0 0 0 0 0", "lvl 2 5", "lvl 3 7"});
    EXPECT_EQ(Game->grav_interval_ms, 950);
}

TEST_F(Online, GoingOutIsSaidOnceAndTheRoundIsDecided) {
    start();
    Game->field.fill(1);
    Game->add_lines(2);
    EXPECT_EQ(sent("playerlost"), Lines{"playerlost 1"});
    advance_ms(5000);
    EXPECT_TRUE(Game->in_game) << "the server ends it";
    std::vector<int> won;
    Net->player_won.connect(this, [&](int slot) { won.push_back(slot); });
    say({"user 4 Dan", "playerlost 2", "endgame"});
    EXPECT_FALSE(Game->in_game);
    EXPECT_EQ(won, std::vector<int>{3}) << "Dan has taken a seat for the next round";
}

// Fault: of two who fell at once, both had lost.
TEST_F(Online, WhoFallsLastWins) {
    std::vector<bool> won;
    Game->game_ended.connect(this, [&](bool we_won) { won.push_back(we_won); });
    for (const bool first : {true, false}) {
        first ? start() : say({"newgame on 1 2 1 off 1 0 18 0 0 0 0 0 0 0 0 0 0 0"});
        say({"srvcaps builtin", "playerlost 3"});
        Game->field.fill(1);
        Game->add_lines(2);
        EXPECT_TRUE(Game->dead);
        say({first ? "playerlost 1" : "playerlost 2", "endgame"});
    }
    EXPECT_EQ(won, (std::vector{false, true}));
}

// Faults: who played on after the last opponent had left lost the round in the end. Who played alone from its start won
// it by stopping it, and whoever looked in meanwhile ended it by leaving.
TEST_F(Online, WhoOutlastsAllOthersWinsButNobodyWinsAlone) {
    connect();
    std::vector<bool> won;
    Game->game_ended.connect(this, [&](bool we_won) { won.push_back(we_won); });
    const auto begin = [this] { say({"srvcaps builtin", "newgame on 1 2 1 off 1 0 18 0 0 0 0 0 0 0 0 0 0 0"}); };
    const auto fall = [this] {
        Game->field.fill(1);
        Game->add_lines(2);
        say({"playerlost 1", "endgame"});
    };
    begin();
    say({"leave 3", "leave 2"});
    EXPECT_TRUE(Game->round_decided());
    fall();
    begin();
    say({"user 2 Bob", "leave 2"});
    EXPECT_FALSE(Game->round_decided());
    fall();
    begin();
    say({"endgame"});
    EXPECT_EQ(won, (std::vector{true, false, false}));
}

// Fault: a team played on after its last opponent had left, and whoever stopped the round took the win from it.
TEST_F(Online, ATeamWinsOnceItsOpponentsHaveLeft) {
    connect();
    say({"srvcaps builtin", "team 1 red", "team 2 red", "newgame on 1 2 1 off 1 0 18 0 0 0 0 0 0 0 0 0 0 0"});
    EXPECT_FALSE(Game->round_decided());
    say({"leave 3"});
    const GameRules::RoundResult result = Game->round_result();
    EXPECT_EQ(result.winners, (std::vector{1, 2}));
    EXPECT_TRUE(result.we_won);
    say({"endgame", "newgame on 1 2 1 off 1 0 18 0 0 0 0 0 0 0 0 0 0 0"});
    EXPECT_FALSE(Game->round_decided()) << "now they play against each other";
}

// Fault: a game begun offline spoke to a server that came up while it ran.
TEST_F(Online, AGameBegunOfflineStaysOurs) {
    Game->start_local_game();
    connect();
    sent();
    clear_rows(4);
    Game->inventory = {8};
    Game->use_special(1);
    Game->field.fill(1);
    Game->add_lines(1);
    EXPECT_TRUE(Game->dead);
    EXPECT_EQ(sent(), Lines{});
}

TEST_F(Online, ASoloRunGoesOnAPracticeGameMakesRoom) {
    connect();
    for (const char* mode : {"marathon", ""}) {
        Game->start_local_game({.mode = mode});
        say({"newgame on 1 2 1 off 1 0 18 0 0 0 0 0 0 0 0 0 0 0", "sb 1 cs2 3"});
        EXPECT_EQ(Game->local_game, *mode != 0);
        EXPECT_EQ(Game->field_height(), *mode ? 0 : 2);
        EXPECT_EQ(Net->players.size(), *mode ? 0u : 3u);
    }
    Game->end_game(true);
    Game->start_local_game();
    Game->end_game(true);
    Game->abort_game();   // the result is left
    EXPECT_EQ(Net->players.size(), 3u);
}

// The room plays on under its clocks; only our piece waits.
TEST_F(Online, TheServerPauses) {
    start();
    std::vector<bool> heard;
    Game->pause_changed.connect(this, [&](bool on) { heard.push_back(on); });
    for (int i = 0; !Game->active.type && i < 100; ++i) frame();
    say({"sb 1 2 18"});
    ASSERT_TRUE(Game->lasting.blackout());
    Game->set_paused(true);
    EXPECT_FALSE(Game->paused) << "no player can";
    say({"pause", "pause"});
    const int row = Game->active.row;
    advance_ms(9000);
    EXPECT_EQ(Game->active.row, row);
    EXPECT_FALSE(Game->move(1));
    EXPECT_FALSE(Game->lasting.blackout());
    say({"unpause"});
    EXPECT_LE(Game->active.row, row + 1) << "no time is made up";
    EXPECT_TRUE(Game->move(1));
    EXPECT_EQ(heard, (std::vector<bool>{true, false}));
}

// Fault: when the host left in the middle of a round, that round ran on for ever.
TEST_F(Online, ARoundThatIsCutOffIsForgotten) {
    start();
    EXPECT_TRUE(Net->round_runs);
    Net->disconnect_from_server("");
    EXPECT_FALSE(Net->round_runs);
}

TEST_F(Online, RiposteSendsRowsBack) {
    start();
    Net->versus_mode = true;
    Net->vs_fx.emit("riposte", 1, 5000);
    say({"sb 0 cs2 2"});
    EXPECT_EQ(Game->field_height(), 0);
    EXPECT_EQ(sent("sb"), Lines{"sb 2 cs2 1"});
}
