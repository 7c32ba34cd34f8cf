// For files that several running programs read, change and write back. While one such object exists, others of the same
// path wait, in jobs and other programs too; after 2 s they go on all the same: one that hangs must not stop the rest.
#pragma once
#include <string_view>

class FileLock {
public:
    explicit FileLock(std::string_view path);   // the lock is a file of its own, which stays
    ~FileLock();
    FileLock(const FileLock&) = delete;
    FileLock& operator=(const FileLock&) = delete;

private:
    int _file = -1;
};
