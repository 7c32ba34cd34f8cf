#include "app/attack_list.h"
#include "app/attacks.h"
#include "app/side_panel.h"
#include "core/i18n.h"
#include "core/looks.h"
#include "core/palette.h"
#include "core/settings.h"
#include "ui/field/special_icons.h"

static constexpr float EDGE = 10, ROW = 23;

static std::string name_of(int seat) {
    if (seat == Net->our_slot) return Settings->nick;
    const auto player = Net->players.find(seat);
    return player == Net->players.end() ? tr("Player %d", seat) : plain_text(player->second.nick);
}

AttackList::AttackList() {
    Palette->theme_changed.connect(this, &AttackList::redraw);
    Game->game_started.connect(this, [this] {
        _lines.clear();
        redraw();
    });
    hear_attacks(this, [this](int from, int to, int code) { _on_attack(from, to, code); });
    Net->player_lost.connect(this, [this](int seat) {
        if (Game->in_game) _add(seat, tr("is out"));
    });
}

void AttackList::_add(int seat, std::string what) {
    _lines.push_back({name_of(seat) + "  " + std::move(what), Palette->player_accent(seat)});
    if (_lines.size() > MOST) _lines.pop_front();
    redraw();
}

void AttackList::_on_attack(int from, int to, int code) {
    if (code < 0) return _add(from, code == -1 ? tr("sends 1 row") : tr("sends %d rows", -code));
    _add(from, tr(SpecialIcons::short_name(code)) + (to == from || to == 0 ? std::string() : " › " + name_of(to)));
}

void AttackList::draw(Canvas& c) {
    Box box = panel_box(8);
    box.edge = Palette->NEON_ORANGE;
    box.border = 2;
    c.box({{}, size()}, box);
    const float width = size().x - 2 * EDGE;
    float y = draw_panel_title(c, {EDGE, 8, width, 0}, "ATTACKS / DEFENSES", Palette->NEON_ORANGE);
    const size_t room = size_t(std::max(0.f, (size().y - y) / ROW));
    const Font font = I18n->title_font(600);
    for (size_t i = _lines.size() - std::min(room, _lines.size()); i < _lines.size(); ++i, y += ROW)
        c.text({EDGE, y + 10}, font.shorten(_lines[i].text, 13, width), {.size = 13, .color = legible(_lines[i].color, Palette->BG_PANEL), .font = font});
}
