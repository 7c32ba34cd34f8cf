// Patch packs: signed archives whose files replace the game's. Starts before anything reads such a file.
// A pack that twice keeps the game from starting well is dropped.
#pragma once
#include "base/service.h"
#include "base/value.h"

class PatchPacks {
public:
    static constexpr const char* DIR = "patches";
    static constexpr int CRASH_LIMIT = 2, GOOD_START_MS = 8000;

    std::string base_commit;                   // of the installed build; empty: it takes no packs
    bool release = false;                      // or a test build
    bool active = false;                       // a pack is mounted
    std::string patch_commit, patch_version;   // of that pack
    std::string why_not;                       // why a pack that is there was not mounted

    PatchPacks();
    ~PatchPacks();    // marks the start as good, since the game ended in order
    void mark_ok();   // called GOOD_START_MS after the main screen came up
    std::string install(const std::string& downloaded, const Map& about);   // returns why it failed, or an empty text
    static std::string verify_file(const std::string& path, const Map& about);   // the same

private:
    void _mount();
    void _drop(const std::string& reason);
};
inline Service<PatchPacks> PatchLoader;
