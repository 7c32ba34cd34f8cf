// One month of play as a picture to post. The figures come from MonthLog::summary().
#pragma once
#include "ui/records/card_export.h"

struct RecapCard {
    struct Tile {
        std::string caption, value, detail;   // `caption` is in English
        Color color;
    };
    // Everything worth telling about the month; the card shows the first six
    static std::vector<Tile> tiles_of(const Map& summary);

    Map summary;
    std::string nick{};

    void draw(Canvas&) const;   // CardExport::SIZE
    void save(Owner*, std::function<void(std::string path)> done, std::vector<std::string> folders = {}) const;

private:
    std::string _unlocked() const;
};
