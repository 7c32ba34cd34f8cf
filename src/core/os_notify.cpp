#include "core/os_notify.h"
#include "base/clock.h"
#include "base/encoding.h"
#include "base/format.h"
#include "core/device.h"
#include "core/settings.h"
#include "core/windows_text.h"
#include "platform/system/files.h"
#include "platform/system/system.h"
#include "platform/system/window.h"

namespace {

constexpr int GAP_MS = 90'000, HOUR_MS = 3'600'000;
constexpr size_t HOUR_MAX = 6;

std::vector<int64_t> shown_ms;   // when notifications of the last hour were shown

std::string for_markup(std::string_view text) {
    std::string result;
    for (const char c : text) {
        if (c == '&') result += "&amp;";
        else if (c == '<') result += "&lt;";
        else if (c == '>') result += "&gt;";
        else result += c;
    }
    return result;
}

std::string icon_path() {   // a file of its own, for the game's may lie in a pack
    const std::string file = "notify_icon.png";
    if (!file_exists(file)) {
        const auto icon = read_file("assets/images/icon.png");
        if (!icon || !write_file(file, *icon)) return "";
    }
    return full_path(file);
}

bool show(const std::string& title, const std::string& body) {
    if (Device::web()) {
        call_page("zvNotify", {title, body});
        return true;
    }
#if defined(_WIN32)
    static bool registered = false;
    const bool started = Process().start(OsNotify::windows_command(title, body, icon_path(), !registered));
    registered |= started;
    return started;
#elif defined(__APPLE__)
    return Process().start(OsNotify::mac_command(title, body));
#else
    return Process().start(OsNotify::linux_command(title, body, icon_path()));
#endif
}

}

bool OsNotify::supported() { return Device::web() || !Device::mobile(); }

void OsNotify::on_enabled() {
    if (Device::web()) call_page("zvAskNotify", {});
}

bool OsNotify::send(const std::string& body, const std::string& title) {
    const std::string text = plain_text(body);
    if (!Settings->os_notify || !supported() || trim(text).empty() || window.focused()) return false;
    const int64_t now = now_ms();
    if (!shown_ms.empty() && now - shown_ms.back() < GAP_MS) return false;
    std::erase_if(shown_ms, [now](int64_t then) { return now - then >= HOUR_MS; });
    if (shown_ms.size() >= HOUR_MAX || !show(plain_text(title), text)) return false;
    shown_ms.push_back(now);
    return true;
}

std::vector<std::string> OsNotify::linux_command(
    const std::string& title, const std::string& body, const std::string& icon) {
    std::vector<std::string> command = {"notify-send", "-a", "Zelvarin"};
    if (!icon.empty()) command.insert(command.end(), {"-i", icon});
    std::string text;   // notify-send reads "\\n" as a new line in the text, but not in the title
    for (const char c : for_markup(body)) text.append(c == '\\' ? 2 : 1, c);
    command.insert(command.end(), {"--", title, text});   // a player's name may begin with a dash
    return command;
}

std::vector<std::string> OsNotify::mac_command(const std::string& title, const std::string& body) {
    const auto quoted = [](const std::string& text) {
        std::string result = "\"";
        for (const char c : text) {
            if (c == '"' || c == '\\') result += '\\';
            result += c;
        }
        return result + '"';
    };
    return {"osascript", "-e", "display notification " + quoted(body) + " with title " + quoted(title)};
}

// Whatever comes from outside stands in the script as base 64, so no text can end a quote.
std::vector<std::string> OsNotify::windows_command(
    const std::string& title, const std::string& body, const std::string& icon, bool register_app) {
    const auto data = [](const std::string& text) {
        return "[Text.Encoding]::UTF8.GetString([Convert]::FromBase64String('" + to_base64(text) + "'))";
    };
    const std::string toast = "<toast><visual><binding template=\"ToastGeneric\"><text>" + for_markup(title)
                            + "</text><text>" + for_markup(body) + "</text></binding></visual></toast>";
    std::string script;
    if (register_app) {
        script += "$key = 'HKCU:\\Software\\Classes\\AppUserModelId\\Zelvarin.Game'\n"
                  "New-Item -Path $key -Force | Out-Null\n"
                  "Set-ItemProperty -Path $key -Name DisplayName -Value 'Zelvarin'\n";
        std::string path = icon;
        std::replace(path.begin(), path.end(), '/', '\\');
        if (!path.empty()) script += "Set-ItemProperty -Path $key -Name IconUri -Value " + data(path) + "\n";
    }
    script +=
        "[Windows.UI.Notifications.ToastNotificationManager, Windows.UI.Notifications, ContentType = WindowsRuntime] | Out-Null\n"
        "[Windows.Data.Xml.Dom.XmlDocument, Windows.Data.Xml.Dom.XmlDocument, ContentType = WindowsRuntime] | Out-Null\n"
        "$xml = New-Object Windows.Data.Xml.Dom.XmlDocument\n"
        "$xml.LoadXml("
        + data(toast)
        + ")\n"
          "[Windows.UI.Notifications.ToastNotificationManager]::CreateToastNotifier('Zelvarin.Game').Show("
          "[Windows.UI.Notifications.ToastNotification]::new($xml))";
    return {"powershell.exe", "-NoProfile", "-NonInteractive", "-ExecutionPolicy", "Bypass", "-WindowStyle", "Hidden",
        "-EncodedCommand", to_base64(to_utf16(script))};
}
