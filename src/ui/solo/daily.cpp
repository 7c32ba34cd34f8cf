#include "ui/solo/daily.h"
#include "base/clock.h"
#include "base/number_text.h"
#include "core/i18n.h"
#include "core/palette.h"
#include "core/settings.h"
#include "game/daily_race.h"
#include "platform/system/system.h"
#include "ui/frame/main_screen.h"
#include "ui/kit/popups.h"
#include "ui/play/game_over.h"
#include "ui/play/game_view.h"
#include "ui/records/days.h"
#include "ui/solo/daily_share.h"
#include "ui/solo/solo_start.h"

Daily::Daily(MainScreen& main) : board(main), _main(main) {}

// ---- Days

static int day_number(const std::string& day) {   // "2026-10-19"
    const std::vector<std::string> parts = split(day, '-');
    if (parts.size() != 3) return 0;
    const auto part = [&parts](size_t i) { return whole_number(parts[i]).value_or(0); };
    return day_number(part(0), part(1), part(2));
}
static const std::string& last_counted() {
    return Settings->daily_streak_day.empty() ? Settings->daily_local_best_day : Settings->daily_streak_day;
}
static int streak_on(const std::string& day) {
    const int last = day_number(last_counted()), gap = day_number(day) - last;
    return last > 0 && (gap == 0 || gap == 1) ? std::max(1, Settings->daily_streak) : 0;
}
// Counts the day on which the run began, even if it ended after midnight.
static void count_into_streak(const std::string& day) {
    const int ahead = day_number(Settings->daily_streak_day) - day_number(day);
    // This day or the next one is counted already. A later day came from a wrong clock
    if (ahead == 0 || ahead == 1) return;
    Settings->daily_streak = last_counted() == day ? 1 : streak_on(day) + 1;
    Settings->daily_streak_day = day;
}

int Daily::streak() { return streak_on(DailyPuzzles::utc_day()); }
bool Daily::played_today() { return Settings->daily_local_best_day == DailyPuzzles::utc_day(); }
std::string Daily::next_in() {
    const Date now = utc_date(unix_time());
    const int left = 86400 - (now.hour * 3600 + now.minute * 60 + now.second);
    return left >= 3600 ? tr("%dh %dm", left / 3600, left % 3600 / 60) : tr("%dm", std::max(1, left / 60));
}
std::string Daily::tile_note() {
    const int days = streak();
    if (days == 0 && !played_today()) return tr("Not played today");
    const std::string news = played_today() ? tr("new puzzle in %s", next_in()) : tr("play to keep it");
    return days > 0 ? tr("Day %d streak", days) + "  ·  " + news : news;
}

// Translates sentence by sentence, as many puzzles share sentences. In translations, %d stands for a sentence's number.
std::string Daily::task(std::string_view english) {
    constexpr std::string_view DIGITS = "0123456789";
    std::string task;
    while (!english.empty()) {
        const size_t end = std::min(english.find_first_of(".?!"), english.size() - 1) + 1;
        std::string sentence = trim(english.substr(0, end)), number;
        english.remove_prefix(end);
        for (size_t at = sentence.find_first_of(DIGITS); at != sentence.npos && number.empty();) {
            const size_t behind = std::min(sentence.find_first_not_of(DIGITS, at), sentence.size());
            const bool alone =
                std::string_view(" ,.").find(sentence[std::min(behind, sentence.size() - 1)]) != std::string_view::npos;
            if (alone) {   // a number of its own, no part of "4Tris"
                number = sentence.substr(at, behind - at);
                sentence.replace(at, behind - at, "%d");
            } else at = sentence.find_first_of(DIGITS, behind);
        }
        sentence = I18n->translate(sentence);
        if (const size_t at = sentence.find("%d"); at != sentence.npos) sentence.replace(at, 2, number);
        const bool chinese = task.ends_with("。") || task.ends_with("？");
        task += (task.empty() || chinese ? "" : " ") + sentence;
    }
    return task;
}

// ---- The end of a run

void Daily::show_result() {
    record();
    _open_dialog();
}
void Daily::record() {
    const std::string day = Game->daily.puzzle().day;
    _last = {day, Game->daily.stats(), Game->score, Game->daily.met};
    count_into_streak(day);
    if (std::exchange(Settings->daily_local_best_day, day) != day) Settings->daily_local_best = 0;
    Settings->daily_local_best = std::max(Settings->daily_local_best, Game->score);
    Settings->save_settings();
}

static void say(RichText& status, const Markup& words) {
    status.set_markup(Markup{"[center]"} + words + Markup{"[/center]"});
}
static Markup board_link() {
    return rich("[link=board][color=#%s]%s[/color][/link]", Palette->NEON_CYAN.hex(), DailyBoard::page_name());
}

void Daily::_open_dialog() {
    const DayRecord day = Game->daily.puzzle();
    auto& dialog = _main.popups->make_dialog("DAILY PUZZLE", Palette->NEON_MAGENTA);
    auto& content = dialog.content();
    dialog.set_width(phone_or(800, 620));
    const auto line = [&content](Text text, Ink ink) -> Label& {
        Label& label = add_wrapped(content, std::move(text), std::move(ink));
        label.set_align(Align::center);
        return label;
    };
    line(fmt("%s   ·   #%d", day.puzzle["name"].text(), day.puzzle_id + 1),
        {.size = phone_or(20, 17), .color = Palette->TEXT_BRIGHT});
    Label& result = line(_last.met ? Text("✓ GOAL COMPLETE") : Text("RUN ENDED"),
        {.size = 22, .color = _last.met ? good_color() : Palette->TEXT_DIM});
    line(tr("%d pts", _last.score), {.size = 30, .color = Palette->NEON_CYAN});
    std::string reached =
        _last.met && is_daily_race(_last.stats.type) ? SoloChallenge::clock(_last.stats.ms) : Game->daily.progress();
    if (const std::string par = DailyShare::par(_last.stats); _last.met && !par.empty())
        reached += "  ·  " + tr("par %s", par);
    line(reached, {.size = phone_or(18, 16), .color = Palette->TEXT_BRIGHT});
    add_spacer(content, 4);
    auto& status = content.add<RichText>(Markup(), quiet_ink(phone_or(17, 14)));
    status.set_overflow(Overflow::wrap);
    status.link_pressed.connect(&status, [] { open_url(DailyBoard::page()); });

    if (DailyBoard::queued_today())
        say(status, rich("Today's score is saved and goes to the board as soon as you are online."));
    else if (DailyBoard::submitted_today())
        say(status,
            rich("Today's score is already submitted — compare on the board at %s. Keep practicing!", board_link()));
    else if (DailyBoard::is_there()) _add_submission(dialog, result, status);
    else say(status, rich("%s", tile_note()));

    auto& share_result = dialog.button("SHARE RESULT", Palette->NEON_YELLOW);
    share_result.set_tooltip("Your run as a little grid of its clears, to paste anywhere");
    share_result.pressed.connect(&dialog, [this, &share_result, day] {
        const std::string text = share_text(day, _last.score, _last.met);
        const bool shared = share(text);
        if (!shared) set_clipboard(text);
        share_result.set_text(shared ? Text("SHARED") : Text("COPIED"));
    });
    dialog.button("PLAY AGAIN", Palette->NEON_CYAN).pressed.connect(&dialog, [this, &dialog] {
        dialog.remove();
        _main.solo->start("daily");
    });
    dialog.button("DONE", Palette->TEXT_DIM).pressed.connect(&dialog, [this, &dialog] {
        dialog.remove();
        _main.game_over->leave();   // the card beneath the dialog has the same buttons
    });
}

void Daily::_add_submission(Dialog& dialog, Label& result, RichText& status) {
    say(status, rich("Submit your best to the global daily board — one submission per UTC day."));
    auto& handle =
        dialog.content().add<TextField>(Settings->daily_handle.empty() ? Settings->nick : Settings->daily_handle);
    handle.set_hint("Your name / handle");
    handle.set_max_length(20);
    auto& submit = dialog.button("SUBMIT SCORE", Palette->NEON_MAGENTA);
    const auto allow = [&handle, &submit] { submit.set_disabled(trim(handle.text()).empty()); };
    allow();
    handle.edited.connect(&dialog, allow);

    const auto on_answer = [&result, &status, &handle, &submit, allow](
                               DailyBoard::Result answer, const std::string& message) {
        if (answer == DailyBoard::refused) {
            say(status, rich("%s", message));
            return allow();
        }
        const bool taken = answer == DailyBoard::taken;
        result.set_text(taken ? Text("✓ SUBMITTED") : Text("✓ SAVED"));
        result.set_ink({.size = 22, .color = taken ? good_color() : Palette->NEON_YELLOW});
        say(status, taken ? rich("You're on the board! See %s.", board_link()) : rich("%s", message));
        handle.set_visible(false);
        submit.set_visible(false);
    };
    submit.pressed.connect(&dialog, [this, &dialog, &handle, &submit, &status, on_answer] {
        submit.set_disabled(true);
        say(status, rich("Submitting…"));
        board.send_score(trim(handle.text()), {&dialog, on_answer});
    });
    handle.submitted.connect(&dialog, [&submit] {
        if (!submit.disabled()) submit.press();
    });
}

// ---- Sharing

std::string Daily::share_text(const DayRecord& day, int score, bool met, Standing standing) const {
    const std::string name = day.puzzle["name"].text();
    const std::string title = fmt("Zelvarin Daily #%d", day.puzzle_id + 1) + (name.empty() ? "" : " · " + name);
    std::vector<std::string> tail;
    if (standing.rank > 0)
        tail.push_back(
            standing.total > 0 ? fmt("#%d of %d", standing.rank, standing.total) : fmt("#%d", standing.rank));
    if (const int days = streak(); days > 1) tail.push_back(fmt("🔥 %d-day streak", days));
    const auto joined = [](const std::vector<std::string>& parts, const char* between) {
        std::string all;
        for (const std::string& part : parts)
            if (!part.empty()) all += (all.empty() ? "" : between) + part;
        return all;
    };

    if (_last.day != day.day)   // played before this start of the program
        return joined(
            {title, with_commas(score) + (met ? " pts ✓" : " pts"), joined(tail, " · "), DailyBoard::page_name()},
            " · ");
    return joined({title, (_last.met ? "✅ " : "❌ ") + DailyShare::measure(_last.stats, _last.score, _last.met),
                      DailyShare::clears_grid(_last.stats.clears), joined(tail, " · "), DailyBoard::page_name()},
        "\n");
}
