// What screens are built with: buttons, texts, panels, cards, signs and the focus ring. Each function adds a new
// control to the one given first. Colours and boxes come from core/looks.h, scrolling from scrolling.h, dialogs from
// popups.h.
#pragma once
#include "core/looks.h"
#include "platform/controls/controls.h"

// Buttons. A screen's main button is a block button, dialogs have neon buttons, rows and headings small ones.
Button& block_button(Control& to, Text, Color);
void set_block_text(Button& block, Text);                            // a new text makes the block's edges flash
Button& neon_button(Control& to, Text, Color, bool first = false);   // first: the button glows
Button& small_button(Control& to, Text, bool leads_into_game = false);
// Without frame and focus, for "✕" and arrows
Button& flat_button(Control& to, Text, Color, float size, Text tooltip = {});
void solidify_overlay_button(Button&, Color accent);   // makes a neon button legible over busy pictures
void add_button_juice(Button&);   // brightens the button when pressed; the buttons above already do so
// Only one of a parent's tabs can be chosen; small: a chip, for filters
Toggle& add_tab(Control& to, Text, bool small = false);

// Buttons of equal width in one line, or one above the other if the line is too short.
class ButtonRow : public Control {
public:
    Button& button(Text, Color, bool first = false);

protected:
    float measure_width() const override, measure_height(float width) const override;
    void arrange() override;

private:
    bool _fits(float width) const;
};

bool phone_is_upright();
bool phone_lies_flat();
Vec2 window_pixels();   // the window's size in real pixels, whatever the scale of its contents
float menu_scale();     // scale of the menus; on an upright phone they fill the window's width

// Calls `fit` now and after each change of the window's size, such as the turn of a phone
void fit_to_window(Control& owner, Fn fit);
void keep_over_keyboard(Control&);   // moves the control up while a phone's keyboard hides the field with the caret

// Texts and panels
Label& add_wrapped(Control& to, Text, Ink);   // a text that wraps into several lines
// For the player's name. Typing replaces the default "Player"
TextField& add_name_field(Control& to, const std::string& name);
Panel& add_pill(Control& to, Text, Color);         // a short mark: "SRS", "FRIEND"
Panel& add_badge(Control& to, int count, Color);   // none for 0
Control& add_spacer(Control& to, float height);
Panel& framed_panel(Control& to, Color accent);
// A box around lists and logs: white under the classic chrome, else invisible
Panel& classic_scroll_box(Control& to);
Ink log_ink(bool dark = false);   // for the texts in such a box

// Focus
bool takes_focus(const Control&);   // whether keys can reach the control now
Control* first_stop(Control& in);   // the first button that takes the focus, else the first control that does
bool focus_first(Control& in);      // does nothing on phones without a pad

// A frame around the control with the focus, while the player steers by keys or pad. The window has just one: it
// travels from control to control.
class FocusRing : public Control {
public:
    FocusRing();

protected:
    void draw(Canvas&) override;

private:
    void _follow(float seconds);
    Weak<Control> _at;
    Rect _from, _now;
    float _part = 1;
};

// Signs of one colour (kit_signs.cpp), drawn in a square in the middle of the rectangle; arrows fill the rectangle. An
// unknown kind is drawn as "info".
void draw_sign(Canvas&, Rect, std::string_view kind, Color);
void set_sign(Button&, std::string kind, float side = 18);   // before the button's text, in the text's colour
class IconGlyph : public Control {
public:
    explicit IconGlyph(std::string kind = "info", Color = {0.7f, 0.9f, 1});

protected:
    void draw(Canvas&) override;

private:
    std::string _kind;
    Color _color;
};

// Cards: words on the left, before a picture in the theme's colours (kit_cards.cpp). The picture has two layers:
// `ground` is its background, `toys` are the things and people in front.
struct CardArt {
    Picture ground, toys;
};
// Calls `show` once the picture "quick", "daily" ... is loaded, or at once if it already is
void load_card_art(Owner*, const std::string& name, std::function<void(const CardArt&)> show);
class CardPicture : public Control {   // a card's picture without words, for rows
public:
    explicit CardPicture(const std::string& art, float radius = 6);

protected:
    void draw(Canvas&) override;

private:
    CardArt _art;
    float _radius;
};
class Card : public Button {
public:
    // first: the card glows and has a larger title
    Card(Text title, Text blurb, const std::string& art, bool first = false);
    void set_blurb(Text);
    void set_note(Text, Color);   // at the card's foot: "● 12 online"
    void set_left_out(bool);      // for what only the full game has: the card is dark, but can be pressed
    void turn_to(Text title, Text blurb, const std::string& art);   // the card fades to other words and another picture

protected:
    void draw(Canvas&) override;
    void state_changed() override;

private:
    Ink _title_ink() const;
    Label *_title, *_blurb, *_note;
    Weak<Control> _left_out;
    CardArt _art, _old;
    bool _first, _lit = false;
    // 0 to 1: how far the toys have risen; how far the new picture has replaced the old one
    float _risen = 0, _turned = 1;
    Wait _rising, _turning;
};
