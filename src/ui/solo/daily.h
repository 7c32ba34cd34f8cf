// What surrounds a run of the daily puzzle: the streak of UTC days, the day's best score, the dialog at its end and the
// lines to share. The board on the maker's site and the way there: DailyBoard.
#pragma once
#include "game/game.h"
#include "ui/solo/daily_board.h"

class Dialog;
class Label;
class RichText;

class Daily : public Owner {
public:
    explicit Daily(MainScreen&);
    DailyBoard board;

    void record();         // a run that has ended
    void show_result();    // records the run first
    static int streak();   // days in a row with a finished run, 0 when a day was missed
    static bool played_today();
    static std::string next_in();                        // until the next puzzle: "5h 12m"
    static std::string tile_note();                      // beside the way to the puzzle
    static std::string task(std::string_view english);   // a puzzle's `desc` in the player's language

    // on the board; 0: unknown
    struct Standing {
        int rank, total;
    };
    std::string share_text(const DayRecord&, int score, bool met = false, Standing = {}) const;   // always English

private:
    struct Run {
        std::string day;
        DailyRun::Stats stats;
        int score;
        bool met;
    };
    void _open_dialog();
    void _add_submission(Dialog&, Label& result, RichText& status);

    MainScreen& _main;
    Run _last{};   // the last run since the program started
};
