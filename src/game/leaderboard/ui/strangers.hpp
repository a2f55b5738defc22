#pragma once
#include <memory>
#include <string>
#include <string_view>

#include "kernel/task.hpp"
#include "services/forward.hpp"

namespace ladle {
class KnownHosts;
class Sheet;
}  // namespace ladle

/// What other players say of themselves, made harmless.
namespace ladle::world::inline ui {

/// For a label: one short line that runs from left to right, with tags as plain text.
std::string HarmlessName(std::string_view name);

/// A PNG or JPEG picture from the cloud or from a known host, cut and shrunk to the square that a row needs. Throws for
/// any other address, and for a picture that is broken, too large or too slow.
Task<std::shared_ptr<Sheet>> DownloadPicture(const Lifetime& owner, CloudStorage& cloud, const KnownHosts& hosts,
                                             std::string address);

}  // namespace ladle::world::inline ui
