#pragma once
#include <filesystem>
#include <utility>

#include "game/data/session_info.hpp"
#include "game/startup/session.hpp"
#include "kernel/injection/container.hpp"

namespace ladle {

struct ProjectFolders {
  std::filesystem::path data;            // where the player's progress lies
  std::filesystem::path carriedBundles;  // those that came with the program
  std::filesystem::path cloud;           // the cloud's bundles; empty where the content lies loose
  std::filesystem::path sharedCloud;     // accounts and their documents; empty where they lie among the data
};

/// What outlives every session, on top of the engine that the program has bound.
class ProjectInstaller final : public Installer {
 public:
  static constexpr const char* bootScene = "boot/scene.json";

  INJECTED(ProjectInstaller, (ProjectFolders folders, SessionInfoArguments arguments))
      : folders_(std::move(folders)), arguments_(std::move(arguments)) {}
  void Install(Container& container) override;

 private:
  ProjectFolders folders_;
  SessionInfoArguments arguments_;
};

/// For the project's container, which must have the stage and be given the session as its BootScene and as itself.
Owned<Session> MakeSession(Container& project);

}  // namespace ladle
