#pragma once
#include <string>

#include "foundation/scenes/registrator.hpp"
#include "game/decoration/ui/forward.hpp"
#include "game/economy/decoration/skin_cluster.hpp"
#include "game/presentation/widgets/floating_text.hpp"

namespace ladle::world {
class IClosingWorld;
}

namespace ladle::world::inline ui {

/// What a cell asks of its footer.
class ISkinChooser {
 public:
  virtual ~ISkinChooser() = default;
  virtual void TryOn(int skinIndex) = 0;
  /// False when the player cannot pay.
  virtual bool Buy(int skinIndex) = 0;
  virtual void Wear(int skinIndex) = 0;
};

/// A skin in the footer: its picture, its price, and a button to buy or to select it. Tutorials know it as "Skin ID".
class DecorationSingleItemUI final : public Component,
                                     public zeph::IRegistryIdentityProvider,
                                     public zeph::IDynamicRegistryIdentityProvider {
 public:
  /// It follows the balance for as long as the answer is kept. It must lie below its footer.
  [[nodiscard]] Subscription Initialize(const SkinData& skin, int skinIndex, ISkinChooser& footer);
  /// Which skin the spot wears, and which the player has tapped last.
  void SyncButtonStates(int wornIndex, int tappedIndex);

  // Its buttons
  void SelectItem();
  void TryUnlockSkin();
  void ChangeSkin();

  Task<std::string> GetIdentifier(CancelToken token) override;
  std::string GetIdentifier() override { return skinID_.empty() ? "" : "Skin " + skinID_; }

 private:
  DESCRIBED(DecorationSingleItemUI);
  void ShowPrice();
  void ShowBalance();
  bool IsTooLate() const;
  void FloatMessage(const std::string& key);

  Ref<ImageView> decorationIcon_;
  Ref<Label> nameText_, priceText_, unlockText_;
  Ref<Object> unlockCurrencyIcon_;
  Ref<Object> unlockButton_, selectButton_, wornButton_, gift_;  // one at a time
  Ref<Object> wornBackground_, tappedBackground_, tick_;
  Ref<FloatingText> message_;
  std::string freeKey_, giftOnlyKey_, giftedKey_;
  Colour tooDearColour_;

  DecorationAccessor* decorations_ = nullptr;
  const IClosingWorld* world_ = nullptr;
  ISkinChooser* footer_ = nullptr;
  std::string skinID_;
  int skinIndex_ = 0;
  WANTS(DecorationSingleItemUI, decorations_, maybe(world_));
};

}  // namespace ladle::world::inline ui
