#include "ui/kit/popups.h"

Popups::Popups(Control& main) : _main(main) {
    main.fallback.connect(this, [this](Event& e) {   // modal pop-ups hear keys themselves
        if (e.presses("ui_cancel") && !scene.typing() && top() && !top()->modal()) e.used = back();
    });
}

Dialog& Popups::make_dialog(Text title, Color accent, Action<> on_close, bool modal) {
    return open<Dialog>(0, std::move(title), accent, std::move(on_close), modal);
}
void Popups::_opened(Popup& popup, int level) {
    std::erase_if(_open, [](const Weak<Popup>& p) { return !p; });
    if (level == 0) {
        level = 1;   // above level 0, where screens are built anew
        for (const Weak<Popup>& other : _open) level = std::max(level, other->level());
        // A layer over the whole window that `Popups` has not opened
        for (const Control* c = scene.modal(); c; c = c->parent())
            if (c->parent() == &_main && c != &popup) level = std::max(level, c->level());
    }
    popup.set_level(level);
    _open.emplace_back(popup);
    if (popup.modal() && acts_by_itself()) scene.came_by_itself(popup);
}
Popup* Popups::top() const {
    Popup* top = nullptr;
    for (const Weak<Popup>& p : _open)
        if (p && p->visible() && (!top || p->level() >= top->level())) top = p.get();
    return top;
}
bool Popups::back() {
    Popup* const popup = top();
    if (popup) popup->dismiss();
    return popup;
}

void Popups::close_all() {
    for (const Weak<Popup>& popup : std::exchange(_open, {}))
        if (popup) popup->remove();
}

void Popups::after_dialogs(Owner* owner, Fn fn) {
    if (!any_open()) return fn();
    _waiting.emplace_back(owner, std::move(fn));
    if (!_look.running()) _look = every_ms(this, 300, [this] { _look_after_waiting(); });
}
void Popups::_look_after_waiting() {
    while (!any_open() && !_waiting.empty()) {   // an action may itself open a dialog
        const Action<> next = _waiting.front();
        _waiting.erase(_waiting.begin());
        next();
    }
    if (_waiting.empty()) _look.stop();
}
