#include "core/i18n.h"
#include "core/palette.h"
#include "platform/system/system.h"
#include "ui/kit/layers.h"
#include "ui/kit/popups.h"

namespace {
class InfoPopup : public Dialog {
public:
    InfoPopup(const Text& heading, Text body, const Popups::Fill& preview)
        : Dialog(_words(heading), Palette->NEON_CYAN) {
        dark = 0.88f;
        if (const std::string emoji = LanguageStore::split_lead_emoji(heading.shown).first; !emoji.empty())
            content().add<Label>(emoji, Ink{.size = 30, .font = I18n->emoji_font()}).set_align(Align::center);
        if (preview) preview(content());
        add_wrapped(content(), std::move(body), {.size = phone_or(18, 16)});
        auto& done = button("Got it", Palette->NEON_MAGENTA);
        done.pressed.connect(this, [this] { remove(); });
        later(&done, [&done] { done.take_focus(); });
    }

protected:
    void handle(Event& e) override {   // a finger beside the card closes the pop-up at once, a mouse never
        if (e.kind == Event::press && e.touch()) return remove();
        if (e.kind > Event::wheel) Dialog::handle(e);
    }

private:
    static std::string _words(const Text& heading) { return LanguageStore::split_lead_emoji(heading.shown).second; }
};
}

Panel& preview_frame(Control& to) {
    return to.add<Panel>(Box{
        .fill = {0.02f, 0.01f, 0.05f}, .edge = Palette->NEON_CYAN.alpha(0.5f), .radius = 8, .border = 1, .inner = 8});
}
Popup& Popups::show_info_popup(Text heading, Text body, const Fill& preview) {
    return open<InfoPopup>(Layer::PREVIEW, std::move(heading), std::move(body), preview);
}
Dialog& Popups::ask(Text title, Text question, Text yes, Action<> on_yes, Text no, Action<> on_no) {
    Dialog& dialog = make_dialog(std::move(title), Palette->NEON_CYAN, on_no);
    add_wrapped(dialog.content(), std::move(question), {}).set_align(Align::center);
    const auto answer = [&](Text text, Color c, const Action<>& action) {
        dialog.button(std::move(text), c).pressed.connect(&dialog, [&dialog, action] {
            dialog.remove();
            action();
        });
    };
    answer(std::move(yes), Palette->NEON_CYAN, on_yes);
    answer(std::move(no), Palette->TEXT_DIM, on_no);
    return dialog;
}
