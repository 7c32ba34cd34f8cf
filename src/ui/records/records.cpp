#include "ui/records/records.h"
#include "ui/frame/main_screen.h"
#include "ui/records/achievements.h"
#include "ui/records/card_post.h"
#include "ui/records/career.h"
#include "ui/records/last_round.h"
#include "ui/records/news_feed.h"
#include "ui/records/playtime.h"
#include "ui/records/rank_up.h"
#include "ui/records/ranks.h"
#include "ui/records/replays.h"
#include "ui/records/rivals.h"
#include "ui/records/room_records.h"

Records::Records(MainScreen& main) {
    ratings = std::make_unique<Ratings>(main);
    rooms = std::make_unique<RoomRecords>(main);
    playtime = std::make_unique<Playtime>(main);
    rivals = std::make_unique<Rivals>();
    achievements = std::make_unique<Achievements>(main);
    career = std::make_unique<Career>(main);
    ladders = std::make_unique<LadderBoards>(main);
    rank_up = std::make_unique<RankUp>(main);
    posting = std::make_unique<CardPost>(main);
    replays = std::make_unique<Replays>(main);
    last_round = std::make_unique<LastRound>(main);
    news = std::make_unique<NewsFeed>(main);

    achievements->remind();
}
Records::~Records() = default;
