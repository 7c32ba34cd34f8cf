#include "ui/solo/daily_share.h"
#include "base/clock_text.h"
#include "base/format.h"
#include "ui/records/achievements.h"

std::string DailyShare::measure(const GameRules::DailyStats& run, int score, bool met) {
    const bool timed = run.type == "sprint" || run.type == "dig" || run.type == "clear_board";
    const auto with_par = [&](const std::string& result, const std::string& par) { return met && run.par > 0 ? result + " · par " + par : result; };
    if (timed && met) return with_par(SoloChallenge::clock(run.ms), clock_text(run.par / 1000.));
    if (run.type == "fewest_pieces") return with_par(fmt("%d pieces", run.pieces), std::to_string(run.par));
    if (run.type == "fewest_moves") return with_par(fmt("%d moves", run.moves), std::to_string(run.par));
    if (run.type == "quads") return fmt(run.quads == 1 ? "%d Quad" : "%d Quads", run.quads);
    return Achievements::with_commas(score) + " pts";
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
