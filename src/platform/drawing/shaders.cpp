#include "platform/drawing/shaders.h"
#include "base/frame.h"
#include "base/log.h"
#include "platform/system/files.h"
#include <map>
#include <memory>

namespace {
// Most of a frame. Kept so simple that Mesa's painter takes its fast way.
constexpr const char* VERTEX = R"(
in vec2 at;
in vec2 spot;
in vec4 ink;
out vec4 color;         // first: Mesa 22 mixes them up otherwise
out vec2 uv;
uniform vec2 screen;    // 2 / its size in pixels
uniform vec2 steps;     // from the vertex's steps to the texture
void main() {
    uv = spot * steps;
    color = vec4(ink.rgb, max(ink.a, 0.0)) * 3.99987793;
    gl_Position = vec4(at * screen - 1.0, 0.0, 1.0);
}
)";
constexpr const char* FRAGMENT = R"(
in vec4 color;
in vec2 uv;
out vec4 result;
uniform sampler2D picture;
void main() { result = texture(picture, uv) * color; }
)";
// For colours beyond 1, which must not outshine what alpha lets through, and for parts of pictures.
constexpr const char* FULL_VERTEX = R"(
in vec2 at;
in vec2 spot;
in vec4 ink;
out vec2 uv;
out vec4 color;
uniform vec2 screen;
uniform vec2 steps;
void main() {
    uv = spot * steps;
    color = ink * 3.99987793;
    gl_Position = vec4(at * screen - 1.0, 0.0, 1.0);
}
)";
constexpr const char* FULL_FRAGMENT = R"(
in vec2 uv;
in vec4 color;          // alpha below 0: adds
out vec4 result;
uniform sampler2D picture;
uniform vec4 part;
void main() {
    vec4 texel = texture(picture, clamp(uv, part.xy, part.zw));
    float alpha = texel.a * abs(color.a);
    result = vec4(min(texel.rgb * color.rgb, vec3(alpha)), texel.a * max(color.a, 0.0));
}
)";
constexpr const char* EFFECT_VERTEX = R"(
in vec2 at;
in vec2 spot;
in vec4 ink;
out vec2 uv;
out vec2 place;
out vec4 color;
uniform vec2 screen;
uniform vec2 steps;
uniform vec4 across;
uniform vec4 down;
void main() {
    uv = spot * steps;
    color = ink * 3.99987793;
    place = vec2(dot(across.xyz, vec3(at, 1.0)), dot(down.xyz, vec3(at, 1.0)));
    gl_Position = vec4(at * screen - 1.0, 0.0, 1.0);
}
)";
// What the files in assets/shaders build on. They define vec4 effect(), which gives a colour that is not multiplied by
// its alpha.
constexpr const char* EFFECT_HEAD = R"(
in vec2 uv;             // where in the picture
in vec2 place;          // where in the control, 0 to 1
in vec4 color;
out vec4 result;
uniform sampler2D picture;
uniform vec4 part;      // of the picture: left, top, right, bottom
uniform float values[8];
vec4 plain(vec4 c) { return c.a > 0.0 ? vec4(c.rgb / c.a, c.a) : vec4(0.0); }
vec4 tint() { return plain(vec4(color.rgb, abs(color.a))); }
vec4 texel() { return plain(texture(picture, clamp(uv, part.xy, part.zw))); }
vec4 texel_beside(vec2 texels) {
    vec2 at = uv + texels / vec2(textureSize(picture, 0));
    return any(lessThan(at, part.xy)) || any(greaterThan(at, part.zw)) ? vec4(0.0) : plain(texture(picture, at));
}
vec4 effect();
void main() {
    vec4 c = effect();
    result = vec4(clamp(c.rgb, 0.0, 1.0) * c.a, color.a < 0.0 ? 0.0 : c.a);
}
#line 1
)";
}

Shader::Shader(const char* vertex, const std::string& fragment, std::string_view name)
    : id(gl.program(vertex, fragment, name)) {
    if (!id) return;
    auto find = [this](const char* uniform) { return gl.GetUniformLocation(id, uniform); };
    screen = find("screen"), steps = find("steps"), part = find("part"), across = find("across"), down = find("down"),
    values = find("values");
    gl.UseProgram(id);
    gl.Uniform1i(find("picture"), 0);
}

const Shader& plain_shader() {
    static const Shader made(VERTEX, FRAGMENT, "plain");
    return made;
}
const Shader& full_shader() {
    static const Shader made(FULL_VERTEX, FULL_FRAGMENT, "full");
    return made;
}
const Shader& effect_shader(const std::string& name) {   // the plain one when there is no such effect
    static std::map<std::string, std::unique_ptr<Shader>> all;
    auto& program = all[name];
    if (!program) {
        const auto code = read_file("assets/shaders/" + name + ".frag");
        if (!code) log_warning("There is no effect %s", name);
        else program = std::make_unique<Shader>(EFFECT_VERTEX, EFFECT_HEAD + *code, name);
        if (!program || !program->id) program = std::make_unique<Shader>(full_shader());
        else program->reads_beside = code->find("texel_beside") != code->npos;
    }
    return *program;
}

namespace {
struct Warming : Owner {
    std::vector<std::string> effects;   // still to do
    Wait step;
};
Warming& warming() {
    static Warming all;
    return all;
}
}

void warm_shaders() {
    if (!gl.ready) return;   // nothing is drawn
    Warming& all = warming();
    all.effects.clear();
    for (const std::string& file : list_files("assets/shaders"))
        if (file.ends_with(".frag")) all.effects.push_back(file.substr(0, file.size() - 5));
    plain_shader(), full_shader();
    all.step = each_frame(&all, [&all](float) {
        if (all.effects.empty()) return all.step.stop();
        effect_shader(all.effects.back());
        all.effects.pop_back();
    });
}
int cold_shaders() { return int(warming().effects.size()); }
