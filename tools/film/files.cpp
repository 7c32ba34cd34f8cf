#include "files.h"

#include <algorithm>
#include <stdexcept>
#include <string>

#define FILE(name, symbol, path)                                                                                       \
    asm(".section .rodata\n.balign 16\nfile_" #symbol ":\n.incbin \"" path "\"\nend_" #symbol                          \
        ":\n.byte 0\n.previous");                                                                                      \
    extern const unsigned char file_##symbol[], end_##symbol[];
#include "files.inc"
#undef FILE

namespace {
constexpr struct {
    std::string_view name;
    const unsigned char *from, *to;
} FILES[]{
#define FILE(name, symbol, path) {name, file_##symbol, end_##symbol},
#include "files.inc"
};
const auto* find(std::string_view name) {
    return std::ranges::find(FILES, name, [](const auto& file) { return file.name; });
}
}   // namespace

bool has_file(std::string_view name) { return find(name) != std::end(FILES); }
std::span<const unsigned char> file_of(std::string_view name) {
    if (!has_file(name)) throw std::runtime_error("films know no file " + std::string(name));
    return {find(name)->from, find(name)->to};
}
