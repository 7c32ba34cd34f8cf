#include "ui/records/share_card.h"
#include "base/encoding.h"
#include "core/cosmetics.h"
#include "core/i18n.h"
#include "core/maker.h"
#include "core/palette.h"
#include "ui/kit/rank_crest.h"

using CardExport::line;

namespace {
constexpr float COLUMN = 178;   // x of the middle of the crest and the rating
constexpr float WORDS = 336, WORDS_END = 752;
}

void ShareCard::draw(Canvas& c) const {
    const bool ranked = tier >= RankCrest::TIER_PLACEMENT;
    const Color color = ranked ? RankCrest::badge_of(tier).color : Palette->NEON_CYAN;
    CardExport::ground(c, CosmeticStore::banner_file(banner), 0.55f, color);
    if (ranked) _draw_rank(c, color);
    _draw_words(c);
    Radar{.axes = axes, .accent = CardExport::readable(color), .font = I18n->ui_font(), .label_size = 24}.draw(
        c, {762, 84, 410, 420});
    CardExport::logo(c, {CardExport::SIZE.x - 278, CardExport::SIZE.y - 104, 230, 60});
    line(c, {60, CardExport::SIZE.y - 54}, _address(),
        {.size = 24, .color = CardExport::CAPTION_INK.mix(CardExport::bright(), 0.5f), .width = 820});
}

void ShareCard::_draw_rank(Canvas& c, Color color) const {
    constexpr float W = 170, TOP = 140, GLOW = 1.22f;
    const float h = RankCrest::height_of(W);
    const RankCrest::Badge badge = RankCrest::badge_of(tier);
    const Vec2 at{COLUMN - W / 2, TOP};
    RankCrest::draw_glow(c, at, W, GLOW, color);
    RankCrest::draw(c, at, W, badge, 96);
    line(c, {COLUMN, TOP + h + 46}, tr(badge.label),
        {.size = 30, .color = color, .width = 2 * (WORDS - 12 - COLUMN), .align = Align::center, .strong = true});
    if (rating > 0)
        line(c, {COLUMN, TOP + h + 84}, std::to_string(rating),
            {.size = 26, .color = CardExport::bright(), .align = Align::center});
}

void ShareCard::_draw_words(Canvas& c) const {
    constexpr float NEAR = 2, GAP = 18;   // a caption belongs to the line under it
    struct Row {
        std::string text;
        float size;
        Color color;
        float gap = GAP;
        bool strong = false;
    };
    std::vector<Row> rows{{nick, 64, CardExport::bright(), GAP, true}};
    const auto caption = [&](const char* english) {
        rows.push_back({tr(english), CardExport::CAPTION_FS, CardExport::CAPTION_INK, NEAR});
    };
    if (!mastery.empty()) {
        rows.back().gap = NEAR;
        rows.push_back({upper(mastery), 22, Palette->NEON_MAGENTA, GAP, true});
    }
    if (best) {
        caption("Best ladder");
        rows.push_back({fmt("%s  ·  %d  %s", tr(best->name), best->rating, tr(best->tier)), 28, Palette->NEON_CYAN});
    }
    if (games > 0) {
        caption("Record");
        rows.push_back(
            {tr("%d games  ·  %d wins  ·  %d%%", games, wins, 100.0 * wins / games), 26, CardExport::bright()});
    }
    const float left = tier >= RankCrest::TIER_PLACEMENT ? WORDS : 60,
                right = axes.size() < 3 ? CardExport::SIZE.x - 60 : WORDS_END;
    float height = 0;
    for (const Row& row : rows) height += row.size * 1.25f + row.gap;
    float y = 294 - height / 2;   // centred in the room above the foot
    for (const Row& row : rows) {
        line(c, {left, y + row.size}, row.text,
            {.size = row.size, .color = row.color, .width = right - left, .strong = row.strong});
        y += row.size * 1.25f + row.gap;
    }
}

std::string ShareCard::_address() const {
    const std::string site = site_host(), name = trim(plain_text(nick));
    return site.empty() || !registered || name.empty() ? site : site + "/profile/?nick=" + to_url(name);
}
void ShareCard::save(Owner* owner, std::function<void(std::string)> done, std::vector<std::string> folders) const {
    CardExport::save(
        owner, [this](Canvas& c) { draw(c); }, "zelvarin-" + CardExport::safe(nick), std::move(done),
        std::move(folders));
}
