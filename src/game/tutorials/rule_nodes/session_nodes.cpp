// What graphs can ask about the session, the device and the screen.
#include "engine/device/preferences.hpp"
#include "game/economy/unlocks/world_unlock_accessor.hpp"
#include "game/online/analytics_accessor.hpp"
#include "game/screens/recipes/max_toggle.hpp"
#include "game/tutorials/framework/tutorial_node.hpp"
#include "game/world_core/interfaces/canvas_manager.hpp"
#include "kernel/text.hpp"
#include "services/config/remote_config.hpp"

namespace ladle::world::inline tutorials {

class IsFirstSessionNode final : public AnswerFrom<AnalyticsAccessor> {
  Value GetValue(std::string_view) override { return source_->IsFirstSession(); }

  zeph::Out result_;
  DESCRIBED(IsFirstSessionNode);
};
FIELDS_OF(IsFirstSessionNode, BaseNode, result_)

class WorldIdEqualsNode final : public AnswerFrom<WorldUnlockAccessor> {
  // A worldId_ that names no world is not reported; it merely compares unequal.
  Value GetValue(std::string_view) override { return source_->CurrentWorld() == worldId_; }

  std::string worldId_;
  zeph::Out result_;
  DESCRIBED(WorldIdEqualsNode);
};
FIELDS_OF(WorldIdEqualsNode, BaseNode, worldId_, result_)

class IsUIOpen final : public AnswerFrom<IUICanvasManager> {
  Value GetValue(std::string_view) override { return source_->IsCanvasOpen(uiIdentifier_); }

  std::string uiIdentifier_;
  zeph::Out open_;
  DESCRIBED(IsUIOpen);
};
FIELDS_OF(IsUIOpen, BaseNode, uiIdentifier_, open_)

class MaxButtonStateNode final : public AnswerFrom<Preferences> {
  // Only a stored 1 counts as on; 0 and 2 both answer false.
  Value GetValue(std::string_view) override { return source_->integer(MaxToggleKey) == 1; }

  zeph::Out result_;
  DESCRIBED(MaxButtonStateNode);
};
FIELDS_OF(MaxButtonStateNode, BaseNode, result_)

enum class RemoteType { Int, Bool, String };
ENUM(RemoteType, Int, Bool, String)

/// Answers with its `type` at every output. The fields that bear the outputs' names hold what counts where the remote
/// configuration has no such value.
class RemoteConfigNode final : public AnswerFrom<IRemoteConfig> {
  std::vector<std::string> Outputs() const override { return {"intOutput", "boolOutput", "stringOutput"}; }
  // The requested output's name is ignored: type_ alone picks the answer, and the key is read
  // afresh from its input each time.
  Value GetValue(std::string_view) override {
    const ConfigValue remote = source_->value(remoteKey_());
    // Parsing decides here, not exists(), so text that is no number also falls back. With
    // intOutput_ at 5, "12" gives 12 and "abc" gives 5.
    if (type_ == RemoteType::Int) return fromText<int>(remote.text).value_or(intOutput_);
    // A remote value wins even when it is false: with boolOutput_ true and a remote false, the
    // answer is false. The fallback is for a missing value only.
    if (type_ == RemoteType::Bool) return remote.exists() ? remote.truth() : boolOutput_;
    // Likewise, an existing but empty text is returned as it is and does not bring in
    // stringOutput_.
    return remote.exists() ? remote.text : stringOutput_;
  }

  zeph::In<std::string> remoteKey_;
  RemoteType type_ = RemoteType::Int;
  int intOutput_ = 0;
  bool boolOutput_ = false;
  std::string stringOutput_;
  DESCRIBED(RemoteConfigNode);
};
FIELDS_OF(RemoteConfigNode, BaseNode, remoteKey_, type_, intOutput_, boolOutput_, stringOutput_)

}  // namespace ladle::world::inline tutorials
