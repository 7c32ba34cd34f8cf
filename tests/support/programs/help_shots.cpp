// Shows lessons, guide, hints and what a first start offers, without a display, and saves pictures to look at:
// help_shots FOLDER [lessons|guide|tips|share|match …] [--size=1280x860] [--phone] [--pad] [--theme=NAME]
//     [--language=de] [--only=guide_03]
// Without names: all of them.
#include "core/maker.h"
#include "game/lesson.h"
#include "support/shots.h"
#include "ui/frame/first_run.h"
#include "ui/frame/screens.h"
#include "ui/help/nudges.h"
#include "ui/help/tips.h"
#include "ui/help/tutorial.h"
#include "ui/help/tutorial_practice.h"
#include "ui/kit/layers.h"

int main(int count, char** words) {
    Shots shots(count, words);
    set_maker_values({{"site", "https://example.org"}, {"trailer", "https://example.org/trailer"}});
    auto& main = shots.open();
    for (const std::string& name : shots.words("lessons guide tips share match")) {
        if (name == "lessons") {
            main.lessons->start();
            for (int i = 1; i <= Lesson::LESSONS + 1; ++i) {
                shots.shoot(fmt("%s_%02d", name, i));
                main.lessons->skip();
            }
            main.screens->show_front();
        }
        if (name == "guide") {
            auto& guide = main.popups->open<Tutorial>(Layer::PREVIEW, true);
            for (int i = 1; i <= int(std::size(GUIDE_PAGES)); ++i) {
                guide.go(i - 1);
                shots.shoot(fmt("%s_%02d", name, i));
            }
        }
        if (name == "tips") main.tips->show();
        if (name == "share") main.nudges->show_share_prompt();
        if (name == "match") {   // as a newcomer comes there
            Settings->tutorial_seen = false;
            main.first_run->show_tutorial(true);
            static_cast<Tutorial*>(main.popups->top())->practice_requested.emit();
            main.popups->close_all();
            shots.advance_ms(200);
            for (int i = 0; i < Lesson::LESSONS; ++i) main.lessons->skip();
            shots.advance_ms(1000);
            shots.press(Key::enter);
        }
        if (name != "lessons" && name != "guide") shots.shoot(name);
        main.popups->close_all();
        shots.advance_ms(200);
    }
}
