// Notices that come and go above every screen, and the inbox that keeps the last 20 of them.
// All texts are plain: they are escaped here, once.
#pragma once
#include "base/geometry.h"
#include "base/value.h"
#include "platform/controls/control.h"

class MainScreen;

struct Notice {
    std::string glyph, text;
    double t = 0;                                  // Unix seconds of its last occurrence
    std::string kind{};                            // "achv", "theme", "friend", "room" ...; empty: none
    Map data{};                                    // what the reader's action on it needs
};

class Toasts : public Owner {
public:
    static constexpr size_t INBOX_MAX = 20;
    explicit Toasts(MainScreen&);

    void notice(const std::string& glyph, const std::string& text, Color accent, const std::string& kind = {}, const Map& data = {});
    void achievement(const std::string& glyph, const std::string& title, const std::string& kind = "achv", const Map& data = {});
    void show_toast(const Markup& body, Color accent, bool impact = false);   // without a record in the inbox

    // Of one occasion each
    void gmsg(const Markup& body);                 // a game message while its log can't be read
    void hide_gmsg();
    void boss_taunt(const std::string& raw);
    void pm(const std::string& nick, const std::string& preview);
    void hide_pm();
    void raid_result(bool won, const std::string& text);
    void raid_fallen(const std::string& nick);
    void ritual_nudge(int days);
    void chat(int slot, const std::string& text, bool action);

    std::vector<Notice> inbox;                     // newest first
    int inbox_unread = 0;
    void inbox_read(), clear_inbox();
    Signal<> inbox_changed;

private:
    MainScreen& _main;
};
