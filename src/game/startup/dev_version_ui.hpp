#pragma once
#include <string>
#include <vector>

#include "engine/forward.hpp"
#include "engine/scene/component.hpp"
#include "foundation/forward.hpp"
#include "game/content/versions/server_info_fetcher.hpp"
#include "game/data/forward.hpp"

namespace ladle::inline startup {

/// One of a few texts, with a button to either side that steps through them.
class OptionStepper final : public Component {
 public:
  void SetOptions(std::vector<std::string> options);
  std::size_t Selected() const { return std::size_t(selected_); }
  void Select(std::size_t index);
  void Next() { Select(Selected() + 1); }
  void Previous() { Select(Selected() + options_.size() - 1); }

 private:
  DESCRIBED(OptionStepper);
  void created() override { Select(Selected()); }

  std::vector<std::string> options_;
  int selected_ = 0;
  Ref<Label> label_;
};

/// Lets a developer pick the content's version, and the region, before the start goes on. Those that the cloud lists
/// come first, then the program's own.
class DevVersionUI final : public Component {
 public:
  static constexpr std::string_view LOCAL_PREFIX = "[LOCAL] ";

  /// Where a long version may wrap.
  static std::string AddZeroWidthSpaces(std::string text);

  /// Empty until the panel shows.
  const std::vector<std::string>& Versions() const { return original_; }
  void Highlight(std::size_t version) { dropdown_->Select(version); }
  void Select();

 private:
  DESCRIBED(DevVersionUI);
  void created() override { Fill().forget(); }
  Task<> Fill();
  void AddActiveVersions(std::string_view prefix);

  Ref<OptionStepper> dropdown_, regionDropdown_;
  Ref<Label> buildNumber_;
  Ref<Object> panel_;

  versions::IServerInfoFetcher* fetcher_ = nullptr;
  SessionInfo* sessionInfo_ = nullptr;
  zeph::BucketRegionProvider* regions_ = nullptr;
  const Device* device_ = nullptr;
  std::vector<std::string> original_;
  WANTS(DevVersionUI, fetcher_, sessionInfo_, regions_, device_);
};

}  // namespace ladle::inline startup
