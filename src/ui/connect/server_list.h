// The public list of game servers. A stored list is used while it is fresh, else the maker's site is asked: a few times
// for JSON, then for its older page. If all fails, the stored list stays.
#pragma once
#include "base/frame.h"
#include "base/signals.h"
#include "core/feed_fetch.h"
#include <optional>

struct ListedServer {   // texts are plain, as the site has written them
    // Hosts from the older page may have the port in them: "host:port"
    std::string host{}, mode{}, country{}, players = "?", ping = "?";
    int port = 0;   // 0: unknown
    bool operator==(const ListedServer&) const = default;
};

class ServerList : public Owner {
public:
    static constexpr int FETCH_TRIES = 3;
    ServerList();
    static bool available();        // true if this release knows a site to ask
    void load(bool anew = false);   // anew: asks the site even if the stored list is fresh

    enum State { loading, listed, outdated, none, failed };
    State state = none;
    std::vector<ListedServer> servers;   // the stored list, until a new one has loaded
    std::string status;                  // the state in words, for the player
    Signal<> changed;

    // No value: the document is not a list of servers
    static std::optional<std::vector<ListedServer>> read_json(const Value& document);
    static std::vector<ListedServer> read_page(std::string_view html);

private:
    void _ask_json();
    void _ask_page(const Answer& json);
    void _come(const Answer& json);
    void _keep(std::vector<ListedServer>);
    void _show(std::vector<ListedServer>);
    void _say(State, std::string);

    FeedFetch _fetch;
    int _tries = 0;
    int64_t _asked_at = 0;   // Unix time in seconds
    Wait _wait;
};
