// The programs that colour pixels: a plain one for most of a frame, a full one, and the effects of assets/shaders.
#pragma once
#include "platform/drawing/gl.h"
#include <string>

struct Shader {
    GLuint id = 0;
    GLint screen = -1, steps = -1, part = -1, across = -1, down = -1, values = -1;   // places of its uniforms
    bool reads_beside = false;   // reads neighbouring pixels, so edges matter

    Shader(const char* vertex, const std::string& fragment, std::string_view name);
};
const Shader& plain_shader();
const Shader& full_shader();
const Shader& effect_shader(const std::string& name);   // the full one when there is no such effect

// Compiles all of them, one a frame, as each takes 30 to 100 ms: for the time while the game loads. Else they are
// compiled when first needed.
void warm_shaders();
int cold_shaders();   // how many warm_shaders() has yet to do
