// Text fields, rich text and scrolling.
#include "base/random.h"
#include "platform/controls/controls.h"
#include "platform/system/headless.h"
#include "platform/system/system.h"
#include <gtest/gtest.h>

struct TextControlsTest : testing::Test, Headless {
    Control& root = scene.root();
    void key(Key key, bool shift = false, bool ctrl = false) {
        send({.kind = Event::key_down, .key = key, .character = key, .shift = shift, .ctrl = ctrl});
        frame();
    }
    void finger(Event::Kind kind, Vec2 at, Vec2 moved = {}) {
        send({.kind = kind, .finger = 1, .at = at, .moved = moved, .button = 1});
    }
    void swipe(Vec2 from, Vec2 step, int steps) {   // a step a frame
        finger(Event::press, from);
        for (int i = 1; i <= steps; ++i) {
            frame();
            finger(Event::move, from + step * float(i), step);
        }
        finger(Event::release, from + step * float(steps));
        frame();
    }
    std::string copied() {
        std::string text;
        read_clipboard({&root, [&text](const std::string& found) { text = found; }});
        return text;
    }
};

// ---- Text fields ----

// Fault: a caret inside an emoji of several signs cut it in two.
TEST_F(TextControlsTest, CaretPassesWholeLetters) {
    auto& field = root.add<TextField>();
    std::string edited;
    field.edited.connect(&field, [&](const std::string& text) { edited = text; });
    frame();
    field.take_focus();
    type("a👩‍🚀é👍🏽");
    frame();
    EXPECT_EQ(edited, "a👩‍🚀é👍🏽");
    key(Key::backspace);
    key(Key::left);
    key(Key::backspace);
    EXPECT_EQ(field.text(), "aé");
    EXPECT_EQ(field.caret(), 1);
    key(Key('z'), false, true);
    EXPECT_EQ(field.text(), "a👩‍🚀é");
    field.set_text("x");   // silent
    EXPECT_EQ(edited, "a👩‍🚀é");
    EXPECT_EQ(field.caret(), 1);
}
TEST_F(TextControlsTest, LengthIsLimitedInCharacters) {
    auto& field = root.add<TextField>();
    field.set_max_length(4);
    field.type("äöüßx");
    EXPECT_EQ(field.text(), "äöüß");
    field.select_all();
    field.type("ab👩‍🚀");   // the field has no room for the emoji's three characters, and takes no half
    EXPECT_EQ(field.text(), "ab");
    field.type("\n\x01"
               "c");
    EXPECT_EQ(field.text(), "ab c");
}
TEST_F(TextControlsTest, SelectionByKeysAndMouse) {
    auto& field = root.add<TextField>("one two three");
    field.set_rect({0, 0, 300, 40});
    frame();
    field.take_focus();
    key(Key::left, true, true);
    EXPECT_EQ(field.selected(), "three");
    key(Key('x'), false, true);
    EXPECT_EQ(copied(), "three");
    key(Key::home);
    key(Key('v'), false, true);
    EXPECT_EQ(field.text(), "threeone two ");
    // A Russian keyboard has another letter on that key
    send({.kind = Event::key_down, .key = Key('a'), .character = Key(0x444), .ctrl = true});
    frame();
    EXPECT_EQ(field.selected(), field.text());
    drag({2, 20}, {290, 20});
    frame();
    EXPECT_EQ(field.selected(), field.text());
    EXPECT_EQ(field.caret(), 13);
}
TEST_F(TextControlsTest, EnterSubmitsAndKeepsTheFocus) {
    auto& column = root.add<Column>();
    auto& field = column.add<TextField>("hi");
    column.add<Button>("below");
    std::string submitted;
    int shortcuts = 0;
    field.submitted.connect(&field, [&](const std::string& text) { submitted = text; });
    root.fallback.connect(&root, [&](Event& e) { shortcuts += e.kind == Event::key_down; });
    frame();
    field.take_focus();
    key(Key::enter);
    EXPECT_EQ(submitted, "hi");
    EXPECT_EQ(scene.focus(), &field);
    key(Key('q'));   // a letter is no shortcut while the player types
    EXPECT_EQ(shortcuts, 0);
    field.input.connect(&field, [](Event& e) { e.used |= e.key == Key::down; });   // suggestions come first
    key(Key::down);
    EXPECT_EQ(scene.focus(), &field);
}
TEST_F(TextControlsTest, SeveralLines) {
    auto& field = root.add<TextField>("first\nsecond line", 3);
    field.set_rect({0, 0, 300, 90});
    frame();
    field.take_focus();
    key(Key::home);
    EXPECT_EQ(field.caret(), 6);
    key(Key::up);
    EXPECT_EQ(field.caret(), 0);
    key(Key::end);
    key(Key::enter);
    EXPECT_EQ(field.text(), "first\n\nsecond line");
}
TEST_F(TextControlsTest, UnfinishedTextOfAnInputMethod) {
    auto& field = root.add<TextField>("ab");
    frame();
    field.take_focus();
    field.set_caret(1);
    send({.kind = Event::typing, .text = "ni", .unfinished = true});
    frame();
    EXPECT_EQ(field.text(), "ab");
    send({.kind = Event::typing, .text = "你"});
    frame();
    EXPECT_EQ(field.text(), "a你b");
    EXPECT_EQ(field.caret(), 2);
}

// ---- Rich text ----

TEST_F(TextControlsTest, TagsCrossAndUnknownOnesStay) {
    struct {
        const char *markup, *text;
    } cases[] = {
        {"[i]a[/color][color=#ff0000]b[/i]c[/color]", "abc"},
        {"[lb]b]x[b]y", "[b]xy"},
        {"[hello] [1] [ ] [/nothing", "[hello] [1] [ ] [/nothing"},
        {"[[b]x[/b]]", "[x]"},
        {"[link=a b]x[/link][center]y[/center]", "xy"},
        {"[table=2] [cell]1[/cell] [cell]2[/cell] [/table]", "12"},
        {"[img=missing.png]z", "z"},
    };
    for (auto [markup, text] : cases) EXPECT_EQ(RichText(Markup{markup}).text(), text);
}
TEST_F(TextControlsTest, AnyMarkupIsLaidOutAndDrawn) {   // names and chat lines come from strangers
    constexpr const char* PARTS[] = {"[b]", "[/b]", "[i", "]", "[", "[/", "[color=#f00]", "[color=]", "[/color]",
        "[table=3]", "[table=-1]", "[/table]", "[cell]", "[/cell]", "[center]", "[/center]", "[right]", "[link=x]",
        "[/link]", "[wave amp=x freq=]", "[/wave]", "[img=120]", "[/img]", "[font_size=9999]", "[font_size=-3]", "[lb]",
        "word ", "   ", "\n", "中文。", "👩‍🚀", "\xff\xc3", "averyveryverylongwordthatfitsnowhere",
        "[font=nothing]", "[outline=1e30]"};
    Random random(3);
    auto& text = root.add<RichText>();
    text.set_selectable(true);
    for (int i = 0; i < 400; ++i) {
        Markup markup;
        for (int n = random.range(1, 25); n > 0; --n) markup.code += PARTS[random.range(0, int(std::size(PARTS)) - 1)];
        text.set_markup(markup);
        text.set_overflow(Overflow(random.range(0, 2)));
        text.set_rect({0, 0, float(random.range(0, 200)), 100});
        text.show_characters(random.range(-1, 9));
        drag({1, 1}, {float(random.range(0, 200)), 90});
        frame();
        ASSERT_TRUE(std::isfinite(text.min_height(100))) << markup.code;
        text.selected();
    }
}
TEST_F(TextControlsTest, CrossingTagsDrawInTheirColours) {
    auto& text = root.add<RichText>(
        Markup{"[color=#ff0000]██[bgcolor=#0000ff]  [/color]██[/bgcolor]"}, Ink{.size = 20, .color = Color{0, 1, 0}});
    text.set_rect({0, 0, 300, 40});
    frame();
    const Pixels picture = this->picture();
    const auto column_has = [&](int from, int to, Color color) {
        for (int x = from; x < to; ++x)
            if (picture.at(x, 14) == color) return true;
        return false;
    };
    EXPECT_TRUE(column_has(0, 20, {1, 0, 0}));
    EXPECT_TRUE(column_has(20, 60, {0, 0, 1}));
    EXPECT_TRUE(column_has(35, 80, {0, 1, 0}));
}
TEST_F(TextControlsTest, LinksHoverAndPress) {
    auto& text = root.add<RichText>(Markup{"[link=7]press me[/link] not here"});
    text.set_rect({0, 0, 400, 30});
    std::string told;
    text.link_hovered.connect(&text, [&](const std::string& link) {
        told += "(" + link + ")";
        text.set_markup(link.empty() ? Markup{"[link=7]press me[/link] not here"}
                                     : Markup{"[link=7][u]press me[/u][/link] not here"});
    });
    text.link_pressed.connect(&text, [&](const std::string& link) { told += "!" + link; });
    frame();
    click(Vec2{10, 10});
    frame();
    frame();
    click(Vec2{350, 10});
    frame();
    EXPECT_EQ(told, "(7)!7()");
}
// Fault: a link whose name holds brackets opened another address than it showed.
TEST_F(TextControlsTest, LinksKeepTheirBrackets) {
    for (const std::string address : {"https://example.org/a[1].png", "https://example.org/]x[lb]", "]["}) {
        auto& text = root.add<RichText>(rich("[link=%s]press me[/link]", address));
        text.set_rect({0, 0, 400, 30});
        std::string told;
        text.link_pressed.connect(&text, [&](const std::string& link) { told = link; });
        frame();
        EXPECT_EQ(text.text(), "press me");
        click(Vec2{10, 10});
        frame();
        EXPECT_EQ(told, address);
        text.remove();
        frame();
    }
}
// Fault: the control was told that the pointer had left it, although a handler had just removed it.
TEST_F(TextControlsTest, MayGoWhenItsLinkIsLeft) {
    auto& text = root.add<RichText>(Markup{"[link=a]word[/link]"});
    text.set_rect({0, 0, 200, 30});
    text.link_hovered.connect(&text, [&text](const std::string& link) {
        if (link.empty()) text.remove();
    });
    const Weak<Control> self = text;
    frame();
    send({.at = {10, 10}});
    frame();
    EXPECT_TRUE(self);
    send({.at = {10, 400}});
    frame();
    EXPECT_FALSE(self);
}

TEST_F(TextControlsTest, ShowingCharactersMovesNoWord) {
    auto& text = root.add<RichText>(Markup{"several words that need more than one line"});
    text.set_rect({0, 0, 120, 200});
    frame();
    const float height = text.min_height(120);
    text.show_characters(5);
    frame();
    EXPECT_EQ(text.min_height(120), height);
    EXPECT_EQ(picture().at(60, 40), (Color{0, 0, 0}));
}
TEST_F(TextControlsTest, LogDrawsOnlyWhatIsNew) {
    auto& area = root.add<ScrollArea>();
    area.set_rect({0, 0, 300, 200});
    area.keep_end(true);
    auto& log = area.add<RichText>();
    for (int i = 0; i < 50; ++i) log.append(Markup{fmt("[b]%d[/b] some words that wrap in so narrow a window", i)});
    frame();
    frame();
    const float before = area.furthest().y;
    EXPECT_GT(before, 500);
    EXPECT_EQ(area.offset().y, before);
    log.append(Markup{"one more"});
    frame();
    EXPECT_LE(draw_callbacks.last(), 3);   // the line, and the scroll bar
    EXPECT_GT(area.offset().y, before);    // at the end in the same frame
    EXPECT_EQ(log.paragraphs(), 51);
    EXPECT_EQ(log.paragraph_rect(50).bottom(), log.size().y);
    log.drop_first(50);
    frame();
    EXPECT_EQ(log.text(), "one more");
    EXPECT_EQ(log.paragraph_rect(0).y, 0);
}
TEST_F(TextControlsTest, SelectedTextIsCopied) {
    auto& text = root.add<RichText>(Markup{"[b]one[/b] two"});
    text.set_selectable(true);
    text.set_rect({0, 0, 400, 30});
    frame();
    drag({1, 10}, {390, 10});
    frame();
    EXPECT_EQ(text.selected(), "one two");
    key(Key('c'), false, true);
    EXPECT_EQ(copied(), "one two");
}

TEST_F(TextControlsTest, ASelectionStaysOnItsWordsWhenALogDropsLines) {
    auto& log = root.add<RichText>();
    log.set_selectable(true);
    log.set_rect({0, 0, 400, 90});
    for (const char* line : {"one", "two", "three"}) log.append(Markup{line});
    frame();
    const Rect two = log.paragraph_rect(1);
    drag({1, two.center().y}, {390, two.center().y});
    frame();
    ASSERT_EQ(log.selected(), "two");
    log.drop_first(1);
    EXPECT_EQ(log.selected(), "two");
    log.drop_first(1);
    EXPECT_EQ(log.selected(), "");
}

// ---- Scrolling ----

struct ScrollTest : TextControlsTest {
    ScrollArea& area = root.add<ScrollArea>();
    Column& rows = area.add<Column>();
    int pressed = 0;
    ScrollTest() {
        area.set_rect({0, 0, 300, 200});
        for (int i = 0; i < 40; ++i) {
            auto& row = rows.add<Button>(fmt("%d", i));
            row.set_min_size({0, 40});
            row.pressed.connect(&row, [this] { ++pressed; });
        }
    }
};
TEST_F(ScrollTest, OffsetsAreKeptAndClamped) {
    int moved = 0, scrolled = 0;
    area.moved.connect(&area, [&] { ++moved; });
    area.scrolled.connect(&area, [&] { ++scrolled; });
    area.set_offset({0, 500});   // before the first layout
    frame();
    EXPECT_EQ(area.offset().y, 500);
    EXPECT_EQ(area.furthest().y, 1400);
    frame();
    const int64_t arranged = layouts.last();
    area.scroll({0, 0.4f});
    area.scroll({0, 0.4f});
    frame();
    EXPECT_NEAR(area.offset().y, 500.8f, 0.01f);
    EXPECT_EQ(rows.rect().y, -501);   // on whole pixels
    EXPECT_LE(layouts.last(), arranged + 1);
    area.reveal(rows.child(39));
    EXPECT_EQ(area.offset().y, 1400);
    for (int i = 0; i < 30; ++i) rows.children().back()->remove();
    frame();
    EXPECT_EQ(area.offset().y, 200);
    EXPECT_EQ(scrolled, 2);
    EXPECT_EQ(moved, 3);   // once a frame
}
// Fault: in a full chat each new line moved the text under the reader.
TEST_F(ScrollTest, ReadersKeepTheirPlace) {
    area.set_offset({0, 500});
    frame();
    const float seen = rows.child(20).rect_in(root).y;
    const Weak<Control> read = rows.child(20);
    rows.child(0).remove();
    rows.add<Button>("new").set_min_size({0, 40});
    frame();
    ASSERT_TRUE(read);
    EXPECT_EQ(read->rect_in(root).y, seen);
    EXPECT_EQ(area.offset().y, 460);
}
TEST_F(ScrollTest, WheelAndKeysScroll) {
    frame();
    send({.kind = Event::wheel, .at = {50, 50}, .moved = {0, -1}});
    frame();
    const float notch = area.offset().y;
    EXPECT_GT(notch, 20);
    rows.child(0).take_focus();
    for (int i = 0; i < 12; ++i) press(Key::down);
    frame();
    EXPECT_EQ(scene.focus(), &rows.child(12));
    EXPECT_EQ(area.offset().y, 13 * 40 - 200);   // in view
}
TEST_F(ScrollTest, FingersDragAndGlide) {
    frame();
    swipe({50, 150}, {0, -3}, 2);   // a tap that trembles
    EXPECT_EQ(pressed, 1);
    swipe({50, 150}, {0, -10}, 10);
    EXPECT_EQ(pressed, 1);
    const float let_go = area.offset().y;
    EXPECT_NEAR(let_go, 100, 11);
    advance_ms(100);
    EXPECT_GT(area.offset().y, let_go + 20);   // glides on
    const float gliding = area.offset().y;
    swipe({50, 150}, {}, 0);   // the touch that stops the gliding presses nothing
    frame();
    EXPECT_EQ(pressed, 1);
    EXPECT_LT(area.offset().y, gliding + 15);
    swipe({800, 150}, {0, -10}, 5);   // beside the area: the largest area that can move takes the finger
    EXPECT_GT(area.offset().y, gliding + 15);
    advance_ms(3000);

    finger(Event::press, {50, 150});
    for (int i = 1; i <= 10; ++i) {
        finger(Event::move, {50, 150.f - 10 * float(i)}, {0, -10});
        frame();
    }
    const float rested = area.offset().y;
    advance_ms(500);
    finger(Event::release, {50, 50});
    advance_ms(500);
    EXPECT_EQ(area.offset().y, rested) << "a finger that rested throws nothing";
}
TEST_F(ScrollTest, SlidersKeepTheirDragsAndInnerAreasComeFirst) {
    rows.clear();
    auto& slider = rows.add<Slider>(0.f, 100.f, 1.f, 0.f);
    auto& inner = rows.add<ScrollArea>();
    inner.set_min_size({0, 100});
    inner.add<Control>().set_min_size({10, 150});
    rows.add<Control>().set_min_size({10, 500});
    frame();
    swipe({20, 10}, {10, 5}, 10);
    EXPECT_GT(slider.value(), 20);
    EXPECT_EQ(area.offset().y, 0);
    swipe({50, 100}, {0, -5}, 12);
    EXPECT_GT(inner.offset().y, 40);
    EXPECT_EQ(area.offset().y, 0);
    advance_ms(3000);
    EXPECT_EQ(inner.offset().y, 50);
    swipe({50, 100}, {0, -5}, 10);   // the inner area is at its end
    EXPECT_GT(area.offset().y, 30);
    advance_ms(3000);

    // Fault: a finger that began to scroll the page on a slider moved that, too.
    area.set_offset({});
    slider.set_value(0);
    frame();
    swipe({150, 10}, {1, -5}, 10);
    EXPECT_GT(area.offset().y, 30);
    EXPECT_EQ(slider.value(), 0);
}
