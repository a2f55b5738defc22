/*
 * Declares names so that a header can hold references and pointers to these types without
 * including their definitions. A source file that calls a method or needs a type's size must still
 * include the full header, as flow_graph_world_filter.cpp does for IWorldManager. Each name has to
 * stand in the namespace of its definition, and under the same class or enum kind.
 */
#pragma once

// The settled classes of a world's core, for headers that only name them.

namespace ladle::universe {
class IWorldDataFixer;
class IWorldManager;
}  // namespace ladle::universe

namespace ladle::world {
class ITutorialManager;
class IUICanvasManager;
}  // namespace ladle::world

namespace ladle::world::TimelineEventSystem {
// This namespace is not inline, unlike those below, so users in ladle::world must write
// TimelineEventSystem:: before these names.
class ITimelineEventAccess;
class ITimelineEventTracker;
class ITimelineEventTrackerHandler;
class ITimelineSystem;
class ITimelineUpdateTracker;
class TimelineSystem;
}  // namespace ladle::world::TimelineEventSystem

namespace ladle::world::inline accessors {
// Inline namespaces let users write ladle::world::LevelAccessor. Declaring the class directly in
// ladle::world instead would make a second, unrelated type, and the short name would become
// ambiguous.
class CurrencyDefinitionAccessor;
class EconomyAccessor;
class EconomyContextAccessor;
class IVisualAccessor;
class LevelAccessor;
class RewardAccessor;
class StarAccessor;
class VisualAccessor;
class XPEarningAccessor;
}  // namespace ladle::world::inline accessors

namespace ladle::world::inline clicks {
class IClickableWorldObject;
class IWorldClickableFilterer;
}  // namespace ladle::world::inline clicks

namespace ladle::world::inline controllers {
class CurrencyController;
class DataProgressionController;
class ICurrencyController;
class IDailyRewardController;
class IDataProgressionController;
class ILevelController;
class IMenuDeckController;
class IOfflineEarningController;
class IPurchaseController;
class IRewardController;
class IStarController;
class IStockBoostStockController;
class IStockController;
class IUnlockController;
class IUnlockReadyController;
class IUnlockTimerController;
class IUpgradeController;
class IWorldUnlockController;
class LevelController;
class PersistentDataStoreController;
class ProductContextController;
class ProductLineContextController;
class RecipeContextController;
class RewardController;
class StarController;
class TablesContextController;
}  // namespace ladle::world::inline controllers

namespace ladle::world::inline day_night_tint {
class IDayNightTintManager;
}  // namespace ladle::world::inline day_night_tint

namespace ladle::world::inline game_time {
class IGameTimeSystem;
class IGameTimeTimeline;
}  // namespace ladle::world::inline game_time

namespace ladle::world::inline persistent_timers {
struct EventInfo;
class IPersistentEventRealizer;
class IPersistentEventSaver;
class IPersistentTimelineEventManager;
class IPersistentTimelineEventManipulator;
class IPersistentTimelineRealizationRegistry;
}  // namespace ladle::world::inline persistent_timers

namespace ladle::world::inline systems {
class IDataSaveSystem;
class IPriceOverrideManager;
class IRewardSystem;
class ITimeline;
// Without a stated underlying type a scoped enum is an int, so it can be passed by value from here
// on; only its enumerators are unknown. The definition must keep int as well.
enum class SpendableType;
enum class UnlockType;
}  // namespace ladle::world::inline systems

namespace ladle::world::inline ui {
class IDecorationMode;
}  // namespace ladle::world::inline ui

namespace ladle::world::inline unlockables {
class IUnlockable;
class IUnlockableAccessor;
}  // namespace ladle::world::inline unlockables
