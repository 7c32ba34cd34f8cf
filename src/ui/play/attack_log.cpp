#include "ui/play/attack_log.h"
#include "core/i18n.h"
#include "core/looks.h"
#include "core/palette.h"
#include "platform/system/system.h"
#include "ui/field/round_panel.h"
#include "ui/kit/scenes/audio_viz.h"
#include "ui/kit/scrolling.h"
#include "ui/play/key_card.h"

static constexpr float HEAD = 36, KEY_ROW = 20;   // heights: the title with its edge, and a line that explains a key
static float text_size() { return phone_or(18, 13); }

// Long names are cut, so that the attack stays readable. No line breaks within a name.
static Markup short_name(int slot) {
    std::string name;
    for (const char c : I18n->ui_font().shorten(seat_name(slot), 13, 96))
        name += c == ' ' ? "\u00a0" : std::string(1, c);
    return {escaped(name).text()};
}
static Markup you() { return Markup{"[b]"} + rich("you") + Markup{"[/b]"}; }
// Of the theme's block colours the one nearest to green, or a pale green if none is near.
static Color own_green() {
    constexpr float GREEN = 0.36f, FURTHEST = 0.19f;   // parts of the circle of hues
    Color nearest = Color{0.31f, 0.98f, 0.48f}.mix(Palette->TEXT_BRIGHT, 0.5f);
    float least = FURTHEST;
    for (int value = 1; value <= 5; ++value) {
        const Color block = Palette->block_color(value);
        const float away = std::abs(block.hsv().hue - GREEN);
        if (block.hsv().saturation > 0.25f && away < least) least = away, nearest = block;
    }
    return nearest;
}

AttackLog::AttackLog(Kept& kept) : _kept(kept) {
    auto& sounds = add<AudioViz>(SpectrumLevels::sfx);
    sounds.tint = Palette->NEON_ORANGE;
    _spectrum = &sounds;
    _scroll = &add<ScrollArea>();
    style_scrollbar(*_scroll, BarShows::while_pointer_moves);
    _scroll->keep_end(true);
    _text = &_scroll->add<RichText>(Markup(), Ink{.size = text_size(), .color = Palette->TEXT_BRIGHT});
    _text->set_overflow(Overflow::wrap);
    for (const Line& line : _kept.lines) _text->append(_shown(line));
    pads.changed.connect(this, [this] { redraw(); });   // a pad's buttons have names of their own

    hear_attacks(this, [this](int from, int to, int code) { _on_attack(from, to, code); });
    hear_who_is_out(this, [this](int slot) {
        if (slot == Net->our_slot) _add(Line::we_are_out, slot, rich("You are out"));
        else if (Game->in_game || Net->round_runs || Game->replay_out)
            _add(Line::seat_is_out, slot, rich("%s is out", short_name(slot)));
    });
}

void AttackLog::clear() {
    _kept = {};
    _text->set_markup({});
    redraw();
}

bool AttackLog::expected() { return !Game->local_game || Game->solo_bots > 0 || !Game->opp_fields.empty(); }

Markup AttackLog::_shown(const Line& line) {
    // colors: by Line::Kind
    const Color red{1, 0.33f, 0.47f},
        colors[] = {own_green(), red, Palette->NEON_ORANGE, red, Palette->player_accent(line.seat)};
    const bool classic = classic_chrome(), hurts = line.kind == Line::at_us;
    const Color shown =
        classic ? Color{0.5f, 0, 0.5f} : legible(colors[line.kind], Palette->BG_PANEL, hurts ? 9 : 4.5f);
    const Markup number{
        fmt("[color=#%s]%d.[/color] [color=#%s]", classic ? "000000" : quiet_color().hex(), line.number, shown.hex())};
    return number + (hurts ? Markup{"[b]"} + line.text + Markup{"[/b]"} : line.text) + Markup{"[/color]"};
}

void AttackLog::_add(Line::Kind kind, int seat, const Markup& text) {
    if (!expected()) return;   // without opponents, the panel goes on explaining the keys
    _kept.lines.push_back({kind, ++_kept.last_number, seat, text});
    if (_kept.last_number == 1) redraw();   // the first line replaces the explained keys
    suppress_scrollbar_flash(*_scroll);
    _text->append(_shown(_kept.lines.back()));
    if (_kept.lines.size() <= MOST) return;
    _kept.lines.pop_front();
    _text->drop_first(1);
}

void AttackLog::_on_attack(int from, int to, int code) {
    const int own = Net->our_slot;
    const Line::Kind kind = from == own && own > 0 ? Line::ours : to == own && own > 0 ? Line::at_us : Line::others;
    const Markup attacker = kind == Line::ours ? you() : short_name(from);
    if (code < 0)
        return _add(kind, from,
            code == -1 ? rich("%d Line added to all from %s", 1, attacker)
                       : rich("%d Lines added to all from %s", -code, attacker));
    const Markup target = to == 0 ? rich("All") : to == own ? you() : short_name(to);
    _add(kind, from, rich("%s on %s from %s", tr(Protocol::num_to_name(code)), target, attacker));
}

void AttackLog::arrange() {
    const float band = round_panel_band(), edge = band + (classic_chrome() ? 6 : 10);
    _spectrum->set_rect(Rect({}, size()).grown(-2));
    _spectrum->set_visible(expected());   // hidden while the panel explains the keys
    // The log shows whole lines only, and a low panel just the last one
    const float line = I18n->ui_font().height(text_size()), room = size().y - HEAD - band - edge;
    const int lines = std::max(1, int(room / line));
    _text->set_overflow(lines == 1 ? Overflow::cut : Overflow::wrap);
    _scroll->bar().set_visible(lines > 1);
    const float height = float(lines) * line, top = band + HEAD + (lines == 1 ? (room - height) / 2 : 0);
    _scroll->set_rect({edge, top, size().x - 2 * edge, height});
}

void AttackLog::draw(Canvas& c) {
    const float band = draw_round_panel(c, {{}, size()}, Palette->NEON_ORANGE);
    const Rect inside{band + 10, band + 8, size().x - 2 * band - 20, size().y - 2 * band - 16};
    if (classic_chrome())
        c.box(_scroll->rect().grown(2), {.fill = {1, 1, 1}, .edge = {0.5f, 0.5f, 0.5f}, .border = {1, 1, 0, 0}});
    const bool keys = _kept.lines.empty() && !is_phone() && (Game->playing || !expected());
    draw_panel_title(c, inside, keys ? "CONTROLS" : "ATTACKS / DEFENSES", Palette->NEON_ORANGE);
    if (keys) _draw_keys(c, _scroll->rect());
}

float AttackLog::keys_height() const {
    return 2 * round_panel_band() + HEAD + KEY_ROW * float(KeyCard::first_keys().size()) + 10;
}

// Explains the most important keys, until there is an attack to tell of.
void AttackLog::_draw_keys(Canvas& c, Rect place) const {
    const Color ink = classic_chrome() ? Color{0.25f, 0.25f, 0.25f} : quiet_color();
    float y = place.y + 14;
    for (const KeyCard::Hint& hint : KeyCard::first_keys()) {
        if (y > place.bottom()) return;
        c.text({place.x + 2, y}, hint.what, {.size = 14, .color = ink});
        c.text({place.x, y}, hint.keys, {.size = 14, .color = ink, .font = I18n->title_font(600)}, Align::end,
            place.w - 2);
        y += KEY_ROW;
    }
}
