// The kinds of controls. Setters are silent; press(), choose(), slide(), type() and scroll() act for the player
// and fire the player's signals. Sources: boxes, label, rich_text, buttons, menu, text_field, slider, scroll_area,
// picture_box, video_box and color_picker.cpp.
#pragma once
#include "platform/controls/control.h"

class Strip : public Control {   // a row or a column; set_way() turns one into the other
public:
    enum Way { across, down };
    explicit Strip(Way, float gap = 0);
    Way way() const;
    void set_way(Way);

protected:
    float measure_width() const override, measure_height(float width) const override;
    void arrange() override;

private:
    Way _way;
    float _gap;
};
class Row : public Strip {
public:
    explicit Row(float gap = 0) : Strip(across, gap) {}
};
class Column : public Strip {
public:
    explicit Column(float gap = 0) : Strip(down, gap) {}
};
class Flow : public Control {   // a row that wraps
public:
    explicit Flow(Vec2 gaps = {}, Align lines = Align::start);

protected:
    float measure_width() const override, measure_height(float width) const override;
    void arrange() override;

private:
    Vec2 _gaps;
    Align _lines;
};
class Grid : public Control {
public:
    explicit Grid(int columns, Vec2 gaps = {});
    void set_columns(int);
    void grow_rows(bool);   // rows share the height that is left; else they stand at the top

protected:
    float measure_width() const override, measure_height(float width) const override;
    void arrange() override;

private:
    struct Cells;
    int _columns;
    Vec2 _gaps;
    bool _rows_grow = false;
};
class Split : public Control {   // two children and a bar to drag
public:
    explicit Split(bool side_by_side = true);
    // How far the bar is from its natural place: the middle, or as the children's expand() weights say
    float offset() const;
    void set_offset(float);   // kept as given; what is shown leaves both sides their minimum
    Signal<float> moved;      // by the player

protected:
    float measure_width() const override, measure_height(float width) const override;
    void arrange() override;
    void draw(Canvas&) override;

private:
    struct Halves;
    Halves _halves() const;
    void _drag(Event&);
    bool _across, _dragged = false;
    Control* _grip;   // lies over both sides, as fingers need more than the bar
    float _offset = 0, _from = 0;
};
class Panel : public Control {   // the box's inner margins hold the children
public:
    explicit Panel(Box = {});
    const Box& box() const;
    void set_box(Box);

protected:
    float measure_width() const override, measure_height(float width) const override;
    void arrange() override;
    void draw(Canvas&) override;

private:
    Box _box;
};
class Drawing : public Control {   // for what needs no class of its own
public:
    explicit Drawing(std::function<void(Canvas&)> draw);

protected:
    void draw(Canvas&) override;

private:
    std::function<void(Canvas&)> _draw;
};

enum class Fit { inside, cover, stretch };
Rect fitted(Vec2 picture, Vec2 room, Fit);   // where a picture of that size lies; with `cover` it juts out
class PictureBox : public Control {          // asks for no room by itself
public:
    explicit PictureBox(Picture = {}, Fit = Fit::inside);
    const Picture& picture() const;
    void set_picture(Picture);
    void set_fit(Fit);
    void set_radius(Corners);
    void keep_in_view(Vec2 part);   // with `cover`: the point that stays in view, in fractions; the middle at first

protected:
    void draw(Canvas&) override;

private:
    Picture _picture;
    Fit _fit;
    Vec2 _kept{0.5f, 0.5f};
    Corners _radius;
};
class Video : public Control {
public:
    Video();
    ~Video() override;
    void play(std::string_view path);   // `finished` comes for a missing file too
    void stop();
    void set_paused(bool);
    void set_loop(bool);
    void set_fit(Fit);
    void set_bus(class Bus&);
    bool playing() const;
    Signal<> finished;

protected:
    void draw(Canvas&) override;

private:
    std::unique_ptr<struct VideoState> _video;
};

// what a long text does
enum class Overflow { grow, cut, wrap };
class Label : public Control {
public:
    explicit Label(Text = {}, Ink = {});
    const std::string& text() const;
    void set_text(Text);
    void set_ink(Ink);
    void set_align(Align across, Align down = Align::center);
    void set_overflow(Overflow);
    void set_max_lines(int);

protected:
    float measure_width() const override, measure_height(float width) const override, wanted_width() const override;
    void draw(Canvas&) override;
    void restyled() override;

private:
    const std::vector<std::string>& _wrapped(float width) const;
    std::string _text;
    Ink _ink;
    Align _across = Align::start, _down = Align::center;
    Overflow _overflow = Overflow::grow;
    int _max_lines = 0;
    mutable std::vector<std::string> _lines;
    mutable float _lines_width = -1;
};

// Tags: b i u s, color= bgcolor= font= font_size= outline= outline_color=, center, right, link=, img= (with width= or
// height=), table= (columns) cell, lb. They may cross. An unknown one is shown as text.
class RichText : public Control {
public:
    explicit RichText(Markup = {}, Ink = {});
    ~RichText() override;
    void set_markup(Markup);
    void set_ink(Ink);
    void set_overflow(Overflow);
    void set_selectable(bool);
    void set_line_gap(float);
    void show_characters(int count);   // shows only so many letters, without wrapping anew; -1: all
    std::string text() const;          // without tags
    std::string selected() const;

    void append(Markup paragraph);   // for logs: paragraphs above are not laid out again
    void drop_first(int paragraphs);
    int paragraphs() const;
    Rect paragraph_rect(int) const;
    Signal<std::string> link_pressed, link_hovered;   // hovered: empty when left

protected:
    float measure_width() const override, measure_height(float width) const override, wanted_width() const override;
    void arrange() override;
    void draw(Canvas&) override;
    void handle(Event&) override;
    void restyled() override;
    void state_changed() override;

private:
    std::unique_ptr<struct RichState> _rich;
};
// Effects are tags too: [wave amp=22 freq=5]. wave, shake, tornado, pulse and rainbow are there.
struct Letter {
    int index;       // within the tag
    float seconds;   // since the text was set
    Color color;
    Transform transform;   // starts at the letter's place on the baseline
};
using LetterEffect = std::function<void(Letter&, const Map& values)>;
void add_letter_effect(std::string tag, LetterEffect);

class Button : public Control {
public:
    explicit Button(Text = {});
    const std::string& text() const;
    void set_text(Text);
    void set_icon(Picture, float most_width = 0);
    void set_look(Look);
    void set_align(Align);
    void set_overflow(Overflow);
    void set_disabled(bool);
    // In place of an icon, in the text's colour of each state
    void set_sign(std::function<void(Canvas&, Rect, Color)> draw, Vec2 size);
    bool disabled() const;
    bool down() const;   // held, with the pointer on it
    virtual void press();
    Signal<> pressed, went_down, went_up;

protected:
    float measure_width() const override, measure_height(float width) const override, wanted_width() const override;
    void arrange() override;
    void draw(Canvas&) override;
    void handle(Event&) override;
    void restyled() override;
    void state_changed() override;

    virtual bool lit() const;   // shows the pressed look: held down, or on
    virtual const Look& look() const;
    const Look& look_or(std::optional<Look> Skin::* kind) const;   // its own, else the skin's
    virtual float tail_width() const;                              // room at the end for a sign, such as a list's arrow
    const Look::State& state() const;
    Color text_color() const;
    Overflow overflow() const { return _overflow; }
    Ink ink() const;
    float width_of(const std::string& text, const Picture& icon, float icon_width) const;

private:
    void _hold(int by), _let_go(bool press);
    Rect _content() const;
    Vec2 _icon_size() const;
    float _whole_width() const;
    static constexpr int NOBODY = -1, KEY = -2;
    std::string _text;
    Picture _icon;
    float _icon_width = 0;
    std::function<void(Canvas&, Rect, Color)> _sign;
    Vec2 _sign_size;
    std::unique_ptr<Look> _look;
    Align _align = Align::center;
    Overflow _overflow = Overflow::grow;
    int _held_by = NOBODY;   // a finger, or KEY
    bool _inside = false;    // the finger is still on it
};
class Toggle : public Button {
public:
    explicit Toggle(Text = {});
    ~Toggle() override;
    bool on() const;
    void set_on(bool);
    void set_group(const Control*);   // only one toggle of a group is on; the one that this turns off reports, too
    void press() override;
    Signal<bool> toggled;

protected:
    bool lit() const override;

private:
    void _turn(bool on, bool tell);
    bool _on = false;
    const Control* _group = nullptr;
};
class CheckBox : public Toggle {   // a switch, its text after it
public:
    explicit CheckBox(Text = {});

protected:
    float measure_width() const override, measure_height(float width) const override;
    void draw(Canvas&) override;
    const Look& look() const override;
};

// icon_width: at most
struct Item {
    Text text{};
    Picture icon{};
    Text tooltip{};
    bool disabled = false;
    float icon_width = 0;
};
class Choice : public Button {   // a drop-down list
public:
    explicit Choice(std::vector<Item> = {});
    const std::vector<Item>& items() const;
    void set_items(std::vector<Item>);
    void set_picked(int);
    void choose(int);
    void open();
    int picked() const;   // -1: none
    void press() override;
    Signal<int> chosen;

protected:
    float measure_width() const override;   // of the widest item
    void draw(Canvas&) override;
    const Look& look() const override;
    float tail_width() const override;

private:
    void _show_picked();
    std::vector<Item> _items;
    int _picked = -1;
};
void open_menu(Control& opener, std::vector<Item>, Action<int> chosen, int ticked = -1);

class TextField : public Control {   // carets and lengths count characters
public:
    explicit TextField(std::string = {}, int lines = 1);
    ~TextField() override;
    const std::string& text() const;
    void set_text(std::string);
    void type(std::string_view at_caret);
    int caret() const;
    void set_caret(int);
    void select_all();
    void set_hint(Text);
    void set_max_length(int);
    void set_secret(bool);
    void open_keyboard();
    void set_clearable(bool);
    void set_disabled(bool);
    void set_ink(Ink);
    void set_look(Look);
    std::string selected() const;
    const std::string& hint() const;
    bool secret() const;
    Signal<std::string> edited, submitted;   // by the player

protected:
    float measure_width() const override, measure_height(float width) const override;
    void arrange() override;
    void draw(Canvas&) override;
    void handle(Event&) override;
    void restyled() override;
    void state_changed() override;

private:
    std::unique_ptr<struct TextState> _field;
};

class Slider : public Control {
public:
    Slider(float low, float high, float step, float value);
    float value() const;
    void set_value(float);
    void slide(float to);
    void set_disabled(bool);
    Signal<float> changed, settled;   // settled: let go, or a key's step

protected:
    float measure_width() const override, measure_height(float width) const override;
    void draw(Canvas&) override;
    void handle(Event&) override;
    void state_changed() override;

private:
    float _fit(float value) const, _part() const;
    void _follow(Vec2 at);
    float _low, _high, _step, _value;
    bool _held = false;
};
class Progress : public Control {
public:
    explicit Progress(float part = 0);
    float part() const;
    void set_part(float);
    void set_look(BarLook);

protected:
    float measure_height(float width) const override;
    void draw(Canvas&) override;

private:
    float _part;
    std::unique_ptr<BarLook> _look;
};

class ScrollArea : public Control {   // the only thing that scrolls; arrows, pad and Tab bring the focus into view
public:
    enum Way { down, across, both };
    explicit ScrollArea(Way = down);
    ~ScrollArea() override;
    Vec2 offset() const;
    Vec2 furthest() const;
    void set_offset(Vec2);
    void scroll(Vec2 by);
    void reveal(const Control&);
    void keep_end(bool);
    void set_draggable(bool);
    Control& bar();
    Control& over();            // for what doesn't scroll
    Signal<> scrolled, moved;   // scrolled: by the player; moved: offset or range has changed

protected:
    float measure_width() const override, measure_height(float width) const override;
    void arrange() override;
    void handle(Event&) override;

private:
    std::unique_ptr<struct ScrollState> _state;
};

class ColorPicker : public Control {   // a field for saturation and value, a bar for the hue
public:
    explicit ColorPicker(Color = {});
    Color color() const;
    void set_color(Color);
    void pick(Color);
    Signal<Color> picked;   // at every move

protected:
    float measure_width() const override, measure_height(float width) const override;
    void draw(Canvas&) override;
    void handle(Event&) override;
    void state_changed() override;

private:
    Rect _field() const, _bar() const;
    void _follow(Vec2 at);
    Hsv _hsv;
    bool _held = false, _on_bar = false;
};
