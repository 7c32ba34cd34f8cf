// The tree, layout, drawing, presses and the focus.
#include "base/log.h"
#include "base/random.h"
#include "platform/controls/controls.h"
#include "platform/system/headless.h"
#include <filesystem>
#include <gtest/gtest.h>

namespace {
class Block : public Control {   // asks for a size and counts its draw callbacks
public:
    explicit Block(Vec2 size = {}) { set_min_size(size); }
    int draws = 0;
    std::function<void()> in_draw;

protected:
    void draw(Canvas& c) override {
        ++draws;
        c.fill({{}, size()}, {1, 0, 0});
        if (in_draw) in_draw();
    }
};
}

struct ControlTest : testing::Test, Headless {
    Control& root = scene.root();
    Event at(Event::Kind kind, Vec2 place, int finger = Event::MOUSE) {
        return {.kind = kind, .finger = finger, .at = place, .button = kind == Event::move ? 0 : 1};
    }
    void TearDown() override { EXPECT_EQ(log_warnings(), _warnings); }
    int _warnings = log_warnings();
};

// ---- The tree ----

// Fault: a row was freed at once, while its own handler still ran.
TEST_F(ControlTest, RemovesItselfInItsOwnHandler) {
    auto& list = root.add<Column>();
    std::string text = "row";
    auto& row = list.add<Button>(text);
    const Weak<Button> weak = row;
    int pressed = 0, later_calls = 0;
    after_ms(&row, 100, [&] { ++later_calls; });
    row.pressed.connect(&row, [&list, &pressed, text] {
        list.clear();
        pressed += int(text.size());   // what the handler holds is still there
    });
    frame();
    click(row);
    frame();
    EXPECT_EQ(pressed, 3);
    EXPECT_FALSE(weak);
    EXPECT_EQ(scene.pressed(), nullptr);
    EXPECT_EQ(list.child_count(), 0);
    advance_ms(200);
    EXPECT_EQ(later_calls, 0);
}
// Fault: a second part of one type took the place of the first, which its handlers still used.
TEST_F(ControlTest, AttachedPartsLiveAsLongAsTheControl) {
    struct Part {
        std::string word;
        int& ended;
        Part(std::string word, int& ended) : word(std::move(word)), ended(ended) {}
        ~Part() { ++ended; }
    };
    int ended = 0;
    auto& row = root.add<Column>();
    Part& first = row.attach<Part>("first", ended);
    row.attach<Part>("second", ended);
    EXPECT_EQ(ended, 0);
    EXPECT_EQ(first.word, "first");
    row.remove();
    frame();
    EXPECT_EQ(ended, 2);
}
TEST_F(ControlTest, MovedControlKeepsTextCaretAndFocus) {
    auto &here = root.add<Column>(), &there = root.add<Column>();
    there.add<Label>("first");
    auto& field = here.add<TextField>("hello");
    frame();
    field.take_focus();
    field.set_caret(2);
    frame();
    field.move_to(there, 0);
    frame();
    EXPECT_EQ(scene.focus(), &field);
    EXPECT_EQ(field.caret(), 2);
    EXPECT_EQ(field.index(), 0);
    EXPECT_EQ(there.find("nowhere"), nullptr);
    there.move_to(field);   // into itself: nothing happens
    EXPECT_EQ(there.parent(), &root);
}
TEST_F(ControlTest, TreeOutsideTheSceneIsMeasuredAndDropped) {
    frame();
    frame();
    const int64_t before = live_controls.last();
    {
        Column column(10);
        for (int i = 0; i < 3; ++i) column.add<Block>(Vec2{40, 20});
        column.children()[1]->set_visible(false);
        EXPECT_EQ(column.min_width(), 40);
        EXPECT_EQ(column.min_height(100), 50);
    }
    frame();
    EXPECT_LE(live_controls.last(), before + 1);
    EXPECT_EQ(loose_controls.last(), 0);
}

// ---- Layout ----

TEST_F(ControlTest, WeightsShareTheWholeLength) {
    struct {
        std::vector<float> least, weights, expected;
    } cases[] = {
        {{10, 10}, {0, 1}, {10, 280}},
        {{10, 10}, {1, 2}, {96.667f, 193.333f}},
        // The first one's share is below its minimum: the rest is shared again
        {{200, 10, 10}, {1, 1, 1}, {200, 40, 40}},
        {{200, 60, 10}, {1, 1, 1}, {200, 60, 20}},
    };
    for (const auto& [least, weights, expected] : cases) {
        root.clear();
        auto& row = root.add<Row>(10);
        row.set_rect({0, 0, 300, 50});
        for (size_t i = 0; i < least.size(); ++i) row.add<Block>(Vec2{least[i], 10}).expand(weights[i]);
        frame();
        for (size_t i = 0; i < least.size(); ++i) EXPECT_NEAR(row.child(int(i)).size().x, expected[i], 0.51f) << i;
        EXPECT_EQ(row.children().back()->rect().right(), 300);
    }
}
TEST_F(ControlTest, PlacesAndMargins) {
    auto& plain = root.add();
    plain.set_rect({100, 100, 200, 100});
    auto& corner = plain.add<Block>(Vec2{50, 20});
    corner.place(Align::end, Align::center);
    corner.set_margin(10);
    auto& half = plain.add<Block>();
    half.anchor({0.5f, 0, 0.5f, 1});
    int resizes = 0;
    half.resized.connect(&half, [&] { ++resizes; });
    frame();
    EXPECT_EQ(corner.rect(), Rect(140, 40, 50, 20));
    EXPECT_EQ(half.rect(), Rect(100, 0, 100, 100));
    EXPECT_EQ(half.rect_in(root), Rect(200, 100, 100, 100));
    frame();
    EXPECT_EQ(resizes, 1);
    plain.set_rect({0, 0, 300, 100});
    frame();
    EXPECT_EQ(resizes, 2);
    EXPECT_EQ(half.rect().w, 150);
}
TEST_F(ControlTest, WrappedTextGrowsDownInTheSameFrame) {
    auto& column = root.add<Column>();
    column.set_rect({0, 0, 120, 500});
    auto& words = column.add<Label>(std::string("one two three four five six seven"), Ink{14});
    words.set_overflow(Overflow::wrap);
    auto& below = column.add<Block>(Vec2{10, 10});
    frame();
    EXPECT_GT(words.size().y, 30);
    EXPECT_EQ(below.rect().y, words.size().y);
    words.set_text(std::string("one"));
    frame();
    EXPECT_LT(words.size().y, 30);
    EXPECT_EQ(below.rect().y, words.size().y);
}
// Fault: the width was rounded down after measuring, so that a line broke when it was drawn again, and ran into the next.
TEST_F(ControlTest, DrawnTextHasNoMoreLinesThanWereMeasured) {
    auto& row = root.add<Row>();
    row.add().expand();
    auto& words = row.add<Label>(Text(), Ink{14});
    words.set_overflow(Overflow::wrap);
    words.set_align(Align::start, Align::start);
    words.expand();
    row.add().expand();
    const int line = int(default_font.height(14)) + 1;
    int whole = 0;
    for (std::string text = "to be"; text.size() < 30; text += " m") {
        words.set_text(text);
        const float width = 3 * std::floor(default_font.width(text, 14) - 0.6f) + 2;   // a third of it is rounded down
        if (row.min_height(width) > float(line)) continue;
        ++whole;
        row.set_rect({0.f, 0.f, width, 100.f});
        frame();
        words.min_height(20);   // a parent tries another width
        words.redraw();
        frame();
        const auto drawn = [&](int y) { return picture().part(0, y, int(width), line).rgba; };
        EXPECT_TRUE(drawn(line) == drawn(3 * line)) << "below the first line of: " << text;
    }
    EXPECT_GT(whole, 3);
}
TEST_F(ControlTest, FlowAndGrid) {
    auto& flow = root.add<Flow>(Vec2{10, 5}, Align::center);
    flow.set_rect({0, 0, 100, 200});
    for (int i = 0; i < 3; ++i) flow.add<Block>(Vec2{40, 20});
    auto& grid = root.add<Grid>(2, Vec2{10, 10});
    grid.set_rect({0, 300, 200, 100});
    for (int i = 0; i < 3; ++i) grid.add<Block>(Vec2{float(20 + 10 * i), 20});
    grid.child(1).expand();
    frame();
    EXPECT_EQ(flow.child(1).rect(), Rect(55, 0, 40, 20));
    EXPECT_EQ(flow.child(2).rect(), Rect(30, 25, 40, 20));
    EXPECT_EQ(grid.child(1).rect(), Rect(50, 0, 150, 20));
    EXPECT_EQ(grid.child(2).rect(), Rect(0, 30, 40, 20));
}
TEST_F(ControlTest, PhonesAreTurned) {
    auto& strip = root.add<Strip>(Strip::across, 10);
    strip.set_rect({0, 0, 210, 90});
    strip.add<Block>(Vec2{40, 20}).expand();
    strip.add<Block>(Vec2{50, 20});
    auto& grid = root.add<Grid>(2, Vec2{10, 10});
    grid.set_rect({0, 100, 210, 90});
    for (int i = 0; i < 3; ++i) grid.add<Block>(Vec2{40, 20}).expand();
    grid.grow_rows(true);
    auto& text = root.add<Block>(Vec2{40, 20});
    text.set_rect({0, 200, 210, 20});
    text.set_max_width(100);
    frame();
    EXPECT_EQ(strip.child(0).rect(), Rect(0, 0, 150, 90));
    EXPECT_EQ(grid.child(2).rect(), Rect(0, 50, 100, 40));
    EXPECT_EQ(text.rect(), Rect(55, 200, 100, 20));
    strip.set_way(Strip::down);
    grid.set_columns(3);
    text.set_max_width(10);   // what is inside still fits
    frame();
    EXPECT_EQ(strip.child(0).rect(), Rect(0, 0, 210, 60));
    EXPECT_EQ(strip.child(1).rect(), Rect(0, 70, 210, 20));
    EXPECT_EQ(grid.child(2).rect().size(), (Vec2{grid.child(0).size().x, 90}));
    EXPECT_EQ(text.size().x, 40);
}
TEST_F(ControlTest, SignsFollowTheirButton) {
    Look look;
    look.normal.text = Color{1, 0, 0};
    look.disabled.text = Color{0, 1, 0};
    auto& button = root.add<Button>();
    button.set_rect({0, 0, 60, 30});
    button.set_look(look);
    Color seen;
    Rect place;
    button.set_sign([&](Canvas&, Rect r, Color c) { place = r, seen = c; }, {20, 10});
    EXPECT_EQ(button.min_width(), 20);
    frame();
    EXPECT_EQ(place, Rect(20, 10, 20, 10));
    EXPECT_EQ(seen, (Color{1, 0, 0}));
    button.set_disabled(true);
    frame();
    EXPECT_EQ(seen, (Color{0, 1, 0}));
}
TEST_F(ControlTest, SplitKeepsMinimumsAndTheGivenOffset) {
    auto& split = root.add<Split>();
    split.set_rect({0, 0, 212, 50});
    auto &left = split.add<Block>(Vec2{60, 10}), &right = split.add<Block>(Vec2{60, 10});
    split.set_offset(-90);
    frame();
    EXPECT_EQ(left.size().x, 60);
    EXPECT_EQ(split.offset(), -90);
    drag({66, 25}, {96, 25});
    frame();
    EXPECT_EQ(left.size().x, 90);
    EXPECT_EQ(right.rect(), Rect(102, 0, 110, 50));
    EXPECT_EQ(split.offset(), -10);
}
TEST_F(ControlTest, HiddenAndShownAreToldAfterLayout) {
    auto& page = root.add();
    auto& inside = page.add<Block>();
    std::string told;
    inside.shown_changed.connect(&inside, [&] { told += inside.shown() ? "+" : "-"; });
    frame();
    page.set_visible(false);
    page.set_visible(true);   // never gone
    frame();
    page.set_visible(false);
    frame();
    EXPECT_EQ(told, "+-");
}

// ---- Drawing ----

TEST_F(ControlTest, OnlyChangesDraw) {
    set_painting(true);
    auto& row = root.add<Row>();
    auto &first = row.add<Block>(Vec2{50, 50}), &second = row.add<Block>(Vec2{50, 50});
    row.add<Button>("still");
    frame();
    frame();
    EXPECT_EQ(draw_callbacks.last(), 0);
    EXPECT_EQ(draw_calls.last(), 0);   // nothing was composed
    first.redraw();
    second.set_tint({1, 0, 0});   // composed anew, but not drawn
    second.set_shift({5, 5});
    frame();
    EXPECT_EQ(draw_callbacks.last(), 1);
    EXPECT_GT(draw_calls.last(), 0);
    EXPECT_EQ(first.draws, 2);
    row.set_visible(false);
    first.redraw();
    frame();
    EXPECT_EQ(first.draws, 2);
    row.set_visible(true);
    frame();
    EXPECT_EQ(first.draws, 3);
    EXPECT_EQ(second.draws, 1);
}
// Fault: labels placed by a parent's draw callback showed one frame late, or drew for ever.
TEST_F(ControlTest, DrawCallbacksPlaceAndRelabelChildren) {
    auto& parent = root.add<Block>();
    auto& button = parent.add<Button>("?");
    parent.in_draw = [&] {
        button.set_rect({30, 40, 100, 30});
        button.set_text(std::string("now"));
        button.set_visible(false);
        button.set_visible(true);
    };
    frame();
    EXPECT_EQ(button.rect(), Rect(30, 40, 100, 30));
    EXPECT_EQ(parent.draws, 1);
    advance_ms(100);
    EXPECT_EQ(parent.draws, 1);
    EXPECT_EQ(draw_callbacks.last(), 0);
}
TEST_F(ControlTest, LevelsAndClips) {
    const auto colored = [](Control& in, Color color, Rect rect) -> Control& {
        auto& box = in.add<Panel>(Box{.fill = color});
        box.set_rect(rect);
        return box;
    };
    Control &low = colored(root, {1, 0, 0}, {0, 0, 100, 100}), &high = colored(root, {0, 1, 0}, {50, 0, 100, 100});
    colored(low, {0, 0, 1}, {60, 0, 30, 30}).set_level(1);      // over its parent's siblings too
    colored(high, {1, 1, 1}, {80, 80, 40, 40}).set_level(-1);   // behind its own parent
    low.set_clip(true);
    colored(low, {1, 1, 0}, {-20, 90, 40, 40});
    frame();
    const Pixels picture = this->picture();
    EXPECT_EQ(picture.at(70, 10), (Color{0, 0, 1}));
    EXPECT_EQ(picture.at(70, 60), (Color{0, 1, 0}));
    EXPECT_EQ(picture.at(140, 90), (Color{0, 1, 0}));
    EXPECT_EQ(picture.at(160, 110), (Color{1, 1, 1}));
    EXPECT_EQ(picture.at(10, 95), (Color{1, 1, 0}));
    EXPECT_NE(picture.at(10, 110), (Color{1, 1, 0}));
}
TEST_F(ControlTest, FadesBeginAtThePresentValueAndReplaceEachOther) {
    auto& box = root.add<Panel>(Box{.fill = {1, 1, 1}});
    box.set_rect({0, 0, 50, 50});
    box.fade_to(0, 1000);
    advance_ms(500);
    box.fade_to(1, 1000);
    advance_ms(500);
    EXPECT_NEAR(picture().at(10, 10).r, 0.75f, 0.03f);
    box.fade_to(0, 0);   // at once
    frame();
    EXPECT_EQ(picture().at(10, 10).r, 0);
}

TEST_F(ControlTest, TargetsPaintTreesAndLeaveTheScreenAsItWas) {
    auto& card = root.add<Panel>(Box{.fill = {1, 0, 0}, .inner = 10});
    card.set_rect({0, 0, 50, 50});
    card.add<Panel>(Box{.fill = {0, 1, 0}});
    frame();
    Target target(1);
    target.paint({200, 100}, card);
    EXPECT_EQ(target.pixels().width, 200);
    EXPECT_EQ(target.pixels().at(150, 80), (Color{0, 1, 0}));
    EXPECT_EQ(target.pixels().at(195, 50), (Color{1, 0, 0}));
    frame();
    EXPECT_EQ(card.size(), (Vec2{50, 50}));
    EXPECT_EQ(picture().at(25, 25), (Color{0, 1, 0}));
    EXPECT_EQ(picture().at(45, 25), (Color{1, 0, 0}));
    EXPECT_EQ(picture().at(60, 25), (Color{0, 0, 0}));
    frame();
    EXPECT_EQ(draw_callbacks.last(), 0);
}
TEST_F(ControlTest, ContentScaleChangesTheSizeAtOnce) {
    auto& page = root.add<Block>();
    int resizes = 0;
    scene.resized.connect(&page, [&] { ++resizes; });
    frame();
    const int before = resizes;
    scene.set_content_scale(2);
    EXPECT_EQ(scene.size(), (Vec2{640, 430}));
    EXPECT_EQ(scene.density(), 2);
    scene.set_content_scale(1.6f);
    frame();
    EXPECT_EQ(page.size(), (Vec2{800, 537.5f}));
    EXPECT_EQ(resizes, before + 1);
}
TEST_F(ControlTest, VideosShowAndFinish) {
    auto& video = root.add<Video>();
    int finished = 0;
    video.finished.connect(&video, [&] {
        if (++finished == 1) video.play("tests/platform/data/missing.ogv");
    });
    frame();
    video.play(std::filesystem::absolute("tests/platform/data/clip.ogv").string());
    int pictures = 0;
    for (int i = 0; i < 900 && finished < 2; ++i) {
        frame();
        if (i % 15 != 0 || finished) continue;
        const Pixels shown = picture();
        pictures += shown.at(640, 430).r + shown.at(500, 300).g + shown.at(700, 500).b > 0.1f;
    }
    EXPECT_GT(pictures, 1);
    EXPECT_EQ(finished, 2);
}

// ---- The pointer ----

TEST_F(ControlTest, PressIsCapturedUntilTheRelease) {
    auto& pad = root.add<Panel>();
    pad.set_rect({100, 100, 50, 50});
    std::string heard;
    Vec2 last;
    pad.input.connect(&pad, [&](Event& e) {
        heard += e.kind == Event::press ? "p" : e.kind == Event::move ? "m" : e.kind == Event::release ? "r" : "c";
        last = e.at;
    });
    frame();
    send(at(Event::press, {110, 110}));
    send(at(Event::move, {10, 10}));
    send(at(Event::release, {300, 110}));
    send(at(Event::move, {300, 110}));
    frame();
    EXPECT_EQ(heard, "pmr");
    EXPECT_EQ(last, (Vec2{200, 10}));
    heard.clear();
    send(at(Event::press, {110, 110}, 1));   // two players share one screen
    send(at(Event::press, {120, 110}, 2));
    frame();
    scene.cancel_press();
    send(at(Event::release, {110, 110}, 1));
    send(at(Event::release, {110, 110}, 2));
    frame();
    EXPECT_EQ(heard, "ppcc");
}
TEST_F(ControlTest, ButtonsPressOnReleaseInside) {
    auto& button = root.add<Button>("x");
    button.set_rect({0, 0, 50, 50});
    int pressed = 0, down = 0, up = 0;
    button.pressed.connect(&button, [&] { ++pressed; });
    button.went_down.connect(&button, [&] { ++down; });
    button.went_up.connect(&button, [&] { ++up; });
    frame();
    drag({10, 10}, {200, 10});
    frame();
    EXPECT_EQ(pressed, 0);
    click(button);
    press("ui_accept");   // the click gave it the focus
    frame();
    EXPECT_EQ(pressed, 2);
    EXPECT_EQ(down, 3);
    EXPECT_EQ(up, 3);
    send(at(Event::press, {10, 10}));
    frame();
    button.set_visible(false);   // hidden under the finger
    frame();
    button.set_visible(true);
    send(at(Event::release, {10, 10}));
    frame();
    EXPECT_EQ(pressed, 2);
    EXPECT_EQ(up, 4);
    EXPECT_FALSE(button.down());
}
// A finger is wider than small buttons are: what lies beside one counts as on it, but not what can be pressed itself.
TEST_F(ControlTest, FingersReachSmallButtons) {
    std::string pressed;
    const auto add = [&pressed](Control& to, const std::string& name, Rect place) -> Button& {
        auto& button = to.add<Button>();
        button.set_rect(place);
        button.pressed.connect(&button, [&pressed, name] { pressed += name; });
        return button;
    };
    auto& panel = root.add();
    Button& row = add(panel, "row ", {0, 0, 400, 100});
    add(row, "close ", {340, 40, 20, 20});
    add(panel, "wide ", {0, 100, 200, 50});
    add(panel, "small ", {202, 110, 30, 30});
    auto& surface = panel.add();
    surface.set_rect({0, 200, 400, 200});
    surface.set_pointer(Pointer::stop);
    surface.input.connect(
        &surface, [&pressed](const Event& e) { pressed += e.kind == Event::release ? "gesture " : ""; });
    add(surface, "title ", {100, 100, 100, 16});
    frame();
    const struct {
        const char* what;
        Vec2 place;
        int finger;
        const char* hears;
    } cases[] = {
        {"beside the sign in a row", {332, 33}, 1, "close "},
        {"farther away", {325, 33}, 1, "row "},
        {"a mouse is exact", {332, 33}, Event::MOUSE, "row "},
        {"below a small one", {220, 144}, 1, "small "},
        {"on its neighbour", {197, 125}, 1, "wide "},
        {"a gesture beside a title", {150, 295}, 1, "gesture "},
        {"the title itself", {150, 305}, 1, "title "},
    };
    for (const auto& [what, place, finger, hears] : cases) {
        pressed.clear();
        send(at(Event::press, place, finger));
        send(at(Event::move, place + Vec2{1, 0}, finger));
        send(at(Event::release, place + Vec2{1, 0}, finger));
        frame();
        EXPECT_EQ(pressed, hears) << what;
    }
}
TEST_F(ControlTest, PickingFollowsWhatIsDrawnOnTop) {
    auto &below = root.add<Button>("below"), &above = root.add<Button>("above");
    below.set_rect({0, 0, 200, 50});
    above.set_rect({100, 0, 100, 50});
    auto& label = above.add<Row>();
    label.add<Label>("lets the pointer through");
    frame();
    const auto under = [&](Vec2 place) {
        send(at(Event::move, place));
        frame();
        return scene.hovered();
    };
    EXPECT_EQ(under({150, 20}), &above);
    below.set_level(1);
    EXPECT_EQ(under({150, 21}), &below);
    below.set_level(0);
    above.set_turn(TAU / 4);   // stands upright now, about its middle at 150, 25
    EXPECT_EQ(under({110, 25}), &below);
    EXPECT_EQ(under({150, 70}), &above);
    above.set_pointer(Pointer::ignore);
    EXPECT_EQ(under({150, 20}), &below);
}
TEST_F(ControlTest, LeftComesBeforeEntered) {
    auto& row = root.add<Row>();
    row.set_rect({0, 0, 200, 50});
    std::string told;
    for (const char* name : {"a", "b"}) {
        auto& button = row.add<Button>(std::string(name));
        button.expand();
        button.entered.connect(&button, [&told, name] { told += std::string("+") + name; });
        button.left.connect(&button, [&told, name] { told += std::string("-") + name; });
    }
    row.entered.connect(&row, [&] { told += "+row"; });
    frame();
    send(at(Event::move, {10, 10}));
    send(at(Event::move, {150, 10}));
    frame();
    row.children()[1]->set_shift({0, 300});   // moves away under the resting mouse
    frame();
    EXPECT_EQ(told, "+row+a-a+b-b");
}
TEST_F(ControlTest, EventsPassThreeStages) {
    auto& page = root.add();
    auto& button = page.add<Button>("x");
    auto& other = root.add();
    std::string told;
    const auto note = [&](Control& c, const char* name) {
        c.first_look.connect(&c, [&told, name](Event& e) {
            if (e.kind == Event::key_down) told += name;
        });
        c.fallback.connect(&c, [&told, name](Event& e) {
            if (e.kind == Event::key_down) told += std::string(name) + "'";
        });
    };
    note(page, "page ");
    note(button, "button ");
    note(other, "other ");
    frame();
    hold(Key('q'));
    frame();
    EXPECT_EQ(told, "other button page other 'button 'page '");
    told.clear();
    other.first_look.connect(&other, [](Event& e) { e.used = true; });
    hold(Key('q'));
    frame();
    EXPECT_EQ(told, "other ");
}
TEST_F(ControlTest, TooltipsWaitAndFollowTheirText) {
    auto& button = root.add<Button>("x");
    button.set_rect({0, 0, 50, 50});
    button.set_tooltip("two\nlines");
    frame();
    const auto shown = [&] {
        std::string text;
        root.walk([&](Control& c) {
            if (auto* label = dynamic_cast<Label*>(&c)) text = label->text();
            return true;
        });
        return text;
    };
    send(at(Event::move, {10, 10}));
    advance_ms(300);
    EXPECT_EQ(shown(), "");
    advance_ms(400);
    EXPECT_EQ(shown(), "two\nlines");
    button.set_tooltip(std::string("changed"));
    frame();
    EXPECT_EQ(shown(), "changed");
    send(at(Event::move, {300, 300}));
    frame();
    EXPECT_EQ(shown(), "");

    auto& list = root.add<Choice>(std::vector<Item>{{"one"}, {"two"}});
    list.set_rect({100, 0, 50, 50});
    list.set_tooltip("list");
    frame();
    send(at(Event::move, {110, 10}));
    advance_ms(700);
    EXPECT_EQ(shown(), "list");
    send(at(Event::press, {110, 10}));
    frame();
    EXPECT_EQ(shown(), "");
    send(at(Event::release, {110, 10}));
    advance_ms(700);
    EXPECT_EQ(shown(), "") << "the open list covers it";
}

// ---- Keys and focus ----

TEST_F(ControlTest, FocusGoesToTheBestNeighbour) {
    struct {
        const char* name;
        Rect rect;
    } places[] = {{"start", {0, 0, 50, 30}}, {"same row", {200, 0, 50, 30}}, {"nearer", {60, 80, 50, 30}},
        {"below", {0, 300, 50, 30}}};
    for (auto [name, rect] : places) {
        auto& button = root.add<Button>(std::string(name));
        button.name = name;
        button.set_rect(rect);
    }
    root.add<Button>("disabled").set_disabled(true);
    frame();
    root.find("start")->take_focus();
    struct {
        Key key;
        const char* to;
    } steps[] = {{Key::right, "same row"}, {Key::right, "same row"}, {Key::left, "start"}, {Key::down, "nearer"},
        {Key::left, "start"}, {Key::tab, "same row"}};
    for (auto [key, to] : steps) {
        press(key);
        frame();
        ASSERT_EQ(scene.focus()->name, to);
    }
    EXPECT_TRUE(scene.focus()->shows_focus());
    click(Vec2{900, 700});
    frame();
    EXPECT_FALSE(scene.focus()->shows_focus());
    send({.kind = Event::pad_axis, .axis = Pad::left_x, .value = -0.7f});
    send({.kind = Event::pad_axis, .axis = Pad::left_x, .value = -1});   // one step, until the stick comes back
    frame();
    EXPECT_EQ(scene.focus()->name, "start");
}
TEST_F(ControlTest, ModalControlsKeepTheFocusAndGiveItBack) {
    auto &button = root.add<Button>("behind"), &other = root.add<Button>("other");
    frame();
    button.take_focus();
    auto& dialog = root.add<Panel>();
    dialog.set_modal(true);
    dialog.add<Button>("inside");
    frame();
    EXPECT_EQ(scene.focus(), nullptr);
    EXPECT_EQ(scene.modal(), &dialog);
    press(Key::tab);
    frame();
    EXPECT_EQ(scene.focus(), &dialog.child(0));
    press(Key::tab);
    other.take_focus();   // waits for its turn
    frame();
    EXPECT_EQ(scene.focus(), &dialog.child(0));
    dialog.remove();
    frame();
    EXPECT_EQ(scene.focus(), &other);
    other.set_visible(false);
    frame();
    EXPECT_EQ(scene.focus(), nullptr);
}
// Fault: a pop-up that made room for another one for a while no longer knew where the focus had stood before.
TEST_F(ControlTest, AHiddenModalControlStillGivesTheFocusBack) {
    auto& button = root.add<Button>("behind");
    frame();
    button.take_focus();
    auto& dialog = root.add<Panel>();
    dialog.set_modal(true);
    frame();
    for (const bool shown : {false, true}) {
        dialog.set_visible(shown);
        frame();
        EXPECT_EQ(scene.focus() == &button, !shown);
    }
    dialog.remove();
    frame();
    EXPECT_EQ(scene.focus(), &button);
}
TEST_F(ControlTest, AHeldPadGoesOnStepping) {
    auto& rows = root.add<Column>();
    for (int i = 0; i < 9; ++i) rows.add<Button>(std::to_string(i));
    frame();
    rows.child(0).take_focus();
    const auto at = [] { return scene.focus() ? scene.focus()->index() : -1; };
    send({.kind = Event::pad_down, .button = Pad::down});
    advance_ms(300);
    EXPECT_EQ(at(), 1);
    advance_ms(300);   // after 350, 460 and 570 ms
    EXPECT_EQ(at(), 4);
    send({.kind = Event::pad_up, .button = Pad::down});
    advance_ms(500);
    EXPECT_EQ(at(), 4);
    send({.kind = Event::pad_axis, .axis = Pad::left_y, .value = 0.9f});
    advance_ms(400);
    EXPECT_EQ(at(), 6);
    send({.kind = Event::pad_axis, .axis = Pad::left_y, .value = 0});
    advance_ms(500);
    EXPECT_EQ(at(), 6);
}
TEST_F(ControlTest, AHeldKeyIsOnePress) {
    std::string heard;
    root.first_look.connect(&root, [&heard](Event& e) {
        for (const auto& [sign, is] :
            {std::pair{'p', e.presses("ui_accept")}, {'.', e.repeats("ui_accept")}, {'r', e.releases("ui_accept")}})
            if (is) heard += sign;
    });
    hold(Key::enter);
    for (int i = 0; i < 3; ++i) send({.kind = Event::key_down, .key = Key::enter, .repeat = true});
    release(Key::enter);
    frame();
    EXPECT_EQ(heard, "p...r");
}
// Who plays or writes as a card opens by itself goes on for a moment. Then the card hears each press, at any pace.
TEST_F(ControlTest, WhatComesByItselfHearsPressesOnceItIsSeen) {
    auto& field = root.add<TextField>();
    const auto key = [this](Key code, bool repeat = false) {
        return [this, code, repeat] { send({.kind = Event::key_down, .key = code, .repeat = repeat}); };
    };
    const auto click_there = [this] { click({100, 100}); };
    const struct {
        const char* what;
        bool writes;
        std::function<void()> before, after;
        int every_ms, first_ms;   // first_ms: when the first press is heard; -1: never
    } cases[] = {{"a new key", false, [] {}, key(Key::enter), 300, 1200},
        {"a hammered one", false, key(Key::space), key(Key::space), 70, 1050},
        {"a slow one", false, key(Key::space), key(Key::space), 700, 1400},
        {"a held one", false, key(Key::space), key(Key::space, true), 100, -1},
        {"the rest of a line", true, key(Key('a')), key(Key('b')), 400, -1},
        {"an answer after a line", true, key(Key('a')), key(Key::space), 300, 1200},
        {"a click", false, click_there, click_there, 350, 1050}};
    for (const auto& [what, writes, before, after, every_ms, first_ms] : cases) {
        if (writes) field.take_focus();
        before();
        frame();
        auto& card = root.add<Panel>();
        card.set_modal(true);
        card.set_pointer(Pointer::stop);
        int heard = 0;
        card.first_look.connect(
            &card, [&heard](const Event& e) { heard += e.kind == Event::press || e.kind == Event::key_down; });
        scene.came_by_itself(card);
        int ms = 0;
        while (heard == 0 && ms < 5000) {
            advance_ms(every_ms - 1);   // an event comes with the next frame
            ms += every_ms;
            after();
            advance_ms(1);
        }
        EXPECT_EQ(heard > 0 ? ms : -1, first_ms) << what;
        card.remove();
        field.drop_focus();
        frame();
    }
}
// Faults: what came beneath a dialog made the dialog deaf; and what had gone left the others deaf.
TEST_F(ControlTest, WhatComesByItselfStopsNoPressesForOthers) {
    int pressed = 0;
    const auto open = [&](bool by_itself) -> Control& {
        auto& button = root.add<Button>("a dialog");
        button.set_modal(true);
        button.pressed.connect(&button, [&pressed] { ++pressed; });
        if (by_itself) scene.came_by_itself(button);
        frame();
        button.take_focus();
        return button;
    };
    const auto presses = [&] {
        pressed = 0;
        press(Key::enter);
        frame();
        return pressed;
    };
    auto& beneath = root.add();
    open(false);
    scene.came_by_itself(beneath);
    EXPECT_EQ(presses(), 1);
    auto& above = open(true);
    EXPECT_EQ(presses(), 0);
    above.remove();
    frame();
    EXPECT_EQ(presses(), 1);
}
// Back in a row, the focus stands on the control that had it last, not on the nearest one.
TEST_F(ControlTest, GroupsKnowWhereTheFocusWas) {
    auto& rows = root.add<Column>();
    auto &above = rows.add<Row>(), &below = rows.add<Row>();
    for (Row* row : {&above, &below}) row->set_focus_group();
    for (int i = 0; i < 3; ++i) above.add<Button>("a button");
    below.add<Button>("x");
    frame();
    above.child(2).take_focus();
    frame();
    for (const Control* to : {&below.child(0), &above.child(2)}) {
        press(to == &below.child(0) ? Key::down : Key::up);
        frame();
        EXPECT_EQ(scene.focus(), to);
    }
}
TEST_F(ControlTest, HeldAsksTheDevices) {
    bindings["drop"] = {{Input::place, int(Key('x'))}, {Input::pad_axis, Pad::left_y, 1}};
    int taps = 0;
    each_frame(&root, [&](float) { taps += held("drop"); });
    root.first_look.connect(&root, [](Event& e) { e.used = true; });
    press(Key('x'));   // down and up within one frame
    frame();
    frame();
    EXPECT_EQ(taps, 1);
    send({.kind = Event::pad_axis, .axis = Pad::left_y, .value = 0.6f});
    frame();
    frame();
    EXPECT_EQ(taps, 3);
    bindings.erase("drop");
}

// ---- Toggles, lists, sliders ----

TEST_F(ControlTest, GroupsHaveOneToggleOn) {
    auto& row = root.add<Row>();
    std::string told;
    Toggle* tabs[3];
    for (int i = 0; i < 3; ++i) {
        tabs[i] = &row.add<Toggle>(fmt("%d", i));
        tabs[i]->set_group(&row);
        tabs[i]->toggled.connect(&row, [&told, i](bool on) { told += fmt(on ? "+%d" : "-%d", i); });
    }
    tabs[0]->set_on(true);   // silent
    tabs[1]->press();
    tabs[1]->press();   // stays on
    EXPECT_EQ(told, "-0+1");
    tabs[2]->set_on(true);
    EXPECT_EQ(told, "-0+1");
    EXPECT_FALSE(tabs[1]->on());
}
TEST_F(ControlTest, ListsOpenBelowOrAboveAndCloseAlone) {
    std::vector<Item> items;
    for (int i = 0; i < 28; ++i) items.push_back({fmt("item %d", i)});
    auto& choice = root.add<Choice>(items);
    choice.set_rect({100, 700, 150, 30});
    choice.set_picked(20);
    int chosen = -1, fallbacks = 0;
    choice.chosen.connect(&choice, [&](int item) { chosen = item; });
    root.fallback.connect(&root, [&](Event& e) { fallbacks += e.presses("ui_cancel"); });
    frame();
    click(choice);
    frame();
    frame();
    Control* const menu = scene.modal();
    ASSERT_NE(menu, nullptr);
    const Rect list = menu->child(0).rect_in(root);
    EXPECT_EQ(list.bottom(), 696);   // more room above
    EXPECT_GE(list.y, 0);
    EXPECT_GE(list.w, 150);
    press(Key::down);
    press(Key::enter);
    frame();
    EXPECT_EQ(chosen, 21);
    EXPECT_EQ(choice.text(), "item 21");
    EXPECT_EQ(scene.modal(), nullptr);
    choice.open();
    frame();
    press(Key::escape);
    frame();
    EXPECT_EQ(scene.modal(), nullptr);
    EXPECT_EQ(fallbacks, 0);
    choice.open();
    frame();
    click(Vec2{900, 100});   // beside it
    frame();
    EXPECT_EQ(scene.modal(), nullptr);
    EXPECT_EQ(chosen, 21);
}
TEST_F(ControlTest, SlidersStepAndSettle) {
    auto& slider = root.add<Slider>(0.f, 100.f, 5.f, 50.f);
    slider.set_rect({0, 0, 218, 22});
    std::string told;
    slider.changed.connect(&slider, [&](int value) { told += fmt("%d ", value); });
    slider.settled.connect(&slider, [&] { told += "! "; });
    frame();
    slider.set_value(52);
    EXPECT_EQ(slider.value(), 50);
    slider.take_focus();
    press(Key::right);
    frame();
    send(at(Event::press, {9 + 20, 11}));
    send(at(Event::move, {9 + 22, 11}));
    send(at(Event::move, {-500, 11}));
    send(at(Event::release, {-500, 11}));
    frame();
    EXPECT_EQ(told, "55 ! 10 0 ! ");
}

// Fault: what a handler removed, moved or rebuilt was still used by the event, the layout or the drawing that called
// it.
TEST_F(ControlTest, SurvivesWhateverHandlersDo) {
    resize({320, 215});   // a quick painter
    Random random(7);
    const auto below = [&](int count) { return random.range(0, count - 1); };
    std::vector<Weak<Control>> all{root};
    const auto any = [&]() -> Control& {
        std::erase_if(all, [](const Weak<Control>& c) { return !c; });
        return *all[size_t(below(int(all.size())))];
    };
    std::function<void(int)> act = [&](int depth) {
        Control& c = any();
        Control* made = nullptr;
        switch (below(23)) {
            case 0:
            case 1:
                if (&c != &root) c.remove();
                return;
            case 2:
                if (all.size() > 60) c.clear();
                return;
            case 3: return c.move_to(any(), below(3) - 1);
            case 4: return c.set_visible(below(3) > 0 || &c == &root);
            case 5: return c.take_focus();
            case 6: return c.set_modal(&c != &root && below(4) == 0);
            case 7: return c.set_level(below(4) - 1);
            case 8: return c.set_rect(Rect(float(below(900)), float(below(600)), float(below(300)), float(below(300))));
            case 9: return scene.cancel_press();
            case 10: made = &c.add<Row>(4.f); break;
            case 11: made = &c.add<Column>(4.f); break;
            case 12: made = &c.add<Button>(fmt("button %d", below(99))); break;
            case 13: made = &c.add<Choice>(std::vector<Item>{{"one"}, {"two"}}); break;
            case 14: made = &c.add<TextField>("text", 1 + below(2)); break;
            case 15: made = &c.add<Slider>(0.f, 9.f, 1.f, 4.f); break;
            case 16: made = &c.add<ScrollArea>(ScrollArea::Way(below(3))); break;
            case 17: made = &c.add<RichText>(Markup{"[wave]a[/wave] [link=1]link[/link] and words that wrap"}); break;
            case 18: made = &c.add<Split>(); break;
            case 19: return open_menu(c, {{"first"}, {"second"}}, {&c, [&] { act(1); }});
            default: made = &c.add<Panel>(); break;
        }
        made->set_tooltip("tip");
        all.push_back(*made);
        const auto acts = [&act, &below, depth, one_in = 2 + below(40)] {
            if (below(one_in) == 0) act(depth + 1);
        };
        made->input.connect(made, acts);
        made->entered.connect(made, acts);
        made->left.connect(made, acts);
        made->focused.connect(made, acts);
        made->unfocused.connect(made, acts);
        made->resized.connect(made, acts);
        made->shown_changed.connect(made, acts);
        if (auto* button = dynamic_cast<Button*>(made))
            button->pressed.connect(made, acts), button->went_up.connect(made, acts);
        if (auto* text = dynamic_cast<RichText*>(made)) text->link_hovered.connect(made, acts);
        if (auto* slider = dynamic_cast<Slider*>(made)) slider->changed.connect(made, acts);
        if (auto* area = dynamic_cast<ScrollArea*>(made)) area->moved.connect(made, acts);
    };
    constexpr Event::Kind POINTER[] = {
        Event::press, Event::press, Event::move, Event::move, Event::move, Event::release, Event::wheel, Event::cancel};
    constexpr Key KEYS[] = {
        Key::tab, Key::enter, Key::up, Key::down, Key::left, Key::right, Key::escape, Key::backspace, Key::page_down};
    for (int i = 0; i < 4000; ++i) {
        if (below(2)) act(0);
        Event e = at(POINTER[below(8)], {float(below(1280)), float(below(860))}, below(2) ? Event::MOUSE : below(2));
        e.moved = Vec2{float(below(40) - 20), float(below(40) - 20)};
        send(e);
        if (below(3) == 0) press(KEYS[below(9)]);
        if (below(9) == 0) type("ä👍🏽");
        if (i % 3 == 0) frame();
    }
    _warnings = log_warnings();   // handlers that resize what resized them may well keep the layout busy
}
