// What only the maker of a release knows: addresses and keys. They stand in assets/maker.json, at first all empty;
// an empty one means that what needs it is quietly off.
//   site, mirror         "https://example.org", without a slash at the end
//   home_server          host of the public native server
//   home_address         the same as a number, for players who connect by it
//   trailer              a film about the game that players can share
//   downloads, itch_page pages that open in the browser
//   community            invites to the players' chat server
//   ip_service           a page that answers with the address of whoever asks, and nothing else
//   daily_key            signs scores of the daily puzzle; the site holds the same
//   presence_app         the game's number at the chat service
//   patch_key, patch_tag public key (PEM) that patch packs are signed with, and how every signed text begins
//   old_password_key     that of the passwords in the settings of the first versions
#pragma once
#include "base/value.h"

std::string maker_value(std::string_view name);
std::string site_url(std::string_view path);   // "/news.json" on the maker's site, or empty
std::string site_host();                       // "example.org", or empty
void set_maker_values(const Map&);             // for tests
