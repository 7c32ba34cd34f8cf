// Gives replays to others and takes theirs: by a link to the maker's site, a copy in the player's folders, or a file.
#pragma once
#include "base/frame.h"
#include "base/signals.h"
#include "base/value.h"

class MainScreen;

class ReplaySharing : public Owner {
public:
    explicit ReplaySharing(MainScreen& main) : _main(main) {}
    void share_link(const std::string& path);   // copies the link; uploads the replay first if the site doesn't have it
    void save_copy(const std::string& path);
    void open_file();   // the player chooses a file
    void import(const std::string& file);
    Signal<> choose_here;   // the desktop has no file dialog: the game has to show a list itself

private:
    void _answered(const std::string& path, int status, const std::string& body);
    void _give(const std::string& url) const;
    void _tell_good(const std::string& glyph, const std::string& text) const, _tell_bad(const std::string& text) const;
    MainScreen& _main;
    Wait _request;   // one at a time
};
