#include "ui/shell/pages.h"

namespace {

class SoloPage : public Page {
public:
    using Page::Page;
    Control* build(Control& head, Control& body) override {
        add_head(head);
        small_button(body, "Back").pressed.connect(this, [this] { shell.go_up(); });
        return nullptr;
    }
};

}

std::unique_ptr<Page> solo_page(Shell& shell) { return std::make_unique<SoloPage>(shell); }
