#include "ui/lobby/poll.h"
#include "base/text.h"
#include <algorithm>
#include <cmath>

static constexpr size_t MOST_OPTIONS = 20;   // further options of a server are left out
static constexpr int MOST_VOTES = 1'000'000;

Poll Poll::read(const Map& state) {
    Poll poll{.id = state["id"].integer(),
        .by = state["by"].text("?"),
        .question = state["q"].text(),
        .open = state["open"].flag(true),
        .mine = state["mine"].integer(-1)};
    const List &texts = state["opts"].list(), &counts = state["counts"].list();
    for (size_t i = 0; i < std::min(texts.size(), MOST_OPTIONS); ++i)
        poll.options.push_back(
            {texts[i].text(), i < counts.size() ? std::clamp(counts[i].integer(), 0, MOST_VOTES) : 0});
    for (size_t i = 0; i < std::min(counts.size(), 2 * MOST_OPTIONS); ++i)
        poll.total += std::clamp(counts[i].integer(), 0, MOST_VOTES);
    return poll;
}
int Poll::percent(int option) const {
    return total > 0 ? int(std::lround(100.0 * options[size_t(option)].votes / total)) : 0;
}
bool Poll::won(int option) const {
    int most = 0;
    for (const Option& o : options) most = std::max(most, o.votes);
    return !open && most > 0 && options[size_t(option)].votes == most;
}

std::string poll_command(std::string question, const std::vector<std::string>& answers) {
    const auto clean = [](const std::string& text) {
        std::string part = trim(text);
        std::replace(part.begin(), part.end(), '|', '/');   // "|" separates the parts
        return part;
    };
    std::string all;
    int given = 0;
    for (const std::string& answer : answers)
        if (const std::string part = clean(answer); !part.empty()) all += " | " + part, ++given;
    question = clean(question);
    return question.empty() || given < 2 ? "" : "/poll " + question + all;
}
