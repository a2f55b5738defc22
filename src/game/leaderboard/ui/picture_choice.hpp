#pragma once
#include <string>
#include <vector>

#include "engine/forward.hpp"
#include "engine/scene/component.hpp"
#include "game/leaderboard/ui/leaderboard_ui_data.hpp"
#include "kernel/describe.hpp"
#include "kernel/event.hpp"
#include "kernel/injection/injectable.hpp"

namespace ladle::world::inline ui {

class WorldPostcard;

/// One face, flag or world to choose.
class LeaderBoardEditPanelPicture final : public Component {
 public:
  void Show(const ChefPicture& picture);
  void Show(const WorldPicture& world);
  void SetSelected(bool selected);
  /// One that is not is pale, and bears a lock.
  void SetSelectableWorldImage(bool selectable);
  Event<>& Clicked();

 private:
  DESCRIBED(LeaderBoardEditPanelPicture);
  void UpdateButton();

  std::vector<Ref<Object>> selected_, locked_;  // what is shown then
  Ref<Box> ground_;
  Ref<ImageView> image_;
  Ref<WorldPostcard> world_;
  Ref<Button> pictureButton_;
  bool isSelected_ = false, isLocked_ = false;
};

/// A plainer one for a flag, which grows when it is selected.
class LeaderBoardEditPanelFlag final : public Component {
 public:
  void SelectFlag();
  void SetButtonInteractable(bool interactable);
  const std::string& GetSprite() const { return sprite_; }

 private:
  DESCRIBED(LeaderBoardEditPanelFlag);
  Ref<Button> pictureButton_;
  std::string sprite_;
};

/// A grid of pictures, of which one at most is selected. They are called by their numbers.
class LeaderBoardSelectPicturePanelUI final : public Component {
 public:
  /// Makes one for each of the icons that its prefab names.
  void AddOwnPictures();
  LeaderBoardEditPanelPicture& Add(std::string name);
  LeaderBoardEditPanelPicture& At(int index) { return *pictures_.at(std::size_t(index)); }
  /// Its own.
  std::vector<ChefPicture> GetPictures() const;

  /// An index that it has not selects none.
  void SelectPicture(int index);
  Event<int>& Tapped() { return tapped_; }

 private:
  DESCRIBED(LeaderBoardSelectPicturePanelUI);
  std::string cell_;
  std::vector<std::string> icons_;
  std::vector<Colour> grounds_;  // take turns

  Prefabs* prefabs_ = nullptr;
  std::vector<Ref<LeaderBoardEditPanelPicture>> pictures_;
  Event<int> tapped_;
  Subscriptions listening_;
  WANTS(LeaderBoardSelectPicturePanelUI, prefabs_);
};

/// The popup with a tab for faces and one for flags.
class LeaderBoardPictureFlagEditPanel final : public Component {
 public:
  /// With the faces.
  void Open();
  void CloseUI();
  void ButtonClicked(bool isPicture);

 private:
  DESCRIBED(LeaderBoardPictureFlagEditPanel);
  std::vector<Ref<Object>> pictureState_, flagState_;  // all that is shown with each
};

}  // namespace ladle::world::inline ui
