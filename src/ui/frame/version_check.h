// Is there a newer version? Asks the maker's site at the start and when the player wants to know, and tells by a banner
// on the front menu. What to do about it is the updater's business.
#pragma once
#include "base/signals.h"
#include "base/value.h"
#include "core/feed_fetch.h"
#include "core/updater.h"
#include "platform/controls/controls.h"

class MainScreen;

Map build_info();             // "commit", "date", "release"; empty for a build of one's own
std::string version_text();   // "v2.13.0 Beta  ·  2026-11-18 d930883"

class VersionCheck : public Owner {
public:
    static constexpr const char* APP_VERSION = "v2.13.0 Beta";
    explicit VersionCheck(MainScreen&);

    void check();                                   // at the start: silent when there is nothing to tell
    void check_by_hand(Action<std::string> tell);   // what the player reads, more than once while it goes on
    Panel& build_banner(Control& to);               // hidden while there is nothing to tell

    std::string available, summary;   // the newer version, and what it brings; empty: none known
    bool asked_by_hand = false;       // the player wants to know, whatever he dismissed
    Updater updater;
    Signal<> changed;

    static std::vector<int> ver_tuple(std::string_view text);   // the first "1.2.3" in it, or nothing
    static bool remote_is_newer(std::string_view version, std::string_view date);

private:
    using Done = std::function<void(const Map& document, const std::string& reason)>;
    void _fetch(Done);
    bool _plan(const Map& document);
    void _refresh_banner();

    MainScreen& _main;
    std::vector<std::unique_ptr<FeedFetch>> _fetchers;   // of the last question
    size_t _open = 0;                                    // how many fetchers have no answer yet
    std::string _reason;
    Weak<Panel> _banner;
    Weak<Label> _banner_text;
    Weak<Button> _banner_button;
};
