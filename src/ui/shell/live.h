// Controls that show the state of the game. Each part of a page reads its content as one plain value, at most once a
// frame and only after something in the game has changed. It is updated only if this value differs from the last one.
// So code that changes the game needn't know the pages, and unchanged parts keep focus, hover and scroll position.
//     add_live(bar, changed, [] { return Net->latency_ms; }, [](Control& to, int ms) { to.add<Label>(fmt("%d ms", ms)); });
#pragma once
#include "platform/controls/controls.h"
#include <map>

// Calls show(value) now, and later whenever read() returns another value, as long as the control exists.
template <class Read, class Show> void follow(Control& control, Signal<>& changed, Read read, Show show) {
    auto shown = std::make_shared<std::optional<std::decay_t<std::invoke_result_t<Read&>>>>();
    const auto refresh = [shown, read, show] {
        auto now = read();
        if (*shown && **shown == now) return;
        *shown = std::move(now);
        show(**shown);
    };
    refresh();
    changed.connect(&control, refresh);
}

// A value that several parts of a page read, but that is computed only once after each change.
template <class T> class Shared {
public:
    Shared(Owner* owner, Signal<>& changed, std::function<T()> make) : _make(std::move(make)) {
        changed.connect(owner, [this] { _value.reset(); });
    }
    const T& operator()() {
        if (!_value) _value = _make();
        return *_value;
    }

private:
    std::function<T()> _make;
    std::optional<T> _value;
};

// Gives the focus back after a control's contents were built anew: to the part with the same name, or else in the same
// place.
class KeptFocus {
public:
    explicit KeptFocus(const Control& in);
    void restore(Control& in) const;

private:
    bool _had;
    std::string _name;
    std::vector<int> _way;   // indexes among the siblings, from the focused control outward
};

// A part of a page that is filled anew for each new value. Don't put text fields into it: they would be removed while
// the player types.
template <class Read, class Fill> Control& add_live(Control& to, Signal<>& changed, Read read, Fill fill) {
    Control& part = to.add();
    follow(part, changed, std::move(read), [&part, fill](const auto& value) {
        const KeptFocus focus(part);
        part.clear();
        fill(part, value);
        part.set_visible(part.child_count() > 0);
        focus.restore(part);
    });
    return part;
}

// Rows as they are now, in the places that they had before: for a list that the player aims at. New rows wait, and those
// that have gone stay as they were.
template <class Row> std::vector<Row> in_old_places(std::vector<Row> before, std::vector<Row> now) {
    std::map<std::string_view, Row*> known;
    for (Row& row : now) known.emplace(row.id, &row);
    bool any = false;
    for (Row& row : before)
        if (const auto found = known.find(row.id); found != known.end()) {
            any = true;
            row = *found->second;
        }
    return any ? before : now;   // none is left: another server's
}

// Keeps the children of a row, column or grid up to date with a list of values that each have an `id`. Only children
// whose value has changed are built anew, by `make`; the others move to their places.
template <class Read, class Make> void fill_live(Control& in, Signal<>& changed, Read read, Make make) {
    using Row = typename std::decay_t<std::invoke_result_t<Read&>>::value_type;
    struct Shown {
        Row row;
        Control* control;
    };
    auto shown = std::make_shared<std::map<std::string, Shown>>();
    const auto refresh = [&in, shown, read, make] {
        auto before = std::exchange(*shown, {});
        int at = 0;
        for (Row& row : read()) {
            if (shown->contains(row.id)) continue;   // a server's list may name the same id twice
            const auto old = before.find(row.id);
            Control* control = old == before.end() ? nullptr : old->second.control;
            if (control && old->second.row == row) before.erase(old);
            else {
                const KeptFocus focus(control ? *control : in);
                Control& fresh = make(in, row);
                if (control) focus.restore(fresh);
                control = &fresh;
            }
            if (&in.child(at) != control) control->move_to(in, at);
            ++at;
            const std::string id = row.id;
            shown->emplace(id, Shown{std::move(row), control});
        }
        for (const auto& [id, gone] : before) gone.control->remove();
    };
    refresh();
    changed.connect(&in, refresh);
}
