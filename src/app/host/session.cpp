#include "app/host/session.hpp"

#include "engine/scene/stage.hpp"
#include "foundation/scenes/registrator.hpp"
#include "kernel/clock.hpp"
#include "kernel/console.hpp"
#include "kernel/container.hpp"
#include "kernel/waits.hpp"

namespace ladle {

Session::Session(Container& project, Stage& stage, Install install, Prepare prepare)
    : project_(project), stage_(stage), install_(std::move(install)), prepare_(std::move(prepare)) {
  stage_.setInjector([this](Component& component) { container_->inject(component); });
}

Session::~Session() = default;

void Session::begin() {
  zeph::Registrator::ActiveGlobalIdentity.clear();
  container_ = std::make_unique<Container>(&project_);
  install_(*container_);
  container_->start();
}

void Session::end() {
  if (container_) container_->dispose();
  stage_.closeAll();
}

Completion<> Session::load() {
  if (!std::exchange(isLoading_, true)) {
    loaded_ = {};
    reload().forget();
  }
  return loaded_;
}

Task<> Session::reload() {
  co_await endOfFrame();  // by then nobody is in the middle of something
  end();
  co_await nextFrame();
  try {
    container_ = nullptr;
    Loop::current().clock().setScale(1);
    if (prepare_) co_await prepare_();
    isLoading_ = false;
    begin();
  } catch (...) {
    isLoading_ = false;
    console::report(std::current_exception(), "beginning a session");
    loaded_.fail(std::current_exception());
    co_return;
  }
  loaded_.set();
}

}  // namespace ladle
