// Registered nicks: asks for the password when the server does, and answers by itself with a saved one. It asks again
// when the server didn't take it, but not when the player closed the dialog; he can open it at any time. Passwords
// belong to the server and nick of the live connection, and are saved once the server has taken them.
#pragma once
#include "base/format.h"
#include "base/frame.h"
#include "ui/kit/popups.h"

class MainScreen;

class Identify : public Owner {
public:
    explicit Identify(MainScreen&);
    void open_dialog();   // identify, register, or offline the saved password
    void close_dialog();
    Signal<> changed;   // a password was saved or forgotten

private:
    struct Form {
        Text title, line, hint, no, yes;
    };
    void _on_needed(bool need);
    bool _send_saved();
    void _ask(), _register(), _manage_saved();
    Dialog& _open(
        const Form&, const std::function<void(const std::string& password)>& submit, const Popups::Fill& more = {});
    void _save(const std::string& host, const std::string& nick, const std::string& password);   // empty: forget it

    MainScreen& _main;
    bool _settled = false;              // in this connection
    std::optional<std::string> _sent;   // the server's judgement is awaited; empty: there is nothing to save
    Wait _fallback;
    Weak<Dialog> _dialog;
};
