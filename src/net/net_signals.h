// What `Net` reports. The fields of `Net` are up to date before a signal goes out, and handlers run at once.
// Seats are 1 to 6; texts and nicks are raw: they may hold control codes.
#pragma once
#include "base/signals.h"
#include "net/net_state.h"

struct NetSignals {
    // connection
    Signal<ConnState> state_changed;
    Signal<std::string> connect_failed, disconnected;   // the reason
    Signal<int> logged_in;                              // our seat
    Signal<int> latency_changed;
    Signal<std::string> server_message;
    // seats, room, channel
    Signal<int, std::string> player_joined, player_left, player_team;
    Signal<int, std::string, std::string> player_moved;   // seat, nick, channel
    Signal<bool> spectate_state;
    Signal<std::vector<std::string>> spectators_changed;
    Signal<bool, int, int, std::map<int, bool>> ready_state;   // available, need, total, who
    Signal<int, bool, std::string> player_away;
    Signal<int> typing;
    Signal<std::vector<std::string>> chan_flags_changed;
    Signal<std::string> topic_changed, pinned_changed, my_channel;   // my_channel: a name as the server writes it
    Signal<> channel_changed;                                        // the player has entered or left a room
    Signal<std::vector<Channel>> channel_list;
    Signal<std::string> rooms_unknown;   // a host that was asked for its rooms and can't be reached
    Signal<> channel_users_updated;
    Signal<std::vector<FeaturedRow>> featured_changed;
    Signal<std::vector<std::string>> winlist;
    Signal<WinRank> winrank_changed;
    // chat; texts are raw
    Signal<int, std::string> pline, plineact;
    Signal<std::string> gmsg;
    Signal<std::string, std::string, bool> spec_chat, privmsg, privmsg_self;   // nick, text, action
    Signal<std::string> pm_offline;
    Signal<std::string, int, std::string> pm_flair;   // nick, avatar, flag
    Signal<std::vector<std::string>> motd_block;
    Signal<bool> needs_identify;
    Signal<Map> whois_result;
    Signal<int, std::string, std::string> quote_hint;   // seat, author, snippet
    Signal<int, int, int, int, int, bool> react;        // who, seat, hash, occurrence, emoji, on
    Signal<Map> poll_state;
    Signal<int> hist_begin;
    // id, time, flair, author, text, avatar
    Signal<int, int64_t, std::string, std::string, std::string, int> hist_msg;
    Signal<int, int, std::vector<std::string>> hist_react;   // id, emoji, nicks
    Signal<> hist_end;
    Signal<int, int, int, int> hist_del;   // id, seat, hash, occurrence
    // records and account
    Signal<int> flair_changed;
    // rating, deviation, verified, change, tier, percent
    Signal<int, int, bool, int, std::string, int> rating_update;
    Signal<int> rating_pip;
    Signal<std::string> achievement_earned;
    Signal<std::map<std::string, Standing>> ladders_changed;
    Signal<std::map<std::string, std::vector<int>>> history_changed;
    Signal<ChanLadder> chan_ladder_changed;
    Signal<Map> my_profile;
    Signal<std::string, bool> my_profile_missing;   // nick, unreachable
    Signal<std::string, Map> profile_result, ladder_result;
    // round
    Signal<Map> newgame;   // the room's configuration
    Signal<> ingame;
    Signal<bool> game_paused;
    Signal<int> player_lost, player_won;
    Signal<> endgame;
    Signal<int, std::string> field_update;   // seat, still encoded
    Signal<int, Field> garbage_mask;
    Signal<int, int, int> special_received;   // to (0: everyone), code (below 0: garbage rows), from
    Signal<int, int> level_update;
    Signal<int, std::vector<GameStats>> game_stats;   // winner, seats
    // raid
    Signal<int, int, int, int, int, int, int> raid_state;   // hull, of, phase, shields, shield damage, of, aggro
    Signal<bool> raid_over;
    Signal<int, int, int> raid_cast;   // target, code, ms
    Signal<int> raid_hit;
    Signal<bool, std::string> raid_news;
    Signal<std::string> raid_fell;
    Signal<int, std::map<int, RaidStats>> raid_stats;   // who struck last
    // versus
    Signal<bool> vs_mode_changed;
    Signal<int> vs_state;                            // round
    Signal<std::string, int, int> vs_event, vs_fx;   // kind, seat, amount or ms
    Signal<int, int, int> vs_round_over;             // round, winner, delay in ms
    Signal<int> vs_match_over;
    Signal<int, std::string> vs_char_changed, vs_costume_changed;
    Signal<std::string> vs_arena_changed;
    Signal<int, float> vs_meter_state;
    Signal<int, int> vs_title_changed;
    Signal<bool> vs_waiting;
    Signal<bool, int, std::string> match_waiting;   // on, seconds, room
    Signal<int> vs_lobby_changed;
    Signal<std::string> vs_challenge;
    Signal<std::string, std::string> vs_challenge_reply;
    Signal<int, int, int> vs_combo_changed;   // seat, hits, bonus
    Signal<int, int> vs_taunt;                // seat, ms
};
