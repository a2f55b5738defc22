/*
 * Gives the icons of a JSON list names of the form "atlas[icon]" and defines them in the shared
 * Icons when a sprite is asked for.
 */
#include "engine/paint/sprite_atlas.hpp"

#include "engine/paint/icons.hpp"
#include "kernel/json.hpp"

namespace ladle {

SpriteAtlas::SpriteAtlas(Icons& icons, std::string name, const JsonNode& list)
    : icons_(icons), name_(std::move(name)), list_(std::make_unique<JsonNode>(list)) {}

// Stands here because the header only declares JsonNode, and unique_ptr needs the whole type to
// delete it.
SpriteAtlas::~SpriteAtlas() = default;

std::shared_ptr<const Sprite> SpriteAtlas::sprite(std::string_view name) const {
  const JsonNode* icon = list_->find(name);
  if (!icon) return nullptr;
  auto sprite = std::make_shared<const Sprite>(name_ + "[" + std::string(name) + "]");
  icons_.define(sprite->name, *icon);
  return sprite;
}

std::vector<std::shared_ptr<const Sprite>> SpriteAtlas::sprites() const {
  std::vector<std::shared_ptr<const Sprite>> all;
  for (const JsonNode& icon : list_->items()) all.push_back(sprite(icon.name()));
  return all;
}

}  // namespace ladle
