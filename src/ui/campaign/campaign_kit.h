// What the campaign's screens share: amber on night blue over a painting, its logo, stars and medals.
#pragma once
#include "game/episode.h"
#include "ui/kit/kit.h"

namespace CampaignKit {

constexpr Color SIGNAL = Episode::SIGNAL, NAVY{0.04f, 0.06f, 0.14f, 0.94f}, INK{0.02f, 0.02f, 0.05f},
                RED{1, 0.32f, 0.38f}, PALE{0.75f, 0.85f, 1};
constexpr const char *LOGO = "assets/images/episode/palisar_logo.png",
                     *MENU_MUSIC = "assets/audio/music/palisar_menu.ogg";
constexpr int SILVER = 2, GOLD = 3;   // medals, by the difficulty that earns them

std::string picture_path(const std::string& name);   // path of a picture of the campaign
// Covers the whole screen with a painting under scan lines
void add_ground(Control& to, const std::string& picture, float dim);
Panel& add_card(Control& to, Color edge = SIGNAL);
void add_logo(Control& to, float height);
Label& add_title(Control& to, const std::string& text, float size, Color = SIGNAL);
bool is_narrow();                                                     // true for a window that is higher than wide
void turn_by_shoulders(Control& view, std::function<void(int by)>);   // by the pad's shoulder buttons, Page Up and Down
void focus_soon(Button&);                                             // once the screen has been laid out

std::string stars_text(int won, int of = 3);
int medal_of(std::string_view mission);   // the player's best medal; 0: none
const char* medal_name(int medal);
Color medal_color(int medal);

class MedalSign : public Control {   // a shield; an empty outline without a medal
public:
    MedalSign(int medal, float size);

protected:
    void draw(Canvas&) override;

private:
    int _medal;
};

}
