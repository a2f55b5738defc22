// The game's own tracks for timelines. Each weighs the clips that overlap at the moment.
#include <optional>

#include "engine/timeline/timeline.hpp"
#include "engine/view/material.hpp"
#include "engine/view/mesh_view.hpp"
#include "engine/world/sound_emitter.hpp"

namespace ladle::world::inline sequencing {

struct VolumeAsset : TimelineClip {
  float volume = 1;
  DESCRIBED(VolumeAsset);
};
FIELDS_OF(VolumeAsset, TimelineClip, volume)

/// Fades a SoundEmitter, which is silent between the clips.
struct VolumeTrack final : TimelineTrack {
  std::vector<VolumeAsset> clips;

  Mixer createMixer(Object& bound) const override {
    return [this, &bound](float time) {
      float volume = 0;
      for (const VolumeAsset& clip : clips) volume += clip.weightAt(time) * clip.volume;
      if (auto* emitter = bound.get<SoundEmitter>()) emitter->source().setVolume(volume);
    };
  }
  void afterRead() { crossOverlaps(clips); }
  DESCRIBED(VolumeTrack);
};
FIELDS_OF(VolumeTrack, TimelineTrack, clips)

struct MaterialAsset : TimelineClip {
  std::vector<Colour> material;
  DESCRIBED(MaterialAsset);
};
FIELDS_OF(MaterialAsset, TimelineClip, material)

/// Swaps the tints of a MeshView. Between the clips it has none, and shows its mesh's own.
struct MaterialTrack final : TimelineTrack {
  std::vector<MaterialAsset> clips;

  Mixer createMixer(Object& bound) const override {
    return [this, &bound](float time) {
      const MaterialAsset* clip = heaviestAt(clips, time);
      if (auto* view = bound.get<MeshView>()) view->setTints(clip ? clip->material : std::vector<Colour>());
    };
  }
  void afterRead() { crossOverlaps(clips); }
  DESCRIBED(MaterialTrack);
};
FIELDS_OF(MaterialTrack, TimelineTrack, clips)

struct DiscoAsset : TimelineClip {
  Colour tint;
  float whiteStrength = 1, lightStrength = 1;
  std::optional<int> textureOverride;  // the number of one of the surface's patterns
  DESCRIBED(DiscoAsset);
};
FIELDS_OF(DiscoAsset, TimelineClip, tint, whiteStrength, lightStrength, textureOverride)

/// Lights a dance floor: a MeshView whose "valueNames" are "_WhiteStrength", "_Strength" and, if it has patterns,
/// "_MainTex". Between the clips it looks as it did when the timeline began.
struct DiscoTrack final : TimelineTrack {
  std::vector<DiscoAsset> clips;

  Mixer createMixer(Object& bound) const override {
    Ref<MeshView> view = bound.get<MeshView>();
    if (!view) return {};
    return [this, view, tints = view->tints(), values = view->values()](float time) {
      if (!view) return;
      view->setTints(tints);
      view->setValues(values);
      if (heaviestAt(clips, time)) Light(Material(*view), time);
    };
  }
  void Light(Material material, float time) const {
    glm::vec4 tint(0);
    float white = 0, light = 0;
    for (const DiscoAsset& clip : clips) {
      float weight = clip.weightAt(time);
      tint += weight * glm::vec4(clip.tint.r, clip.tint.g, clip.tint.b, clip.tint.a);
      white += weight * clip.whiteStrength;
      light += weight * clip.lightStrength;
    }
    material.setColour("_Tint", {tint.x, tint.y, tint.z, tint.w});
    material.setNumber("_WhiteStrength", white);
    material.setNumber("_Strength", light);
    if (auto* clip = heaviestAt(clips, time, [](auto& one) { return one.textureOverride.has_value(); }))
      material.setNumber("_MainTex", float(*clip->textureOverride));
  }
  void afterRead() { crossOverlaps(clips); }
  DESCRIBED(DiscoTrack);
};
FIELDS_OF(DiscoTrack, TimelineTrack, clips)

}  // namespace ladle::world::inline sequencing
