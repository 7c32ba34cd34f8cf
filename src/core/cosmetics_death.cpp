#include "base/encoding.h"
#include "core/cosmetics.h"
#include "core/settings.h"
#include "core/web_lite.h"
#include <algorithm>

// clang-format off
static constexpr std::string_view HEART =
    "000000000000" "000000000000" "000000000000" "000000000000" "000000000000" "000000000000"
    "004400004400"
    "044440044440"
    "444444444444"
    "444444444444"
    "044444444440"
    "004444444400"
    "000444444000"
    "000044440000"
    "000004400000"
    "000000000000" "000000000000" "000000000000" "000000000000" "000000000000" "000000000000" "000000000000";
static constexpr std::string_view INVADER =
    "000000000000" "000000000000" "000000000000" "000000000000" "000000000000" "000000000000" "000000000000"
    "003000000300"
    "000300003000"
    "003333333300"
    "033033330330"
    "333333333333"
    "303333333303"
    "303000000303"
    "000330033000"
    "000000000000" "000000000000" "000000000000" "000000000000" "000000000000" "000000000000" "000000000000";
static constexpr std::string_view SKULL =
    "000000000000" "000000000000" "000000000000" "000000000000" "000000000000" "000000000000"
    "000222222000"
    "002222222200"
    "022222222220"
    "022222222220"
    "020002200020"
    "020002200020"
    "020002200020"
    "022220022220"
    "002220022200"
    "000222222000"
    "000202202000"
    "000202202000"
    "000022220000"
    "000000000000" "000000000000" "000000000000";
static constexpr std::string_view SPIDEY =
    "444444444444" "444444444444"
    "444000000444"
    "440111111044"
    "401131131104"
    "401113311104"
    "011113311110"
    "000111111000"
    "055011110550"
    "055501105550"
    "055550055550"
    "005550055500"
    "010001100010"
    "011131131110"
    "401113311104"
    "401111111104"
    "440113311044"
    "440111111044"
    "444011110444"
    "444400004444"
    "444444444444" "444444444444";
static constexpr std::string_view SEAHORSE =
    "444444444444"
    "444400004444"
    "444033330444"
    "440331133044"
    "403303333304"
    "033333331330"
    "000003331330"
    "444403331304"
    "440333113304"
    "440333113044"
    "444033330444"
    "444403330444"
    "440000333044"
    "403330033304"
    "033033003304"
    "033003033304"
    "403333333044"
    "440000000444"
    "444444444444" "444444444444" "444444444444" "444444444444";
static constexpr std::string_view FLOWER =
    "444444444444" "444444444444" "444444444444" "444444444444"
    "444400004444"
    "440033330044"
    "403303303304"
    "033350053330"
    "033301103330"
    "400011110004"
    "033301103330"
    "033350053330"
    "403303303304"
    "440005500044"
    "400405504004"
    "055005500550"
    "402555555204"
    "440000000044"
    "444444444444" "444444444444" "444444444444" "444444444444";
static constexpr std::string_view SMILEY =
    "000444444000"
    "004444444400"
    "044444444440"
    "444444444444"
    "444444444444"
    "442224422244"
    "442224422244"
    "442324423244"
    "442224422244"
    "444444444444"
    "444444444444"
    "444444444444"
    "441444444144"
    "441444444144"
    "441144441144"
    "444111111444"
    "444411114444"
    "444444444444"
    "444444444444"
    "044444444440"
    "004444444400"
    "000444444000";
// clang-format on
static constexpr std::string_view PICTURES[] = {HEART, INVADER, SKULL, SPIDEY, SEAHORSE, FLOWER, SMILEY};
static_assert(std::all_of(
    std::begin(PICTURES), std::end(PICTURES), [](auto p) { return p.size() == CosmeticStore::DEATH_AREA; }));
static constexpr std::string_view MAGIC = "ZVDF1";

std::string CosmeticStore::preset_cells(std::string_view id) {
    const int preset = position_of(DEATH_PRESETS, id), first_picture = position_of(DEATH_PRESETS, "heart");
    if (preset >= first_picture) return std::string(PICTURES[preset - first_picture]);
    std::string cells;
    for (int row = 0; preset >= 0 && row < DEATH_H; ++row)
        for (int col = 0; col < DEATH_W; ++col) {
            const bool edge = col == 0 || row == 0 || col == DEATH_W - 1 || row == DEATH_H - 1;
            // In the order of the presets
            const int colors[] = {col % 5 + 1, (col + row) % 2 ? 4 : 1, (col + row) % 5 + 1, edge ? 3 : 0};
            cells += char('0' + colors[preset]);
        }
    return cells;
}

std::string CosmeticStore::death_field_cells() const {
    const std::string_view choice = Settings->cos_death_field;
    if (WebLite::on()) return {};
    if (choice.starts_with("preset:")) return preset_cells(choice.substr(7));
    if (!choice.starts_with("user:")) return {};
    for (const Value& design : Settings->death_fields) {
        if (!design.is_map() || design["name"].text() != choice.substr(5)) continue;
        const std::string cells = design["cells"].text();
        return valid_cells(cells) ? cells : std::string();
    }
    return {};
}

bool CosmeticStore::valid_cells(std::string_view cells) {
    return cells.size() == DEATH_AREA && cells.find_first_not_of("012345") == std::string_view::npos;
}

std::string CosmeticStore::export_code(std::string_view name, std::string_view cells) {
    return valid_cells(cells) ? fmt("%s-%s-%s", MAGIC, to_base64(cells), to_base64(name)) : std::string();
}

Map CosmeticStore::import_code(std::string_view code) {
    const auto pieces = split(trim(code), '-');
    if (pieces.size() != 3 || pieces[0] != MAGIC) return {};
    const std::string cells = from_base64(pieces[1]), text = to_utf8(from_base64(pieces[2])),
                      name = trim(utf8_first(trim(text.substr(0, text.find_first_of("\r\n"))), LONGEST_NAME));
    if (!valid_cells(cells) || name.empty()) return {};
    return {{"name", name}, {"cells", cells}};
}
