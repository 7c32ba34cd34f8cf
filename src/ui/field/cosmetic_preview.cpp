#include "ui/field/cosmetic_preview.h"

CosmeticPreview::CosmeticPreview() {
    set_min_size({268, 184});
    each_frame(this, [this](float seconds) { _step(seconds); });
}
void CosmeticPreview::configure(std::string category, std::string option) {
    _category = std::move(category);
    _option = option.empty() ? "default" : std::move(option);
    redraw();
}
void CosmeticPreview::_step(float seconds) { _cycle += seconds; }
void CosmeticPreview::draw(Canvas&) {}
