#include "platform/drawing/gl.h"
#include "base/log.h"
#include <SDL.h>

bool Gl::load() {
    ready = true;
#ifdef __EMSCRIPTEN__
#define X(name) name = ::gl##name;   // if looked up, functions with 64-bit values could not be called
    GL_FUNCTIONS(X)
#undef X
#else
#define X(name) ready = (name = reinterpret_cast<decltype(name)>(SDL_GL_GetProcAddress("gl" #name))) && ready;
    GL_FUNCTIONS(X)
#undef X
    MapBufferRange = reinterpret_cast<decltype(MapBufferRange)>(SDL_GL_GetProcAddress("glMapBufferRange"));
    UnmapBuffer = reinterpret_cast<decltype(UnmapBuffer)>(SDL_GL_GetProcAddress("glUnmapBuffer"));
#endif
    if (!ready) return false;
    const auto says = [this](GLenum what, std::string_view word) {
        return std::string_view(reinterpret_cast<const char*>(GetString(what))).find(word) != std::string_view::npos;
    };
    es = says(GL_VERSION, "OpenGL ES");
    painted_by_processor = says(GL_RENDERER, "llvmpipe");
    return true;
}

static GLuint compile(GLenum kind, std::string_view code, std::string_view name) {
    const std::string_view version = gl.es ? "#version 300 es\nprecision highp float;\nprecision highp int;\n#line 1\n"
                                           : "#version 330 core\n#line 1\n";
    const GLuint shader = gl.CreateShader(kind);
    const char* parts[] = {version.data(), code.data()};
    const GLint lengths[] = {GLint(version.size()), GLint(code.size())};
    gl.ShaderSource(shader, 2, parts, lengths);
    gl.CompileShader(shader);
    GLint good = 0;
    gl.GetShaderiv(shader, GL_COMPILE_STATUS, &good);
    if (!good) {
        char text[1000] = {};
        gl.GetShaderInfoLog(shader, sizeof text - 1, nullptr, text);
        log_warning("Shader %s: %s", name, text);
    }
    return shader;
}

GLuint Gl::program(std::string_view vertex, std::string_view fragment, std::string_view name) const {
    const GLuint made = CreateProgram(),
                 parts[] = {compile(GL_VERTEX_SHADER, vertex, name), compile(GL_FRAGMENT_SHADER, fragment, name)};
    for (const GLuint part : parts) AttachShader(made, part);
    BindAttribLocation(made, 0, "at");
    BindAttribLocation(made, 1, "spot");
    BindAttribLocation(made, 2, "ink");
    LinkProgram(made);
    for (const GLuint part : parts) DeleteShader(part);
    GLint good = 0;
    GetProgramiv(made, GL_LINK_STATUS, &good);
    if (good) return made;
    DeleteProgram(made);
    return 0;
}
