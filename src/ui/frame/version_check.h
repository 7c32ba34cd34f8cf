// Is there a newer version? Tells by a banner on the front menu and a row in the settings.
#pragma once
#include "base/signals.h"
#include <string>

class MainScreen;

std::string version_text();                        // "v2.13.0 Beta  ·  date commit"

class VersionCheck : public Owner {
public:
    static constexpr const char* APP_VERSION = "v2.13.0 Beta";
    explicit VersionCheck(MainScreen&);
    void check();
    std::string available;                         // the newer version; empty: none known
    Signal<> changed;

private:
    MainScreen& _main;
};
