#include <iterator>
#include <sstream>

#include "engine/controls/text_field.hpp"
#include "engine/paint/markup.hpp"
#include "engine/ui/graphics/label.hpp"
#include "game/world_core/console/game_console.hpp"
#include "kernel/class.hpp"
#include "kernel/console.hpp"
#include "kernel/text.hpp"

namespace ladle::world::inline ui {

/// Runs what is typed as an operation of the console. It hides in builds that have none.
class ConsoleLine final : public Component {
 public:
  void Run() {
    std::istringstream words(line_->text());
    try {
      auto told = console_->Run({std::istream_iterator<std::string>(words), {}});
      answer_->setText(told.empty() ? "done" : withoutMarkup(join(told, "\n")));
    } catch (const std::exception&) {
      answer_->setText(withoutMarkup(console::describe(std::current_exception())));
    }
  }

 private:
  DESCRIBED(ConsoleLine);
  void started() override { object().setActive(console_); }

  Ref<TextField> line_;
  Ref<Label> answer_;
  GameConsole* console_ = nullptr;
  WANTS(ConsoleLine, maybe(console_));
};

FIELDS(ConsoleLine, line_, answer_)
METHODS(ConsoleLine, Run)

}  // namespace ladle::world::inline ui
