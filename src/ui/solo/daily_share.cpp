#include "ui/solo/daily_share.h"
#include "base/clock_text.h"
#include "base/format.h"
#include "base/number_text.h"
#include "game/daily_race.h"

std::string DailyShare::par(const DailyRun::Stats& run) {
    return run.par <= 0 ? "" : is_daily_race(run.type) ? clock_text(run.par / 1000.) : std::to_string(run.par);
}
std::string DailyShare::measure(const DailyRun::Stats& run, int score, bool met) {
    const std::string with_par = met && run.par > 0 ? " · par " + par(run) : "";
    if (is_daily_race(run.type) && met) return SoloChallenge::clock(run.ms) + with_par;
    if (run.type == "fewest_pieces") return fmt("%d pieces", run.pieces) + with_par;
    if (run.type == "fewest_moves") return fmt("%d moves", run.moves) + with_par;
    if (run.type == "quads") return fmt(run.quads == 1 ? "%d Quad" : "%d Quads", run.quads);
    return with_commas(score) + " pts";
}

std::string DailyShare::clears_grid(const std::vector<int>& clears) {
    constexpr const char* SQUARES[] = {"🟦", "🟩", "🟧", "🟪"};
    constexpr size_t LINE = 10, MOST = 30;
    std::string grid;
    for (size_t i = 0; i < std::min(clears.size(), MOST); ++i) {
        if (i > 0 && i % LINE == 0) grid += "\n";
        grid += SQUARES[std::clamp(clears[i], 1, 4) - 1];
    }
    return clears.size() > MOST ? grid + fmt(" +%d", clears.size() - MOST) : grid;
}
