#pragma once
#include <string>

#include "engine/scene/component.hpp"
#include "foundation/audio/forward.hpp"
#include "kernel/describe.hpp"

namespace ladle::zeph::inline audio {

/// Keeps one collection loaded for a part of its object's life.
class AudioCollectionRequester final : public Component {
 public:
  enum class Lifecycle { AwakeDestroy, StartDestroy, EnableDisable };
  friend ENUM(Lifecycle, AwakeDestroy, StartDestroy, EnableDisable);

  INJECT(AudioCollectionRequester, (IAudioLoader * audioLoader));

 private:
  DESCRIBED(AudioCollectionRequester);
  void created() override { LoadIf(Lifecycle::AwakeDestroy); }
  void started() override { LoadIf(Lifecycle::StartDestroy); }
  void enabled() override { LoadIf(Lifecycle::EnableDisable); }
  void disabled() override;
  void destroyed() override { Release(); }
  void LoadIf(Lifecycle lifecycle);
  void Release();

  std::string collectionName_;
  Lifecycle lifecycle_ = Lifecycle::AwakeDestroy;
  Ref<IAudioLoader> audioLoader_;
  bool isHolding_ = false;
};

}  // namespace ladle::zeph::inline audio
