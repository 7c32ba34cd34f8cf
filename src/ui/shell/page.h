// Base class of the arcade shell's pages. A page lasts as long as the main screen and keeps what must outlive its
// controls: filters, and which parts are unfolded. build() makes the controls whenever the page opens, and after a
// change of theme, language or window shape. Live parts (live.h) then keep themselves up to date. The head stays in
// view, the body scrolls.
#pragma once
#include "ui/frame/main_screen.h"
#include "ui/kit/kit.h"   // what every page needs
#include "ui/shell/kit.h"
#include "ui/shell/list_filter.h"
#include "ui/shell/live.h"
#include "ui/shell/shell.h"

struct Tab {
    std::string title, path;
};

class Page : public Owner {
public:
    explicit Page(Shell&);
    // Returns the control that gets the focus first; null: the first one that takes it
    virtual Control* build(Control& head, Control& body) = 0;
    virtual void opened() {}                           // after build()
    virtual void closed() {}                           // before the controls are removed
    virtual bool back() { return false; }              // a step back within the page; false: there is none
    virtual std::string title() const { return {}; }   // replaces the usual title: "AUDIO"
    virtual std::vector<Tab> tabs() const;             // tabs in the head; at first those of pages.cpp
    // For toasts: the height above the window's lower edge that they keep free, and what they don't cover above that
    virtual float foot() const { return 0; }
    virtual const Control* kept_clear() const { return nullptr; }
    // What happens when a finger pulls the page down: `says` is shown, "Refreshing rooms…"; null: nothing happens
    struct {
        const char* says = nullptr;
        Fn ask{};
    } fresh;

protected:
    // Adds the title or the tabs, and `note` behind them. Returns the row, for the page's own buttons
    Control& add_head(Control& to, std::function<std::string()> note = {}) const;
    // Room for wide buttons: behind the tabs of that head, or on upright phones, where the tabs need its line, below
    Control& beside_tabs(Control& to, Control& head) const;
    Control& add_filter(Control& to, ListFilter&, std::function<std::vector<Chip>()> chips, Text hint) const;
    std::string what() const;   // what follows the stroke in the path: "audio" in "settings/audio"

    // The functions of live.h, with `changed` as their signal
    template <class Read, class Show> void follow(Control& control, Read read, Show show) const {
        ::follow(control, changed, std::move(read), std::move(show));
    }
    template <class Read, class Fill> Control& add_live(Control& to, Read read, Fill fill) const {
        return ::add_live(to, changed, std::move(read), std::move(fill));
    }
    template <class Read, class Make> void fill_live(Control& in, Read read, Make make) const {
        ::fill_live(in, changed, std::move(read), std::move(make));
    }
    // Live rows in a card, which hides while there are none
    template <class Read, class Make> void add_list(Control& to, Read read, Make make) const {
        Panel& card = add_card(to, {0, 4, 0, 4});
        auto& rows = card.add<Column>();
        fill_live(rows, std::move(read), std::move(make));
        show_while(card, [&rows] { return rows.child_count() > 0; });
    }
    template <class When> void show_while(Control& control, When when) const {
        follow(control, std::move(when), [&control](bool on) { control.set_visible(on); });
    }

    Shell& shell;
    MainScreen& main;
    Signal<>& changed;   // the shell's: anything that pages show may have changed
};
