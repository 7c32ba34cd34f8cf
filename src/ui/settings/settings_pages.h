// What stands on the pages of the classic settings, in the order of their tabs.
#pragma once
#include "ui/settings/settings_rows.h"

struct SettingsPage {
    std::string_view title, sign;
    void (*fill)(SettingsRows&);
    std::string_view groups[2]{};   // of the table: what no page fills in stands at the end of this one
};
extern const SettingsPage SETTINGS_PAGES[9];
