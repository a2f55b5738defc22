/*
 * Turns the raw values of an entry into something that a row can show. Numbers are looked up in
 * the two tables given at construction, badges in an atlas loaded there, and worlds through the
 * unlock accessor. Those lookups answer at once, whereas a photo at an address is downloaded by a
 * task.
 */
#include "game/leaderboard/ui/leaderboard_pictures.hpp"

#include <algorithm>
#include <charconv>

#include "engine/paint/sprite_atlas.hpp"
#include "foundation/logging/logger.hpp"
#include "game/data/universe_data.hpp"
#include "game/economy/unlocks/world_unlock_accessor.hpp"
#include "game/leaderboard/players_list.hpp"
#include "game/leaderboard/ui/strangers.hpp"
#include "kernel/text.hpp"

namespace ladle::world::inline ui {
namespace {

constexpr std::size_t mostBadges = 16, longestLoggedAddress = 200;

const ChefPicture& OrTheFirst(const std::vector<ChefPicture>& table, int index) {
  // The cast sends negative indices to entry 0 too. An address, which PictureNumber turns into -1,
  // thus gets the first icon until its photo arrives. An empty table makes at() throw.
  return table.at(std::size_t(index) < table.size() ? std::size_t(index) : 0);
}

}  // namespace

LeaderboardPictures::LeaderboardPictures(std::vector<ChefPicture> profilePictures,
                                         std::vector<ChefPicture> flagPictures,
                                         Owned<zeph::ITrackableAssetProvider> assets, WorldUnlockAccessor& worlds,
                                         CloudStorage& cloud, const KnownHosts& hosts, zeph::IZephLogger& logger)
    : profilePictures_(std::move(profilePictures)),
      flagPictures_(std::move(flagPictures)),
      assets_(std::move(assets)),
      worlds_(worlds),
      cloud_(cloud),
      hosts_(hosts),
      logger_(logger),
      badges_(assets_->Load<SpriteAtlas>("Badges")) {}

const ChefPicture& LeaderboardPictures::GetProfilePicture(const std::string& number) const {
  return OrTheFirst(profilePictures_, PictureNumber(number));
}
const std::string& LeaderboardPictures::GetFlagPicture(int index) const {
  return OrTheFirst(flagPictures_, index).icon;
}

// The address is taken by value because the task may outlive the caller's string.
Task<std::shared_ptr<Sheet>> LeaderboardPictures::LoadImage(std::string url) {
  try {
    co_return co_await DownloadPicture(*this, cloud_, hosts_, url);
  } catch (const std::exception& failure) {
    logger_.W("Something went wrong during FB image load operation with url: {0} with message: {1}",
              {url.substr(0, longestLoggedAddress), std::string(failure.what()).substr(0, longestLoggedAddress)});
  }
  co_return nullptr;
}

std::vector<std::string> LeaderboardPictures::LoadBadges(std::span<const int> badges) const {
  std::vector<std::string> icons;
  // The limit is applied before the lookup, so unknown badges are not made up for by later ones:
  // of 20 badges with 3 unknown among the first 16, 13 icons remain.
  for (int badge : badges.first(std::min(badges.size(), mostBadges)))
    if (auto sprite = badges_ ? badges_->sprite(toText(badge)) : nullptr) icons.push_back(sprite->name);
  return icons;
}

WorldPicture LeaderboardPictures::LoadWorldImage(const std::string& worldId) const {
  const WorldInfo* world = worlds_.GetWorldInfo(ShownWorld(worlds_, worldId));
  return world ? WorldPicture{world->introImageAddress, world->iconAddress} : WorldPicture{};
}

int PictureNumber(const std::string& picture) {
  if (zeph::IsPictureAddress(picture)) return -1;
  int number = 0;
  // On text without a leading number, or one too large for an int, from_chars leaves the 0 in
  // place. "12" gives 12, and "-3" is raised to 0.
  std::from_chars(picture.data(), picture.data() + picture.size(), number);
  return std::max(number, 0);
}

const std::string& ShownWorld(const WorldUnlockAccessor& worlds, const std::string& worldId) {
  // The result may refer to the argument itself, so that string has to outlive it.
  return worldId.empty() || worldId == "null" || worldId == "MYTWorld" ? worlds.FirstWorld() : worldId;
}

}  // namespace ladle::world::inline ui
