#include "ui/shell/pages.h"

namespace {

class DailyBoardPage : public Page {
public:
    using Page::Page;
    Control* build(Control& head, Control& body) override {
        add_head(head);
        small_button(body, "Back").pressed.connect(this, [this] { shell.go_up(); });
        return nullptr;
    }
};

}

std::unique_ptr<Page> daily_board_page(Shell& shell) { return std::make_unique<DailyBoardPage>(shell); }
