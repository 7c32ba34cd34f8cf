// Notices that appear for a moment above every screen, and the inbox that keeps the last 20 of them. Give names and
// texts plain or raw: they are escaped here. Each kind of toast has one panel, so a new toast replaces an older one of
// its kind, and stays for the full time.
#pragma once
#include "base/frame.h"
#include "base/signals.h"
#include "base/value.h"
#include "platform/controls/controls.h"
#include <array>

class MainScreen;

struct Notice {
    std::string glyph, text;
    double t = 0;         // Unix time, in seconds, at which the notice came last
    std::string kind{};   // "achv", "theme", "friend", "room" ...; empty: none
    Map data{};           // data for the button that the inbox shows with the notice
};

class Toasts : public Owner {
public:
    static constexpr size_t INBOX_MAX = 20;
    explicit Toasts(MainScreen&);

    void notice(const std::string& glyph, const std::string& text, Color accent, const std::string& kind = {},
        const Map& data = {});
    void achievement(
        const std::string& glyph, const std::string& title, const std::string& kind = "achv", const Map& data = {});
    void show_toast(const Markup& body, Color accent, bool impact = false);   // without a record in the inbox
    void status(const std::string& text);       // a toast for something unimportant, not kept either
    void end_status(const std::string& text);   // takes that toast away when its text is no longer true

    void gmsg(const Markup& body);   // shows a message of the game while the game's log is hidden
    void hide_gmsg() { _hide(game); }
    void boss_taunt(const std::string& raw);
    void pm(const std::string& nick, const std::string& preview);
    void hide_pm() { _hide(private_message); }
    void raid_result(bool won, const std::string& text);
    void raid_fallen(const std::string& nick);
    void ritual_nudge(int days);   // reminds the player of a streak of that many days
    void chat(int slot, const std::string& text, bool action);

    std::vector<Notice> inbox;   // newest first
    int inbox_unread = 0;
    void inbox_read();
    void clear_inbox();
    Signal<> inbox_changed;

private:
    enum Kind { general, game, boss, private_message, raid, fallen, ritual, chat_line, KINDS };
    struct Style {
        Color fill, edge;
        float border, glow, size, phone_size, least, most;
        int ms;
    };
    Panel& _show(Kind, const Style&, const Markup&, Action<> pressed = {});
    void _fade(Kind), _hide(Kind);
    void _pop(Panel&, float from, float over);
    void _shockwave(Vec2 center, Color);
    void _inbox_add(Notice);

    MainScreen& _main;
    Weak<Control> _layer;
    std::array<Weak<Panel>, KINDS> _panels;
    std::array<Wait, KINDS> _ends;
};
