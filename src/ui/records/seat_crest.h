// The crest of one seat, which follows the ratings that the server announces.
#pragma once
#include "platform/controls/controls.h"
#include "ui/kit/rank_crest.h"

class SeatCrest : public Control {
public:
    enum Where { in_tooltip, below, after, before };
    struct Style {
        float width = 26, letter = 16, name = 10;
        Where label = below;
        bool shadow = true;
    };
    explicit SeatCrest(int slot) : SeatCrest(slot, Style()) {}
    SeatCrest(int slot, Style);
    // Nothing: the seat has no rating, and this is a replay or a training
    static std::optional<RankCrest::Badge> badge(int slot);
    std::function<Color(Color tier)> name_ink;

protected:
    float measure_width() const override, measure_height(float width) const override;
    void draw(Canvas&) override;

private:
    static constexpr float GAP = 8;
    void _refit();
    float _label_width(const std::string&) const;
    int _slot;
    Style _style;
};
