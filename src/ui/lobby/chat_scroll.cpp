#include "ui/lobby/chat_scroll.h"
#include "core/looks.h"
#include "core/palette.h"
#include "platform/system/system.h"
#include "ui/kit/scrolling.h"

ChatScroll::ChatScroll(std::function<bool()> looked_at) : _looked_at(std::move(looked_at)) {
    _area = &add<ScrollArea>();
    style_scrollbar(*_area, BarShows::while_hovered);
    _rows = &_area->add<Column>(8);
    _rows->set_margin({0, 0, phone_or(20, 14), 8});
    _area->keep_end(true);
    _area->scrolled.connect(this, [this] { _settle(at_end()); });

    _jump = &_area->over().add<Button>();
    _jump->set_look(glass_look(Palette->NEON_CYAN, true));
    _jump->set_focus_mode(Focus::none);
    _jump->place(Align::center, Align::end);
    _jump->set_margin({0, 0, 0, 10});
    _jump->set_min_size({phone_or(220, 180), 0});
    _jump->set_visible(false);
    _jump->pressed.connect(this, &ChatScroll::to_end);
}

bool ChatScroll::at_end() const { return _area->offset().y >= _area->furthest().y - AT_END; }

bool ChatScroll::begin_add() {
    if (redrawing || _loading) return false;
    _follows = _pinned && _looked_at();
    if (!_follows) _area->keep_end(false);
    const bool marks = std::exchange(_marks_next, false) || !_follows;
    if (!marks || _divider) return false;
    _divider = _rows->add<RichText>(rich("[center][color=#ff6ec7]— %s —[/color][/center]", tr("New messages")),
        Ink{.size = std::max(12.f, skin().ink.size - 3)});
    _divider->set_visible(_divider->index() > 0);   // hidden above the first row, where it would separate nothing
    return true;
}
void ChatScroll::after_add() {
    while (_rows->child_count() > MAX_CHAT_ROWS) _rows->child(0).remove();
    if (redrawing || _loading) return;
    if (_follows) return _settle(true);
    ++_unread;
    _show_jump();
}

void ChatScroll::_settle(bool pinned) {
    _pinned = pinned;
    _area->keep_end(pinned);
    if (!pinned) return _show_jump();
    _jump->set_visible(false);
    if (std::exchange(_unread, 0)) unread_changed.emit();
    if (_divider && !_clear_divider.running())
        _clear_divider = after_ms(this, DIVIDER_MS, [this] {
            if (_divider && at_end()) _divider->remove();
        });
}
void ChatScroll::_show_jump() {
    _jump->set_text("↓ "
                    + (_unread == 0    ? tr("Jump to latest")
                        : _unread == 1 ? tr("%d new message", _unread)
                                       : tr("%d new messages", _unread)));
    _jump->set_visible(true);
    unread_changed.emit();
}
void ChatScroll::to_end() { _settle(true); }
void ChatScroll::reveal(const Control& inside) {
    _area->keep_end(false);
    later(this, [this, row = Weak<const Control>(&inside)] {
        if (row) _area->reveal(*row);
        _settle(at_end());
    });
}
void ChatScroll::reveal_divider() {
    if (_divider && !_loading)
        later(this, [this] {
            if (!_divider) return;
            _area->set_offset({0, _divider->rect_in(*_rows).y - 6});
            _settle(at_end());
        });
}

void ChatScroll::begin_load(bool to_end) {
    _loading = true;
    _pinned = to_end;
    _area->keep_end(to_end);
    _jump->set_visible(false);
}
void ChatScroll::end_load() {
    if (!std::exchange(_loading, false)) return;
    later(this, [this] {
        if (!_pinned) _area->set_offset({});
        _settle(_pinned || at_end());
    });
}
