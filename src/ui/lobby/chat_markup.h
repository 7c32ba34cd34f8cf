// Raw chat text as rich text: control codes become colours and styles, emoji codes emoji. Nothing in it can form a tag.
#pragma once
#include "base/text.h"

Markup tnet_to_bbcode(std::string_view raw, std::string_view default_color = "#dcdcec");
