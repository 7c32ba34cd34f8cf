// What the program holds in memory, over hours: a line on the terminal every 20 s, one in mem.log every two minutes.
#pragma once
#include "base/frame.h"

class MainScreen;

class MemoryWatch : public Owner {
public:
    static constexpr int64_t MEM_LOG_CAP = 262144;   // bytes; then the file becomes mem.log.1
    explicit MemoryWatch(MainScreen&);
    static void append_capped(const std::string& path, const std::string& line, int64_t cap);

private:
    void _tell(), _log();
    MainScreen& _main;
};
