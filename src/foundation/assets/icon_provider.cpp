/*
 * Lends sprites out of atlases and counts how often each is lent. LoadIcon splits the name, waits
 * in WaitForAtlas for the AtlasWrapper that requests for one address share, and raises the
 * sprite's count; ReleaseIcon lowers it, or cancels a request that still waits. An entry in
 * atlases_ stands for one load from the asset provider, which has to be released once, by Drop, by
 * a failed LoadAtlas or by the destructor.
 */
#include "foundation/assets/icon_provider.hpp"

#include <algorithm>

#include "engine/paint/sprite_atlas.hpp"
#include "foundation/logging/logger.hpp"
#include "kernel/class.hpp"
#include "kernel/completion.hpp"

namespace ladle::zeph::inline asset_provider {

struct IconProvider::AtlasWrapper {
  struct SpriteWrapper {
    int DependencyCount = 0;
    Asset<Sprite> WrappedSprite;
  };
  Completion<> loaded;
  CancelSource loading;
  std::weak_ptr<const SpriteAtlas> atlas;  // empty too when the content it came from has been replaced
  std::map<std::string, SpriteWrapper> Sprites;
  std::vector<Request*> requests;  // that wait for it
};

/// Stands in the atlas's list for as long as its task waits.
class IconProvider::Request {
 public:
  Request(std::shared_ptr<AtlasWrapper> atlas, std::string sprite, CancelToken token)
      : atlas(std::move(atlas)), sprite(std::move(sprite)), stop{std::move(token)} {
    this->atlas->requests.push_back(this);
  }
  ~Request() { std::erase(atlas->requests, this); }
  // The atlas's list keeps this object's address, which a copy would not share.
  Request(const Request&) = delete;

  std::shared_ptr<AtlasWrapper> atlas;
  std::string sprite;
  // Built on the caller's token, and cancelled by ReleaseIcon as well, so either of them ends the
  // wait.
  CancelSource stop;
};

IconProvider::~IconProvider() {
  for (auto& [address, atlas] : atlases_) assets_.ReleaseAsset(address);
}

std::pair<std::string, std::string> IconProvider::Split(const std::string& iconName) {
  // Searches from the end, so brackets in the atlas's own name survive: in A[b]c[d] close is 7 and
  // open is 5, which gives A[b]c and d.
  auto close = iconName.rfind(']');
  auto open = close == iconName.npos ? close : iconName.rfind('[', close);
  if (open != iconName.npos) return {iconName.substr(0, open), iconName.substr(open + 1, close - open - 1)};
  for (int part = 0; part < 2; ++part) console::error("Invalid string for Regex  : " + iconName);
  return {};
}

Task<Asset<Sprite>> IconProvider::LoadIcon(std::string iconName, CancelToken token) {
  auto [address, name] = Split(iconName);
  try {
    while (auto atlas = co_await WaitForAtlas(address, name, token)) {
      auto found = atlas->Sprites.find(name);
      if (found == atlas->Sprites.end()) {
        // The atlas is held weakly, so it can be gone although its wrapper is still listed.
        // Dropping the wrapper makes the next round of the loop load the atlas anew.
        auto sprites = atlas->atlas.lock();
        if (!sprites) {
          ReportDestroyed(iconName);
          Drop(address, atlas);
          continue;
        }
        found = atlas->Sprites.emplace(name, AtlasWrapper::SpriteWrapper{0, sprites->sprite(name)}).first;
      }
      ++found->second.DependencyCount;
      co_return found->second.WrappedSprite;
    }
  } catch (const std::exception& failure) {
    logger_.E("Loading Icon Failed Caught At Catch(): " + iconName + ": " + failure.what());
  }
  co_return nullptr;
}

Task<std::shared_ptr<IconProvider::AtlasWrapper>> IconProvider::WaitForAtlas(std::string address, std::string sprite,
                                                                             CancelToken token) {
  if (token.isCancelled()) co_return nullptr;
  auto& entry = atlases_[address];
  bool isNew = !entry;
  if (isNew) entry = std::make_shared<AtlasWrapper>();
  // Keeps a pointer of its own, since the entry may be erased during the wait, and the reference
  // to it would dangle.
  auto atlas = entry;
  bool isThere;
  {
    // The request is listed before loading starts, and leaves the list at the closing brace, so
    // that DropIfUnused below does not count it.
    Request request(atlas, std::move(sprite), std::move(token));
    if (isNew) LoadAtlas(address, atlas).forget();
    isThere = co_await atlas->loaded.endedBy(request.stop.token()).quietly();
  }
  if (isThere) co_return atlas;
  DropIfUnused(address, atlas);
  co_return nullptr;
}

Task<> IconProvider::LoadAtlas(std::string address, std::shared_ptr<AtlasWrapper> atlas) {
  std::exception_ptr failure;
  Asset<SpriteAtlas> sprites;
  try {
    sprites = co_await assets_.LoadAsync<SpriteAtlas>(address)->GetAwaiter(atlas->loading.token());
    if (!sprites) throw std::runtime_error("there is no atlas \"" + address + '"');
    atlas->atlas = sprites;
  } catch (const std::exception&) {
    failure = std::current_exception();
  }
  // Drop has erased the entry and released the address; going on could release it twice, or erase
  // a newer entry for the same address.
  if (atlas->loading.isCancelled()) co_return;  // nobody waits any more, and it has been given back
  if (!failure) {
    atlas->loaded.set();
    co_return;
  }
  // Erased before the waiters are told, so that a later request starts a new load instead of
  // joining the failed one.
  atlases_.erase(address);
  assets_.ReleaseAsset(address);
  atlas->loaded.fail(failure);
}

void IconProvider::DropIfUnused(const std::string& address, const std::shared_ptr<AtlasWrapper>& atlas) {
  if (atlas->Sprites.empty() && atlas->requests.empty()) Drop(address, atlas);
}

void IconProvider::Drop(const std::string& address, const std::shared_ptr<AtlasWrapper>& atlas) {
  auto entry = atlases_.find(address);
  if (entry == atlases_.end() || entry->second != atlas) return;  // another has taken its place
  atlases_.erase(entry);
  atlas->loading.cancel();
  assets_.ReleaseAsset(address);
}

void IconProvider::ReleaseIcon(const std::string& iconName) {
  auto [address, name] = Split(iconName);
  auto entry = atlases_.find(address);
  if (entry == atlases_.end()) return;
  // A copy, because Drop erases the map's entry and goes on using the atlas.
  auto atlas = entry->second;
  auto sprite = atlas->Sprites.find(name);
  if (sprite == atlas->Sprites.end()) {  // the atlas is on its way, or others that waited for it are being served first
    auto request = std::ranges::find(atlas->requests, name, &Request::sprite);
    if (request != atlas->requests.end()) (*request)->stop.cancel();
    return;
  }
  // After two loads of an icon the first release leaves a count of 1 and the sprite stays; the
  // second removes it, and the atlas too if nothing else uses it.
  if (--sprite->second.DependencyCount > 0) return;
  atlas->Sprites.erase(sprite);
  DropIfUnused(address, atlas);
}

// The exception is built for its name and text and is not thrown, so LoadIcon can go on and
// reload.
void IconProvider::ReportDestroyed(const std::string& iconName) {
  IconProviderException failure("Loading Icon Failed Caught before Catch() reloading: " + iconName +
                                    ": NullReferences: atlases: False, prefix: False, suffix: False, "
                                    "spriteAtlas: True, sprites: False",
                                0);
  logger_.E("IconProviderException: " + classOf(failure).fullName + ": " + failure.what());
}

void IconProvider::Print() const {
  for (auto& [address, atlas] : atlases_) {
    console::info("Atlas " + address);
    for (auto& [name, sprite] : atlas->Sprites)
      console::info("\tSprite " + name + " - " + std::to_string(sprite.DependencyCount));
  }
}

IconProviderException::IconProviderException(std::string_view errorMessage, std::int32_t errorCode)
    : ComponentException("IconProvider", errorMessage, errorCode) {}

}  // namespace ladle::zeph::inline asset_provider
