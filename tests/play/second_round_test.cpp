// What belongs to a round is forgotten with it: the second one shows what a fresh program shows.
#include "core/audio.h"
#include "support/online_fixture.h"
#include "ui/play/game_over.h"

namespace {

struct SecondRoundTest : OnlineTest {
    void start(int cpu_players) {
        Game->start_local_game({.bots = cpu_players});
        main->screens->show_game();
        frame();
    }
    std::string card() {   // all words on the card of the end
        Game->end_game(false);
        frame();
        std::string words;
        if (Control* const notes = main->game_over->notes())
            notes->walk([&words](Control& control) {
                if (auto* label = dynamic_cast<Label*>(&control)) words += label->text() + "\n";
                return true;
            });
        return words;
    }
};

}

TEST_F(SecondRoundTest, TheCardOfTheEndKnowsNobodyWhoFellBefore) {
    start(3);
    const std::string fresh = card();
    start(3);
    Net->player_lost.emit(3);
    EXPECT_NE(card(), fresh);
    start(3);
    EXPECT_EQ(card(), fresh);
}

TEST_F(SecondRoundTest, ADropBetweenTwoPiecesDropsNoPieceOfTheNextRound) {
    start(0);
    advance_ms(500);
    const int fresh = Game->pieces_dropped;
    Game->piece_delay_ms = 1000;
    press("hard_drop");
    frame();
    ASSERT_EQ(Game->active.type, 0) << "between two pieces";
    hold(Key::space);
    frame();
    ASSERT_EQ(Game->active.type, 0);
    Game->start_local_game();
    advance_ms(500);
    EXPECT_EQ(Game->pieces_dropped, fresh);
    release(Key::space);
}

TEST_F(SecondRoundTest, OnlyNewWatchersOfARoomAreAnnounced) {
    constexpr float CHIME = 784;   // the chime's pitch
    const auto chimes = [this](const std::vector<std::string>& watchers) {
        std::string list = fmt("specs %d", int(watchers.size()));
        for (const std::string& nick : watchers) list += " " + nick;
        server.send("Ann", list);
        EXPECT_TRUE(wait_until([&watchers] { return Net->spectators == watchers; }));
        float loudest = 0;
        for (int i = 0; i < 10; ++i) {
            advance_ms(10);
            loudest = std::max(loudest, Audio->effects.peak(CHIME - 40, CHIME + 40).length());
        }
        return loudest > 0.01f;
    };
    log_in();
    for (const std::string room : {"one", "two"}) {
        for (const std::string line : {"playernum 2", "user 1 Bob", "ingame"}) server.send("Ann", line);
        server.send("Ann", "mychan " + room);
        ASSERT_TRUE(wait_until([this, room] { return main->round->in_progress && Net->current_channel == room; }));
        advance_ms(5000);
        EXPECT_FALSE(chimes({"Fan_of_" + room})) << "there before us";
        advance_ms(1000);
        EXPECT_TRUE(chimes({"Fan_of_" + room, "Eve"})) << room;
    }
}
