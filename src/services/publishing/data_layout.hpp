#pragma once
#include <span>
#include <string>
#include <string_view>

/// What those who publish the game's data and the game that fetches it agree on.
namespace ladle::DataLayout {

/// Every other block is a world.
constexpr const char* universe = "Universe";
/// The program's own list of releases.
constexpr const char* serverInfo = "Data/server-info.json";

/// A unit of a block, and the member of the published manifest that has its version.
struct Unit {
  const char *identity, *versionKey;
};
std::span<const Unit> unitsOf(std::string_view block);

/// The program's content, or a bucket of the cloud.
enum class Place { Build, Cloud };
std::string manifestPath(Place place, std::string_view block, std::string_view version);
std::string unitPath(Place place, std::string_view block, std::string_view identity, std::string_view version);

/// Names and versions come from outside and end up in paths: none may be empty or lead elsewhere.
bool isPlain(std::string_view name);
/// The name; throws std::invalid_argument for one that is not. The paths above do so too.
std::string plain(std::string_view name);

/// A version that is made of the text itself, "ec-9f3a07c1d2b45e68": other texts have other versions, so no cache ever
/// answers with an old one.
std::string versionOf(std::string_view name, std::string_view text);
/// Whether this can be the unit of that version, and neither a part of it nor another. Where the version was numbered
/// by hand, any whole document can. It is no protection against forgery.
bool isWhole(std::string_view identity, std::string_view version, std::string_view text);

}  // namespace ladle::DataLayout
