#include "platform/system/files.h"
#include "base/log.h"
#include "base/text_map.h"
#include <algorithm>
#include <atomic>
#include <cerrno>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <fcntl.h>
#include <filesystem>
#include <mutex>
#include <set>
#include <shared_mutex>
#include <sys/stat.h>
#include <unistd.h>
#ifdef __EMSCRIPTEN__
#include <emscripten.h>
#endif

namespace fs = std::filesystem;

namespace {

constexpr std::string_view ASSETS = "assets/";
constexpr std::string_view PACK_MARK = "ZVPACK1\n";
constexpr uint64_t LARGEST_FILE = 256 << 20;   // that is read whole
constexpr int64_t LARGEST_JSON = 64 << 20;
constexpr auto ABANDONED = std::chrono::minutes(1);   // since anything was written to an unfinished file

thread_local int last_error = 0;

bool fail(int error = errno) {
    last_error = error;
    return false;
}

class Descriptor {
public:
    Descriptor(const std::string& path, int flags, mode_t mode = 0)
        : number(::open(path.c_str(), flags | O_CLOEXEC, mode)) {}
    ~Descriptor() { close(); }
    Descriptor(const Descriptor&) = delete;
    Descriptor& operator=(const Descriptor&) = delete;

    bool close() {
        const int old = std::exchange(number, -1);
        return old < 0 || ::close(old) == 0;
    }
    bool write(std::string_view bytes) {
        while (!bytes.empty()) {
            const ssize_t done = ::write(number, bytes.data(), bytes.size());
            if (done < 0 && errno == EINTR) continue;
            if (done <= 0) return false;
            bytes.remove_prefix(size_t(done));
        }
        return true;
    }
    bool flush() const { return ::fsync(number) == 0 || errno == EINVAL; }   // some file systems can't flush
    std::optional<std::string> read(uint64_t from, uint64_t size) const {
        std::string bytes(size, '\0');
        size_t have = 0;
        while (have < size) {
            const ssize_t done = ::pread(number, bytes.data() + have, size - have, off_t(from + have));
            if (done < 0 && errno == EINTR) continue;
            if (done < 0) return fail(), std::nullopt;
            if (done == 0) break;
            have += size_t(done);
        }
        bytes.resize(have);
        return bytes;
    }

    int number;
};

std::string env(const char* name) {
    const char* value = std::getenv(name);
    return value ? value : "";
}

// The game's files

struct Asset {
    std::string path;                         // on the disk, or empty
    std::shared_ptr<const Descriptor> pack;   // open for as long as it is mounted, whatever happens to its name
    uint64_t at = 0, size = 0;
};
using Index = TextMap<Asset>;

// The folders of an installed game, or those of a checkout and of what its build has made.
std::vector<fs::path> folders_by_program() {
    std::error_code error;
    fs::path above = fs::read_symlink("/proc/self/exe", error).parent_path(), made;
    for (int levels = 0; levels < 6 && above.has_relative_path(); ++levels, above = above.parent_path()) {
        if (fs::is_directory(above / "generated/assets", error)) made = above / "generated/assets";
        for (const char* const inside : {"assets", "share/games/zelvarin/assets"})
            if (fs::is_directory(above / inside, error)) return {above / inside, made};
    }
    return {made};
}

std::vector<fs::path> asset_folders() {
    const std::string listed = env("ZELVARIN_ASSETS");
    std::vector<fs::path> folders;
    if (listed.empty()) folders = folders_by_program();
    for (const std::string& folder : split(listed, ':')) {
        if (folder.empty()) continue;
        // Either "assets" itself or the folder around it
        std::error_code error;
        const fs::path whole = fs::absolute(folder, error), inside = whole / "assets";
        folders.push_back(fs::is_directory(inside, error) ? inside : whole);
    }
    return folders;
}

Index index_assets() {
    Index index;
    for (const fs::path& folder : asset_folders()) {
        std::error_code error, gone;
        fs::recursive_directory_iterator file(folder, fs::directory_options::follow_directory_symlink, error);
        for (; !error && file != fs::recursive_directory_iterator(); file.increment(error)) {
            const std::string name = std::string(ASSETS) + file->path().lexically_relative(folder).generic_string();
            if (file->is_regular_file(gone)) index.try_emplace(name, Asset{file->path().string(), nullptr});
        }
    }
    if (!env("ZELVARIN_SYSTEM_FONTS").empty())   // shows the game as on machines without its own fonts
        std::erase_if(index, [](const auto& entry) {
            return entry.first.starts_with("assets/fonts/") && entry.first.ends_with(".ttf");
        });
    return index;
}

struct Assets {
    std::shared_mutex lock;
    Index index = index_assets();
    std::set<std::string, std::less<>> missed;
};
Assets& assets() {
    static Assets& all = *new Assets;   // jobs may still read while the program ends
    return all;
}

std::optional<Asset> find_asset(std::string_view path) {
    const std::shared_lock guard(assets().lock);
    const auto found = assets().index.find(path);
    if (found == assets().index.end()) return fail(ENOENT), std::nullopt;
    return found->second;
}

bool is_asset(std::string_view path) { return path.starts_with(ASSETS); }

// The player's folder

#ifdef __EMSCRIPTEN__
// The player's folder lies in memory. Soon after a change, the page stores it.
EM_JS(void, will_change, (), {
    const store = () => {
        clearTimeout(Module.storing);
        Module.storing = setTimeout(() => {
            if (FS.syncFSRequests) store();        // one after the other
            else FS.syncfs(false, error => { if (error) console.warn('Not stored: ' + error); });
        }, 200);
    };
    store();
});
#else
void will_change() {}
#endif

std::string player_folder() {
    if (std::string folder = env("ZELVARIN_DATA"); !folder.empty()) return folder;
    if (std::string data = env("XDG_DATA_HOME"); data.starts_with('/')) return data + "/zelvarin";
    return env("HOME") + "/.local/share/zelvarin";
}

bool leads_out(std::string_view path) {
    if (path.find('\0') != path.npos) return true;
    for (const std::string& part : split(path, '/'))
        if (part == "..") return true;
    return false;
}

std::string disk_path(std::string_view path) {   // empty: there can be no such file
    if (path.starts_with('/')) return path.find('\0') == path.npos ? std::string(path) : "";
    return leads_out(path) ? "" : player_folder() + "/" + std::string(path);
}

void flush_folder_of(const std::string& path) {   // else a power cut may take the new name back
    const Descriptor folder(fs::path(path).parent_path().string(), O_RDONLY | O_DIRECTORY);
    if (folder.number >= 0) folder.flush();
}

bool is_unfinished(std::string_view name) {   // as write_file() names them: "settings.json.PROCESS-NUMBER.new"
    if (!name.ends_with(".new")) return false;
    name.remove_suffix(4);
    const size_t dot = name.rfind('.'), dash = name.rfind('-');
    return dot != name.npos && dash != name.npos && dash > dot && whole_number(name.substr(dot + 1, dash - dot - 1))
        && whole_number(name.substr(dash + 1));
}
void remove_unfinished(const fs::path& folder) {   // of runs that were killed; once a folder
    static std::mutex lock;
    static auto& tidied = *new std::set<std::string>;   // jobs may still write while the program ends
    const std::lock_guard guard(lock);
    if (!tidied.insert(folder.string()).second) return;
    std::error_code error, gone;
    std::vector<fs::path> left;
    for (fs::directory_iterator file(folder, error), end; !error && file != end; file.increment(error))
        if (is_unfinished(file->path().filename().string())
            && fs::file_time_type::clock::now() - file->last_write_time(gone) > ABANDONED && !gone)
            left.push_back(file->path());
    for (const fs::path& file : left) fs::remove(file, gone);
}

struct Place {   // where to write
    std::string path;
    mode_t mode;
};
std::optional<Place> place(std::string_view path) {
    if (is_asset(path)) return fail(EROFS), std::nullopt;
    will_change();
    const bool own = !path.starts_with('/');
    Place result{disk_path(path), mode_t(own ? 0600 : 0644)};
    if (result.path.empty() || path.empty()) return fail(EINVAL), std::nullopt;
    std::error_code error;
    const fs::path folder = fs::path(result.path).parent_path();
    if (!fs::is_directory(folder, error)) {
        const std::string players = player_folder();
        const bool is_new = own && !fs::exists(players, error);   // others may use a folder that was there
        fs::create_directories(folder, error);
        if (is_new) ::chmod(players.c_str(), 0700);
    } else if (own) remove_unfinished(folder);
    return result;
}

uint64_t number_at(std::string_view bytes, size_t at, size_t length) {
    uint64_t value = 0;
    for (size_t i = 0; i < length; ++i) value |= uint64_t(uint8_t(bytes[at + i])) << (8 * i);
    return value;
}
void add_number(std::string& bytes, uint64_t value, size_t length) {
    for (size_t i = 0; i < length; ++i) bytes += char(value >> (8 * i));
}

}

std::optional<std::string> read_file(std::string_view path) {
    if (is_asset(path)) {
        const auto asset = find_asset(path);
        if (!asset) {
            const std::unique_lock guard(assets().lock);
            assets().missed.emplace(path);
            return {};
        }
        if (!asset->pack) return read_file(asset->path);
        if (asset->size > LARGEST_FILE) return fail(EFBIG), std::nullopt;
        return asset->pack->read(asset->at, asset->size);
    }
    const Descriptor file(disk_path(path), O_RDONLY);
    struct stat about;
    if (file.number < 0 || ::fstat(file.number, &about) != 0) return fail(), std::nullopt;
    if (!S_ISREG(about.st_mode)) return fail(EINVAL), std::nullopt;
    if (uint64_t(about.st_size) > LARGEST_FILE) return fail(EFBIG), std::nullopt;
    constexpr off_t SYSTEM_FILE = 1 << 16;   // files in /proc tell no size
    return file.read(0, uint64_t(about.st_size ? about.st_size : SYSTEM_FILE));
}

std::string read_start(std::string_view path, size_t bytes) {
    if (is_asset(path)) {
        const auto asset = find_asset(path);
        if (!asset) return {};
        return asset->pack ? asset->pack->read(asset->at, std::min<uint64_t>(asset->size, bytes)).value_or("")
                           : read_start(asset->path, bytes);
    }
    const Descriptor file(disk_path(path), O_RDONLY);
    return file.number < 0 ? "" : file.read(0, bytes).value_or("");
}

bool write_file(std::string_view path, std::string_view bytes) {
    const auto to = place(path);
    if (!to) return false;
    static std::atomic<int> number = 0;   // two programs and two jobs may write the same file at once
    const std::string part = fmt("%s.%d-%d.new", to->path, ::getpid(), ++number);
    Descriptor file(part, O_WRONLY | O_CREAT | O_TRUNC, to->mode);
    if (file.number < 0) return fail();
    if (file.write(bytes) && file.flush() && file.close() && std::rename(part.c_str(), to->path.c_str()) == 0) {
        flush_folder_of(to->path);
        return true;
    }
    fail();
    ::unlink(part.c_str());
    return false;
}

bool append_file(std::string_view path, std::string_view bytes) {
    const auto to = place(path);
    if (!to) return false;
    Descriptor file(to->path, O_WRONLY | O_CREAT | O_APPEND, to->mode);
    return (file.number >= 0 && file.write(bytes) && file.close()) || fail();
}

bool claim_file(std::string_view path) {
    const auto to = place(path);
    if (!to) return false;
    const Descriptor file(to->path, O_WRONLY | O_CREAT | O_EXCL, to->mode);
    return file.number >= 0 || fail();
}

bool file_exists(std::string_view path) {
    if (!is_asset(path)) return file_size(path) >= 0;
    const std::shared_lock guard(assets().lock);   // asked while drawing
    return assets().index.contains(path);
}

int64_t file_size(std::string_view path) {
    if (is_asset(path)) {
        const auto asset = find_asset(path);
        return !asset ? -1 : asset->pack ? int64_t(asset->size) : file_size(asset->path);
    }
    struct stat about;
    const std::string name = disk_path(path);
    if (name.empty() || ::stat(name.c_str(), &about) != 0) return fail(), -1;
    return S_ISREG(about.st_mode) ? int64_t(about.st_size) : -1;
}

double file_time(std::string_view path) {
    struct stat about;
    const std::string name = full_path(path);
    if (name.empty() || ::stat(name.c_str(), &about) != 0) return fail(), 0;
    return double(about.st_mtim.tv_sec) + double(about.st_mtim.tv_nsec) / 1e9;
}

bool remove_file(std::string_view path) {
    if (is_asset(path)) return fail(EROFS);
    will_change();
    return ::unlink(disk_path(path).c_str()) == 0 || fail();
}

bool rename_file(std::string_view from, std::string_view to) {
    if (is_asset(from)) return fail(EROFS);
    const auto target = place(to);
    if (!target || std::rename(disk_path(from).c_str(), target->path.c_str()) != 0) return target && fail();
    flush_folder_of(target->path);
    return true;
}

int file_error() { return last_error; }

std::vector<std::string> list_files(std::string_view folder) {
    while (folder.ends_with('/') && folder.size() > 1) folder.remove_suffix(1);
    std::vector<std::string> names;
    if (const std::string start = std::string(folder) + "/"; is_asset(start)) {
        const std::shared_lock guard(assets().lock);
        for (const auto& [path, asset] : assets().index)
            if (path.starts_with(start) && path.find('/', start.size()) == path.npos)
                names.push_back(path.substr(start.size()));
    } else {
        std::error_code error;
        for (fs::directory_iterator file(disk_path(folder), error), end; !error && file != end; file.increment(error))
            if (std::error_code gone; file->is_regular_file(gone)) names.push_back(file->path().filename().string());
    }
    std::sort(names.begin(), names.end());
    return names;
}

std::string full_path(std::string_view path) {
    if (!is_asset(path)) return disk_path(path);
    const auto asset = find_asset(path);
    return asset ? asset->path : "";
}

bool keep_aside(std::string_view path) {
    std::string to = std::string(path) + ".unreadable";
    for (int number = 2; file_exists(to) && number < 10; ++number) to = fmt("%s.unreadable%d", path, number);
    return rename_file(path, to);
}

// A pack: a mark, the number of files (4 bytes), for each the length of its path (2), its path and its size (8),
// then the files themselves. Numbers begin with their lowest byte.
std::string make_pack(const std::vector<std::pair<std::string, std::string>>& files) {
    std::string pack(PACK_MARK);
    add_number(pack, files.size(), 4);
    for (const auto& [path, bytes] : files) {
        add_number(pack, path.size(), 2);
        pack += path;
        add_number(pack, bytes.size(), 8);
    }
    for (const auto& [path, bytes] : files) pack += bytes;
    return pack;
}

bool mount_pack(std::string_view path) {
    constexpr uint64_t MOST_NAMES = 16 << 20;   // bytes before the files
    const int64_t size = file_size(path);
    const auto file = std::make_shared<const Descriptor>(full_path(path), O_RDONLY);
    if (size < 0 || file->number < 0) return false;
    const std::string head = file->read(0, std::min(uint64_t(size), MOST_NAMES)).value_or("");
    size_t at = PACK_MARK.size();
    if (!head.starts_with(PACK_MARK) || head.size() < at + 4) return fail(EINVAL);
    const uint64_t count = number_at(head, at, 4);
    at += 4;

    std::vector<std::pair<std::string, Asset>> found;
    uint64_t total = 0;
    for (uint64_t i = 0; i < count; ++i) {
        if (head.size() - at < 2) return fail(EINVAL);
        const size_t length = number_at(head, at, 2);
        if (head.size() - at < 2 + length + 8) return fail(EINVAL);
        const std::string name = head.substr(at + 2, length);
        const uint64_t bytes = number_at(head, at + 2 + length, 8);
        at += 2 + length + 8;
        if (!is_asset(name) || leads_out(name) || bytes > uint64_t(size) - total) return fail(EINVAL);
        found.push_back({name, {"", file, total, bytes}});
        total += bytes;
    }
    if (at + total != uint64_t(size)) return fail(EINVAL);
    const std::unique_lock guard(assets().lock);
    for (auto& [name, asset] : found) {
        asset.at += at;
        assets().index.insert_or_assign(name, std::move(asset));
    }
    return true;
}

std::vector<std::string> missing_assets() {
    const std::shared_lock guard(assets().lock);
    return {assets().missed.begin(), assets().missed.end()};
}

void find_assets() {
    Index index = index_assets();
    const std::unique_lock guard(assets().lock);
    assets().index = std::move(index);
}

Value load_json(std::string_view path) {
    const auto text = file_size(path) > LARGEST_JSON ? std::nullopt : read_file(path);
    if (!text && file_error() == ENOENT) return {};
    if (const auto value = text ? parse_json(*text) : std::nullopt) return *value;
    const bool own = !is_asset(path) && keep_aside(path);
    log_warning(own ? "%s is not readable and was kept aside" : "%s is not readable", path);
    return {};
}

bool save_json(std::string_view path, const Value& value) { return write_file(path, to_json(value)); }
