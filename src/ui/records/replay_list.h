// The window of stored replays, and the words and picture that stand for one everywhere.
#pragma once
#include "game/replay_files.h"
#include "ui/frame/popups.h"

std::string replay_label(const ReplayRecord&, bool with_tag = true);   // two lines: when; who, how long, which mode
std::string replay_art(const ReplayRecord&);       // a picture's path, or empty
Dialog& open_replay_list(Popups&, Action<std::string> watch);          // watch(path)
