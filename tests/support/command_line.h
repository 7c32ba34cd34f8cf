// The words behind a program's name: options such as --size=1280x860 or --phone, and the others in their order.
#pragma once
#include "base/geometry.h"
#include "base/text.h"
#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <map>
#include <set>

class CommandLine {
public:
    CommandLine(int count, char** given) {
        for (const std::string& word : std::vector<std::string>(given + 1, given + count)) {
            const size_t name_end = std::min(word.find('='), word.size());
            if (word.starts_with("--"))
                _values[word.substr(2, name_end - 2)] = word.substr(std::min(name_end + 1, word.size()));
            else words.push_back(word);
        }
    }
    ~CommandLine() {
        for (const auto& [name, value] : _values)
            if (!_read.contains(name)) std::printf("There is no option --%s\n", name.c_str());
    }
    CommandLine(const CommandLine&) = delete;
    std::vector<std::string> words;

    bool has(const std::string& name) const { return _read.insert(name), _values.contains(name); }
    std::string text(const std::string& name, const std::string& otherwise = {}) const {
        return has(name) ? _values.at(name) : otherwise;
    }
    double number(const std::string& name, double otherwise) const {
        return has(name) ? std::atof(_values.at(name).c_str()) : otherwise;
    }
    std::vector<std::string> list(const std::string& name, const std::string& otherwise = {}) const {   // --at=3,8
        const std::string all = text(name, otherwise);
        return all.empty() ? std::vector<std::string>() : split(all, ',');
    }
    Vec2 size(Vec2 otherwise) const {
        std::sscanf(text("size").c_str(), "%fx%f", &otherwise.x, &otherwise.y);
        return otherwise;
    }

private:
    std::map<std::string, std::string> _values;
    mutable std::set<std::string> _read;   // the options that the program has asked for
};
