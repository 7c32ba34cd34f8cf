#include "ui/lobby/presence_feed.h"
#include "base/clock.h"
#include "core/maker.h"
#include "core/settings.h"
#include "net/net.h"
#include "platform/system/window.h"
#include "ui/connect/connect_screen.h"
#include "ui/connect/site_requests.h"
#include "ui/frame/main_screen.h"
#include "ui/frame/screens.h"
#include "ui/lobby/friends.h"
#include "ui/people/friend_rows.h"
#include "ui/people/people.h"
#include "ui/records/feed_cache.h"
#include "ui/shell/shell.h"

PresenceFeed::PresenceFeed(MainScreen& main) : _main(main) {
    _fetch.timeout = 30;
    _fetch.request_completed.connect(this, &PresenceFeed::_on_answer);
    main.screens->switched.connect(this, &PresenceFeed::_ask_if_due);
    window.focus_changed.connect(this, [this] {
        _in_background = !window.focused();
        if (!_in_background && now_ms() - _asked_ms >= BACK_S * 1000) ask();
    });
    every_ms(this, 5000, [this] { _ask_if_due(); });
}
int PresenceFeed::_period() const {
    // While the game's window is in the background, notifications of the system tell of friends and starred rooms
    const bool tells = Settings->os_notify && !(Settings->friend_nicks.empty() && Settings->starred_rooms.empty());
    if (_in_background) return tells ? PRESENCE_FRIENDS_POLL_S : 0;
    if (_main.shell->shows("online")) return ONLINE_POLL_S;
    if (_main.connect_screen->showing() || _main.shell->showing()) return PRESENCE_POLL_S;
    return Net->is_connected_to_server() && !Settings->friend_nicks.empty() ? PRESENCE_FRIENDS_POLL_S : 0;
}
void PresenceFeed::ask() {
    _asked_ms = 0;
    _ask_if_due();
}
void PresenceFeed::_ask_if_due() {
    const std::string page = site_url("/servers/counts.php");
    int seconds = _period();
    if (page.empty() || seconds == 0 || _fetch.is_busy()) return;
    for (int i = 0; i < _failures && seconds < PRESENCE_FAIL_MAX_S; ++i)
        seconds = std::min(2 * seconds, PRESENCE_FAIL_MAX_S);
    if (_asked_ms > 0 && now_ms() - _asked_ms < int64_t(seconds) * 1000) return;
    _asked_ms = now_ms();
    if (_fetch.request(page, site_headers()) != FeedFetch::started) ++_failures;
}
void PresenceFeed::_on_answer(const Answer& answer) {
    Map told = _fetch.document.map();
    Presence& known = _main.friends->presence;
    if (!told["ok"].flag()) {   // the last good answer stays in use
        ++_failures;
        const bool unreachable = answer.outcome == Answer::no_connection || answer.outcome == Answer::no_address
                              || answer.outcome == Answer::broken;
        if (std::exchange(known.offline, unreachable) != unreachable) _main.people->changed.emit();
        return;
    }
    _failures = 0;
    // The site leaves the busiest hour out of most answers
    if (told["busy"]["peak"].is_null()) told.set("busy", cached_feed("busy"));
    else cache_feed("busy", told["busy"]);
    known = Presence::read(told);
    // For this server, its own answer is newer than the feed
    if (Net->is_connected_to_server()) Net->request_channel_users();
    _main.people->friend_rows->feed_came();
    _main.people->changed.emit();
}
