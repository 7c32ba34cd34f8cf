// Base class of the arcade shell's pages. A page object lasts as long as the main screen and holds the state that must
// outlive its controls, such as filters. build() creates the controls whenever the page opens, and after a change of
// theme, language or window shape. Live parts (live.h) update themselves. The head stays in view, the body scrolls.
#pragma once
#include "ui/frame/main_screen.h"
#include "ui/kit/kit.h"   // these headers are for all pages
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
    // Returns the control that gets the focus first; null: the first control that can have the focus
    virtual Control* build(Control& head, Control& body) = 0;
    virtual void opened() {}                // after build()
    virtual void closed() {}                // before the controls are removed
    virtual bool back() { return false; }   // goes back within the page; false: there is nothing to go back from
    virtual std::string title() const { return {}; }   // replaces the usual title: "AUDIO"
    virtual std::vector<Tab> tabs() const;             // tabs in the head; by default those of pages.cpp
    // For toasts: the height above the window's lower edge that they leave free, and a control above it that they don't
    // cover
    virtual float foot() const { return 0; }
    virtual const Control* kept_clear() const { return nullptr; }
    // For a finger that pulls the page down: shows the text `says`, such as "Refreshing rooms…", and calls `ask`.
    // `says` is null on pages that can't be refreshed
    struct {
        const char* says = nullptr;
        Fn ask{};
    } fresh;

protected:
    // Adds a row with the title or the tabs, and then `note`. Returns the row, for the page's own buttons
    Control& add_head(Control& to, std::function<std::string()> note = {}) const;
    // A place for wide buttons: in the row `head` after the tabs, or on upright windows in a row of its own below
    Control& beside_tabs(Control& to, Control& head) const;
    Control& add_filter(Control& to, ListFilter&, std::function<std::vector<Chip>()> chips, Text hint) const;
    std::string what() const;   // the path after the slash: "audio" in "settings/audio"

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
    // A card with live rows, hidden while there are no rows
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
    Signal<>& changed;   // the shell's signal: something that pages show may have changed
};
