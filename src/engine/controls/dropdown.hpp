#pragma once
#include <string>
#include <vector>

#include "engine/scene/call.hpp"
#include "kernel/event.hpp"

namespace ladle {

class Canvas;
class Label;
class Prefabs;
class Rectangle;

/// A choice of one from a list, which unfolds below it. The rows are made at each opening, and named by their number:
/// a row's prefab has a `Button`, a label `Text` and a `Chosen` that is shown on one of them.
class Dropdown final : public Component {
 public:
  static constexpr int none = -1;

  const std::vector<std::string>& options() const { return options_; }
  /// The number that is chosen stays, as far as the list reaches.
  void setOptions(std::vector<std::string> options);

  int value() const { return value_; }
  /// Empty when there is none.
  std::string chosen() const;
  /// Without telling anybody. With `none`, the caption stays as it is.
  void setQuietly(int value);
  Event<int>& changed() { return changed_; }

  void open();
  void close();

 private:
  DESCRIBED(Dropdown);
  void created() override { setQuietly(value_); }
  void disabled() override { close(); }
  void addRow(int index);
  void choose(int index);

  std::vector<std::string> options_;
  int value_ = 0;
  std::string row_;
  int rowsInSight_ = 6;
  Ref<Label> caption_;
  Ref<Canvas> list_;
  Ref<Rectangle> panel_, rows_;
  Call call_;  // with the number

  Prefabs* prefabs_ = nullptr;
  Subscriptions clicks_;
  Event<int> changed_;
  WANTS(Dropdown, prefabs_);
};

}  // namespace ladle
