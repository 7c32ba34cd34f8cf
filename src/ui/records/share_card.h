// The player's card to post: rank, best ladder, record and statistics.
#pragma once
#include "ui/records/card_export.h"
#include "ui/records/radar_chart.h"

struct ShareCard {
    std::string nick = "Player";
    int tier = -2;    // a number of RankCrest
    int rating = 0;   // 0: not shown
    struct Ladder {
        std::string name{};
        int rating = 0;
        std::string tier{};
        bool operator==(const Ladder&) const = default;
    };
    std::optional<Ladder> best{};
    int games = 0, wins = 0;   // online
    std::vector<RadarAxis> axes{};
    bool registered = false;                  // has a page on the site
    std::string banner = "none", mastery{};   // banner: its id. mastery: the best title earned in fights, "JOLT MAIN"

    bool operator==(const ShareCard&) const = default;

    void draw(Canvas&) const;   // CardExport::SIZE
    void save(Owner*, std::function<void(std::string path)> done, std::vector<std::string> folders = {}) const;

private:
    void _draw_rank(Canvas&, Color) const, _draw_words(Canvas&) const;
    std::string _address() const;
};
