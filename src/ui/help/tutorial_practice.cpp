#include "ui/help/tutorial_practice.h"
#include "core/audio.h"
#include "core/palette.h"
#include "game/game.h"
#include "net/net.h"
#include "ui/connect/reconnect.h"
#include "ui/frame/main_screen.h"
#include "ui/frame/screens.h"
#include "ui/help/lesson_panel.h"
#include "ui/kit/popups.h"
#include "ui/lobby/lobby.h"
#include "ui/play/game_view.h"
#include "ui/play/raid_hud.h"
#include "ui/play/round_flow.h"
#include "ui/solo/solo_start.h"

TutorialPractice::TutorialPractice(MainScreen& main) : _main(main) {
    main.screens->rebuilt.connect(this, [this] {   // the game's screen is new
        if (!_lesson) return;
        _add_panel();
        _lesson->show_hint();
    });
}
TutorialPractice::~TutorialPractice() = default;

void TutorialPractice::start(Action<> after) {
    if (_main.round->in_progress) _main.solo->leave_server();   // a room without a round can wait
    _main.round->set_lead(nullptr);
    _main.raid_hud->clear_outcome();
    _from = _main.game_view->showing() ? nullptr : _main.screens->current();
    _after = std::move(after);
    _main.round->set_lead(this);
    _lesson = std::make_unique<Lesson>();
    _lesson->began.connect(this, [this] { Audio->play_sfx(_lesson->step == Lesson::L_DONE ? "win" : "select"); });
    _lesson->changed.connect(this, [this] {
        if (_lesson->learned) Audio->play_sfx("levelup");
    });
    _add_panel();
    _main.screens->show_game();
}
void TutorialPractice::_add_panel() {
    auto& panel = _main.game_view->play_area->add<LessonPanel>(*_lesson, *_main.game_view);
    panel.exit_pressed.connect(this, [this] { _finish(true); });
    panel.play_pressed.connect(this, [this] { _finish(false); });
    _panel = panel;
    _main.game_view->refresh();
}

void TutorialPractice::_finish(bool exited) {   // another screen closes the lessons
    // First, as the next screen may reconnect a lost connection: a game that _after begins doesn't need one
    if (!exited) later(_after);
    const bool lost = _from == _main.lobby.get() && !Net->is_connected_to_server() && !_main.reconnect->waits();
    if (_from && !lost) _main.screens->show(*_from);
    else if (Net->is_connected_to_server()) _main.screens->show_room();
    else _main.screens->show_front();
}
void TutorialPractice::close() {
    if (!_lesson) return;
    if (Game->local_game) Game->abort_game();
    for (const Weak<Control>& shown : {_panel, _pause})
        if (shown) shown->remove();
    _lesson.reset();
}

void TutorialPractice::skip() {
    if (_lesson) _lesson->skip();
}

// ---- The round

bool TutorialPractice::round_over(bool) {
    later(_lesson.get(), [this] { _lesson->start_again(); });
    return true;
}
bool TutorialPractice::leave() {
    _finish(true);
    return true;
}
bool TutorialPractice::pause() {   // the choices of the panel's buttons, for keys and pads
    if (_pause || !_lesson) return true;
    Game->set_paused(true);
    const Action<> go_on{this, [] { Game->set_paused(false); }};
    Dialog& dialog = _main.popups->make_dialog("INTERACTIVE TUTORIAL", Palette->NEON_CYAN, go_on);
    _pause = dialog;
    const auto add = [&dialog](Text text, Color color, Fn then) {
        Button& button = neon_button(dialog.content(), std::move(text), color);
        button.pressed.connect(&dialog, [&dialog, then = std::move(then)] {
            dialog.dismiss();
            if (then) then();
        });
    };
    add("GO ON", Palette->NEON_CYAN, {});
    if (_lesson->step != Lesson::L_DONE) add("SKIP THIS LESSON", Palette->NEON_YELLOW, [this] { skip(); });
    add("EXIT", Palette->NEON_MAGENTA, [this] { _finish(true); });
    return true;
}
