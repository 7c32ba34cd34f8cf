// The story campaign, from its opening film to the last card: it is the screen of films, season, briefings and results,
// and leads the rounds of its missions. One page shows at a time; build() makes it from what stands here, so a new
// theme or a turned phone finds it again. A wipe, the title or the count lie over everything, and survive that by
// themselves.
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

    // The player's choices, and where he is
    int ep = 0, mi = 0;               // from 0
    std::vector<std::string> squad;   // of the next mission; the first one starts on point
    // said: speeches that needn't be typed again
    struct Briefing {
        int page = 0;
        bool squad_seen = false;
        std::set<std::string> said{};
    } brief;
    bool basics_open = false;   // from one briefing to the next
    int turned = 0;             // the season's arrow that has just been pressed keeps the focus
    // of the last mission
    struct Result {
        bool won = false, bonus = false, new_medal = false;
        int stars = 0, fell = 0, level = 0;
        std::string why{};
    } result;
    struct Card {
        std::string title{}, body{}, art{}, sting{};
    } card;

    // The ways between its pages
    void show_season(), switch_episode(int by), briefing(int mission), next_mission(), start_mission(), play_ending(),
        exit();
    void watch(const std::vector<std::string>& clips, bool with_title);   // and back to the season
    void go_on();                                                         // from a film or a card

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
    // of a mission; the count is the intro's end
    enum class Leg { none, intro, play, over };

    // ---- palisar.cpp
    void _show(Page);
    void _play(std::vector<std::string> clips, Fn after, int delay_ms = 0);
    void _show_card(Card, Fn after);
    bool _opens_first_time(Fn after);   // with its films and the title
    void _title(Fn after);
    void _wipe(float hold, Fn covered, Fn open = {});   // one after the other

    MainScreen& _main;
    ThemeGuest _theme;
    struct Visit {   // from start() to close()
        bool open = false;
        Page page = Page::none;
        std::vector<std::string> clips{};   // the one that plays, and those that follow
        int film_delay = 0;
        Fn after{};                // of the film or card
        Weak<Control> curtain{};   // a wipe or the title
        Fn next_wipe{};
    } _visit;
    Wait _wait;   // for a card's end, or a result

    // ---- palisar_mission.cpp
    void _launch(), _add_scene(), _begin_intro(), _count(), _press(Event&);
    void _open_pause(), _show_result(), _end_mission(), _record(), _log(std::string_view result) const;

    struct Mission {   // from its launch to the next page
        Leg leg = Leg::none;
        std::shared_ptr<Runner> rules{};
        std::unique_ptr<EpisodeScene> scene{};
        Weak<Control> view{};   // of the scene, over the game's screen
        Weak<Control> counting{}, pause{};
    } _mission;
};
