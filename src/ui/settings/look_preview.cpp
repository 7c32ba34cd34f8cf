#include "ui/settings/look_preview.h"
#include "base/clock.h"
#include "base/random.h"
#include "core/audio.h"
#include "core/cosmetics.h"
#include "core/looks.h"
#include "core/palette.h"
#include "core/settings.h"
#include "platform/controls/controls.h"
#include "ui/field/cell_painter.h"
#include "ui/field/garbage_brand.h"
#include "ui/field/well_backdrop.h"
#include "ui/kit/scenes/banner_art.h"

static double seconds() { return double(now_ms()) / 1000; }
static constexpr Color GROUND{0.04f, 0.02f, 0.09f}, FIELD_GROUND{0.07f, 0.04f, 0.14f};
static constexpr int W = CosmeticStore::DEATH_W, H = CosmeticStore::DEATH_H, STING_MS = 2500;
static constexpr float KO_PAUSE = 0.9f;   // seconds of the still field between two finishers

const LookPreview::Kind LookPreview::KINDS[] = {
    {"cos_banner", &LookPreview::_draw_banner, false},
    {"cos_garbage", &LookPreview::_draw_garbage},
    {"cos_well", &LookPreview::_draw_well},
    {"cos_finisher", &LookPreview::_draw_finisher},
    {"cos_entrance", &LookPreview::_draw_entrance, false},
    {"cos_sting", &LookPreview::_draw_sting},
    {"cos_death_field", &LookPreview::_draw_death_field, false},
};
const LookPreview::Kind* LookPreview::_find(std::string_view key) {
    const auto found =
        std::find_if(std::begin(KINDS), std::end(KINDS), [&](const Kind& kind) { return kind.key == key; });
    return found == std::end(KINDS) ? nullptr : found;
}
bool LookPreview::knows(std::string_view key) { return _find(key); }

static std::string own_name() {
    const std::string name = trim(plain_text(Settings->nick));
    return name.empty() ? "Player" : name;
}
static std::string cells_of_death_field(const std::string& choice) {
    if (choice.starts_with("preset:")) return CosmeticStore::preset_cells(choice.substr(7));
    for (const Value& own : Settings->death_fields)
        if (choice == "user:" + own["name"].text()) return own["cells"].text();
    return CosmeticStore::preset_cells(
        CosmeticStore::DEATH_PRESETS[size_t(Random().range(0, int(std::size(CosmeticStore::DEATH_PRESETS)) - 1))].id);
}

LookPreview::LookPreview(std::string key, std::string choice)
    : _kind(*_find(key)), _choice(std::move(choice)), _began_ms(now_ms()) {
    set_pointer(Pointer::ignore);
    set_clip(true);
    set_min_size({268, 184});
    if (key == "cos_banner")
        if (const std::string path = CosmeticStore::banner_file(_choice); !path.empty()) _banner = load_picture(path);
    if (key == "cos_sting") play_sting(_choice);
    if (key == "cos_death_field") _cells = cells_of_death_field(_choice);
    if (key == "cos_entrance" && position_of(CosmeticStore::ENTRANCES, _choice) < 0) _choice = "none";
    if (key == "cos_entrance" && !_none()) {
        const Markup words =
            CosmeticStore::entrance_markup(_choice, rich("%s", own_name()), Palette->NEON_CYAN.hex(), 17);
        auto& line = add<RichText>(Markup{"[center]"} + words + Markup{"[/center]"});
        line.place(Align::fill, Align::center);
    }
}
void play_sting(const std::string& sting) {
    if (!sting.empty() && sting != "none") Audio->play_sfx("sting_" + sting);
}

// A stack with hills and holes, for the finisher to break.
static const std::array<uint8_t, W * H>& sample_field() {
    static const auto FIELD = [] {
        std::array<uint8_t, W * H> cells{};
        for (int y = 9; y < H; ++y)
            for (int x = 0; x < W; ++x)
                if (H - y <= 9 + int(4 * std::abs(std::sin(1.3 * x))) && (7 * x + 3 * y) % 11)
                    cells[size_t(y * W + x)] = uint8_t(1 + (x + y) % 5);
        return cells;
    }();
    return FIELD;
}
void LookPreview::step(float seconds) {
    if (!_kind.moves) return rest();
    if (_kind.draw == &LookPreview::_draw_finisher && !_none()) {
        if (_ko) {
            if (!KoFinisher::step(_ko, seconds)) _ko.reset(), _ko_wait = KO_PAUSE;
        } else if ((_ko_wait -= seconds) <= 0)
            _ko = KoFinisher::make(_choice, sample_field(), tr("Rival"), Palette->NEON_MAGENTA);
    }
    redraw();
}

// ---- Drawing ----

void LookPreview::draw(Canvas& c) { (this->*_kind.draw)(c); }
void LookPreview::_words(Canvas& c, std::string_view words, float baseline, bool bright) const {
    c.text({0, baseline}, words,
        {.size = 14, .color = legible(bright ? Palette->TEXT_BRIGHT : Palette->TEXT_DIM, GROUND)}, Align::center,
        size().x);
}
void LookPreview::_draw_banner(Canvas& c) {
    if (_banner) BannerArt::draw_cover(c, _banner, {{}, size()});
    else _words(c, tr("No banner"), size().y / 2 - 5);
    const Rect plate(10, size().y - 38, std::min(170.f, size().x - 20), 28);
    c.fill(plate, {0, 0, 0, 0.55f});
    c.text({plate.x + 8, plate.y + 19}, own_name(), {.size = 14, .color = Palette->TEXT_BRIGHT}, Align::start,
        plate.w - 12);
}
void LookPreview::_draw_entrance(Canvas& c) {
    if (_none()) _words(c, tr("No entrance line"), size().y / 2 + 5);
}
void LookPreview::_draw_sting(Canvas& c) {
    constexpr int BARS = 14;
    const bool live = !_none() && now_ms() - _began_ms < STING_MS;
    const double t = seconds();
    const float w = 0.7f * size().x / BARS, foot = 0.7f * size().y;
    for (int k = 0; k < BARS; ++k) {
        const float part = live ? 0.12f + 0.88f * float(std::abs(std::sin(t * (5 + 0.7 * k) + k))) : 0.2f,
                    h = part * size().y / 2;
        c.fill({0.15f * size().x + float(k) * w + 1, foot - h, w - 2, h},
            from_hsv({wrap(0.85f - 0.04f * float(k), 1), 0.65f, 1}, live ? 0.9f : 0.35f));
    }
    const int at = std::max(0, position_of(CosmeticStore::STINGS, _choice));
    _words(c, "♪  " + tr(CosmeticStore::STINGS[at].name), 0.9f * size().y, live);
}

// A well of square cells in the middle, as large as it fits.
static Rect well_in(Vec2 room, int columns, int rows, float& cell) {
    cell = std::floor(std::min(room.x / float(columns), room.y / float(rows)));
    const Vec2 size{float(columns) * cell, float(rows) * cell};
    return {std::floor((room.x - size.x) / 2), std::floor((room.y - size.y) / 2), size.x, size.y};
}
static void draw_edge(Canvas& c, Rect well) { c.outline(well, Palette->NEON_CYAN.alpha(0.5f), 1.5f); }

void LookPreview::_draw_finisher(Canvas& c) {
    float cell;
    const Rect well = well_in(size(), W, H, cell);
    c.fill(well, FIELD_GROUND);
    for (int i = 0; i < W * H; ++i)
        if (const int value = sample_field()[size_t(i)])
            c.fill(Rect(well.x + float(i % W) * cell, well.y + float(i / W) * cell, cell, cell).grown(-0.5f),
                Palette->block_color(value));
    if (_ko) KoFinisher::draw(c, _ko, well.at(), cell);
    draw_edge(c, well);
    if (!_none()) return;
    c.fill({0, size().y - 26, size().x, 26}, {0, 0, 0, 0.75f});   // over the coloured stack
    _words(c, tr("No finisher"), size().y - 8, true);
}
void LookPreview::_draw_death_field(Canvas& c) {
    float cell;
    const Rect well = well_in(size(), W, H, cell);
    c.fill(well, FIELD_GROUND);
    for (size_t i = 0; i < _cells.size() && i < size_t(W * H); ++i)
        if (const int value = _cells[i] - '0')
            c.fill(Rect(well.x + float(i % W) * cell, well.y + float(i / W) * cell, cell, cell).grown(-0.5f),
                Palette->block_color(value));
    draw_edge(c, well);
}

static constexpr int COLUMNS = 10, ROWS = 8;   // size of the piece of a well behind garbage and backdrops
// row: from the bottom, 1 is the lowest
struct Block {
    int column, row, value;
};
static void draw_block(Canvas& c, Rect well, float cell, Block block) {
    const Rect place(well.x + float(block.column) * cell, well.bottom() - float(block.row) * cell, cell, cell);
    CellPainter().plain(c, place.grown(-1), Palette->block_color(block.value));
}
void LookPreview::_draw_well(Canvas& c) {
    float cell;
    const Rect well = well_in(size(), COLUMNS, ROWS, cell);
    if (cell < 1) return;
    c.fill(well, GROUND);
    if (WellBackdrop::known(_choice)) WellBackdrop::draw(c, well, _choice, seconds(), cell);
    constexpr Block STACK[] = {
        {0, 1, 1}, {1, 1, 1}, {2, 1, 2}, {2, 2, 2}, {3, 1, 2}, {7, 1, 3}, {8, 1, 3}, {8, 2, 3}, {9, 1, 4}};
    for (const Block block : STACK) draw_block(c, well, cell, block);
    draw_edge(c, well);
}
void LookPreview::_draw_garbage(Canvas& c) {
    constexpr int HOLES[] = {3, 7, 1};
    float cell;
    const Rect well = well_in(size(), COLUMNS, ROWS, cell);
    if (cell < 1) return;
    c.fill(well, GROUND);
    for (int row = 0; row < 3; ++row)
        for (int x = 0; x < COLUMNS; ++x) {
            if (x == HOLES[row]) continue;
            const Rect place =
                Rect(well.x + float(x) * cell, well.bottom() - float(row + 1) * cell, cell, cell).grown(-1);
            const int seed = 10 * row + x;
            if (_none()) CellPainter().plain(c, place, Palette->block_color(1 + 7 * seed % 5).darker(0.1f));
            else GarbageBrand::draw_cell(c, place, _choice, 1, seed);
            if (GarbageBrand::animated(_choice)) GarbageBrand::overlay(c, place, _choice, seconds(), seed);
        }
    for (const Block block : {Block{4, 5, 2}, {5, 5, 2}, {6, 5, 2}, {5, 6, 2}}) draw_block(c, well, cell, block);
    draw_edge(c, well);
}
