#include "app/game/typing.hpp"

#include <optional>
#include <tuple>

#include <SDL.h>

#include "engine/gpu/window.hpp"
#include "engine/input/keyboard.hpp"

namespace ladle {
namespace {

/// Whether keys command something instead of typing. With Alt, some keyboards write their third letters.
bool isCommand(int held) {
  return (held & (KMOD_CTRL | KMOD_GUI)) && !(held & KMOD_ALT);
}

std::optional<Key> keyOf(const SDL_Keysym& pressed) {
  constexpr std::pair<SDL_Keycode, Key> plain[] = {
      {SDLK_LEFT, Key::Left},           {SDLK_RIGHT, Key::Right},   {SDLK_UP, Key::Up},
      {SDLK_DOWN, Key::Down},           {SDLK_HOME, Key::Home},     {SDLK_END, Key::End},
      {SDLK_BACKSPACE, Key::Backspace}, {SDLK_DELETE, Key::Delete}, {SDLK_RETURN, Key::Enter},
      {SDLK_KP_ENTER, Key::Enter},      {SDLK_ESCAPE, Key::Escape}, {SDLK_AC_BACK, Key::Escape}};
  constexpr std::tuple<SDL_Keycode, SDL_Scancode, Key> withControl[] = {{SDLK_a, SDL_SCANCODE_A, Key::SelectAll},
                                                                        {SDLK_c, SDL_SCANCODE_C, Key::Copy},
                                                                        {SDLK_x, SDL_SCANCODE_X, Key::Cut},
                                                                        {SDLK_v, SDL_SCANCODE_V, Key::Paste}};
  for (auto [code, key] : plain)
    if (code == pressed.sym) return key;
  if (!isCommand(pressed.mod)) return {};
  const bool isLatin = pressed.sym >= SDLK_a && pressed.sym <= SDLK_z;  // on other keyboards the key's place counts
  for (auto [letter, place, key] : withControl)
    if (isLatin ? letter == pressed.sym : place == pressed.scancode) return key;
  return {};
}

}  // namespace

Typing::Typing(Keyboard& keyboard, Window& window) : keyboard_(keyboard), window_(window) {
  SDL_SetHint(SDL_HINT_IME_SUPPORT_EXTENDED_TEXT, "1");  // or else a composition ends after ten Japanese characters
  SDL_StopTextInput();
}

bool Typing::hear(const SDL_Event& event) {
  TypingTarget* target = keyboard_.target();
  if (event.type == SDL_TEXTEDITING_EXT) {
    if (target) target->composed(event.editExt.text);
    SDL_free(event.editExt.text);
    return true;
  }
  if (event.type == SDL_KEYDOWN || event.type == SDL_KEYUP) held_ = event.key.keysym.mod;
  if (!target) return false;
  switch (event.type) {
    case SDL_TEXTINPUT:
      if (!isCommand(held_)) target->typed(event.text.text);  // some keyboards write a letter all the same
      return true;
    case SDL_TEXTEDITING:
      target->composed(event.edit.text);
      return true;
    case SDL_KEYDOWN:
      if (auto key = keyOf(event.key.keysym))
        target->keyPressed(*key, event.key.keysym.mod & KMOD_SHIFT ? Shift::Down : Shift::Up);
      return true;
  }
  return false;
}

void Typing::follow() {
  const TypingTarget* target = keyboard_.target();
  if (target != served_) {
    served_ = target;
    SDL_StopTextInput();
    if (target) SDL_StartTextInput();
  }
  if (!target) return;
  const glm::vec2 caret = target->caretPixel();
  const float density = window_.density();
  const SDL_Rect place{int(caret.x / density), int((float(window_.target().size.y) - caret.y) / density), 1, 1};
  if (place.x != x_ || place.y != y_) SDL_SetTextInputRect(&place);
  x_ = place.x;
  y_ = place.y;
}

}  // namespace ladle
