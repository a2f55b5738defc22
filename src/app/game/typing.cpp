#include "app/game/typing.hpp"

#include <optional>

#include <SDL.h>

#include "engine/gpu/window.hpp"
#include "engine/input/keyboard.hpp"

namespace ladle {
namespace {

std::optional<Key> keyOf(const SDL_Keysym& pressed) {
  constexpr std::pair<SDL_Keycode, Key> plain[] = {
      {SDLK_LEFT, Key::Left},           {SDLK_RIGHT, Key::Right},   {SDLK_UP, Key::Up},
      {SDLK_DOWN, Key::Down},           {SDLK_HOME, Key::Home},     {SDLK_END, Key::End},
      {SDLK_BACKSPACE, Key::Backspace}, {SDLK_DELETE, Key::Delete}, {SDLK_RETURN, Key::Enter},
      {SDLK_KP_ENTER, Key::Enter},      {SDLK_ESCAPE, Key::Escape}, {SDLK_AC_BACK, Key::Escape}};
  constexpr std::pair<SDL_Keycode, Key> withControl[] = {
      {SDLK_a, Key::SelectAll}, {SDLK_c, Key::Copy}, {SDLK_x, Key::Cut}, {SDLK_v, Key::Paste}};
  for (auto [code, key] : plain)
    if (code == pressed.sym) return key;
  for (auto [code, key] : withControl)
    if (code == pressed.sym && (pressed.mod & (KMOD_CTRL | KMOD_GUI))) return key;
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
  if (!target) return false;
  switch (event.type) {
    case SDL_TEXTINPUT:
      target->typed(event.text.text);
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
