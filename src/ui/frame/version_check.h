// Asks the maker's site for a newer version, at the program's start and when the player wants to know. A banner on the
// front menu tells of it, and Updater installs it.
#pragma once
#include "base/signals.h"
#include "base/value.h"
#include "core/feed_fetch.h"
#include "core/updater.h"
#include "platform/controls/controls.h"

class MainScreen;

Map build_info();             // "commit", "date", "release"; empty for a build that is not the maker's
std::string version_text();   // "v2.13.0 Beta  ·  2026-11-18 d930883"

class VersionCheck : public Owner {
public:
    static constexpr const char* APP_VERSION = "v2.13.0 Beta";
    explicit VersionCheck(MainScreen&);

    void check();   // for the program's start: says nothing if there is no newer version
    // `tell` gets each text for the player: the first while the check still runs, then its result
    void check_by_hand(Action<std::string> tell);
    Panel& build_banner(Control& to);   // hidden while no newer version is known

    // The newer version, and a summary of its changes; empty: no newer version is known
    std::string available, summary;
    // The player has asked, so the banner also shows a version that he has dismissed before
    bool asked_by_hand = false;
    Updater updater;
    Signal<> changed;

    // The numbers of the first "1.2.3" in the text; empty: there is none
    static std::vector<int> ver_tuple(std::string_view text);
    static bool remote_is_newer(std::string_view version, std::string_view date);

private:
    using Done = std::function<void(const Map& document, const std::string& reason)>;
    void _fetch(Done);
    bool _plan(const Map& document);
    void _refresh_banner();

    MainScreen& _main;
    std::vector<std::unique_ptr<FeedFetch>> _fetchers;   // requests of the last question
    size_t _open = 0;                                    // how many fetchers have no answer yet
    std::string _reason;
    Weak<Panel> _banner;
    Weak<Label> _banner_text;
    Weak<Button> _banner_button;
};
