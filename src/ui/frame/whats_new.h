// The release notes. Written anew for every release, together with WHATS_NEW_ID.
#pragma once
#include <string_view>

inline constexpr std::string_view WHATS_NEW_ID = "2026-11-18-v2.13.0";
inline constexpr std::string_view WHATS_NEW_BODY =
    "[b]Update - 18 November 2026 (v2.13.0)[/b]\n\n"
    "New: a campaign, star trials and fights.\n\n"   // the page HOME shows this line, translated
    "🌅 [b][color=#ffb014]Palisar: the morning is late[/color][/b]\n"
    "Somebody stole the sun, in seven pieces. Lead the night shift through five episodes and get it back before breakfast.\n\n"
    "🌌 [b][color=#ffd945]The Zodiac Trials[/color][/b]\n"
    "Twelve star gods, twelve ways to bend your board. Beat them all, and they take turns.\n\n"
    "🥊 [b][color=#ff5577]Pugilox: new costumes[/color][/b]\n"
    "Eight fighters have opened their wardrobes. The dinosaur suit is exactly as dangerous as it looks.\n\n"
    "🧩 [b][color=#2ef2ff]More daily puzzles[/color][/b]\n"
    "One board a day, the same for everybody. Now you can no longer say that yours was harder.\n\n"
    "📼 [b][color=#9c46ff]Replays[/color][/b]\n"
    "Your online games are recorded. Watch your best move again, or the one that you would like to explain.";
inline constexpr std::string_view WHATS_NEW_MORE =   // where the maker has a site
    "\n\nThe full list of changes is on our web site, under Changelog.";
