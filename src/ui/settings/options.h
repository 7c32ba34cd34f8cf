// The option model behind every settings screen: each option by its key, with its limits and what follows from a change.
// A change acts at once and is saved: at the end of the frame, or, from sliders, half a second after their last move.
//
// options.cpp     the table of options, and how special ones are set
// option_lists.cpp      what there is to choose, for pickers
// option_snapshot.cpp   all of it in one map, for pages that are drawn from one
#pragma once
#include "base/frame.h"
#include "base/signals.h"
#include "base/value.h"
#include "ui/settings/settings_widgets.h"
#include <span>

class MainScreen;

class Options : public Owner {
public:
    explicit Options(MainScreen&);

    // In the unit of the pages: percent for "music_pct", a place in the list of caps for "fps_cap_idx".
    void set(const std::string& key, const Value&);
    Value value(std::string_view key) const;
    Signal<> changed;                              // any of them, whoever changed it
    void follow(Owner&, std::string_view key, std::function<void(const Value&)> show);   // now, and after every change
    std::string renderer_note() const;             // what runs, and what a restart will change

    using Defaults = std::vector<std::pair<std::string, Value>>;   // by key
    static Defaults group_defaults(std::string_view group);   // "audio", "chat" ...; for set("group_reset", group)
    Map snapshot() const;                          // all options, what there is to choose, and which of them this device shows

    // What there is to choose
    static std::vector<Option> themes(), music_themes(), avatars(), death_fields(), emotes();
    static constexpr int QC_SLOTS = 8;
    static std::vector<std::string> qc_slots();    // what the emote wheel's places hold, empty ones too; set("qc_slot_3", "gg")

private:
    struct Entry;
    static const Entry TABLE[];
    static std::span<const Entry> _table();
    static const Entry* _find(std::string_view key);
    static Value _for_page(const Entry&, const Value& stored);
    void _store(const Entry&, const Value&);

    void _set_theme(const Value&), _set_language(const Value&), _set_fullscreen(const Value&), _set_quality(const Value&), _set_renderer(const Value&);
    void _set_fps_cap(const Value&), _set_targeting(const Value&), _set_music_theme(const Value&), _set_start_screen(const Value&);
    void _set_partyline_style(const Value&), _set_costume(const Value&), _set_arena(const Value&), _set_starred(const Value&), _unmute(const Value&);
    void _set_emote(const std::string& slot, const Value&), _reset_emotes(const Value&), _reset_game_feel(const Value&), _reset_group(const Value&);
    void _refresh_round();

    MainScreen& _main;
    Soon _round_soon{this, [this] { _refresh_round(); }};
};
