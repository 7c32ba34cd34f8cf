#include "ui/help/lesson_panel.h"
#include "core/i18n.h"
#include "core/palette.h"
#include "game/game.h"
#include "platform/system/system.h"
#include "ui/help/lesson_texts.h"
#include "ui/help/tutorial_art.h"
#include "ui/play/game_view.h"

LessonPanel::LessonPanel(Lesson& lesson, const GameView& game) : _lesson(lesson), _game(game) {
    set_pointer(Pointer::stop);
    first_look.connect(this, &LessonPanel::_hear);
    lesson.began.connect(this, [this] {
        _build();
        if (_lesson.step == Lesson::L_DONE) scene.came_by_itself(*this);
    });
    lesson.changed.connect(this, &LessonPanel::_show_progress);
    each_frame(this, [this](float) { _follow(); });
    set_visible(false);
}

void LessonPanel::_follow() {   // the panel fills the play area's stage, which is known after the first layout
    if (_game.stage() == _room) return;
    _room = _game.stage();
    set_visible(_room.w > 0);
    set_rect(_room);
    _build();
}
void LessonPanel::_hear(Event& e) {
    if (_hand.note(e)) _build();
    if (_lesson.step != Lesson::L_DONE || !e.presses("ui_accept") || scene.modal()) return;
    e.used = true;
    play_pressed.emit();
}

// ---- Parts

void LessonPanel::_build() {
    _progress = nullptr;
    if (_room.w <= 0) return clear();
    for (_detail = all;; _detail = Detail(_detail - 1)) {   // as much text as there is room for
        const bool tight = _low() && _detail == least;
        const float inner = tight ? 8 : _low() ? 12 : 20;
        set_box({.fill = Palette->BG_PANEL.alpha(0.92f),
            .edge = Palette->NEON_CYAN,
            .glow = Palette->NEON_CYAN.alpha(0.35f),
            .radius = 10,
            .border = 2,
            .inner = inner,
            .glow_size = 10});
        clear();
        _fill(add<Column>(tight ? 2 : _low() ? 6 : 12));
        if (_detail == least || min_height(_room.w) <= _room.h) break;
    }
    _show_progress();
}
void LessonPanel::_fill(Control& lines) {
    const LessonText& text = LESSON_TEXTS[_lesson.step];
    _add_head(lines);
    if (!_low()) _add_title(lines, 30);
    add_wrapped(lines, tr(text.body), {.size = _text_size(), .color = Palette->TEXT_BRIGHT});
    Control& uses = _add_uses(lines);
    if (_detail == least) {   // the goal stands beside the keys, PLAY in the head
        if (_lesson.step != Lesson::L_DONE) _progress = &uses.add<Label>(Text(), strong_ink(_text_size()));
        return;
    }
    if (_detail == all && *text.picture) {
        auto& art = lines.add<TutorialArt>(text.picture);
        art.own = _hand.device == InHand::touch ? _hand.press("special_fire")
                                                : _hand.press(_hand.device == InHand::pad ? "target_prev" : "attack_1");
        art.other = _hand.device == InHand::touch
                      ? tr("Tap the field")
                      : _hand.press(_hand.device == InHand::pad ? "target_next" : "attack_2");
        art.set_min_size({0, 150});
        art.expand();
    } else lines.add().expand();
    if (_lesson.step == Lesson::L_DONE) {
        Button& play = block_button(lines, "▶  PLAY", Palette->NEON_CYAN);
        play.set_focus_mode(Focus::none);
        play.set_min_size({0, _low() ? 44.f : 54.f});
        play.pressed.connect(&play, [this] { play_pressed.emit(); });
        return;
    }
    auto& foot = lines.add<Row>(10);
    auto& words = foot.add<Column>(4);
    words.expand();
    words.place(Align::fill, Align::center);
    _progress = &add_wrapped(words, Text(), strong_ink(_text_size()));
    if (_low()) return;
    if (const std::string hint = _hint(); !hint.empty()) add_wrapped(words, hint, quiet_ink(phone_or(15, 14)));
    _add_button(foot, "SKIP ▶", Palette->TEXT_DIM, [this] { _lesson.skip(); });
}

Button& LessonPanel::_add_button(Control& to, Text text, Color color, Fn pressed) {
    Button& button = neon_button(to, std::move(text), color);
    button.set_focus_mode(Focus::none);   // keys steer the piece; the pause has the same choices
    button.place(Align::end, Align::center);
    button.pressed.connect(&button, std::move(pressed));
    return button;
}
void LessonPanel::_add_title(Control& to, float size) {
    Ink ink = title_ink(size);
    ink.color = legible(Palette->NEON_YELLOW, Palette->BG_PANEL);
    add_wrapped(to, tr(LESSON_TEXTS[_lesson.step].title), ink);
}
void LessonPanel::_add_head(Control& to) {
    auto& head = to.add<Row>(10);
    auto& words = head.add<Column>(4);
    words.expand();
    words.place(Align::fill, Align::center);
    Ink ink = strong_ink(14);
    ink.color = legible(Palette->NEON_MAGENTA, Palette->BG_PANEL);
    if (!_low()) words.add<Label>("INTERACTIVE TUTORIAL", ink);
    ink.color = legible(Palette->NEON_CYAN, Palette->BG_PANEL);
    auto& place = words.add<Row>(7);
    place
        .add<Label>(_lesson.step == Lesson::L_DONE ? Text("COMPLETE")
                                                   : Text(tr("LESSON %d / %d", _lesson.step + 1, int(Lesson::LESSONS))),
            ink)
        .set_margin({0, 0, 7, 0});
    for (int i = 0; i < Lesson::LESSONS && !_low(); ++i) {
        const Color color = i == _lesson.step ? Palette->NEON_YELLOW
                          : i < _lesson.step  ? Palette->NEON_CYAN
                                              : Color{1, 1, 1, 0.22f};
        auto& dot = place.add<Panel>(Box{.fill = color, .radius = 2});
        dot.set_min_size({10, 10});
        dot.place(Align::start, Align::center);
    }
    if (_low()) {
        _add_title(words, 20);
        if (_lesson.step != Lesson::L_DONE) _add_button(head, "SKIP ▶", Palette->TEXT_DIM, [this] { _lesson.skip(); });
        else if (_detail == least) _add_button(head, "▶  PLAY", Palette->NEON_CYAN, [this] { play_pressed.emit(); });
    }
    _add_button(head, "EXIT", Palette->NEON_MAGENTA, [this] { exit_pressed.emit(); });
}
Control& LessonPanel::_add_uses(Control& to) {
    auto& uses = to.add<Flow>(Vec2{20, 6});
    for (const auto& [what, actions] : LESSON_TEXTS[_lesson.step].uses) {
        if (what.empty() || (_detail == least && uses.child_count() > 0)) continue;
        auto& use = uses.add<Row>(6);
        use.add<Label>(tr(what), Ink{.size = 15, .color = Palette->TEXT_BRIGHT}).place(Align::start, Align::center);
        add_key_caps(use, _hand, actions);
    }
    return uses;
}

// ---- How far the player is

std::string LessonPanel::_goal() const {
    const auto mark = [](bool touched) { return touched ? "[x]" : "[ ]"; };
    switch (_lesson.step) {
        case Lesson::L_MOVE:
            return fmt("%s %s      %s %s", mark(_lesson.left_wall), tr("Left wall"), mark(_lesson.right_wall),
                tr("Right wall"));
        case Lesson::L_ROTATE: return tr("Rotations: %d / 4", _lesson.turns);
        case Lesson::L_DROP: return tr("Goal: hard-drop the piece");
        case Lesson::L_CLEAR: return tr("Goal: clear 1 line");
        case Lesson::L_TETRIS: return tr("Goal: clear 4 lines at once");
        case Lesson::L_HOLD: return tr("Goal: use Hold");
        case Lesson::L_SPECIAL: return tr("Goal: fire your special");
        case Lesson::L_DONE: break;
    }
    return {};
}
std::string LessonPanel::_hint() const {
    if (_lesson.step != Lesson::L_SPECIAL) return tr(LESSON_TEXTS[_lesson.step].hint);
    const std::string fire = _hand.press("special_fire");
    if (_hand.device == InHand::keys) return tr(TARGET_BY_KEYS, _hand.press("attack_1"), _hand.press("attack_6"), fire);
    return _hand.device == InHand::pad ? tr(TARGET_BY_PAD, _hand.press("target_prev"), _hand.press("target_next"), fire)
                                       : tr(TARGET_BY_TOUCH);
}
void LessonPanel::_show_progress() {
    if (!_progress) return;
    Ink ink = strong_ink(_text_size());
    if (_lesson.learned) ink.color = legible({0.36f, 1, 0.62f}, Palette->BG_PANEL);
    if (_lesson.fell) ink.color = warn_color();
    _progress->set_ink(ink);
    _progress->set_text(_lesson.fell      ? tr("Your stack reached the top. Here, you begin again.")
                        : _lesson.learned ? tr("✓  Nice!")
                                          : _goal());
    if (!_lesson.learned) return;
    _progress->set_scale({0.7f, 0.7f});
    _progress->scale_to({1, 1}, 350, Ease::back_out);
}
