#include "ui/lobby/chat_text.h"
#include "core/i18n.h"
#include "core/looks.h"
#include "core/palette.h"
#include "net/net.h"
#include "platform/system/system.h"
#include "ui/connect/channel_list.h"
#include "ui/frame/display_settings.h"
#include "ui/frame/main_screen.h"
#include "ui/kit/layers.h"
#include "ui/kit/popups.h"
#include <cmath>

Skin chat_skin(float scale) {
    return {.ink = {.size = std::max(9.f, std::round(float(chat_font_size()) * scale)),
                .color = Palette->TEXT_BRIGHT,
                .font = classic_chrome() ? I18n->ui_font() : I18n->shell_font()}};
}

ChatText::ChatText(MainScreen& main, Markup words, Overflow overflow) : RichText(words), _words(std::move(words)) {
    set_overflow(overflow);
    set_line_gap(2);
    if (_words.code.find("[link=") == std::string::npos) return;
    link_pressed.connect(this, [&main](const std::string& target) { follow_link(main, target); });
    link_hovered.connect(this, &ChatText::_light);
}
Markup on_theme(Markup line) {
    constexpr std::string_view TAG = "[color=#";
    if (!classic_chrome()) return line;
    for (size_t at = 0; (at = line.code.find(TAG, at)) != std::string::npos;) {
        at += TAG.size();
        line.code.replace(at, 6, legible(from_hex(line.code.substr(at, 6), {}), Palette->BG_PANEL).hex());
    }
    return line;
}
void ChatText::_light(const std::string& link) {
    Markup lit = _words;
    const std::string open = rich("[link=%s]", link).code;
    if (link.starts_with("chan:"))
        for (size_t at = 0; (at = lit.code.find(open, at)) != std::string::npos; at += open.size()) {
            const size_t color = lit.code.find("[color=#", at);
            if (color == at + open.size()) lit.code.replace(color + 7, 7, classic_chrome() ? "#0b4fa8" : "#8fd0ff");
        }
    set_markup(lit);
}

static void confirm_open_url(MainScreen& main, const std::string& url) {
    static Weak<Dialog> open;   // only one such dialog is open at a time
    if (open) open->remove();
    Dialog& dialog = main.popups->make_dialog("🔗  Open link?", Palette->NEON_CYAN);
    open = dialog;
    dialog.set_level(std::max(dialog.level(), Layer::LINK_PROMPT));
    auto& address = dialog.content().add<RichText>(
        rich("%s", url), Ink{.color = legible(from_hex("#7cc7ff", {}), Palette->BG_PANEL.alpha(1))});
    address.set_selectable(true);
    dialog.set_width(460);
    dialog.button("Open", Palette->NEON_CYAN).pressed.connect(&dialog, [&dialog, url] {
        open_url(url);
        dialog.remove();
    });
    dialog.button("Cancel", Palette->TEXT_DIM).pressed.connect(&dialog, [&dialog] { dialog.remove(); });
}
void follow_link(MainScreen& main, const std::string& target) {
    const std::string to = trim(target);
    if (to.starts_with("http://") || to.starts_with("https://")) return confirm_open_url(main, to);
    const std::string rest = trim(to.substr(std::min(to.size(), to.find(':') + 1)));
    if (to.starts_with("chan:") && !rest.empty()) main.channel_list->join(rest);
    if (to.starts_with("cmd:") && rest.starts_with('/')) Net->send_pline(rest);
}
