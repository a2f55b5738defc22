#pragma once
#include <string>

/// What a world lends to those who run its tutorials.
namespace ladle::world::inline tutorials {

/// Notes what the player has done.
class ITutorialDataAccess {
 public:
  virtual ~ITutorialDataAccess() = default;
  virtual void SetTutorialComplete(const std::string& tutorialId) = 0;
  virtual void SetTutorialAttempted(const std::string& tutorialId) = 0;
  virtual bool IsTutorialAttempted(const std::string& tutorialId) = 0;
  virtual bool IsTutorialCompleted(const std::string& tutorialId) = 0;
};

/// Reports how far he has got. Parameters are gathered for the next event.
class ITutorialAnalyticsAdapter {
 public:
  virtual ~ITutorialAnalyticsAdapter() = default;
  virtual void SendAnalyticsEvent(const std::string& key) = 0;
  virtual void AddParameter(const std::string& key, const std::string& value) = 0;
  virtual void AddParameter(const std::string& key, int value) = 0;
  virtual void AddParameter(const std::string& key, double value) = 0;
};

}  // namespace ladle::world::inline tutorials
