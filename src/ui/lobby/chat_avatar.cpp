#include "ui/lobby/chat_avatar.h"
#include "core/cosmetics.h"
#include "core/i18n.h"
#include "core/looks.h"
#include "core/settings.h"
#include "net/net.h"
#include "ui/kit/rank_crest.h"
#include "ui/lobby/chat_markup.h"
#include <algorithm>

static constexpr Color GROUND{0.06f, 0.05f, 0.1f};   // the disc's colour in every theme

int slot_of_nick(const std::string& nick) {
    const std::string key = person_key(nick);
    for (const auto& [slot, player] : Net->server_table().players)
        if (person_key(player.nick) == key) return slot;
    return -1;
}
static int portrait_of(int slot, int saved) {
    const Table& table = Net->server_table();
    if (slot > 0 && slot == table.our_slot) return Cosmetics->avatar_idx();
    const auto flair = table.flair.find(slot);
    return flair != table.flair.end() ? flair->second.avatar : saved;
}

ChatAvatar::ChatAvatar(const std::string& nick, float side, int saved, std::string style)
    : _key(person_key(nick)), _style(style.empty() ? Settings->chat_avatar_style : std::move(style)),
      _letter(upper(utf8_first(trim(plain_text(nick)), 1))),
      _color(legible(from_hex(nick_color(nick), {0.85f, 0.85f, 0.95f}), GROUND)), _seed(nick_hash(nick)),
      _saved(saved) {
    if (_letter.empty()) _letter = "?";
    set_min_size({side, side});
    place(Align::start, Align::start);
    const auto changed = [this](int slot) {
        const auto player = Net->server_table().players.find(slot);
        if (player != Net->server_table().players.end() && person_key(player->second.nick) == _key) refresh();
    };
    Net->flair_changed.connect(this, changed);
    Net->rating_pip.connect(this, changed);
    Net->pm_flair.connect(this, [this](const std::string& nick, int avatar) {
        if (person_key(nick) == _key) _saved = avatar, refresh();
    });
    refresh();
}
void ChatAvatar::refresh() {
    const int slot = slot_of_nick(_key);
    const std::string file = CosmeticStore::avatar_file(portrait_of(slot, _saved));
    _image = file.empty() ? Picture() : load_soon(file);
    const auto rating = Net->server_table().ratings.find(slot);
    _rank = rating == Net->server_table().ratings.end() ? -1 : std::clamp(rating->second.tier, 0, RankCrest::RANK_MAX);
    redraw();
}

// ---- Drawing ----

void ChatAvatar::draw(Canvas& c) {
    const Vec2 middle = size() * 0.5f;
    const float radius = std::min(middle.x, middle.y);
    const auto ring = [&](float r, float width, float alpha) {
        const Color edge =
            _rank < 0 ? _color.alpha(alpha) : RankCrest::RANK_COLORS[size_t(_rank)].alpha(std::max(alpha, 0.95f));
        c.box(Rect(middle - Vec2{r, r}, {2 * r, 2 * r}).grown(width / 2),
            {.edge = edge, .radius = r + width / 2, .border = width});
    };
    c.disc(middle, radius - 0.5f, GROUND);
    if (_image) {
        c.picture(_image, Rect(middle - Vec2{radius, radius}, {2 * radius, 2 * radius}).grown(-1), {}, radius - 1);
        return ring(radius - 1.5f, 2, 0.9f);
    }
    ring(radius - 1, _rank < 0 ? 1.5f : 2, 0.55f);
    if (_style == "identicon")
        _draw_cells(c, 0.66f, 0.16f, [this](int x, int y) { return (_seed >> (y * 3 + std::min(x, 4 - x))) & 1; });
    else if (_style == "pixel") _draw_cells(c, 0.62f, 0, [this](int x, int y) { return _filled(x, y); });
    else if (_style == "monogram" || _style == "ring") {
        if (_style == "monogram") c.disc(middle, radius - 1.5f, _color.alpha(0.16f));
        _draw_letter(c);
    } else _draw_piece(c);
}
bool ChatAvatar::_filled(int column, int row) const {
    static constexpr const char* INVADER[] = {"..#..", ".###.", "#####", "#.#.#", "#...#"};
    const bool inner = column == 1 || column == 3;
    if (inner && row == 2 && _seed & 1) return false;
    return INVADER[row][column] == '#' || (inner && ((row == 0 && _seed & 4) || (row == 4 && _seed & 8)));
}
void ChatAvatar::_draw_cells(Canvas& c, float part, float gap, const std::function<bool(int, int)>& filled) const {
    const float side = std::min(size().x, size().y) * part, cell = side / 5;
    const Vec2 from = size() * 0.5f - Vec2{side / 2, side / 2};
    for (int y = 0; y < 5; ++y)
        for (int x = 0; x < 5; ++x)
            if (filled(x, y))
                c.fill(Rect(from + Vec2{float(x), float(y)} * cell, {cell, cell}).grown(-cell * gap / 2), _color);
}
void ChatAvatar::_draw_piece(Canvas& c) const {
    static constexpr Vec2 SHAPES[7][4] = {{{0, 1}, {1, 1}, {2, 1}, {1, 2}}, {{1, 1}, {2, 1}, {0, 2}, {1, 2}},
        {{0, 1}, {1, 1}, {1, 2}, {2, 2}}, {{1, 0}, {1, 1}, {1, 2}, {2, 2}}, {{2, 0}, {2, 1}, {2, 2}, {1, 2}},
        {{1, 1}, {2, 1}, {1, 2}, {2, 2}}, {{1, 0}, {1, 1}, {1, 2}, {1, 3}}};
    const float cell = std::min(size().x, size().y) / 5.6f;
    Vec2 first{9, 9}, last;
    for (const Vec2 at : SHAPES[_seed % 7])
        first = {std::min(first.x, at.x), std::min(first.y, at.y)},
        last = {std::max(last.x, at.x), std::max(last.y, at.y)};
    const Vec2 from = size() * 0.5f - (last - first + Vec2{1, 1}) * (cell / 2) - first * cell;
    for (const Vec2 at : SHAPES[_seed % 7]) c.fill(Rect(from + at * cell, {cell, cell}).grown(-0.14f * cell), _color);
}
void ChatAvatar::_draw_letter(Canvas& c) const {
    const float letter = std::floor(std::min(size().x, size().y) * 0.44f);
    const Font font = I18n->shell_font();
    const float ascent = font.ascent(letter), descent = font.height(letter) - ascent;
    c.text({size().x / 2, size().y / 2 + (ascent - descent) / 2}, _letter,
        {.size = letter, .color = _color, .font = font}, Align::center);
}
