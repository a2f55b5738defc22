/*
 * Fills grids with pictures, flags or worlds and keeps each cell's look in step with its state. A
 * tap selects nothing by itself: it passes from a cell's button through the grid's Tapped event as
 * an index, and the mark moves when SelectPicture is called. An index is a cell's place in the
 * order of adding, so code that adds cells must keep to that order.
 */
#include "game/leaderboard/ui/picture_choice.hpp"

#include "engine/prefab/prefabs.hpp"
#include "engine/scene/need.hpp"
#include "engine/scene/object.hpp"
#include "engine/ui/button.hpp"
#include "engine/ui/frame.hpp"
#include "engine/ui/graphics/box.hpp"
#include "engine/ui/graphics/image_view.hpp"
#include "game/leaderboard/ui/chef_views.hpp"
#include "kernel/class.hpp"
#include "kernel/text.hpp"

namespace ladle::world::inline ui {
namespace {

void SetActive(const std::vector<Ref<Object>>& parts, bool isActive) {
  for (const Ref<Object>& part : parts) part->setActive(isActive);
}

}  // namespace

// One picture

FIELDS(LeaderBoardEditPanelPicture, selected_, locked_, ground_, image_, world_, pictureButton_)

void LeaderBoardEditPanelPicture::Show(const ChefPicture& picture) {
  ground_->setFill(picture.ground);
  image_->setIcon(picture.icon);
}
void LeaderBoardEditPanelPicture::Show(const WorldPicture& world) {
  world_->Show(world);
}

void LeaderBoardEditPanelPicture::SetSelected(bool selected) {
  isSelected_ = selected;
  SetActive(selected_, selected);
  // Selected and locked are kept apart, so the two setters may come in either order. The button
  // works only while neither holds, so a tap on the present choice raises nothing.
  UpdateButton();
}

void LeaderBoardEditPanelPicture::SetSelectableWorldImage(bool selectable) {
  isLocked_ = !selectable;
  SetActive(locked_, isLocked_);
  UpdateButton();
}

void LeaderBoardEditPanelPicture::UpdateButton() {
  pictureButton_->setInteractable(!isSelected_ && !isLocked_);
}
Event<>& LeaderBoardEditPanelPicture::Clicked() {
  return pictureButton_->clicked();
}

FIELDS(LeaderBoardEditPanelFlag, pictureButton_, sprite_)

void LeaderBoardEditPanelFlag::SelectFlag() {
  object().setLocalScale(glm::vec3(1.1f));
  SetButtonInteractable(false);
}
void LeaderBoardEditPanelFlag::SetButtonInteractable(bool interactable) {
  pictureButton_->setInteractable(interactable);
}

// A grid of them

FIELDS(LeaderBoardSelectPicturePanelUI, cell_, icons_, grounds_)

void LeaderBoardSelectPicturePanelUI::AddOwnPictures() {
  // The name is the count before Add appends, so names and indices agree: the first cell is called
  // 0.
  for (const ChefPicture& picture : GetPictures()) Add(toText(int(pictures_.size()))).Show(picture);
}

LeaderBoardEditPanelPicture& LeaderBoardSelectPicturePanelUI::Add(std::string name) {
  Object& cell = prefabs_->make(cell_, scene(), &object());
  cell.setName(std::move(name));
  auto& picture = need<LeaderBoardEditPanelPicture>(cell);
  // The index is copied now, before the picture is appended, and so equals the place that the
  // picture is about to take.
  listening_ += picture.Clicked().add([this, index = int(pictures_.size())] { tapped_(index); });
  pictures_.emplace_back(picture);
  return picture;
}

std::vector<ChefPicture> LeaderBoardSelectPicturePanelUI::GetPictures() const {
  std::vector<ChefPicture> pictures;
  for (const std::string& icon : icons_) {
    ChefPicture& picture = pictures.emplace_back(ChefPicture{icon});
    // The size already counts this picture, hence the minus one. With two grounds, icons 0, 1 and
    // 2 get grounds 0, 1 and 0. Without grounds the test avoids a remainder by zero.
    if (!grounds_.empty()) picture.ground = grounds_[(pictures.size() - 1) % grounds_.size()];
  }
  return pictures;
}

void LeaderBoardSelectPicturePanelUI::SelectPicture(int index) {
  // Goes through all of them, so the former choice loses its mark in the same pass.
  for (int at = 0; auto& picture : pictures_) picture->SetSelected(at++ == index);
}

// The tabs

FIELDS(LeaderBoardPictureFlagEditPanel, pictureState_, flagState_)
METHODS(LeaderBoardPictureFlagEditPanel, ButtonClicked)

void LeaderBoardPictureFlagEditPanel::Open() {
  // Chosen before the frame opens, so the popup does not come up with the tab that was used last.
  ButtonClicked(true);
  need<Frame>(object()).open().forget();
}
void LeaderBoardPictureFlagEditPanel::CloseUI() {
  object().setActive(false);
}

void LeaderBoardPictureFlagEditPanel::ButtonClicked(bool isPicture) {
  SetActive(pictureState_, isPicture);
  SetActive(flagState_, !isPicture);
}

}  // namespace ladle::world::inline ui
