/*
 * Fills a list with one row for each prepared line. When a row is run, its line is split at white
 * space, the words go to the game console, and the answer or the failure is shown below. Inject
 * has to come before OnAwake, because a panel without a console destroys itself there.
 */
#include "game/presentation/console/console_panel.hpp"

#include <iterator>
#include <sstream>

#include "engine/ui/label.hpp"
#include "engine/ui/recycling_list.hpp"
#include "engine/ui/slide.hpp"
#include "game/world_core/console/game_console.hpp"
#include "kernel/class.hpp"
#include "kernel/console.hpp"
#include "kernel/text.hpp"

namespace ladle::world::inline ui {

FIELDS_OF(ConsolePanel, CanvasUI, lines_, slide_, list_, answer_)
METHODS(ConsolePanel, Toggle)
FIELDS(ConsoleRow, text_)
METHODS(ConsoleRow, Run)

void ConsoleRow::Show(const std::string& line, std::function<void()> run) {
  text_->setText(line);
  run_ = std::move(run);
}

void ConsolePanel::Inject(GameConsole* console) {
  console_ = console;
}

void ConsolePanel::OnAwake() {
  if (!console_) return object().destroy();
  auto bind = [this](Object& row, int item) {
    const std::string& line = lines_[std::size_t(item)];
    // The callback keeps a reference into lines_, so that vector must not change while a row is
    // bound.
    row.get<ConsoleRow>()->Show(line, [this, &line] { Run(line); });
  };
  list_->setRows({.make = {}, .bind = bind, .release = {}});
  list_->setItems(int(lines_.size()));
}

void ConsolePanel::Toggle() {
  slide_->isOpen() ? slide_->close() : slide_->open();
}

void ConsolePanel::Run(const std::string& line) {
  std::istringstream stream(line);
  try {
    auto told = console_->Run({std::istream_iterator<std::string>(stream), {}});
    // An operation with nothing to tell still gets a visible answer.
    answer_->setText(told.empty() ? line + ": done" : join(told, "\n"));
  } catch (...) {
    answer_->setText(console::describe(std::current_exception()));
    throw;  // the player would be told, too
  }
}

}  // namespace ladle::world::inline ui
