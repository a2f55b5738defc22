/*
 * Keeps one sign for each purchase that is under way, first a countdown and then a tick, in two
 * maps keyed by the event key. A purchase event or a saved timer leads to AddTimer(), and a change
 * in the ready list leads to OnUnlockReadyListChanged(), which swaps the countdown for the tick or
 * takes the tick away. The maps are the only record of what is under way: IsUnderWay() and
 * CoverPlus() both read them, so a map has to be changed before CoverPlus() is called.
 */
#include "game/production/unlocks/unlock_timer_world_ui_manager.hpp"

#include <algorithm>
#include <cstdlib>
#include <stdexcept>

#include "engine/prefab/prefabs.hpp"
#include "game/economy/accessors/product_line_accessor.hpp"
#include "game/economy/accessors/staff_accessor.hpp"
#include "game/economy/unlocks/unlock_timer_accessors.hpp"
#include "game/production/unlocks/unlock_timer_world_ui.hpp"
#include "game/production/unlocks/unlockable_world_ui_shower_view.hpp"
#include "game/world_core/events/markers.hpp"
#include "kernel/console.hpp"
#include "kernel/signals.hpp"
#include "kernel/waits.hpp"

namespace ladle::world {
namespace {

// The second test leans on the order of the enum: whatever lies from Table to VIPTable gets a
// sign. A kind added between them would get one too, and would land at the VIP point unless
// GetParentForTimerUI() gets a case for it.
bool HasSigns(UnlockType type) {
  return type == UnlockType::ProductLine || (UnlockType::Table <= type && type <= UnlockType::VIPTable);
}

struct Unlockable {
  UnlockType type;
  std::string identifier;
};

/// None for keys that get no sign.
std::optional<Unlockable> Read(const std::string& key) {
  if (!UnlockableEventKeyGenerator::IsValidUnlockableEventKey(key)) return {};
  Unlockable found{};
  found.type = UnlockableEventKeyGenerator::DecipherEventKey(key, found.identifier);
  return HasSigns(found.type) ? std::optional(found) : std::nullopt;
}

template <class Sign>
Sign& Place(zeph::IPool<Sign>& pool, Object& anchor) {
  // The caller has looked up the anchor by now, so a missing place throws before a sign leaves the
  // pool. LocalPose keeps the sign's own offset and applies it to the new anchor.
  Sign& sign = pool.GetInstance();
  sign.object().setParent(&anchor, Object::Keep::LocalPose);
  return sign;
}

template <class Sign>
void Remove(const std::string& key, std::map<std::string, Ref<Sign>>& signs, zeph::IPool<Sign>& pool) {
  // A key without a sign is no error, so callers needn't check first. An entry whose sign no
  // longer exists is dropped from the map, and nothing goes back to the pool.
  if (auto found = signs.extract(key); found && found.mapped()) pool.ReturnInstance(*found.mapped());
}

/// One that has no place must not keep the others from theirs.
void Attempt(const std::string& key, const std::function<void()>& show) {
  try {
    show();
  } catch (const std::exception&) {
    console::report(std::current_exception(), "showing the sign of \"" + key + "\"");
  }
}

}  // namespace

FIELDS(UnlockTimerWorldUIManager, timerBubble_, readyBubble_)

UnlockTimerWorldUIManager::UnlockTimerWorldUIManager() = default;
UnlockTimerWorldUIManager::~UnlockTimerWorldUIManager() = default;

void UnlockTimerWorldUIManager::Inject(Named<Points, "ProductLineUIPoints"> linePoints,
                                       Named<Points, "TablePoints"> tablePoints,
                                       Named<Points, "WaiterPoints"> waiterPoints,
                                       Named<Points, "CookTimerUIPoints"> cookTimerPoints,
                                       Named<Points, "CookPlusUIPoints"> cookPoints,
                                       Named<Object*, "VIPTablePlusPoint"> vipPoint, const UnlockTimerAccessor& timers,
                                       UnlockReadyAccessor& ready, const ProductLineContextAccessor& lines,
                                       const WorkersContextAccessor& workers, SignalBus& signals, Prefabs& prefabs) {
  // Raw pointers become Refs, which GetParentForTimerUI() tests before it uses one.
  auto keep = [](const Points& points) { return std::vector<Ref<Object>>(points.begin(), points.end()); };
  linePoints_ = keep(linePoints);
  tablePoints_ = keep(tablePoints);
  waiterPoints_ = keep(waiterPoints);
  cookTimerPoints_ = keep(cookTimerPoints);
  cookPoints_ = keep(cookPoints);
  // A list of one, so that the VIP table goes through the same checked lookup as the other kinds.
  vipPoints_ = keep({vipPoint.value});
  timers_ = &timers;
  ready_ = &ready;
  lines_ = &lines;
  workers_ = &workers;
  signals_ = &signals;
  prefabs_ = &prefabs;
}

template <class Sign>
auto UnlockTimerWorldUIManager::MakePool(const std::string& prefab, const std::string& name)
    -> std::unique_ptr<Pool<Sign>> {
  // Copies the names, because the pool may still call this long after MakePool() has returned. New
  // signs start below the manager, and Place() moves them to their anchor.
  auto make = [=, this] {
    Object& made = prefabs_->make(prefab, scene(), &object());
    made.setName(name);
    return Ref<Sign>(made.get<Sign>());
  };
  return std::make_unique<Pool<Sign>>(
      1, make, [](Sign& sign) { sign.object().destroy(); }, [](Sign& sign) { sign.object().setActive(true); },
      [](Sign& sign) { sign.object().setActive(false); });
}

// The pools come first, since both the listeners and the two loops take signs from them. The loops
// bring back what was under way before the scene started. Timers go before ticks, so a key found
// in both lists still ends with a tick.
void UnlockTimerWorldUIManager::started() {
  timerPool_ = MakePool<UnlockTimerWorldUI>(timerBubble_, "Timer");
  readyPool_ = MakePool<UnlockReadyWorldUI>(readyBubble_, "Ready");
  listening_ += ready_->RegisterToChangeInUnlockReady([this](auto& key) { OnUnlockReadyListChanged(key); });
  listening_ += signals_->on<IPurchaseEvent>([this](const IPurchaseEvent& event) {
    AddTimerSoon({{}, {}, event.TimelineEventIdentifier, event.Identifier, event.Type}).forget();
  });

  for (const EventInfo& timer : timers_->GetSavedTimers()) Attempt(timer.Identifier, [&] { AddTimer(timer); });
  for (const std::string& key : ready_->GetAllReadyToUnlocks()) Attempt(key, [&] { OnUnlockReadyListChanged(key); });
}

void UnlockTimerWorldUIManager::destroyed() {
  // Ends the callbacks before the pools go, so that none of them finds an empty pool.
  listening_ = {};
  timerPool_.reset();
  readyPool_.reset();
}

// Pluses

void UnlockTimerWorldUIManager::SetUnlockableUI(UnlockType type, UnlockableWorldUIShowerView& plus) {
  if (!HasSigns(type))
    throw std::invalid_argument("UnlockTimerWorldUIManager: Tried to set unexpected type of unlockable world UI");
  pluses_[type] = plus;
  // A plus may be registered after its countdown has begun, so it is brought up to date right
  // away.
  CoverPlus(type);
}

bool UnlockTimerWorldUIManager::IsUnderWay(UnlockType type, const std::string& identifier) const {
  std::string key = UnlockableEventKeyGenerator::Generate(type, identifier);
  return timerSigns_.contains(key) || readySigns_.contains(key);
}

void UnlockTimerWorldUIManager::CoverPlus(UnlockType type) {
  // Told before the plus is looked up, so listeners also hear of kinds that have no plus yet.
  underWayChanged_();
  Ref<UnlockableWorldUIShowerView> plus = pluses_[type];
  if (!plus) return;
  // The result of Read() needs no check here, because both maps take only keys that Read() has
  // accepted.
  auto isOfType = [type](auto& sign) { return Read(sign.first)->type == type; };
  // One sign of the kind is enough to cover the plus. If one line counts down while another shows
  // its tick, removing the first still leaves the plus covered.
  if (std::ranges::any_of(timerSigns_, isOfType) || std::ranges::any_of(readySigns_, isOfType))
    plus->UnlockTimerOpened();
  else
    plus->UnlockTimerClosed();
}

// Countdowns

/// The timer itself is begun by another listener of the purchase.
Task<> UnlockTimerWorldUIManager::AddTimerSoon(EventInfo timer) {
  // By the end of the frame the other listener has run, so GetTracker() has something to find. The
  // timer comes by value, because the event is gone by then.
  co_await endOfFrame();
  AddTimer(timer);
}

void UnlockTimerWorldUIManager::AddTimer(const EventInfo& timer) {
  const std::string& key = timer.Identifier;
  auto unlockable = Read(key);
  // The same purchase may arrive twice, from the saved timers and from its event, or may be ready
  // already. None of these may put up a second sign.
  if (!unlockable || timerSigns_.contains(key) || ready_->HasIdentifier(key)) return;
  auto& [type, identifier] = *unlockable;
  UnlockTimerWorldUI& sign = Place(*timerPool_, GetParentForTimerUI(type, identifier, Stage::Timer));
  // Recorded and covered before Follow(), which may report the end at once. The callback keeps its
  // own copy of the key, since `timer` needn't live as long as the countdown.
  timerSigns_[key] = sign;
  CoverPlus(type);
  sign.Follow(timer, type, *timers_->GetTracker(type, identifier), [this, key] { RemoveTimerSoon(key).forget(); });
}

/// Its plus stays covered: the tick may come a moment later.
Task<> UnlockTimerWorldUIManager::RemoveTimerSoon(std::string key) {
  // The call comes from the sign itself, perhaps while Follow() is still running, so the sign goes
  // back to the pool only later. If the tick has replaced it by then, Remove() finds nothing.
  co_await endOfFrame();
  Remove(key, timerSigns_, *timerPool_);
  // Not CoverPlus(), which would find no sign and declare the timer closed.
  underWayChanged_();
}

// Ticks

void UnlockTimerWorldUIManager::OnUnlockReadyListChanged(const std::string& key) {
  auto unlockable = Read(key);
  if (!unlockable) return;
  auto& [type, identifier] = *unlockable;
  // Needed although the countdown removes itself: the key may become ready before that happens,
  // and two signs would share the place.
  Remove(key, timerSigns_, *timerPool_);
  // The callback doesn't say what changed, so the present state is asked for. That lets one method
  // serve additions, removals and the first pass in started(), and a repeated call adds no second
  // tick.
  if (!ready_->HasIdentifier(key)) {
    Remove(key, readySigns_, *readyPool_);
  } else if (!readySigns_.contains(key)) {
    UnlockReadyWorldUI& sign = Place(*readyPool_, GetParentForTimerUI(type, identifier, Stage::Ready));
    readySigns_[key] = sign;
    sign.Setup(key);
  }
  CoverPlus(type);
}

Object& UnlockTimerWorldUIManager::GetParentForTimerUI(UnlockType type, const std::string& identifier,
                                                       Stage stage) const {
  auto at = [&](const std::vector<Ref<Object>>& points, long index) -> Object& {
    // A negative index turns into a huge one in the cast, so the one comparison catches both ends.
    if (std::size_t(index) < points.size() && points[std::size_t(index)]) return *points[std::size_t(index)];
    throw std::out_of_range("UnlockTimerWorldUIManager: Failed to get parent timer ui. type: " +
                            std::string(enumName(type)) + " - id: " + identifier);
  };
  auto& lines = lines_->GetAllProductLineIdentifiers();
  switch (type) {
    case UnlockType::ProductLine:
      return at(linePoints_, std::ranges::find(lines, identifier) - lines.begin());
    case UnlockType::Table:
      return at(tablePoints_, std::strtol(identifier.c_str(), nullptr, 10));
    // The identifier of a table is its index, counted from zero: "3" is the fourth point.
    case UnlockType::Waiter:
      // The count of those already owned is the index of the next free place. With two waiters
      // that is index 2, the third point.
      return at(waiterPoints_, workers_->GetOwnedWaiterCount());
    case UnlockType::Chef:
      return at(stage == Stage::Ready ? cookPoints_ : cookTimerPoints_, workers_->GetOwnedCookCount());
    // Only the VIP table is left, because Read() has turned away the kinds without signs.
    default:
      return at(vipPoints_, 0);
  }
}

}  // namespace ladle::world
