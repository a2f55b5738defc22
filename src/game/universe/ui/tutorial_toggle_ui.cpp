#include "game/universe/ui/tutorial_toggle_ui.hpp"

#include "engine/device/preferences.hpp"
#include "engine/prefab/prefabs.hpp"
#include "engine/scene/call.hpp"
#include "engine/scene/object.hpp"
#include "engine/ui/button.hpp"
#include "engine/ui/graphics/label.hpp"
#include "game/data/session_info.hpp"

namespace ladle::universe {

FIELDS(TutorialToggleEntry, textField_, toggle_)
FIELDS(TutorialToggleUI, entry_, parent_, worldName_)
METHODS(TutorialToggleUI, ContinuePressed, SwitchAll)

void TutorialToggleEntry::StartToggle(const std::string& identifier) {
  key_ = TutorialToggleUI::GetKey(identifier);
  textField_->setText(identifier);
  Switch(preferences_->integer(key_) == 0);
  changes_ = toggle_->changed().add([this](bool) { Keep(); });
}

void TutorialToggleEntry::Switch(bool isOn) {
  toggle_->setOn(isOn);
  Keep();
}

void TutorialToggleEntry::Keep() {
  preferences_->set(key_, toggle_->isOn() ? 0 : 1);
}

void TutorialToggleUI::Inject(Prefabs& prefabs, const SessionInfo& session) {
  prefabs_ = &prefabs;
  isWanted_ = session.IsDevelopmentBuild() && !session.AreTutorialsOff();
}

void TutorialToggleUI::Install(Container& container) {
  if (isWanted_) container.bindInstance<ITutorialToggle>(*this);
}

Task<> TutorialToggleUI::Begin(std::string worldIdentifier, std::vector<std::string> tutorials) {
  if (tutorials.empty()) co_return;
  object().setActive(true);
  worldName_->setText(worldIdentifier + " Tutorials");
  for (auto& entry : std::exchange(entries_, {})) entry->object().destroy();
  for (auto& tutorial : tutorials) {
    Object& entry = prefabs_->make(entry_, scene(), parent_.get(), [&](Object& made) { made.setName(tutorial); });
    entries_.emplace_back(entry.get<TutorialToggleEntry>())->StartToggle(tutorial);
  }
  co_await (chosen_ = {});
  object().setActive(false);
}

void TutorialToggleUI::SwitchAll(bool value) {
  for (auto& entry : entries_) entry->Switch(value);
}

}  // namespace ladle::universe
