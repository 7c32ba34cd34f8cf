// The panel with the scores of a solo mode, as high as its lines.
#include "ui/field/opponents_panels.h"
#include "base/clock_text.h"
#include "core/i18n.h"
#include "core/looks.h"
#include "core/maker.h"
#include "core/palette.h"
#include "core/settings.h"
#include "game/daily_race.h"
#include "game/game.h"
#include "ui/field/round_panel.h"
#include <numeric>

namespace {
constexpr float EDGE = 4, SIDE = 12, TOP = 8, BOTTOM = 12, WIDEST = 460;

struct Line {
    std::string text, value{};
    float size = 16, height = 26;
    Color color = Palette->TEXT_BRIGHT;
    bool score = false;   // in a low panel the last scores are left out
};

Color readable(Color color) { return legible(color, Palette->BG_PANEL); }

std::vector<Line> best_scores(const SoloMode& mode) {
    std::vector<Line> lines;
    if (Game->solo_mode == "map" && !Game->map.name.empty())
        lines.push_back(
            {.text = tr("“%s”  by %s", Game->map.name, Game->map.designer), .color = readable(Palette->NEON_CYAN)});
    const List all = Game->scores.all();
    if (all.empty()) lines.push_back({.text = tr("No scores yet — set a record!"), .color = quiet_color()});
    bool ours = !Game->playing;   // after a run, the first entry with its score is lit
    for (size_t i = 0; i < all.size(); ++i) {
        const bool lit = ours && all[i]["score"].integer() == Game->score;
        ours = ours && !lit;
        lines.push_back({.text = fmt("%d.  %s", int(i) + 1, all[i]["name"].text()),
            .value = score_text(mode, all[i]["score"].real()),
            .color = lit ? readable(Palette->NEON_CYAN) : Palette->TEXT_BRIGHT,
            .score = true});
    }
    return lines;
}

std::vector<Line> daily() {
    const DayRecord today = Game->daily.puzzle();
    std::vector<Line> lines{{.text = today.puzzle["name"].text(), .size = 18, .color = readable(Palette->NEON_CYAN)}};
    if (const std::string progress = Game->daily.progress(); !progress.empty()) lines.push_back({.text = progress});
    const int best = Settings->daily_local_best_day == today.day ? Settings->daily_local_best : 0;
    const int sent = Settings->daily_submit_day == today.day ? Settings->daily_submit_score : 0;
    if (best > 0) lines.push_back({.text = tr("Best today"), .value = tr("%d pts", best)});
    if (sent > 0) lines.push_back({.text = tr("Submitted"), .value = tr("%d pts", sent), .color = good_color()});
    const std::string board = site_url("/daily");
    if (board.empty()) return lines;   // without a site there is no board to send a score to
    if (best <= 0 && sent <= 0) {
        lines.push_back({.text = tr("Finish a run, then"), .height = 22, .color = quiet_color()});
        lines.push_back({.text = tr("submit to the board."), .color = quiet_color()});
    } else {
        lines.push_back({.text = tr("Full board:"), .height = 22, .color = quiet_color()});
        lines.push_back({.text = board.substr(board.find("//") + 2), .color = readable(Palette->NEON_CYAN)});
    }
    return lines;
}

// The clock of modes that measure time, and of daily puzzles that are races.
std::string running_clock() {
    if (!Game->daily.on()) return Game->solo_timer_text();
    return Game->playing && is_daily_race(Game->daily.type) ? "⏱ " + clock_text(Game->daily.stats().ms / 1000.) : "";
}
}   // namespace

std::string score_text(const SoloMode& mode, double score) {
    if (mode.lower) return tr("%.2fs", score / 1000);   // a time
    return mode.unit == "pts" ? tr("%d pts", score) : mode.unit == "lines" ? tr("%d lines", score) : tr("%ds", score);
}

void draw_score_panel(Canvas& c, Vec2 room) {
    const SoloMode& mode = Game->solo();
    // Modes whose score is a time have no score before the end
    const bool is_daily = mode.id == "daily", timed = mode.lower || mode.unit == "s";
    std::vector<Line> lines = is_daily ? daily() : best_scores(mode);
    if (const std::string clock = running_clock(); !clock.empty())
        lines.push_back({.text = clock, .size = 20, .height = 32, .color = readable(Palette->NEON_YELLOW)});
    if (!timed || (!Game->in_game && Game->score > 0))
        lines.push_back({.text = tr("Score"),
            .value = score_text(mode, Game->score),
            .size = 20,
            .height = 32,
            .color = readable(Palette->NEON_MAGENTA)});

    const float band = round_panel_band(), frame = TOP + PANEL_TITLE + BOTTOM + 2 * band;
    const auto height = [&] {
        return std::accumulate(
            lines.begin(), lines.end(), frame, [](float sum, const Line& line) { return sum + line.height; });
    };
    while (height() > room.y - 2 * EDGE) {
        const auto last = std::find_if(lines.rbegin(), lines.rend(), [](const Line& line) { return line.score; });
        if (last == lines.rend()) break;
        lines.erase(std::next(last).base());
    }
    const float width = std::min(room.x - 2 * EDGE, WIDEST);
    draw_round_panel(c, {EDGE, EDGE, width, height()}, Palette->NEON_CYAN);
    const Rect inside{EDGE + SIDE + band, EDGE + TOP + band, width - 2 * (SIDE + band), 0};
    float y =
        draw_panel_title(c, inside, is_daily ? "DAILY — TODAY" : tr("%s — BEST", tr(mode.label)), Palette->NEON_YELLOW);
    for (const Line& line : lines) {
        const Font font = line.size >= 20 ? I18n->title_font(700) : I18n->ui_font();
        const float value = line.value.empty() ? 0 : font.width(line.value, line.size) + 12, left = inside.w - value;
        // Long texts get smaller letters, and are cut only if that is not enough
        const float fits = std::clamp(left / std::max(1.f, font.width(line.text, line.size)), 0.7f, 1.f);
        const float base = y + line.height - 10;
        c.text({inside.x, base}, line.text, {.size = line.size * fits, .color = line.color, .font = font}, Align::start,
            left);
        c.text(
            {inside.x, base}, line.value, {.size = line.size, .color = line.color, .font = font}, Align::end, inside.w);
        y += line.height;
    }
}
std::string score_panel_news() { return Game->daily.progress() + running_clock(); }
