#include "net/protocol_chat.h"
#include "base/utf8.h"
#include "net/protocol_line.h"
#include "net/wire_text.h"
#include <algorithm>

namespace Protocol {
namespace {

constexpr char SEPARATOR = 31;
// clang-format off
constexpr std::pair<const char*, const char*> EMOJI_EXTRA[] = {
    {":bar_chart:", "📊"}, {":game_die:", "🎲"}, {":coin:", "🪙"}, {":8ball:", "🎱"}, {":pushpin:", "📌"}, {":key:", "🔑"}, {":wave:", "👋"},
    {":robot:", "🤖"}, {":shrug:", "¯\\_(ツ)_/¯"}, {":trophy:", "🏆"}, {":slight_smile:", "🙂"}, {":sweat_smile:", "😅"}, {":sleeping:", "😴"},
    {":video_game:", "🎮"}, {":ok_hand:", "👌"}, {":clap:", "👏"}, {":handshake:", "🤝"},
};
// clang-format on

void replace_all(std::string& text, std::string_view from, std::string_view to) {
    for (size_t at = 0; (at = text.find(from, at)) != text.npos; at += to.size()) text.replace(at, from.size(), to);
}

std::string hex(int value, size_t digits) {
    std::string text;
    while (digits-- > 0) text += "0123456789abcdef"[value >> (digits * 4) & 15];
    return text;
}
// The text behind the first such tag; empty if there is none
std::string_view body_of(std::string_view text, std::string_view mark) {
    const size_t at = text.find(mark);
    return at == text.npos ? std::string_view() : text.substr(at + mark.size());
}
std::vector<std::string_view> token_fields(std::string_view text, std::string_view prefix) {
    std::string_view body = body_of(text, tag(prefix));
    body = body.substr(
        0, size_t(std::find_if(body.begin(), body.end(), [](char c) { return uint8_t(c) <= 32; }) - body.begin()));
    return parts(body, '|');
}
int find_mark(std::string_view text, std::string_view prefix, char first, char second) {
    for (const char c : {first, second})
        if (text.find(tag(prefix, {&c, 1})) != text.npos) return c - '0';
    return -1;
}

}

std::string tag(std::string_view prefix, std::string_view body) { return (std::string(1, ESCAPE) += prefix) += body; }
size_t find_tag(std::string_view text, std::string_view prefix) { return text.find(tag(prefix)); }

Markup strip_codes(std::string_view text) {
    std::string code;
    for (const char c : text)
        if (c == '[') code += "[lb]";
        else if (uint8_t(c) >= 32) code += c;
    return {code};
}
std::string name_key(std::string_view raw) { return lower(trim(plain_text(raw))); }

std::string flair_tag(int emblem, int style) {
    return ((std::string(FLAIR_PREFIX) += char('0' + emblem % 10)) += char('0' + style % 10));
}
std::string avatar_tag(int idx) { return std::string(AVATAR_PREFIX) + hex(idx, 2); }
std::string look_tag(int banner, int garbage, int well) {
    return std::string(LOOK_PREFIX) + hex(banner, 2) + hex(garbage, 1) + hex(well, 1);
}
std::string look2_tag(int finisher, int entrance, int sting) {
    return std::string(LOOK2_PREFIX) + hex(finisher, 1) + hex(entrance, 1) + hex(sting, 1);
}
std::string flair_chain(const Flair& flair) {
    std::string chain = ESCAPE + flair_tag(flair.emblem, flair.style);
    if (flair.avatar > 0) chain += avatar_tag(flair.avatar);
    if (flair.banner > 0 || flair.garbage > 0 || flair.well > 0)
        chain += look_tag(flair.banner, flair.garbage, flair.well);
    if (flair.finisher > 0 || flair.entrance > 0 || flair.sting > 0)
        chain += look2_tag(flair.finisher, flair.entrance, flair.sting);
    return chain;
}

bool parse_flair(std::string_view text, Flair& flair) {
    const std::string_view body = body_of(text, FLAIR_PREFIX);
    if (body.size() < 2) return false;
    const auto digit = [](char c) { return c >= '0' && c <= '9' ? c - '0' : 0; };
    flair.emblem = digit(body[0]);
    flair.style = digit(body[1]);
    return true;
}
int parse_avatar(std::string_view text) { return read_hex(body_of(text, AVATAR_PREFIX), 0, 2).value_or(0); }
bool parse_look(std::string_view text, Flair& flair) {
    const auto look = read_hex(body_of(text, LOOK_PREFIX), 0, 4);
    if (!look) return false;
    flair.banner = *look >> 8;
    flair.garbage = *look >> 4 & 15;
    flair.well = *look & 15;
    return true;
}
bool parse_look2(std::string_view text, Flair& flair) {
    const auto look = read_hex(body_of(text, LOOK2_PREFIX), 0, 3);
    if (!look) return false;
    flair.finisher = *look >> 8;
    flair.entrance = *look >> 4 & 15;
    flair.sting = *look & 15;
    return true;
}
std::optional<Flair> find_flair(std::string_view text) {
    Flair flair;
    if (!parse_flair(text, flair)) {   // an entrance may travel alone
        if (!parse_look2(text, flair) || flair.entrance == 0) return {};
        return Flair{.entrance = flair.entrance};
    }
    flair.avatar = parse_avatar(text);
    parse_look(text, flair);
    parse_look2(text, flair);
    return flair;
}

std::string react_tag(const Reaction& r) {
    return tag(REACT_PREFIX, hex(r.slot, 2) + hex(r.hash, 4) + hex(r.occ, 2) + hex(r.emoji, 2) + (r.on ? '1' : '0'));
}
std::string find_react_tag(std::string_view text) {
    const size_t at = find_tag(text, REACT_PREFIX);
    return std::string(at == text.npos ? std::string_view() : text.substr(at, 14));
}
std::optional<Reaction> parse_react(std::string_view clean) {
    if (clean.size() < 14) return {};
    const auto field = [&](size_t at, size_t digits) { return read_hex(clean, at, digits).value_or(0); };
    return Reaction{field(3, 2), field(5, 4), field(9, 2), field(11, 2), clean[13] == '1'};
}
std::string quote_tag(std::string_view author, std::string_view snippet) {
    return tag(QUOTE_PREFIX, wire_safe(author) + SEPARATOR + wire_safe(snippet));
}
std::string find_quote_tag(std::string_view text) {
    const size_t at = find_tag(text, QUOTE_PREFIX);
    return std::string(at == text.npos ? std::string_view() : text.substr(at));
}
Quote parse_quote(std::string_view clean) {
    const auto fields = parts(clean.substr(std::min<size_t>(3, clean.size())), SEPARATOR, 2);
    return {std::string(fields[0]), std::string(fields.size() > 1 ? fields[1] : std::string_view())};
}

int find_motd_mark(std::string_view text) { return find_mark(text, MOTD_PREFIX, '0', '1'); }
int find_ident_mark(std::string_view text) { return find_mark(text, IDENT_PREFIX, '1', '0'); }
std::optional<Rating> find_rating_val(std::string_view text) {
    const auto fields = token_fields(text, RATING_VAL_PREFIX);
    if (fields.size() < 4) return {};
    const auto number = [&](size_t i) { return Words::to_int(fields[i]); };
    Rating rating{.rating = number(0), .rd = number(1), .verified = number(2) != 0, .delta = number(3)};
    if (fields.size() > 4) rating.tier = fields[4];
    if (fields.size() > 5) rating.pct = number(5);
    rating.rankup_known = fields.size() > 6;
    if (rating.rankup_known)
        if (const auto tiers = parts(fields[6], '>', 2); tiers.size() == 2)
            rating.rankup = {Words::to_int(tiers[0]), Words::to_int(tiers[1])};
    return rating;
}
std::optional<RatingPip> find_rating_pip(std::string_view text) {
    const auto fields = token_fields(text, RATING_PIP_PREFIX);
    if (fields.size() < 2) return {};
    return RatingPip{Words::to_int(fields[0]), Words::to_int(fields[1]) != 0};
}
std::string rating_id_tag(std::string_view install_id) { return tag(RATING_ID_PREFIX, install_id); }
std::string build_tag(std::string_view version, std::string_view base, std::string_view patch, bool release) {
    const auto clean = [](std::string_view text) {
        std::string kept;
        for (const char c : text)
            if ((c >= '0' && c <= '9') || (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || c == '_' || c == '.'
                || c == '-')
                kept += c;
        return kept.substr(0, 24);
    };
    return tag(BUILD_PREFIX,
        clean(version) + '|' + clean(base) + '|' + (patch.empty() ? "-" : clean(patch)) + '|' + (release ? '1' : '0'));
}
std::string rankup_ack_tag(int from_tier, int to_tier) {
    return tag(RANKUP_ACK_PREFIX, fmt("%d>%d", from_tier, to_tier));
}
std::string sticker_tag(int idx) { return tag(STICKER_PREFIX, hex(idx, 2)); }
int find_sticker_idx(std::string_view text) {
    const std::string_view body = body_of(text, tag(STICKER_PREFIX));
    return body.size() < 2 ? -1 : read_hex(body, 0, 2).value_or(0);
}

// Pasted texts begin with hard spaces, or with signs that show as nothing.
static std::string from_first_letter(std::string_view text) {
    size_t at = 0;
    for (size_t next = 0; next < text.size(); at = next) {
        const char32_t c = next_character(text, next);
        const bool sign = c < 0xc0 || (c >= 0x2000 && c < 0x3040) || c >= 0xfe00;
        if (c == '/' || !sign || (c < 128 && std::isalnum(int(c)))) break;
    }
    return std::string(text.substr(at));
}
bool holds_password(std::string_view typed) {
    const std::string text = lower(from_first_letter(plain_text(typed)));
    const auto begins = [&text](std::string_view verb) {   // a tab or a hard space ends the word, too
        return text.starts_with(verb) && (text.size() == verb.size() || !std::isalnum(uint8_t(text[verb.size()])));
    };
    return begins("/identify") || begins("/ident") || begins("/register") || begins("/key");
}

std::string wire_safe(std::string_view text) {
    std::string safe;
    for (size_t at = 0, from = 0; at < text.size(); from = at) {
        if (next_character(text, at) > 255) safe += '?';
        else safe += text.substr(from, at - from);
    }
    return safe;
}
int msg_hash(std::string_view text) {   // FNV-1a over one byte a character
    const std::string code = strip_codes(wire_safe(text)).code;
    const std::string_view rest = trimmed(code);
    uint32_t hash = 2166136261u;
    for (size_t at = 0; at < rest.size();) hash = (hash ^ next_character(rest, at)) * 16777619u;
    return int(hash & 65535);
}

std::vector<int> reaction_display_order() {
    std::vector<int> order(REACTION_DISPLAY.begin(), REACTION_DISPLAY.end());
    for (int i = 0; i < int(REACTIONS.size()); ++i)
        if (std::find(order.begin(), order.end(), i) == order.end()) order.push_back(i);
    return order;
}
std::string emoji_to_code(std::string_view text) {
    std::string coded(text);
    for (size_t i = 0; i < REACTIONS.size(); ++i) replace_all(coded, REACTIONS[i], REACTION_CODES[i]);
    return coded;
}
std::string code_to_emoji(std::string_view text) {
    std::string shown(text);
    for (size_t i = 0; i < REACTIONS.size(); ++i) replace_all(shown, REACTION_CODES[i], REACTIONS[i]);
    for (auto& [code, emoji] : EMOJI_EXTRA) replace_all(shown, code, emoji);
    return shown;
}

}
