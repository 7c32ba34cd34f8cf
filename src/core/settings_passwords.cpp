// Passwords of registered nicks. Their file is encrypted with a phrase of this device; that of older versions also with
// a salt from the settings. Reading it takes a moment, so it is read when first needed.
#include "core/settings.h"
#include "base/encoding.h"
#include "base/text.h"
#include "core/maker.h"
#include "core/merge.h"
#include "core/nick.h"
#include "platform/system/crypto.h"
#include "platform/system/system.h"

namespace {

std::string password_key(std::string_view host, std::string_view nick) {
    return lower(trim(host)) + '|' + lower(login_nick(nick));
}
// Older versions wrote "jörg" in a key where this one writes "jorg", or had both.
std::string new_key(std::string_view old) {
    const size_t host = std::min(old.find('|'), old.size());
    return password_key(old.substr(0, host), old.substr(std::min(host + 1, old.size())));
}

std::string unscrambled(const std::string& hex, const std::string& key) {
    std::string bytes;
    for (size_t i = 0; i + 1 < hex.size(); i += 2) {
        const int byte = int(std::strtol(hex.substr(i, 2).c_str(), nullptr, 16));
        bytes += char(byte ^ key[i / 2 % key.size()]);
    }
    return to_utf8(bytes);
}

// Nothing when the file is from another device, or damaged
std::optional<Map> unlocked(const std::string& bytes, const std::vector<std::string>& phrases) {
    for (const std::string& phrase : phrases)
        if (const auto plain = decrypt(bytes, phrase))
            if (const auto passwords = parse_json(*plain))
                return with_new_keys(passwords->map(), new_key, Merge::newest);
    return {};
}

}

Map& SettingsStore::_passwords() {
    if (_known_passwords) return *_known_passwords;
    std::vector<std::string> phrases{device_id() + '|'};
    if (!cred_salt.empty()) phrases.push_back(phrases[0] + cred_salt);
    _password_file.emplace(
        SharedFile::Kind{CREDS_PATH, [phrases](const std::string& bytes) { return unlocked(bytes, phrases); },
            [phrase = phrases[0]](
                const Map& passwords) { return passwords.size() ? encrypt(to_json(passwords), phrase) : ""; },
            [](const Map& before, const Map& mine, const Map& theirs) {
                return merged(Merge::newest, before, mine, theirs).map();
            }});
    _known_passwords = _password_file->load();
    _password_file->state_changed.connect(this, [this] { problem_changed.emit(); });
    return *_known_passwords;
}

// Older versions kept passwords in the settings file, scrambled with a fixed key.
void SettingsStore::_move_old_passwords() {
    const std::string key = maker_value("old_password_key");
    if (_old_passwords.size() == 0 || key.empty()) return;
    for (const auto& [name, hex] : with_new_keys(_old_passwords, new_key, Merge::newest))
        if (!_passwords().has(name)) _passwords().set(name, unscrambled(hex.text(), key));
    if (!_password_file->save_at_once(_passwords())) return;
    _old_passwords = {};
    _file.save_at_once(_as_file());   // the settings file still holds them, almost readable
}

std::string SettingsStore::get_nick_cred(std::string_view host, std::string_view nick) {
    return _passwords()[password_key(host, nick)].text();
}

void SettingsStore::set_nick_cred(std::string_view host, std::string_view nick, std::string_view password) {
    if (password.empty()) return;
    _passwords().set(password_key(host, nick), password);
    _password_file->save(_passwords());
}

void SettingsStore::clear_nick_cred(std::string_view host, std::string_view nick) {
    if (_passwords().erase(password_key(host, nick))) _password_file->save(_passwords());
}
