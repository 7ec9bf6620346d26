/*
 * Compiles and links shader text into a program and sets its values by name. Both stages pass
 * through Compile, and an error in either or in linking becomes an exception with the driver's
 * log. Material values reach the card through a visitor that picks the call for each type.
 */
#include "engine/draw/program.h"

#include <stdexcept>

namespace engine {

namespace {

GLuint Compile(GLenum type, const std::string& text) {
  // The version has to be the very first line, so shader texts come without one. Fragment shaders
  // have no default precision for floats, nor has either stage for array samplers.
  const std::string whole =
      "#version 300 es\n"
      "precision highp float;\nprecision highp int;\nprecision highp sampler2DArray;\n" +
      text;
  const char* start = whole.c_str();
  const GLuint shader = glCreateShader(type);
  glShaderSource(shader, 1, &start, nullptr);
  glCompileShader(shader);
  GLint fine = 0;
  glGetShaderiv(shader, GL_COMPILE_STATUS, &fine);
  if (fine) return shader;
  char words[2000] = "";
  glGetShaderInfoLog(shader, sizeof words, nullptr, words);
  glDeleteShader(shader);
  throw std::runtime_error(std::string("shader: ") + words);
}

struct SetUniform {
  GLint at;
  void operator()(int value) const { glUniform1i(at, value); }
  void operator()(float value) const { glUniform1f(at, value); }
  void operator()(const Vec4& value) const { glUniform4fv(at, 1, &value.x); }
  // An empty list has no first element to point at, so it sets nothing.
  void operator()(const std::vector<Vec4>& values) const {
    if (!values.empty()) glUniform4fv(at, GLsizei(values.size()), &values[0].x);
  }
};

}  // namespace

Program::Program(const std::string& vertexShader, const std::string& fragmentShader) {
  const GLuint vertex = Compile(GL_VERTEX_SHADER, vertexShader);
  const GLuint fragment = Compile(GL_FRAGMENT_SHADER, fragmentShader);
  id_ = glCreateProgram();
  glAttachShader(id_, vertex);
  glAttachShader(id_, fragment);
  glLinkProgram(id_);
  // The linked program keeps what it needs; attached shaders are only marked here and go with it.
  glDeleteShader(vertex);
  glDeleteShader(fragment);
  GLint fine = 0;
  glGetProgramiv(id_, GL_LINK_STATUS, &fine);
  if (fine) return;
  char words[2000] = "";
  glGetProgramInfoLog(id_, sizeof words, nullptr, words);
  // The destructor doesn't run when a constructor throws, so the program is deleted here.
  glDeleteProgram(id_);
  throw std::runtime_error(std::string("shader program: ") + words);
}

Program::~Program() { glDeleteProgram(id_); }

void Program::BindBlock(const char* name, GLuint point) const {
  glUniformBlockBinding(id_, glGetUniformBlockIndex(id_, name), point);
}

void Program::Set(const Material& material) const {
  // A name that the shader lacks gives location -1, which the card ignores.
  for (auto& [name, value] : material.Values()) std::visit(SetUniform{Find(name.c_str())}, value);
}

void Program::BindTexture(const char* name, int unit) const {
  // glUniform1i writes to the program in use, so this one must be active first.
  Use();
  glUniform1i(Find(name), unit);
}

}  // namespace engine
