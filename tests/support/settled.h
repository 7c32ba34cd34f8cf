// A player who has been here before: nothing greets him when the game starts.
#pragma once
#include "core/settings.h"
#include "ui/frame/whats_new.h"

inline void settle_in() {
    Settings->tutorial_seen = Settings->share_prompt_dismissed = true;
    Settings->tips_startup = false;
    Settings->whatsnew_seen = WHATS_NEW_ID;
}
