// OpenGL, the part that ES 3.0 and 3.3 have in common. The functions are there once a context is current.
#pragma once
#include <GLES3/gl3.h>
#include <string_view>

#define GL_FUNCTIONS(X) \
    X(ActiveTexture) X(AttachShader) X(BindAttribLocation) X(BindBuffer) X(BindFramebuffer) X(BindTexture) X(BindVertexArray) X(BlendFunc) \
    X(BlitFramebuffer) X(BufferData) X(BufferSubData) X(Clear) X(ClearColor) X(ClientWaitSync) X(CompileShader) X(CreateProgram) \
    X(CreateShader) X(DeleteFramebuffers) X(DeleteProgram) X(DeleteShader) X(DeleteSync) X(DeleteTextures) X(Disable) X(DrawElements) X(Enable) \
    X(EnableVertexAttribArray) X(FenceSync) X(FramebufferTexture2D) X(GenBuffers) X(GenFramebuffers) X(GenTextures) X(GenVertexArrays) X(GenerateMipmap) \
    X(GetIntegerv) X(GetProgramInfoLog) X(GetProgramiv) X(GetShaderInfoLog) X(GetShaderiv) X(GetString) X(GetUniformLocation) X(LinkProgram) \
    X(PixelStorei) X(ReadPixels) X(Scissor) X(ShaderSource) X(TexImage2D) X(TexParameteri) X(TexSubImage2D) X(Uniform1fv) \
    X(Uniform1i) X(Uniform2f) X(Uniform4f) X(UseProgram) X(VertexAttribPointer) X(Viewport)

struct Gl {
#define X(name) decltype(&::gl##name) name = nullptr;
    GL_FUNCTIONS(X)
#undef X
    decltype(&::glMapBufferRange) MapBufferRange = nullptr;   // the browser has neither
    decltype(&::glUnmapBuffer) UnmapBuffer = nullptr;
    bool ready = false;                            // a context is current
    bool es = false;
    bool painted_by_processor = false;             // Mesa's llvmpipe: see Texture and FramePainter for what makes it fast

    bool load();                                   // false when a function is missing
    GLuint program(std::string_view vertex, std::string_view fragment, std::string_view name) const;   // 0 and a warning when it does not compile
};
inline Gl gl;
