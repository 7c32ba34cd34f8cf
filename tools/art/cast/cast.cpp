#include "cast.h"

#include <fstream>
#include <sstream>
#include <stdexcept>
#include <string_view>

#include "campaign/sheet.h"
#include "fighters/blows.h"

#define SKIN(key, fighter) std::unique_ptr<Figure> make_##key();
#define SOLDIER(key) std::unique_ptr<Soldier> make_##key();
#define VEHICLE(key) Image key(bool hurt);
#define BOAT(key) Image key();
#define GOD(key) Image key(float roar, float breath);
#include "cast.inc"

namespace {

// Fighters are shown up to 430 pixels high. A row of twelve cells ends just before the 4096 pixels that phones can hold.
constexpr int FIGHTER_W = 340, FIGHTER_H = 296;

void write(const std::string& text, const std::string& path) {
    std::ofstream out(path);
    if (!(out << text).flush()) throw std::runtime_error("cannot write " + path);
}

// Makes one file of a figure. `ending`: what follows the figure's key in the file's name.
void make(std::unique_ptr<Figure> f, const std::string& ending, const std::string& to) {
    const std::string state = ending.substr(1, ending.find('.') - 1);
    save(state == "face" ? face(*f) : sheet(*f, f->motion(state), float(FIGHTER_W) / float(CELL_W)), to, Colours::flat);
}
void make(std::unique_ptr<Soldier> f, const std::string& ending, const std::string& to) {
    if (ending == ".json") return write(campaign_numbers(*f), to);
    save(ending == ".png" ? campaign_sheet(*f) : face(*f), to, Colours::flat);
}

std::string roster() {
    std::string fighters, costumes, arenas;
    const auto add = [&](const std::string& key, const std::string& fighter, const Figure& f) {
        const bool costume = key != fighter;
        std::string& list = costume ? costumes : fighters;
        list += (list.empty() ? "\n  \"" : ",\n  \"") + key + "\": {" + (costume ? "\"base\": \"" + fighter + "\", " : "");
        for (const Motion& m : f.motions) list += '"' + m.name + "\": " + std::to_string(m.frames) + ", ";
        list += "\"impact\": " + std::to_string(f.motion("attack").impact) + '}';
    };
#define SKIN(key, fighter) add(#key, #fighter, *make_##key());
#define ARENA(key) arenas += arenas.empty() ? "\"" #key "\"" : ", \"" #key "\"";
#include "cast.inc"
    return "{\"cell_w\": " + std::to_string(FIGHTER_W) + ", \"cell_h\": " + std::to_string(FIGHTER_H) + ",\n \"fighters\": {" + fighters +
           "},\n \"costumes\": {" + costumes + "},\n \"arenas\": [" + arenas + "]}\n";
}

struct Row {
    std::string_view key, folder, endings;
    void (*make)(const std::string& ending, const std::string& to);
};
constexpr Row ROWS[]{
#define MEMBER(key, action) {#key, {}, {}, []([[maybe_unused]] const std::string& ending, const std::string& to) { action; }},
#define FILES(folder, endings) {{}, folder, endings, nullptr},
#define ROSTER(key) MEMBER(key, write(key(), to))
#define SKIN(key, fighter) MEMBER(key, make(make_##key(), ending, to))
#define BLOW(key) MEMBER(key, save(blow(#key), to, Colours::flat))
#define SOLDIER(key) MEMBER(key, make(make_##key(), ending, to))
#define VEHICLE(key) MEMBER(key, save(key(ending == "_hurt.png"), to))
#define BOAT(key) MEMBER(key, save(key(), to))
#define GOD(key) MEMBER(key, save(key(ending == "_roar.jpg", ending != ".jpg"), to))
#include "cast.inc"
};

struct File {
    std::string name, ending;
    const Row& of;
};
std::vector<File> all_files() {
    std::vector<File> out;
    const Row* files = ROWS;
    for (const Row& row : ROWS) {
        if (!row.make) files = &row;
        std::istringstream endings{std::string(row.make ? files->endings : "")};
        for (std::string ending; endings >> ending;) out.push_back({std::string(files->folder) + std::string(row.key) + ending, ending, row});
    }
    return out;
}

}  // namespace

std::vector<std::string> cast_files(const std::string& key) {
    std::vector<std::string> out;
    for (const File& f : all_files())
        if (f.of.key == key || key == "all") out.push_back(f.name);
    return out;
}

void make_cast_file(const std::string& name, const std::string& to) {
    for (const File& f : all_files())
        if (f.name == name) return f.of.make(f.ending, to);
    throw std::runtime_error("there is no " + name);
}

std::unique_ptr<Figure> make_figure(const std::string& name) {
#define SKIN(key, fighter) if (name == #key) return make_##key();
#define SOLDIER(key) if (name == #key) return make_##key();
#include "cast.inc"
    throw std::runtime_error("nobody is called " + name);
}
Image draw_craft(const std::string& name) {
#define VEHICLE(key) if (name == #key) return key(false);
#define BOAT(key) if (name == #key) return key();
#include "cast.inc"
    throw std::runtime_error("no craft is called " + name);
}
