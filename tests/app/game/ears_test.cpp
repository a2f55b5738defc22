/*
 * Puts SDL events into the queue as a window would and checks what the game's input and keyboard
 * make of them. The fixture builds the window, the Host and then the Ears, which need both. Each
 * call of tell pushes one event, lets the Ears listen and runs a frame, so an event has taken
 * effect before the next one comes.
 */
#include "app/game/ears.hpp"

#include <functional>
#include <optional>

#include <SDL2/SDL.h>
#include <gtest/gtest.h>

#include "app/host/host.hpp"
#include "engine/assets/asset_folders.hpp"
#include "engine/gpu/window.hpp"
#include "engine/input/keyboard.hpp"
#include "kernel/clock.hpp"
#include "support/temporary_folder.hpp"

using namespace ladle;

namespace {

/// A game that hears what a test tells in the window's place.
struct Heard : testing::Test {
  void SetUp() override {
    try {
      window.emplace("test", glm::ivec2{540, 960}, Window::Kind::OffScreen);
    } catch (const std::runtime_error& error) {
      // This leaves SetUp with host and ears still empty. A test skipped here does not run its
      // body, so nothing reaches into them.
      GTEST_SKIP() << error.what();
    }
    Host::Settings settings;
    settings.data = folder.path();
    settings.content = assetFolders();
    host.emplace(std::make_unique<VirtualClock>(), settings);
    ears.emplace(*host, *window);
  }
  void tell(SDL_EventType type, const std::function<void(SDL_Event&)>& fill) {
    SDL_Event event{};
    event.type = type;
    fill(event);
    SDL_PushEvent(&event);
    ears->listen();
    host->frame();
  }

  TemporaryFolder folder;
  std::optional<Window> window;
  std::optional<Host> host;
  std::optional<Ears> ears;
};

struct Typed final : TypingTarget {
  void typed(std::string_view text) override { said += text; }
  void composed(std::string_view) override {}
  void keyPressed(Key pressed, Shift) override { key = pressed; }
  void focusLost() override {}
  glm::vec2 caretPixel() const override { return {0, 0}; }
  std::string said;
  std::optional<Key> key;
};

}  // namespace

TEST_F(Heard, ADragEndsWithTheFocus) {
  auto moveTo = [](int x) { return [x](SDL_Event& event) { event.motion.x = x; }; };
  tell(SDL_MOUSEBUTTONDOWN, [](SDL_Event& event) { event.button.button = SDL_BUTTON_LEFT; });
  tell(SDL_MOUSEMOTION, moveTo(20));
  // The assertion ends the test if there is no touch, because touches()[0] below needs one.
  ASSERT_EQ(host->input().touches().size(), 1u);
  tell(SDL_WINDOWEVENT, [](SDL_Event& event) { event.window.event = SDL_WINDOWEVENT_FOCUS_LOST; });
  EXPECT_EQ(host->input().touches()[0].phase, Touch::Phase::Cancelled);
  // No release of the button was told, yet a further motion must not revive the cancelled drag.
  tell(SDL_MOUSEMOTION, moveTo(40));
  EXPECT_TRUE(host->input().isIdle());
}

TEST_F(Heard, ShortcutsWorkOnEveryKeyboard) {
  constexpr SDL_Keycode cyrillicEs = 0x441, greekPsi = 0x3c8;
  // A Latin letter counts wherever its key sits, so "a" on the place of Q selects all and "q" on
  // the place of A does nothing. A letter of another script counts by its place.
  const struct {
    SDL_Keycode letter;
    SDL_Scancode place;
    std::optional<Key> expected;
  } keys[] = {{SDLK_c, SDL_SCANCODE_C, Key::Copy},    {cyrillicEs, SDL_SCANCODE_C, Key::Copy},
              {greekPsi, SDL_SCANCODE_C, Key::Copy},  {SDLK_a, SDL_SCANCODE_Q, Key::SelectAll},  // French
              {SDLK_q, SDL_SCANCODE_A, std::nullopt}, {SDLK_x, SDL_SCANCODE_B, Key::Cut},        // Dvorak
              {SDLK_q, SDL_SCANCODE_X, std::nullopt}};
  Typed field;
  host->container().get<Keyboard>().focus(field);
  for (auto& [letter, place, expected] : keys) {
    field.key.reset();
    tell(SDL_KEYDOWN, [&](SDL_Event& event) { event.key.keysym = {place, letter, KMOD_LCTRL, 0}; });
    EXPECT_EQ(field.key, expected) << SDL_GetScancodeName(place);
    // Text that arrives while Ctrl is down must not reach the field; it does once the key is up.
    tell(SDL_TEXTINPUT, [](SDL_Event& event) { event.text.text[0] = 'c'; });
    EXPECT_EQ(field.said, "");
  }
  tell(SDL_KEYUP, [](SDL_Event& event) { event.key.keysym.sym = SDLK_LCTRL; });
  tell(SDL_TEXTINPUT, [](SDL_Event& event) { event.text.text[0] = 'c'; });
  EXPECT_EQ(field.said, "c");
  // The field is a local and dies before the fixture's Host, so the keyboard has to let go of it
  // here.
  host->container().get<Keyboard>().release(field);
}
