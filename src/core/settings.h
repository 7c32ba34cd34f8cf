// What the player chose and reached, kept in one file that several running games may share.
// Read and assign the values by name, then call save_settings(): what changed in a frame is written once, after its
// end, in the background. What still waits is written when the game ends, pauses or starts itself anew, and what failed
// is tried again. `SettingsValues()` has the defaults.
#pragma once
#include "base/frame.h"
#include "base/service.h"
#include "base/signals.h"
#include "core/settings_values.h"
#include "core/shared_file.h"
#include "platform/system/input.h"

class SettingsStore : public Owner, public SettingsValues {
public:
    static constexpr const char *PATH = "zelvarin.cfg", *CREDS_PATH = "creds.bin";
    static constexpr int SERVER_LIST_TTL = 1800, RECENT_MAX = 5, RECENT_OPPONENTS_MAX = 5, H2H_MAX = 400, RIVAL_MIN = 5;

    SettingsStore();
    ~SettingsStore() override;

    // settings.cpp
    void save_settings();
    void save_settings_soon();   // half a second after the last call: for sliders
    // What the player has to know about the files, in one or two sentences; mostly empty
    std::string problem() const;
    Signal<> problem_changed;       // show problem() when the screens come up, and again after this signal
    std::string get_install_id();   // made on first use
    static bool web_phone();        // the browser build on a phone
    bool osk_active() const;        // on-screen keyboard
    void apply_fullscreen() const;
    std::string roll_random_fighter();   // chooses another fighter than now, who becomes the preferred one
    std::string costume_for(std::string_view fighter) const;   // empty: none
    // start-up code fills these in
    std::function<std::vector<std::string>()> fighters = [] { return std::vector<std::string>(); };
    std::function<bool(const std::string& costume)> costume_exists = [](const std::string&) { return false; };

    // settings_keys.cpp: variables by name, for option lists and presets
    Value value(std::string_view variable) const;
    void set_value(std::string_view variable, const Value&);
    static Value default_value(std::string_view variable);

    // settings_passwords.cpp: passwords of registered nicks, by server and nick, in a file that only this device can
    // read
    std::string get_nick_cred(std::string_view host, std::string_view nick);   // empty: none
    void set_nick_cred(std::string_view host, std::string_view nick, std::string_view password);
    void clear_nick_cred(std::string_view host, std::string_view nick);

    // settings_recent.cpp
    void add_recent_server(std::string_view host, int port, std::string_view mode = {});
    void add_recent_opponents(const std::vector<std::string>& nicks, std::string_view room);
    void h2h_add(std::string_view nick, bool won);              // the caller saves
    std::vector<int> h2h_record(std::string_view nick) const;   // wins and losses, or nothing
    std::string rival_key() const;
    bool is_rival(std::string_view nick) const;

    // settings_bindings.cpp: keys and pad buttons. Whoever binds saves
    static const std::vector<std::string> PAD_ACTIONS;
    void refresh_input_map();
    void rebind(std::string_view action, int key);
    // An action that had this button gets the old one in exchange. An empty code leaves the action without a button
    void pad_rebind(std::string_view action, std::string_view code);
    // The usual buttons of the game's actions
    static const std::map<std::string, std::vector<Input>, std::less<>>& pad_default_map();
    static bool has_gamepad();
    static bool is_steam_deck();

private:
    void _load();
    Map _as_file() const;
    void _save_what_waits();
    Map& _passwords();   // by "host|nick"; reads the file when first asked, for that takes a while
    void _move_old_passwords();

    SharedFile _file;
    std::optional<SharedFile> _password_file;   // opened when first needed
    bool _unsaved = false, _ending = false, _was_damaged = false;
    std::optional<Map> _known_passwords;
    Map _old_passwords;   // of the first versions; they stay in the file until they have moved
    Soon _save_now{this, [this] { _save_what_waits(); }};
    Wait _save_later;
};
inline Service<SettingsStore> Settings;
