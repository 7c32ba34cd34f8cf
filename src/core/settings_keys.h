// The settings file, key by key. Only the settings store needs it.
#pragma once
#include "core/settings_values.h"
#include <variant>

struct SettingsKey {
    using S = SettingsValues;
    std::string section, key, variable;
    std::variant<bool S::*, int S::*, int64_t S::*, double S::*, std::string S::*, std::vector<std::string> S::*, List S::*, Map S::*> member;
    double low = 0, high = 0;                      // both 0: any number

    Value get(const SettingsValues&) const;
    void set(SettingsValues&, const Value&) const; // a value of a wrong type changes nothing
};
extern const std::vector<SettingsKey> SETTINGS_KEYS;   // in the order of the file
const SettingsKey* find_settings_key(std::string_view variable);
