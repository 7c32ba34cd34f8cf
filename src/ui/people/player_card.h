// A player's card, which ProfileCard opens.
#pragma once
#include "ui/kit/dialog.h"

class MainScreen;
class RadarChart;

class PlayerCard : public Popup {
public:
    struct Place {
        Vec2 at{};
        bool in_game = false;
        Rect over{};
        bool hovers() const { return in_game && over.w > 0; }
    };
    PlayerCard(MainScreen&, int slot, const std::string& nick, Place);
    int slot() const { return _slot; }
    bool hovers() const { return _place.hovers(); }
    void on_whois(const Map&);

protected:
    void arrange() override;

private:
    enum Page { profile, stats, game, PAGES };
    void _add_head(Control&);
    void _add_pages(Control&);
    void _add_actions(Control&);
    void _action(Control&, const std::string& sign, const std::string& text, Fn run);
    void _pick(Page);
    void _leave_with_pointer();
    void _show_status(const Map&);
    void _show_badges(const Map&);
    void _show_link(const Map&);
    void _show_stats(const Map&);
    void _show_game(const Map&);
    void _pill(const std::string& text, Color, const std::string& tooltip = {});
    void _show_session();
    void _say_no_stats(const std::string&);
    Color _accent() const;

    MainScreen& _main;
    int _slot;
    std::string _nick;   // raw, as it goes to the server
    Place _place;
    bool _own, _to_game;   // to_game: the card turns to the game's page at the first answer about the game
    int64_t _since_ms;
    Wait _unanswered;
    Panel* _card;
    Label *_status, *_source, *_figures, *_no_stats, *_hint;
    Flow* _badges;
    Button* _web;
    RadarChart* _radar;
    RichText* _game;
    std::array<Toggle*, PAGES> _tabs{};
    std::array<Control*, PAGES> _pages{};
};
