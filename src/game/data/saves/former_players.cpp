#include "game/data/saves/former_players.hpp"

#include <algorithm>
#include <tuple>

#include "engine/device/preferences.hpp"
#include "game/data/saves/store_purchases.hpp"
#include "kernel/json.hpp"

namespace ladle::inline data {

FIELDS(FormerPlayer, player, user, purchases)

namespace FormerPlayers {
namespace {

constexpr const char* key = "FormerPlayers";

struct List {
  std::vector<FormerPlayer> players;
  DESCRIBED(List);
};
FIELDS(List, players)

List Read(const Preferences& preferences) {
  List list;
  std::ignore = fromJson(list, preferences.text(key, "{}"));
  return list;
}

}  // namespace

void Leave(Preferences& preferences, const std::string& player, const PersistentUniverseStateData& universe) {
  List list = Read(preferences);
  list.players.push_back({player, "", PurchasesMissingIn({}, universe)});
  preferences.set(key, toJson(list));
}

void Settle(Preferences& preferences, const std::string& user) {
  List list = Read(preferences);
  auto isLeaving = [](const FormerPlayer& player) { return player.user.empty(); };
  if (std::ranges::none_of(list.players, isLeaving)) return;
  if (user.empty()) std::erase_if(list.players, isLeaving);
  for (FormerPlayer& player : list.players)
    if (isLeaving(player)) player.user = user;
  preferences.set(key, toJson(list));
}

void Rename(Preferences& preferences, const std::string& player, const std::string& user) {
  List list = Read(preferences);
  if (std::ranges::count(list.players, player, &FormerPlayer::player) > 0) return;
  list.players.push_back({player, user});
  preferences.set(key, toJson(list));
}

std::vector<FormerPlayer> Of(const Preferences& preferences, const std::string& user) {
  List list = Read(preferences);
  std::erase_if(list.players, [&](const FormerPlayer& player) { return player.user != user; });
  return std::move(list.players);
}

}  // namespace FormerPlayers

}  // namespace ladle::inline data
