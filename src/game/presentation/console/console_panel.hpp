#pragma once
#include <string>
#include <vector>

#include "engine/forward.hpp"
#include "engine/scene/component.hpp"
#include "engine/scene/object.hpp"
#include "game/presentation/canvases/canvas_base.hpp"
#include "kernel/describe.hpp"

namespace ladle::world {
class GameConsole;
}

namespace ladle::world::inline ui {

/// The developer console in the window: lines ready to be run by a tap. Players' builds have none.
class ConsolePanel final : public UICanvasBase<> {
 public:
  INJECT(ConsolePanel, (GameConsole * console));
  void Toggle();

 private:
  DESCRIBED(ConsolePanel);
  void OnAwake() override;
  void Run(const std::string& line);

  std::vector<std::string> lines_;
  Ref<Slide> slide_;
  Ref<RecyclingList> list_;
  Ref<Label> answer_;
  GameConsole* console_ = nullptr;
};

class ConsoleRow final : public Component {
 public:
  void Show(const std::string& line, std::function<void()> run);
  void Run() { run_(); }

 private:
  DESCRIBED(ConsoleRow);
  Ref<Label> text_;
  std::function<void()> run_;
};

}  // namespace ladle::world::inline ui
