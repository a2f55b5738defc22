#pragma once
#include <filesystem>
#include <utility>

#include "game/data/session_info.hpp"
#include "kernel/container.hpp"

namespace ladle {

struct ProjectFolders {
  std::filesystem::path data;            // where the player's progress lies
  std::filesystem::path carriedBundles;  // those that came with the program
  std::filesystem::path cloud;           // the cloud's bundles; empty where the content lies loose
};

/// What outlives every session, on top of the engine that the program has bound.
class ProjectInstaller final : public Installer {
 public:
  INJECTED(ProjectInstaller, (ProjectFolders folders, SessionInfoArguments arguments))
      : folders_(std::move(folders)), arguments_(std::move(arguments)) {}
  void Install(Container& container) override;

 private:
  ProjectFolders folders_;
  SessionInfoArguments arguments_;
};

/// What a reload throws away and makes anew.
class SessionInstaller final : public Installer {
 public:
  void Install(Container& container) override;
};

}  // namespace ladle
