#include "ui/shell/live.h"
#include "ui/kit/kit.h"

KeptFocus::KeptFocus(const Control& in) : _had(in.contains(scene.focus())) {
    if (!_had) return;
    _name = scene.focus()->name;
    for (const Control* c = scene.focus(); c != &in; c = c->parent()) _way.push_back(c->index());
}
void KeptFocus::restore(Control& in) const {
    if (!_had) return;
    Control* to = _name.empty() ? nullptr : in.find(_name);
    if (!to) {
        to = &in;
        for (size_t i = _way.size(); i-- > 0 && _way[i] < to->child_count();) to = &to->child(_way[i]);
    }
    // If `to` can't take the focus, the next arrow key starts from the old place
    if (takes_focus(*to)) to->take_focus();
}
