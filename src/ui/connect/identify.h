// Passwords of registered nicks. When the server asks for one, a saved password goes out by itself, else a dialog asks the
// player. The dialog comes again after a wrong password, but not after the player closed it; open_dialog() always works.
// A password is saved for the server and nick of the connection, once the server has accepted it.
#pragma once
#include "base/format.h"
#include "base/frame.h"
#include "ui/kit/popups.h"

class MainScreen;

class Identify : public Owner {
public:
    explicit Identify(MainScreen&);
    void open_dialog();   // to identify or register; offline, to change the saved password
    void close_dialog();
    Signal<> changed;   // a password was saved or forgotten

private:
    struct Form {
        Text title, line, hint, no, yes, problem{};
    };
    void _on_needed(bool need);
    void _when_free(Fn ask), _done();
    bool _send_saved();
    void _ask(const Text& problem = {});
    void _register();
    void _manage_saved();
    Dialog& _open(
        const Form&, const std::function<void(const std::string& password)>& submit, const Popups::Fill& more = {});
    void _save(const std::string& host, const std::string& nick, const std::string& password);   // empty: forget it

    MainScreen& _main;
    bool _settled = false;              // the server has asked in this connection, or a password went out
    std::optional<std::string> _sent;   // the password that the server checks now; empty: it isn't to be saved
    Wait _fallback, _asking;            // asking: until the player has closed the question
    Weak<Dialog> _dialog;
};
