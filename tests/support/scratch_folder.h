// An empty player's folder for one test, gone afterwards.
#pragma once
#include <cstdlib>
#include <filesystem>
#include <string>

class ScratchFolder {
public:
    ScratchFolder() {
        std::string name = (std::filesystem::temp_directory_path() / "zelvarin-test-XXXXXX").string();
        path = ::mkdtemp(name.data());
        ::setenv("ZELVARIN_DATA", path.c_str(), 1);
    }
    ~ScratchFolder() {
        ::unsetenv("ZELVARIN_DATA");
        std::error_code error;
        std::filesystem::remove_all(path, error);
    }
    ScratchFolder(const ScratchFolder&) = delete;
    ScratchFolder& operator=(const ScratchFolder&) = delete;

    std::string path;
};
