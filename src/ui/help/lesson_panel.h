// What the coach says beside the well: the lesson, how it is done on the device in hand, and how far the player is.
#pragma once
#include "game/lesson.h"
#include "ui/help/in_hand.h"
#include "ui/kit/kit.h"

class GameView;

class LessonPanel : public Panel {
public:
    LessonPanel(Lesson&, const GameView&);
    Signal<> exit_pressed, play_pressed;   // play: after the last lesson

private:
    enum Detail { least, compact, low, no_picture, all };   // up to low: head and foot share a line, without hints
    bool _low() const { return _detail <= low; }
    float _text_size() const { return _detail == least ? 13 : _detail == compact ? 15 : 18; }

    void _follow(), _build(), _hear(Event&), _fill(Control& lines);
    void _add_head(Control& to), _add_title(Control& to, float size);
    Control& _add_uses(Control& to);
    Button& _add_button(Control& to, Text, Color, Fn pressed);
    std::string _goal() const, _hint() const;
    void _show_progress();

    Lesson& _lesson;
    const GameView& _game;
    InHand _hand;
    Rect _room;
    Detail _detail = all;
    Label* _progress = nullptr;
};
