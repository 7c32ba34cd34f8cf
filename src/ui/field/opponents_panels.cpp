// Positions are baselines. The texts stand as they are: none of them is translated.
#include "ui/field/opponents_panels.h"
#include "core/i18n.h"
#include "core/maker.h"
#include "core/palette.h"
#include "core/settings.h"
#include "game/game.h"

namespace {
constexpr float LEFT = 20, SCORE_SIZE = 24;
constexpr size_t MOST_SCORES = 10;
constexpr Color SUBMITTED{0.36f, 1, 0.62f};

bool classic() { return Palette->chrome == "winxp"; }
Color title_color() { return classic() ? Color{0.1f, 0.1f, 0.12f} : Palette->NEON_YELLOW; }

std::string score_text(const SoloMode* mode, double score) {
    if (mode && mode->lower) return fmt("%.2fs", score / 1000);   // a time
    const auto whole = int64_t(std::llround(score));
    return mode && !mode->unit.empty() ? fmt("%d %s", whole, mode->unit) : fmt("%d", whole);
}

struct ScorePanel {
    Canvas& c;
    Vec2 room;
    const SoloMode* mode = GameRules::find_solo_mode(Game->solo_mode);

    void line(float y, std::string_view text, float size, Color color, float right = LEFT) const {   // smaller where it would be cut
        const Font font = size >= 26 ? I18n->title_font(700) : I18n->ui_font();
        const float width = room.x - LEFT - right, fits = std::clamp(width / std::max(1.f, font.width(text, size)), 0.55f, 1.f);
        c.text({LEFT, y}, text, {.size = size * fits, .color = color, .font = font}, Align::start, width);
    }
    float lowest() const { return room.y - (Game->solo_timer_text().empty() ? 50 : 82); }     // line above the score
    void title(const std::string& text) const {
        line(36, text, 28, title_color());
        c.fill({LEFT, 46, room.x - 2 * LEFT, 1}, title_color().alpha(0.4f));
    }

    void draw() const {
        const Rect box{2, 2, room.x - 4, room.y - 4};
        if (classic()) c.box(box, {.fill = {1, 1, 1}, .edge = {0.5f, 0.5f, 0.5f}, .border = 1});
        else c.box(box, {.fill = {0.05f, 0.03f, 0.12f, 0.8f}, .edge = Palette->NEON_CYAN.alpha(0.55f), .radius = 8, .border = 1.5f});
        if (Game->solo_mode == "daily") daily();
        else scores();
        line(room.y - 18, "Score: " + score_text(mode, Game->score), 28, Palette->NEON_MAGENTA);
    }

    void scores() const {
        title(fmt("%s — BEST", mode ? mode->label : "SOLO"));
        float y = 78;
        if (Game->solo_mode == "map" && !Game->map_name.empty()) {
            line(y, fmt("“%s”  by %s", Game->map_name, Game->map_designer), 18, Palette->NEON_CYAN);
            y += 30;
        }
        const List all = Game->solo_scores();
        if (all.empty()) line(y, "No scores yet — set a record!", 22, Palette->TEXT_DIM);
        else table(all, y);
        if (const std::string clock = Game->solo_timer_text(); !clock.empty()) line(room.y - 50, clock, 26, Palette->NEON_YELLOW);
    }

    void table(const List& all, float y) const {
        struct Entry { std::string name, score; double value; };
        std::vector<Entry> entries;
        const Font mono = I18n->mono_font();
        float column = 120;
        for (size_t i = 0; i < std::min(all.size(), MOST_SCORES); ++i) {
            const bool bare = all[i].is_number();  // older lists have no names
            const double value = bare ? all[i].real() : all[i]["score"].real();
            entries.push_back({bare ? "—" : all[i]["name"].text("—"), score_text(mode, value), value});
            column = std::max(column, mono.width(entries.back().score, SCORE_SIZE) + 14);
        }
        column = std::min(column, 0.6f * room.x);
        bool ours = !Game->playing;                // the first with our score is lit
        for (size_t i = 0; i < entries.size() && y <= lowest(); ++i, y += 36) {
            const bool lit = ours && entries[i].value == Game->score;
            ours = ours && !lit;
            const Ink ink{.size = SCORE_SIZE, .color = lit ? Palette->NEON_CYAN : Palette->TEXT_BRIGHT, .font = mono};
            c.text({LEFT, y}, fmt("%2d. %s", int(i) + 1, entries[i].name), ink, Align::start, room.x - column - 2 * LEFT - 10);
            c.text({room.x - column - LEFT, y}, entries[i].score, ink, Align::end, column);
        }
    }

    void daily() const {
        const DayRecord today = Game->daily_meta();
        title("DAILY — TODAY");
        line(78, today.puzzle["name"].text(), 22, Palette->NEON_CYAN);
        float y = 110;
        if (const std::string progress = Game->daily_hud(); !progress.empty()) {
            line(y, progress, 18, Palette->TEXT_BRIGHT);
            y += 32;
        }
        const int best = Settings->daily_local_best_day == today.day ? Settings->daily_local_best : 0;
        const int sent = Settings->daily_submit_day == today.day ? Settings->daily_submit_score : 0;
        const auto points = [&](const char* name, int value, Color color) {
            if (value <= 0) return;
            line(y, name, 22, Palette->TEXT_DIM, LEFT + 140);
            c.text({room.x - LEFT - 124, y}, fmt("%d pts", value), {.size = 22, .color = color}, Align::end, 124);
            y += 34;
        };
        points("Best today", best, Palette->TEXT_BRIGHT);
        points("Submitted", sent, SUBMITTED);
        if (y + 24 > lowest()) return;
        if (best <= 0 && sent <= 0) {
            line(y, "Finish a run, then", 19, Palette->TEXT_DIM);
            line(y + 24, "submit to the board.", 19, Palette->TEXT_DIM);
        } else if (const std::string board = site_url("/daily"); !board.empty()) {
            line(y, "Full board:", 17, Palette->TEXT_DIM);
            line(y + 22, board.substr(board.find("//") + 2), 17, Palette->NEON_CYAN);
        }
    }
};
}   // namespace

void draw_score_panel(Canvas& c, Vec2 room) { ScorePanel{c, room}.draw(); }
std::string score_panel_news() { return Game->solo_mode == "daily" ? Game->daily_hud() : Game->solo_timer_text(); }
