#include "ui/connect/identify.h"
#include "core/palette.h"
#include "core/settings.h"
#include "net/net.h"
#include "ui/frame/main_screen.h"
#include "ui/frame/toasts.h"
#include "ui/kit/layers.h"
#include "ui/play/game_view.h"

static constexpr int FALLBACK_MS = 1800;   // some servers never ask for a password

Identify::Identify(MainScreen& main) : _main(main) {
    Net->needs_identify.connect(this, &Identify::_on_needed);
    Net->logged_in.connect(this, [this] {
        _fallback = after_ms(this, FALLBACK_MS, [this] {
            if (!_settled && Net->keeps_nicks()) _settled = _send_saved();
        });
    });
    Net->disconnected.connect(this, [this] {
        _fallback.stop();
        _settled = false;
        _sent.reset();
        _done();
    });
}

void Identify::_on_needed(bool need) {
    const bool settled = std::exchange(_settled, true);
    const auto sent = std::exchange(_sent, {});
    if (!need) {
        if (sent && !sent->empty()) _save(Net->last_host, Net->nick, *sent);
        _done();
    } else if (sent) _when_free([this] { Net->nick_registered ? _ask("That password was wrong.") : open_dialog(); });
    else if (!settled && !_send_saved()) _when_free([this] { open_dialog(); });
}
// Waits with a question while the player is on the game's screen or writes a line, as the question would take the keys.
// If a round or a new theme closes the question, it opens again.
void Identify::_when_free(Fn ask) {
    const auto look = [this, ask] {
        const auto* const field = dynamic_cast<const TextField*>(scene.focus());
        const bool plays = _main.game_view->showing() && !Net->is_spectating, writes = field && !field->text().empty();
        if (_dialog || plays || writes) return;
        ask();
        if (!_dialog) _asking.stop();   // no dialog has opened, since this server registers no names
    };
    _asking = every_ms(this, 1000, look);
    look();
}
void Identify::_done() {
    _asking.stop();
    close_dialog();
}
bool Identify::_send_saved() {
    const std::string password = Settings->get_nick_cred(Net->last_host, Net->nick);
    Net->send_identify(password);
    if (!password.empty()) _sent = "";
    return !password.empty();
}
void Identify::_save(const std::string& host, const std::string& nick, const std::string& password) {
    if (password.empty()) Settings->clear_nick_cred(host, nick);
    else Settings->set_nick_cred(host, nick, password);
    changed.emit();
}

// ---- The dialogs

void Identify::open_dialog() {
    if (!Net->is_connected_to_server()) return _manage_saved();
    if (!Net->keeps_nicks())
        return _main.toasts->show_toast(rich("This server has no registered names."), Palette->TEXT_DIM);
    Net->nick_registered ? _ask() : _register();
}
void Identify::close_dialog() {
    if (_dialog) _dialog->remove();
}

Dialog& Identify::_open(
    const Form& form, const std::function<void(const std::string&)>& submit, const Popups::Fill& more) {
    close_dialog();
    auto& dialog = _main.popups->open<Dialog>(
        Layer::IDENTIFY, form.title, Palette->NEON_CYAN, Action<>(this, [this] { _asking.stop(); }));
    _dialog = dialog;
    Control& content = dialog.content();
    dialog.set_width(420);
    add_wrapped(content, form.line, label_ink());
    auto& password = content.add<TextField>();
    password.set_secret(true);
    password.set_hint(form.hint);
    if (more) more(content);
    auto& problem = add_wrapped(content, form.problem, {.size = phone_or(16, 14), .color = Palette->NEON_PINK});
    problem.set_visible(!form.problem.shown.empty());
    const auto done = [&password, &problem, submit] {
        const std::string typed = password.text();
        const bool arrives =
            std::all_of(typed.begin(), typed.end(), [](char sign) { return sign >= ' ' && sign <= '~'; });
        problem.set_visible(!arrives);
        if (arrives) submit(typed);
        else problem.set_text("Only the letters A to Z, digits and common signs reach the server unchanged.");
    };
    password.submitted.connect(&dialog, done);
    dialog.button(form.yes, Palette->NEON_CYAN).pressed.connect(&dialog, done);
    dialog.button(form.no, Palette->TEXT_DIM).pressed.connect(&dialog, [&dialog] { dialog.dismiss(); });
    later(&password, [&password] { password.take_focus(); });
    return dialog;
}

void Identify::_ask(const Text& problem) {
    const auto remember = std::make_shared<Weak<CheckBox>>();
    _open(
        {.title = "🔑  Identify",
            .line = tr("'%s' is a registered nick. Enter its password:", trim(plain_text(Net->nick))),
            .hint = "password",
            .no = "Later",
            .yes = "Identify",
            .problem = problem},
        [this, remember](const std::string& password) {   // not trimmed: blanks may be part of the password
            if (trim(password).empty()) return;
            _sent = (*remember)->on() ? password : "";
            if (_sent->empty()) _save(Net->last_host, Net->nick, {});
            Net->send_identify(password);
            _done();
        },
        [remember](Control& to) {
            auto& box = to.add<CheckBox>("Remember on this device");
            box.set_on(true);
            *remember = box;
        });
}

void Identify::_register() {
    _open(
        {.title = "REGISTER YOUR NAME",
            .line = tr(
                "'%s' is not registered here. Registering is free and keeps it yours on this server: nobody else can use it, and your rank, stats and achievements "
                "stay with it. Only a registered name can earn the Master ranks. A name nobody uses for 180 days is freed again.",
                trim(plain_text(Net->nick))),
            .hint = "choose a password",
            .no = "LATER",
            .yes = "REGISTER"},
        [this](const std::string& typed) {
            const std::string password = trim(typed);
            if (password.empty() || password.find(' ') != password.npos) return;
            _sent = password;
            Net->send_pline("/register " + password);
            _done();
        });
}

// The dialog while not connected: changes or forgets the password that is saved for the last server.
void Identify::_manage_saved() {
    const std::string host = Settings->last_host, nick = Settings->nick, shown = trim(plain_text(nick));
    const bool saved = !Settings->get_nick_cred(host, nick).empty();
    const std::string line =
        saved
            ? tr("A password is saved for '%s' on %s. It is sent when you connect, so a registered name identifies itself. Type a new one to change it.",
                  shown, host)
            : tr("No password is saved for '%s' on %s. If the name is registered there, save its password and it identifies itself when you connect.",
                  shown, host);
    const auto keep = [this, host, nick](const std::string& password) {
        _save(host, nick, password);
        close_dialog();
    };
    _open(
        {.title = "🔑  Nick password", .line = line, .hint = "password", .no = "Cancel", .yes = "Save"},
        [keep](const std::string& typed) {
            if (const std::string password = trim(typed); !password.empty()) keep(password);
        },
        [saved, keep](Control& to) {
            if (!saved) return;
            auto& forget = neon_button(to, "Forget saved password", Palette->TEXT_DIM);
            forget.pressed.connect(&forget, [keep] { keep({}); });
        });
}
