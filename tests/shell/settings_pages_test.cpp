// The shell's settings: every row acts by keys alone, choosing leads back, and what was changed last is saved.
#include "core/maker.h"
#include "core/option_table.h"
#include "core/palette.h"
#include "core/settings_keys.h"
#include "platform/system/files.h"
#include "support/shell_fixture.h"
#include "ui/frame/input_router.h"
#include "ui/settings/death_fields.h"
#include "ui/settings/key_button.h"
#include "ui/settings/options.h"
#include "ui/shell/option_rows.h"

namespace {

struct SettingsPagesTest : ShellTest {
    void go(const std::string& page) {
        main->shell->go(page);
        frame();
        frame();
    }
    static Map values() {
        Map all;
        for (const SettingsKey& key : SETTINGS_KEYS) all.set(key.variable, key.get(*Settings));
        return all;
    }
    void accept() {
        press("ui_accept");
        frame();
        frame();
    }
    // By keys alone, on the row that has the focus; lists lead to a page of their own and back.
    void change(const OptionRow& row) {
        const std::string page = main->shell->at();
        if (auto* slider = dynamic_cast<Slider*>(scene.focus())) {
            const float before = slider->value();
            press("ui_right");
            frame();
            if (slider->value() == before) press("ui_left");
            return frame();
        }
        accept();
        if (main->shell->at() == page) return;
        const std::string now = main->options->value(row.key).text();
        for (const Option& option : Options::options(row.key)) {
            if (option.locked || option.id == now || option.id == CUSTOM_COLOR || option.id == "custom") continue;
            named("pick " + option.id)->steer_to();
            accept();
            break;
        }
        EXPECT_EQ(main->shell->at(), page) << row.key << ": the way back";
    }
};

// Fault: a row showed a change but kept nothing.
TEST_F(SettingsPagesTest, EveryRowActsByKeysAndIsThereAfterARestart) {
    int rows = 0;
    for (const OptionGroup& group : option_groups())
        for (const OptionRow& row : option_rows()) {
            if (row.group != group.key || !row.shown() || row.key == "start_screen") continue;
            go(fmt("settings/%s", group.key));
            ASSERT_TRUE(named(row.key)) << row.key;
            named(row.key)->steer_to();
            frame();
            const Map before = values();
            change(row);
            EXPECT_FALSE(values() == before) << row.key << " changed nothing";
            ++rows;
        }
    EXPECT_GT(rows, 75) << "some depend on the machine";
    const Map chosen = values();
    close();
    open();
    const Map kept = values();
    for (const auto& [variable, value] : chosen) EXPECT_TRUE(kept[variable] == value) << variable;
}

// By arrows alone, from the control that has the focus at first.
TEST_F(SettingsPagesTest, KeysReachEverything) {
    for (const std::string page : {"settings", "settings/controls", "settings/about", "emotes", "picker/theme",
             "picker/cos_avatar", "tint/ghost_color"}) {
        go(page);
        press("ui_down");
        frame();
        std::vector<Control*> known{scene.focus()};
        for (size_t i = 0; i < known.size(); ++i)
            for (const char* way : {"ui_down", "ui_right", "ui_up", "ui_left"}) {
                // Left and right move a slider
                if (dynamic_cast<Slider*>(known[i])
                    && (way == std::string("ui_left") || way == std::string("ui_right")))
                    continue;
                known[i]->steer_to();
                press(way);
                frame();
                if (Control* const at = scene.focus(); at && std::find(known.begin(), known.end(), at) == known.end())
                    known.push_back(at);
            }
        main->shell->panel()->walk([&](Control& control) {
            const bool found = !control.visible() || !takes_focus(control)
                            || std::find(known.begin(), known.end(), &control) != known.end();
            EXPECT_TRUE(found) << page << ": " << control.name;
            return control.visible();
        });
    }
}

// Fault: one long German word pushed a page over the edge of a phone.
TEST_F(SettingsPagesTest, PhonesShowEveryRowWhole) {
    main->options->set("language", "de");
    set_phone(true);
    std::vector<std::string> pages{"picker/theme", "picker/cos_avatar", "picker/partyline_style", "tint/ghost_color"};
    for (const OptionGroup& group : option_groups()) pages.push_back(fmt("settings/%s", group.key));
    for (const Vec2 pixels : {Vec2{195, 422}, Vec2{422, 195}}) {
        close();
        resize(pixels);
        open_shell();
        for (const std::string& page : pages) {
            go(page);
            scene.root().walk([&](Control& control) {
                const auto* const area = dynamic_cast<ScrollArea*>(&control);
                if (!control.visible() || (area && area->furthest().x > 0)) return false;
                const Rect at = control.rect_in(scene.root());
                EXPECT_TRUE(!takes_focus(control) || (at.x > -1 && at.right() < scene.size().x + 1))
                    << page << ": " << control.name;
                return true;
            });
        }
    }
}

TEST_F(SettingsPagesTest, ANewThemeLeadsBackInItsColours) {
    go("settings/appearance");
    named("theme")->steer_to();
    accept();
    ASSERT_EQ(main->shell->at(), "picker/theme");
    named("pick Frost")->steer_to();
    accept();
    EXPECT_EQ(main->shell->at(), "settings/appearance");
    EXPECT_EQ(Palette->current_theme, "Frost");
    EXPECT_TRUE(says("Frost  ›"));
    EXPECT_EQ(focused(), "theme");
}

// Faults: the page held back what changed within 0.7 s of a slider's move; a second press sent the old state again.
TEST_F(SettingsPagesTest, ASwitchRightAfterASliderShowsItsState) {
    go("settings/audio");
    dynamic_cast<Slider*>(named("music_pct"))->slide(20);
    click(*named("announcer"));
    frame();
    const auto* const mark = [this] {
        CheckBox* found = nullptr;
        named("announcer")->walk([&found](Control& part) {
            return !found && !(found = dynamic_cast<CheckBox*>(&part));
        });
        return found;
    }();
    EXPECT_FALSE(mark->on());
    EXPECT_FALSE(Settings->announcer);
    close();   // at once
    EXPECT_DOUBLE_EQ(load_json(SettingsStore::PATH)["audio"]["music"].real(), 0.2);
}

TEST_F(SettingsPagesTest, KeysTellWhomTheyClashWith) {
    go("settings/controls");
    named("key hold_piece")->steer_to();
    accept();
    press(Key('k'));
    frame();
    EXPECT_FALSE(says("SAME KEY AS"));
    named("key revenge")->steer_to();
    accept();
    press(Key('k'));
    frame();
    frame();
    EXPECT_TRUE(says("SAME KEY AS HOLD"));
    EXPECT_EQ(load_json(SettingsStore::PATH)["input"]["keybinds"]["revenge"].integer(), 'k')
        << "saved without leaving the page";
    accept();   // the button waits for another key …
    go("settings/audio");
    EXPECT_FALSE(main->input_router->capturing()) << "… which nobody sees any more";
    go("settings/controls");
    KeyButton::reset_all(*main, false);
    frame();
    frame();
    EXPECT_FALSE(says("SAME KEY AS"));
}

// Fault: players who had closed the guide at their first start, or had never typed a name, began at HOME.
TEST_F(SettingsPagesTest, StartsInTheLobbyWhenAskedTo) {
    set_maker_values({{"home_server", "127.0.0.1"}});
    Settings->tutorial_seen = Settings->nick_chosen = false;
    Settings->solo_games = 1;
    main->options->set("start_in_lobby", true);
    close();
    greeted = true;
    open_shell();
    EXPECT_EQ(Net->last_host, "127.0.0.1") << "nobody answers there";
    set_maker_values({});
}

TEST_F(SettingsPagesTest, SearchKnowsEveryLanguage) {
    main->options->set("language", "de");
    go("settings");
    named("search")->take_focus();
    for (const char* words : {"fullscreen", "vollbild"}) {
        dynamic_cast<TextField*>(scene.focus())->set_text("");
        type(words);
        frame();
        EXPECT_TRUE(named("fullscreen")->shown()) << words;
        EXPECT_FALSE(named("music_pct")->shown()) << words;
    }
}

TEST_F(SettingsPagesTest, OthersSeeANewBannerAtOnce) {
    log_in();
    advance_ms(2000);
    server.take_lines("Ann");
    go("picker/cos_banner");
    click(*named("pick storm"));
    std::string told;
    EXPECT_TRUE(wait_until([&] {
        for (const std::string& line : server.take_lines("Ann")) told += line + "\n";
        return told.find("`S") != told.npos;
    })) << told;
}

TEST_F(SettingsPagesTest, ColoursAreMixedAndTaken) {
    go("settings/graphics");
    go("picker/ghost_color");
    named("pick @custom")->steer_to();
    accept();
    ASSERT_EQ(main->shell->at(), "tint/ghost_color");
    dynamic_cast<Slider*>(named("HUE"))->slide(0);
    EXPECT_EQ(Settings->cos_ghost_color, "");
    main->shell->rebuild_page();   // as a turned phone does
    named("use")->steer_to();
    accept();
    EXPECT_EQ(main->shell->at(), "settings/graphics");
    EXPECT_EQ(Settings->cos_ghost_color, "ff2e2e");
    EXPECT_TRUE(says("Custom"));
}

TEST_F(SettingsPagesTest, EmotesAreChosenAndPutBack) {
    go("emotes");
    named("slot 2")->steer_to();
    accept();
    named("pick gg")->steer_to();
    accept();
    EXPECT_EQ(main->shell->at(), "emotes");
    EXPECT_EQ(Options::qc_slots()[2], "gg");
    click_text("Reset");
    EXPECT_TRUE(Settings->qc_slots.empty());
    EXPECT_TRUE(main->shell->back());
    EXPECT_EQ(main->shell->at(), "settings/chat");
}

// ---- Death fields

TEST_F(SettingsPagesTest, DesignsKeepTheirNamesApart) {
    const std::string cells(264, '3');
    DeathFields::keep("A", cells);
    DeathFields::keep("B", cells, "A");
    ASSERT_EQ(Settings->death_fields.size(), 1u);
    EXPECT_EQ(DeathFields::cells_of("user:B"), cells);
    EXPECT_EQ(DeathFields::cells_of("user:A"), "");
    EXPECT_EQ(DeathFields::name_of("preset:heart"), "Heart");
    DeathFields::show_designer(*main);
    frame();
    click_text("Random (classic)");
    frame();
    click_text("B  (yours)");
    frame();
    EXPECT_EQ(Settings->cos_death_field, "user:B");
    click_text("Delete");
    frame();
    EXPECT_TRUE(Settings->death_fields.empty());
    EXPECT_EQ(Settings->cos_death_field, "random");
}
TEST_F(SettingsPagesTest, FieldsArePaintedByKeysAndFingers) {
    DeathFields::show_editor(*main, "", {});
    frame();
    frame();
    part<TextField>()->set_text("Dots");
    Control& board = *named("board");
    board.steer_to();
    for (const char* key : {"ui_accept", "ui_right", "ui_down", "ui_accept"}) press(key), frame();
    const Rect at = board.rect_in(scene.root());
    drag(at.at() + Vec2{3, 3}, at.at() + Vec2{3, at.h - 3});   // two places: the finger's moves arrive one by one
    EXPECT_EQ(scene.focus(), &board);
    click_text("Save");
    const std::string cells = DeathFields::cells_of("user:Dots");
    ASSERT_EQ(cells.size(), 264u);
    std::string painted;
    for (size_t i = 0; i < cells.size(); ++i)
        if (cells[i] != '0') painted += fmt("%d ", int(i));
    EXPECT_EQ(painted, "0 138 151 252 ");
    EXPECT_EQ(Settings->cos_death_field, "user:Dots");
}
// Fault: Escape, a press beside the dialog, or a new round, and the painted field was lost.
TEST_F(SettingsPagesTest, APaintedFieldIsNotLostUnasked) {
    const auto open_painter = [this] {
        DeathFields::show_editor(*main, "", {});
        frame();
        frame();
        named("board")->steer_to();
    };
    const auto painted = [] { return DeathFields::cells_of("user:Dot").find('4') != std::string::npos; };
    open_painter();
    press("ui_accept"), frame();
    press("ui_cancel"), frame(), frame();
    click_text("Keep painting"), frame();
    ASSERT_TRUE(named("board"));
    main->popups->close_all();
    frame();
    open_painter();
    part<TextField>()->set_text("Dot");
    click_text("Save"), frame();
    EXPECT_TRUE(painted());
    open_painter();
    press("ui_cancel"), frame();
    EXPECT_FALSE(named("board")) << "nothing was painted";
}
// Fault: when the phone was turned, the painter closed, or opened anew without the picture that was being moved.
TEST_F(SettingsPagesTest, AFieldIsPaintedOnAfterThePhoneWasTurned) {
    set_phone(true);
    resize({844, 390});
    frame();
    DeathFields::show_editor(*main, "", {});
    frame();
    frame();
    const Weak<Control> board = *named("board");
    for (const Vec2 turned : {Vec2{390, 844}, Vec2{844, 390}}) {
        resize(turned);
        advance_ms(500);
        ASSERT_TRUE(board);
    }
    click(*board);
    part<TextField>()->set_text("Turned");
    click_text("Save"), frame();
    EXPECT_NE(DeathFields::cells_of("user:Turned").find('4'), std::string::npos);
    set_phone(false);
}
TEST_F(SettingsPagesTest, AWidePictureFillsTheFieldFromItsMiddle) {
    Pixels wide(1000, 250);
    for (int x = 0; x < 1000; ++x)
        for (int y = 0; y < 250; ++y) wide.set(x, y, Palette->block_color(x < 500 ? 2 : 4));
    LaidPicture picture(wide);
    EXPECT_EQ(picture.cells().substr(0, 12), "222222444444");
    picture.shift({2, 0});
    EXPECT_EQ(picture.cells().substr(0, 12), "222222224444");
    EXPECT_EQ(LaidPicture(Pixels(10, 10)).cells(), std::string(264, '0')) << "all clear";
}

}
