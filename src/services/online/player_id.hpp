#pragma once
#include <string>
#include <utility>

namespace ladle::zeph::inline authentication {

/// Who the player is for the game, whatever he signs in with. His saves carry this name.
class IZephIDManager {
 public:
  virtual ~IZephIDManager() = default;
  virtual const std::string& ZephID() const = 0;
  virtual bool ZephIDValid() const = 0;
};

/// Stands in for it: whoever holds the device is its one player.
class LocalZephID final : public IZephIDManager {
 public:
  explicit LocalZephID(std::string id) : id_(std::move(id)) {}
  void setId(std::string id) { id_ = std::move(id); }

  const std::string& ZephID() const override { return id_; }
  bool ZephIDValid() const override { return !id_.empty(); }

 private:
  std::string id_;
};

}  // namespace ladle::zeph::inline authentication
