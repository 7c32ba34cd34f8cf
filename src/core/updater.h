// How this installation gets to the announced version: by a patch pack, downloaded and installed in place, or by a
// full download in the browser.
#pragma once
#include "base/frame.h"
#include "base/signals.h"
#include "base/value.h"

class Updater : public Owner {
public:
    enum Plan { NONE, PATCH, FULL };

    Plan plan_kind = NONE;
    std::string remote_version, full_url;
    Map patch;   // the pack for this build
    std::string why_full;
    bool busy = false, installed = false;
    float progress = 0;
    std::string error;   // of the last download
    bool itch = is_itch_install();
    Signal<> changed;
    Action<> shut_down;   // ends the game in order; the main screen fills it in

    Plan plan(const Map& version_document);
    std::string headline() const;
    std::string action_text() const;
    std::string size_text() const;
    void act();   // what the button does
    void download();
    void restart();
    static bool can_restart();
    static bool is_itch_install();
    static std::string platform_key();

private:
    void _finish(const struct Answer&, const Map& about);

    Soon _report{this, [this] { changed.emit(); }};
};
