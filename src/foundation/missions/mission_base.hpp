#pragma once
#include <memory>
#include <string>
#include <string_view>

#include "kernel/describe.hpp"

namespace ladle::zeph::inline mission {

/// A task that the player can fulfil. Each kind of mission is a described class of its own that derives from this one.
///
/// Missions are saved as one line of text each: the simple name of the class, "~", and its JSON.
class MissionBase {
 public:
  virtual ~MissionBase() = default;

  static std::string Serialize(const std::shared_ptr<MissionBase>& mission);
  /// A text that is no mission of a known class gives nothing and is logged.
  static std::shared_ptr<MissionBase> Deserialize(std::string_view text);

  const std::string& Identifier() const { return identifier_; }
  void SetIdentifier(std::string identifier) { identifier_ = std::move(identifier); }

 private:
  std::string identifier_;
  DESCRIBED(MissionBase);
};

}  // namespace ladle::zeph::inline mission
