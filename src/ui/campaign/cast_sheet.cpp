#include "ui/campaign/cast_sheet.h"
#include "platform/system/files.h"
#include <algorithm>
#include <map>

static const std::string FOLDER = "assets/images/episode/";

static Vec2 point(const Value& pair) {
    return pair.list().size() == 2 ? Vec2{float(pair.list()[0].real()), float(pair.list()[1].real())} : Vec2();
}

CastSheet::CastSheet(const std::string& id) {
    const Value about = load_json(FOLDER + id + ".json");
    if (!about.is_map() || !file_exists(FOLDER + id + ".png")) return;
    cell = point(about["cell"]);
    if (cell.x <= 0 || cell.y <= 0) return;
    sheet = load_soon(FOLDER + id + ".png");
    if (file_exists(FOLDER + id + "_face.png")) face = load_soon(FOLDER + id + "_face.png");
    muzzle = point(about["muzzle"]);
    height = std::max(1.f, float(about["height"].real()));
    centre_x = float(about["centre_x"].real());
    feet_y = float(about["feet_y"].real());
    columns = std::max(1, about["cols"].integer());
    static constexpr const char* NAMES[] = {"idle", "aim", "hit", "lose", "win"};
    for (size_t i = 0; i < states.size(); ++i) {
        const Value& state = about["states"][NAMES[i]];
        states[i] = {state["first"].integer(), std::max(1, state["count"].integer(1)),
            std::max(1.f, float(state["fps"].real(1))), state["loop"].flag()};
    }
}

Picture CastSheet::cell_at(Pose pose, float seconds) const {
    const State& state = states[size_t(pose)];
    const int passed = std::max(0, int(seconds * state.fps)),
              frame = state.first + (state.loops ? passed % state.count : std::min(passed, state.count - 1));
    return sheet.part({{float(frame % columns) * cell.x, float(frame / columns) * cell.y}, cell});
}
bool CastSheet::over(Pose pose, float seconds) const {
    const State& state = states[size_t(pose)];
    return !state.loops && seconds * state.fps >= float(state.count);
}

Picture FxStrip::frame_at(float seconds) const {
    const float side = strip.size().x / float(frames);
    return strip.part({float(std::clamp(int(seconds * fps), 0, frames - 1)) * side, 0, side, side});
}
const FxStrip& fx_strip(const std::string& name) {
    static std::map<std::string, FxStrip> known;
    const auto [at, added] = known.try_emplace(name);
    FxStrip& fx = at->second;
    if (!added) return fx;
    const Value about = load_json(FOLDER + "fx.json")[name];
    if (!about.is_map() || !file_exists(FOLDER + "fx_" + name + ".png")) return fx;
    fx = {load_soon(FOLDER + "fx_" + name + ".png"), std::max(1, about["frames"].integer(1)),
        std::max(1.f, float(about["fps"].real(12)))};
    return fx;
}
