// What stands on the pages of the classic settings, in the order of their tabs.
#pragma once
#include "ui/settings/settings_rows.h"

struct SettingsPage {
    std::string_view title, sign;
    void (*fill)(SettingsRows&);
    std::string_view groups[2]{};   // groups of the table whose remaining options stand at the end of this page
};
extern const SettingsPage SETTINGS_PAGES[9];
