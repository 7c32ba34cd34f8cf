// The window of stored replays, and the words and picture that stand for a replay everywhere.
#pragma once
#include "game/replay_files.h"
#include "ui/kit/popups.h"

std::string replay_label(const ReplayRecord&, bool with_tag = true);   // two lines: the day; players, length and mode
std::string replay_day(const ReplayRecord&);                           // "Mar 7", of other years "Dec 30, 2025"
std::string replay_length(const ReplayRecord&);                        // "4m 05s"
std::string replay_art(const ReplayRecord&);                           // name of the CardPicture for its mode
Dialog& open_replay_list(Popups&, Action<std::string> watch);          // watch(path)
