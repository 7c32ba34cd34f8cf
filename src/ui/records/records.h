// Everything that keeps the player's records and shows them, such as main.records->replays. The main screen makes the
// parts in the order below.
#pragma once
#include "base/signals.h"
#include <memory>

class MainScreen;
class Ratings;
class RoomRecords;
class Playtime;
class Rivals;
class Achievements;
class Career;
class LadderBoards;
class RankUp;
class CardPost;
class Replays;
class LastRound;
class NewsFeed;

class Records : public Owner {
public:
    explicit Records(MainScreen&);
    ~Records() override;
    Signal<> changed;   // any record has changed; pages read them again

    std::unique_ptr<Ratings> ratings;
    std::unique_ptr<RoomRecords> rooms;
    std::unique_ptr<Playtime> playtime;
    std::unique_ptr<Rivals> rivals;
    std::unique_ptr<Achievements> achievements;
    std::unique_ptr<Career> career;
    std::unique_ptr<LadderBoards> ladders;
    std::unique_ptr<RankUp> rank_up;
    std::unique_ptr<CardPost> posting;
    std::unique_ptr<Replays> replays;
    std::unique_ptr<LastRound> last_round;
    std::unique_ptr<NewsFeed> news;
};
