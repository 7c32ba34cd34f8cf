#include "ui/fight/fight_watch.h"
#include "base/clock.h"
#include "base/counters.h"
#include "base/jobs.h"
#include "base/log.h"
#include "platform/system/files.h"

// In seconds
static constexpr float LONGEST_STILL = 0.45f, LONGEST_STOP = 0.3f, LONGEST_READY = 1, LONGEST_TAUNT = 3, HITCH = 0.3f,
                       LONGEST_FRAME = 0.1f;   // in a longer one, a motion may come round to the same cell
static constexpr int COSTLY_US = 2000;

static std::string line_of(const FighterView& fighter, bool right) {
    return fmt("%s %s state=%s", right ? "them" : "me", fighter.skin(), FighterView::name(fighter.pose()));
}
static std::string costs() {
    std::string out;
    for (const std::string_view time : {"game_step", "bv_proc", "opp_draw", "backdrop_time", "graphics_time"})
        if (const int64_t us = Counter::last_of(time); us >= COSTLY_US)
            out += fmt("%s%s=%dms", out.empty() ? "" : ", ", time, us / 1000);
    return out;
}

void FightWatch::note(std::string event) {
    _event = std::move(event);
    _event_ms = now_ms();
}
void FightWatch::report(const std::string& fault) {
    const Date now = local_date(unix_time());
    const std::string line =
        fault + "  last=" + (_event.empty() ? "-" : fmt("%s %dms ago", _event, now_ms() - _event_ms));
    const std::string date =
        fmt("%04d-%02d-%02dT%02d:%02d:%02d ", now.year, now.month, now.day, now.hour, now.minute, now.second);
    log_info("[vs_anim] %s", line);
    save_job(
        this,
        [entry = date + line + "\n"] {
            if (file_size(LOG) <= LOG_CAP) append_file(LOG, entry);
        },
        [] {});
}

void FightWatch::look(FighterView& left, FighterView& right, Moment now) {
    if (now.seconds >= HITCH && now.plays)
        report(fmt("HITCH %.2fs costs=[%s] %s, %s", now.seconds, costs(), line_of(left, false), line_of(right, true)));
    if (now.stopped <= 0) _stop_told = false;
    else if (now.stopped > LONGEST_STOP && !std::exchange(_stop_told, true))
        report(fmt("HITSTOP %.2fs still to run", now.stopped));
    _look_at(left, false, now);
    _look_at(right, true, now);
}

void FightWatch::_look_at(FighterView& fighter, bool right, Moment now) {
    Seen& seen = _seen[right];
    const bool stance = fighter.pose() == FighterView::ready || fighter.pose() == FighterView::taunt;
    if (!now.plays || !stance || !fighter.holds()) seen.held = 0, seen.told = false;
    else if ((seen.held += now.seconds) >= (fighter.pose() == FighterView::taunt ? LONGEST_TAUNT : LONGEST_READY)
             && !std::exchange(seen.told, true))
        report(fmt("HOLD %s held %.2fs in live play", line_of(fighter, right), seen.held));

    if (fighter.holds() || fighter.cells() < 2 || std::exchange(seen.cell, fighter.cell()) != fighter.cell())
        seen.still = 0;
    else if ((seen.still += now.pace * std::min(now.seconds, LONGEST_FRAME)) >= LONGEST_STILL) {
        report(fmt("STALL %s frame=%d/%d visible=%s t=%.3f", line_of(fighter, right), fighter.cell(), fighter.cells(),
            fighter.shown() ? "true" : "false", fighter.seconds()));
        fighter.play(FighterView::idle);
        seen.still = 0;
    }
}
