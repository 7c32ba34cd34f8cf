#include "ui/records/records.h"
#include "ui/frame/main_screen.h"
#include "ui/lobby/friends.h"
#include "ui/records/achievements.h"
#include "ui/records/auto_ready.h"
#include "ui/records/career.h"
#include "ui/records/challenge_prompt.h"
#include "ui/records/challenges.h"
#include "ui/records/friend_rows.h"
#include "ui/records/last_round.h"
#include "ui/records/name_prompts.h"
#include "ui/records/news_feed.h"
#include "ui/records/playtime.h"
#include "ui/records/profile_card.h"
#include "ui/records/quick_play.h"
#include "ui/records/ranks.h"
#include "ui/records/replays.h"
#include "ui/records/rivals.h"
#include "ui/records/room_records.h"

Records::Records(MainScreen& main) {
    ratings = std::make_unique<Ratings>(main);
    rooms = std::make_unique<RoomRecords>();
    playtime = std::make_unique<Playtime>(main);
    rivals = std::make_unique<Rivals>();
    achievements = std::make_unique<Achievements>(main);
    career = std::make_unique<Career>(main);
    player_page = std::make_unique<PlayerPage>(main);
    ladders = std::make_unique<LadderBoards>();
    quick_play = std::make_unique<QuickPlay>(main);
    auto_ready = std::make_unique<AutoReady>(main);
    friend_rows = std::make_unique<FriendRows>(main);
    challenges = std::make_unique<Challenges>(main);
    challenge_prompt = std::make_unique<ChallengePrompt>(*main.popups, *challenges);
    name_prompts = std::make_unique<NamePrompts>(main);
    profile_card = std::make_unique<ProfileCard>(main);
    replays = std::make_unique<Replays>(main);
    last_round = std::make_unique<LastRound>(main);
    news = std::make_unique<NewsFeed>(main);

    changed.connect(this, [&main] { main.friends->changed.emit(); });   // the records say where they are
    achievements->remind();
    name_prompts->person_changed.connect(career.get(), &Career::nick_changed);
    friend_rows->join_elsewhere.connect(quick_play.get(), &QuickPlay::join_friend);
}
Records::~Records() = default;
