#include "app/host/warm_up.hpp"

#include <algorithm>
#include <set>

#include "app/host/host.hpp"
#include "engine/paint/fonts.hpp"
#include "engine/paint/sprite_atlas.hpp"
#include "engine/scene/object.hpp"
#include "engine/ui/graphics/image_view.hpp"
#include "engine/ui/graphics/scene_pictures.hpp"
#include "game/universe/world_manager.hpp"
#include "kernel/utf8.hpp"

namespace ladle {

namespace {

void drawLetter(Atlas& atlas, char32_t letter) {
  std::string text;
  utf8::append(text, letter);
  std::vector<Glyph> glyphs;
  atlas.fonts().shape(text, glyphs);
  for (const Glyph& glyph : glyphs)
    if (!atlas.fonts().isColour(glyph.face)) atlas.shape(glyph.face, glyph.shape);
}

}  // namespace

bool WarmUp::step() {
  if (Circumstances current = now(); current != plannedFor_) {
    plannedFor_ = std::move(current);
    steps_.clear();
    if (plannedFor_.world) {  // before that, the bundles with the pictures may be missing
      planIcons();
      planPictures();
    }
    planLetters();
    return true;
  }
  constexpr std::size_t sideBySide = 8;  // what other threads read meanwhile
  for (std::size_t i = 0; i < std::min(sideBySide, steps_.size()); ++i) {
    if (!steps_[i]()) continue;
    steps_.erase(steps_.begin() + std::ptrdiff_t(i));
    return true;
  }
  return false;
}

WarmUp::Circumstances WarmUp::now() const {
  return {host_.content().version(), host_.atlas().fonts().revision(),
          host_.container().get<StringTables>().locale().code, host_.activeWorld()};
}

/// Those of numbers and names, the signs between them, and all that the texts of the language have.
void WarmUp::planLetters() {
  auto plan = [this](char32_t letter) {
    steps_.push_back([this, letter] {
      drawLetter(host_.atlas(), letter);
      return true;
    });
  };
  for (char32_t letter = '!'; letter <= '~'; ++letter) plan(letter);
  for (char32_t sign : std::u32string_view(U"×→")) plan(sign);
  for (const std::string& address : host_.content().list("texts/" + plannedFor_.locale + "/"))
    steps_.push_back([this, plan, address] {
      const std::string texts = host_.content().text(address).value_or("");
      std::set<char32_t> letters;
      for (std::size_t at = 0; at < texts.size();)
        if (char32_t letter = utf8::next(texts, at); letter > '~' && letters.insert(letter).second) plan(letter);
      return true;
    });
}

void WarmUp::planIcons() {
  auto plan = [this](const std::string& name) {
    steps_.push_back([&icons = host_.icons(), name] {
      if (!icons.isReady(name)) return false;
      icons.find(name);
      return true;
    });
  };
  for (const std::string& name : host_.icons().names())
    if (!name.ends_with(']')) plan(name);  // the others come in bundles, which may have gone
  for (const std::string& address : host_.content().list("icons/"))
    if (const JsonNode* list = host_.content().document(address))
      for (auto& sprite : SpriteAtlas(host_.icons(), std::filesystem::path(address).stem(), *list).sprites())
        plan(sprite->name);
}

/// Those that a screen chooses when it opens cannot be known now.
void WarmUp::planPictures() {
  for (auto& scene : host_.stage().scenes()) scene->part<ScenePictures>().readAside();
  for (Ref<ImageView> view : host_.activeWorld()->WorldScene().getAll<ImageView>())
    if (view->lacksItsPicture()) steps_.push_back([view] { return !view || view->takePicture(); });
}

}  // namespace ladle
