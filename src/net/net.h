// The connection to a game server: TetriNET, TetriFast, its spectator port, or our own protocol.
// State is plain data, stored before the matching signal goes out; handlers run at once, on the main thread.
// Senders never fail: a line that cannot go out is dropped, and nothing waits for a later connection.
//
// net_connection.cpp  connecting, framing, the end of a connection, latency
// net_messages.cpp    the table of messages; seats, rooms, chat
// net_round.cpp       rounds, room configuration, versus, raid
// net_records.cpp     history, ladders, ratings, featured rooms
// net_send.cpp        what we send
// net_queries.cpp     questions on short connections of their own
#pragma once
#include "base/frame.h"
#include "base/random.h"
#include "base/service.h"
#include "base/signals.h"
#include "base/value.h"
#include "net/protocol.h"
#include "platform/sockets.h"
#include <deque>
#include <functional>
#include <map>

enum class ConnState { DISCONNECTED, CONNECTING, CONNECTED };

struct SeatPlayer { std::string nick{}, team{}; bool cpu = false; };
struct VsStats { int dmg = 0, sup = 0, kd = 0; std::optional<int> wins{}, combo{}; };   // damage, supers, knockdowns; rounds won, longest combo
struct RaidStats { int dmg = 0; bool down = false; };
struct GameStats { int slot = 0, blk = 0, clr = 0, tet = 0, sent = 0, recv = 0, down = 0; double ppm = 0, lpm = 0, apm = 0; int yield = 0; };
struct Standing { int rating = 0, rd = 0, games = 0, delta = 0; bool has_delta = false; int rank = -3, mp = -1, mp_games = -1; };   // on a ladder
struct Channel { std::string name{}, desc{}; int cur = 0, max = 0, pri = 0, status = 0; std::vector<std::string> rules{}; };        // status 0: no game runs
struct FeaturedRow { int sort = 0; std::string card{}, name{}, title{}, blurb{}; std::vector<std::string> flags{}; };
struct WinRank { int rank = 0, total = 0, first = 0; std::vector<std::string> entries{}; };                                          // rank 0: none
struct ChanLadder { std::string id{}, name{}; };

// What views read of a round. The server fills one; a replay or an offline match may show its own instead.
struct Table {
    std::string mode = Protocol::MODE_TETRINET;    // how its field lines are written
    int our_slot = 0;                              // 1 to 6; 0: no seat
    bool is_spectating = false;
    std::map<int, SeatPlayer> players;
    std::map<int, Flair> flair;                    // a seat without an entry chose nothing
    std::map<int, RatingPip> ratings;
    std::string ball_mode;                         // empty: off; "orbit"

    bool raid_active = false;
    int raid_hull = 0, raid_hull_max = 0, raid_phase = 1, raid_shields = 0, raid_shield_dmg = 0, raid_shield_max = 0, raid_aggro = 0;

    bool versus_mode = false, vs_taunts_ok = false;
    int vs_round = 0, vs_winner = 0;
    std::vector<int> vs_seats;                     // at most two
    std::map<int, int> vs_hp, vs_wins, vs_titles;  // titles: mastery tier 0 to 4
    std::map<int, VsStats> vs_stats;
    std::map<int, std::string> vs_chars, vs_costumes;   // keys in lower case
    std::map<int, float> vs_meters;                // 0 to 1
    std::string vs_arena;
    int vs_lobby_kind = 0;                         // 2: against a CPU fighter
    bool vs_lobby_known = false;
};

// What the server told about itself and the room; forgotten when the connection ends.
struct Session {
    int latency_ms = -1;                           // -1: not known yet
    bool is_multichannel = false, server_has_rooms = false, is_builtin_server = false, server_vschar_costume = false;
    std::string options_text;                      // ask option_value()
    bool sniper_mode = false, clean_garbage = false;
    int hole_change_chance = 0;                    // percent
    std::vector<int> native_piece_pct, native_special_pct;
    std::vector<Channel> channels;                 // by priority
    std::vector<FeaturedRow> featured;
    Map chan_rules;                                // a room configuration, or empty
    std::map<std::string, std::vector<std::string>> channel_users;   // by lower-case name
    int64_t channel_users_at = 0;
    std::vector<std::string> spectators;
    bool ready_available = false;
    std::map<int, bool> ready_map;
    int ready_need = 0, ready_total = 0;
    bool am_away = false;
    std::vector<std::string> winlist_rows;
    WinRank winrank;
};

// What screens still show after a drop; forgotten with the next connection.
struct LastSession {
    std::vector<std::string> chan_flags;
    bool chan_flags_known = false;
    ChanLadder chan_ladder;
    bool rules_known = false;                      // a round was announced in this channel
    bool nick_registered = false, nick_identified = false;
    std::map<std::string, Standing> ladders;
    std::map<std::string, std::vector<int>> rating_history;           // oldest first
    std::vector<std::string> my_achv;
    bool my_achv_known = false;
};

// Stands in for the server's referee in offline matches.
class VsReferee {
public:
    virtual ~VsReferee() = default;
    virtual void on_clear(int slot, int lines) = 0;
    virtual void on_knockdown(int slot) = 0;
    virtual void on_taunt(int slot) = 0;
    virtual void on_super(int slot) = 0;
};

class NetClient : public Owner, public Table, public Session, public LastSession {
public:
    static constexpr int MAX_NICK = 20, MAX_TEAM = 16;

    NetClient();
    ~NetClient() override;

    // ---- connection
    void connect_to_server(const std::string& host, int port, const std::string& nick, const std::string& team, const std::string& mode);
    void disconnect_from_server(const std::string& reason = {});
    ConnState get_state() const { return _state; }
    bool is_connected_to_server() const { return _state == ConnState::CONNECTED; }
    bool is_native() const { return _protocol == Protocol::MODE_ZELVARIN; }   // the connection; what is shown may be another's `mode`

    std::string nick, team;                        // as the server knows us
    std::string last_host;                         // last asked for
    int last_port = 0;
    bool drop_refused = false;                     // the last connection ended because the server said so
    std::string current_channel;                   // kept by the main screen, without "#"
    std::function<std::vector<std::string>(const std::string&)> resolver = resolve;   // runs in a job
    std::function<std::unique_ptr<Stream>(const std::string& address, int port)> dialer = connect_tcp;
    static std::vector<std::string> known_messages();   // their keywords, for fuzzing

    // ---- another round than the server's on show: a replay, an offline match. The connection goes on silently.
    void show_table(Table);
    void show_server_table();
    bool shows_server_table() const { return !_server_table; }
    const Table& server_table() const { return _server_table ? *_server_table : *this; }   // who sits where, for chat lines
    std::function<void()> give_way = [] {};        // the server starts a round meanwhile: whoever shows his own may end it here

    // ---- server, room, seats, account
    bool vs_challenges_ok = false, match_wait_ok = false, away_ok = false;
    std::map<int, std::string> player_ips;
    std::optional<Rating> my_rating;
    std::map<std::string, Standing> ladders_before;                   // at the last round's start
    std::map<std::string, int> achv_pct;
    bool keeps_nicks() const;                      // nicks are registered there, so passwords may go there
    bool chan_is_idle() const;
    bool is_srs_channel() const;
    std::string option_value(std::string_view name) const;
    bool is_cpu(int slot) const;
    int ready_count() const;

    // ---- versus
    VsReferee* local_vs = nullptr;                 // set and cleared by the offline referee
    std::string vs_skin(int slot) const;           // costume or fighter
    void versus_off();
    void reset_match_leftovers();
    std::string arena_view(const std::string& named, const std::string& preference, const std::string& rolled) const;
    std::function<std::vector<std::string>()> arenas = [] { return std::vector<std::string>(); };                 // what the fighter data know
    std::function<std::string(const std::string& costume)> costume_base = [](const std::string&) { return std::string(); };
    std::function<int(const std::string& fighter)> own_mastery_tier = [](const std::string&) { return 0; };

    // ---- chat and requests
    void send_pline(const std::string& text);
    void send_plineact(const std::string& text);
    void send_gmsg(const std::string& text);
    void send_identify(const std::string& password);   // only to servers that keep nicks
    void send_typing();
    void send_whois_query(const std::string& nick);
    void send_seat_request(bool want_spec);
    void send_privmsg(const std::string& target_nick, const std::string& text, bool action = false);
    void send_react(const Reaction&);
    void send_histreact(int mid, int emoji_idx, bool on);
    void request_history();
    void send_flair_tags(bool force = false);
    void join_channel(const std::string& name);
    std::string wire_form(const std::string& text) const;   // as others will see it, so that reactions find it

    // ---- room and round
    void send_team(const std::string& new_team);
    void send_startgame(bool start);
    void send_ready(bool on);
    void send_level(int level);
    void send_playerlost();
    void send_field_full(const Field&);
    void send_field_partial(const Field&, Field& last_sent);
    void send_garbage_mask(const Field& mask);
    void send_special(int to_slot, int code);
    void send_lines_to_all(int cleared, int add_count);
    void send_lines_to(int to_slot, int count);

    // ---- versus; with `local_vs` set, events go to it instead
    void send_vs_challenge(const std::string& target_nick);
    void answer_vs_challenge(const std::string& from_nick, bool accept, const std::string& why = {});
    void send_vs_clear(int lines);
    void send_vs_meter(float frac);
    void send_vs_bot_diff(int level);
    void send_vs_title(const std::string& key = {});
    void send_vs_char(const std::string& key);
    void send_vs_arena(const std::string& key);
    void send_vs_costume(const std::string& costume);
    void send_vs_knockdown();
    void send_vs_taunt();
    void send_vs_super();
    void send_vs_staged();

    // ---- side questions; an empty host means the present server
    void request_channels(const std::string& host = {}, int port = 0);
    void request_featured(const std::string& host = {}, int port = 0);
    void request_my_profile(const std::string& want_nick = {}, const std::string& host = {}, int port = 0);
    void request_profile(const std::string& nick, const std::string& host = {}, int port = 0);
    void request_ladder(const std::string& which, const std::string& host = {}, int port = 0);
    void request_my_channel(const std::string& want_nick);
    void request_channel_users();

    // ---- signals: connection
    Signal<ConnState> state_changed;
    Signal<std::string> connect_failed, disconnected;                 // the reason
    Signal<std::string> trace;
    Signal<int> logged_in;                                            // our seat
    Signal<int> latency_changed;
    Signal<std::string> server_message;
    Signal<> away_ok_changed;
    // seats, room, channel
    Signal<int, std::string> player_joined, player_left, player_team;
    Signal<int, std::string, std::string> player_moved;               // seat, nick, channel
    Signal<bool> spectate_state;
    Signal<std::vector<std::string>> spectators_changed;
    Signal<bool, int, int, std::map<int, bool>> ready_state;          // available, need, total, who
    Signal<int, bool, std::string> player_away;
    Signal<int> typing;
    Signal<std::vector<std::string>> chan_flags_changed;
    Signal<std::string> topic_changed, pinned_changed, my_channel;
    Signal<std::vector<Channel>> channel_list;
    Signal<> channel_users_updated;
    Signal<std::vector<FeaturedRow>> featured_changed;
    Signal<std::vector<std::string>> winlist;
    Signal<WinRank> winrank_changed;
    // chat; texts are raw
    Signal<int, std::string> pline, plineact;
    Signal<std::string> gmsg;
    Signal<std::string, std::string, bool> spec_chat, privmsg, privmsg_self;   // nick, text, action
    Signal<std::string> pm_offline;
    Signal<std::string, int, std::string> pm_flair;                   // nick, avatar, flag
    Signal<std::vector<std::string>> motd_block;
    Signal<bool> needs_identify;
    Signal<Map> whois_result;
    Signal<int, std::string, std::string> quote_hint;                 // seat, author, snippet
    Signal<int, int, int, int, int, bool> react;                      // who, seat, hash, occurrence, emoji, on
    Signal<Map> poll_state;
    Signal<int> hist_begin;
    Signal<int, int64_t, std::string, std::string, std::string, int> hist_msg;   // id, time, flair, author, text, avatar
    Signal<int, int, std::vector<std::string>> hist_react;            // id, emoji, nicks
    Signal<> hist_end;
    Signal<int, int, int, int> hist_del;                              // id, seat, hash, occurrence
    // records and account
    Signal<int> flair_changed;
    Signal<int, int, bool, int, std::string, int> rating_update;      // rating, deviation, verified, change, tier, percent
    Signal<int> rating_pip;
    Signal<std::vector<std::string>> achievements_known;
    Signal<std::string> achievement_earned;
    Signal<std::map<std::string, Standing>> ladders_changed;
    Signal<std::map<std::string, std::vector<int>>> history_changed;
    Signal<ChanLadder> chan_ladder_changed;
    Signal<Map> my_profile;
    Signal<std::string, bool> my_profile_missing;                     // nick, unreachable
    Signal<std::string, Map> profile_result, ladder_result;
    // round
    Signal<Map> newgame;                                              // the room's configuration
    Signal<> ingame;
    Signal<bool> game_paused;
    Signal<int> player_lost, player_won;
    Signal<> endgame;
    Signal<int, std::string> field_update;                            // seat, still encoded
    Signal<int, Field> garbage_mask;
    Signal<int, int, int> special_received;                           // to (0: everyone), code (below 0: garbage rows), from
    Signal<int, int> level_update;
    Signal<int, std::vector<GameStats>> game_stats;                   // winner, seats
    // raid
    Signal<int, int, int, int, int, int, int> raid_state;             // hull, of, phase, shields, shield damage, of, aggro
    Signal<bool> raid_over;
    Signal<int, int, int> raid_cast;                                  // target, code, ms
    Signal<int> raid_hit;
    Signal<bool, std::string> raid_news;
    Signal<std::string> raid_fell;
    Signal<int, std::map<int, RaidStats>> raid_stats;                 // who struck last
    // versus
    Signal<bool> vs_mode_changed;
    Signal<int> vs_state;                                             // round
    Signal<std::string, int, int> vs_event, vs_fx;                    // kind, seat, amount or ms
    Signal<int, int, int> vs_round_over;                              // round, winner, delay in ms
    Signal<int> vs_match_over;
    Signal<int, std::string> vs_char_changed, vs_costume_changed;
    Signal<std::string> vs_arena_changed;
    Signal<int, float> vs_meter_state;
    Signal<int, int> vs_title_changed;
    Signal<bool> vs_waiting;
    Signal<bool, int, std::string> match_waiting;                     // on, seconds, room
    Signal<int> vs_lobby_changed;
    Signal<std::string> vs_challenge;
    Signal<std::string, std::string> vs_challenge_reply;
    Signal<int, int, int> vs_combo_changed;                           // seat, hits, bonus
    Signal<int, int> vs_taunt;                                        // seat, ms

private:
    struct Line;                                   // one message; net_line.h
    struct Message;
    struct Question;                               // net_queries.cpp
    static const Message MESSAGES[];               // net_messages.cpp

    static constexpr int MOST_SEATS = 9, MOST_MOTD_LINES = 500;

    // net_connection.cpp
    void _dial();
    bool _dial_next(const char* why);
    void _pump();
    void _drain();
    void _end(const std::string& reason);
    void _set_state(ConnState);
    void _on_connected();
    void _probe_latency();
    void _send(std::string line);
    void _send_if_native(std::string line) { if (is_native()) _send(std::move(line)); }
    void _send_native(const std::string& line, int key);
    void _send_login();
    void _clear_seats();

    Table& _table() { return _server_table ? *_server_table : *this; }                    // the server's
    template <class... A, class... V> void _tell(Signal<A...>& signal, V&&... values) {   // about the round: silent while another one is shown
        if (!_server_table) signal.emit(std::forward<V>(values)...);
    }
    void _versus_off(Table&);
    void _vs_reset(Table&);
    void _set_flair(int slot, const Flair&);
    void _read_flair(int slot);
    void _wear_locally(const std::string& costume);

    // net_queries.cpp
    void _ask(std::string host, int port, const std::string& line, std::function<void(const std::optional<std::string>& answer)> done);
    void _ask_record(const std::string& what, const std::string& name, const std::string& host, int port, std::function<void(const Map&)> done);
    void _step_questions();
    void _set_channels(std::string_view answer), _set_rules(std::string_view answer), _set_featured(std::string_view answer);

    // net_messages.cpp
    void _handle_hs(const Line&), _handle_playernum(const Line&), _handle_playerjoin(const Line&), _handle_user(const Line&), _handle_leave(const Line&),
        _handle_playerleave(const Line&), _handle_team(const Line&), _handle_spectate(const Line&), _handle_away(const Line&), _handle_rdy(const Line&),
        _handle_chpop(const Line&), _handle_refusal(const Line&), _handle_pline(const Line&), _handle_privmsg(const Line&), _handle_gmsg(const Line&),
        _handle_whoisr(const Line&);
    void _handle_message(std::string_view);
    void _clear_room();
    void _forget_slot(int slot);
    bool _seat(int slot, const SeatPlayer&);
    bool _handle_server_tags(int slot, const std::string& text);
    // net_round.cpp
    void _handle_newgame(const Line&), _handle_sb(const Line&), _handle_al(const Line&), _handle_gb(const Line&), _handle_gstats(const Line&),
        _handle_winrank(const Line&), _handle_vsmode(const Line&), _handle_vs(const Line&), _handle_vsstat(const Line&), _handle_vschar(const Line&),
        _handle_vsarena(const Line&), _handle_mwait(const Line&), _handle_raid(const Line&), _handle_raidstats(const Line&);
    Map _parse_newgame(std::string_view args) const;
    static int _special_code(int code);
    // net_records.cpp
    void _handle_histmsg(const Line&), _handle_histrx(const Line&), _handle_histdel(const Line&), _handle_pollst(const Line&), _handle_mylad(const Line&),
        _handle_myhist(const Line&), _handle_chlad(const Line&), _handle_chrules(const Line&);
    void _spend_rating_delta();
    static std::optional<FeaturedRow> _parse_feat(std::string_view args);
    static void _mark_featured(std::vector<FeaturedRow>& rows, std::string_view args);

    ConnState _state = ConnState::DISCONNECTED;
    std::string _protocol = Protocol::MODE_TETRINET;
    std::optional<Table> _server_table;            // kept here while another one is shown
    std::unique_ptr<Stream> _stream;
    std::deque<std::string> _addresses;            // the first is the one being dialled
    std::string _text_in;                          // not yet complete lines of the TetriNET family
    Protocol::FrameReader _frames;
    int _run = 0;                                  // counts connections and their ends
    int _key = 0;                                  // 0: frames travel unscrambled
    bool _login_sent = false, _latency_pushed = false;
    std::string _last_server_err;
    Wait _poll, _look_up, _next_probe, _probe;
    std::vector<std::shared_ptr<Question>> _questions;
    Wait _poll_questions;

    std::map<int, std::string> _flair_tags;        // a seat's last chat line with flair
    int64_t _flair_last_ms = 0;
    Soon _flair_soon{this, [this] { send_flair_tags(); }};
    bool _motd_capturing = false;
    std::vector<std::string> _motd_lines;
    int _meter_sent = -1;
    std::string _arena_named, _arena_rolled;
    Random _random;
};
inline Service<NetClient> Net;
