// The options that players can change, each by its key, for all screens that show them. A change acts at once. It is
// saved at the end of the frame; from sliders half a second after their last move. Which options there are, and what
// they may be, stands in core/option_table.cpp.
#pragma once
#include "base/frame.h"
#include "base/signals.h"
#include "core/option_table.h"

class MainScreen;

class Options : public Owner {
public:
    explicit Options(MainScreen&);

    // Values have the unit that players see: "music_pct" is in percent. A value that isn't offered is refused.
    void set(const std::string& key, const Value&);
    Value value(std::string_view key) const;
    Signal<> changed;   // an option has changed, by whatever screen
    // Calls `show` now, and after every change. An empty key: of any option
    void follow(Owner&, std::string_view key, std::function<void(const Value&)> show);

    // These also know the places of the emote wheel: "qc_slot_3"
    static std::string label(std::string_view key);   // translated
    std::string shown(std::string_view key) const;    // the present value, translated: "Synthwave", "60%"
    static std::vector<Option> options(std::string_view key);

    void reset_group(std::string_view group);      // back to a fresh install: "audio", "chat" ...
    bool is_reset(std::string_view group) const;   // nothing is left to put back
    static bool resets(const OptionRow&);          // false: reset_group() leaves this option alone

    // The emote wheel
    static constexpr int QC_SLOTS = 8;
    static std::vector<std::string> qc_slots();   // each place's message, or none; set("qc_slot_3", "gg")
    void reset_emotes();

    std::string renderer_note() const;   // what runs, and what a restart will change

private:
    struct Effect;
    static const Effect EFFECTS[];
    static const Effect* _effect(std::string_view key);
    static bool _offers(const OptionRow&, const Value&);
    static Value _for_screen(const OptionRow&, const Value& stored), _usual(const OptionRow&);
    bool _store(const OptionRow&, const Value&);
    void _changed(bool soon = false);

    void _set_language(const Value&), _set_fullscreen(const Value&), _set_quality(const Value&);
    void _set_arena(const Value&), _set_costume(const Value&), _set_starred(const Value&);
    void _set_emote(std::string_view slot, const Value&);
    void _refresh_round();

    MainScreen& _main;
    Soon _round_soon{this, [this] { _refresh_round(); }};
};
