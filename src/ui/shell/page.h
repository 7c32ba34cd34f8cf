// One page of the arcade shell. The object lasts as long as the main screen and has what must outlive its controls:
// filters, what is unfolded. build() fills an empty page whenever the player comes, and after a change of looks or
// shape; after that the parts that follow the game keep themselves up to date. The head stays in view, the body scrolls
// when it is higher than its room.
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
    // Gives where keys land first; null: on the first that takes them
    virtual Control* build(Control& head, Control& body) = 0;
    virtual void opened() {}                           // the player has come
    virtual void closed() {}                           // its controls are about to go
    virtual bool back() { return false; }              // within the page
    virtual float foot() const { return 0; }           // as much above the window's lower edge as no toast should cover
    virtual std::string title() const { return {}; }   // of what it shows now, in place of the page's own: "AUDIO"
    virtual std::vector<Tab> tabs() const;             // the pages beside this one; those that pages.cpp gives a tab
    // a finger pulls the page down at its top: "Refreshing rooms…"; null: nothing comes of it
    struct {
        const char* says = nullptr;
        Fn ask{};
    } fresh;

protected:
    // Title or tabs; what the page offers goes behind them, or below where a phone's texts are large
    Control& add_head(Control& to, std::function<std::string()> note = {}) const;
    // Room for wide buttons: behind the tabs of that head, or on upright phones, where the tabs need its line, below
    Control& beside_tabs(Control& to, Control& head) const;
    Control& add_filter(Control& to, ListFilter&, std::function<std::vector<Chip>()> chips, Text hint) const;
    std::string what() const;   // of the page: "audio" in "settings/audio"

    // live.h, with all that pages follow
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
    Signal<>& changed;   // anything that pages follow
};
