/*
 * Puts one widget at a time on an open popup of a running game and checks what the player would
 * see. Shown builds the screen around a prefab text, opens it and hands out the component under
 * test. The tests then call its methods or tap it, let game time run and read texts, faces and
 * positions back.
 */
#include <gmock/gmock.h>

#include "engine/device/string_tables.hpp"
#include "engine/ui/button.hpp"
#include "engine/ui/graphic.hpp"
#include "engine/ui/graphics/image_view.hpp"
#include "engine/ui/graphics/label.hpp"
#include "engine/ui/rectangle.hpp"
#include "game/economy/accessors/product_accessor.hpp"
#include "game/presentation/screens_game.hpp"
#include "game/presentation/widgets/fill_bar.hpp"
#include "game/presentation/widgets/mini_popup.hpp"
#include "game/presentation/widgets/money_button.hpp"
#include "game/presentation/widgets/purchase_widgets.hpp"
#include "game/presentation/widgets/rewarded_ad_button.hpp"
#include "game/presentation/widgets/two_sided_rotateable.hpp"
#include "services/online/advertisements.hpp"

namespace ladle::world {
namespace {

/// An open popup with one thing on it, called It.
template <class T>
struct Shown : ScreensGame {
  explicit Shown(const std::string& prefab)
      : ScreensGame({{"Leaderboard",
                      Framed("popup", R"("PlainScreen": {})", R"("Panel": {"children": {"It": )" + prefab + "}}")}}) {
    Tap("Ranks");
  }
  // Looks the component up afresh on each use, so it still holds after a Restart. It takes the
  // first T found on the screen.
  T* operator->() { return &On<T>("Leaderboard"); }
  Box::Style Face() { return On<T>("Leaderboard").object().template get<Box>()->style(); }
};

TEST(MoneyButton, ShowsThePriceAndTheMeans) {
  Shown<MoneyButton> button(R"({"extends": "screens/parts/money-button.json"})");
  // The first number is shown as it is, 3800 as 3.8k; the 25 is not taken off it. A new game
  // cannot pay that, hence the face TooDear.
  button->SetDiscountPrice(3800, 25, {.canPurchaseWithHC = true});
  EXPECT_EQ(button.Text("It/Price/Text"), "3.8k");
  EXPECT_EQ(button.Face(), Box::Style::TooDear);
  EXPECT_TRUE(button.Shows("It/Gems") && button.Shows("It/Discount") && button.Shows("It/Caption"));
  // A price of 0 must also clear away the gems, discount and caption that the call before had
  // switched on.
  button->SetPrice(0, {});
  EXPECT_EQ(button.Face(), Box::Style::Buy);
  EXPECT_TRUE(button.Shows("It/Free"));
  EXPECT_FALSE(button.Shows("It/Gems") || button.Shows("It/Discount") || button.Shows("It/Caption") ||
               button.Shows("It/Price"));
  button->ActivateCantUseText("Locked");
  button->ActivateCantUseText("Not Enough Money");
  EXPECT_EQ(button.Text("It/Why"), "Not enough coins");
  button.Do("run 3");
  EXPECT_FALSE(button.Shows("It/Why"));
}

TEST(RewardedAdButton, AsksOnlyWhileOneIsReady) {
  Shown<RewardedAdButton> button(R"({"extends": "screens/parts/rewarded-ad-button.json"})");
  button.Do("run 3");
  int asked = 0;
  Subscription listening = button->RewardedAdClicked().add([&] {
    ++asked;
    button.Get<zeph::IAdManager>().ShowRewardedAd().forget();
  });
  // One ad was got ready in the first 3 seconds, so it can still be asked for though no more come.
  // The direct call follows before that ad is closed and is not counted.
  button.Do(R"(ads {"hasNone": true})");
  button.Do("tap It");
  button->OnButtonClicked();
  EXPECT_EQ(asked, 1);
  button.Do("run 1");
  button.Tap("Top/Close");
  button.Do("tap It");
  EXPECT_EQ(button.Face(), Box::Style::TooDear);
  EXPECT_EQ(button.Text("It/Why"), "Loading…");
  button.Do(R"(ads {"hasNone": false})");
  // Nothing is pressed in these seconds: the button recovers by itself once ads come again, and
  // the refused tap is not made up for, so asked stays 1.
  button.Do("run 20");
  EXPECT_EQ(button.Face(), Box::Style::Buy);
  EXPECT_EQ(asked, 1);
}

TEST(RewardedAdButton, SaysWhenTheNetworkIsMissing) {
  Shown<RewardedAdButton> button(R"({"extends": "screens/parts/rewarded-ad-button.json"})");
  button.Do("at-start network off");
  // The restart lets the command take hold and closes the popup, hence the second tap on Ranks.
  button.Restart();
  button.Tap("Ranks");
  button.Do("tap It");
  EXPECT_THAT(button.Text("It/Why"), testing::HasSubstr("nternet"));
  button.Do("network wifi");
  button.Do("run 70");
  EXPECT_EQ(button.Face(), Box::Style::Buy);
}

TEST(UnlockButton, CannotBePressedOnlyWhereGemsLack) {
  Shown<UnlockButton> button(R"({"extends": "screens/kit/button.json",
    "components": {"UnlockButton": {"costText": "Text"}}})");
  std::string told;
  Subscription available = button->OnAvailableButtonClicked().add([&] { told += "available "; });
  Subscription noMoney = button->OnNoMoneyButtonClicked().add([&] { told += "no money "; });
  // The numbers are the cost and what is owned. With 5 of 9 gems the button is dead and tells
  // nothing; with 5 of 9 coins it can be pressed and tells of no money; with 9 of 9 gems it is
  // available. Three taps thus make two words.
  for (UnlockOffer offer : {UnlockOffer{"HC", "Gem", 9, 5}, {"SC", "Coin", 9, 5}, {"HC", "Gem", 9, 9}}) {
    button->Setup(offer);
    button.Tap("It");
  }
  EXPECT_EQ(told, "no money available ");
}

TEST(MiniPopup, ClosesByItselfUnlessItWasOpenedAgain) {
  Shown<MiniPopup> popup(R"({"components": {"Rectangle": {}, "MiniPopup": {"closeTimer": 3},
    "Animator": {"controller": "animations/sign.json"}}})");
  popup->OnButtonAction();
  popup.Do("run 2");
  // An action on an open popup closes it, and one more opens it with a new timer. The first
  // opening would have run out at 3 seconds, so being open at 4 shows that its timer was dropped;
  // the new one ends at 5.
  popup->OnButtonAction();
  EXPECT_FALSE(popup->IsOpen());
  popup->OnButtonAction();
  popup.Do("run 2");
  EXPECT_TRUE(popup->IsOpen());
  popup.Do("run 2");
  EXPECT_FALSE(popup->IsOpen());
}

TEST(Fitters, SuitCellsShapesAndTextsToTheirRoom) {
  Shown<Rectangle> screen(R"({"components": {"Rectangle": {}}, "children": {
    "Grid": {"components": {"Rectangle": {"size": [330, 300]}, "Grid": {"columns": 3, "spacing": [15, 15], "cell": [9, 9]},
      "DynamicGridLayout": {"ratioMode": "Fixed"}}, "children": {"Cell": {"components": {"Rectangle": {}}}}},
    "Shape": {"components": {"Rectangle": {"size": [300, 10]}, "AspectRatio": {"keeps": "Width"},
      "DynamicAspectRatio": {"referenceResolution": [9, 12], "referenceResolution2": [9, 20], "secondValue": 3}}},
    "Text": {"components": {"Rectangle": {"size": [200, 80]}, "Label": {"text": "1", "size": 50},
      "TMPAutoSizeFixer": {"determiningText": "888888888"}}}}})");
  // Three columns share 330 less two gaps of 15: 300 / 3 = 100. The cell given as 9 by 9 stays
  // square.
  EXPECT_EQ(screen.On<Rectangle>("It/Grid/Cell").size(), glm::vec2(100));
  EXPECT_NEAR(screen.On<Rectangle>("It/Shape").size().y, 150, 0.1);
  EXPECT_EQ(screen.Text("It/Text"), "1");
  // The lone 1 would fit at size 50, but the nine digits of determiningText decide.
  EXPECT_LT(screen.On<Label>("It/Text").fontSize(), 45);
}

TEST(FillBar, ShowsWholePercentAndRunsOverItsTop) {
  Shown<FillBar> bar(R"({"components": {"Rectangle": {}, "Bar": {}, "FillBar": {"slider": ".", "looping": true}}})");
  auto after = [&](const std::string& seconds) {
    bar.Do("run " + seconds);
    return bar->object().get<Bar>()->share();
  };
  bar->SetMaxValue(8);
  bar->SetValue(5);
  // 5 of 8 is 0.625, which is cut to whole percent: 0.62.
  EXPECT_FLOAT_EQ(after("1"), 0.62f);
  bar->SetMaxValue(100);
  bar->SetValue(80, {.forceInstant = true});
  // With looping, a lower value is reached over the top: from 0.8 up to 1, then from 0 to 0.3. The
  // bar covers its whole length in a second, so it stands at 0.9 after 0.1 seconds and at 1.1,
  // shown as 0.1, after 0.3.
  bar->SetValue(30);
  EXPECT_NEAR(after("0.1"), 0.9, 0.02);
  EXPECT_NEAR(after("0.2"), 0.1, 0.03);
  EXPECT_FLOAT_EQ(after("0.3"), 0.3f);
}

TEST(ProgressArea, WritesItsLabelsAtOnceAndLetsItsBarGlide) {
  Shown<ProgressArea> area(R"({"components": {"Rectangle": {}, "Bar": {}, "FillBar": {"slider": "."},
    "ProgressArea": {"fillBar": ".", "previousText": "From", "nextText": "To"}}, "children": {
    "From": {"components": {"Rectangle": {"size": [200, 80]}, "Label": {}}},
    "To": {"components": {"Rectangle": {"size": [200, 80], "position": [300, 0]}, "Label": {}}}}})");
  area->Set(60, "4", "5");
  // At a whole length a second, 0.3 seconds bring the bar to 0.3, while both labels are already
  // written.
  area.Do("run 0.3");
  EXPECT_EQ(area.Text("It/From") + area.Text("It/To"), "45");
  EXPECT_NEAR(area->object().get<Bar>()->share(), 0.3, 0.03);
}

TEST(PurchaseWidgets, ShowWhatIsNeededAndWhatIsWon) {
  Shown<PrerequisiteUI> needed(R"({"components": {"Rectangle": {"size": [300, 100]}, "ImageView": {}, "AssetIcon": {},
    "PrerequisiteUI": {"icon": ".", "tick": "Tick", "cross": "Cross"}}, "children": {"Tick": {}, "Cross": {},
    "Prize": {"active": false, "components": {"Rectangle": {"size": [300, 100]}, "Label": {},
      "RecipeCurrencyRewardElement": {"currencyAmount": "."}}}}})");
  std::map<bool, ProductAccessor*> byOwned;
  // One product of each kind is kept, the last one met. Both keys are then in the map, so
  // byOwned[!isOwned] inserts nothing while the loop walks over it.
  needed.Get<ProductContextAccessor>().ForAllProductAccessors(
      [&](ProductAccessor& one) { byOwned[one.IsUnlocked()] = &one; });
  ASSERT_EQ(byOwned.size(), 2);
  for (auto [isOwned, product] : byOwned) {
    needed->Deactivate();
    needed->Activate(*product);
    needed->Activate(*byOwned[!isOwned]);  // it shows one already
    EXPECT_EQ(needed->object().find("Tick")->isActive(), isOwned);
    EXPECT_EQ(needed->object().find("Cross")->isActive(), !isOwned);
  }
  auto& prize = needed.On<RecipeCurrencyRewardElement>("Prize");
  prize.Activate({"HC", 1500});
  EXPECT_EQ(needed.Text("It/Prize"), "+1.5k HC");
  prize.Deactivate();
  EXPECT_FALSE(needed.Shows("It/Prize"));
}

TEST(ProgressBarClaimTweenHandler, SweepsAgainAndAgainUntilItIsCleared) {
  Shown<ProgressBarClaimTweenHandler> claim(R"({"components": {"Rectangle": {}, "ProgressBarClaimTweenHandler": {
    "claimText": "Text", "highlight": "Light", "highlightStart": "From", "highlightEnd": "To", "highlightAnimDuration": 1}},
    "children": {"Text": {}, "From": {"components": {"Rectangle": {"anchor": [0, 0.5]}}},
      "To": {"components": {"Rectangle": {"anchor": [1, 0.5]}}}, "Light": {"components": {"Rectangle": {}, "CanvasGroup": {}}}}})");
  CanvasGroup& light = claim.On<CanvasGroup>("It/Light");
  auto place = [&] { return Rectangle::of(light.object())->anchorMin().x; };
  claim->AnimateHighlights();
  // A sweep takes 1 second, so 2.5 is the middle of the third one.
  claim.Do("run 2.5");
  EXPECT_NEAR(place(), 0.5, 0.06);
  EXPECT_NEAR(light.alpha(), 0.8, 0.05);
  // Clearing in mid sweep also takes the light back to its start and fades it out.
  claim->ClearHighlightAnim();
  claim.Do("run 0.3");
  EXPECT_EQ(place(), 0);
  EXPECT_EQ(light.alpha(), 0);
  EXPECT_EQ(claim->object().find("Text")->localScale().x, 1);
}

TEST(LocaleSelector, LetsAButtonChooseTheLanguage) {
  Shown<Button> button(R"({"extends": "screens/kit/button.json", "components": {"LocaleSelector": {},
    "Button": {"call": {"target": ".", "method": "SetSelectedLocale", "with": "de"}}}})");
  button.Tap("It");
  EXPECT_EQ(button.Get<StringTables>().locale().code, "de");
}

TEST(TwoSidedRotateable, ShowsTheFaceThatLooksAtThePlayer) {
  Shown<TwoSidedRotateable> card(R"({"components": {"TwoSidedRotateable": {"front": "F", "back": "B"}}, "children": {
    "F": {"components": {"CanvasGroup": {}}}, "B": {"components": {"CanvasGroup": {}}}}})");
  // Turned to its back, the card stands 180 further: 100 becomes 280. Beyond 360 a full circle
  // comes off, so 200 gives 20, while exactly 360 stays, and so does -30 at the front.
  for (auto [turn, face, isFront] :
       {std::tuple(100.f, 280.f, false), {180, 360, false}, {200, 20, false}, {-30, -30, true}}) {
    card->SetRotation(turn);
    EXPECT_EQ(card->GetRotation(), face);
    EXPECT_EQ(card->object().find("F")->get<CanvasGroup>()->alpha() > 0, isFront);
  }
}

}  // namespace
}  // namespace ladle::world
