// Starts and ends, the room's rules, and who has won.
#include "game_fixture.h"

class Rounds : public GameTest {
protected:
    Rounds() {
        Game->game_ended.connect(this, [this](bool won) { ended += won ? "won " : "lost "; });
        Game->player_died.connect(this, [this] {
            deaths += Game->sitting_out ? "sits out " : Game->playing ? "died " : "? ";
        });
    }
    std::string ended, deaths;
};

TEST_F(Rounds, AGameEndsOnce) {
    Game->start_local_game();
    EXPECT_TRUE(Game->in_game && Game->playing && Game->local_game);
    Game->end_game(true);
    Game->end_game(false);
    EXPECT_EQ(ended, "won ");
    Game->add_lines(3);   // too late
    EXPECT_EQ(Game->field_height(), 0);
}

TEST_F(Rounds, ADeadPlayerSeesTheEndAfterTheEffect) {
    Game->start_local_game({.specials = false});
    Game->field = board(Board(22, "1..........."));
    Game->add_lines(1);
    EXPECT_TRUE(Game->dead && Game->in_game && !Game->playing);
    EXPECT_EQ(deaths, "died ");
    EXPECT_EQ(std::count(Game->field.begin(), Game->field.end(), 0), 0);
    advance_ms(4300);
    EXPECT_EQ(ended, "");
    advance_ms(200);
    EXPECT_EQ(ended, "lost ");

    int removed = 0;
    Game->opp_removed.connect(this, [&] { ++removed; });
    Game->opp_fields[4] = {};
    Game->abort_game();
    EXPECT_FALSE(Game->dead);
    EXPECT_EQ(removed, 1);
    EXPECT_EQ(ended, "lost ");
}

// Fault: a timer of the last game ended the new one.
TEST_F(Rounds, ANewGameIsNotEndedByTheLastOnesTimer) {
    for (int i = 0; i < 2; ++i) {
        Game->start_local_game({.specials = false});
        Game->field = board(Board(22, "1..........."));
        if (i == 0) Game->add_lines(1);
        else Game->field = {};
    }
    EXPECT_EQ(ended, "lost ") << "by the first one, as the second begins";
    advance_ms(5000);
    EXPECT_EQ(ended, "lost ");
}

// Fault: the trial that somebody had left went on in the next room and ended its round.
TEST_F(Rounds, ATrialEndsWithItsRun) {
    struct Trial : StoryTrial {
        int ticks = 0;
        void begin(GameRules&) override {}
        void tick(GameRules&, int64_t) override { ++ticks; }
        void on_clear(GameRules&, int, const std::vector<int>&) override {}
        int current_god_idx() const override { return 0; }
    };
    const auto trial = std::make_shared<Trial>();
    Game->trial.make = [trial](int) { return trial; };
    Game->start_local_game({.mode = "zodiac"});
    steps(3);
    EXPECT_EQ(trial->ticks, 3);
    Game->abort_game();
    start_room();
    steps(3);
    EXPECT_EQ(trial->ticks, 3);
}

// Fault: the step went on after its own row had put the player out, and dealt the dead a piece.
TEST_F(Rounds, ARisingRowEndsTheStep) {
    start_room({{"mins_before_add", 1}, {"secs_between_add", 10}, {"piece_delay", 0}});
    advance_ms(59'900);
    Game->field = board(Board(22, "1..........."));
    Game->active = {};
    int spawned = 0;
    Game->piece_spawned.connect(this, [&] { ++spawned; });
    Game->piece_delay_ms = 100'000;
    advance_ms(90);
    Game->piece_delay_ms = 0;
    advance_ms(50);
    EXPECT_TRUE(Game->dead);
    EXPECT_EQ(spawned, 0);
}

TEST_F(Rounds, SuddenDeathGoesOn) {
    start_room({{"mins_before_add", 1}, {"secs_between_add", 10}});
    Game->piece_delay_ms = 1'000'000;   // no piece comes
    for (const auto& [ms, rows] : {std::pair{59'000, 0}, {2'000, 1}, {10'000, 2}, {10'000, 3}}) {
        advance_ms(ms);
        EXPECT_EQ(Game->field_height(), rows);
    }
}

TEST_F(Rounds, StartHeights) {
    start_room({{"stack_height", 30}}, Protocol::MODE_TETRINET);
    EXPECT_EQ(Game->field_height(), 21);
    start_room({{"heights", List{4, 0, 0, 0, 0, 0}}, {"stack_height", 9}});
    EXPECT_EQ(Game->field_height(), 4);
    Net->our_slot = 3;
    Game->start_networked_game({{"heights", List{4}}});
    EXPECT_EQ(Game->field_height(), 0);
}

TEST_F(Rounds, ASpectatorWatchesAnEmptyBoard) {
    start_room();
    Game->add_lines(2);
    Net->player_lost.emit(2);
    EXPECT_EQ(Game->round_result().winners, (std::vector<int>{1}));
    Net->is_spectating = true;
    Net->our_slot = 0;
    int started = 0;
    std::vector<int> seats;
    Game->game_started.connect(this, [&] { ++started; });
    Game->opp_added.connect(this, [&](int slot) { seats.push_back(slot); });
    Game->start_networked_game({{"start_level", 7}});
    EXPECT_TRUE(!Game->playing && !Game->in_game && Game->level == 1 && Game->active.type == 0 && started == 1);
    EXPECT_EQ(seats, (std::vector<int>{1, 2}));
    EXPECT_FALSE(Game->round_decided()) << "who was out in the last round is forgotten";
}

TEST_F(Rounds, TheRoomsRules) {
    const auto weights = [] { return std::vector<int>(Game->piece_weights.begin(), Game->piece_weights.end()); };
    start_room({{"piece_set", "1111"}, {"special_set", "abc"}, {"inventory_cap", 40}, {"lines_per_level", 0},
                   {"classic", "off"}},
        Protocol::MODE_TETRINET);
    EXPECT_EQ(weights(), (std::vector<int>{0, 0, 0, 0, 0, 0, 4, 0}));
    EXPECT_EQ(Game->special_weights, std::vector<int>(13, 0));
    EXPECT_EQ(Game->inventory_cap, 18);
    EXPECT_EQ(Game->lines_per_level, 1);
    EXPECT_EQ(Game->piece_delay_ms, 1000);
    EXPECT_FALSE(Game->classic);
    start_room({{"piece_set", "xyz"}, {"special_set", "xyz"}, {"inventory_cap", 0}}, Protocol::MODE_TETRIFAST);
    EXPECT_EQ(weights(), (std::vector<int>{0, 1, 1, 1, 1, 1, 1, 1}));
    EXPECT_EQ(Game->special_weights, std::vector<int>(13, 0)) << "the last game's";
    EXPECT_EQ(Game->inventory_cap, 1);
    EXPECT_EQ(Game->piece_delay_ms, 0);

    Net->native_piece_pct = {14, 14, 14, 14, 14, 13, 12};
    Net->native_special_pct = std::vector<int>(40, -5);   // more than there are, and none can be negative
    start_room();
    EXPECT_EQ(weights(), (std::vector<int>{0, 13, 14, 14, 14, 14, 12, 14}));
    EXPECT_EQ(Game->special_weights, std::vector<int>(17, 0));
    Net->native_piece_pct = std::vector<int>(7, 0);
    start_room({{"piece_set", "1"}});
    EXPECT_EQ(weights()[6], 1);
}

TEST_F(Rounds, WhoHasWon) {
    struct {
        std::map<int, std::string> teams;
        std::vector<int> out;
        std::vector<int> winners;
        bool we_won;
    } cases[] = {
        {{{1, ""}, {2, ""}}, {}, {}, false},
        {{{1, ""}, {2, ""}}, {2}, {1}, true},
        {{{1, ""}, {2, ""}}, {1}, {2}, false},
        {{{1, ""}, {2, ""}}, {1, 2}, {}, false},
        {{{1, "Red"}, {2, " \x0cred "}, {3, ""}}, {3}, {1, 2}, true},
        {{{1, "Red"}, {2, "RED"}, {3, ""}}, {1, 3}, {2}, true},   // a team mate won it
        {{{1, "Red"}, {2, "Red"}}, {}, {}, false},                // all on one team: the last one standing
        {{{1, "Red"}, {2, "Red"}}, {1}, {2}, false},
    };
    for (auto& [teams, out, winners, we_won] : cases) {
        start_room();
        Net->players.clear();
        for (auto& [slot, team] : teams) Net->players[slot] = {"P", team};
        Net->team = teams.at(1);
        Game->start_networked_game({});   // with these teams
        for (const int slot : out)
            if (slot == 1) Game->dead = true;
            else Net->player_lost.emit(slot);
        const auto result = Game->round_result();
        EXPECT_EQ(result.winners, winners);
        EXPECT_EQ(result.we_won, we_won);
    }
    ended.clear();
    Net->endgame.emit();
    EXPECT_EQ(ended, "lost ");
}

TEST_F(Rounds, ALostSeatStaysInViewFor7Seconds) {
    start_room({}, Protocol::MODE_ZELVARIN, {1, 2, 3});
    Net->player_lost.emit(2);
    advance_ms(6900);
    EXPECT_TRUE(Game->opp_fields.contains(2));
    advance_ms(200);
    EXPECT_FALSE(Game->opp_fields.contains(2));
    Net->player_lost.emit(3);
    advance_ms(3000);
    start_room({}, Protocol::MODE_ZELVARIN, {1, 2, 3});
    advance_ms(5000);
    EXPECT_TRUE(Game->opp_fields.contains(3));
    Net->player_left.emit(3, "P3");
    EXPECT_FALSE(Game->opp_fields.contains(3));
}

TEST_F(Rounds, AttacksFromTheRoom) {
    const auto rows = [](int to, int code, int from) {
        Game->field = {};
        Net->special_received.emit(to, code, from);
        return Game->field_height();
    };
    start_room({}, Protocol::MODE_ZELVARIN, {1, 2, 3});
    Net->team = Net->players[3].team = "blue";
    EXPECT_EQ(rows(0, -2, 2), 2);
    EXPECT_EQ(rows(1, -3, 3), 3);
    EXPECT_EQ(rows(0, -2, 3), 0) << "a team mate's, sent to all";
    EXPECT_EQ(rows(0, -2, 7), 2) << "the boss of a raid is on no team";
    EXPECT_EQ(rows(2, -2, 3), 0);
    EXPECT_EQ(Game->targets.attacker, 0);
    EXPECT_EQ(rows(1, 6, 3), 1);
    EXPECT_EQ(Game->targets.attacker, 3);
    advance_ms(3100);
    EXPECT_EQ(Game->targets.attacker, 0);
    start_room({{"classic", "off"}});
    EXPECT_EQ(rows(0, -2, 2), 0);
    EXPECT_EQ(rows(1, -2, 2), 2);
    Game->end_game(false);
    EXPECT_EQ(rows(1, -2, 2), 0) << "after the end";
}

TEST_F(Rounds, ARoundAlreadyRunningIsSatOut) {
    start_room();
    Game->end_game(false);
    deaths.clear();
    Net->ingame.emit();
    frame();
    EXPECT_EQ(deaths, "sits out ");
    EXPECT_TRUE(Game->dead && !Game->in_game && !Game->sitting_out);
    Net->newgame.emit(Map());
    EXPECT_TRUE(Game->playing && !Game->dead);
}

TEST_F(Rounds, TheBoardBetweenMatches) {
    start_room({}, Protocol::MODE_ZELVARIN, {1, 2, 3});
    Game->add_lines(2);
    Game->clear_board_for_match();
    EXPECT_EQ(Game->field_height(), 2) << "not during a game";
    Game->end_game(true);
    Net->players.erase(3);
    Game->opp_fields[2] = board({"1..........."});
    Game->clear_board_for_match();
    EXPECT_EQ(Game->field_height(), 0);
    EXPECT_EQ(Game->opp_fields, (std::map<int, Field>{{2, Field{}}}));
}

TEST_F(Rounds, TheTimelineSamplesEverySecond) {
    Game->start_local_game({.specials = false});
    advance_ms(2500);
    EXPECT_EQ(Game->timeline.size(), 3u);
    Game->add_lines(2);
    ASSERT_EQ(Game->timeline_hits.size(), 1u);
    EXPECT_NEAR(Game->timeline_hits[0].t, 2500, 20);
    EXPECT_NEAR(Game->ppm(), 24, 0.5);
}
