#include "support/services.h"
#include "base/jobs.h"
#include "platform/system/headless.h"
#include "ui/kit/decor.h"
#include "ui/kit/layers.h"
#include "ui/kit/osk.h"
#include "ui/kit/pager.h"
#include "ui/kit/popups.h"
#include <gtest/gtest.h>

namespace {
struct KitTest : testing::Test {
    GameServices services;
    Headless game;
    Control& main = scene.root().add();
    Popups popups{main};
    int closings = 0;
    ~KitTest() override { main.remove(); }

    Dialog& open(bool modal = true) {
        return popups.make_dialog("TITLE", Palette->NEON_CYAN, {&main, [this] { ++closings; }}, modal);
    }
    void fill(Dialog& dialog, int rows) {
        for (int i = 0; i < rows; ++i) dialog.content().add<Label>(fmt("Row %d", i));
    }
    template <class T> T* find(std::string_view text) {
        T* found = nullptr;
        main.walk([&](Control& c) {
            if (auto* control = dynamic_cast<T*>(&c); control && control->visible() && control->text() == text)
                found = control;
            return c.visible();
        });
        return found;
    }
};
}

// ---- Dialogs ----

TEST_F(KitTest, PlayerAndCodeCloseDialogs) {
    const auto beside = Vec2{20, 20};
    struct {
        const char* how;
        std::function<void(Dialog&)> act;
        bool closes, tells;
    } cases[] = {
        {"tap beside the card", [&](Dialog&) { game.click(beside); }, true, true},
        {"drag beside the card", [&](Dialog&) { game.drag(beside, beside + Vec2{0, 16}); }, false, false},
        {"tap on the card", [&](Dialog& d) { game.click(d.card().rect_in(scene.root()).at() + Vec2{100, 30}); }, false,
            false},
        {"✕", [&](Dialog&) { game.click(*find<Button>("✕")); }, true, true},
        {"Escape", [&](Dialog&) { game.press(Key::escape); }, true, true},
        {"Back", [&](Dialog&) { popups.back(); }, true, true},
        {"code", [&](Dialog& d) { d.remove(); }, true, false},
    };
    for (const auto& [how, act, closes, tells] : cases) {
        closings = 0;
        const Weak<Dialog> dialog = open();
        game.advance_ms(400);
        act(*dialog);
        game.advance_ms(50);
        EXPECT_EQ(!dialog, closes) << how;
        EXPECT_EQ(closings, int(tells)) << how;
        if (dialog) dialog->remove();
    }
    EXPECT_FALSE(popups.any_open());
    EXPECT_EQ(scene.modal(), nullptr);
}

// Fault: the second click lay beside the card and closed the dialog at once.
TEST_F(KitTest, ADoubleClickOpensADialogAndLeavesItOpen) {
    const Weak<Dialog> dialog = open();
    game.advance_ms(150);
    game.click(Vec2{20, 20});
    game.advance_ms(50);
    EXPECT_TRUE(dialog);
}

TEST_F(KitTest, WhatCannotBeDismissedUsesUpBack) {
    open();
    Dialog& dialog = open();
    dialog.dismissable = false;
    game.advance_ms(400);
    EXPECT_EQ(find<Button>("✕")->parent()->index(), 0) << "the upper one shows none";
    game.press(Key::escape);
    game.click(Vec2{20, 20});
    EXPECT_TRUE(popups.back());
    game.advance_ms(50);
    EXPECT_EQ(popups.top(), &dialog);
    EXPECT_EQ(closings, 0);
}

TEST_F(KitTest, BackClosesWhatIsDrawnOnTop) {
    Popup& card = popups.open<Popup>(Layer::PLAYER_CARD);
    Popup& lower = popups.open<Popup>(Layer::JOURNEY);
    EXPECT_EQ(popups.top(), &card);
    Dialog& dialog = open();   // over all of them
    EXPECT_EQ(popups.top(), &dialog);
    for (const Popup* next : {&card, &lower, static_cast<Popup*>(nullptr)}) {
        EXPECT_TRUE(popups.back());
        EXPECT_EQ(popups.top(), next);
    }
    EXPECT_FALSE(popups.back());
}

// Fault: dialogs opened scrolled to their first button, at the very end.
TEST_F(KitTest, LongDialogOpensAtItsTopAndKeepsTheFocus) {
    main.add<Button>("Beneath").take_focus();
    game.press(Key::tab);
    Dialog& dialog = open();
    fill(dialog, 60);
    Button& first = dialog.button("Start", Palette->NEON_CYAN);
    dialog.button("Cancel", Palette->TEXT_DIM);
    game.advance_ms(400);
    EXPECT_EQ(dialog.card().size(), (Vec2{560, 860 - 28}));
    EXPECT_EQ(dialog.scroll().offset().y, 0);
    EXPECT_EQ(scene.focus(), &first);
    for (const Key key : {Key::up, Key::down, Key::left, Key::right, Key::tab})
        for (int i = 0; i < 10; ++i) {
            game.press(key);
            game.frame();
            ASSERT_TRUE(dialog.contains(scene.focus()));
        }
    EXPECT_LT(first.rect_in(main).bottom(), 860) << "its buttons are in view";
    auto& last = dialog.content().add<Button>("Row 61");
    game.frame();
    last.steer_to();
    game.frame();
    EXPECT_GT(dialog.scroll().offset().y, 0) << "so is the focus";
}

// Fault: on phones, whole pixels took more from a dialog than it had to spare. A scroll bar came, and a line was cut.
TEST_F(KitTest, DialogsAreHighEnoughOnPhones) {
    for (const float wide : {360.f, 375.f, 384.f, 390.f, 393.f, 412.f, 414.f, 430.f}) {
        game.set_phone(true);
        game.resize({wide, 844});
        scene.set_content_scale(wide / 480);
        Dialog& dialog = open();
        Box box = dialog.card().box();
        box.border = box.inner = 2;
        dialog.card().set_box(box);
        add_wrapped(dialog.content(), "Wave 2 of 3, 2 troopers are standing (in progress)", {.size = 17});
        dialog.button("RESUME", Palette->NEON_CYAN);
        game.frame();
        EXPECT_EQ(dialog.scroll().furthest().y, 0) << wide;
        dialog.remove();
    }
}

// Fault: on phones, long titles ran into the sign that closes the dialog.
TEST_F(KitTest, TitlesKeepClearOfTheCloseSign) {
    game.set_phone(true);
    game.resize({390, 844});
    for (const int rows : {1, 60}) {   // beside a scroll bar the sign lies further in
        Dialog& dialog = popups.make_dialog("SOLO ACHIEVEMENTS", Palette->NEON_CYAN);
        fill(dialog, rows);
        game.advance_ms(400);
        EXPECT_LT(
            find<Label>("SOLO ACHIEVEMENTS")->rect_in(main).right(), find<Button>("✕")->rect_in(main).center().x - 8)
            << rows;
        dialog.remove();
    }
}

// Faults: whoever opened a dialog unasked had to say so, and somebody forgot it: the next key for the well answered it.
// A dialog that a press had opened was deaf for a moment if an animation or a job came first.
TEST_F(KitTest, TheNextPressAnswersOnlyWhatAPressHasOpened) {
    const Fn opens = [this] { open(); };
    const struct {
        const char* when;
        bool asked;
        Fn act;
    } cases[] = {{"at once", true, opens}, {"at the end of the frame", true, [&] { later(&main, opens); }},
        {"after an animation", true,
            [&] { animate(&main, {{200}, {[&] { after_ms(&main, 100, [&] { later(&main, opens); }); }}}); }},
        {"after a job", true, [&] { run_job(&main, [] {}, opens); }},
        {"after a long time", false, [&] { after_ms(&main, 1300, opens); }},
        {"as a round ends by the press", false, [&] {
             const ActsByItself end;
             after_ms(&main, 100, opens);
         }}};
    Fn act;
    auto& button = main.add<Button>("a button");
    button.pressed.connect(&main, [&act] { act(); });
    for (const auto& [when, asked, does] : cases) {
        act = does;
        game.advance_ms(2000);
        button.take_focus();
        game.press(Key::enter);
        for (int ms = 0; !popups.any_open() && ms < 2000; ms += 50) game.advance_ms(50);
        EXPECT_TRUE(popups.any_open()) << when;
        game.press(Key::escape);
        game.advance_ms(50);
        EXPECT_EQ(popups.any_open(), !asked) << when;
        popups.close_all();
    }
}

TEST_F(KitTest, LongMessagesScrollAboveTheirButton) {
    std::string words;
    for (int i = 0; i < 300; ++i) words += "word ";
    popups.show_info_popup("TITLE", words + words);
    game.resize({844, 390});
    game.advance_ms(100);
    EXPECT_LT(find<Button>("Got it")->rect_in(main).bottom(), scene.size().y - 14);
    game.click(*find<Button>("Got it"));
    game.advance_ms(50);
    EXPECT_FALSE(popups.any_open());
}

TEST_F(KitTest, KeyboardOfAPhoneLeavesTheFieldInView) {
    game.set_phone(true);
    Dialog& dialog = open();
    fill(dialog, 20);
    auto& field = dialog.content().add<TextField>();
    game.advance_ms(400);
    const float before = dialog.card().rect_in(main).y;
    field.take_focus();
    game.set_keyboard_height(400);
    game.advance_ms(100);
    EXPECT_NEAR(field.rect_in(main).bottom(), 860 - 400 - 12, 1);
    game.set_keyboard_height(0);
    game.advance_ms(100);
    EXPECT_NEAR(dialog.card().rect_in(main).y, before, 1);
}

TEST_F(KitTest, WaitsForTheLastDialog) {
    int calls = 0;
    const auto call = [&] { ++calls; };
    popups.after_dialogs(&main, call);
    EXPECT_EQ(calls, 1);
    Dialog& lower = open();
    open();
    popups.after_dialogs(&main, call);
    {
        Owner gone;
        popups.after_dialogs(&gone, call);
    }
    popups.back();
    game.advance_ms(1000);
    EXPECT_EQ(calls, 1);
    lower.remove();
    game.advance_ms(350);
    EXPECT_EQ(calls, 2);
}

TEST_F(KitTest, ButtonsThatDoNotFitStandBelowEachOther) {
    auto& row = main.add<ButtonRow>();
    Button &a = row.button("Ja", {}), &b = row.button("Nein", {});
    row.set_rect({0, 0, 400, 100});
    game.frame();
    EXPECT_EQ(a.size().x, b.size().x);
    EXPECT_EQ(a.rect().y, b.rect().y);
    b.set_text(std::string("Lieber doch noch ein Weilchen hier"));
    game.frame();
    EXPECT_GT(b.rect().y, a.rect().bottom());
    EXPECT_EQ(b.size().x, 400);
}

// ---- Cards ----

// Fault: a list of a hundred replays read and kept the same picture a hundred times.
TEST_F(KitTest, RowsShareTheirPictures) {
    std::vector<Picture> shown;
    for (int row = 0; row < 3; ++row)
        load_card_art(&main, "pure", [&shown](const CardArt& art) { shown.push_back(art.toys); });
    for (int frames = 0; shown.size() < 3 && frames < 10; ++frames) game.frame();
    ASSERT_EQ(shown.size(), 3u);
    EXPECT_TRUE(shown[0] && shown[1] == shown[0] && shown[2] == shown[0]);
}

// ---- Scrolling ----

TEST_F(KitTest, ScrollBarShowsWhileSomethingMoves) {
    auto [area, column] = scroll_column(main);
    for (int i = 0; i < 100; ++i) column.add<Label>(fmt("Row %d", i));
    const auto shows = [&area = area] { return area.bar().tint().a; };
    game.advance_ms(3000);
    EXPECT_EQ(shows(), 0);
    area.scroll({0, 50});
    game.frame();
    EXPECT_EQ(shows(), 1);
    game.advance_ms(1000);
    EXPECT_EQ(shows(), 1);
    game.advance_ms(700);
    EXPECT_EQ(shows(), 0);
    suppress_scrollbar_flash(area);   // the program jumps
    area.set_offset({0, 500});
    game.advance_ms(100);
    EXPECT_EQ(shows(), 0);
    area.scroll({0, 50});
    game.frame();
    EXPECT_EQ(shows(), 1);
}

TEST_F(KitTest, LongLineSlidesToAndFro) {
    auto& line = main.add<MarqueeLabel>("A topic that is longer than its room");
    const float width = line.child(0).min_width();
    line.set_rect({0, 0, width - 40, 20});
    const auto x = [&] { return line.child(0).shift().x; };
    game.advance_ms(1000);
    EXPECT_EQ(x(), 0);
    game.advance_ms(2700);   // 40 units at 16 a second
    EXPECT_EQ(x(), -40);
    game.advance_ms(4500);
    EXPECT_EQ(x(), 0);
    line.set_rect({0, 0, width - 6, 20});
    game.advance_ms(3000);
    EXPECT_EQ(x(), 0);
}

// ---- Pager ----

TEST_F(KitTest, PagesTurnByDraggingFarEnough) {
    Dialog& dialog = open();
    auto& pager = dialog.content().add<Pager>();
    pager.set_page_size({400, 200});
    std::vector<Button*> buttons;
    for (int i = 0; i < 3; ++i) buttons.push_back(&pager.add_page().add<Button>(fmt("Page %d", i)));
    game.advance_ms(400);
    const Vec2 from = pager.rect_in(scene.root()).center();
    struct {
        float part;
        int page;
    } cases[] = {{-0.17f, 0}, {-0.19f, 1}, {0.19f, 0}, {0.5f, 0}, {-0.5f, 1}};
    for (const auto [part, page] : cases) {
        game.drag(from, from + Vec2{part * 400, 0});
        game.advance_ms(300);
        EXPECT_EQ(pager.page(), page) << part;
    }
    for (int i = 0; i < 3; ++i) EXPECT_EQ(buttons[size_t(i)]->shown(), i == 1) << "others can't take the focus";
    EXPECT_NEAR(buttons[1]->rect_in(pager).x, pager.find("window")->rect_in(pager).x, 1);
    buttons[1]->take_focus();
    game.press(Key::right);
    game.advance_ms(300);
    EXPECT_EQ(pager.page(), 2);
    std::string dim;
    pager.walk([&dim](Control& c) {
        if (const auto* button = dynamic_cast<Button*>(&c); button && button->disabled()) dim += button->text();
        return true;
    });
    EXPECT_EQ(dim, "›") << "no page follows";
}

// ---- Keyboard on the screen ----

struct OskTest : KitTest {
    Osk& osk = main.add<Osk>(main);
    TextField& field = main.add<TextField>();
    std::string edited, submitted;
    OskTest() {
        Settings->osk_mode = 1;
        field.place(Align::start, Align::start);
        field.edited.connect(&main, [this](const std::string& text) { edited = text; });
        field.submitted.connect(&main, [this](const std::string& text) { submitted = text; });
        field.take_focus();
        game.frame();
    }
    void tap(std::initializer_list<const char*> keys) {
        for (const char* key : keys) {
            Button* const button = find<Button>(key);
            ASSERT_TRUE(button) << key;
            game.click(*button);
            game.frame();
        }
    }
};

TEST_F(OskTest, TypesAtTheCaret) {
    ASSERT_TRUE(osk.visible());
    tap({"⇧", "A", "b", "space", "?123", "!", "ABC"});
    EXPECT_EQ(field.text(), "Ab !");
    EXPECT_EQ(scene.focus(), &field);
    field.set_caret(1);
    tap({"⌫"});
    EXPECT_EQ(edited, "b !");
    edited = "unchanged";
    tap({"⌫"});
    EXPECT_EQ(edited, "unchanged");
    tap({"return"});
    EXPECT_EQ(submitted, "b !");
    EXPECT_FALSE(osk.visible());
}

TEST_F(OskTest, CoversNoFieldThatIsTypedIn) {
    field.place(Align::start, Align::end);
    keep_over_keyboard(field);
    game.advance_ms(100);
    EXPECT_LE(field.rect_in(scene.root()).bottom(), osk.rect_in(scene.root()).y);
    osk.close();
    game.advance_ms(100);
    EXPECT_EQ(field.rect_in(scene.root()).bottom(), scene.size().y);
}

TEST_F(OskTest, ShiftTwiceLocksCapitals) {
    tap({"⇧", "⇧", "A", "B", "⇪", "c"});
    EXPECT_EQ(field.text(), "ABc");
}

TEST_F(OskTest, HeldLettersOfferTheirAccents) {
    const auto hold = [this](const char* key) {
        const Vec2 at = find<Button>(key)->rect_in(scene.root()).center();
        game.send({.kind = Event::press, .finger = 0, .at = at, .button = 1});
        game.advance_ms(500);
        return at;
    };
    const auto lift = [this](Vec2 at) {
        game.send({.kind = Event::release, .finger = 0, .at = at, .button = 1});
        game.frame();
    };
    lift(hold("e"));
    tap({"é", "t"});
    hold("e");
    lift(find<Button>("ê")->rect_in(scene.root()).center());   // the finger slides there
    EXPECT_EQ(field.text(), "étê");
    lift(hold("a"));
    tap({"x"});
    EXPECT_FALSE(find<Button>("à"));
    EXPECT_EQ(field.text(), "étêx") << "none was wanted";
}
TEST_F(OskTest, EachLanguageHasItsLetters) {
    for (const auto& [language, keys, text] :
        std::vector<std::tuple<const char*, std::vector<const char*>, const char*>>{
            {"de", {"⇧", "Ü", "b", "e", "r", "ß"}, "Überß"}, {"ru", {"⇧", "Д", "а", "ABC", "y", "АБВ", "ё"}, "Даyё"}}) {
        Settings->language = language;
        field.set_text("");
        osk.close();
        osk.open(field);
        game.advance_ms(500);   // shift twice at once locks
        for (const char* key : keys) tap({key});
        EXPECT_EQ(field.text(), text);
    }
}

TEST_F(OskTest, PadsSteerItsKeysAlone) {
    const auto push = [this](std::initializer_list<Pad::Button> buttons) {
        for (const Pad::Button button : buttons) {
            game.send({.kind = Event::pad_down, .button = button});
            game.send({.kind = Event::pad_up, .button = button});
            game.frame();
        }
    };
    main.add<Button>("beneath").place(Align::start, Align::center);
    game.frame();
    for (const float value : {1.f, 0.f}) game.send({.kind = Event::pad_axis, .axis = Pad::left_x, .value = value});
    game.frame();
    push({Pad::a, Pad::up, Pad::a, Pad::up, Pad::a, Pad::up, Pad::up, Pad::a, Pad::up, Pad::a, Pad::up, Pad::a});
    EXPECT_EQ(field.text(), "hu7 bh") << "up and round again, past wide keys";
    game.press(Key::enter);   // the pad's button also arrives as Enter
    game.frame();
    EXPECT_EQ(submitted, "");
    EXPECT_EQ(scene.focus(), &field);

    push({Pad::down, Pad::right, Pad::right, Pad::right});
    game.send({.kind = Event::pad_down, .button = Pad::a});
    game.advance_ms(1500);
    EXPECT_EQ(field.text(), "") << "held, it goes on";
    game.send({.kind = Event::pad_up, .button = Pad::a});
    push({Pad::up, Pad::up, Pad::left, Pad::left, Pad::left, Pad::left, Pad::left, Pad::left, Pad::left});
    EXPECT_EQ(osk.marked().text(), "e");
    game.send({.kind = Event::pad_down, .button = Pad::a});
    game.advance_ms(500);
    game.send({.kind = Event::pad_up, .button = Pad::a});
    push({Pad::a, Pad::a});
    EXPECT_EQ(field.text(), "ée") << "held, a letter offers its accents";
    field.set_text("");
    push({Pad::b});
    EXPECT_FALSE(osk.visible());
    push({Pad::a, Pad::a, Pad::start});
    EXPECT_EQ(submitted, "g") << "opened anew, in the middle";
    EXPECT_FALSE(osk.visible());
    push({Pad::down});
    EXPECT_NE(scene.focus(), &field);
}

TEST_F(OskTest, ClosesWithItsFieldAndHidesPasswords) {
    field.set_secret(true);
    tap({"a", "b"});
    EXPECT_TRUE(find<Label>("••"));
    EXPECT_FALSE(find<Label>("ab"));
    field.set_visible(false);
    game.advance_ms(40);
    EXPECT_FALSE(osk.visible());
}
