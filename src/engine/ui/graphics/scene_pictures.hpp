#pragma once
#include <map>
#include <memory>
#include <string>

#include "kernel/task.hpp"

namespace ladle {

class Scene;
class Sheet;

/// The pictures that the views of a scene show, each read once and freed with the last view that shows it.
class ScenePictures : public Lifetime {
 public:
  explicit ScenePictures(Scene& scene) : scene_(scene) {}

  /// Throws when the picture cannot be read.
  std::shared_ptr<Sheet> get(const std::string& address);
  /// Whether to get() it in this frame. If not, another thread is reading it.
  bool isReady(const std::string& address);
  /// For a window, where a picture had better come a frame late than hold the frame up.
  void readAside() { readsAside_ = true; }

 private:
  struct Entry {
    std::weak_ptr<Sheet> shown;
    std::shared_ptr<Sheet> arrived;  // until a view takes it, or none has for a second
    bool isOnItsWay = false, hasFailed = false;
  };
  Task<> read(std::string address);

  Scene& scene_;
  std::map<std::string, Entry> entries_;
  bool readsAside_ = false;
};

}  // namespace ladle
