// Whether a board can be emptied with these pieces, in this order, each dropped straight down. Classic rotation.
#pragma once
#include "game/block_stack.h"
#include <algorithm>
#include <array>
#include <set>
#include <vector>

struct Place {
    int type, rot, col;
    BlockStack::Shape shape;
};

inline const std::vector<Place>& places(int type) {   // all states and columns in which a piece can be dropped
    static std::array<std::vector<Place>, Pieces::TYPE_COUNT + 1> all;
    auto& list = all[size_t(type)];
    if (list.empty())
        for (int rot = 0; rot < (type == 7 ? 1 : type >= 4 ? 2 : 4); ++rot) {
            const BlockStack::Shape shape(Pieces::cells(type, rot, false));
            for (int col = 1 - shape.lo; col + shape.lo + shape.width - 1 <= BlockStack::W; ++col)
                list.push_back({type, rot, col, shape});
        }
    return list;
}

class BoardEmptier {
public:
    BoardEmptier(const BlockStack& stack, const std::vector<int>& types) : _types(types) {
        _find(stack, 0, (stack.blocks() + 4 * int(types.size())) / BlockStack::W);
    }
    std::vector<const Place*> path;   // empty: it can't be done

private:
    bool _find(const BlockStack& stack, size_t i, int rows_left) {
        if (i && !stack.blocks()) return true;
        if (i == _types.size()) return false;
        const auto* bytes = reinterpret_cast<const char*>(&stack);
        if (!_tried.insert({i, {bytes, bytes + sizeof stack}}).second) return false;
        struct Step {
            const Place* place;
            BlockStack after;
            int rows_left, untidy;
        };
        std::vector<Step> steps;   // the tidiest first: they lead to the goal soonest
        for (const Place& place : places(_types[i])) {
            Step step{&place, stack, rows_left, 0};
            const int rows = step.after.drop(place.shape, place.col);
            step.rows_left -= rows;
            step.untidy = step.after.transitions();
            // Each row of the board has to go
            if (rows != BlockStack::OVERFLOW && step.after.height() <= step.rows_left) steps.push_back(step);
        }
        std::stable_sort(steps.begin(), steps.end(), [](const Step& a, const Step& b) { return a.untidy < b.untidy; });
        for (const Step& step : steps) {
            path.push_back(step.place);
            if (_find(step.after, i + 1, step.rows_left)) return true;
            path.pop_back();
        }
        return false;
    }
    const std::vector<int>& _types;
    std::set<std::pair<size_t, std::vector<char>>> _tried;
};
