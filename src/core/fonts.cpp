#include "core/i18n.h"
#include "base/utf8.h"
#include "platform/controls/controls.h"
#include "platform/system/files.h"
#include "platform/system/system.h"
#include <algorithm>

// Letters that these fonts lack come from the system's other fonts.
static const std::vector<std::string> CJK{"Noto Sans CJK SC", "Noto Sans CJK JP", "Noto Sans SC", "Noto Sans JP",
    "Microsoft YaHei", "Microsoft JhengHei", "Yu Gothic UI", "Meiryo", "MS Gothic", "PingFang SC", "Hiragino Sans",
    "Source Han Sans SC", "Malgun Gothic"};
static const std::vector<std::string> BROWSER{"assets/fonts/web/Twemoji.Mozilla.ttf",
    "assets/fonts/web/web_symbols.ttf", "assets/fonts/web/web_symbols1.ttf", "assets/fonts/web/web_math.ttf",
    "assets/fonts/web/web_text.ttf", "assets/fonts/web/web_cjk.ttf", "assets/fonts/web/web_kr.ttf"};

// The game's faces, each with one of the same shape for the alphabets that it lacks.
static const std::vector<std::string> BODY{"assets/fonts/ChakraPetch-Regular.ttf", "assets/fonts/Exo2-Regular.ttf"},
    BODY_STAND_IN{"Play"};
static const std::vector<std::string> DISPLAY{"assets/fonts/Audiowide-Regular.ttf", "assets/fonts/Exo2-Bold.ttf"};
static const std::vector<std::string> MONO{"assets/fonts/SpaceMono-Regular.ttf", "JetBrains Mono"};
// How much bolder letters get. Fonts with a bold file of their own use that one
static constexpr float SEMIBOLD = 0.5f, BOLD = 0.9f, SHELL = 0.35f, SHELL_CRISP = 0.15f;

bool LanguageStore::_is_cjk(std::string_view language) {
    const std::string code = lower(language.substr(0, 2));
    return code == "zh" || code == "ja" || code == "ko";
}

Font LanguageStore::_font(
    std::string_view name, std::string_view language, const std::vector<std::string>& faces, float bolder) {
    const bool cjk = _is_cjk(language.empty() ? _current : language) && !is_browser();
    const std::string key = cjk ? "cjk" : std::string(name);
    if (const auto found = _fonts.find(key); found != _fonts.end()) return found->second;
    std::vector<std::string> all = cjk ? CJK : faces;
    const auto add = [&all](const std::vector<std::string>& more) { all.insert(all.end(), more.begin(), more.end()); };
    if (!cjk) add(file_exists(BODY[0]) ? BODY : BODY_STAND_IN);
    if (is_browser()) add(BROWSER);   // a browser offers no system fonts
    const Font font = load_font(all);
    return _fonts[key] = bolder > 0 && !cjk ? font.bolder(bolder) : font;
}
Font LanguageStore::ui_font(std::string_view language) { return _font("ui", language, {}); }
Font LanguageStore::title_font(int weight) { return ui_font().bolder(weight < 700 ? SEMIBOLD : BOLD); }
Font LanguageStore::display_font(std::string_view language) {
    return file_exists(DISPLAY[0]) ? _font("display", language, DISPLAY) : _font("display", language, {}, BOLD);
}
Font LanguageStore::shell_font(std::string_view language) { return _font("shell", language, {}, SHELL); }
Font LanguageStore::shell_font_crisp(std::string_view language) { return _font("crisp", language, {}, SHELL_CRISP); }
Font LanguageStore::mono_font(bool bold) {   // numbers look the same in every language
    return bold ? _font("mono bold", "en", MONO, BOLD) : _font("mono", "en", MONO);
}
Font LanguageStore::emoji_font() { return _font("emoji", "en", {"emoji"}); }
void LanguageStore::refresh_fallback_font() { default_font = ui_font(); }

std::pair<std::string, std::string> LanguageStore::split_lead_emoji(std::string_view text) {
    size_t end = 0;
    if (text.empty() || next_character(text, end) < 0x1F000) return {{}, std::string(text)};
    for (size_t next = end; next < text.size(); end = next)   // variation selectors and joiners belong to the emoji
        if (const char32_t code = next_character(text, next); code != 0xFE0F && code != 0x200D) break;
    const size_t rest = text.find_first_not_of(" \t\r\n", end);
    return {std::string(text.substr(0, end)),
        std::string(rest == std::string_view::npos ? std::string_view() : text.substr(rest))};
}

void LanguageStore::emoji_button(Button& button, float font_size) {
    struct HasEmoji {};   // marks a button whose icon is an emoji; another icon stays
    const auto [lead, rest] = split_lead_emoji(button.text());
    if (lead.empty()) {
        if (button.attached<HasEmoji>()) button.set_icon({});
        return;
    }
    const float size = font_size > 0 ? font_size : button.skin().ink.size;
    const Rect ink = emoji_font().ink(lead, size);
    const Vec2 room{std::ceil(ink.w), std::ceil(ink.h)};
    Target& picture = _emoji.try_emplace({lead, size}, std::max(1.f, scene.density())).first->second;
    if (!picture.picture())
        picture.paint(room, [&, lead = lead](Canvas& c) {
            c.text({-ink.x, -ink.y}, lead, {.size = size, .color = Color(), .font = emoji_font()});
        });
    if (!button.attached<HasEmoji>()) button.attach<HasEmoji>();
    button.set_text(rest);
    button.set_icon(picture.picture(), room.x);
}

Label& LanguageStore::emoji_row(Control& parent, const std::string& text, Ink ink, float font_size) {
    const auto [lead, rest] = split_lead_emoji(text);
    if (lead.empty()) return parent.add<Label>(rest, ink);
    auto& row = parent.add<Row>(4);
    row.add<Label>(lead, Ink{.size = font_size > 0 ? font_size : ink.size, .font = emoji_font()});
    return row.add<Label>(rest, ink);
}

Markup LanguageStore::wrap_emoji(const Markup& markup) {
    Markup wrapped;
    bool inside = false;
    for (size_t at = 0; at < markup.code.size();) {
        const size_t start = at;
        const char32_t code = next_character(markup.code, at);
        const bool starts = (code >= 0x1F000 && code <= 0x1FAFF) || (code >= 0x2600 && code <= 0x27BF)
                         || (code >= 0x2B00 && code <= 0x2BFF);
        const bool continues = code == 0x200D || code == 0xFE0F || code == 0x20E3;
        const bool emoji = starts || (inside && continues);
        if (emoji != inside) wrapped.code += emoji ? "[font=emoji]" : "[/font]";
        inside = emoji;
        wrapped.code.append(markup.code, start, at - start);
    }
    if (inside) wrapped.code += "[/font]";
    return wrapped;
}
