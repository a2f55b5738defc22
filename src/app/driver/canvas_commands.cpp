// The screens of the world that the player is in.
#include "app/driver/command.hpp"
#include "app/driver/driver.hpp"
#include "game/presentation/canvases/canvas_manager.hpp"
#include "kernel/injection/container.hpp"

namespace ladle {
namespace {

// Goes through the container of the player's world, so it fails with "the player is in no world
// yet" before any screen is listed.
void screens(Driver& driver, Words&, JsonNode& answer) {
  auto& canvases = driver.container().get<world::UICanvasManager>();
  JsonNode list = JsonNode::list();
  for (const std::string& identifier : canvases.Identifiers()) {
    JsonNode screen = JsonNode::object();
    screen.set("id", identifier);
    screen.set("open", canvases.IsCanvasOpen(identifier));
    list.add(std::move(screen));
  }
  answer.set("screens", std::move(list));
}

// The container is fetched before the word is read, so outside a world the complaint is about the
// world, even when the ID is missing too.
void open(Driver& driver, Words& words, JsonNode&) {
  driver.container().get<world::UICanvasManager>().RequestSample(words.next("ID"));
}

const Commands commands{{"screens", "", screens}, {"open", "ID", open}};

}  // namespace
}  // namespace ladle
