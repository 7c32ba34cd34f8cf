#include "base/encoding.h"
#include "net/net_line.h"

using Protocol::parts;
using Protocol::Words;

namespace {

std::string decoded(std::string_view base64) { return to_utf8(from_base64(base64)); }

}

// ---- the channel's history and poll

void NetClient::_handle_histmsg(const Line& in) {   // id, time, flair, author, text, avatar
    const auto fields = parts(in.args, ' ', 6);
    if (fields.size() < 5) return;
    hist_msg.emit(Words::to_int(fields[0]), whole_number(fields[1]).value_or(0), std::string(fields[2]),
        decoded(fields[3]), decoded(fields[4]), fields.size() > 5 ? Words::to_int(fields[5]) : 0);
}
void NetClient::_handle_histrx(const Line& in) {   // id, emoji, who
    const auto fields = parts(in.args, ' ', 3);
    if (fields.size() < 3) return;
    const std::string nicks = decoded(fields[2]);
    hist_react.emit(Words::to_int(fields[0]), Words::to_int(fields[1]),
        nicks.empty() ? std::vector<std::string>() : split(nicks, ','));
}
void NetClient::_handle_histdel(const Line& in) {
    const bool whole = in.words().size() >= 4;
    hist_del.emit(in.number(0), whole ? in.number(1) : -1, whole ? in.number(2) : -1, whole ? in.number(3) : -1);
}
void NetClient::_handle_pollst(const Line& in) {
    const auto state = parse_json(decoded(in.text()));
    if (state && state->is_map()) poll_state.emit(state->map());
}

// ---- the player's standing

void NetClient::_handle_mylad(const Line& in) {   // "duel|1500|80|12|14|2|300|20"
    ladders.clear();
    for (size_t i = 0; i < in.words().size(); ++i) {
        const auto fields = parts(in.words()[i], '|');
        if (fields.size() < 4) continue;
        const auto number = [&](size_t field) { return Words::to_int(fields[field]); };
        Standing standing{.rating = number(1), .rd = number(2), .games = number(3)};
        if (fields.size() > 4) standing.delta = number(4), standing.has_delta = true;
        if (fields.size() > 6) standing.rank = number(5), standing.mp = number(6);
        if (fields.size() > 7) standing.mp_games = number(7);
        ladders[std::string(fields[0])] = standing;
    }
    ladders_changed.emit(ladders);
}
void NetClient::_handle_myhist(const Line& in) {
    rating_history.clear();
    for (size_t i = 0; i < in.words().size(); ++i) {
        const auto fields = parts(in.words()[i], '|');
        if (fields.size() != 2) continue;
        auto& ratings = rating_history[std::string(fields[0])];
        ratings.clear();
        for (const auto rating : parts(fields[1], ','))
            if (!rating.empty()) ratings.push_back(Words::to_int(rating));
    }
    history_changed.emit(rating_history);
}
void NetClient::forget_player() {
    my_rating.reset();
    ladders.clear();
    rating_history.clear();
    my_achv.clear();
    my_achv_known = false;
}
void NetClient::take_profile(const Map& profile, bool replace) {
    constexpr size_t MOST_HISTORY = 30;
    if (replace) {
        my_achv_known = false;
        ladders.clear();
        rating_history.clear();
    }
    if (const Map& rating = profile["rating"].map(); rating.size() && (replace || !my_rating))
        my_rating = Rating{.rating = rating["rating"].integer(),
            .rd = rating["rd"].integer(),
            .verified = true,
            .tier = rating["tier"].text(),
            .games = rating["games"].integer()};
    if (ladders.empty())
        for (const Value& row : profile["ladders"].list())
            if (row.is_map())
                ladders[row["ladder"].text()] = {
                    .rating = row["rating"].integer(), .rd = row["rd"].integer(), .games = row["games"].integer()};
    if (rating_history.empty())
        for (auto& [ladder, points] : profile["history"].map()) {
            std::vector<int> ratings;
            for (const Value& point : points.list())
                if (point.list().size() >= 2) ratings.push_back(point.list()[1].integer());
            if (ratings.size() > MOST_HISTORY) ratings.erase(ratings.begin(), ratings.end() - MOST_HISTORY);
            if (!ratings.empty()) rating_history[ladder] = ratings;
        }
    if (my_achv_known) return;
    my_achv.clear();
    for (const Value& id : profile["achv"].list()) my_achv.push_back(id.text());
    my_achv_known = true;
}
std::optional<Rating::RankUp> NetClient::take_rankup() {
    constexpr int PLACEMENT = -1, HIGHEST = 8;
    if (!my_rating || !my_rating->rankup) return {};
    const auto [from, to] = *std::exchange(my_rating->rankup, {});
    const Rating::RankUp rise{std::clamp(from, PLACEMENT, HIGHEST), std::clamp(to, PLACEMENT, HIGHEST)};
    send_pline(Protocol::rankup_ack_tag(rise.from, rise.to));
    return rise;
}
void NetClient::_spend_rating_delta() {   // a new round begins: the changes of the last one have been shown
    if (my_rating) my_rating->delta = 0;
    ladders_before = ladders;
    for (auto& [id, standing] : ladders) standing.delta = 0;
}

// ---- the channel's ladder and rules

void NetClient::_handle_chlad(const Line& in) {
    const std::string text = in.text();
    const auto fields = parts(text, '|');
    chan_ladder = {std::string(fields[0]), std::string(fields.size() > 1 ? fields[1] : std::string_view())};
    rules_known = false;
    chan_rules = {};
    chan_ladder_changed.emit(chan_ladder);
}
void NetClient::_handle_chrules(const Line& in) {
    const Map rules = _parse_newgame(in.args);
    chan_rules = rules.has("start_level") ? rules : Map();
    chan_ladder_changed.emit(chan_ladder);
}

// ---- featured rooms, from messages and side queries

std::optional<FeaturedRow> NetClient::_parse_feat(std::string_view args) {   // "10 big duel Title\x1fBlurb"
    const auto fields = parts(args, ' ', 4);
    if (fields.size() < 3) return {};
    FeaturedRow row{.sort = Words::to_int(fields[0]), .card = std::string(fields[1]), .name = std::string(fields[2])};
    const auto texts = parts(fields.size() > 3 ? fields[3] : std::string_view(), '\x1f', 2);
    row.title = texts[0];
    if (texts.size() > 1) row.blurb = texts[1];
    return row;
}
void NetClient::_mark_featured(std::vector<FeaturedRow>& rows, std::string_view args) {   // "duel fast srs"
    const Words words(args);
    const auto row =
        std::find_if(rows.begin(), rows.end(), [&](auto& one) { return lower(one.name) == lower(words[0]); });
    if (row != rows.end() && words.size() > 1) row->flags = words.from(1);
}
