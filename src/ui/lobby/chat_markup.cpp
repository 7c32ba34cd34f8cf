#include "ui/lobby/chat_markup.h"
#include "base/utf8.h"
#include "core/cosmetics.h"
#include "core/i18n.h"
#include "core/looks.h"
#include "core/palette.h"
#include "net/net.h"
#include "ui/kit/decor.h"
#include <algorithm>
#include <array>

namespace {

constexpr char BOLD = 2, BASE_COLOR = 4, ITALIC = 22, UNDERLINE = 31;
struct CodeColor {
    char code;
    const char *neon, *classic;
};
// clang-format off
constexpr CodeColor COLORS[] = {
    {3, "#33e6ff", "#00ffff"}, {5, "#6a9cff", "#0000ff"}, {6, "#9aa0b4", "#808080"}, {8, "#ff5ad0", "#ff00ff"}, {11, "#9aa0b4", "#808080"},
    {12, "#4fe06a", "#008000"}, {14, "#8cff5a", "#00ff00"}, {15, "#c8c8d6", "#c0c0c0"}, {16, "#e07a7a", "#800000"}, {17, "#6a8cff", "#000080"},
    {18, "#cfc24a", "#808000"}, {19, "#b07cff", "#800080"}, {20, "#ff5566", "#ff0000"}, {21, "#c8c8d6", "#c0c0c0"}, {23, "#3ad6c0", "#008080"},
    {24, "#ffffff", "#ffffff"}, {25, "#ffe23d", "#ffff00"},
};
// clang-format on
constexpr std::string_view CODE_INK = "#e6d38a", CODE_GROUND = "#24283b", LINK_INK = "#7cc7ff", OWN_INK = "#ffd166",
                           OWN_GROUND = "#5a2a12";
constexpr std::string_view LEVELS[] = {"easy", "normal", "hard", "insane"};

bool is_code(char c) { return uint8_t(c) < 32 && c != '\t'; }
bool is_word(char c) { return std::isalnum(uint8_t(c)) || c == '_'; }
bool in_room_name(char c) { return is_word(c) || c == '-'; }
std::string small(std::string_view text) {   // lower case for ASCII letters only, so that every byte keeps its place
    std::string all(text);
    for (char& c : all)
        if (c >= 'A' && c <= 'Z') c = char(c + 32);
    return all;
}

// A line with a style for each byte. So styled parts may overlap, and the markup still closes every tag.
class Line {
public:
    Line(std::string_view raw, std::string_view default_color) {
        const bool classic = Palette && classic_chrome();
        const std::string_view base = classic ? "#000000" : default_color;
        Style style{.color = base};
        for (const char code : raw) {
            if (!is_code(code)) {
                _text += code;
                _styles.push_back(style);
            } else if (code == BOLD) style.bold = !style.bold;
            else if (code == ITALIC) style.italic = !style.italic;
            else if (code == UNDERLINE) style.underline = !style.underline;
            else if (code == BASE_COLOR) style.color = base;
            else if (const auto color =
                         std::find_if(std::begin(COLORS), std::end(COLORS), [code](auto& c) { return c.code == code; });
                color != std::end(COLORS))
                style.color = classic ? color->classic : color->neon;
        }
    }

    void find_web_links() {
        const std::string_view ink = classic_chrome() ? "#0b4fa8" : LINK_INK;
        for (size_t at = 0; (at = _text.find("http", at)) != _text.npos; ++at) {
            const size_t host = std::string_view(_text).substr(at).starts_with("https://") ? at + 8
                              : std::string_view(_text).substr(at).starts_with("http://")  ? at + 7
                                                                                           : 0;
            if (!host) continue;
            size_t end = host;
            while (end < _text.size() && _text[end] != ' ' && _text[end] != '[' && _styles[end] == _styles[at]) ++end;
            while (end > host && std::string_view(".,;:!?)*~`").find(_text[end - 1]) != std::string_view::npos) --end;
            if (end == host) continue;
            _link(at, end, _text.substr(at, end - at), ink);
            at = end - 1;
        }
    }
    void find_markdown() {
        for (size_t at = 0; (at = _find("`", at)) != _text.npos;) {
            const size_t end = _find("`", at + 1);
            if (end == _text.npos) break;
            if (end > at + 1) {
                _each(at, end + 1, [](Style& s) { s.color = CODE_INK, s.ground = CODE_GROUND, s.taken = true; });
                _text[at] = _text[end] = ' ';
            }
            at = end + (end > at + 1);
        }
        _spans("**", '*', [](Style& s) { s.bold = true; });
        _spans("*", '*', [](Style& s) { s.italic = true; });
        _spans("~~", '~', [](Style& s) { s.strike = true; });
    }
    void find_rooms(const ChatContext& context) {
        _room_ink = "#" + Palette->NEON_CYAN.hex();
        for (size_t at = 0; (at = _find("#", at)) != _text.npos; ++at) {
            if (at > 0
                && (is_word(_text[at - 1]) || std::string_view("=#/").find(_text[at - 1]) != std::string_view::npos))
                continue;
            size_t end = at + 1;
            while (end < _text.size() && in_room_name(_text[end])) ++end;
            const std::string name = small(_text.substr(at + 1, end - at - 1));
            if (name.empty() || name == small(context.current_room)) continue;
            const auto room = std::find_if(context.rooms.begin(), context.rooms.end(),
                [&](const std::string& known) { return small(known) == name; });
            if (room == context.rooms.end()) continue;
            _text.replace(at + 1, name.size(), *room);
            _link(at, end, "chan:" + *room, _room_ink);
        }
    }
    void find_commands() {
        static constexpr std::string_view COMMAND = "/difficulty ";
        const std::string lower = small(_text);
        for (size_t at = 0; (at = lower.find(COMMAND, at)) != lower.npos; ++at)
            for (const std::string_view level : LEVELS)
                if (lower.compare(at + COMMAND.size(), level.size(), level) == 0 && !_styles[at].taken)
                    _link(at, at + COMMAND.size() + level.size(), fmt("cmd:%s%s", COMMAND, level));
    }
    void find_mentions(const ChatContext& context) {
        if (_text.find('@') == _text.npos) return;
        struct Name {
            std::string text;
            bool own;
        };
        std::vector<Name> names;   // the longest first, so that "Bob-2" isn't taken for "Bob"
        const auto add = [&names](const std::string& nick, bool own) {
            const std::string name = trim(plain_text(nick));
            const bool known =
                std::any_of(names.begin(), names.end(), [&](const Name& n) { return small(n.text) == small(name); });
            if (!name.empty() && !known) names.push_back({name, own});
        };
        add(context.own_nick, true);
        for (const std::string& nick : context.nicks) add(nick, false);
        std::stable_sort(
            names.begin(), names.end(), [](const Name& a, const Name& b) { return a.text.size() > b.text.size(); });
        const std::string lower = small(_text);
        for (const auto& [name, own] : names) {
            const std::string wanted = "@" + small(name);
            for (size_t at = 0; (at = lower.find(wanted, at)) != lower.npos; ++at) {
                const size_t end = at + wanted.size();
                if (_styles[at].taken || (end < _text.size() && is_word(_text[end]))) continue;
                _text.replace(at + 1, name.size(), name);
                const std::string_view ink = own ? OWN_INK : nick_color(name);
                _each(at, end, [&, own = own](Style& s) {
                    s = {.color = ink, .ground = own ? OWN_GROUND : std::string_view(), .bold = true, .taken = true};
                });
            }
        }
    }

    Markup markup() const {
        Markup all;
        for (size_t from = 0, to; from < _text.size(); from = to) {
            for (to = from + 1; to < _text.size() && _styles[to] == _styles[from];) ++to;
            if (!_styles[from].hidden) all += _wrapped(from, to);
        }
        return all;
    }

private:
    struct Style {
        std::string_view color{}, ground{};
        int link = -1;
        bool bold = false, italic = false, underline = false, strike = false;
        bool hidden = false;   // a mark such as "**", which isn't shown
        bool taken = false;    // part of a link or a code span, which later marks must not change
        bool operator==(const Style&) const = default;
    };
    template <class F> void _each(size_t from, size_t to, F change) {
        for (; from < to; ++from) change(_styles[from]);
    }
    size_t _find(std::string_view what, size_t at) const {
        while ((at = _text.find(what, at)) != _text.npos && (_styles[at].taken || _styles[at].hidden)) ++at;
        return at;
    }
    // Changes the style of the text between two equal marks, such as "**"
    template <class F> void _spans(std::string_view mark, char sign, F change) {
        const auto touches = [&](size_t at) { return sign == '*' && (_text[at] == ' ' || _text[at] == '\n'); };
        for (size_t at = 0; (at = _find(mark, at)) != _text.npos;) {
            const size_t from = at + mark.size(), end = _find({&sign, 1}, from);
            if (end == _text.npos) return;
            const bool fits = end > from && std::string_view(_text).substr(end).starts_with(mark) && !touches(from)
                           && !touches(end - 1);
            if (!fits) {
                at = std::max(end, at + 1);
                continue;
            }
            _each(from, end, change);
            _each(at, from, [](Style& s) { s.hidden = true; });
            _each(end, end + mark.size(), [](Style& s) { s.hidden = true; });
            at = end + mark.size();
        }
    }
    void _link(size_t from, size_t to, std::string target, std::string_view color = {}) {
        _links.push_back(std::move(target));
        _each(from, to, [&](Style& s) {
            s.link = int(_links.size()) - 1;
            s.underline = s.taken = true;
            if (!color.empty()) s.color = color;
        });
    }
    Markup _wrapped(size_t from, size_t to) const {
        const Style& style = _styles[from];
        std::string code = LanguageStore::wrap_emoji({escaped(_text.substr(from, to - from)).text()}).code;
        const auto wrap = [&code](bool on, std::string_view tag) {
            if (on) code = fmt("[%s]%s[/%s]", tag, code, tag);
        };
        wrap(style.underline, "u");
        wrap(style.italic, "i");
        wrap(style.strike, "s");
        wrap(style.bold, "b");
        if (!style.ground.empty()) code = fmt("[bgcolor=%s]%s[/bgcolor]", style.ground, code);
        Markup all{fmt("[color=%s]%s[/color]", style.color, code)};
        return style.link < 0 ? all : rich("[link=%s]%s[/link]", _links[size_t(style.link)], all);
    }

    std::string _text;
    std::vector<Style> _styles;   // a style for each byte of `_text`
    std::vector<std::string> _links;
    std::string _room_ink;
};

// Moves colour codes between "#" and a room's name to the front of the "#". Else the name would not be found.
std::string with_whole_rooms(std::string_view raw) {
    std::string text;
    for (size_t at = 0; at < raw.size(); ++at) {
        size_t name = at + 1;
        while (raw[at] == '#' && name < raw.size() && is_code(raw[name])) ++name;
        if (name > at + 1 && name < raw.size() && in_room_name(raw[name])) {
            text += raw.substr(at + 1, name - at - 1);
            text += '#';
            at = name - 1;
        } else text += raw[at];
    }
    return text;
}
std::string with_emoji(std::string_view raw) {   // leaves web addresses alone, since they may hold such codes
    std::string text;
    while (!raw.empty()) {
        const size_t link = std::min(raw.find("://"), raw.size());
        const size_t end = link == raw.size() ? link : std::min(raw.find(' ', link), raw.size());
        text += Protocol::code_to_emoji(raw.substr(0, link));
        text += raw.substr(link, end - link);
        raw.remove_prefix(end);
    }
    return text;
}

uint32_t hash_of(std::string_view nick, uint32_t factor) {
    const std::string name = Protocol::strip_codes(nick).code;
    uint32_t hash = 0;
    for (size_t at = 0; at < name.size();) hash = (hash * factor + uint32_t(next_character(name, at))) & 0x7fffffff;
    return hash;
}

}

Markup tnet_markup(std::string_view raw, std::string_view default_color) {
    return Line(Protocol::code_to_emoji(raw), default_color).markup();
}

ChatContext ChatContext::now() {
    ChatContext context{.own_nick = ::own_nick(), .current_room = Net->current_channel};
    for (const auto& [slot, player] : Net->server_table().players) context.nicks.push_back(player.nick);
    for (const Channel& room : Net->channels) context.rooms.push_back(room.name);
    return context;
}
static std::string prepared(std::string_view raw) {
    static constexpr size_t LONGEST = 4000;   // characters: older servers pass on lines of any length
    return with_emoji(with_whole_rooms(raw.size() > LONGEST ? utf8_first(raw, LONGEST) : std::string(raw)));
}
Markup md_fmt(std::string_view raw, const ChatContext& context, std::string_view default_color, bool mentions) {
    Line line(prepared(raw), default_color);
    line.find_web_links();
    line.find_markdown();
    line.find_rooms(context);
    line.find_commands();
    if (mentions) line.find_mentions(context);
    return line.markup();
}
Markup with_links(std::string_view raw, const ChatContext& context) {
    Line line(prepared(raw), CHAT_COLOR);
    line.find_web_links();
    line.find_rooms(context);
    return line.markup();
}
bool mentions_me(std::string_view raw) {
    const std::string name = Protocol::name_key(own_nick());
    return utf8_length(name) >= 2 && lower(plain_text(raw)).find(name) != std::string::npos;
}

// ---- People ----

std::string_view nick_color(std::string_view nick) {
    static std::string theme;
    static std::array<std::string, 12> colors;   // the colours of the seats, then paler ones
    if (theme != Palette->current_theme)
        for (size_t i = 0; i < colors.size(); ++i)
            colors[i] = "#"
                      + legible(Palette->player_accent(int(i % 6) + 1).mix(Palette->TEXT_BRIGHT, i < 6 ? 0 : 0.45f),
                          Palette->BG_PANEL)
                            .hex();
    theme = Palette->current_theme;
    return colors[hash_of(nick, 31) % colors.size()];
}
int nick_hash(std::string_view nick) { return int(hash_of(nick, 131)); }

static Markup duochrome_markup(const std::string& name, Color from) {
    const Hsv c = from.hsv();
    const Color to = from_hsv(
        {std::fmod(c.hue + 0.14f, 1.f), std::clamp(c.saturation * 0.85f, 0.f, 1.f), std::min(1.f, c.value + 0.08f)});
    const size_t letters = utf8_length(name);
    Markup all;
    for (size_t at = 0, i = 0; at < name.size(); ++i) {
        const size_t start = at;
        next_character(name, at);
        const std::string letter = name.substr(start, at - start);
        if (letter == " ") all += {" "};
        else
            all += rich(
                "[color=#%s]%s[/color]", from.mix(to, letters > 1 ? float(i) / float(letters - 1) : 0).hex(), letter);
    }
    return all;
}
Markup name_markup(std::string_view nick, std::string_view style, std::string_view base_hex, int font_px) {
    const std::string name = plain_text(nick);
    const Color base = from_hex(base_hex, {});
    if (style == "shimmer") return rich("[rainbow freq=0.3 sat=0.55 val=1.0]%s[/rainbow]", name);
    if (style == "wave") return rich("[color=#%s][wave amp=22 freq=5]%s[/wave][/color]", base_hex, name);
    if (style == "glow" && classic_chrome())
        return rich(
            "[outline=5][outline_color=#ffffffcc][color=#%s]%s[/color][/outline_color][/outline]", base_hex, name);
    if (style == "glow")
        return rich("[outline=7][outline_color=#%saa][color=#%s]%s[/color][/outline_color][/outline]", base_hex,
            base.lighter(0.45f).hex(), name);
    if (style == "duochrome") return duochrome_markup(name, base);
    if (style == "flip") return flip_name(name, base, float(font_px));
    return rich("[color=#%s]%s[/color]", base_hex, name);
}
Markup chat_badges(int slot) {
    const Table& table = Net->server_table();
    const auto flair = table.flair.find(slot);
    const int emblem = slot == table.our_slot     ? position_of(CosmeticStore::EMBLEMS, Cosmetics->emblem())
                     : flair == table.flair.end() ? 0
                                                  : flair->second.emblem;
    if (emblem <= 0 || emblem >= int(std::size(CosmeticStore::EMBLEM_GLYPH))) return {};
    return rich(" [color=#%s]%s[/color]", CosmeticStore::EMBLEM_COLOR.hex(), CosmeticStore::EMBLEM_GLYPH[emblem]);
}
