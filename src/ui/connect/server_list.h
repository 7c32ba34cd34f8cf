// The public list of game servers: the stored list while it is fresh, else that of the maker's site. The site is asked for
// JSON, with a few tries, then for its older page. The stored list survives every failure.
#pragma once
#include "base/frame.h"
#include "base/signals.h"
#include "core/feed_fetch.h"
#include <optional>

struct ListedServer {   // texts as the site wrote them, plain
    // The host of an older page may carry its port
    std::string host{}, mode{}, country{}, players = "?", ping = "?";
    int port = 0;   // 0: not told
    bool operator==(const ListedServer&) const = default;
};

class ServerList : public Owner {
public:
    static constexpr int FETCH_TRIES = 3;
    ServerList();
    static bool available();        // this release has a site
    void load(bool anew = false);   // anew: also while the stored one is fresh

    enum State { loading, listed, outdated, none, failed };
    State state = none;
    std::vector<ListedServer> servers;   // while another one loads, those that are stored
    std::string status;                  // the same for the player, in the words of the dialog
    Signal<> changed;

    // nothing: that is no such list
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
    int64_t _asked_at = 0;   // Unix seconds
    Wait _wait;
};
