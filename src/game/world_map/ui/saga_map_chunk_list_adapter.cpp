/*
 * Shows the map's chunks in a recycling list and keeps their scale in step with the window's
 * width. Show hands the list its callbacks and heights, after which Bind and Release fill and
 * empty the rows. Listeners learn of houses through two events, and isUncovered_ decides whether a
 * newly bound house celebrates.
 */
#include "game/world_map/ui/saga_map_chunk_list_adapter.hpp"

#include <algorithm>

#include "engine/scene/need.hpp"
#include "engine/scene/object.hpp"
#include "engine/ui/rectangle.hpp"
#include "engine/ui/recycling_list.hpp"
#include "game/world_map/ui/saga_map_icon_mono.hpp"
#include "game/world_map/ui/single_saga_map_chunk_ui.hpp"

namespace ladle::world::inline ui {

FIELDS_OF(SagaMapChunkListAdapter, ScrollableList, referenceWidth_, maximumWidth_, housePivot_, lowestHouse_)

void SagaMapChunkListAdapter::Inject(const SagaMapChunkContextAccessor& chunks) {
  // Reversed, since GetAll runs from the bottom up and index 0 is the top row here.
  data_.assign(chunks.GetAll().rbegin(), chunks.GetAll().rend());
}

void SagaMapChunkListAdapter::Show() {
  List().setRows({.bind = [this](Object& row, int index) { Bind(row, index); },
                  .release = [this](Object& row, int) { Release(row); }});
  Resize();
  EnableInteraction();
}

void SagaMapChunkListAdapter::Clear() {
  isUncovered_ = false;
  List().setItems(0);
}

// Houses already in sight celebrate now, later ones in Bind.
void SagaMapChunkListAdapter::Uncover() {
  isUncovered_ = true;
  for (int index : List().itemsInSight())
    if (SagaMapIconMono* icon = need<SingleSagaMapChunkUI>(*List().row(index)).Icon()) icon->Celebrate();
}

// Its size

float SagaMapChunkListAdapter::FittingScale() const {
  // With the default widths, 540 gives 0.5, and anything from 1600 up stays at about 1.48.
  return std::min(need<Rectangle>(object()).size().x, maximumWidth_) / referenceWidth_;
}

void SagaMapChunkListAdapter::update() {
  if (FittingScale() == scale_ || List().count() == 0) return;
  // Taken before the heights change and put back afterwards, so that the map keeps its scroll
  // position.
  const glm::vec2 share = List().share();
  Resize();
  List().setShare(share);
}

void SagaMapChunkListAdapter::Resize() {
  // Set before the list gets its items, because Bind passes it on to the rows.
  scale_ = FittingScale();
  std::vector<float> heights;
  for (const SagaMapChunkAccessor& chunk : data_) heights.push_back(scale_ * float(chunk.Height()));
  List().setItems(std::move(heights));
}

// Its rows

void SagaMapChunkListAdapter::Bind(Object& row, int index) {
  auto& view = need<SingleSagaMapChunkUI>(row);
  view.SetScale(scale_);
  if (view.IsSetUp()) return;             // only the window has changed
  for (int item : List().itemsInSight())  // each land laps over the one above it
    List().row(item)->setSiblingIndex(int(object().children().size()) - 1);
  view.Setup(data_[std::size_t(index)]);
  if (SagaMapIconMono* icon = view.Icon()) {
    chunkLoaded_(*icon);
    if (isUncovered_) icon->Celebrate();
  }
}

// Listeners get the icon before CleanUp, while the row is still set up.
void SagaMapChunkListAdapter::Release(Object& row) {
  auto& view = need<SingleSagaMapChunkUI>(row);
  if (SagaMapIconMono* icon = view.Icon()) chunkReleased_(*icon);
  view.CleanUp();
}

// Scrolling

int SagaMapChunkListAdapter::IndexOf(const std::string& world) const {
  auto found = std::ranges::find(data_, world, &SagaMapChunkAccessor::WorldIdentifier);
  return found == data_.end() ? -1 : int(found - data_.begin());
}

void SagaMapChunkListAdapter::Centre(int index) {
  const int lowest = List().count() - 1;
  // A -1 from IndexOf thus leads to the lowest chunk.
  if (index < 0) index = lowest;
  List().jumpTo(index, {index == lowest ? lowestHouse_ : 0.5f, housePivot_});
}

// Unlike Centre it passes the index on as it is, so a -1 has to be dealt with before.
void SagaMapChunkListAdapter::GlideTo(int index, float duration) {
  List().scrollToItem(index, duration, {0.5f, housePivot_});
}

}  // namespace ladle::world::inline ui
