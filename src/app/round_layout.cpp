#include "app/round_layout.h"
#include "app/side_panel.h"
#include "net/protocol.h"
#include <algorithm>

static constexpr float W = Protocol::FIELD_WIDTH, H = Protocol::FIELD_HEIGHT, MARGIN = 20, GAP = 18, PANEL_GAP = 12;

// What the two views keep free besides the cells.
static constexpr float WELL_HEAD = 40, OTHERS_GAP = 8, OTHERS_HEAD = 18;

namespace {

struct Wells {
    int count, columns, rows;                      // of the others' fields
    float frame_k;
    float above = frame_k > 0 ? 10 : 6;            // the title of the own well
    float reach = frame_k > 0 ? 0 : 6;             // of the line around a field without such a frame

    Wells(int opponents, float frame_k) : count(std::max(opponents, 1)), columns(opponents == 4 ? 2 : std::clamp(opponents, 1, 3)), frame_k(frame_k) {
        rows = (std::max(opponents, 1) + columns - 1) / columns;
    }

    float own(float height) const {
        const float cell = (height + above - reach - WELL_HEAD) / (H + 2 * frame_k * W);
        return W * (1 + 2 * frame_k) * cell + 2 * reach;
    }
    float others(float height) const {
        const float cell = ((height + OTHERS_GAP) / float(rows) - OTHERS_GAP - OTHERS_HEAD) / H;
        return float(columns) * (W * cell + OTHERS_GAP) - OTHERS_GAP;
    }
    float height_for(float width) const {          // both widths grow evenly with the height
        const float at_0 = own(0) + others(0), at_1000 = own(1000) + others(1000);
        return 1000 * (width - at_0) / (at_1000 - at_0);
    }
    float own_height_for(float width) const { return 1000 * (width - own(0)) / (own(1000) - own(0)); }
    float strip(float height) const {              // the fields in one column
        return W * ((height + OTHERS_GAP) / float(count) - OTHERS_GAP - OTHERS_HEAD) / H;
    }
};

}

RoundLayout::RoundLayout(Vec2 size, int count, float frame_k) {
    const Wells wells(count, frame_k);
    const Vec2 room = size - Vec2{2 * MARGIN, 2 * MARGIN};
    const float beside = std::min(room.y, wells.height_for(room.x - SidePanel::WIDTH - 2 * GAP));
    const float tallest = room.y - SidePanel::LOW_HEIGHT - GAP, strip = std::clamp(wells.strip(tallest), 72.f, 0.3f * room.x);
    const float below = std::min(tallest, wells.own_height_for(room.x - GAP - strip));
    const float least = SidePanel::HEIGHT + PANEL_GAP + 72;   // both panels
    tall = beside < least || below > 1.1f * beside;   // not for a little: players come and go, and the wells would jump
    const float height = std::max(60.f, tall ? below : beside), own = wells.own(height), others = std::min(wells.others(height), room.x - own - GAP);

    const float width = own + GAP + others + (tall ? 0 : GAP + SidePanel::WIDTH);
    const float left = (size.x - width) / 2, top = (size.y - height - (tall ? SidePanel::LOW_HEIGHT + GAP : 0)) / 2;
    const float wells_top = tall ? top + SidePanel::LOW_HEIGHT + GAP : top;
    well = {left, wells_top - wells.above, own, height + wells.above - wells.reach};
    opponents = Rect(left + width - others, wells_top, others, height).grown(OTHERS_GAP / 2);
    if (tall) {
        numbers = {left, top, std::min(SidePanel::LOW_WIDTH, width - 160), SidePanel::LOW_HEIGHT};
        attacks = {numbers.right() + PANEL_GAP, top, left + width - numbers.right() - PANEL_GAP, SidePanel::LOW_HEIGHT};
    } else {
        const float split = std::min(SidePanel::HEIGHT, height);
        numbers = {left + own + GAP, top, SidePanel::WIDTH, split};
        attacks = {numbers.x, top + split + PANEL_GAP, SidePanel::WIDTH, std::max(0.f, height - split - PANEL_GAP)};
    }
}

float RoundLayout::scale_for(Vec2 pixels) {
    const float unit = std::min(pixels.x / 1280, pixels.y / 860);
    if (unit <= 0) return 1;
    const float tall = pixels.y / unit / 1000, small = std::min({0.88f, pixels.x / 1180, pixels.y / 690}) / unit;
    return std::clamp(std::max(tall, small), 1.f, 1.5f);
}
