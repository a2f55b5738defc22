#pragma once
#include <string>

#include "engine/forward.hpp"
#include "foundation/forward.hpp"
#include "kernel/forward.hpp"
#include "kernel/injection/injected.hpp"
#include "kernel/lifetime.hpp"
#include "services/forward.hpp"

namespace ladle::world::inline systems {

enum class Passage { Free, Offline, SignedOut };

/// Whether the player can travel now, for every screen from which he may.
class WorldPassage final : public Lifetime {
 public:
  INJECTED(WorldPassage, (zeph::IAssetProvider & assets, zeph::IAuthenticationManager& authentication,
                          zeph::IErrorHandler& errors, const Device& device, StringTables& texts, SignalBus& signals));

  /// He has pressed the button. Who is signed out is told so here, and signed in for his next try.
  Passage Ask(const std::string& world, int screenSequenceID);
  void SignIn();

 private:
  zeph::IAssetProvider& assets_;
  zeph::IAuthenticationManager& authentication_;
  zeph::IErrorHandler& errors_;
  const Device& device_;
  StringTables& texts_;
  SignalBus& signals_;
};

}  // namespace ladle::world::inline systems
