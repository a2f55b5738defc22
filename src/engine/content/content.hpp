#pragma once
#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <typeindex>
#include <vector>

#include "kernel/describe.hpp"
#include "kernel/json.hpp"

namespace ladle {

/// Whether a path from outside may be used below a folder: it never leads out of it.
bool isInnerPath(const std::filesystem::path& path);

/// Any object of a document may begin with all that another file has, and lay its own members over that as mergeJson()
/// does: {"$extends": "data/common/ec.json", "trucks": {"incomeCoeff": 0.2}}
constexpr std::string_view jsonExtends = "$extends";

/// The game's content by its address: the file's path below the content folders, "animations/cook.json". What is wrong
/// with it is logged with file and line, and the game goes on without it.
class Content {
 public:
  /// Looks through the folders in this order; see assetFolders().
  explicit Content(std::vector<std::filesystem::path> folders = {});

  /// Adds a folder behind the others, or takes it away again. Documents from before are read anew.
  void mount(std::filesystem::path folder);
  void unmount(const std::filesystem::path& folder);
  /// Changes with each of these, for those who keep what they made of the content.
  int version() const { return version_; }

  /// Where the file lies; empty when there is none.
  std::filesystem::path file(std::string_view address) const;
  std::optional<std::string> text(std::string_view address) const;
  /// With all that it extends. Parsed once and kept until folders change; nullptr when there is no sound document.
  const JsonNode* document(std::string_view address);
  /// Addresses below a folder that end so, in order.
  std::vector<std::string> list(std::string_view folder, std::string_view ending = ".json") const;

  /// A described record read from its file, shared by all who use it and freed after the last. Where the type has
  /// `std::vector<std::string> prepare()`, that is called once it is filled in, and answers what does not fit together.
  /// nullptr when there is no such document.
  template <class T>
  std::shared_ptr<const T> get(std::string_view address) {
    return std::static_pointer_cast<const T>(get(address, typeid(T), [](const JsonNode& node, JsonProblems& problems) {
      auto record = std::make_shared<T>();
      problems = fromJson(*record, node, JsonReading{JsonReading::Unknown::Report, {}});
      if constexpr (requires { record->prepare(); })
        for (std::string& problem : record->prepare()) problems.push_back(node.place() + ": " + problem);
      return std::shared_ptr<const void>(record);
    }));
  }

  /// Logs a line, but each only once.
  void complain(const std::string& line);

 private:
  void extend(JsonNode& node);
  using Maker = std::shared_ptr<const void> (*)(const JsonNode&, JsonProblems&);
  std::shared_ptr<const void> get(std::string_view address, const std::type_info& type, Maker make);

  std::vector<std::filesystem::path> folders_;
  std::map<std::string, std::unique_ptr<JsonNode>, std::less<>> documents_;
  std::map<std::pair<std::string, std::type_index>, std::weak_ptr<const void>> records_;
  std::vector<std::string> told_;
  int version_ = 0;
};

}  // namespace ladle
