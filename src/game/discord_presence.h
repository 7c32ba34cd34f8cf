// Shows in the Discord client what the player is doing. Nothing calls this class: it follows the signals of `Net` and
// keeps a small script running, which talks to that client. The script connects back to us and proves itself with a token.
#pragma once
#include "base/frame.h"
#include "base/service.h"
#include "core/feed_fetch.h"
#include "platform/system/sockets.h"
#include "platform/system/system.h"
#include <map>

class PresenceBridge : public Owner {
public:
    PresenceBridge();
    ~PresenceBridge() override;

private:
    void _step(float seconds);
    void _launch();
    void _accept();
    void _drop_bridge();
    void _shut_down();
    void _send();
    Map _activity() const;
    void _ask_server_names();

    std::string _app, _token;   // without an application's number all of this is off
    Listener _listener;
    std::unique_ptr<Stream> _newcomer, _bridge;   // a connection that has yet to show the token; the one that did
    std::string _said;                            // by the newcomer
    int64_t _newcomer_until_ms = 0, _next_launch_ms = 0;
    Process _script;

    bool _changed = true, _greeted = false;
    float _pause = 0;   // seconds until the next line may go out
    std::string _last_line;

    bool _in_match = false, _spectating = false;
    std::string _room;
    int64_t _match_start = 0;   // Unix seconds; 0: unknown

    std::map<std::string, std::string> _server_names;   // by "host:port"
    FeedFetch _names;
    bool _names_asked = false;
};
inline Service<PresenceBridge> DiscordPresence;
