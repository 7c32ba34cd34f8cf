// Where the player's friends are. Three sources of different age tell it: the public feed, the rooms of our server, and
// our own room; the freshest that knows a friend decides. Also tells when friends come online and starred rooms fill
// up.
#pragma once
#include "base/geometry.h"
#include "base/signals.h"
#include "base/value.h"
#include <map>

class MainScreen;

class FriendRows : public Owner {
public:
    explicit FriendRows(MainScreen&);
    struct Row {
        std::string nick{}, host{};   // empty: offline
        int port = 0;
        std::string kind = "zelvarin", chan{}, where{};
        bool online = false, with_you = false, joinable = false, watchable = false;
        bool operator==(const Row&) const = default;
    };
    std::vector<Row> rows();

    void invite(const std::string& nick);   // by private message, to our room
    void join(const Row&, bool watch);
    void feed_came();   // the public feed is new: notices

    Signal<std::string /*host*/, int /*port*/, std::string /*kind*/, std::string /*room*/, bool /*watch*/>
        join_elsewhere;
    static std::string ago(int64_t unix_seconds);

private:
    static constexpr int FRIEND_LEFT_GRACE_MS = 60000, STAR_FILL = 3, STAR_FILL_GAP_S = 600;
    void _notify_friends(), _notify_rooms();
    void _tell(
        const std::string& glyph, const std::string& text, Color, const std::string& kind, const Map& data) const;

    MainScreen& _main;
    struct Sighting {
        std::string room;
        int64_t at_ms;
    };
    std::map<std::string, Sighting> _left_with;   // key -> the room that we left them in
    // keys; as it was seen last
    struct {
        std::string room{};
        std::vector<std::string> friends{};
    } _here;
    std::string _watch_after_join;   // room
    std::optional<std::map<std::string, std::string>> _online_before;
    std::optional<std::map<std::string, int>> _stars_before;   // players by starred room
    std::map<std::string, double> _star_told;                  // when, by room
};
