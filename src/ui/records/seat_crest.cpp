#include "ui/records/seat_crest.h"
#include "core/i18n.h"
#include "game/game.h"
#include "net/net.h"

SeatCrest::SeatCrest(int slot, Style style) : _slot(slot), _style(style) {
    Net->rating_pip.connect(this, &SeatCrest::_refit);
    _refit();
}

std::optional<RankCrest::Badge> SeatCrest::badge(int slot) {
    const auto rating = Net->ratings.find(slot);
    if (rating != Net->ratings.end())
        return RankCrest::badge_of(std::max(rating->second.tier, RankCrest::TIER_PLACEMENT), rating->second.verified);
    if (Game->replay_out || Game->local_vs) return {};
    return RankCrest::badge_of(RankCrest::TIER_UNRANKED, false);
}

void SeatCrest::_refit() {
    const auto now = badge(_slot);
    std::string tip;
    if (now && _style.label == in_tooltip)
        tip = tr(title_case(now->label)) + (now->verified || now->tier < 0 ? "" : " " + tr("(provisional)"));
    set_tooltip(tip);
    queue_layout();
    redraw();
}

float SeatCrest::_label_width(const std::string& label) const {
    return I18n->title_font(700).width(tr(label), _style.name);
}
float SeatCrest::measure_width() const {
    if (_style.label == in_tooltip) return _style.width;
    if (_style.label != below) {
        const auto now = badge(_slot);
        return _style.width + GAP + (now ? _label_width(now->label) : 0);
    }
    // The crest has one size, whatever the tier is called
    float widest = std::max(_label_width("PLACEMENT"), _label_width("UNRANKED"));
    for (const auto name : RankCrest::RANK_NAMES) widest = std::max(widest, _label_width(std::string(name)));
    return std::max(_style.width, widest) + 4;
}
float SeatCrest::measure_height(float) const {
    return RankCrest::height_of(_style.width) + (_style.label == below ? _style.name + 8 : 0);
}

void SeatCrest::draw(Canvas& c) {
    const auto now = badge(_slot);
    if (!now) return;
    const float w = _style.width, h = RankCrest::height_of(w);
    const Color color = name_ink ? name_ink(now->color) : now->color;
    if (_style.label == in_tooltip) return RankCrest::draw(c, (size() - Vec2{w, h}) * 0.5f, w, *now, _style.letter);
    if (_style.label == below) {
        const Vec2 at{(size().x - w) / 2, 0};
        RankCrest::draw(c, at, w, *now, _style.letter);
        return RankCrest::draw_label(c, at, w, *now, _style.name, &color, _style.shadow);
    }
    const float text = _label_width(now->label);
    const Vec2 row = (size() - Vec2{w + GAP + text, h}) * 0.5f;
    RankCrest::draw(c, row + Vec2{_style.label == before ? text + GAP : 0, 0}, w, *now, _style.letter);
    const Ink ink{.size = _style.name,
        .color = color,
        .font = I18n->title_font(700),
        .shadow = _style.shadow ? Color{0, 0, 0, 0.75f} : CLEAR};
    c.text(row + Vec2{_style.label == before ? 0 : w + GAP, 0.46f * h + 0.36f * _style.name}, tr(now->label), ink);
}
