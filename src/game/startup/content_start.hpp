#pragma once
#include "engine/forward.hpp"
#include "foundation/forward.hpp"
#include "game/content/versions/update_stage.hpp"
#include "kernel/injected.hpp"
#include "kernel/task.hpp"

namespace ladle {

/// Brings the content that every session needs to the device, however long that takes. A player who has to wait sees
/// how far it has come.
class ContentStart final : public Lifetime {
 public:
  INJECTED(ContentStart, (zeph::IAssetProvider & assets, zeph::IZephLogger& logger, Content& content, Prefabs& prefabs,
                          Stage& stage, versions::IDataDownloadManager& releases))
      : assets_(assets), logger_(logger), content_(content), prefabs_(prefabs), stage_(stage), releases_(releases) {}

  Task<> Bring();

 private:
  Task<bool> TryToBring();
  Task<> ShowProgress();

  zeph::IAssetProvider& assets_;
  zeph::IZephLogger& logger_;
  Content& content_;
  Prefabs& prefabs_;
  Stage& stage_;
  versions::IDataDownloadManager& releases_;
  bool isUnderWay_ = false;
  float progress_ = 0;
};

}  // namespace ladle
