#include "core/palette.h"
#include "game/game.h"
#include "net/net.h"
#include "ui/connect/channel_cards.h"
#include "ui/frame/main_screen.h"
#include "ui/kit/kit.h"
#include "ui/people/people.h"
#include "ui/people/quick_play.h"
#include "ui/shell/kit.h"
#include "ui/shell/live.h"
#include "ui/shell/pages/lobby_parts.h"
#include "ui/shell/shell.h"

namespace {

// ---- The rules: those of the present round, or else those that the room announces

struct RoomRules {
    int special_lines = 1, specials_added = 1, start_level = 1, inventory = 18, level_lines = 1, level_step = 1,
        delay_ms = 0;
    bool srs = false, same_pieces = false, specials = false;
};
std::optional<RoomRules> room_rules() {
    RoomRules rules;
    const Map& told = Net->chan_rules;
    if (Net->rules_known)
        rules = {Game->lines_per_special, Game->specials_added, Game->start_level, Game->inventory_cap,
            Game->lines_per_level, Game->level_inc, Game->piece_delay_ms, Game->srs, bool(Game->same_pieces)};
    else if (told.size() == 0) return {};
    else
        rules = {told["lines_per_special"].integer(1), told["specials_added"].integer(1),
            told["start_level"].integer(1), std::clamp(told["inventory_cap"].integer(18), 1, 18),
            std::max(1, told["lines_per_level"].integer(1)), told["level_inc"].integer(1),
            int(whole_number(Net->option_value("delay")).value_or(told["piece_delay"].integer())),
            Net->is_srs_channel() || told["srs"].flag()};
    const auto& weights = Net->native_special_pct;
    rules.specials =
        rules.special_lines > 0 && rules.specials_added > 0
        && (weights.empty() || std::any_of(weights.begin(), weights.end(), [](int percent) { return percent > 0; }));
    return rules;
}

struct Words {
    std::vector<std::string> line{};
    std::vector<std::pair<std::string, std::string>> details{};
    bool known = false, open = false;
    bool operator==(const Words&) const = default;
};
Words words(bool open) {
    const auto rules = room_rules();
    const bool rated = !Net->chan_ladder.id.empty();
    Words all{.known = rules.has_value(), .open = open};
    const auto add = [&all](const char* key, std::string value) { all.details.push_back({tr(key), std::move(value)}); };
    add("Ladder", rated ? Net->chan_ladder.name : tr("None"));
    add("Counts toward rating", rated ? tr("Yes") : tr("No"));
    if (rules) {
        const double seconds = rules->delay_ms / 1000.;
        const std::string rotation = rules->srs ? tr("SRS") : tr("Classic");
        all.line = {Net->sniper_mode  ? tr("Sniper")
                    : rules->specials ? tr("Specials")
                                      : tr("No specials"),
            rotation, tr("Level %d", rules->start_level),
            seconds > 0 ? tr("%ss delay", fmt(rules->delay_ms % 1000 == 0 ? "%d" : "%.1f", seconds)) : tr("No delay")};
        add("Specials", rules->specials ? tr("On") : tr("Off"));
        add("Rotation", rotation);
        add("Start level", std::to_string(rules->start_level));
        if (rules->specials) {
            add("Inventory", std::to_string(rules->inventory));
            add("Specials / line", std::to_string(rules->specials_added));
        }
        add("Level up", rules->level_step == 1 ? tr("every %d lines", rules->level_lines)
                                               : tr("+%d every %d lines", rules->level_step, rules->level_lines));
        add("Piece delay", seconds > 0 ? tr("%.1fs", seconds) : tr("None"));
        if (Net->sniper_mode) add("Line garbage", tr("Off (specials only)"));
        if (Net->clean_garbage) add("Garbage", tr("Clean (one column)"));
        if (rules->same_pieces) add("Pieces", tr("Same for everyone"));
    }
    all.line.push_back(rated ? tr("Ranked") : tr("Unranked"));
    return all;
}

}

void add_rules(Control& to, Shell& shell, RoomView& view) {
    add_live(
        to, shell.changed,
        [&view]() -> std::optional<Words> {
            if (Net->chan_is_idle()) return {};
            return words(view.rules);
        },
        [&shell, &view](Control& to, const std::optional<Words>& rules) {
            if (!rules) return;
            auto& card = add_card(to, {14, 6, 8, 10}).add<Column>(6);
            auto& head = card.add<Row>(10);
            auto& title = head.add<Label>("RULES IN PLAY", small_ink(12));
            title.expand();
            auto& more = head.add<Button>((rules->open ? "▾ " : "▸ ") + (rules->open ? tr("Hide") : tr("Details")));
            more.name = "rules";
            more.set_look(padded(flat_look(legible(Palette->NEON_CYAN, Palette->BG_PANEL), 13), {8, 4, 8, 4}));
            more.set_min_size({0, phone_or(38, 28)});
            more.pressed.connect(&shell, [&shell, &view] {
                view.rules = !view.rules;
                shell.refresh();
            });
            if (!rules->open) {
                auto& line = card.add<Flow>(Vec2{6, 6});
                for (const std::string& rule : rules->line) add_pill(line, rule, quiet_color());
                return;
            }
            auto& grid = card.add<Grid>(shell.shape().stacked ? 2 : 3, Vec2{18, 8});
            for (const auto& [key, value] : rules->details) {
                auto& cell = grid.add<Column>(0);
                cell.expand();
                add_wrapped(cell, key, quiet_ink(12));
                add_wrapped(cell, value, strong_ink(14));
            }
            if (!rules->known)
                add_wrapped(card, "The rest of the room's rules arrive when the game starts.", quiet_ink(13));
        });
}

void add_queue(Control& to, Shell& shell) {
    auto& card = add_card(to, {14, 10, 14, 12});
    auto& lines = card.add<Column>(8);
    lines.add<Label>("LOOKING FOR A GAME", small_ink(12));
    auto& row = lines.add<Row>(10);
    auto& waited = add_wrapped(row, Text(), strong_ink(14));
    waited.expand();
    row_button(row, "CANCEL").pressed.connect(&shell, [&shell] { shell.main.people->quick_play->stop_looking(); });
    auto& bar = lines.add<Progress>();
    bar.set_min_size({0, 8});
    auto& then = add_wrapped(lines, Text(), quiet_ink(13));
    struct Now {
        std::string room{}, cpu_room{};
        int waited = 0, total = 1;
        bool operator==(const Now&) const = default;
    };
    follow(
        card, shell.changed,
        [&shell]() -> std::optional<Now> {
            const auto queue = shell.main.people->quick_play->queue();
            if (!queue) return {};
            return Now{ChannelCards::display_name(queue->room), ChannelCards::display_name(queue->cpu_room),
                queue->waited, std::max(queue->total, 1)};
        },
        [&](const std::optional<Now>& now) {
            card.set_visible(now.has_value());
            if (!now) return;
            waited.set_text(tr("Waiting in %s — %ds", now->room, now->waited));
            bar.set_part(std::min(1.f, float(now->waited) / float(now->total)));
            then.set_text(now->cpu_room.empty()
                              ? tr("Waiting for another player.")
                              : tr("If nobody joins, you will be matched against a CPU in %s.", now->cpu_room));
        });
}
