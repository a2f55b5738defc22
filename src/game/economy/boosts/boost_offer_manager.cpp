/*
 * Runs each boost as a coroutine that walks from state to state until it has ended or is stopped.
 * RunChain picks the states and tells the generator; RunState carries out one of them with the
 * listeners, delayers and acceptors. A holder per id keeps the current state, its data, the
 * registrations and the source that cancels the run. An id must be registered before anyone can
 * listen to it or start it.
 */
#include "game/economy/boosts/boost_offer_manager.hpp"

#include "foundation/logging/logger.hpp"
#include "kernel/completion.hpp"
#include "kernel/console.hpp"

namespace ladle::world::inline boosts {

using enum BoostStateEnum;

// Relies on the order of the enumerators: an accepted offer goes from BoostOffered (4) to 5, 6 and
// 7. From BoostDeactivating (7) plain counting would lead to BoostOfferRejecting (8), so both ways
// out are sent to BoostEnded by hand.
static BoostStateEnum Successor(BoostStateEnum state, bool isAccepted) {
  if (state == BoostOffered && !isAccepted) return BoostOfferRejecting;
  if (state == BoostDeactivating || state == BoostOfferRejecting) return BoostEnded;
  return BoostStateEnum(int(state) + 1);
}

Subscription BoostOfferManager::RegisterToOffer(int id, BoostStates states,
                                                std::shared_ptr<IBoostOfferListener> listener,
                                                IBoostOfferDelayer* delayer) {
  auto holder = holders_.find(id);
  if (holder == holders_.end()) {
    logger_.E("BoostOfferManager(154) || Boost Id: {0} Is Not Registered.", {id});
    return {};
  }
  // One bit per state: BoostLoading (1) and BoostActive (6) give 2 + 64 = 66. A state listed twice
  // changes nothing.
  unsigned wanted = 0;
  for (BoostStateEnum state : states) wanted |= 1u << int(state);
  // The handler shares ownership of the listener but holds the delayer as a bare pointer, so the
  // delayer must outlive the subscription.
  return holder->second.registered.add([listener, delayer, wanted](BoostStateEnum state, const Visit& visit) {
    if (wanted & 1u << int(state)) visit(*listener, delayer);
  });
}

Subscription BoostOfferManager::SetBoostGenerator(IBoostGenerator& boostGenerator) {
  if (!generator_.isEmpty()) throw BoostException("BoostOfferManager: there is a generator already.");
  return generator_.add([&boostGenerator](int id, BoostStateEnum state, bool isStart) {
    isStart ? boostGenerator.StateStarted(id, state) : boostGenerator.StateEnded(id, state);
  });
}

bool BoostOfferManager::RequestOfferStart(int id, std::shared_ptr<const IBoostData> boostData) {
  if (!IsOfferEnded(id)) return false;
  RunChain(id, std::move(boostData), BoostLoading, holders_.at(id).chain.token()).forget();
  return true;
}

void BoostOfferManager::ForceChangeOfferState(int id, std::shared_ptr<const IBoostData> boostData,
                                              BoostStateEnum state) {
  BoostHolder& holder = holders_.at(id);
  // The holder gets a new source before the old one is cancelled, so the token taken below belongs
  // to the new run alone.
  std::exchange(holder.chain, {}).cancel();
  // A cancelled run leaves its state without telling anyone, so the end is told here, in the usual
  // order: listeners, then generator.
  if (!IsOfferEnded(id)) {
    holder.TellEnd(holder.state, *holder.data);
    generator_(id, holder.state, false);
  }
  RunChain(id, std::move(boostData), state, holder.chain.token()).forget();
}

void BoostOfferManager::Dispose() {
  for (auto& [id, holder] : holders_) holder.chain.cancel();
}

Task<> BoostOfferManager::RunChain(int id, std::shared_ptr<const IBoostData> data, BoostStateEnum state,
                                   CancelToken token) {
  // The reference stays valid across suspensions, because std::map does not move its nodes and no
  // holder is erased.
  BoostHolder& holder = holders_.at(id);
  while (!token.isCancelled()) {
    // Set before anyone is told, so that IsOfferEnded already answers for the new state.
    holder.state = state;
    holder.data = data;
    generator_(id, state, true);
    bool isAccepted = false;
    try {
      isAccepted = co_await RunState(id, data, state, token);
    } catch (const std::exception& failure) {
      throw BoostException(std::string("BoostOfferManager: ") + failure.what());
    }
    generator_(id, state, false);
    if (state == BoostEnded) co_return;
    state = Successor(state, isAccepted);
  }
}

Task<bool> BoostOfferManager::RunState(int id, std::shared_ptr<const IBoostData> data, BoostStateEnum state,
                                       CancelToken token) {
  const BoostHolder& holder = holders_.at(id);
  try {
    holder.ForRegistered(state, [&](IBoostOfferListener& listener, auto*) { listener.OnStart(*data, state); });
  } catch (const std::exception& failure) {
    console::error(std::string("An error occured while beginning state: ") + failure.what());
  }

  // All delayers are called before the first wait, so their delays overlap: 2 s and 5 s hold the
  // state for about 5 s, not 7.
  std::vector<Task<>> delays;
  try {
    holder.ForRegistered(state, [&](auto&, IBoostOfferDelayer* delayer) {
      if (delayer) delays.push_back(delayer->ReadyToContinue(id, state));
    });
  } catch (const std::exception& failure) {
    throw BoostException(std::string("BoostState.WaitControllers: (controller.ReadyToContinue) ") + failure.what());
  }
  try {
    co_await whenAll(*this, std::move(delays)).endedBy(token);
  } catch (const OperationCancelled&) {
    if (!token.isCancelled())
      console::warn("BoostState.WaitControllers cancelled: boost " + std::to_string(id) + " goes no further");
    throw;
  } catch (const std::exception& failure) {
    throw BoostException(std::string("BoostState.WaitControllers ") + failure.what());
  }
  // The delays may finish although the run was cancelled meanwhile. Going on would tell the
  // listeners an end that ForceChangeOfferState has told already.
  if (token.isCancelled()) throw OperationCancelled{};

  bool isAccepted = false;
  // Acceptors are asked in each state, but Successor heeds the answer only for BoostOffered. After
  // the first yes the others are not asked.
  holder.ForRegistered(state, [&](auto&, IBoostOfferDelayer* delayer) {
    auto* acceptor = dynamic_cast<IBoostOfferAcceptor*>(delayer);
    if (acceptor && !isAccepted) isAccepted = acceptor->IsAccepted(id);
  });
  holder.TellEnd(state, *data);
  co_return isAccepted;
}

void BoostOfferManager::BoostHolder::ForRegistered(BoostStateEnum in, const Visit& visit) const {
  std::exception_ptr failure;
  // Failures are caught inside the event's round and the remaining visits skipped; the first
  // failure is thrown on once the round is over.
  registered(in, [&](IBoostOfferListener& listener, IBoostOfferDelayer* delayer) {
    try {
      if (!failure) visit(listener, delayer);
    } catch (...) {
      failure = std::current_exception();
    }
  });
  if (failure) std::rethrow_exception(failure);
}

void BoostOfferManager::BoostHolder::TellEnd(BoostStateEnum ended, const IBoostData& boostData) const {
  ForRegistered(ended, [&](IBoostOfferListener& listener, auto*) { listener.OnEnd(boostData, ended); });
}

}  // namespace ladle::world::inline boosts
