#include "engine/gpu/shader.hpp"

#include <stdexcept>
#include <string>

#include <SDL.h>
#include <epoxy/gl.h>
#include <glm/gtc/type_ptr.hpp>

namespace ladle {

namespace {

constexpr std::string_view preamble =
    "#version 300 es\n"
    "precision highp float;\nprecision highp int;\nprecision highp sampler2DShadow;\n#line 1\n";

template <class GetNumber, class GetText>
std::string complaint(unsigned id, GetNumber getNumber, GetText getText) {
  int length = 0;
  getNumber(id, GL_INFO_LOG_LENGTH, &length);
  std::string text(std::size_t(length), '\0');
  if (length) getText(id, length, &length, text.data());
  text.resize(std::size_t(length));
  return text;
}

void attach(unsigned program, GLenum stage, std::string_view name, std::string_view source) {
  unsigned id = glCreateShader(stage);
  const char* texts[] = {preamble.data(), source.data()};
  int lengths[] = {int(preamble.size()), int(source.size())};
  glShaderSource(id, 2, texts, lengths);
  glCompileShader(id);
  glAttachShader(program, id);
  int good = 0;
  glGetShaderiv(id, GL_COMPILE_STATUS, &good);
  std::string words = good ? "" : complaint(id, glGetShaderiv, glGetShaderInfoLog);
  glDeleteShader(id);  // the program keeps it alive
  if (!good)
    throw std::runtime_error("shader \"" + std::string(name) + "\", " +
                             (stage == GL_VERTEX_SHADER ? "vertex" : "fragment") + " part:\n" + words);
}

}  // namespace

void freeShader(unsigned id) {
  if (SDL_GL_GetCurrentContext()) glDeleteProgram(id);
}

Shader::Shader(std::string_view name, std::string_view vertex, std::string_view fragment) : id_(glCreateProgram()) {
  attach(id_, GL_VERTEX_SHADER, name, vertex);
  attach(id_, GL_FRAGMENT_SHADER, name, fragment);
  glLinkProgram(id_);
  int good = 0;
  glGetProgramiv(id_, GL_LINK_STATUS, &good);
  if (!good)
    throw std::runtime_error("shader \"" + std::string(name) + "\" does not link:\n" +
                             complaint(id_, glGetProgramiv, glGetProgramInfoLog));
}

void Shader::use() const {
  glUseProgram(id_);
}
int Shader::uniform(const char* name) const {
  return glGetUniformLocation(id_, name);
}

void Shader::set(int uniform, int value) {
  glUniform1i(uniform, value);
}
void Shader::set(int uniform, float value) {
  glUniform1f(uniform, value);
}
void Shader::set(int uniform, const glm::vec2& value) {
  glUniform2fv(uniform, 1, glm::value_ptr(value));
}
void Shader::set(int uniform, const glm::vec3& value) {
  glUniform3fv(uniform, 1, glm::value_ptr(value));
}
void Shader::set(int uniform, const glm::vec4& value) {
  glUniform4fv(uniform, 1, glm::value_ptr(value));
}
void Shader::set(int uniform, const glm::mat4& value) {
  glUniformMatrix4fv(uniform, 1, GL_FALSE, glm::value_ptr(value));
}
void Shader::set(int uniform, std::span<const glm::vec4> values) {
  if (!values.empty()) glUniform4fv(uniform, int(values.size()), glm::value_ptr(values.front()));
}

}  // namespace ladle
