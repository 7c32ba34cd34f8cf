// The head of HOME: a greeting, a line about the player or the servers, and the news with their pictures.
#pragma once
#include "ui/records/news_feed.h"
#include "ui/shell/page.h"
#include "ui/shell/turning.h"

class HomeHero {
public:
    explicit HomeHero(Shell&);
    void build(Control& to);
    Turning news, state;   // state: the lines about the player and the servers, one after the other

private:
    struct Line {
        std::string value{}, text{};   // value: shown large before the text
        Color color{};
        enum { nothing, room, lobby, recap, community } leads_to = nothing;
        std::string where{};
        bool operator==(const Line&) const = default;
    };
    std::vector<Line> _lines_now() const;
    void _add_greeting(Control& to), _show_state(), _show_news(int way), _open(const Line&), _open_news(const News&);

    Shell& _shell;
    MainScreen& _main;
    std::vector<Line> _lines;
    std::vector<News> _news;
    Weak<Control> _card, _dots;   // the card with the news, and its dots
};
std::string lobby_line(const MainScreen&);   // tells who is in the main lobby: "Ann and Bob are in #Lobby"
int in_home_lobby(const MainScreen&);
