// A finished solo run handed to a friend: same mode, same pieces, a score to beat. The code of four fields
// (mode, seed in base 36, score, rotation system) travels in links, so it is read with care.
#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

struct Challenge {
    std::string mode;   // empty: none
    int seed = 0, score = 0;
    bool srs = false;
    std::string by, map;

    explicit operator bool() const { return !mode.empty(); }
};

class SoloChallenge {
public:
    static std::string mode_of(std::string_view code);
    static bool lower_better(std::string_view mode);
    static std::string link(
        std::string_view mode, int seed, int score, bool srs, std::string_view nick = {}, std::string_view map = {});
    static std::optional<Challenge> parse(std::string_view code, std::string_view by = {}, std::string_view map = {});
    static std::string score_text(std::string_view mode, int64_t score);
    // "cleared 40 lines in 1:23.4"
    static std::string claim(std::string_view mode, int64_t score, std::string_view map = {});
    static bool beats(std::string_view mode, int64_t mine, int64_t theirs);
    static std::string gap_text(std::string_view mode, int64_t mine, int64_t theirs);
    static std::string clock(int64_t ms);   // "1:23.4"
};
