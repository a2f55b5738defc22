#pragma once
#include "game/data/saves/data_file_name.hpp"
#include "kernel/injection/container.hpp"

namespace ladle::inline data {

/// Offers the player's saves and his cloud document, for the project's container: they outlive sessions, since the last
/// saves of one are still written when the next begins.
class SavesInstaller final : public Installer {
 public:
  INJECTED(SavesInstaller, (SaveKeys keys));
  void Install(Container& container) override;

 private:
  SaveKeys keys_;
};

}  // namespace ladle::inline data
