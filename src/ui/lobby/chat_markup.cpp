#include "ui/lobby/chat_markup.h"
#include "core/i18n.h"
#include "core/palette.h"
#include "net/protocol.h"
#include <algorithm>

namespace {

constexpr char BOLD = 2, BASE_COLOR = 4, ITALIC = 22, UNDERLINE = 31;
struct CodeColor { char code; const char *neon, *classic; };
constexpr CodeColor COLORS[] = {
    {3, "#33e6ff", "#00ffff"}, {5, "#6a9cff", "#0000ff"}, {6, "#9aa0b4", "#808080"}, {8, "#ff5ad0", "#ff00ff"}, {11, "#9aa0b4", "#808080"},
    {12, "#4fe06a", "#008000"}, {14, "#8cff5a", "#00ff00"}, {15, "#c8c8d6", "#c0c0c0"}, {16, "#e07a7a", "#800000"}, {17, "#6a8cff", "#000080"},
    {18, "#cfc24a", "#808000"}, {19, "#b07cff", "#800080"}, {20, "#ff5566", "#ff0000"}, {21, "#c8c8d6", "#c0c0c0"}, {23, "#3ad6c0", "#008080"},
    {24, "#ffffff", "#ffffff"}, {25, "#ffe23d", "#ffff00"},
};

bool classic_chrome() { return Palette && Palette->chrome == "winxp"; }

struct Style {
    std::string color;
    bool bold = false, italic = false, underline = false;

    Markup wrap(std::string_view segment) const {
        if (segment.empty()) return {};
        Markup text = LanguageStore::wrap_emoji({escaped(segment).text()});   // tabs stay
        if (underline) text = {"[u]" + text.code + "[/u]"};
        if (italic) text = {"[i]" + text.code + "[/i]"};
        if (bold) text = {"[b]" + text.code + "[/b]"};
        return {"[color=" + color + "]" + text.code + "[/color]"};
    }
};

}

Markup tnet_to_bbcode(std::string_view raw, std::string_view default_color) {
    const bool classic = classic_chrome();
    const std::string base(classic ? "#000000" : default_color), text = Protocol::code_to_emoji(raw);
    Style style{base};
    Markup result;
    size_t from = 0;
    for (size_t at = 0; at < text.size(); ++at) {
        const char code = text[at];
        if (uint8_t(code) >= 32 || code == '\t') continue;
        result += style.wrap(std::string_view(text).substr(from, at - from));
        from = at + 1;
        if (code == BOLD) style.bold = !style.bold;
        else if (code == ITALIC) style.italic = !style.italic;
        else if (code == UNDERLINE) style.underline = !style.underline;
        else if (code == BASE_COLOR) style.color = base;
        else if (const auto color = std::find_if(std::begin(COLORS), std::end(COLORS), [code](auto& c) { return c.code == code; }); color != std::end(COLORS))
            style.color = classic ? color->classic : color->neon;
    }
    return result += style.wrap(std::string_view(text).substr(from));
}
