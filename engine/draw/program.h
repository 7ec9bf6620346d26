// A shader program of the graphics card.
#pragma once
#include <GLES3/gl3.h>

#include <string>

#include "engine/scene/material.h"

namespace engine {

// Owned by the painter that draws with it. Needs a window.
class Program {
 public:
  // Throws std::runtime_error with the driver's words when the text is no valid shader.
  Program(const std::string& vertexShader, const std::string& fragmentShader);
  ~Program();
  Program(const Program&) = delete;
  Program& operator=(const Program&) = delete;

  void Use() const { glUseProgram(id_); }
  // Where a value is set; -1, which sets nothing, when the shader has no such value.
  GLint Find(const char* name) const { return glGetUniformLocation(id_, name); }
  void BindBlock(const char* name, GLuint point) const;
  void Set(const Material& material) const;  // the values that it gives its shader; for the program in use
  void BindTexture(const char* name, int unit) const;  // makes this program the one in use

 private:
  GLuint id_ = 0;
};

}  // namespace engine
