#include "ui/records/ranks.h"
#include "core/looks.h"
#include "core/palette.h"
#include "net/net.h"
#include "platform/system/system.h"
#include "ui/frame/main_screen.h"
#include "ui/frame/toasts.h"
#include "ui/kit/rank_crest.h"
#include <algorithm>

namespace {

struct Threshold {
    int from;
    const char* tier;
};
constexpr Threshold RATING_TIERS[] = {
    {1900, "Master"}, {1750, "Diamond"}, {1600, "Platinum"}, {1450, "Gold"}, {1300, "Silver"}, {0, "Bronze"}};
constexpr std::array RANK_TIER_NAMES{
    "Bronze", "Silver", "Gold", "Platinum", "Diamond", "Master", "Grand Master", "Ultimate Master", "Legend"};
constexpr int MASTER = 5, LEVELS = 4;
constexpr int MASTER_LEVEL_MP[LEVELS] = {0, 200, 500, 1000}, MASTER_LEVEL_GAMES[LEVELS] = {0, 40, 100, 200};
constexpr Color PLACEMENT{0.61f, 0.27f, 1};

RankSpan master_span(int level, int rating, int points, int games) {
    if (points < 0) return {.prog = rating};
    RankSpan span{.tier_at = MASTER_LEVEL_MP[level], .prog = points, .unit = "pts"};
    if (level + 1 == LEVELS) return span;
    const std::string next = RANK_TIER_NAMES[size_t(MASTER + level + 1)];
    const int missing = MASTER_LEVEL_GAMES[level + 1] - games;
    if (points >= MASTER_LEVEL_MP[level + 1] && games >= 0 && missing > 0)
        return {.prog = points, .unit = "pts", .note = tr("%d more games this season for %s", missing, tr(next))};
    span.next_at = MASTER_LEVEL_MP[level + 1];
    span.next_tier = next;
    return span;
}
std::string top_part(int pct) { return pct >= 1 ? " · " + tr("top %d%%", pct) : ""; }

}   // namespace

int tier_index(std::string_view name) {
    const auto found = std::find(RANK_TIER_NAMES.begin(), RANK_TIER_NAMES.end(), name);
    return found == RANK_TIER_NAMES.end() ? -1 : int(found - RANK_TIER_NAMES.begin());
}
float RankSpan::part() const {
    return next_at > tier_at ? std::clamp(float(prog - tier_at) / float(next_at - tier_at), 0.f, 1.f) : 0;
}
std::string RankSpan::to_next() const {
    return unit == "pts" ? tr("%d pts to %s", next_at - prog, tr(next_tier))
                         : tr("%d to %s", next_at - prog, tr(next_tier));
}

std::string rating_tier(int rating) {
    for (auto& [from, tier] : RATING_TIERS)
        if (rating >= from) return tier;
    return "Bronze";
}
std::string rank_idx_name(int index) {
    if (index < 0) return index == RankCrest::TIER_PLACEMENT ? "Placement" : "";
    return RANK_TIER_NAMES[size_t(std::min(index, RankCrest::RANK_MAX))];
}

RankSpan rank_span(const std::string& tier, int rating, int points, bool verified, int games) {
    if (const int index = tier_index(tier); index >= MASTER) return master_span(index - MASTER, rating, points, games);
    RankSpan span{.prog = rating};
    for (auto& [from, name] : RATING_TIERS) {
        if (rating >= from) {
            span.tier_at = from;
            break;
        }
        span.next_at = from;
        span.next_tier = name;
    }
    if (tier == "Diamond" && rating >= RATING_TIERS[0].from) {
        span.next_at = 0;
        span.note = verified ? tr("Win a game here at 1900+ to earn Master") : tr("Register your name to earn Master");
    }
    return span;
}

Color tier_name_color(std::string_view tier) {
    if (tier == "Placement") return PLACEMENT;
    const int index = tier_index(tier);
    return index < 0 ? Palette->TEXT_DIM : RankCrest::RANK_COLORS[size_t(index)];
}
Color rating_tier_color(int rating) { return tier_name_color(rating_tier(rating)); }

Markup rank_pip(int slot) {
    const auto found = Net->ratings.find(slot);
    if (found == Net->ratings.end()) return {};
    const RatingPip pip = found->second;
    const Color color =
        pip.tier < 0 ? PLACEMENT : RankCrest::RANK_COLORS[size_t(std::min(pip.tier, RankCrest::RANK_MAX))];
    return {fmt("\u00a0[color=#%s]%s[/color]", legible(color, Palette->BG_PANEL, 3).hex(), pip.verified ? "◆" : "◇")};
}

Ratings::Ratings(MainScreen& main) : _main(main) {
    Net->rating_update.connect(
        this, [this](int value, int rd, bool verified, int delta, const std::string& tier, int pct) {
            _on_update({.rating = value, .rd = rd, .verified = verified, .delta = delta, .tier = tier, .pct = pct});
        });
    Net->disconnected.connect(this, [this] {
        rating.reset();
        _show();
    });
}

void Ratings::_on_update(const Rating& now) {
    rating = now;
    _show();
    if (!now.delta) return;
    const std::string tier = tr(now.tier.empty() ? rating_tier(now.rating) : now.tier);
    _main.toasts->notice("📊", tr("Rating %+d — %s (%d)", now.delta, tier, now.rating) + top_part(now.pct),
        Palette->NEON_PURPLE, "ranked", {});
}

Button& Ratings::build_chip(Control& to) {
    if (_chip) _chip->remove();
    Button& chip = to.add<Button>();
    chip.set_disabled(true);
    chip.set_focus_mode(Focus::none);
    _chip = chip;
    _show();
    return chip;
}

void Ratings::_show() {
    if (!_chip) return;
    _chip->set_visible(rating.has_value());
    if (!rating) return;
    const std::string tier = !rating->tier.empty()  ? rating->tier
                           : rating->rd > UNSURE_RD ? "Placement"
                                                    : rating_tier(rating->rating);
    const bool named = !rating->tier.empty() && rating->tier != "Placement";
    const Color accent = named ? tier_name_color(rating->tier) : rating_tier_color(rating->rating);
    _chip->set_text(fmt("%s  %d · %s", rating->verified ? "◆" : "◇", rating->rating, tr(tier))
                    + (is_phone() ? "" : top_part(rating->pct)));

    Look look;
    look.normal.box = Box{.fill = accent.alpha(0.12f),
        .edge = accent.alpha(rating->verified ? 0.7f : 0.4f),
        .radius = 9,
        .border = 1,
        .inner = {8, 2, 8, 2}};
    look.normal.text = classic_chrome() ? accent.darker(0.45f) : rating->verified ? accent.lighter(0.25f) : accent;
    look.disabled = look.normal;
    look.ink.size = phone_or(15, 13);
    _chip->set_look(look);
    _chip->set_tint(Color().alpha(rating->verified ? 1 : 0.82f));
}
