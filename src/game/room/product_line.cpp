/*
 * Sends pieces along a belt at a steady pace, has them cut, and gathers them in baskets. Run()
 * takes a piece from the pool and starts its Ride(); at the end of the belt the piece's animation
 * takes over and calls Cut() and Land(), which pass on to the line's Chop() and Collect().
 * Collect() returns the piece to the pool, so the flying pieces and those lying in the baskets are
 * different objects.
 */
#include "game/room/product_line.hpp"

#include <algorithm>

#include "engine/motion/animator.hpp"
#include "engine/motion/object_tweens.hpp"
#include "engine/prefab/prefab.hpp"
#include "engine/scene/scene.hpp"
#include "engine/view/mesh_view.hpp"
#include "engine/world/sound_emitter.hpp"
#include "kernel/class.hpp"
#include "kernel/clock.hpp"
#include "kernel/loop.hpp"
#include "kernel/waits.hpp"

namespace ladle::room {

FIELDS(Basket)
FIELDS(Product)
METHODS(Product, Cut, Land)
FIELDS(ProductLine, product_, (pause_, "secondsBetween"), from_, to_, cutter_, baskets_)

namespace {

std::string meshOf(const std::string& product) {
  return "meshes/products/" + product + ".json";
}

}  // namespace

// Basket

void Basket::Fill(const std::string& mesh) {
  // Covers hidden pieces too, so Add() only has to switch them on.
  for (auto& piece : object().children()) piece->get<MeshView>()->setMesh(mesh);
}

bool Basket::isFull() const {
  return count_ == object().children().size();
}

void Basket::Add() {
  // Callers must see to it that the basket isn't full, or the index runs past the last child.
  Object& piece = *object().children()[count_++];
  piece.setActive(true);
  punchScale(piece, glm::vec3(0.4f), 0.3);
}

void Basket::Empty() {
  for (; count_; --count_) object().children()[count_ - 1]->setActive(false);
}

// Product

Task<> Product::Ride(ProductLine& line) {
  // Set before the animation starts, since Cut() and Land() rely on it. The position is set each
  // time because a reused piece still lies where it landed.
  line_ = &line;
  object().setPosition(line.from().position());
  // Speed-based, so the last number of moveTo() is units a second: 1.5 units take about 2 seconds.
  // Linear easing keeps the piece at the belt's own speed, so it doesn't slide on it.
  co_await moveTo(object(), line.to().position(), ProductLine::speed).speedBased().ease(Ease::Linear).ended();
  object().get<Animator>()->setTrigger("Cut");
}

void Product::Cut() {
  line_->Chop();
}

void Product::Land() {
  line_->Collect(*this);
}

// Line

void ProductLine::Inject(Owned<zeph::ITrackableAssetProvider> assets) {
  assets_ = std::move(assets);
}

void ProductLine::created() {
  // Looked up once, by name: a child has to be called "Belt..." for its surface to move.
  for (auto& child : object().children())
    if (child->name().starts_with("Belt")) belts_.push_back(child->get<MeshView>());
  products_ = std::make_unique<Pool<Product>>(
      [this, prefab = assets_->Load<Prefab>("product")] {
        Object& made = prefab->make(scene(), &object());
        made.getBelow<MeshView>()->setMesh(meshOf(product_));
        return std::shared_ptr<Product>(made.get<Product>(), [](Product*) {});  // the scene's own
      },
      PoolSettings());
}

void ProductLine::started() {
  for (auto& basket : baskets_) basket->Fill(meshOf(product_));
  for (auto* goods : object().find("Hopper/Goods")->getAllBelow<MeshView>()) goods->setMesh(meshOf(product_));
  cutter_->play("Work");
  Run().forget();
}

Task<> ProductLine::Run() {
  while (true) {
    Product& product = products_->spawn();
    product.object().setActive(true);
    // Not awaited, so several pieces ride at once. With a pause of 2 seconds they lie about 1.51
    // units apart.
    product.Ride(*this).forget();
    co_await seconds(pause_);
  }
}

void ProductLine::Chop() {
  if (auto* knife = object().get<SoundEmitter>()) knife->play();
}

void ProductLine::Collect(Product& product) {
  product.object().setActive(false);
  products_->despawn(product);
  auto basket = std::find_if(baskets_.begin(), baskets_.end(), [](auto& one) { return !one->isFull(); });
  // When all are full they are emptied together and filling starts over. With two baskets of six,
  // the thirteenth piece becomes the first in the first basket. There must be at least one basket.
  if (basket == baskets_.end()) {
    for (auto& full : baskets_) full->Empty();
    basket = baskets_.begin();
  }
  (*basket)->Add();
}

void ProductLine::lateUpdate() {
  // Uses the same speed as the pieces, so belt and goods move as one.
  travelled_ += speed * float(Loop::current().clock().delta());
  for (MeshView* belt : belts_) belt->setValues({travelled_, 0, 0, 0});
}

}  // namespace ladle::room
