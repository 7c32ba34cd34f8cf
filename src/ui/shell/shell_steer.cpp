#include "base/clock.h"
#include "core/settings.h"
#include "platform/controls/controls.h"
#include "ui/frame/main_screen.h"
#include "ui/kit/kit.h"
#include "ui/lobby/composer.h"
#include "ui/shell/key_sheet.h"
#include "ui/shell/pages.h"
#include "ui/shell/rail.h"
#include "ui/shell/shell.h"

// ---- Moving the focus between rail and page. Within each, the arrow keys do so themselves.

bool Shell::_in_rail() const { return _rail && _rail->contains(scene.focus()); }
bool Shell::_to_rail() {
    if (!_rail) return false;
    _rail->set_open(true);
    Control* const button = _rail->lit();
    if (button) button->steer_to();
    return button;
}
void Shell::_find_stop() {   // looks for _stop again if its part of the page was filled anew
    if (_stop || !_body) return;
    Control* const again = _stop_name.empty() ? nullptr : _column->find(_stop_name);
    _set_stop(again ? again : first_stop(*_column));
}
bool Shell::_to_page() {
    _find_stop();
    if (_stop) _stop->steer_to();
    return bool(_stop);
}

std::vector<std::string_view> Shell::_order() const {
    std::vector<std::string_view> order;
    for (const PageKind& kind : page_kinds())
        if ((kind.rail.sign || kind.tab) && _rail->find(fmt("rail %s", rail_kind(kind.key).key)))
            order.push_back(kind.key);
    return order;
}
void Shell::_turn(int by) {   // goes to the next page, but not beyond the first or last one
    const std::vector<std::string_view> order = _order();
    const auto now = std::find(order.begin(), order.end(), _at);
    if (now != order.end() && (by < 0 ? now != order.begin() : now + 1 != order.end()))
        _go(std::string(now[by]), "tab");
}
void Shell::_cycle(int by) {
    const std::vector<std::string_view> order = _order();
    auto now = std::find(order.begin(), order.end(), page_kind(_at).key);
    if (now == order.end()) now = std::find(order.begin(), order.end(), place().key);
    const size_t count = order.size(), next = size_t(now - order.begin() + by) + count;
    _go(std::string(order[next % count]), "tab");
}

bool Shell::back() {
    if (_page().back()) return true;
    const bool on_top = page_kind(_at).rail.sign && _at.find('/') == std::string::npos && _at != _jump.to;
    if (on_top && scene.steering() && !_in_rail()) return _to_rail();
    if (up().empty()) return false;
    go_up();
    return true;
}

// True if the key types "?". On each keyboard this is Shift with another key: "/" and "ß" are clear, for the others the
// player's language decides.
static bool is_question_mark(const Event& e) {
    const std::string_view language = Settings->language;
    const Key below = language == "fr" ? Key(',') : language == "ru" ? Key('7') : Key('\'');
    const bool southern = language == "es" || language == "it" || language == "pt";
    return e.shift
        && (e.character == Key('/') || e.character == Key(0xdf)
            || (e.character == below && (southern || language == "fr" || language == "ru")));
}
// Escape and a pad's B lead from a text field to the page's main button.
bool Shell::_leave_field() {
    Control* to = _first.empty() || !_body ? nullptr : _body->find(_first);
    if (!to && _body) to = first_stop(*_body);
    if (!to || to == scene.focus()) return false;
    to->steer_to();
    return true;
}
void Shell::_on_key(Event& e) {
    if (scene.typing() && e.presses("ui_cancel")) return void(e.used = _leave_field());
    if (scene.typing() && e.kind != Event::pad_down) return;
    const bool key = e.kind == Event::key_down && !e.repeat && !e.ctrl && !e.alt, pad = e.kind == Event::pad_down;
    const int by = key ? (e.key == Key::page_down) - (e.key == Key::page_up)
                 : pad ? (e.button == Pad::right_shoulder) - (e.button == Pad::left_shoulder)
                       : 0;
    if (by != 0) _cycle(by);
    else if (e.kind == Event::key_down && (e.key == Key::f1 || is_question_mark(e)))
        open_key_sheet(main, _at == "lobby");
    else if ((key && e.key == Key::tab && !e.shift) || (pad && (e.button == Pad::y || e.button == Pad::back)))
        _in_rail() ? _to_page() : _to_rail();
    else if (!key || !shows("lobby") || !main.chat_composer->begin(e)) return;
    e.used = true;
}

void Shell::_on_any(Event& e) {
    if (!showing()) return;   // hidden screens get these events, too
    // A key in this frame has begun a line in the chat. The system sends no letters before the next frame, so the
    // composer also has to type the keys that follow
    if (e.kind == Event::key_down && !e.ctrl && !e.alt && main.chat_composer->has_begun()
        && main.chat_composer->begin(e))
        e.used = true;
    if (_scroll && (e.kind == Event::move || e.kind == Event::press))
        _aimed_ms = _scroll->rect_in(*panel()).has(e.at) ? now_ms() : INT64_MIN / 2;
    if (e.kind != Event::move) {
        const auto steps = [&e](const char* way) { return e.presses(way) || e.repeats(way); };
        const int across = steps("ui_right") - steps("ui_left");
        _steps = across != 0 || steps("ui_up") || steps("ui_down");
        _across = _column && _column->contains(scene.focus()) ? across : 0;
        if (_across != 0) later(this, [this] { _across = 0; });
    }
    if (e.touch() && _rail) _on_finger(e);
}
