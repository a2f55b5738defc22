/*
 * Builds the list of content versions a developer can choose from and passes the choice on through
 * SessionInfo. Fill() starts on creation, waits for the fetcher's defaults, and gathers the
 * versions in original_. The dropdown gets altered copies in the same order, so its index also
 * finds the unaltered text. Select() stores that text and destroys the panel's object.
 */
#include "game/startup/dev_version_ui.hpp"

#include <ranges>

#include "engine/device/device.hpp"
#include "engine/ui/graphics/label.hpp"
#include "foundation/region/bucket_region_provider.hpp"
#include "game/data/session_info.hpp"
#include "kernel/class.hpp"
#include "kernel/text.hpp"
#include "kernel/waits.hpp"

namespace ladle::inline startup {

FIELDS(OptionStepper, options_, selected_, label_)
METHODS(OptionStepper, Next, Previous)
FIELDS(DevVersionUI, dropdown_, regionDropdown_, buildNumber_, panel_)
METHODS(DevVersionUI, Select)

void OptionStepper::SetOptions(std::vector<std::string> options) {
  options_ = std::move(options);
  Select(0);
}

void OptionStepper::Select(std::size_t index) {
  if (options_.empty()) return;
  // The modulo makes both ends wrap: with three options, Next() from 2 gives 3 and so 0, and
  // Previous() from 0 gives 2. The check above keeps an empty list from dividing by zero.
  selected_ = int(index % options_.size());
  label_->setText(options_[Selected()]);
}

std::string DevVersionUI::AddZeroWidthSpaces(std::string text) {
  for (std::string mark : {".", "(", "[", "{"}) text = replaceAll(std::move(text), mark, "\u200B" + mark);
  return text;
}

Task<> DevVersionUI::Fill() {
  co_await nextFrameWhen([this] { return fetcher_->DefaultsWereSet(); });
  fetcher_->Fetch();
  AddActiveVersions("");
  // The fetched versions must be listed before this call, as GetActiveVersions() is asked again
  // right after it for the local ones.
  fetcher_->ForceDefaultData();
  AddActiveVersions(LOCAL_PREFIX);

  std::vector<std::string> shown;
  for (auto& version : original_) shown.push_back(AddZeroWidthSpaces(version));
  dropdown_->SetOptions(std::move(shown));
  buildNumber_->setText("Build Number: " + device_->appVersion());
  panel_->setActive(true);
}

void DevVersionUI::AddActiveVersions(std::string_view prefix) {
  std::vector<versions::VersionInfo> active = fetcher_->GetActiveVersions();
  for (auto& version : active | std::views::reverse) original_.push_back(std::string(prefix) + version.versionNumber);
}

void DevVersionUI::Select() {
  using RegionID = zeph::BucketRegionProvider::RegionID;
  if (original_.empty()) return;
  std::string version = original_[dropdown_->Selected()];
  // An index beyond ASIA forces no region.
  if (std::size_t region = regionDropdown_->Selected(); region <= std::size_t(RegionID::ASIA))
    regions_->SetForcedRegion(RegionID(region));
  // The prefix was only for display. A version without it needs another Fetch(), because Fill()
  // ended on the forced default data.
  if (version.starts_with(LOCAL_PREFIX))
    version.erase(0, LOCAL_PREFIX.size());
  else
    fetcher_->Fetch();
  sessionInfo_->ForcedVersionIfDevelopment = std::move(version);
  object().destroy();
}

}  // namespace ladle::inline startup
