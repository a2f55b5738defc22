/*
 * Keeps one sound going while products follow each other closely. Each OnCut restarts the
 * countdown in StopLater, which stops the sound when no product has come for
 * maxTimeBetweenTwoProducts_. Until then the first product's sound stays, even if later ones are
 * prepared differently.
 */
#include "game/production/lines/pieces/preparation_sounds.hpp"

#include "foundation/audio/zeph_audio_source.hpp"
#include "game/economy/accessors/product_accessor.hpp"
#include "kernel/waits.hpp"

namespace ladle::world {

FIELDS(PreparationSounds, maxTimeBetweenTwoProducts_, productCutAudioSource_, productUnpackAudioSource_,
       productPeelAudioSource_)

void PreparationSounds::OnCut(const ProductAccessor& product) {
  // Puts a fresh source in place, as a token from the cancelled one would end the new countdown at
  // once.
  std::exchange(waiting_, {}).cancel();
  StopLater(waiting_.token()).forget();
  if (playing_) return;
  switch (product.ProductPreparationType()) {
    case ProductPreparationType::Cut:
      playing_ = productCutAudioSource_;
      break;
    case ProductPreparationType::Unpack:
      playing_ = productUnpackAudioSource_;
      break;
    case ProductPreparationType::Peel:
      playing_ = productPeelAudioSource_;
      break;
  }
  if (playing_) playing_->Play().forget();
}

Task<> PreparationSounds::StopLater(CancelToken token) {
  // False when a newer product has cancelled this countdown; the sound then belongs to the next
  // one.
  if (!co_await seconds(maxTimeBetweenTwoProducts_, token).quietly()) co_return;
  if (auto source = std::exchange(playing_, {})) source->DirectStop();
  idle_();
}

}  // namespace ladle::world
