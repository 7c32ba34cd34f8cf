// Records every online round into a file of its own, and plays such a file back: into the boards of `Game` and a seat
// table that `Net` shows meanwhile, so that every view draws it as it draws a watched game. A live connection goes on
// behind it; when its room starts a round for us, the replay gives way.
//
// replay_recorder.cpp   what is written down, when, and the list of replays
// replay_player.cpp     playing, seeking, the end
// replay_exchange.cpp   copies for others, files from others, the document of the web viewer
// replay_files.h        the files themselves
#pragma once
#include "base/service.h"
#include "game/game.h"
#include "net/net.h"
#include "game/replay_files.h"

class ReplayDeck : public Owner {
public:
    ReplayDeck();
    ~ReplayDeck() override;

    // ---- recorder
    bool recording = false;
    std::string last_saved_path;   // of the newest recording; pruning may have deleted it since
    struct Finisher {
        std::string style{};
        int by = 0;
    };
    // Who knocked that seat out; an empty style: nobody
    std::function<Finisher(int seat)> finisher_of = [](int) { return Finisher(); };

    // ---- the list
    std::vector<ReplayRecord> list();   // newest first
    Map read_full(const std::string& path) const { return ReplayFiles::read(path); }
    bool set_favorite(const std::string& path, bool on);   // kept for good
    void set_web_url(const std::string& path, const std::string& url);
    void remove(const std::string& path);
    Signal<> list_changed;

    // ---- player
    bool playing = false;        // also while it is paused; false from the end on
    bool playing_raid = false;   // seat 7 is the raid's boss
    int ball_slot = 0;           // the seat whose balls `Game` shows
    struct SeatBalls {           // places in cells, from the field's top left corner
        std::vector<Vec2> balls{}, bullets{};
        std::vector<Capsule> caps{};
        int left = 0, ptype = 0;                    // the paddle's piece
        std::vector<std::array<int, 2>> pcells{};   // column and row, from 0
    };
    std::map<int, SeatBalls> ball_state;

    bool play(const std::string& path);   // false: no replay, and nothing has changed
    void restart();
    void seek(double ms);
    void seek_to(double fraction) { seek(std::clamp(fraction, 0.0, 1.0) * _length); }
    void stop();   // the seats and boards of the room are back
    void set_speed(double times) { _speed = std::clamp(times, 0.25, 8.0); }
    double speed() const { return _speed; }
    void set_paused(bool on) { _paused = on; }
    bool runs() const { return playing && !_paused; }
    double duration_ms() const { return _length; }
    double current_ms() const { return std::clamp(_clock, 0.0, _length); }
    double progress() const { return std::clamp(_clock / std::max(1.0, _length), 0.0, 1.0); }
    bool is_out(int seat) const { return _out.contains(seat); }
    std::vector<int> fallen() const;   // seats, the first one first
    int winner() const;                // 0: nobody, or nobody knows
    Signal<int> seat_lost;
    Signal<> replay_finished;
    Signal<> gave_way;                                           // stopped, because our room's next round begins
    Signal<int, std::string, int, std::string> finisher_shown;   // seat, style, by whom, his name

    // ---- exchange
    static std::vector<std::string> copy_folders();   // copies are saved to the first one that takes them
    // The copy's full path, or empty
    std::string export_replay(const std::string& path, std::vector<std::string> folders = {});
    void import_replay(const std::string& file, Action<std::string> done);   // done(its path among ours, or empty)
    static Map to_web(const Map& document);                                  // empty when there is nothing to show

private:
    struct Row;   // how one kind of event plays; replay_player.cpp
    static const std::vector<Row> ROWS;

    // replay_recorder.cpp
    void _open(const Map& config);
    void _close(), _finish();   // _close() records the last boards first
    void _save(), _list_changed();
    // Runs the work in a job and reads the list of replays anew afterwards
    void _in_folder(std::function<std::string()> work, std::function<void(const std::string&)> done = [](auto&) {});
    void _record(const char* kind, const Map& payload);
    void _sample(int seat, bool always = false);
    void _sample_late(), _sample_balls();
    void _record_death(int seat);
    static int _own_seat();   // 0: we watch
    static bool _seated();

    struct Tape {   // of the round that is recorded
        Map head{};
        List events{};
        double full = 0;                        // how much of what a file may hold the events take, 0 to 1
        int64_t started_ms = 0, balls_ms = 0;   // balls_ms: of the balls' last sample
        std::map<int, int64_t> sampled{};       // when a field was sampled last, by seat
        std::set<int> late{}, dead{};           // seats whose change waits for its sample; who has lost
    } _tape;
    Wait _recorder;
    std::optional<std::vector<ReplayRecord>> _list;
    int _changes = 0;   // counts changes of the folder; a list that was read before the last one is out of date

    // replay_player.cpp
    bool _loaded() const { return bool(_document); }
    void _begin_round();
    void _advance(float seconds);
    void _remove_fallen();
    void _show_board(const Map& event), _show_death(const Map& event), _show_balls(const Map& event);
    void _let_go();

    std::optional<Map> _document;   // after ReplayFiles::checked()
    struct Moment {
        int ms;
        int seat;
        size_t row;
    };
    std::vector<Moment> _moments;   // the events of _document, in short: a jump reads no more than these
    size_t _next = 0;               // the moment that comes next
    double _clock = 0, _length = 0, _speed = 1;
    bool _paused = false;
    std::map<int, double> _out;   // seat -> when it lost
    Wait _player;
};
inline Service<ReplayDeck> Replay;
