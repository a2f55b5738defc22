#include "app/host/start_questions.hpp"

#include <algorithm>

#include "engine/scene/stage.hpp"
#include "game/localisation/generic_download_ui.hpp"
#include "game/startup/dev_version_ui.hpp"
#include "game/startup/terms_ui.hpp"
#include "game/universe/ui/tutorial_toggle_ui.hpp"
#include "game/universe/universe_manager.hpp"
#include "kernel/injection/container.hpp"

namespace ladle {
namespace {

void pickNewest(DevVersionUI& picker) {
  auto& all = picker.Versions();
  if (all.empty()) return;
  // The digits of a version have their fixed places, once the first number is equally long.
  auto age = [](std::string_view version) {
    return std::tuple(!version.starts_with(DevVersionUI::LOCAL_PREFIX), version.find('.'), version);
  };
  picker.Highlight(std::size_t(std::ranges::max_element(all, {}, age) - all.begin()));
  picker.Select();
}

void agreeOnce(GenericDownloadUI& question) {
  if (!question.IsAsking()) return;
  question.HasFailed() ? question.OnRejectClicked() : question.OnDownloadClicked();
}

}  // namespace

void answerStartQuestions(Stage& stage) {
  if (auto* question = stage.lasting().get<GenericDownloadUI>()) agreeOnce(*question);
  Scene& newest = *stage.scenes().back();
  if (newest.name() != "Boot" || newest.isEnding()) return;
  if (auto* terms = newest.get<TermsUI>()) terms->ButtonClicked();
  if (auto* picker = newest.get<DevVersionUI>()) pickNewest(*picker);
}

void answerWorldQuestions(Container& universe) {
  if (!universe.get<universe::UniverseManager>().IsLoadingAWorld()) return;
  auto* panel = dynamic_cast<universe::TutorialToggleUI*>(universe.find<universe::ITutorialToggle>());
  if (panel && panel->object().isActive()) panel->ContinuePressed();
}

}  // namespace ladle
