#include "core/url_scheme.h"
#include "base/encoding.h"
#include "base/frame.h"
#include "base/text.h"
#include "core/windows_text.h"
#include "platform/system/files.h"
#include "platform/system/sockets.h"
#include "platform/system/system.h"
#include <deque>

namespace {

struct Scheme {
    std::string name, mode;
    int port;
};
const std::vector<Scheme> SCHEMES = {
    {"zelvx", "Zelvarin", 30777}, {"tnet", "TetriNET", 31457}, {"tfast", "TetriFast", 31457}};

constexpr size_t LONGEST_ROOM = 32;

std::string room_name(std::string_view encoded) {
    std::string room = from_url(encoded);
    std::erase_if(room, [](char c) {
        return !((c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') || c == '_' || c == '-');
    });
    return room.substr(0, LONGEST_ROOM);
}

std::string with_escapes(std::string_view text, std::string_view special) {
    std::string result;
    for (const char c : text) {
        if (special.find(c) != special.npos) result += '\\';
        result += c;
    }
    return result;
}

class Commands : public Owner {   // run one after the other, in the background
public:
    void add(std::vector<std::string> command) {
        _waiting.push_back(std::move(command));
        if (!_next.running()) _next = every_ms(this, 20, [this] { _start_next(); });
    }

private:
    void _start_next() {
        if (_process.running()) return;
        if (_waiting.empty()) return _next.stop();
        _process = {};
        _process.start(_waiting.front());   // a desktop tool that is not installed is no error worth showing
        _waiting.pop_front();
    }
    std::deque<std::vector<std::string>> _waiting;
    Process _process;
    Wait _next;
};

[[maybe_unused]] void run_in_background(std::vector<std::string> command) {
    static Commands& commands = *new Commands;
    commands.add(std::move(command));
}

}

std::optional<JoinLink> UrlScheme::parse(std::string_view text) {
    const std::string link = trim(text);
    const size_t colon = link.find("://");
    if (colon == link.npos) return {};
    const std::string name = lower(link.substr(0, colon));
    const auto scheme = std::find_if(SCHEMES.begin(), SCHEMES.end(), [&](auto& scheme) { return scheme.name == name; });
    if (scheme == SCHEMES.end()) return {};

    const std::string rest = link.substr(colon + 3);
    const size_t question = rest.find('?');
    std::vector<std::string> parts = split(rest.substr(0, question), '/');
    std::erase(parts, "");
    if (parts.empty()) return {};

    const ServerAddress address = read_address(parts[0], scheme->port);
    JoinLink result{.host = address.host,
        .port = address.port ? address.port : scheme->port,
        .mode = scheme->mode,
        .room = parts.size() > 1 ? room_name(parts[1]) : ""};
    if (result.host.empty()) return {};
    if (question != rest.npos && !result.room.empty())
        for (const std::string& item : split(rest.substr(question + 1), '&')) result.watch |= item == "w=1";
    return result;
}

std::string UrlScheme::find_in_args(const std::vector<std::string>& arguments) {
    const auto link =
        std::find_if(arguments.begin(), arguments.end(), [](auto& argument) { return parse(argument).has_value(); });
    return link == arguments.end() ? "" : *link;
}

std::string UrlScheme::desktop_entry(std::string_view program) {
    std::string quoted = with_escapes(program, "\"`$\\"), types;
    for (size_t at = 0; (at = quoted.find('%', at)) != quoted.npos; at += 2) quoted.insert(at, 1, '%');
    for (const Scheme& scheme : SCHEMES) types += "x-scheme-handler/" + scheme.name + ';';
    return "[Desktop Entry]\nType=Application\nName=Zelvarin\n"
           "Exec=\""
         + with_escapes(quoted, "\\")
         + "\" %u\n"   // escaped twice: for the quotes, and for the file itself
           "Icon="
         + full_path("assets/images/icon.png") + "\nStartupWMClass=zelvarin\nNoDisplay=true\nMimeType=" + types + '\n';
}

std::string UrlScheme::registry_file(std::string_view program) {
    std::string path(program);
    std::replace(path.begin(), path.end(), '/', '\\');
    std::string text = "Windows Registry Editor Version 5.00\r\n\r\n";
    for (const auto& [name, mode, port] : SCHEMES) {
        const std::string key = "HKEY_CURRENT_USER\\Software\\Classes\\" + name;
        text += "[" + key + "]\r\n@=\"URL:Zelvarin " + name + "\"\r\n\"URL Protocol\"=\"\"\r\n\r\n";
        text += "[" + key + "\\shell\\open\\command]\r\n@=\"" + with_escapes("\"" + path + "\" \"%1\"", "\"\\")
              + "\"\r\n\r\n";
    }
    return text;
}

void UrlScheme::register_desktop(const std::string& program) {
#ifdef _WIN32
    const std::string file = "zelvarin_schemes.reg";
    if (write_file(file, "\xff\xfe" + to_utf16(registry_file(program))))
        run_in_background({"reg.exe", "import", full_path(file)});
#elif defined(__linux__) && !defined(__ANDROID__)
    const char *home = std::getenv("HOME"), *data = std::getenv("XDG_DATA_HOME");
    if (!home) return;
    const std::string apps =
        (data && *data == '/' ? std::string(data) : std::string(home) + "/.local/share") + "/applications";
    const std::string file = apps + "/zelvarin-url.desktop", entry = desktop_entry(program);
    if (read_file(file) == entry) return;   // the player may have given the links to another program since
    write_file(file, entry);
    run_in_background({"update-desktop-database", apps});
    for (const Scheme& scheme : SCHEMES)
        run_in_background({"xdg-mime", "default", "zelvarin-url.desktop", "x-scheme-handler/" + scheme.name});
#else
    (void)program;
#endif
}
