// The connection to a game server: TetriNET, TetriFast, its spectator port, or our own protocol.
// Its state is plain data, stored before the matching signal goes out; handlers run at once, on the main thread.
// Sending never fails: a line that cannot go out is dropped, and no line waits for a later connection.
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
#include "net/names.h"
#include "net/net_signals.h"
#include "platform/system/sockets.h"
#include <deque>
#include <functional>
#include <set>

// Stands in for the server's referee in offline matches.
class VsReferee {
public:
    virtual ~VsReferee() = default;
    virtual void on_clear(int slot, int lines) = 0;
    virtual void on_knockdown(int slot) = 0;
    virtual void on_taunt(int slot) = 0;
    virtual void on_super(int slot) = 0;
};

class NetClient : public Owner, public Table, public Session, public LastSession, public NetSignals {
public:
    NetClient();
    ~NetClient() override;

    // ---- connection
    void connect_to_server(
        const std::string& host, int port, const std::string& nick, const std::string& team, const std::string& mode);
    void disconnect_from_server(const std::string& reason = {});
    ConnState get_state() const { return _state; }
    bool is_connected_to_server() const { return _state == ConnState::CONNECTED; }
    // Whether the connection speaks our own protocol. `mode` doesn't tell: it may be that of a replay on show
    bool is_native() const { return _protocol == Protocol::MODE_ZELVARIN; }

    std::string nick, team;   // the player's, as the server writes them
    std::string last_host;    // of the last connection that was asked for
    int last_port = 0;
    bool drop_refused = false;   // the last connection ended because the server said so
    std::function<std::vector<std::string>(const std::string&)> resolver = resolve;   // runs in another thread
    std::function<std::unique_ptr<Stream>(const std::string& address, int port)> dialer = connect_tcp;
    static std::vector<std::string> known_messages();   // keywords, for fuzzing

    // ---- A replay or an offline match may be on show in place of the server's round. The connection goes on silently.
    void show_table(Table);
    void show_server_table();
    bool shows_server_table() const { return !_server_table; }
    // Seats and names of the connection, whatever is on show; chat lines need them
    const Table& server_table() const { return _server_table ? *_server_table : *this; }
    // Called when the server starts a round while another table is shown, so that whoever shows it can end the show
    std::function<void()> give_way = [] {};

    // ---- server, room, seats
    std::string current_channel;                   // the room's name, without "#"; empty where the server has only one
    void enter_channel(const std::string& name);   // call it when the server has said so; empty: the player has left
    bool in_room() const;                          // in any room, playing or watching
    bool keeps_nicks() const;                      // the server registers nicks, so passwords may go to it
    bool chan_is_idle() const;
    bool is_srs_channel() const;
    std::string option_value(std::string_view name) const;
    bool is_cpu(int slot) const;
    std::string side_of(int slot) const;   // equal for players of one team, and different for everybody else
    int ready_count() const;

    // ---- versus
    VsReferee* local_vs = nullptr;         // set and cleared by the offline referee
    std::string vs_skin(int slot) const;   // the seat's costume, else its fighter; empty: none was chosen
    void reset_match_leftovers();
    std::string arena_view(const std::string& named, const std::string& preference, const std::string& rolled) const;
    // The fighters' data answers these two; this library can't include it, so start-up code connects them
    std::function<std::vector<std::string>()> arenas = [] { return std::vector<std::string>(); };
    std::function<std::string(const std::string& costume)> costume_base = [](const std::string&) {
        return std::string();
    };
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
    std::string wire_form(const std::string& text) const;   // the text as others get it; reactions name lines by it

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

    // ---- questions on connections of their own; an empty host means the present server
    void request_channels(const std::string& host = {}, int port = 0);
    void request_featured(const std::string& host = {}, int port = 0);
    void request_my_profile(const std::string& want_nick = {}, const std::string& host = {}, int port = 0);
    void request_profile(const std::string& nick, const std::string& host = {}, int port = 0);
    void request_ladder(const std::string& which, const std::string& host = {}, int port = 0);
    void request_my_channel(const std::string& want_nick);
    void request_channel_users();
    std::vector<Sitting> sittings() const;   // `channel_users`, with the rooms as the server writes them

    // ---- what is known of the player
    // Fills in what the server has not told yet; `replace`: takes everything from the profile
    void take_profile(const Map& profile, bool replace);
    void forget_player();                          // the player has changed the name
    std::optional<Rating::RankUp> take_rankup();   // a new, higher rank, once; tells the server that it was shown

private:
    struct Line;   // one message; net_line.h
    // When a message counts: always; from native servers only; if its first or second word is a possible seat
    enum Counts { ALL = 0, NATIVE = 1, SEAT = 2, SECOND_IS_SEAT = 4 };
    struct Message;
    struct Question;                   // net_queries.cpp
    struct Readers;                    // net_connection.cpp
    static const Message MESSAGES[];   // net_messages.cpp

    // Limits of what is kept, since a server may send without end
    static constexpr int MOST_SEATS = 9, MOST_MOTD_LINES = 500, MOST_ROWS = 500, MOST_ACHIEVEMENTS = 30,
                         MOST_FEATURED = 50;   // rooms, each a card with pictures

    // net_connection.cpp
    void _dial();
    bool _dial_next();
    void _pump();
    bool _drain();
    bool _next_message(std::string&);
    void _end(const std::string& reason);
    void _set_state(ConnState);
    void _on_connected();
    void _probe_latency();
    void _send(std::string line);
    void _send_if_native(std::string line) {
        if (is_native()) _send(std::move(line));
    }
    void _send_native(const std::string& line, int key);
    void _send_login();
    std::string _sent_team(const std::string& typed) const;
    void _clear_seats();

    Table& _table() { return _server_table ? *_server_table : *this; }   // the server's, also while a replay is on show
    // Emits a signal about the round, unless another round is on show
    template <class... A, class... V> void _tell(Signal<A...>& signal, V&&... values) {
        if (!_server_table) signal.emit(std::forward<V>(values)...);
    }
    void _versus_off(Table&);
    void _set_flair(int slot, const Flair&);
    void _read_flair(int slot);
    void _wear_locally(const std::string& costume);

    // net_queries.cpp
    void _ask(std::string host, int port, const std::string& line,
        std::function<void(const std::optional<std::string>& answer)> done);
    void _ask_record(const std::string& what, const std::string& name, const std::string& host, int port,
        std::function<void(const Map&)> done);
    void _step_questions();
    void _set_channels(std::string_view answer), _set_rules(std::string_view answer),
        _set_featured(std::string_view answer);

    // net_messages.cpp
    void _handle_hs(const Line&), _handle_playernum(const Line&), _handle_playerjoin(const Line&),
        _handle_user(const Line&), _handle_leave(const Line&), _handle_team(const Line&), _handle_spectate(const Line&),
        _handle_away(const Line&), _handle_rdy(const Line&), _handle_chpop(const Line&), _handle_refusal(const Line&),
        _handle_pline(const Line&), _handle_privmsg(const Line&), _handle_gmsg(const Line&),
        _handle_whoisr(const Line&);
    void _handle_message(std::string_view);
    void _hear_error(const Line&);
    void _clear_room();
    void _forget_slot(int slot), _forget_looks(int slot);
    static bool _is_seat(int slot) { return slot >= 0 && slot <= MOST_SEATS; }   // 0: everybody, nobody or the server
    bool _seat(int slot, const SeatPlayer&);
    bool _handle_server_tags(int slot, const std::string& text);
    // net_round.cpp
    void _handle_newgame(const Line&), _handle_ingame(const Line&), _handle_sb(const Line&), _handle_al(const Line&),
        _handle_gb(const Line&), _handle_gstats(const Line&), _handle_winrank(const Line&), _handle_vsmode(const Line&),
        _handle_vs(const Line&), _handle_vsstat(const Line&), _handle_vschar(const Line&), _handle_vsarena(const Line&),
        _handle_mwait(const Line&), _handle_raid(const Line&), _handle_raidstats(const Line&);
    Map _parse_newgame(std::string_view args) const;
    static int _special_code(int code);
    // net_records.cpp
    void _handle_histmsg(const Line&), _handle_histrx(const Line&), _handle_histdel(const Line&),
        _handle_pollst(const Line&), _handle_mylad(const Line&), _handle_myhist(const Line&),
        _handle_chlad(const Line&), _handle_chrules(const Line&);
    void _spend_rating_delta();
    static std::optional<FeaturedRow> _parse_feat(std::string_view args);
    static void _mark_featured(std::vector<FeaturedRow>& rows, std::string_view args);

    ConnState _state = ConnState::DISCONNECTED;
    std::string _protocol = Protocol::MODE_TETRINET;
    std::optional<Table> _server_table;   // the server's round, while another one is shown
    std::unique_ptr<Stream> _stream;
    std::deque<std::string> _addresses;   // the first is the one being dialled
    std::unique_ptr<Readers> _readers;    // split the received bytes into lines
    int _run = 0;                         // changes whenever a connection begins or ends
    std::string _last_server_err;
    int64_t _server_err_ms = 0;
    std::set<std::string> _earned;   // achievements that this server has told, on earlier connections too
    Wait _poll, _look_up, _next_probe, _probe;
    std::vector<std::shared_ptr<Question>> _questions;
    Wait _poll_questions;

    Soon _flair_soon{this, [this] { send_flair_tags(); }};
    Random _random;
};
inline Service<NetClient> Net;
