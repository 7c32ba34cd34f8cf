// Screens that follow the game. Each part reads what it shows as one plain value, once a frame at most and only after
// something has changed, and does something only when that value is another one. So nobody has to know what a change
// concerns, and what stayed the same keeps focus, hover and place.
//     add_live(bar, changed, [] { return Net->latency_ms; }, [](Control& to, int ms) { to.add<Label>(fmt("%d ms", ms)); });
#pragma once
#include "platform/controls/controls.h"
#include <map>

// show(value) now, and whenever it is another one; as long as the control lives.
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

// What several parts read: made once for all of them after a change. A page keeps it.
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

// What had the focus in a control that is built anew has it again: the one with its name, else the one at its place.
class KeptFocus {
public:
    explicit KeptFocus(const Control& in);
    void restore(Control& in) const;

private:
    bool _had;
    std::string _name;
    std::vector<int> _way;   // from the inside out
};

// A part that is filled anew with each new value. Text fields don't belong into it: they would go while somebody types.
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

// All that stands in a row, column or grid: each has an `id`, and only those whose value is another one are built anew;
// the others move to their places. `make` adds one.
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
            if (shown->contains(row.id)) continue;   // what servers send may name one twice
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
