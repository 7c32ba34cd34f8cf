#include "core/audio.h"
#include "core/cosmetics.h"
#include "core/palette.h"
#include "core/settings.h"
#include "core/settings_keys.h"
#include "core/themes.h"
#include "platform/system/window.h"
#include "support/main_screen_fixture.h"
#include "support/sheet.h"
#include "ui/frame/display_settings.h"
#include "ui/frame/input_router.h"
#include "ui/frame/screens.h"
#include "ui/settings/key_button.h"
#include "ui/settings/look_preview.h"
#include "ui/settings/settings_ui.h"
#include "ui/solo/solo_start.h"

namespace {

struct SettingsTest : MainScreenTest {
    void open_settings(const std::string& tab = {}) {
        if (!main) open();
        main->screens->show_settings(tab);
        frame();
        frame();
    }
    Control* row(const std::string& name) const { return main->settings_ui->panel()->find(name); }
    template <class T> T& control(const std::string& name) const {
        T* found = nullptr;
        row(name)->walk([&found](Control& each) { return !found && !(found = dynamic_cast<T*>(&each)); });
        return *found;
    }
    static Map values() {
        Map all;
        for (const SettingsKey& key : SETTINGS_KEYS) all.set(key.variable, key.get(*Settings));
        return all;
    }
    static std::string row_of(const Control* control) {
        for (; control; control = control->parent())
            if (!control->name.empty()) return control->name;
        return {};
    }

    // What a player does with the keyboard to change the row that has the focus; false: nothing can be changed there.
    bool change_by_keys() {
        if (dynamic_cast<CheckBox*>(scene.focus())) press("ui_accept");
        else if (auto* slider = dynamic_cast<Slider*>(scene.focus())) {
            const float before = slider->value();
            press("ui_right");
            frame();
            if (slider->value() == before) press("ui_left");
        } else if (auto* list = dynamic_cast<Choice*>(scene.focus())) {
            const bool last = list->picked() + 1 == int(list->items().size());
            press("ui_accept");
            frame();
            press(last ? "ui_up" : "ui_down");
            frame();
            press("ui_accept");
        } else if (dynamic_cast<KeyButton*>(scene.focus())) {
            press("ui_accept");
            frame();
            press(Key::f1);
        } else return false;
        frame();
        frame();
        return true;
    }
};

// Faults: a row showed a change but kept nothing, or a rebuild of the screens undid it.
TEST_F(SettingsTest, EveryRowActsByKeysAndIsThereAfterARestart) {
    open_settings();
    int rows = 0;
    for (const SettingsPage& page : SETTINGS_PAGES) {
        main->settings_ui->open_tab(std::string(page.title));
        frame();
        row(std::string(page.title))->take_focus();
        press("ui_right");
        frame();
        for (std::string last; row_of(scene.focus()) != last && !main->popups->any_open();) {
            last = row_of(scene.focus());
            const Map before = values();
            if (change_by_keys()) {
                ++rows;
                EXPECT_FALSE(values() == before) << page.title << ": " << last << " changed nothing";
                EXPECT_EQ(row_of(scene.focus()), last) << "the focus stays in its row";
            }
            press("ui_down");
            frame();
        }
    }
    EXPECT_GT(rows, 80) << "the walk ended early; some rows depend on the machine";
    const Map chosen = values();
    shell = Settings->shell_ui;   // the fixture would start with another front-end
    close();
    open();
    const Map kept = values();
    for (const auto& [variable, value] : chosen) EXPECT_TRUE(kept[variable] == value) << variable;
}

TEST_F(SettingsTest, SearchLooksThroughAllTabs) {
    open_settings("Audio");
    main->settings_ui->search("  jelly ");
    frame();
    EXPECT_TRUE(row("fx_jelly")->shown());
    EXPECT_FALSE(row("fx_ghost")->visible());
    EXPECT_FALSE(row("music_pct")->visible());
    main->settings_ui->search("no such thing");
    frame();
    EXPECT_TRUE(says("No settings match “no such thing”."));
    main->settings_ui->search(" ");
    frame();
    EXPECT_TRUE(row("fx_jelly")->shown()) << "the tab stays";
    EXPECT_TRUE(row("music_pct")->visible());
}

TEST_F(SettingsTest, ThePanelIsWhereItWasAfterAnotherLanguage) {
    open_settings("Effects");
    control<CheckBox>("fx_opp_hit").steer_to();
    frame();
    const float place = control<CheckBox>("fx_opp_hit").rect_in(scene.root()).y;
    main->options->set("language", "de");
    frame();
    frame();
    ASSERT_TRUE(row("fx_opp_hit")->shown());
    EXPECT_EQ(scene.focus(), &control<CheckBox>("fx_opp_hit"));
    EXPECT_NEAR(control<CheckBox>("fx_opp_hit").rect_in(scene.root()).y, place, 40);
}

TEST_F(SettingsTest, ASearchOutlivesAnotherTheme) {
    open_settings();
    part<TextField>()->take_focus();
    type("ghost");
    frame();
    main->options->set("theme", "Frost");
    frame();
    frame();
    EXPECT_EQ(part<TextField>()->text(), "ghost");
    EXPECT_TRUE(row("ghost_color")->shown());
    EXPECT_FALSE(row("fx_jelly")->shown());
}

TEST_F(SettingsTest, KeysAreBoundAndPutBack) {
    open_settings("Controls");
    auto& button = control<KeyButton>("hold_piece");
    const std::string usual = button.text();
    button.press();
    EXPECT_EQ(button.text(), "press a key…");
    control<KeyButton>("revenge").press();   // now this button waits for the key
    EXPECT_EQ(button.text(), usual);
    press(Key::escape);
    frame();
    EXPECT_FALSE(main->input_router->capturing());
    EXPECT_TRUE(main->settings_ui->showing()) << "Escape ended the capture only";
    button.press();
    press(Key('q'));
    frame();
    EXPECT_EQ(Settings->keycode_for("hold_piece"), 'q');
    button.steer_to();
    hold(Key::enter);
    advance_ms(KeyButton::HOLD_MS + 100);
    EXPECT_EQ(button.text(), usual);
    release(Key::enter);
    frame();
    EXPECT_FALSE(main->input_router->capturing()) << "the end of the hold begins no capture";
    button.press();
    main->screens->leave_settings();
    frame();
    EXPECT_FALSE(main->input_router->capturing());
}

TEST_F(SettingsTest, RowsFollowPresetsAndTheKeyForFullscreen) {
    open_settings("Effects");
    control<Choice>("gfx_quality").choose(2);
    frame();
    EXPECT_FALSE(control<CheckBox>("fx_jelly").on());
    EXPECT_TRUE(control<CheckBox>("field_lite").on());
    EXPECT_EQ(control<Choice>("ambience_level").picked(), 0);
    control<CheckBox>("fx_ghost").press();
    frame();
    EXPECT_EQ(control<Choice>("gfx_quality").picked(), 2) << "no part of the presets";
    control<CheckBox>("fx_jelly").press();
    frame();
    EXPECT_EQ(control<Choice>("gfx_quality").picked(), 3);
    const bool full = control<CheckBox>("fullscreen").on();
    send({.kind = Event::key_down, .key = Key::enter, .alt = true});
    frame();
    EXPECT_NE(control<CheckBox>("fullscreen").on(), full);
}

// Fault: the browser's Escape ended the full screen, and the switch stayed on.
TEST_F(SettingsTest, InTheBrowserTheFullscreenSwitchFollowsThePage) {
    pretended.browser = true;
    open();
    main->display->toggle_fullscreen();
    EXPECT_FALSE(Settings->start_fullscreen);   // the page may refuse
    page_called.emit("zvFillsScreen", true);
    EXPECT_TRUE(Settings->start_fullscreen);
    page_called.emit("zvFillsScreen", false);
    EXPECT_FALSE(Settings->start_fullscreen);
}

TEST_F(SettingsTest, TheFrameRateStandsOnTheGameScreen) {
    open();
    main->options->set("show_fps", true);
    main->screens->show_game();
    advance_ms(2100);
    EXPECT_TRUE(says("60 FPS"));
    main->options->set("show_fps", false);
    frame();
    EXPECT_FALSE(says("60 FPS"));
}

TEST_F(SettingsTest, TheAdviceOnTheFrameRateIsAboutTheCapInForce) {
    open();
    main->solo->start("marathon");
    advance_ms(6000);
    const FrameRate& rate = main->settings_ui->frame_rate;
    EXPECT_NE(rate.advice().find("Measured: avg 60"), std::string::npos) << rate.advice();
    Settings->fps_cap = 30;
    EXPECT_EQ(rate.advice().find("Measured"), std::string::npos) << rate.advice();
}

// ---- The model ----

struct OptionsTest : SettingsTest {
    OptionsTest() { open(); }
    void set(const std::string& key, const Value& value) { main->options->set(key, value); }
};

TEST_F(OptionsTest, ValuesAreLimitedAndRefused) {
    struct Case {
        const char *key, *variable;
        Value given, stored;
    };
    const Case cases[] = {
        {"fps_cap", "fps_cap", 240, 240},
        {"fps_cap", "fps_cap", 7, 240},
        {"touch_deadzone_pct", "touch_move_deadzone", 200, 1.3},
        {"touch_deadzone_pct", "touch_move_deadzone", 10, 0.5},
        {"special_targeting", "special_targeting", 2, 0},
        {"bot_speed", "bot_speed", "4", 4},
        {"start_screen", "shell_ui", "true", true},
        {"start_screen", "shell_ui", "false", false},
        {"cos_block", "cos_block", "cosmic", "default"},
        {"ghost_color", "cos_ghost_color", "5cff9e", "5cff9e"},
        {"ghost_color", "cos_ghost_color", "[b]", "5cff9e"},
        {"starred_rooms", "starred_rooms", List{"#Lobby", "lobby", " ", "Pro"}, List{"lobby", "pro"}},
        {"starred_rooms", "starred_rooms", "lobby", List{}},
        {"cos_banner", "cos_banner", "no such", "none"},
        {"theme", "theme", "No such", "Synthwave"},
        {"music_theme", "music_theme", "No such", ""},
        {"fighter_costume", "fighter_costumes", List{"Ann", "red"}, Map{{"ann", "red"}}},
        {"fighter_costume", "fighter_costumes", List{"ann", ""}, Map{}},
    };
    for (const auto& [key, variable, given, stored] : cases) {
        set(key, given);
        EXPECT_TRUE(Settings->value(variable) == stored) << key << ": " << Settings->value(variable).text();
    }
}

TEST_F(OptionsTest, GroupsGoBackToTheirDefaults) {
    const SettingsValues fresh;
    for (const auto& [key, value] : Map{{"music_pct", 5}, {"announcer", false}, {"das_ms", 5}, {"fx_jelly", false}})
        set(key, value);
    EXPECT_FALSE(main->options->is_reset("audio"));
    main->options->reset_group("audio");
    EXPECT_TRUE(main->options->is_reset("audio")) << "its button is dim then";
    EXPECT_DOUBLE_EQ(Settings->music_volume, fresh.music_volume);
    EXPECT_TRUE(Settings->announcer);
    EXPECT_EQ(Settings->das_ms, 5) << "of another group";
    main->options->reset_group("gamefeel");
    EXPECT_TRUE(Settings->fx_jelly);
    set_phone(true);
    set("chat_font", 32);
    set("cos_entrance", "warp");
    main->options->reset_group("chat");
    EXPECT_EQ(Settings->chat_font_size, 20);
    EXPECT_EQ(Settings->cos_entrance, "warp") << "a look, no setting";
}

TEST_F(OptionsTest, ListsKnowTheirNames) {
    set("qc_slot_3", "gg");
    EXPECT_EQ(Options::qc_slots().size(), 8u);
    EXPECT_EQ(main->options->value("qc_slot_3").text(), "gg");
    EXPECT_EQ(main->options->shown("bot_speed"), "Normal");
    EXPECT_EQ(main->options->shown("music_pct"), "60%");
    EXPECT_EQ(Options::options("theme").back().id, "Random");
    const std::vector<Option> skins = Options::options("cos_block");
    const auto earned =
        std::find_if(skins.begin(), skins.end(), [](const Option& skin) { return skin.id == "palisar"; });
    EXPECT_EQ(earned->hint, "Win a Palisar mission");
    EXPECT_TRUE(earned->locked) << "not earned yet";
}

// ---- Previews ----

struct PreviewTest : testing::Test, PlainScreen {
    ScratchFolder folder;
    Services services;
    PreviewTest() : PlainScreen({300, 220}) { Audio->play_ambient(); }   // spectra dance to the music
    ~PreviewTest() override { scene.root().clear(); }

    // What an early and a late moment of the preview show
    std::string preview(const std::string& key, const std::string& choice) {
        scene.root().clear();
        EXPECT_TRUE(cos_preview(scene.root(), key, choice)) << key;
        std::string shown;
        for (const int ms : {100, 950, 150}) {
            advance_ms(ms);
            const Pixels now = picture();
            shown.append(now.rgba.begin(), now.rgba.end());
        }
        return shown;
    }
};

// Fault: a picker showed the same picture for all choices.
TEST_F(PreviewTest, TwoChoicesAreTwoPictures) {
    using C = CosmeticStore;
    const std::tuple<const char*, std::string, std::string> cases[] = {
        {"theme", "Synthwave", "Stone"},
        {"theme", "Random", "Classic"},
        {"cos_block", "glass", "magma"},
        {"cos_frame", "none", "gold"},
        {"cos_arc", "default", "hearts"},
        {"cos_emblem", "none", "crown"},
        {"cos_avatar", "cat", "fox"},
        {"cos_name_style", "none", "shimmer"},
        {"cos_eq_style", "dots", "bars"},
        {"cos_banner", "none", "storm"},
        {"cos_garbage", "none", std::string(C::GARBAGE_STYLES[2].id)},
        {"cos_well", "none", "matrix"},
        {"cos_finisher", "none", "meltdown"},
        {"cos_entrance", "none", "warp"},
        {"cos_sting", "none", "coins"},
        {"cos_clear_fx", "default", "ash"},
        {"cos_drop_style", "default", "comet"},
        {"cos_lock_style", "default", "bloom"},
        {"cos_ghost_style", "default", "solid"},
        {"cos_spawn_style", "default", "rise"},
        {"cos_death_field", "preset:heart", "preset:skull"},
        {"cos_win_flourish", "false", "true"},
        {"chat_avatar_style", "identicon", "ring"},
    };
    for (const auto& [key, one, other] : cases) EXPECT_TRUE(preview(key, one) != preview(key, other)) << key;
}

}
