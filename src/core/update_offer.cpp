#include "core/update_offer.h"
#include "base/format.h"
#include "core/settings.h"

UpdateOffer::UpdateOffer(Updater& updater) : _updater(updater) {
    _tries = every_ms(this, 2000, [this] { _show_when_free(); });
    updater.changed.connect(this, [this] {
        if (!_updater.installed || std::exchange(_told_installed, true)) return;
        _pending = !open;   // the open dialog shows it by itself
    });
}

void UpdateOffer::offer() {
    const std::string& version = _updater.remote_version;
    if (_updater.plan_kind == Updater::NONE || version.empty() || version == Settings->dismissed_update_ver
        || version == _offered)
        return;
    _pending = true;
    _show_when_free();
}

void UpdateOffer::_show_when_free() {
    if (!_pending || open || player_is_busy()) return;
    _pending = false;
    open = true;
    _offered = _updater.remote_version;
    show.emit();
}

UpdateOffer::Step UpdateOffer::step() const {
    if (_updater.plan_kind != Updater::PATCH) return Step::full;
    return _updater.installed     ? Step::done
         : _updater.busy          ? Step::busy
         : _updater.error.empty() ? Step::ask
                                  : Step::error;
}

std::string UpdateOffer::message() const {
    const std::string& version = _updater.remote_version;
    switch (step()) {
        case Step::ask:
            return tr(
                "Zelvarin %s is ready to install.\n\nIt is a %s update: it installs in place and keeps your settings, progress and unlocks.",
                version, _updater.size_text());
        case Step::busy: return tr("Downloading Zelvarin %s...  %d%%", version, int(_updater.progress * 100));
        case Step::done:
            return Updater::can_restart()
                     ? tr("The update is installed.\n\nRestart Zelvarin to finish.")
                     : tr("The update is installed.\n\nClose Zelvarin and open it again to finish.");
        case Step::error: return tr("The update could not be installed: %s", _updater.error);
        case Step::full: break;
    }
    return tr("Zelvarin %s is out.\n\n%s", version, _updater.why_full);
}

std::string UpdateOffer::note() const {
    return step() == Step::done && !Updater::can_restart() ? tr("Not now? It is used the next time Zelvarin starts.")
                                                           : "";
}

std::string UpdateOffer::action_text() const {
    switch (step()) {
        case Step::ask: return tr("Update now");
        case Step::busy: return "";
        case Step::done: return Updater::can_restart() ? tr("Restart now") : tr("Close now");
        case Step::error: return tr("Try again");
        case Step::full: break;
    }
    return _updater.action_text();
}

bool UpdateOffer::act() {
    const Step now = step();
    if (now == Step::ask || now == Step::error) _updater.download();
    if (now == Step::done) _updater.restart();
    if (now == Step::full) _updater.act();
    return now == Step::full;
}

void UpdateOffer::close(bool put_off) {
    open = false;
    if (!put_off || _updater.installed || _updater.busy) return;
    Settings->dismissed_update_ver = _updater.remote_version;
    Settings->save_settings();
}
