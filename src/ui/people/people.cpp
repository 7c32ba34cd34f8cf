#include "ui/people/people.h"
#include "ui/frame/main_screen.h"
#include "ui/lobby/friends.h"
#include "ui/people/auto_ready.h"
#include "ui/people/challenge_prompt.h"
#include "ui/people/challenges.h"
#include "ui/people/friend_rows.h"
#include "ui/people/name_prompts.h"
#include "ui/people/profile_card.h"
#include "ui/people/quick_play.h"
#include "ui/records/career.h"
#include "ui/records/records.h"

People::People(MainScreen& main) {
    quick_play = std::make_unique<QuickPlay>(main);
    auto_ready = std::make_unique<AutoReady>(main);
    friend_rows = std::make_unique<FriendRows>(main);
    challenges = std::make_unique<Challenges>(main);
    challenge_prompt = std::make_unique<ChallengePrompt>(*main.popups, *challenges);
    name_prompts = std::make_unique<NamePrompts>(main);
    profile_card = std::make_unique<ProfileCard>(main);

    changed.connect(this, [&main] { main.friends->changed.emit(); });
    name_prompts->person_changed.connect(main.records->career.get(), &Career::nick_changed);
    friend_rows->join_elsewhere.connect(quick_play.get(), &QuickPlay::join_friend);
}
People::~People() = default;
