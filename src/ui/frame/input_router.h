// Input that concerns no single control: keys that always work, the capture of a new binding, Back, and "/away" when
// nobody has pressed anything for a while.
#pragma once
#include "platform/controls/control.h"

class MainScreen;

class InputRouter : public Owner {
public:
    static constexpr int BACK_EXIT_MS = 2000, AUTO_AWAY_S = 300;
    explicit InputRouter(MainScreen&);

    // Binds the next key, or the next input of a pad, to the action. Escape, or the pad's Start, keeps the old binding.
    void capture_key(const std::string& action, Action<> done);
    void capture_pad(const std::string& action, Action<> done);
    bool capturing() const { return !_key_action.empty() || !_pad_action.empty(); }

    bool back();   // closes the top dialog or leaves the screen; false: there was nothing to close or leave
    int64_t last_input_ms = 0;   // the last press of a key, a button or a finger

private:
    void _first_look(Event&), _fallback(Event&);
    void _note_activity(const Event&);
    bool _is_echo(const Event&);
    void _take_key(Event&), _take_pad(Event&);
    void _end_capture();
    void _system_back();
    void _on_pads_changed();
    void _check_away();
    void _scroll_by_stick(float seconds);

    MainScreen& _main;
    std::string _key_action, _pad_action;
    Action<> _captured;
    int64_t _pad_button_ms = -1000, _accept_ms = -1000, _cancel_ms = -1000, _back_exit_ms = 0;
    int _pads = 0;
    bool _auto_away = false;   // "/away" was sent by itself, and the next input takes it back
};
