// Adds the rows of a long list over several frames, so that the page opens at once. The list gets its rows from of():
//     add_list(body, [this] { return _parts.of(_rooms()); }, ...);
#pragma once
#include "base/frame.h"
#include "ui/shell/shell.h"

class InParts : public Owner {
public:
    explicit InParts(Shell& shell) : _shell(shell) {}
    void begin() { _most = STEP; }   // to be called when the page opens
    template <class Row> std::vector<Row> of(std::vector<Row> all) {
        if (all.size() <= _most) return all;
        all.resize(_most);
        if (!_next.running())
            _next = after_frames(this, 1, [this] {
                _most += STEP;
                _shell.refresh();
            });
        return all;
    }

private:
    static constexpr size_t STEP = 40;
    Shell& _shell;
    size_t _most = STEP;
    Wait _next;
};
