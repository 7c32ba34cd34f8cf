#include "core/maker.h"
#include "platform/system/files.h"

namespace { std::optional<Map> test_values; }

std::string maker_value(std::string_view name) {
    if (test_values) return (*test_values)[name].text();
    return load_json("assets/maker.json")[name].text();   // not kept: a patch pack may bring another one
}

std::string site_url(std::string_view path) {
    const std::string site = maker_value("site");
    return site.empty() ? "" : site + std::string(path);
}

std::string site_host() {
    const std::string site = maker_value("site");
    const size_t from = site.find("//");
    return from == std::string::npos ? site : site.substr(from + 2);
}

void set_maker_values(const Map& values) { test_values = values; }
