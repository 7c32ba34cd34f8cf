#include "core/i18n.h"
#include "core/palette.h"
#include "platform/system/system.h"
#include "ui/kit/layers.h"
#include "ui/kit/popups.h"

namespace {
class InfoPopup : public Popup {
public:
    InfoPopup(Text heading, Text body, const Popups::Fill& preview) {
        dark = 0.88f;
        const Color accent = Palette->NEON_CYAN;
        Box box = dialog_box(accent);
        box.inner = EDGE;
        _card = &add<Panel>(box);
        _card->set_pointer(Pointer::stop);
        auto& parts = _card->add<Column>(GAP);
        auto& scroll = parts.add<ScrollArea>();
        scroll.expand();
        style_scrollbar(scroll);
        attach_scroll_hint(scroll);
        auto& column = scroll.add<Column>(GAP);
        _column = &column;
        const auto [emoji, words] = LanguageStore::split_lead_emoji(heading.shown);
        if (!emoji.empty()) column.add<Label>(emoji, Ink{.size = 30, .font = I18n->emoji_font()}).set_align(Align::center);
        Ink ink = title_ink(24);
        ink.color = accent;
        add_wrapped(column, words, ink).set_align(Align::center);
        if (preview) preview(column);
        add_wrapped(column, std::move(body), {.size = phone_or(18, 16)});
        auto& done = neon_button(parts, "Got it", Palette->NEON_MAGENTA);
        _done = &done;
        done.pressed.connect(this, [this] { remove(); });
        later(&done, [&done] { done.take_focus(); });
    }

protected:
    void arrange() override {                      // as high as its words, as long as the window has room
        const Vec2 room = size();
        const float width = std::min(500.f, room.x - 24), inside = width - 2 * EDGE;
        const float wanted = _column->min_height(inside) + GAP + _done->min_height(inside) + 2 * EDGE + 2, height = std::min(wanted, room.y - 28);
        _card->set_rect({std::floor((room.x - width) / 2), std::floor((room.y - height) / 2), width, height});
    }
    void handle(Event& e) override {               // a finger beside the card closes it at once, a mouse never
        if (e.kind == Event::press && e.touch()) return remove();
        if (e.kind > Event::wheel) Popup::handle(e);
    }

private:
    static constexpr float EDGE = 20, GAP = 12;
    Panel* _card;
    Column* _column;
    Button* _done;
};
}

Panel& preview_frame(Control& to) {
    return to.add<Panel>(Box{.fill = {0.02f, 0.01f, 0.05f}, .edge = Palette->NEON_CYAN.alpha(0.5f), .radius = 8, .border = 1, .inner = 8});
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
Dialog& Popups::prompt(Prompt asked, Action<std::string> done) {
    Dialog& dialog = make_dialog(std::move(asked.title), Palette->NEON_CYAN);
    auto& field = dialog.content().add<TextField>(std::move(asked.text));
    field.set_hint(std::move(asked.hint));
    field.set_secret(asked.secret);
    if (asked.max_length) field.set_max_length(asked.max_length);
    const auto finish = [&dialog, &field, done, empty = asked.may_be_empty] {
        const std::string text = trim(field.text());
        if (text.empty() && !empty) return field.take_focus();
        dialog.remove();
        done(text);
    };
    field.submitted.connect(&dialog, finish);
    dialog.button(std::move(asked.button), Palette->NEON_CYAN).pressed.connect(&dialog, finish);
    dialog.button("Cancel", Palette->TEXT_DIM).pressed.connect(&dialog, [&dialog] { dialog.remove(); });
    later(&field, [&field] {
        if (is_phone()) return;                    // its keyboard would hide the words
        field.select_all();
        field.take_focus();
    });
    return dialog;
}
