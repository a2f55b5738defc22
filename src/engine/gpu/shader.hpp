#pragma once
#include <span>
#include <string_view>

#include <glm/fwd.hpp>

#include "engine/gpu/handle.hpp"

namespace ladle {

void freeShader(unsigned id);

/// A vertex and a fragment shader, linked. The sources are GL ES 3 without the `#version` and `precision` lines.
/// Construction throws std::runtime_error with the shader's name and the compiler's words; line numbers are those of
/// the given text.
class Shader {
 public:
  Shader(std::string_view name, std::string_view vertex, std::string_view fragment);

  void use() const;

  /// Where a uniform lives; -1 (which set() ignores) if the shader does not use it. Look it up once, not each frame.
  int uniform(const char* name) const;

  /// These write to the shader in use.
  static void set(int uniform, int value);
  static void set(int uniform, float value);
  static void set(int uniform, const glm::vec2& value);
  static void set(int uniform, const glm::vec3& value);
  static void set(int uniform, const glm::vec4& value);
  static void set(int uniform, const glm::mat4& value);
  static void set(int uniform, std::span<const glm::vec4> values);

 private:
  GpuHandle<freeShader> id_;
};

}  // namespace ladle
