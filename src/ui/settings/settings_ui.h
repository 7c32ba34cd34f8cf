// The classic settings screen: tabs, search, and a row for every option.
#pragma once
#include "ui/frame/screen.h"

class MainScreen;

class SettingsUI : public Screen {
public:
    explicit SettingsUI(MainScreen&);
    void build(Control& panel) override;
    void opened() override;
    bool back() override;
    void open_tab(const std::string& title);

private:
    MainScreen& _main;
};
