// What a rating means: names and colours of tiers, the way to the next one, and the chip that shows the player's own.
// Tiers have the numbers of RankCrest.
#pragma once
#include "net/protocol_chat.h"
#include "platform/controls/controls.h"

class MainScreen;

struct RankSpan {                   // the way to the next tier: a bar from tier_at to next_at, or a note
    int tier_at = 0, next_at = 0;   // next_at 0: there is no next step
    std::string next_tier{};
    int prog = 0;         // where the player stands between both
    std::string unit{};   // "pts": season points; empty: the rating
    std::string note{};
    bool operator==(const RankSpan&) const = default;

    bool goes_on() const { return next_at > tier_at && prog < next_at; }
    float part() const;            // share of the way that is done, 0 to 1
    std::string to_next() const;   // "120 to Gold"
};

constexpr int UNSURE_RD = 110;           // with a larger deviation a player still counts as not placed
int tier_index(std::string_view tier);   // of "Gold"; -1: no tier
std::string rating_tier(int rating);     // "Gold"; never above Master, as higher tiers need season points
std::string rank_idx_name(int index);    // the tier of a number that a server sent; -1: "Placement", lower: empty
// Points and games are those of the season; -1: the server sent none.
RankSpan rank_span(const std::string& tier, int rating, int points, bool verified, int games = -1);
Color tier_name_color(std::string_view tier);
Color rating_tier_color(int rating);
Markup rank_pip(int slot);   // the sign behind a name in the player list; empty without a rating

// Keeps the rating that the server reports, says when it changes, and shows it in a chip.
class Ratings : public Owner {
public:
    explicit Ratings(MainScreen&);
    Button& build_chip(Control& to);   // in the head of the classic lobby
    std::optional<Rating> rating;      // as the server of this connection told it

private:
    void _on_update(const Rating&);
    void _show();
    MainScreen& _main;
    Weak<Button> _chip;
};
