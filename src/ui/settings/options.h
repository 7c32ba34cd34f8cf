// What the player can set, for every screen that offers it: each option by its key, with what follows from a change.
// A change acts at once and is saved: at the end of the frame, or, from sliders, half a second after their last move.
// Which options there are, and what they may be, stands in core/option_table.cpp.
#pragma once
#include "base/frame.h"
#include "base/signals.h"
#include "core/option_table.h"

class MainScreen;

class Options : public Owner {
public:
    explicit Options(MainScreen&);

    // In the unit of the screens: percent for "music_pct". What isn't offered is refused.
    void set(const std::string& key, const Value&);
    Value value(std::string_view key) const;
    Signal<> changed;   // any of them, whoever changed it
    // now, and after every change
    void follow(Owner&, std::string_view key, std::function<void(const Value&)> show);

    // For lists, the emote wheel's places ("qc_slot_3") among them
    static std::string label(std::string_view key);   // translated, as the next one
    std::string shown(std::string_view key) const;    // the name of what is set: "Synthwave", "60%"
    static std::vector<Option> options(std::string_view key);

    void reset_group(std::string_view group);   // back to a fresh install: "audio", "chat" ...
    static bool resets(const OptionRow&);       // that leaves some alone

    // The emote wheel
    static constexpr int QC_SLOTS = 8;
    static std::vector<std::string> qc_slots();   // what its places hold, empty ones too; set("qc_slot_3", "gg")
    void reset_emotes();

    std::string renderer_note() const;   // what runs, and what a restart will change

private:
    struct Effect;
    static const Effect EFFECTS[];
    static const Effect* _effect(std::string_view key);
    static bool _offers(const OptionRow&, const Value&);
    static Value _for_screen(const OptionRow&, const Value& stored);
    bool _store(const OptionRow&, const Value&);
    void _changed(bool soon = false);

    void _set_language(const Value&), _set_fullscreen(const Value&), _set_quality(const Value&);
    void _set_arena(const Value&), _set_costume(const Value&), _set_starred(const Value&);
    void _set_emote(std::string_view slot, const Value&);
    void _refresh_round();

    MainScreen& _main;
    Soon _round_soon{this, [this] { _refresh_round(); }};
};
