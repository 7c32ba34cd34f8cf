// Pictures of 1200 x 630 to post: painted off the screen, saved where the player finds them.
#pragma once
#include "platform/controls/controls.h"

namespace CardExport {

constexpr Vec2 SIZE{1200, 630};
using Paint = std::function<void(Canvas&)>;

// `done` gets the file's full path, or nothing when no folder took it. Without folders: default_dirs().
void save(Owner*, const Paint&, const std::string& stem, std::function<void(std::string path)> done,
    std::vector<std::string> folders = {});
std::vector<std::string> default_dirs();
std::string where_shown(const std::string& path);   // the folder as players know it; empty if they cannot reach it
std::string safe(const std::string& nick);          // the nick without letters that file names must not have

// What both cards are painted with.
// banner: a picture; empty: the theme's backdrop
void ground(Canvas&, const std::string& banner, float veil, Color frame);
void logo(Canvas&, Rect);
constexpr float CAPTION_FS = 22;
constexpr Color CAPTION_INK{0.8f, 0.8f, 0.9f};
Color bright();   // colours for cards, which are dark in light themes, too
Color readable(Color);
Ink soft_rim(Ink, float width);   // with a soft dark rim, so that a text can be read on any picture
// A line of text; one that is wider than `width` gets smaller, then it is cut
struct Line {
    float size;
    Color color;
    float width = 0;
    Align align = Align::start;
    bool strong = false;
};
void line(Canvas&, Vec2 baseline, const std::string& text, const Line&);

}
