// The story campaign, from its opening film to the last card: a screen with films, season, briefings and results, and
// the lead of the rounds that are its missions. One page shows at a time, and build() makes that page from the members
// here, so it is still there after a new theme or on a turned phone. Wipes, the title and the count lie over all
// screens and are not built anew.
//
// palisar.cpp          coming and going, pages, films, the ways between episodes
// palisar_mission.cpp  a mission: launch, opening lines, count, pause, result
#pragma once
#include "game/runner.h"
#include "ui/frame/theme_guest.h"
#include "ui/kit/screen.h"
#include "ui/play/round_lead.h"

class EpisodeScene;
class MainScreen;

class Palisar : public Screen, public RoundLead {
public:
    explicit Palisar(MainScreen&);
    ~Palisar() override;
    static constexpr const char* OPENING = "assets/video/episode/palisar_opening.ogv";
    void start();

    // Where the player is, and what he has chosen
    int ep = 0, mi = 0;               // episode and mission, from 0
    std::vector<std::string> squad;   // members who go on the next mission; the first one starts on point
    // The open briefing. said: speeches that have been typed out once
    struct Briefing {
        int page = 0;
        bool squad_seen = false;
        std::set<std::string> said{};
    } brief;
    bool basics_open = false;   // whether briefings show the basics unfolded
    int turned = 0;             // -1 or 1: the season's arrow that was just pressed, as it keeps the focus
    // How the last mission ended
    struct Result {
        bool won = false, bonus = false, new_medal = false;
        int stars = 0, fell = 0, level = 0;
        std::string why{};
    } result;
    struct Card {
        std::string title{}, body{}, art{}, sting{};
    } card;

    // From page to page
    void show_season();
    void switch_episode(int by);
    void briefing(int mission);
    void next_mission();
    void start_mission();
    void play_ending();
    void exit();
    void watch(const std::vector<std::string>& clips, bool with_title);   // films, then the season again
    void go_on();                                                         // ends a film or a card

    // Screen
    void build(Control& panel) override;
    bool back() override;
    float scale() const override;

    // RoundLead
    bool round_over(bool won) override;
    bool pause() override;
    bool leave() override;
    Screen* screen() override { return this; }
    void close() override;

private:
    enum class Page { none, film, season, briefing, card, result };
    // Where a mission stands. The intro lasts until GO
    enum class Leg { none, intro, play, over };

    // ---- palisar.cpp
    void _show(Page), _fill(), _follow_window();
    void _play(std::vector<std::string> clips, Fn after, int delay_ms = 0);
    void _show_card(Card, Fn after);
    bool _opens_first_time(Fn after);   // shows a new episode's films and the title; false: the player has seen them
    void _title(Fn after);
    void _wipe(float hold, Fn covered, Fn open = {});   // a second wipe waits for the first

    MainScreen& _main;
    ThemeGuest _theme;
    struct Visit {   // from start() to close()
        bool open = false;
        Page page = Page::none;
        std::vector<std::string> clips{};   // the film that plays, then those that follow
        int film_delay = 0;
        Fn after{};                // what follows the film or card
        Weak<Control> curtain{};   // the wipe or title that lies over everything
        Fn next_wipe{};
        std::pair<bool, bool> shape{};   // of the window for which the page was made: narrow, a phone lying flat
    } _visit;
    Soon _new_size{this, [this] { _follow_window(); }};
    Wait _wait;   // until a card ends, or the result shows

    // ---- palisar_mission.cpp
    void _launch(), _add_scene(), _begin_intro(), _count(), _press(Event&);
    void _open_pause(), _show_result(), _end_mission(), _record(), _log(std::string_view result) const;

    struct Mission {   // from its launch to the next page
        Leg leg = Leg::none;
        std::shared_ptr<Runner> rules{};
        std::unique_ptr<EpisodeScene> scene{};
        Weak<Control> view{};   // draws the scene over the game's screen
        Weak<Control> counting{}, pause{};
    } _mission;
};
