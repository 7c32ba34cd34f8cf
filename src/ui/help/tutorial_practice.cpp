#include "ui/help/tutorial_practice.h"

TutorialPractice::TutorialPractice(MainScreen& main) : _main(main) {}
void TutorialPractice::start() {}
void TutorialPractice::build(Control&) {}
void TutorialPractice::close() {}
