#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace ladle {

class Icons;
class JsonNode;

/// A picture that came with the content.
struct Sprite {
  std::string name;  // what everything that shows icons takes: "ShopIcons[Gem]"
};

/// Icons that come with the content, listed like the game's own. One that is another's name shows the same. What has
/// been shown stays drawn, so it costs nothing to load an atlas again.
class SpriteAtlas {
 public:
  /// Its sprites are told apart from others by the atlas's name. The icons must outlive it.
  SpriteAtlas(Icons& icons, std::string name, const JsonNode& list);
  ~SpriteAtlas();

  /// nullptr when there is none of that name.
  std::shared_ptr<const Sprite> sprite(std::string_view name) const;
  std::vector<std::shared_ptr<const Sprite>> sprites() const;

 private:
  Icons& icons_;
  std::string name_;
  std::unique_ptr<const JsonNode> list_;
};

}  // namespace ladle
