// Passwords of registered nicks. Their file is encrypted with a phrase of this device and a salt, which the settings
// file holds. Reading it takes a moment, so it is read when first needed.
#include "core/settings.h"
#include "base/encoding.h"
#include "base/log.h"
#include "base/text.h"
#include "core/maker.h"
#include "platform/system/crypto.h"
#include "platform/system/files.h"
#include "platform/system/system.h"

namespace {

std::string password_key(std::string_view host, std::string_view nick) { return lower(trim(host)) + '|' + lower(trim(nick)); }

std::string unscrambled(const std::string& hex, const std::string& key) {
    std::string bytes;
    for (size_t i = 0; i + 1 < hex.size(); i += 2) {
        const int byte = int(std::strtol(hex.substr(i, 2).c_str(), nullptr, 16));
        bytes += char(byte ^ key[i / 2 % key.size()]);
    }
    return to_utf8(bytes);
}

}

Map& SettingsStore::_passwords() {
    if (_known_passwords) return *_known_passwords;
    _known_passwords.emplace();
    const std::optional<std::string> bytes = read_file(CREDS_PATH);
    if (!bytes) return *_known_passwords;
    const auto plain = decrypt(*bytes, device_id() + '|' + cred_salt);
    const auto stored = plain ? parse_json(*plain) : std::nullopt;
    if (stored && stored->is_map()) *_known_passwords = stored->map();
    else {                                         // of another device, or damaged: nothing may write over it
        log_warning("The saved passwords could not be read");
        keep_aside(CREDS_PATH);
    }
    return *_known_passwords;
}

void SettingsStore::_write_passwords() {
    if (_passwords().size() == 0) {
        remove_file(CREDS_PATH);
        return;
    }
    if (cred_salt.empty()) {
        cred_salt = to_hex(random_bytes(24));
        _unsaved = true;
        _write();                                  // first: without its salt the file could never be read
    }
    if (!write_file(CREDS_PATH, encrypt(to_json(_passwords()), device_id() + '|' + cred_salt))) log_warning("The password could not be saved");
}

// Older versions kept them in the settings file, scrambled with a fixed key.
void SettingsStore::_move_old_passwords(const Map& scrambled) {
    const std::string key = maker_value("old_password_key");
    if (scrambled.size() == 0 || key.empty()) return;
    for (const auto& [name, hex] : scrambled)
        if (!_passwords().has(name)) _passwords().set(name, unscrambled(hex.text(), key));
    _write_passwords();
    _unsaved = true;
    _write();                                      // at once: they stand there almost in the clear
}

std::string SettingsStore::get_nick_cred(std::string_view host, std::string_view nick) { return _passwords()[password_key(host, nick)].text(); }

void SettingsStore::set_nick_cred(std::string_view host, std::string_view nick, std::string_view password) {
    if (password.empty()) return;
    _passwords().set(password_key(host, nick), password);
    _write_passwords();
    save_settings();
}

void SettingsStore::clear_nick_cred(std::string_view host, std::string_view nick) {
    if (_passwords().erase(password_key(host, nick))) _write_passwords();
}
