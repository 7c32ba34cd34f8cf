// The page for the emote wheel: a picture of the wheel, beside a list of its eight places. A press on a place opens a
// page to choose its emote.
#include "core/i18n.h"
#include "core/settings.h"
#include "core/palette.h"
#include "ui/play/ingame_chat.h"
#include "ui/play/quick_chat.h"
#include "ui/settings/options.h"
#include "ui/shell/option_rows.h"
#include "ui/shell/pages.h"

namespace {

class EmoteWheel : public Control {   // shows only places with an emote, which share the circle
public:
    explicit EmoteWheel(float side) {
        set_pointer(Pointer::stop);
        set_min_size({side, side});
        left.connect(this, [this] { light(-1); });
    }
    void set_slots(const std::vector<std::string>& slots);
    void light(int slot) {
        if (std::exchange(_lit, slot) != slot) redraw();
    }
    Signal<int> picked;

protected:
    void draw(Canvas&) override;
    void handle(Event&) override;

private:
    static constexpr float HUB = 0.36f;   // part of the radius
    struct Wedge {
        int slot;
        std::string label;
    };
    float _radius() const { return std::min(size().x, size().y) / 2 - 4; }
    int _slot_at(Vec2) const;
    std::vector<Wedge> _wedges;
    int _lit = -1;
};

void EmoteWheel::set_slots(const std::vector<std::string>& slots) {
    _wedges.clear();
    for (size_t i = 0; i < slots.size(); ++i)
        for (const auto& emote : IngameChat::catalog())
            if (!slots[i].empty() && emote.id == slots[i]) _wedges.push_back({int(i), std::string(emote.label)});
    redraw();
}
int EmoteWheel::_slot_at(Vec2 at) const {
    const Vec2 from = at - size() * 0.5f;
    const float outer = _radius();
    if (_wedges.empty() || from.length() < HUB * outer || from.length() > outer) return -1;
    return _wedges[size_t(QuickChat::wedge_at(from, int(_wedges.size())))].slot;
}
void EmoteWheel::handle(Event& e) {
    const int slot = _slot_at(e.at);
    if (e.kind == Event::move || e.kind == Event::press) light(slot);
    if (e.kind == Event::release && e.button == 1 && slot >= 0) picked.emit(slot);
}
void EmoteWheel::draw(Canvas& c) {
    const Vec2 middle = size() * 0.5f;
    const float outer = _radius(), inner = HUB * outer;
    const Color cyan = Palette->NEON_CYAN;
    c.disc(middle, outer + 2, Palette->BG_DEEP.alpha(0.8f));
    if (_wedges.empty()) return c.text(middle + Vec2{0, 5}, tr("No emotes set"), quiet_ink(13), Align::center);
    const float wedge = TAU / float(_wedges.size());
    for (size_t i = 0; i < _wedges.size(); ++i) {
        const auto& [slot, label] = _wedges[i];
        const float turn = -TAU / 4 + float(i) * wedge, from = turn - wedge / 2 + 0.03f, to = turn + wedge / 2 - 0.03f;
        std::vector<Vec2> shape = arc(middle, outer, from, to, 13);
        const std::vector<Vec2> back = arc(middle, inner, to, from, 13);
        shape.insert(shape.end(), back.begin(), back.end());
        const bool lit = slot == _lit;
        c.polygon(shape, lit ? cyan.alpha(0.3f) : Palette->BG_PANEL.alpha(0.92f), Edge::smooth);
        shape.push_back(shape.front());
        c.line(shape, lit ? cyan : Palette->TEXT_DIM.alpha(0.5f), lit ? 2 : 1, Edge::smooth);
        const Vec2 way{std::cos(turn), std::sin(turn)};
        Ink ink = strong_ink(QuickChat::is_emoji(label) ? 22 : 12);
        if (I18n->ui_font().ink(label, ink.size).w > 1.1f * (outer - inner)) ink.size = 10;
        c.text(middle + way * ((inner + outer) / 2) + Vec2{0, 0.36f * ink.size}, label, ink, Align::center);
        c.text(middle + way * (outer - 11) + Vec2{0, 3.6f}, std::to_string(slot + 1), small_ink(10), Align::center);
    }
    c.disc(middle, inner - 2, Palette->BG_DEEP.alpha(0.96f));
    c.line(arc(middle, inner - 2, 0, TAU, 49), cyan, 1.5f, Edge::smooth);
    c.text(middle + Vec2{0, 4}, _lit < 0 ? tr("Your wheel") : tr("Slot %d", _lit + 1), strong_ink(12), Align::center);
}

class EmotesPage : public Page {
public:
    using Page::Page;
    Control* build(Control& head, Control& body) override {
        add_head(head);
        add_caption(body, "EIGHT SLOTS");
        const Shape shape = shell.shape();
        auto& parts = add_card(body).add<Strip>(shape.stacked ? Strip::down : Strip::across, 18.f);
        auto& list = parts.add<Column>(4);
        list.expand();
        auto& wheel = parts.add<EmoteWheel>(shape.tiny ? 230.f : shape.stacked ? 260.f : 300.f);
        wheel.place(Align::center, shape.tiny ? Align::start : Align::center);
        if (shape.stacked) wheel.move_to(parts, 0);
        wheel.picked.connect(this, [this](int slot) { shell.go(_path(slot)); });
        follow(wheel, Options::qc_slots, [&wheel](const std::vector<std::string>& slots) { wheel.set_slots(slots); });
        for (int slot = 0; slot < Options::QC_SLOTS; ++slot) _add_slot(list, wheel, slot);
        add_wrapped(list,
            "The wheel opens in game and in the lobby. A slot set to None is skipped, and the others share the circle.",
            quiet_ink(13));
        auto& reset = add_action(list, "Reset to defaults", "Put the eight built-in emotes back.", "Reset");
        reset.pressed.connect(this, [this] { main.options->reset_emotes(); });
        follow(reset, [] { return Settings->qc_slots.empty(); }, [&reset](bool usual) { reset.set_disabled(usual); });
        return list.find("slot 0");
    }

private:
    static std::string _path(int slot) { return fmt("picker/qc_slot_%d", slot); }
    void _add_slot(Control& to, EmoteWheel& wheel, int slot) {
        const std::string key = fmt("qc_slot_%d", slot);
        auto& cell = add_live(
            to, [this, key] { return main.options->shown(key); },
            [this, &wheel, slot](Control& in, const std::string& emote) {
                auto& row = add_setting(in, tr("Slot %d", slot + 1), Text(), emote);
                row.name = fmt("slot %d", slot);
                row.pressed.connect(&row, [this, slot] { shell.go(_path(slot)); });
                for (Signal<>* at : {&row.entered, &row.focused})
                    at->connect(&row, [&wheel, slot] { wheel.light(slot); });
                row.left.connect(&row, [&wheel] { wheel.light(-1); });
            });
        cell.expand();
    }
};

}

std::unique_ptr<Page> emotes_page(Shell& shell) { return std::make_unique<EmotesPage>(shell); }
