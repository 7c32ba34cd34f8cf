#include "core/shared_file.h"
#include "base/jobs.h"
#include "base/log.h"
#include "platform/system/file_lock.h"
#include "platform/system/files.h"
#include <atomic>
#include <cerrno>
#include <mutex>

using State = SharedFile::State;

class SharedDisk {   // what jobs share with the main thread
public:
    explicit SharedDisk(SharedFile::Kind kind) : _kind(std::move(kind)) {}

    State read(Map& values) const {
        std::optional<Map> stored;
        if (file_size(_kind.path) <= LARGEST) {
            const std::optional<std::string> bytes = read_file(_kind.path);
            if (!bytes) return file_error() == ENOENT ? State::fine : State::unreadable;
            stored = _kind.read(*bytes);
        }
        if (stored) {
            values = *stored;
            return State::fine;
        }
        log_warning("%s is damaged and was kept aside", _kind.path);
        return keep_aside(_kind.path) ? State::damaged : State::unreadable;
    }

    // Changes are numbered from 1. A change is left out when a later one was saved already.
    State save(int64_t change, const Map& values) {
        const std::lock_guard guard(_lock);
        if (is_saved(change)) return State::fine;
        const FileLock alone(_kind.path + ".lock");
        Map stored;
        if (read(stored) == State::unreadable) return State::unreadable;
        const std::string bytes = _kind.write(stored.size() ? _kind.merge(_known, values, stored) : values);
        if (int64_t(bytes.size()) > LARGEST) return State::not_saved;   // such a large file would not be read again
        if (!(bytes.empty() ? remove_file(_kind.path) || file_error() == ENOENT : write_file(_kind.path, bytes)))
            return State::not_saved;
        _known = values;
        _saved = change;
        return State::fine;
    }
    bool is_saved(int64_t change) const { return change <= _saved; }
    const std::string& path() const { return _kind.path; }

    void start_from(const Map& values) {
        const std::lock_guard guard(_lock);
        _known = values;
    }
    void close() {
        const std::lock_guard guard(_lock);
        _saved = INT64_MAX;
    }

private:
    static constexpr int64_t LARGEST = 16 << 20;   // a hundred times what players ever had

    const SharedFile::Kind _kind;
    std::mutex _lock;
    Map _known;   // the values that this game last read or wrote
    std::atomic<int64_t> _saved = 0;
};

SharedFile::SharedFile(Kind kind) : _disk(std::make_shared<SharedDisk>(std::move(kind))) {}

SharedFile::~SharedFile() {
    if (!_disk->is_saved(_change) && _disk->save(_change, _values) != fine)
        log_warning("%s: the last changes are lost", _disk->path());
    _disk->close();
}

Map SharedFile::load() {
    Map values;
    _set_state(_disk->read(values));
    start_from(values);
    return values;
}

void SharedFile::start_from(const Map& values) { _disk->start_from(values); }

void SharedFile::save(const Map& values) {
    _values = values;
    ++_change;
    _save();
}

bool SharedFile::save_at_once(const Map& values) {
    _values = values;
    _set_state(_disk->save(++_change, values));
    return _state == fine;
}

void SharedFile::_save() {
    constexpr int PAUSE_MS = 10'000;
    save_job(
        this, [disk = _disk, change = _change, values = _values] { return disk->save(change, values); },
        [this](State state) {
            _set_state(state);
            if (state != fine) _again = after_ms(this, PAUSE_MS, [this] { _save(); });
        });
}

void SharedFile::_set_state(State state) {
    if (std::exchange(_state, state) == state) return;
    if (state == unreadable) log_warning("%s may not be read and stays as it is", _disk->path());
    if (state == not_saved) log_warning("%s could not be saved", _disk->path());
    state_changed.emit();
}
