#pragma once
#include <map>

#include "engine/forward.hpp"
#include "game/data/data_loaders.hpp"
#include "kernel/injected.hpp"

namespace ladle::universe {

/// Data as the program carries it, in "data/<world>" of its content.
class ContentLoaders final : public IDataLoaderManager {
 public:
  INJECTED(ContentLoaders, (Content & content));
  ~ContentLoaders() override;

  IUniverseDataLoader& GetUniverseDataLoader() override;
  IWorldDataLoader& GetWorldDataLoader(const std::string& worldIdentifier) override;
  std::vector<std::string> GetAllWorldIdentifiers() override;

 private:
  class Universe;
  class World;
  Content& content_;
  Owned<Universe> universe_;
  std::map<std::string, Owned<World>> worlds_;
};

}  // namespace ladle::universe
