#include "ui/shell/pages/who_record.h"
#include "base/format.h"
#include "core/room_name.h"
#include "ui/records/ranks.h"

static constexpr const char* FIGURES[] = {"games", "wins", "winpct", "ppm", "apm", "tetpct", "yield", "down"};
static constexpr size_t MOST_ROWS = 64, MOST_LETTERS = 80;

static std::string words(const Value& value) { return utf8_first(trim(plain_text(value.text())), MOST_LETTERS); }
static std::string figure(const Value& value) {   // profiles send numbers, "whois" sends texts
    if (!value.is_number()) return words(value);
    const double number = value.real();
    return std::abs(number - std::round(number)) < 0.001 ? fmt("%d", number) : fmt("%.1f", number);
}
template <class Row, class Read> static std::vector<Row> rows(const Value& list, Read read) {
    std::vector<Row> all;
    for (const Value& entry : list.list())
        if (all.size() < MOST_ROWS) read(all, entry);
    return all;
}

WhoRecord WhoRecord::of(const Map& whois, const Map& profile) {
    WhoRecord who;
    who.online = std::any_of(whois.begin(), whois.end(),
        [](const auto& field) { return field.first == "chan" || field.first == "idle" || field.first == "ping"; });
    who.away = whois["away"].text() == "1";
    who.cpu = whois["bot"].text() == "1";
    who.room = room_name(words(whois["chan"]));
    if (who.room == "?") who.room.clear();   // the player hides his room
    const std::string page = whois["purl"].text();
    if (page.starts_with("https://") || page.starts_with("http://")) who.page = page;
    const bool known = profile["found"].flag();
    who.registered = known || whois["reg"].text() == "1";

    who.this_visit = whois["sess"].text() == "1" && whois.has("games");
    for (const char* name : FIGURES) {
        std::string value = figure(whois[name]);
        if (value.empty() && known && !who.this_visit && profile.has(name)) value = figure(profile[name]);
        if (!value.empty()) who.figures.set(name, value);
    }
    if (const auto rating = split(whois["rating"].text(), '|'); rating.size() >= 4) {
        who.rating = std::max(0, Value(rating[0]).integer());
        who.tier = words(rating[1]);
        who.rated_games = std::max(0, Value(rating[2]).integer());
        who.rated_name = rating[3] == "1";
    }
    if (!known) return who;
    if (const Map& rating = profile["rating"].map(); who.rating == 0 && rating["rating"].integer() > 0) {
        who.rating = rating["rating"].integer();
        who.tier = rating["tier"].text().empty() ? rating_tier(who.rating) : words(rating["tier"]);
        who.rated_games = std::max(0, rating["games"].integer());
        who.rated_name = true;
    }
    who.banner = std::max(0, profile["banner"].integer());
    who.ladders = rows<Ladder>(profile["ladders"], [](auto& to, const Value& row) {
        const std::string id = words(row["ladder"]);
        const int rating = row["games"].integer() > 0 ? row["rating"].integer() : 0;
        if (!id.empty())
            to.push_back({id, row["name"].text().empty() ? id : words(row["name"]),
                rating > 0 ? rating_tier(rating) : "", rating});
    });
    who.achievements = rows<std::string>(profile["achv"], [](auto& to, const Value& id) {
        if (!id.text().empty()) to.push_back(words(id));
    });
    who.finishes = rows<Finish>(profile["veteran"], [](auto& to, const Value& row) {
        if (row["rank"].integer() > 0)
            to.push_back({words(row["label"]), words(row["old"]), row["rank"].integer(), row["of"].integer()});
    });
    return who;
}
