// What is new: a few lines, each with a picture. So far those of this release.
#pragma once
#include <string>
#include <vector>

struct News {
    std::string title, text, picture;
    static const std::vector<News>& all();
};
