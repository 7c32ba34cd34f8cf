#include "ui/people/challenge_prompt.h"
#include "core/palette.h"
#include "ui/kit/layers.h"
#include "ui/people/challenges.h"

ChallengePrompt::ChallengePrompt(Popups& popups, Challenges& challenges) : _popups(popups), _challenges(challenges) {
    challenges.asked.connect(this, &ChallengePrompt::_open);
    challenges.closed.connect(this, [this] {
        if (_dialog) _dialog->remove();
        // The first presses are still meant for the closed question
        if (acts_by_itself()) scene.came_by_itself(scene.root());
    });
}

void ChallengePrompt::_open() {
    auto& dialog = _popups.open<Dialog>(Layer::CHALLENGE, "⚔  Pugilox challenge", Palette->NEON_YELLOW);
    dialog.dismissable = false;   // a press beside the dialog is no answer
    _dialog = dialog;
    add_wrapped(dialog.content(), tr("%s challenges you to a Pugilox match.", _challenges.from()), {.size = 16});
    add_wrapped(dialog.content(), "Challenge matches are unrated: no rating or winlist points.", small_ink());
    Label& left = dialog.content().add<Label>(Text(), small_ink());
    const auto count = [this, &left] { left.set_text(tr("Answer within %ds", _challenges.seconds_left())); };
    count();
    every_ms(&left, 250, count);
    Button &accept = dialog.button("Accept", Palette->NEON_YELLOW),
           &decline = dialog.button("Decline", Palette->TEXT_DIM);
    accept.pressed.connect(this, [this] { _challenges.answer(true); });
    decline.pressed.connect(this, [this] { _challenges.answer(false); });
    later(&decline, [&decline] { decline.take_focus(); });
}
