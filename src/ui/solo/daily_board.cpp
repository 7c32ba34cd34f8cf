#include "ui/solo/daily_board.h"
#include "base/encoding.h"
#include "core/maker.h"
#include "core/palette.h"
#include "core/settings.h"
#include "game/game.h"
#include "net/net.h"
#include "platform/system/crypto.h"
#include "platform/system/files.h"
#include "ui/connect/site_requests.h"
#include "ui/frame/main_screen.h"
#include "ui/frame/toasts.h"
#include "ui/records/achievements.h"
#include "ui/records/records.h"

static constexpr const char* CACHE = "daily_board.json";

DailyBoard::DailyBoard(MainScreen& main) : _main(main) {
    after_ms(this, 6000, [this] { flush_pending(); });
    Net->logged_in.connect(this, [this] { flush_pending(); });
}

bool DailyBoard::is_there() { return !page().empty() && !maker_value("daily_key").empty(); }
std::string DailyBoard::page() { return site_url("/daily"); }
std::string DailyBoard::page_name() { return site_host().empty() ? "" : site_host() + "/daily"; }
bool DailyBoard::queued_today() { return Settings->daily_pending["day"].text() == DailyPuzzles::utc_day(); }
bool DailyBoard::submitted_today() { return Settings->daily_submit_day == DailyPuzzles::utc_day() || queued_today(); }

// ---- Sending

static std::string device() {   // tells installations apart, and nothing about them
    if (trim(Settings->daily_device_id).empty()) {
        Settings->daily_device_id = to_hex(random_bytes(8));
        Settings->save_settings();
    }
    return Settings->daily_device_id;
}
static Map signed_record(const std::string& handle) {
    const DayRecord day = Game->daily.puzzle();
    const std::string signed_part = fmt(
        "%s|%d|%d|%s|%s|%s", day.day, day.puzzle_id, Game->score, lower(handle), device(), maker_value("daily_key"));
    return {{"day", day.day}, {"puzzle_id", day.puzzle_id}, {"puzzle_name", day.puzzle["name"].text()},
        {"goal", day.puzzle["desc"].text()}, {"score", Game->score}, {"handle", handle}, {"device", device()},
        {"sig", sha256(signed_part).substr(0, 16)}, {"lib", day.day >= DailyPuzzles::V2_FROM ? 2 : 1}};
}

// An answer in JSON is the board's own word. Anything else, and every error of the server, counts as no connection.
void DailyBoard::_post(const Map& record, std::function<void(const Reply&)> done) {
    std::vector<std::string> headers = site_headers();
    headers.push_back("Content-Type: application/json");
    fetch(this,
        {.url = site_url("/daily/submit.php"),
            .headers = headers,
            .post = to_json(record, Order::by_key),
            .timeout_ms = 12000},
        [done](const Answer& answer) {
            const Value body = answer.outcome == Answer::answered && answer.status < 500
                                 ? parse_json(answer.body).value_or(Value())
                                 : Value();
            if (!body.is_map()) return done({.offline = true});
            const std::string error = utf8_first(trim(body["error"].text()), 200);
            done({.error = body["ok"].flag() ? ""
                         : error.empty()     ? tr("Network error — please try again.")
                                             : error,
                .body = body.map()});
        });
}

void DailyBoard::send_score(const std::string& handle, Action<Result, std::string> done) {
    Map record = signed_record(handle);
    _post(record, [this, record, done](const Reply& reply) mutable {
        if (reply.offline) {
            record.set("queued", true);
            Settings->daily_pending = record;
            Settings->daily_handle = record["handle"].text();
            Settings->save_settings();
            return done(
                queued, tr("No connection - your score is saved and goes to the board as soon as you are online."));
        }
        if (!reply.error.empty()) return done(refused, reply.error);
        _mark_submitted(record);
        done(taken, {});
    });
}
void DailyBoard::_mark_submitted(const Map& record) {
    // A score of an earlier day doesn't replace today's
    if (const std::string day = record["day"].text(); day >= Settings->daily_submit_day) {
        Settings->daily_submit_day = day;
        Settings->daily_submit_score = record["score"].integer();
    }
    Settings->daily_handle = record["handle"].text();
    Settings->save_settings();
    _main.records->achievements->grant("daily_first");
}

void DailyBoard::flush_pending() {
    const Map sent = Settings->daily_pending;
    if (!sent.size() || _flushing || page().empty()) return;
    _flushing = true;
    _post(sent, [this, sent](const Reply& reply) {
        _flushing = false;
        if (reply.offline) return;
        if (Settings->daily_pending == sent) Settings->daily_pending = {};   // another score may wait by now
        if (!reply.error.empty()) {
            Settings->save_settings();
            return _main.toasts->notice(
                "🧩", tr("Your saved Daily score was not taken: %s", reply.error), Palette->TEXT_DIM);
        }
        _mark_submitted(sent);
        const int rank = reply.body["rank"].integer();
        const std::string news =
            rank > 0 ? tr("Your Daily score is on the board: #%d of %d", rank, reply.body["total"].integer())
                     : tr("Your Daily score is on the board");
        _main.toasts->notice("🧩", news, Palette->NEON_MAGENTA);
    });
}

// ---- Reading

void DailyBoard::fetch_board(Action<Map> done) {
    const std::string me = trim(Settings->daily_handle).empty() ? Settings->nick : Settings->daily_handle;
    const Request request{
        .url = site_url("/daily/board.php?me=" + to_url(trim(me))), .headers = site_headers(), .timeout_ms = 10000};
    fetch(this, request, [me, done](const Answer& answer) {
        const Value body = answer.outcome == Answer::answered && answer.status == 200
                             ? parse_json(answer.body).value_or(Value())
                             : Value();
        if (body["ok"].flag()) {
            Map board = body.map();
            board.set("me_handle", me);
            save_json(CACHE, board);
            return done(board);
        }
        const Value kept = load_json(CACHE);
        if (kept["day"].text() == DailyPuzzles::utc_day() && kept["me_handle"].text() == me) return done(kept.map());
        done({{"error", tr("Couldn't reach the daily board at %s.", site_host())}});
    });
}
