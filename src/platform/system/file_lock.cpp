#include "platform/system/file_lock.h"
#include "platform/system/files.h"
#include <chrono>
#include <fcntl.h>
#include <sys/file.h>
#include <thread>
#include <unistd.h>

FileLock::FileLock(std::string_view path) {
#ifndef __EMSCRIPTEN__   // each page has files of its own
    const std::string name = full_path(path);
    _file = ::open(name.c_str(), O_RDWR | O_CLOEXEC);
    // append_file() makes the file, and its folder
    if (_file < 0 && append_file(path, "")) _file = ::open(name.c_str(), O_RDWR | O_CLOEXEC);
    for (int tries = 0; _file >= 0 && tries < 400 && ::flock(_file, LOCK_EX | LOCK_NB) != 0; ++tries)
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
#else
    (void)path;
#endif
}

FileLock::~FileLock() {
    if (_file >= 0) ::close(_file);   // unlocks it
}
