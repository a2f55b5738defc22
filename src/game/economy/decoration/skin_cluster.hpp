#pragma once
#include <string>
#include <vector>

#include "kernel/colour.hpp"
#include "kernel/describe.hpp"

namespace ladle::world::inline decorations {

/// One look of a spot. Which of the last five fields counts depends on the spot's manager.
struct SkinData {
  std::string skinID;                     // prices and the save know it by this
  std::string skinName, skinDescription;  // keys in the world's table
  std::string skinIcon;                   // the address of a picture
  bool showInUI = true;
  bool isDirty = false;  // the inspector frowns at it
  std::string sprite, mesh;
  std::vector<Colour> material;  // the tints of the mesh
  std::string objectAddress;
  int shaderUV = 0;
  DESCRIBED(SkinData);
};

enum class ClusterZone { Production, Customer };
ENUM(ClusterZone, Production, Customer)

/// A spot of the restaurant whose looks the player can choose. The save has his choice by its place in `skins`.
struct SkinCluster {
  std::string clusterID;
  std::string clusterName{}, clusterDescription{};  // keys in the world's table
  std::string clusterSprite{};                      // the name of an icon
  bool excludeFromInspection = false;
  ClusterZone restaurantZone = ClusterZone::Production;
  std::vector<SkinData> skins{};

  /// None when there is none of that index.
  const SkinData* Skin(int index) const { return index >= 0 && index < int(skins.size()) ? &skins[index] : nullptr; }
  DESCRIBED(SkinCluster);
};

}  // namespace ladle::world::inline decorations
