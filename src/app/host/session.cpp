#include "app/host/session.hpp"

#include "engine/scene/stage.hpp"
#include "kernel/clock.hpp"
#include "kernel/container.hpp"
#include "kernel/waits.hpp"

namespace ladle {

Session::Session(Container& project, Stage& stage, Install install)
    : project_(project), stage_(stage), install_(std::move(install)) {
  stage_.setInjector([this](Component& component) { container_->inject(component); });
}

Session::~Session() = default;

void Session::begin() {
  container_ = std::make_unique<Container>(&project_);
  install_(*container_);
  container_->start();
}

void Session::end() {
  container_->dispose();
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
  isLoading_ = false;
  try {
    container_ = nullptr;
    Loop::current().clock().setScale(1);
    begin();
  } catch (...) {
    loaded_.fail(std::current_exception());
    co_return;
  }
  loaded_.set();
}

}  // namespace ladle
