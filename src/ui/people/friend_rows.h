// Rows that say where the player's friends are. Three sources know of friends: the public feed, the rooms of this
// server, and the player's own room; the newest one counts. This class also tells when friends come online and when
// starred rooms fill up.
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
        std::string nick{}, host{};   // host empty: the friend is offline
        int port = 0;
        std::string kind = "zelvarin", chan{}, where{};
        bool online = false, with_you = false, joinable = false, watchable = false;
        bool operator==(const Row&) const = default;
    };
    std::vector<Row> rows();

    void invite(const std::string& nick);   // invites the friend to the player's room, by private message
    void join(const Row&, bool watch);
    void feed_came();   // to be called after each new public feed; tells which friends came online

    Signal<std::string /*host*/, int /*port*/, std::string /*kind*/, std::string /*room*/, bool /*watch*/>
        join_elsewhere;
    static std::string ago(int64_t unix_seconds);

private:
    static constexpr int FRIEND_LEFT_GRACE_MS = 60000, STAR_FILL = 3, STAR_FILL_GAP_S = 600;
    void _notify_friends();
    void _notify_rooms();
    void _tell(
        const std::string& glyph, const std::string& text, Color, const std::string& kind, const Map& data) const;

    MainScreen& _main;
    struct Sighting {
        std::string room;
        int64_t at_ms;
    };
    struct Visit {                                 // the player's visit to a server; friends are listed by their keys
        std::string room{};                        // our room at the last look
        std::vector<std::string> friends_here{};   // friends in our room
        std::map<std::string, Sighting> left_with{};   // for each friend, the room in which we left him
        std::string watch_after_join{};                // the room to watch once the player is in it
    } _visit;
    std::optional<std::map<std::string, std::string>> _online_before;
    std::optional<std::map<std::string, int>> _stars_before;   // number of players by starred room
    std::map<std::string, double> _star_told;                  // when the player was last told of each room
};
