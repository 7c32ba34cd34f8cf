// What only the maker of a release knows: addresses and keys. They stand in assets/maker.json, at first all empty;
// an empty one means that what needs it is quietly off.
//   site, mirror         "https://example.org", without a slash at the end
//   home_server          host of the public native server, on port 30777. `--host` starts a small one without ranks and
//                        profiles; tests/support/game_server.cpp shows how a whole one answers
//   home_address         the same as a number, for players who connect by it
//   trailer              a film about the game that players can share
//   downloads, itch_page pages that open in the browser
//   community            invites to the players' chat server
//   ip_service           a page that answers with the address of whoever asks, and nothing else
//   daily_key            signs scores of the daily puzzle; the site holds the same
//   presence_app         the game's number at the chat service
//   patch_key, patch_tag public key (PEM) that patch packs are signed with, and how every signed text begins
//   old_password_key     that of the passwords in the settings of the first versions
//
// What the site answers, in JSON; whatever is missing is left out. Plain files do for the first five. The mirror has
// copies of them in its folder "feed": news.json, version.json, version-dev.json, counts.json and servers.json.
//   /news.json            {"news": [{"title", "blurb", "date": "Nov 18, 2026", "url", "image"}]}, the newest first
//   /version.json         {"version": "v2.14.0", "changes_brief", "url", "patches": {"linux": {BUILD: PACK}}}
//   /updates/dev/version.json   the same for test builds
//   /servers/counts.php   {"ok": true, "total_players", "waiting": [{"n": NICK, "c": ROOM}], "servers": [{"host",
//                         "port", "name", "channels": [{"name", "players", "max", "ingame"}], "roster": [{"n", "c"}]}]}
//   /servers/api.php      {"servers": [{"host", "port", "name", "kind": "zelvarin", "country", "players", "latency"}]}
//   /replays/share.php    gets {"nick", "replay"}: {"ok": true, "url"} or {"ok": false, "error"}
//   /daily/submit.php     gets a score: {"ok": true, "rank", "total"} or the same error. "sig" begins the SHA-256 of
//                         DAY|PUZZLE_ID|SCORE|HANDLE|DEVICE|daily_key, the handle in small letters
//   /daily/board.php      {"ok": true, "day": "2026-11-18", "total", "top": [{"handle", "score", "rank"}],
//                         "me": {"rank", "score"}, "yesterday": {"handle", "score"}}; "?me=" names the player
// Pages for the player's browser: /, /daily, /changelog.html, /bugs/, /profile/?nick=, and /c/ for challenges.
//
// BUILD is "commit" in the build's assets/build_info.json. PACK is {"base": BUILD, "commit", "url", "size", "sha256",
// "sig"}: make_pack() writes such a file, and "sig" is patch_tag|base|commit|sha256, signed with RSA and SHA-256, in
// base 64.
#pragma once
#include "base/value.h"

std::string maker_value(std::string_view name);
std::string site_url(std::string_view path);   // "/news.json" on the maker's site, or empty
std::string site_host();                       // "example.org", or empty
void set_maker_values(const Map&);             // for tests
