#include "ui/field/round_panel.h"
#include "core/cosmetics.h"
#include "core/i18n.h"
#include "core/looks.h"
#include "core/palette.h"
#include "net/net.h"
#include "ui/kit/field_frame.h"

float round_panel_band() {
    return Cosmetics->frame_covers_all() ? FieldFrame::panel_band(Cosmetics->field_frame()) : 0;
}

float draw_round_panel(Canvas& c, Rect all, Color accent) {
    const float band = round_panel_band();
    Box box = panel_box(band > 0 ? 0 : 8);
    if (band > 0) box.border = 0;
    else if (!classic_chrome()) {
        box.edge = accent;
        box.border = 2;
    }
    c.box(band > 0 ? all.grown(-band / 2) : all, box);
    if (band > 0) FieldFrame::draw_round(c, Cosmetics->field_frame(), all, band, std::max(1, Net->our_slot), accent);
    return band;
}

Color sunken_color() { return classic_chrome() ? Color{0, 0, 0} : Palette->BG_PANEL.alpha(1).darker(0.45f); }
Color well_color() { return Palette->block_style == "bevel" ? sunken_color() : Palette->BG_DEEP; }

float draw_panel_title(Canvas& c, Rect place, std::string_view title, Color color) {
    const std::string words = tr(title);
    const Font font = I18n->title_font(700);
    // Smaller in the narrow columns of phones, which would cut long words
    const float size = std::clamp(std::floor(15 * place.w / std::max(1.f, font.width(words, 15))), 8.f, 15.f);
    c.text({place.x, place.y + 15}, words, {.size = size, .color = legible(color, Palette->BG_PANEL, 4), .font = font},
        Align::start, place.w);
    c.fill({place.x, place.y + 21, place.w, 1}, color.alpha(0.45f));
    return place.y + PANEL_TITLE;
}
