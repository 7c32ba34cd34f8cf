// The controllers for dealing with other players: quick play, friends, challenges, player cards and the player's own
// name. Used as main.people->friend_rows->invite(nick).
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
    Signal<> changed;   // one of these controllers has news that pages show

    std::unique_ptr<QuickPlay> quick_play;
    std::unique_ptr<AutoReady> auto_ready;
    std::unique_ptr<FriendRows> friend_rows;
    std::unique_ptr<Challenges> challenges;
    std::unique_ptr<ChallengePrompt> challenge_prompt;
    std::unique_ptr<NamePrompts> name_prompts;
    std::unique_ptr<ProfileCard> profile_card;
};
