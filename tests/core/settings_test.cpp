#include "base/clock.h"
#include "base/format.h"
#include "base/frame_loop.h"
#include "core/maker.h"
#include "core/month_log.h"
#include "core/settings.h"
#include "core/settings_keys.h"
#include "platform/system/crypto.h"
#include "platform/system/files.h"
#include "platform/system/system.h"
#include "support/scratch_folder.h"
#include <gtest/gtest.h>

class SettingsTest : public testing::Test, public FakeTime {
protected:
    ~SettingsTest() override {
        Settings.stop();
        set_maker_values({});
        pretended = {};
    }
    void load(const char* file) {   // JSON with ' for "
        std::string text = file;
        std::replace(text.begin(), text.end(), '\'', '"');
        write_file(SettingsStore::PATH, text);
        Settings.start();
    }
    Value saved() {
        Settings->save_settings();
        write();
        return load_json(SettingsStore::PATH);
    }
    void write() {   // what was asked for in this frame is written in the next
        frame();
        frame();
    }
    ScratchFolder folder;
};

TEST_F(SettingsTest, EveryKeyComesBackAndASecondSaveIsTheSame) {
    Settings.start();
    for (const SettingsKey& key : SETTINGS_KEYS) {   // something else than the default, inside the limits
        const Value value = key.get(*Settings);
        Value other = value.is_text() ? Value("\"ü\"") : value.is_list() ? Value(List{"a"}) : Value(1);
        if (value.is_map()) {
            Map map = value.map();
            map.set("z", List{2.5});
            other = map;
        }
        if (value == other || key.variable == "touch_show_buttons") other = 0;   // this one follows touch_scheme
        key.set(*Settings, key.variable == "channel_browser_view" ? "list" : other);
    }
    saved();
    const std::string first = *read_file(SettingsStore::PATH);
    Settings.start();
    saved();
    EXPECT_TRUE(*read_file(SettingsStore::PATH) == first);

    const Value file = load_json(SettingsStore::PATH);
    std::string sections;
    size_t keys = 0;
    for (const auto& [name, section] : file.map()) {
        sections += name + ' ';
        keys += section.map().size();
    }
    EXPECT_EQ(sections, "audio auth chat conn cosmetics game input integration net servers video ");
    EXPECT_EQ(keys, SETTINGS_KEYS.size()) << "two have the same name";
}

TEST_F(SettingsTest, WhatOlderFilesHold) {
    const struct {
        const char* file;
        const char* variable;
        Value expected;
    } cases[] = {
        {"{}", "das_ms", 250},
        {"{'input': {'das_ms': 90}}", "das_ms", 250},   // the key has a new number
        {"{'input': {'das_ms5': 90}}", "das_ms", 90},
        {"{'conn': {'port': '31458'}}", "last_port", 31458},
        {"{'conn': {'port': []}}", "last_port", 31457},
        {"{'conn': {'nick': 'Player'}}", "nick_chosen", false},
        {"{'conn': {'nick': 'Vex'}}", "nick_chosen", true},
        {"{'conn': {'nick': ' '}}", "nick_chosen", false},
        {"{'servers': {'cache': {'a': 1}}}", "server_list_cache", List()},
        {"{'cosmetics': {'name_style': '', 'name_shimmer': true}}", "cos_name_style", "shimmer"},
        {"{'cosmetics': {'name_style': 'wave', 'name_shimmer': true}}", "cos_name_style", "wave"},
        {"{'cosmetics': {'name_style': ''}}", "cos_name_style", "none"},
        {"{'video': {'touch_buttons': true}}", "touch_scheme", 2},
        {"{'video': {'touch_scheme': 7, 'touch_buttons': true}}", "touch_scheme", 3},
        {"{'video': {'touch_scheme': 7, 'touch_buttons': true}}", "touch_show_buttons", false},
        {"{'video': {'web_cutout': false}}", "cutout_fill", false},
        {"{'video': {'backdrop_hue': 90}}", "backdrop_hue", 30},
        {"{'video': {'ui_size': 50}}", "ui_size", 50},
        {"{'video': {'ui_size_touch': 300}}", "ui_size_touch", 150},
        {"{'video': {'channel_browser_view': 'List'}}", "channel_browser_view", "cards"},
        {"{'video': {'multimesh_field': true}}", "multimesh_field", false},
        {"{'video': {'multimesh_field': true, 'mm_defaults_reset': true}}", "multimesh_field", true},
        {"{'video': {'language': 'fr'}}", "language", "fr"},
        {"{'game': {'playtime': {'online': 120}}}", "playtime",
            Map{{"online", 120}, {"solo", 0}, {"modes", Map()}, {"week_start", ""}, {"week", 0}}},
        {"{'game': {'vs_bot_diff': 9}}", "vs_bot_diff", 5},
        {"{'game': {'episode_difficulty': -1}}", "episode_difficulty", 0},
        {"{'game': {'mode_scores': {'sprint': [1]}, 'marathon_scores': [5000]}}", "mode_scores",
            Map{{"sprint", List{1}}, {"marathon", List{5000}}}},
        {"{'game': {'mode_scores': {'marathon': [1]}, 'marathon_scores': [5000]}}", "mode_scores",
            Map{{"marathon", List{1}}}},
    };
    for (const auto& [file, variable, expected] : cases) {
        load(file);
        EXPECT_EQ(to_json(Settings->value(variable)), to_json(expected)) << variable << " of " << file;
    }
    load("{'cosmetics': {'name_shimmer': true}}");
    EXPECT_FALSE(saved()["cosmetics"].map().has("name_shimmer"));
}

TEST_F(SettingsTest, DefaultsOfPhonesAndTheBrowser) {
    pretended.phone = true;
    load("{'video': {'hide_game_chat': true}, 'game': {'shell_ui': false}}");
    EXPECT_EQ(Settings->bot_difficulty, 2);
    EXPECT_EQ(Settings->chat_font_size, 20);
    EXPECT_EQ(Settings->list_font_size, 20);
    EXPECT_TRUE(Settings->hide_game_chat);
    EXPECT_FALSE(Settings->shell_ui);
    Settings->osk_mode = 1;
    EXPECT_FALSE(Settings->osk_active());

    pretended.browser = true;
    load("{'video': {'hide_game_chat': false, 'chat_font_size': 20}, 'game': {'shell_ui': false}}");
    EXPECT_TRUE(Settings->hide_game_chat);   // phones in the browser have a key of their own
    EXPECT_TRUE(Settings->shell_ui);
    EXPECT_TRUE(Settings->touch_split);
    EXPECT_FALSE(Settings->cutout_fill);
    EXPECT_EQ(Settings->chat_font_size, 24);
    Settings->chat_font_size = 20;
    Settings->touch_split = false;
    EXPECT_FALSE(saved()["video"].map().has("hide_game_chat"));
    Settings.start();   // moved once, not at every start
    EXPECT_EQ(Settings->chat_font_size, 20);
    EXPECT_FALSE(Settings->touch_split);
}

TEST_F(SettingsTest, WritesOnceAFrameAndBeforeTheEnd) {
    Settings.start();
    Settings->nick = "Vex";
    Settings->save_settings();
    EXPECT_FALSE(file_exists(SettingsStore::PATH));
    write();
    EXPECT_EQ(load_json(SettingsStore::PATH)["conn"]["nick"].text(), "Vex");
    Settings->nick = "Nova";
    Settings->save_settings();
    Settings.stop();
    EXPECT_EQ(load_json(SettingsStore::PATH)["conn"]["nick"].text(), "Nova");
}

// Fault: a damaged file counted as empty, and the next save took all progress with it.
TEST_F(SettingsTest, DamagedFileIsKeptAside) {
    load("{'game': {'solo_games': 9000");
    EXPECT_EQ(Settings->solo_games, 0);
    EXPECT_NE(Settings->problem().find("damaged"), std::string::npos);
    saved();
    EXPECT_NE(read_file("zelvarin.cfg.unreadable").value_or("").find("9000"), std::string::npos);
}

TEST_F(SettingsTest, SmallAnswers) {
    Settings.start();
    const std::string id = Settings->get_install_id();
    EXPECT_EQ(id.size(), 32u);
    EXPECT_EQ(Settings->get_install_id(), id);
    const struct {
        int ambience;
        float strength;
    } cases[] = {{-3, 0}, {0, 0}, {1, 0.55f}, {2, 1}, {7, 1}};
    for (auto [ambience, strength] : cases) {
        Settings->ambience = ambience;
        EXPECT_EQ(Settings->ambience_mul(), strength);
    }
    EXPECT_EQ(Settings->roll_random_fighter(), "");
    Settings->fighters = [] { return std::vector<std::string>{"a", "b"}; };
    for (int i = 0; i < 9; ++i) {
        const std::string before = Settings->preferred_fighter;
        EXPECT_NE(Settings->roll_random_fighter(), before);
    }
    Settings->fighters = [] { return std::vector<std::string>{"a"}; };
    EXPECT_EQ(Settings->roll_random_fighter(), "a");
    EXPECT_EQ(Settings->roll_random_fighter(), "a");
    EXPECT_EQ(SettingsStore::default_value("chat_font_size").integer(), 16);
}

TEST_F(SettingsTest, PasswordsStayOnThisDevice) {
    Settings.start();
    Settings->set_nick_cred("GameBox ", "VEX", "geheim");
    Settings->set_nick_cred("gamebox", "vex", "");
    Settings.start();
    EXPECT_EQ(Settings->get_nick_cred(" gamebox", "Vex"), "geheim");
    EXPECT_EQ(read_file(SettingsStore::CREDS_PATH)->find("geheim"), std::string::npos);

    remove_file(SettingsStore::PATH);   // fault: the passwords' key was lost with the settings
    Settings.start();
    EXPECT_EQ(Settings->get_nick_cred("gamebox", "vex"), "geheim");

    write_file(SettingsStore::CREDS_PATH, encrypt(R"({"gamebox|vex": "fremd"})", "another device|"));
    Settings.start();
    EXPECT_EQ(Settings->get_nick_cred("gamebox", "vex"), "");
    EXPECT_TRUE(file_exists("creds.bin.unreadable"));
    Settings->set_nick_cred("gamebox", "nova", "neu");
    Settings->clear_nick_cred("gamebox", "vex");
    write();
    EXPECT_TRUE(file_exists(SettingsStore::CREDS_PATH));
    Settings->clear_nick_cred("gamebox", "nova");
    write();
    EXPECT_FALSE(file_exists(SettingsStore::CREDS_PATH));
}

TEST_F(SettingsTest, PasswordsOfOlderVersions) {
    set_maker_values({{"old_password_key", "abc"}});
    write_file(SettingsStore::CREDS_PATH, encrypt(R"({"box|vex": "newer"})", device_id() + "|salt"));
    // "ser" under "abc", and half a letter
    load("{'auth': {'cred_salt': 'salt', 'nick_creds': {'box|vex': '00', 'box|nova': '1207110'}}}");
    EXPECT_FALSE(load_json(SettingsStore::PATH)["auth"].map().has("nick_creds"));
    remove_file(SettingsStore::PATH);
    Settings.start();
    EXPECT_EQ(Settings->get_nick_cred("box", "vex"), "newer");
    EXPECT_EQ(Settings->get_nick_cred("box", "nova"), "ser");
}

TEST_F(SettingsTest, RecentServersAndOpponents) {
    Settings.start();
    for (const char* host : {"a", "b", "c", "d", "e"}) Settings->add_recent_server(host, 1);
    Settings->add_recent_server("B", 1, "TetriNET");
    Settings->add_recent_server(" c ", 1, "TetriNET");
    Settings->add_recent_server(" ", 1);
    EXPECT_EQ(
        Settings->recent_servers, (std::vector<std::string>{"c:1|TetriNET", "B:1|TetriNET", "e:1", "d:1", "b:1"}));

    Settings->recent_opponents = {"no map"};
    Settings->add_recent_opponents({"A", "", "B", "C"}, "#room");
    Settings->add_recent_opponents({"b "}, "duel");
    std::string seen;
    for (const Value& opponent : Settings->recent_opponents)
        seen += opponent["nick"].text() + '@' + opponent["room"].text() + ' ';
    EXPECT_EQ(seen, "b@duel A@room C@room ");
}

TEST_F(SettingsTest, HeadToHead) {
    Settings.start();
    Settings->h2h_add("\x03 \x02", true);
    EXPECT_EQ(Settings->h2h.size(), 0u);
    for (int i = 0; i < 4; ++i) Settings->h2h_add("[X]\x05Vex", i == 0);
    EXPECT_EQ(Settings->h2h_record("[x]vex"), (std::vector{1, 3}));
    EXPECT_EQ(Settings->rival_key(), "");
    Settings->h2h_add("[x]vex", false);
    for (int i = 0; i < 5; ++i) Settings->h2h_add("later", true);
    EXPECT_EQ(Settings->rival_key(), "[lb]x]vex");   // equal numbers: who came first
    EXPECT_TRUE(Settings->is_rival("[X]Vex"));
    EXPECT_FALSE(Settings->is_rival(""));

    for (int i = 2; i < SettingsStore::H2H_MAX; ++i) Settings->h2h_add("n" + std::to_string(i), true);
    Settings->h2h_add("new", true);
    EXPECT_EQ(Settings->h2h.size(), 400u);
    EXPECT_TRUE(Settings->h2h_record("n2").empty());
    EXPECT_FALSE(Settings->h2h_record("new").empty());
    Settings->h2h.set("zero", List{0, 0});
    EXPECT_TRUE(Settings->h2h_record("zero").empty());
}

// Fault: older versions kept what they knew of Jörg under "jörg", and this one looked under "jorg".
TEST_F(SettingsTest, PeopleWhomOlderVersionsKnew) {
    write_file(SettingsStore::CREDS_PATH,
        encrypt(R"({"box|jörg": "typed", "box|jorg": "known", "box|юрий": "secret"})", device_id() + "|"));
    load(
        "{'chat': {'h2h': {'jörg': [2, 1], 'jorg': [1, 0], '[lb]mül]': [0, 1]}, 'friend_seen': {'jorg': 5, 'jörg': 7}}}");
    for (const char* nick : {"Jörg", "Jorg"}) {
        EXPECT_EQ(Settings->h2h_record(nick), (std::vector{3, 1})) << nick;
        EXPECT_EQ(Settings->get_nick_cred("box", nick), "known") << nick;
    }
    EXPECT_EQ(Settings->h2h_record("[Mül]"), (std::vector{0, 1}));
    EXPECT_EQ(Settings->friend_seen, (Map{{"jorg", 7}}));
    EXPECT_EQ(Settings->get_nick_cred("box", "Юрий"), "secret");
}

class BindingsTest : public SettingsTest {
protected:
    BindingsTest() { Settings.start(); }
    std::string pad(std::string_view action) {   // as the game hears it: "btn:1", sticks as "stick"
        std::string all;
        for (const Input& input : bindings.find(action)->second) {
            if (input.is_key()) continue;
            const bool stick = input.kind == Input::pad_axis && input.code < Pad::left_trigger;
            all += stick ? "stick " : fmt(input.kind == Input::pad_axis ? "axis:%d " : "btn:%d ", input.code);
        }
        return all;
    }
};

TEST_F(BindingsTest, PadButtonsChangePlaces) {
    Settings->pad_rebind("hard_drop", "btn:0");
    EXPECT_EQ(pad("hard_drop"), "btn:11 btn:0 ");
    EXPECT_EQ(pad("rotate_cw"), "btn:3 ");
    EXPECT_EQ(pad("ui_accept"), "btn:0 ");
    Settings->pad_rebind("hard_drop", "");
    EXPECT_EQ(pad("hard_drop"), "btn:11 ");
    EXPECT_EQ(Settings->pad_input_for("hard_drop"), "");
    EXPECT_EQ(SettingsStore::pad_name(Settings->pad_input_for("hard_drop")), "-");
}

TEST_F(BindingsTest, TwinsFollowUntilTheyAreBound) {
    EXPECT_EQ(Settings->pad_input_for("vs_super"), "btn:10");
    Settings->pad_rebind("vs_super", "btn:10");
    EXPECT_EQ(Settings->padbinds.size(), 0u);
    Settings->pad_rebind("target_next", "btn:9");
    EXPECT_EQ(Settings->pad_input_for("target_prev"), "btn:10");
    EXPECT_EQ(Settings->pad_input_for("vs_super"), "btn:9");
    EXPECT_EQ(Settings->pad_input_for("vs_taunt"), "btn:10");
    Settings->pad_rebind("vs_super", "btn:2");
    EXPECT_EQ(Settings->padbinds["hold_piece"].text(), "none");
}

TEST_F(BindingsTest, DamagedPadCodes) {
    for (const char* code : {"btn:x", "btn:1:2", "key:1", "none", ""}) {
        Settings->padbinds = {{"hard_drop", code}};
        Settings->refresh_input_map();
        EXPECT_EQ(pad("hard_drop"), "btn:11 ") << code;
    }
    Settings->padbinds = {{"hard_drop", "axis:1"}};
    Settings->refresh_input_map();
    EXPECT_EQ(pad("hard_drop"), "btn:11 stick ");
    EXPECT_EQ(pad("soft_drop"), "stick btn:12 ");
}

TEST_F(BindingsTest, Keys) {
    for (const auto& [action, label] : SettingsStore::ACTIONS) EXPECT_NE(Settings->keycode_for(action), 0) << action;
    EXPECT_EQ(Settings->keycode_for("revenge"), 'r');
    EXPECT_EQ(bindings["revenge"],
        (std::vector<Input>{{Input::character, 'r'}, {Input::place, 'r'}, {Input::pad_button, Pad::back}}));
    Settings->rebind("special_fire", 'f');
    EXPECT_EQ(bindings["special_fire"][0], (Input{Input::place, 'f'}));
    Settings->keybinds.erase("special_fire");
    Settings->refresh_input_map();
    EXPECT_EQ(Settings->keycode_for("special_fire"), int(Key::enter));
}

// Fault: a server that makes up rooms filled the settings until they could not be saved.
TEST_F(SettingsTest, AMonthKeepsTheRoomsPlayedMost) {
    Settings.start();
    for (int i = 0; i < 3; ++i) MonthLog::online_game("Duel", true);
    for (int i = 0; i < 700; ++i) MonthLog::online_game(fmt("Room%d", i), true);
    const std::string month = MonthLog::key_of();
    EXPECT_LE(MonthLog::get_month(month)["rooms"].map().size(), 300u);
    EXPECT_EQ(MonthLog::summary(month)["room"], Value(List{"Duel", 3}));
}
