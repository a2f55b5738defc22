#pragma once
#include <functional>
#include <string>
#include <vector>

#include <glm/vec4.hpp>

#include "engine/ui/scroller.hpp"
#include "kernel/injection/injectable.hpp"

namespace ladle {

class Prefabs;

/// A column of as many items as you like, each with its own height, of which only those in sight have a row. A row that
/// leaves shows another item next. Rows are called by their items' numbers.
///
///   list.setRows({.bind = [](Object& row, int item) { need<ProductRow>(row).Show(item); }});
///   list.setItems(int(products_.size()));
class RecyclingList final : public Scroller {
 public:
  RecyclingList() : Scroller(false, true) {}

  struct Rows {
    /// Makes one more row below the list's object; without this they come from the prefab that the data names.
    std::function<Object&(Object& list)> make{};
    /// Fills a row with an item: a new one, or the same again after refresh() and setItems().
    std::function<void(Object& row, int item)> bind{};
    /// The row goes out of sight, and next shows something else or is hidden. After setItems() the item it had may be
    /// gone already.
    std::function<void(Object& row, int item)> release{};
  };
  void setRows(Rows rows);
  /// Makes rows in advance, hidden, until there are so many.
  void prepare(int rows);

  /// Other items, also while it scrolls: it stays where it is and goes on as fast, as far as there is content.
  void setItems(std::vector<float> heights);
  void setItems(int count) { setItems(std::vector<float>(std::size_t(count), height_)); }
  void setHeight(int item, float height);
  int count() const { return int(heights_.size()); }
  /// Binds rows in sight again.
  void refresh();
  void refresh(int item);

  /// None while the item is out of sight.
  Object* row(int item) const;
  /// Those in sight, from the top.
  std::vector<int> itemsInSight() const;

  /// Where an item is to stand: its own point `pivot` at the window's point `at`, both shares from the top down.
  struct Spot {
    float at = 0, pivot = 0;
  };
  void jumpTo(int item, Spot spot = {0, 0});
  /// Items that change their heights on the way are reached all the same.
  Tween scrollToItem(int item, double seconds, Spot spot = {0, 0});

  glm::vec2 offset() const override { return {0, offset_}; }

 private:
  DESCRIBED(RecyclingList);
  struct Row {
    int item;
    Ref<Object> object;
  };
  void move(glm::vec2 offset) override;
  glm::vec2 contentSize() const override;
  void lateUpdate() override;
  float offsetOf(int item, Spot spot) const;
  int itemsAbove(float place) const;
  void measure();
  void arrange();
  void recycle(int first, int end);
  void fill(int first, int end);
  void place(const Row& row);
  Object* makeRow();
  void tell(const std::function<void(Object&, int)>& what, Row row, const char* doing) const;

  std::string row_;
  float height_ = 170, spacing_ = 14, preload_ = 0;  // preload: how far beyond the window rows are there already
  glm::vec4 padding_{0, 0, 0, 0};                    // left, bottom, right, top
  Prefabs* prefabs_ = nullptr;
  Rows rows_;
  std::vector<float> heights_, starts_{0};  // starts: one more than there are items
  std::vector<Row> shown_;                  // from the top
  std::vector<Ref<Object>> spare_;
  float offset_ = 0, window_ = 0;
  bool isArranging_ = false, isStale_ = false;
  WANTS(RecyclingList, maybe(prefabs_));
};

}  // namespace ladle
