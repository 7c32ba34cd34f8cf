// What screens are built with, on top of the looks of core/looks.h: buttons, texts, panels, cards, signs and the focus
// ring. Everything adds itself to the control given first. Scrolling lies in scrolling.h, dialogs in popups.h.
#pragma once
#include "core/looks.h"
#include "platform/controls/controls.h"

// Buttons. A screen has one block, its main button; dialogs have neon buttons; rows and heads small ones.
Button& block_button(Control& to, Text, Color);
void set_block_text(Button& block, Text);                            // a new text makes the block's edges flash
Button& neon_button(Control& to, Text, Color, bool first = false);   // first: the one that glows
Button& small_button(Control& to, Text, bool leads_into_game = false);
// No frame, takes no focus: "✕", arrows
Button& flat_button(Control& to, Text, Color, float size, Text tooltip = {});
void solidify_overlay_button(Button&, Color accent);   // a neon button over busy pictures
void add_button_juice(Button&);                        // brightens when pressed; the buttons above have it
// One of a parent's tabs is chosen; small: chips, for filters
Toggle& add_tab(Control& to, Text, bool small = false);

// Buttons that share their line equally. Too little room: one above the other.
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
Vec2 window_pixels();   // whole ones: the same whatever the scale of the contents is now
float menu_scale();     // of the menus on phones: held upright, they are as large as the width allows

// Calls `fit` now and whenever the window has another size, so after the turn of a phone, too
void fit_to_window(Control& owner, Fn fit);
void keep_over_keyboard(Control&);   // moves it up while a phone's keyboard hides the field that one types in

// Texts and panels
Label& add_wrapped(Control& to, Text, Ink);   // as wide as there is room, in as many lines as it takes
// The player's; what one types takes the place of "Player"
TextField& add_name_field(Control& to, const std::string& name);
Panel& add_pill(Control& to, Text, Color);         // a word about something: "SRS", "FRIEND"
Panel& add_badge(Control& to, int count, Color);   // none for 0
Control& add_spacer(Control& to, float height);
Panel& framed_panel(Control& to, Color accent);
// Around lists and logs: white under the classic chrome, else nothing to see
Panel& classic_scroll_box(Control& to);
Ink log_ink(bool dark = false);   // of the texts in it

// Focus
bool takes_focus(const Control&);   // by keys, and enabled
Control* first_stop(Control& in);   // the first button that takes the focus, else the first control that does
bool focus_first(Control& in);      // not on phones without a pad

// The frame that travels to what has the focus, while the player steers by keys or pad. One for the whole window.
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

// Signs of one colour (kit_signs.cpp). In a square in the middle of the rectangle; arrows fill it. An unknown kind is
// "info".
void draw_sign(Canvas&, Rect, std::string_view kind, Color);
void set_sign(Button&, std::string kind, float side = 18);   // before its text, in the text's colour
class IconGlyph : public Control {
public:
    explicit IconGlyph(std::string kind = "info", Color = {0.7f, 0.9f, 1});

protected:
    void draw(Canvas&) override;

private:
    std::string _kind;
    Color _color;
};

// Cards: a picture in the theme's colours in two layers, the words before it on the left (kit_cards.cpp).
struct CardArt {
    Picture ground, toys;
};
// At once when it is known; "quick", "daily" ...
void load_card_art(Owner*, const std::string& name, std::function<void(const CardArt&)> show);
class CardPicture : public Control {   // both layers by themselves, for rows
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
    // The first one glows, its title is larger
    Card(Text title, Text blurb, const std::string& art, bool first = false);
    void set_blurb(Text);
    void set_note(Text, Color);   // at the foot: "● 12 online"
    void set_left_out(bool);      // only the full game has it: dark, but it can be pressed
    void turn_to(Text title, Text blurb, const std::string& art);   // fades over to something else

protected:
    void draw(Canvas&) override;
    void state_changed() override;

private:
    Ink _title_ink() const;
    Label *_title, *_blurb, *_note;
    Weak<Control> _left_out;
    CardArt _art, _old;
    bool _first, _lit = false;
    float _risen = 0, _turned = 1;   // the toys; from the old picture to the new one
    Wait _rising, _turning;
};
