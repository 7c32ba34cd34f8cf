// Asks for the player's name: before the first server while the name is still "Player", and whenever the player wants
// another one.
#pragma once
#include "ui/kit/popups.h"

class MainScreen;

class NamePrompts : public Owner {
public:
    explicit NamePrompts(MainScreen& main) : _main(main) {}
    bool before_join(Action<> join);   // false: there is nothing to ask, and the caller has to join
    void edit();
    Signal<> person_changed;   // the new name is another one, not just other capitals

private:
    struct Prompt {
        Text title, line, yes, no, note{};
        std::string name{};
    };
    void _open(Prompt, std::function<void(std::string)> on_yes, Fn on_no);
    void _close();
    void _apply(const std::string& name);
    MainScreen& _main;
    Weak<Dialog> _dialog;
};
