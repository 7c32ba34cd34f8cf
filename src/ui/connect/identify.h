// Passwords of registered nicks. When the server asks for a password, a saved one is sent without asking the player,
// else a dialog opens. The dialog opens again after a wrong password, but not after the player has closed it;
// open_dialog() always works. A password is saved for this server and nick once the server has accepted it.
#pragma once
#include "base/format.h"
#include "base/frame.h"
#include "ui/kit/popups.h"

class MainScreen;

class Identify : public Owner {
public:
    explicit Identify(MainScreen&);
    void open_dialog();   // to identify or register; while not connected, to change the saved password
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
    // An empty password removes the saved one
    void _save(const std::string& host, const std::string& nick, const std::string& password);

    MainScreen& _main;
    bool _settled = false;              // in this connection, the server has asked, or a password was sent
    std::optional<std::string> _sent;   // the password that the server is checking; empty: don't save it
    Wait _fallback, _asking;            // `_asking` runs until the player has closed the question
    Weak<Dialog> _dialog;
};
