// The classic settings screen: a card with a rail of tabs, a search over all of them, and a page of rows for each. The
// screen is filled whenever it opens. A change of theme or language keeps tab, place, search and focus.
#pragma once
#include "ui/kit/screen.h"
#include "ui/settings/frame_rate.h"
#include "ui/settings/settings_pages.h"

class MainScreen;

class SettingsUI : public Screen {
public:
    explicit SettingsUI(MainScreen&);
    void build(Control& panel) override;
    void opened() override;
    void closed() override;
    bool back() override;
    float scale() const override;
    bool fits_window() const override;

    void open_tab(const std::string& title);   // "Audio", in upper or lower case
    void search(const std::string& query);     // only rows with these words show
    FrameRate frame_rate;

private:
    struct Tab {
        const SettingsPage* page;
        ScrollArea* area;
        Column* rows;
        Toggle* button;
    };
    void _fill();
    void _add_head(Control& to), _add_tab(const SettingsPage&, Control& rail, Control& pages, SettingsRows::Placed&);
    void _go_where_it_was();

    MainScreen& _main;
    Weak<Control> _card;
    std::vector<Tab> _tabs;
    bool _upright = false;   // the tabs were made for a phone that is held upright
    TextField* _search = nullptr;
    Label* _nothing = nullptr;
    size_t _open = 0;               // kept through a rebuild, like the values below
    std::string _query, _focused;   // _focused: name of the row
    float _scrolled = 0;
};
