#include "ui/play/round_layout.h"
#include "net/protocol_field.h"
#include <algorithm>
#include <utility>

static constexpr float W = Protocol::FIELD_WIDTH, H = Protocol::FIELD_HEIGHT, GAP = 18;

static constexpr float OWN_SHARE = 0.45f;   // the own well's least part of the wells' width, beside several others

static constexpr float LEAST_STAGE = 300;
static constexpr float WELL_HEAD = 40, OTHERS_GAP = 8, OTHERS_HEAD = 18;   // free room around the cells of both views

namespace {

struct Wells {
    int count, columns, rows;   // of the others' fields; 0: there are none
    float frame_k;
    float across = W * (1 + 2 * frame_k), down = H + 2 * frame_k * W;   // a field with its frame, in cells
    float above = frame_k > 0 ? 10 : 6;                                 // room for the own well's title
    float reach = frame_k > 0 ? 0 : 6;   // width of the line around a field without such a frame

    Wells(int opponents, float frame_k)
        : count(opponents), columns(opponents == 4 ? 2 : std::min(opponents, 3)), rows(opponents > 3 ? 2 : 1),
          frame_k(frame_k) {}

    float own(float height) const { return across * (height + above - reach - WELL_HEAD) / down + 2 * reach; }
    float others(float height) const {
        const float cell = ((height + OTHERS_GAP) / float(rows) - OTHERS_GAP - OTHERS_HEAD) / down;
        return count ? float(columns) * (across * cell + OTHERS_GAP) - OTHERS_GAP : 0;
    }
    float height_for(float width) const {   // both widths grow evenly with the height
        const float at_0 = own(0) + others(0), at_1000 = own(1000) + others(1000);
        return 1000 * (width - at_0) / (at_1000 - at_0);
    }
    float own_height_for(float width) const { return 1000 * (width - own(0)) / (own(1000) - own(0)); }
    float strip(float height) const {   // width of the fields in one column
        return W * ((height + OTHERS_GAP) / float(std::max(count, 1)) - OTHERS_GAP - OTHERS_HEAD) / H;
    }
};

}

float RoundLayout::extra_width(float spare) {
    const float extra = std::floor(std::clamp(spare - 32, 0.f, MOST_EXTRA));
    return extra < 24 ? 0 : extra;
}

// The own well keeps its size whoever falls. The attacks get the room that the others' fields leave.
void RoundLayout::_place_upright(const Round& round) {
    static constexpr float COLUMN = 88, BELOW = LEAST_ATTACKS + PANEL_GAP;
    const Wells wells(round.opponents, round.frame_k);
    const Vec2 room = round.size;
    const bool alone = round.opponents == 0 && !round.scores;
    const float least = alone ? round.low_height : std::min(0.33f * room.x, 0.25f * room.y);
    const float height =
                    std::min(wells.own_height_for(alone ? room.x : room.x - COLUMN - PANEL_GAP), room.y - least - GAP),
                own = wells.own(height);
    const float head = room.x - round.corner, free = room.y - height - GAP;   // width of the row above the wells
    const float column = alone ? 0 : std::min(PANEL_WIDTH, room.x - own - PANEL_GAP);
    const float left = std::max(0.f, std::floor((room.x - own - (alone ? 0 : column + PANEL_GAP)) / 2));
    if (alone) numbers = {0, 0, head, std::min(free, 1.2f * round.low_height)};
    else if (round.scores || round.raid) opponents = {0, 0, head, free};
    else {
        const float n = float(round.opponents), wide = n * ((free - OTHERS_HEAD) * W / H + OTHERS_GAP);
        if (head - wide >= 150) {
            opponents = {0, 0, wide, free};
            attacks = {wide + PANEL_GAP, 0, head - wide - PANEL_GAP, free};
        } else {
            const float widest = head / n * H / W + OTHERS_HEAD + OTHERS_GAP,
                        row = std::min(widest, free - BELOW >= least ? free - BELOW : free);
            opponents = {0, 0, head, row};
            attacks = {0, row + PANEL_GAP, room.x, std::max(0.f, free - row - PANEL_GAP)};
        }
    }
    const float top = room.y - height;
    well = {left, top - wells.above, own, height + wells.above - wells.reach};
    if (!alone) numbers = {left + own + PANEL_GAP, top, column, height};
}

// The room to the right of the others' fields is for a thumb. Where it is wide enough, its upper part is for the
// attacks.
void RoundLayout::_place_on_its_side(const Round& round) {
    static constexpr float LEAST_WIDTH = 150, MOST_SCORES = 420;
    const Wells wells(std::max(round.opponents, 1), round.frame_k);
    const float height = round.size.y, own = wells.own(height), column = own + GAP, left = column + PANEL_WIDTH + GAP;
    const float free = round.size.x - round.corner - OTHERS_GAP / 2 - left,
                others = std::min(round.raid     ? free
                                  : round.scores ? MOST_SCORES
                                                 : wells.others(height),
                    free),
                right = left + others + GAP;
    well = {0, -wells.above, own, height + wells.above - wells.reach};
    opponents = Rect(left, 0, others, height).grown(OTHERS_GAP / 2);
    numbers = {column, 0, PANEL_WIDTH, height};
    if (round.scores) return;   // nobody attacks
    if (free - others >= LEAST_WIDTH + GAP) attacks = {right, 0, free - others - GAP, 0.42f * height};
    else if (height - round.numbers_height >= LEAST_ATTACKS + PANEL_GAP) {
        numbers.h = round.numbers_height;
        attacks = {column, numbers.h + PANEL_GAP, PANEL_WIDTH, height - numbers.h - PANEL_GAP};
    }
}

void RoundLayout::_place_around_stage(const Round& round) {
    const Wells wells(round.opponents, round.frame_k);
    const Vec2 room = round.size;
    const float n = round.opponents > 0 ? 2 : 1, corner = round.corner;
    tall = n == 2 && room.y > room.x;   // both wells below, numbers and stage above them
    const float widest = tall ? (room.x - GAP) / 2 : (room.x - corner - round.stage) / n - GAP;
    const float height =
                    std::min(tall ? room.y - round.low_height - LEAST_STAGE : room.y, wells.own_height_for(widest)),
                own = wells.own(height);
    const float top = tall ? room.y - height : (room.y - height) / 2, right = room.x - (top >= corner ? 0 : corner);
    const float left = tall ? (room.x - 2 * own - GAP) / 2 : 0;
    well = {left, top - wells.above, own, height + wells.above - wells.reach};
    if (n == 2) opponents = Rect(tall ? left + own + GAP : right - own, top, own, height).grown(OTHERS_GAP / 2);
    const float from = own + GAP, to = right - (n == 2 ? from : 0);
    const Rect middle = tall ? Rect{0, 0, room.x, top - wells.above} : Rect{from, top, to - from, height};
    numbers = {middle.x, middle.y, tall ? room.x - corner : middle.w, round.low_height};
    stage = {middle.x, numbers.bottom() + PANEL_GAP, middle.w,
        middle.bottom() - numbers.bottom() - (tall ? 2 : 1) * PANEL_GAP};
}

// Alone, the stage has the room above the well.
void RoundLayout::_place_stage_upright(Round round) {
    round.scores = round.opponents == 0;
    _place_upright(round);
    stage = std::exchange(round.scores ? opponents : attacks, {});
}

RoundLayout::RoundLayout(const Round& round) {
    const bool staged = round.stage > 0 && !round.watching;
    tall = round.phone == Round::upright;
    if (staged) tall ? _place_stage_upright(round) : _place_around_stage(round);
    else if (round.phone == Round::none) _place_on_desktop(round);
    else if (round.watching) _place_watched(round);
    else tall ? _place_upright(round) : _place_on_its_side(round);
}

void RoundLayout::_place_on_desktop(const Round& round) {
    const Wells wells(std::max(round.opponents, round.scores ? 1 : 0), round.frame_k);
    const bool alone = wells.count == 0;   // the own well and its panels stand in the middle
    const Vec2 room = round.size;
    const float across = room.x - PANEL_WIDTH - 2 * GAP;
    const auto tallest_within = [&](float width) {
        return std::min(room.y, std::max(wells.height_for(width), wells.own_height_for(OWN_SHARE * width)));
    };
    float beside = tallest_within(across), corner = 0;
    // The button in the corner doesn't fit above the wells, so it gets room beside them
    if ((room.y - beside) / 2 < round.corner + OTHERS_GAP / 2) {
        corner = round.corner + OTHERS_GAP / 2;
        beside = tallest_within(across - corner);
    }
    const float tallest = room.y - round.low_height - GAP,
                strip = alone ? 0 : std::clamp(wells.strip(tallest), 72.f, 0.3f * room.x);
    const float below = std::min(tallest, wells.own_height_for(room.x - GAP - strip));
    const float least = round.numbers_height + PANEL_GAP + LEAST_ATTACKS;
    // Only if the wells gain much by it: players come and go, and the wells would jump
    tall = beside < std::min(least, room.y - 1) || below > 1.1f * beside;
    if (round.watching) return _place_watched(round);

    const float height = std::max(60.f, tall ? below : beside), own = wells.own(height);
    const float left_over = (tall ? room.x - GAP : across - corner) - own,
                others = round.raid ? left_over : std::min(wells.others(height), left_over);
    const float panel =
        PANEL_WIDTH + (alone ? 0 : extra_width(room.x - own - others - PANEL_WIDTH - 2 * GAP - 2 * corner));
    const float width = own + (alone ? 0 : GAP + others) + (tall ? 0 : GAP + panel);
    const float left = std::min((room.x - width) / 2, room.x - width - (tall ? 0 : corner));
    const float top = (room.y - height - (tall ? round.low_height + GAP : 0)) / 2;
    const float wells_top = tall ? top + round.low_height + GAP : top;
    well = {left, wells_top - wells.above, own, height + wells.above - wells.reach};
    if (!alone) opponents = Rect(left + width - others, wells_top, others, height).grown(OTHERS_GAP / 2);
    if (tall) {
        const float right = std::min(left + width, top >= round.corner ? room.x : room.x - round.corner);
        numbers = {left, top, std::floor(0.7f * (right - left)), round.low_height};
        attacks = {numbers.right() + PANEL_GAP, top, right - numbers.right() - PANEL_GAP, round.low_height};
    } else {
        const float split = std::min(round.numbers_height, height);
        numbers = {left + own + GAP, top, panel, split};
        attacks = {numbers.x, top + split + PANEL_GAP, panel, std::max(0.f, height - split - PANEL_GAP)};
    }
}

void RoundLayout::_place_watched(const Round& round) {
    const Vec2 room = round.size - Vec2{tall ? 0 : round.corner, 0};
    if (round.stage > 0) opponents = {{}, room};   // the fighters stand between the fields
    else if (tall) {
        attacks = {0, 0, room.x - round.corner, round.low_height};
        opponents = {0, round.low_height + GAP, room.x, room.y - round.low_height - GAP};
    } else {
        attacks = {0, 0, PANEL_WIDTH, room.y};
        opponents = {PANEL_WIDTH + GAP, 0, room.x - PANEL_WIDTH - GAP, room.y};
    }
}

float RoundLayout::scale_for(Vec2 pixels) {
    const float unit = std::min(pixels.x / 1280, pixels.y / 860);
    if (unit <= 0) return 1;
    const float tall = pixels.y / unit / 1000, small = std::min({1.f, pixels.x / 1180, pixels.y / 690}) / unit;
    return std::clamp(std::max(tall, small), 1.f, 1.5f);
}
