/*
 * Runs one particle emitter for an effect and brings it up to date only when somebody asks.
 * Commands, questions and drawing go through emitter(), which first advances it by the clock time
 * since the last access. amount_, spread_ and colour_ are kept here as well, so apply() can hand
 * them to an emitter that setEffect() makes later.
 */
#include "engine/view/particle_view.hpp"

#include "engine/content/content.hpp"
#include "engine/particles/particle_effect.hpp"
#include "engine/scene/scene.hpp"
#include "engine/view/mesh_view.hpp"
#include "kernel/class.hpp"
#include "kernel/clock.hpp"
#include "kernel/loop.hpp"

namespace ladle {

FIELDS(ParticleView, effect_, playsAtOnce_, amount_, spread_, colour_)
METHODS(ParticleView, play, stop, clear)

void ParticleView::setEffect(std::string address) {
  effect_ = std::move(address);
  emitter_.reset();
  // An empty address takes the effect away: the old emitter is gone already, and calls such as
  // play() then do nothing.
  read_ = effect_.empty() ? nullptr : scene().content().get<ParticleEffect>(effect_);
  if (!read_) return;
  emitter_.emplace(read_, std::uint64_t(object().id()));
  // Counts from now; otherwise the first advance would take in all the time since the old time_.
  time_ = Loop::current().clock().time();
  apply();
}

ParticleEmitter* ParticleView::emitter() {
  if (!emitter_) return nullptr;
  double now = Loop::current().clock().time();
  // Last asked at 10.0 and now at 10.5, it advances by 0.5; a second call at the same clock time
  // advances by 0.
  emitter_->advance(now - std::exchange(time_, now));
  return &*emitter_;
}

void ParticleView::apply() {
  // Uses emitter_ itself and not emitter(), so setting a value does not advance the particles.
  if (!emitter_) return;
  emitter_->setAmount(amount_);
  emitter_->setSpread(spread_);
  emitter_->setColour(colour_);
}

void ParticleView::enabled() {
  scene().part<Views>().particles.push_back(this);
  if (playsAtOnce_) play();
}
void ParticleView::disabled() {
  std::erase(scene().part<Views>().particles, this);
  clear();
}

void ParticleView::play() {
  if (auto* emitter = this->emitter()) emitter->play();
}
void ParticleView::stop() {
  if (auto* emitter = this->emitter()) emitter->stop();
}
void ParticleView::clear() {
  if (auto* emitter = this->emitter()) emitter->clear();
}
bool ParticleView::isEmitting() {
  auto* emitter = this->emitter();
  return emitter && emitter->isEmitting();
}
bool ParticleView::isAlive() {
  auto* emitter = this->emitter();
  return emitter && emitter->isAlive();
}

void ParticleView::setAmount(float share) {
  amount_ = share;
  apply();
}
void ParticleView::setSpread(float share) {
  spread_ = share;
  apply();
}
void ParticleView::setColour(const Colour& colour) {
  colour_ = colour;
  apply();
}

void ParticleView::addTo(WorldFrame& frame, const ParticleEmitter::Looks& looks) {
  if (auto* emitter = this->emitter()) emitter->draw(frame, object().matrix(), looks);
}

}  // namespace ladle
