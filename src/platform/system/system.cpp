#include "platform/system/system.h"
#include "base/encoding.h"
#include "base/frame.h"
#include "base/text.h"
#include "platform/system/crypto.h"
#include "platform/system/files.h"
#include "platform/system/window.h"
#include <SDL.h>
#include <cerrno>
#include <csignal>
#include <cstdlib>
#include <fcntl.h>
#include <filesystem>
#include <spawn.h>
#include <sys/mman.h>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

extern char** environ;

namespace {

std::string env(const char* name) {
    const char* value = std::getenv(name);
    return value ? value : "";
}

bool is_set(const char* name) { return !env(name).empty() && env(name) != "0"; }

}

Pretended pretended{is_set("ZELVARIN_PHONE"), is_set("ZELVARIN_BROWSER")};
Signal<std::string, Value> page_called;
std::string last_opened;

bool is_phone() { return pretended.phone; }
bool is_browser() { return pretended.browser; }
bool has_env(std::string_view name) { return std::getenv(std::string(name).c_str()) != nullptr; }
Value call_page(const std::string&, const List&) { return {}; }

std::string program_path() {
    std::error_code error;
    return std::filesystem::read_symlink("/proc/self/exe", error).string();
}

bool is_installed() {
    if (has_env("ZELVARIN_INSTALLED")) return is_set("ZELVARIN_INSTALLED");
    for (std::filesystem::path folder = program_path(); folder.has_relative_path(); folder = folder.parent_path())
        if (file_exists((folder / "CMakeCache.txt").string())) return false;
    return true;
}

std::string locale() {
    for (const char* name :
        {"LANGUAGE", "LC_ALL", "LC_MESSAGES", "LANG"}) {   // in the order in which the system reads them
        const std::string value = lower(env(name));
        if (value.size() >= 2 && value != "posix" && !value.starts_with("c."))
            return value.substr(0, value.find_first_of("_.:@-"));
    }
    return "en";
}

std::string device_id() {
    for (const char* path : {"/etc/machine-id", "/var/lib/dbus/machine-id"})
        if (const std::string id = trim(read_file(path).value_or("")); !id.empty())
            // Hashed, since the plain machine id identifies the device everywhere
            return sha256("zelvarin " + id).substr(0, 32);
    return {};
}

namespace {

std::string user_folder(const std::string& key, const std::string& usual) {
    const std::string home = env("HOME"), config = env("XDG_CONFIG_HOME");
    const std::string list =
        read_file((config.starts_with('/') ? config : home + "/.config") + "/user-dirs.dirs").value_or("");
    std::string folder = home + "/" + usual;
    for (const std::string& line : split(list, '\n'))   // XDG_DOWNLOAD_DIR="$HOME/Downloads"
        if (const auto parts = split(line, '"'); parts.size() > 1 && trim(parts[0]) == key + "=")
            folder = parts[1].starts_with("$HOME/") ? home + parts[1].substr(5) : parts[1];
    std::error_code error;
    return folder.starts_with('/') && std::filesystem::is_directory(folder, error) ? folder : "";
}

std::string fact(const char* path, std::string_view key, char separator) {   // the first line that begins with the key
    for (const std::string& line : split(read_file(path).value_or(""), '\n'))
        if (const size_t at = line.find(separator);
            at != line.npos && trim(std::string_view(line).substr(0, at)) == key) {
            const std::string value = trim(std::string_view(line).substr(at + 1));
            return value.size() > 1 && value.front() == '"' ? value.substr(1, value.size() - 2) : value;
        }
    return {};
}

}

std::string downloads_folder() { return user_folder("XDG_DOWNLOAD_DIR", "Downloads"); }
std::string pictures_folder() { return user_folder("XDG_PICTURES_DIR", "Pictures"); }

Map system_facts() {
    const std::string name = fact("/etc/os-release", "PRETTY_NAME", '=');
    Map facts{{"system", name.empty() ? "Linux" : name}, {"processor", fact("/proc/cpuinfo", "model name", ':')},
        {"processors", int(std::thread::hardware_concurrency())},
        {"memory", int64_t(::sysconf(_SC_PHYS_PAGES)) * ::sysconf(_SC_PAGESIZE)}};
    for (const auto& [key, value] : graphics_facts()) facts.set(key, value);
    return facts;
}

int64_t memory_used() {
    const auto pages = split(read_file("/proc/self/statm").value_or(""), ' ');   // whole size, then what is in memory
    return pages.size() > 1 ? whole_number(pages[1]).value_or(0) * ::sysconf(_SC_PAGESIZE) : 0;
}

// Clipboard. Without a window the program keeps one of its own.

namespace {

std::string own_clipboard;

bool has_desktop() {
    const char* driver = SDL_WasInit(SDL_INIT_VIDEO) ? SDL_GetCurrentVideoDriver() : nullptr;
    return driver && std::string_view(driver) != "offscreen" && std::string_view(driver) != "dummy";
}

}

void read_clipboard(Action<std::string> got) {
    if (!has_desktop()) return got(own_clipboard);
    const std::unique_ptr<char, decltype(&SDL_free)> text(SDL_GetClipboardText(), SDL_free);
    got(to_utf8(text ? text.get() : ""));
}

void set_clipboard(const std::string& text) {
    if (has_desktop()) SDL_SetClipboardText(text.c_str());
    else own_clipboard = text;
}

// Processes

struct ProcessData {
    pid_t id = 0;
    int code = -1;
    bool running = false;

    void look() {
        int status = 0;
        if (!running || ::waitpid(id, &status, WNOHANG) == 0) return;
        running = false;
        code = WIFEXITED(status) ? WEXITSTATUS(status) : 128 + WTERMSIG(status);
    }
};

namespace {

Owner program;
std::vector<std::shared_ptr<ProcessData>> children;   // kept until they end, since nobody else may keep them
const Wait reaping = each_poll(&program, [] {
    std::erase_if(children, [](const auto& child) {
        child->look();
        return !child->running;
    });
});

class File {   // a file in memory for a program's input or output, so that the program never blocks the game
public:
    File() : number(::memfd_create("zelvarin", MFD_CLOEXEC)) {}
    ~File() { ::close(number); }
    File(const File&) = delete;
    File& operator=(const File&) = delete;

    bool fill(std::string_view text) const {
        return ::write(number, text.data(), text.size()) == ssize_t(text.size()) && ::lseek(number, 0, SEEK_SET) == 0;
    }
    std::string text() const {
        std::string text(16384, '\0');
        text.resize(size_t(std::max<ssize_t>(::pread(number, text.data(), text.size(), 0), 0)));
        return text;
    }
    const int number;
};

std::shared_ptr<ProcessData> spawn(
    const std::vector<std::string>& command, const std::string& input, const File* output) {
    if (command.empty() || command[0].empty()) return nullptr;
    std::vector<char*> words;
    for (const std::string& word : command) words.push_back(const_cast<char*>(word.c_str()));
    words.push_back(nullptr);

    const File in;
    if (!in.fill(input)) return nullptr;
    posix_spawn_file_actions_t files;
    posix_spawn_file_actions_init(&files);
    posix_spawn_file_actions_adddup2(&files, in.number, 0);
    if (output) posix_spawn_file_actions_adddup2(&files, output->number, 1);
    else posix_spawn_file_actions_addopen(&files, 1, "/dev/null", O_WRONLY, 0);
    posix_spawn_file_actions_addopen(&files, 2, "/dev/null", O_WRONLY, 0);
    posix_spawn_file_actions_addclosefrom_np(&files, 3);
    posix_spawnattr_t rules;
    posix_spawnattr_init(&rules);
    sigset_t ours;   // signals that only we ignore
    sigemptyset(&ours);
    sigaddset(&ours, SIGPIPE);
    posix_spawnattr_setsigdefault(&rules, &ours);
    // A session of its own: Ctrl+C in the game's terminal is not meant for a web browser
    posix_spawnattr_setflags(&rules, POSIX_SPAWN_SETSIGDEF | POSIX_SPAWN_SETSID);

    auto child = std::make_shared<ProcessData>();
    child->running = ::posix_spawnp(&child->id, words[0], &files, &rules, words.data(), environ) == 0;
    posix_spawn_file_actions_destroy(&files);
    posix_spawnattr_destroy(&rules);
    if (!child->running) return nullptr;
    children.push_back(child);
    return child;
}

}

bool Process::start(const std::vector<std::string>& command, const std::string& input) {
    _data = spawn(command, input, nullptr);
    return _data != nullptr;
}
bool Process::running() {
    if (_data) _data->look();
    return _data && _data->running;
}
int Process::exit_code() const { return _data ? _data->code : -1; }
int Process::id() const { return _data ? _data->id : 0; }
void Process::stop() {
    if (running()) ::kill(_data->id, SIGTERM);
}

// The player's desktop

namespace {

bool hand_over(const std::string& what) {
    last_opened = what;
    return !has_desktop() || Process().start({"xdg-open", what});
}

bool has_program(const std::string& name) {
    for (const std::string& folder : split(env("PATH"), ':'))
        if (!folder.empty() && ::access((folder + "/" + name).c_str(), X_OK) == 0) return true;
    return false;
}

std::vector<std::string> file_dialog(
    const std::string& title, const std::string& endings) {   // the command that shows the dialog, or nothing
    std::string patterns;
    for (const std::string& ending : split(endings, ','))
        if (!ending.empty()) patterns += (patterns.empty() ? "*." : " *.") + ending;
    if (patterns.empty()) patterns = "*";
    const std::string downloads = downloads_folder(), folder = (downloads.empty() ? env("HOME") : downloads) + "/";
    const std::vector<std::string> kde{"kdialog", "--title", title, "--getopenfilename", folder, patterns},
        gnome{"zenity", "--file-selection", "--title=" + title, "--file-filter=" + patterns, "--filename=" + folder};
    const bool is_kde = env("XDG_CURRENT_DESKTOP").find("KDE") != std::string::npos;
    for (const auto* command : {is_kde ? &kde : &gnome, is_kde ? &gnome : &kde})
        if (has_program(command->front())) return *command;
    return {};
}

}

bool open_url(const std::string& url) {
    const std::string start = lower(std::string_view(url).substr(0, 8));
    const bool opened = (start.starts_with("http://") || start == "https://") && hand_over(url);
    if (!opened) url_not_opened.emit();
    return opened;
}

bool show_in_folder(const std::string& file) {
    const std::string folder = std::filesystem::path(full_path(file)).parent_path().string();
    return !folder.empty() && hand_over(folder);
}

bool share(const std::string&, const std::string&) { return false; }

bool can_choose_file() { return !file_dialog("", "").empty(); }

void choose_file(const std::string& title, const std::string& endings, Action<std::string> chosen) {
    const auto output = std::make_shared<const File>();
    const auto child = spawn(file_dialog(title, endings), "", output.get());
    if (!child) {
        later(&program, [chosen] { chosen(""); });
        return;
    }
    const auto wait = std::make_shared<Wait>();
    *wait = each_poll(&program, [child, output, chosen, wait] {
        child->look();
        if (child->running) return;
        const auto answer = chosen;
        const std::string path = child->code == 0 ? split(output->text(), '\n')[0] : "";
        wait->stop();
        later(&program, [wait] { *wait = {}; });   // frees the wait, and all that it holds, after this call
        answer(path);
    });
}
