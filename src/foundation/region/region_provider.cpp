#include "foundation/region/region_provider.hpp"

#include <chrono>
#include <stdexcept>
#include <thread>

#include "engine/device/device.hpp"
#include "foundation/region/ip_api_response.hpp"
#include "kernel/class.hpp"
#include "kernel/console.hpp"
#include "kernel/waits.hpp"
#include "services/crashes/crash_reports.hpp"
#include "services/web/geolocation.hpp"

namespace ladle::zeph::inline util {

CLASS_SPACE("ZephPlugins.ZephUtil")

namespace {

std::string countryIn(const std::string& answer) {
  IpAPIResponse response = IpAPIResponse::Parse(answer);
  return response.countryCode.empty() ? ZephRegionProvider::DefaultAddress : response.countryCode;
}

}  // namespace

ZephRegionProvider::ZephRegionProvider(Geolocation& service, const Device& device, CrashReporter* crashes)
    : service_(service), device_(device), crashes_(crashes) {}

Task<> ZephRegionProvider::GetAsync(std::function<void(const std::string&)> OnSuccess, CancelToken token) {
  if (!OnSuccess) OnSuccess = [](auto&) {};
  CancelSource end{std::move(token)};
  end.cancelAfter(device_.isOnline() ? 2 : 0.1, TimeKind::Real);

  std::string answer;
  bool hasAnswer = false;
  try {
    auto request = service_.ask(IpAPIResponse::path);
    if (!co_await nextFrameWhen([&] { return request->isDone(); }, end.token()).quietly())
      throw std::runtime_error("the service was not waited for any longer");
    answer = request->answer();
    hasAnswer = true;
  } catch (const std::exception& failure) {
    console::warn(std::string("Something went wrong in region provider: ") + failure.what());
    OnSuccess(DefaultAddress);
  }

  std::string country = DefaultAddress;
  try {
    if (hasAnswer) country = countryIn(answer);
  } catch (const std::exception& failure) {
    std::string text = std::string("FromJson error: Something went wrong in region provider: ") + failure.what();
    console::warn(text);
    if (crashes_) crashes_->report(std::make_exception_ptr(std::runtime_error(text)));
  }
  OnSuccess(country);
}

std::string ZephRegionProvider::Get() {
  using namespace std::chrono;
  auto request = service_.ask(IpAPIResponse::path);
  for (auto end = steady_clock::now() + milliseconds(TIMEOUT); !request->isDone();) {
    if (steady_clock::now() >= end) return DefaultAddress;
    std::this_thread::sleep_for(5ms);
  }
  std::string answer;
  try {
    answer = request->answer();
  } catch (const std::exception&) {
    return DefaultAddress;
  }
  return countryIn(answer);
}

}  // namespace ladle::zeph::inline util
