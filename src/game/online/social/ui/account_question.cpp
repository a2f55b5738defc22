/*
 * Puts a popup before the player that compares two account standings, and turns what he does with
 * it into a yes or no. MayReplace builds the popup from a prefab, hands both standings to the
 * screen's Ask and keeps the popup alive until that has ended. The button's Replace and the
 * frame's dismissal both end in Answer, which completes the one completion that Ask waits for. A
 * screen serves a single question, since nothing resets its answer.
 */
#include "engine/prefab/prefabs.hpp"
#include "engine/scene/need.hpp"
#include "engine/scene/object.hpp"
#include "engine/scene/scene_installer.hpp"
#include "engine/scene/stage.hpp"
#include "engine/ui/frame.hpp"
#include "engine/ui/graphics/label.hpp"
#include "game/online/social/account_linking.hpp"
#include "kernel/class.hpp"
#include "kernel/completion.hpp"
#include "kernel/text.hpp"

namespace ladle::world::inline ui {

/// One of the two restaurants between which he chooses.
class AccountStandingCard final : public Component {
 public:
  // An empty world name marks an account without a restaurant yet: the card then shows the opening
  // part instead of the balances. Otherwise the name completes a key of the content table.
  void Show(const AccountStanding& standing) {
    const bool isNew = standing.world.empty();
    world_->setKey(isNew ? "Common/accountNew" : "Universal Content Table/" + standing.world);
    level_->setArguments({{"0", toText(standing.level)}});
    balances_->setActive(!isNew);
    opening_->setActive(isNew);
    coins_->setText(standing.coins.GetReadableName());
    gems_->setText(standing.gems.GetReadableName());
    guests_->setText(standing.guests.GetReadableName());
  }

 private:
  DESCRIBED(AccountStandingCard);
  Ref<Label> world_, level_, coins_, gems_, guests_;
  Ref<Object> balances_, opening_;
};

class AccountQuestionScreen final : public Component {
 public:
  void Replace() { Answer(true); }

  /// Ends when the popup has gone. Whoever dismisses it keeps what he has.
  Task<bool> Ask(AccountStanding here, AccountStanding there, IAccountQuestion::Parting parting) {
    here_->Show(here);
    there_->Show(there);
    // Only the other account decides the wording: with no world there he would begin anew,
    // otherwise he would replace what he has.
    question_->setKey(there.world.empty() ? "Common/accountBeginAsk" : "Common/accountReplaceAsk");
    warning_->setKey(WarningOf(parting));
    using enum IAccountQuestion::Parting;
    // Both partings that cost him something are coloured as a warning, also the one that spares
    // his purchases.
    const bool isLoss = parting == ForGood || parting == ForGoodButPurchases;
    warning_->setColour(Colour::parse(isLoss ? "#B8352F" : "#7A5563"));
    listening_ = frame_->dismissed().add([this] { Answer(false); });
    const bool mayReplace = co_await answer_;
    // The answer is already fixed here, so a dismissal that the closing itself may report changes
    // nothing.
    co_await frame_->close();
    co_return mayReplace;
  }

 private:
  DESCRIBED(AccountQuestionScreen);
  static const char* WarningOf(IAccountQuestion::Parting parting) {
    using enum IAccountQuestion::Parting;
    if (parting == MayReturn) return "Common/accountKept";
    if (parting == NothingLost) return "Common/accountNothingLost";
    return parting == ForGood ? "Common/accountLost" : "Common/accountLostButPurchases";
  }
  // The first answer wins. Without the flag, a dismissal after Replace would complete the
  // completion a second time.
  void Answer(bool mayReplace) {
    if (!std::exchange(isAnswered_, true)) answer_.set(bool(mayReplace));
  }

  Ref<Frame> frame_;
  Ref<AccountStandingCard> here_, there_;
  Ref<Label> question_, warning_;
  Completion<bool> answer_;
  bool isAnswered_ = false;
  Subscription listening_;
};

/// Lies over whatever screen he signs in on.
class AccountQuestion final : public IAccountQuestion, public Lifetime {
 public:
  INJECTED(AccountQuestion, (Prefabs & prefabs, Stage& stage)) : prefabs_(prefabs), stage_(stage) {}

  Task<bool> MayReplace(AccountStanding here, AccountStanding there, Parting parting) override {
    // Destroys the popup however the coroutine ends, also when Ask throws. The reference is tested
    // because the object may have gone before.
    struct Shown {
      Ref<Object> screen;
      ~Shown() {
        if (screen) screen->destroy();
      }
    } shown{prefabs_.make(
        parting == Parting::NothingLost ? "screens/accounts/replace-new.json" : "screens/accounts/replace.json",
        stage_.lasting())};
    // Awaited here rather than passed on as a task: `shown` has to outlive the question, or the
    // screen would be destroyed while it is still being asked.
    co_return co_await need<AccountQuestionScreen>(*shown.screen).Ask(std::move(here), std::move(there), parting);
  }

 private:
  Prefabs& prefabs_;
  Stage& stage_;
};

class AccountQuestionInstaller final : public SceneInstaller {
 public:
  void Install(Container& container) override { container.bind<AccountQuestion>().as<IAccountQuestion>(); }

 private:
  DESCRIBED(AccountQuestionInstaller);
};

FIELDS(AccountStandingCard, world_, level_, coins_, gems_, guests_, balances_, opening_)
FIELDS(AccountQuestionScreen, frame_, here_, there_, question_, warning_)
METHODS(AccountQuestionScreen, Replace)
FIELDS(AccountQuestionInstaller)

}  // namespace ladle::world::inline ui
