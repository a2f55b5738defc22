#pragma once
#include <string>

#include "engine/forward.hpp"
#include "engine/scene/component.hpp"
#include "kernel/describe.hpp"

namespace ladle::world::inline ui {

struct ChefPicture;
struct WorldPicture;

/// A chef's round picture with his flag.
class ChefPortrait final : public Component {
 public:
  void Show(const ChefPicture& picture, const std::string& flagIcon);

 private:
  DESCRIBED(ChefPortrait);
  Ref<Box> ground_;
  Ref<ImageView> face_, photo_, flagImage_;
};

/// The world that he shows.
class WorldPostcard final : public Component {
 public:
  void Show(const WorldPicture& world);

 private:
  DESCRIBED(WorldPostcard);
  Ref<ImageView> picture_, sign_;
};

}  // namespace ladle::world::inline ui
