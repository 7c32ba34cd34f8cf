// The settings file, key by key. Only the settings store and the table of options need it.
#pragma once
#include "base/value.h"
#include <string_view>
#include <variant>

struct SettingsValues;
#define VALUE(member) #member, &SettingsValues::member   // only for the tables of keys

struct SettingsKey {   // {"video", "shake", VALUE(screen_shake)}
    using S = SettingsValues;
    std::string_view section, key, variable;
    std::variant<bool S::*, int S::*, int64_t S::*, double S::*, std::string S::*, std::vector<std::string> S::*,
        List S::*, Map S::*>
        member;
    double low = 0, high = 0;   // both 0: any number

    Value get(const SettingsValues&) const;
    void set(SettingsValues&, const Value&) const;   // a value of a wrong type changes nothing
};
extern const std::vector<SettingsKey> SETTINGS_KEYS;   // options, and what the game remembers by itself
const SettingsKey* find_settings_key(std::string_view variable);
