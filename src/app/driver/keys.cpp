/*
 * Finds the objects that commands name by path, and reads the text on them. shownObjects walks the
 * active tree of every scene, parents first, and gives the list that the lookups filter.
 * theOneMeantBy builds on meantBy and turns no match, or several different ones, into a Failure
 * that the user can read.
 */
#include "app/driver/keys.hpp"

#include <algorithm>

#include "app/driver/command.hpp"
#include "app/host/host.hpp"
#include "engine/ui/graphic.hpp"
#include "kernel/text.hpp"

namespace ladle {
namespace {

void collectShown(Object& object, std::vector<Object*>& all, bool isFaded = false) {
  if (!object.isActive() || object.isEnding()) return;
  // A group decides anew for its whole branch: alpha 0 hides it, and a group that ignores those
  // above shows again what a faded parent had hidden. That is why a faded object is skipped but
  // its children are still visited.
  if (auto* group = object.get<CanvasGroup>(); group && group->isActive())
    isFaded = group->alpha() <= 0 || (isFaded && !group->ignoresGroupsAbove());
  if (!isFaded) all.push_back(&object);
  for (auto& child : object.children()) collectShown(*child, all, isFaded);
}

}  // namespace

std::vector<Object*> shownObjects(Host& host) {
  std::vector<Object*> all;
  for (auto& scene : host.stage().scenes())
    for (auto& root : scene->roots()) collectShown(*root, all);
  return all;
}

std::vector<Object*> meantBy(const std::string& key, const std::vector<Object*>& objects) {
  std::vector<Object*> whole, ends;
  for (Object* object : objects) {
    std::string path = object->path();
    if (path == key) whole.push_back(object);
    // The slash makes whole names match: "Menu" finds "hud/Footer/Menu" but not "hud/SubMenu".
    if (path.ends_with("/" + key)) ends.push_back(object);
  }
  return whole.empty() ? ends : whole;
}

Object& theOneMeantBy(const std::string& key, const std::vector<Object*>& objects, const std::string& kind) {
  auto meant = meantBy(key, objects);
  if (meant.empty()) throw Command::Failure("nothing " + kind + " is called \"" + key + '"');
  // Of several with the same path, as the rows of a list have, nothing could be said more exactly.
  if (meant.size() == 1 || meant.front()->path() == key) return *meant.front();
  std::vector<std::string> paths;
  for (Object* object : meant) paths.push_back(object->path());
  throw Command::Failure('"' + key + "\" may be " + join(paths, " or "));
}

std::string textOf(const Object& object) {
  std::string text;
  for (Graphic* graphic : object.getAllBelow<Graphic>(Object::Inactive::Skip)) {
    std::string shown = graphic->shownText();
    if (!shown.empty()) text += (text.empty() ? "" : " ") + shown;
  }
  return text;
}

}  // namespace ladle
