#include "ui/shell/news.h"
#include "base/text.h"
#include "ui/frame/whats_new.h"

static std::string without_tags(std::string_view markup) {
    std::string text;
    bool tag = false;
    for (const char c : markup) {
        if (c == '[') tag = true;
        else if (c == ']') tag = false;
        else if (!tag) text += c;
    }
    return trim(text);
}
const std::vector<News>& News::all() {             // paragraphs with a heading of their own
    static const std::vector<News> all = [] {
        constexpr const char* PICTURES[] = {"assets/images/banners/hoard.jpg", "assets/images/banners/desert.jpg", "assets/images/banners/storm.jpg"};
        std::vector<News> found;
        const std::vector<std::string> lines = split(WHATS_NEW_BODY, '\n');
        for (size_t i = 0; i + 1 < lines.size(); ++i)
            if (lines[i].find("[color=") != std::string::npos) found.push_back({without_tags(lines[i]), without_tags(lines[i + 1]), PICTURES[found.size() % std::size(PICTURES)]});
        return found;
    }();
    return all;
}
