#pragma once
#include <string>

#include <glm/vec2.hpp>

#include "engine/scene/component.hpp"
#include "kernel/describe.hpp"

/// Each suits the component beside it to the room or the screen.
namespace ladle::world::inline ui {

/// Gives a Label once the size in which a text fits, its own unless another is named, so that it keeps that size.
class TMPAutoSizeFixer final : public Component {
 public:
  void FixSize();

 private:
  DESCRIBED(TMPAutoSizeFixer);
  void created() override;
  std::string determiningText_;
};

/// Gives an AspectRatio a value between those for two shapes of the screen.
class DynamicAspectRatio final : public Component {
  DESCRIBED(DynamicAspectRatio);
  void created() override;
  glm::vec2 referenceResolution_{1080, 1920}, referenceResolution2_{1080, 2400};
  float firstValue_ = 1, secondValue_ = 1;
};

/// Lets so many cells of a Grid fill its width or its height.
class DynamicGridLayout final : public Component {
 public:
  enum class Axis { X, Y };
  friend ENUM(Axis, X, Y);
  enum class RatioMode { Free, Fixed };
  friend ENUM(RatioMode, Free, Fixed);

  void UpdateCellSize();

 private:
  DESCRIBED(DynamicGridLayout);
  void started() override { UpdateCellSize(); }
  void lateUpdate() override { UpdateCellSize(); }

  Axis expand_ = Axis::X;
  RatioMode ratioMode_ = RatioMode::Free;
  float cellRatio_ = 1;  // the other side by the one that fills
};

}  // namespace ladle::world::inline ui
