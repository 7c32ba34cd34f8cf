// The controllers for everything between the player and other people: getting into games with them, friends, challenges,
// player cards and the player's own name. main.people->friend_rows->invite(nick).
#pragma once
#include "base/signals.h"
#include <memory>

class MainScreen;
class QuickPlay;
class AutoReady;
class FriendRows;
class Challenges;
class ChallengePrompt;
class NamePrompts;
class ProfileCard;

class People : public Owner {
public:
    explicit People(MainScreen&);
    ~People() override;
    Signal<> changed;   // for pages that show any of it

    std::unique_ptr<QuickPlay> quick_play;
    std::unique_ptr<AutoReady> auto_ready;
    std::unique_ptr<FriendRows> friend_rows;
    std::unique_ptr<Challenges> challenges;
    std::unique_ptr<ChallengePrompt> challenge_prompt;
    std::unique_ptr<NamePrompts> name_prompts;
    std::unique_ptr<ProfileCard> profile_card;
};
