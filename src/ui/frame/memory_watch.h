// Logs the program's use of memory over hours: a line on the terminal every 20 s, and one in mem.log every two minutes.
#pragma once
#include "base/frame.h"

class MainScreen;

class MemoryWatch : public Owner {
public:
    static constexpr int64_t MEM_LOG_CAP = 262144;   // bytes; a larger file is renamed to mem.log.1
    explicit MemoryWatch(MainScreen&);
    static void append_capped(const std::string& path, const std::string& line, int64_t cap);

private:
    void _tell(), _log();
    MainScreen& _main;
};
