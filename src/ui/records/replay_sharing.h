// Replays on their way out and in: a link on the maker's site, a copy in the player's folders, a file from somebody
// else.
#pragma once
#include "base/frame.h"
#include "base/signals.h"
#include "base/value.h"

class MainScreen;

class ReplaySharing : public Owner {
public:
    explicit ReplaySharing(MainScreen& main) : _main(main) {}
    void share_link(const std::string& path);   // copies the link; the first time the site gets the replay
    void save_copy(const std::string& path);
    void open_file();   // the player chooses one
    void import(const std::string& file);
    Signal<> choose_here;   // there is no other program for it: the game shows its own list

private:
    void _answered(const std::string& path, int status, const std::string& body);
    void _give(const std::string& url) const;
    void _tell_good(const std::string& glyph, const std::string& text) const, _tell_bad(const std::string& text) const;
    MainScreen& _main;
    Wait _request;   // one at a time
};
