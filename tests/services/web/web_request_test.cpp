/*
 * Sends requests to small servers on this machine and checks what comes back, then checks which
 * addresses a list of known hosts accepts. A request works in the background, so the tests poll
 * isDone() before they ask for its answer or for where the page has moved. Failures of any kind
 * reach fetch() as an exception, which it turns into an empty optional.
 */
#include "services/web/web_request.hpp"

#include <chrono>
#include <optional>
#include <thread>

#include <gtest/gtest.h>

#include "services/web/known_hosts.hpp"
#include "support/small_server.hpp"

using namespace ladle;

namespace {

/// What comes back, or nothing where it fails.
std::optional<std::string> fetch(const std::string& address) {
  WebRequest request(address);
  while (!request.isDone()) std::this_thread::sleep_for(std::chrono::milliseconds(1));
  try {
    return request.answer();
  } catch (const std::runtime_error& failure) {
    // Whatever went wrong, the failure has to say something.
    EXPECT_STRNE(failure.what(), "");
    return {};
  }
}

TEST(WebRequest, BringsPagesAndTellsWhenThereIsNone) {
  SmallServer server("HTTP/1.0 200 OK\r\n\r\nHello"), angry("HTTP/1.0 404 No\r\n\r\nHello");
  EXPECT_EQ(fetch(server.address() + "/json/?fields=1"), "Hello");
  EXPECT_EQ(server.asked(), "GET /json/?fields=1 HTTP/1.1");
  EXPECT_EQ(fetch(angry.address()), std::nullopt);
  EXPECT_EQ(fetch("http://127.0.0.1:1"), std::nullopt);
  EXPECT_EQ(fetch("file:///etc/hostname"), std::nullopt);
  // 2 << 20 is 2,097,152 bytes, more than a request accepts, so the answer is refused and not cut
  // short.
  SmallServer endless("HTTP/1.0 200 OK\r\n\r\n" + std::string(2 << 20, 'x'));
  EXPECT_EQ(fetch(endless.address()), std::nullopt);
}

// The second server would answer "Hello" if the request followed the redirect to its http address.
TEST(WebRequest, IsNotLedToAPlainAddress) {
  SmallServer plain("HTTP/1.0 200 OK\r\n\r\nHello");
  SmallServer moved("HTTP/1.0 302 Found\r\nLocation: " + plain.address() + "\r\n\r\n");
  EXPECT_EQ(fetch(moved.address()), std::nullopt);
}

TEST(WebRequest, TellsWhereAPageHasMovedInsteadOfGoingThere) {
  SmallServer moved("HTTP/1.0 302 Found\r\nLocation: https://localhost/b\r\n\r\n");
  WebRequest request(moved.address(), WebRequest::Moved::Tell);
  while (!request.isDone()) std::this_thread::sleep_for(std::chrono::milliseconds(1));
  EXPECT_EQ(request.movedTo(), "https://localhost/b");
}

TEST(KnownHosts, AreNoOthersByAnyWayOfWriting) {
  const KnownHosts hosts({"pictures.example"});
  EXPECT_TRUE(hosts.have("https://Pictures.example/a.png?b=c"));
  // Before an @ stands a user's name, so "pictures.example@localhost" leads to localhost; a # ends
  // the host, so "localhost#@pictures.example" does too. Another scheme, another port or a
  // subdomain also makes it a different place.
  for (const char* address :
       {"http://pictures.example/a", "https://192.168.0.1/a", "https://localhost/a", "https://pictures.example:8443/a",
        "https://pictures.example@localhost/a", "https://localhost#@pictures.example/a", "https://a.pictures.example/",
        "https://localhost\\@pictures.example/a", "https://pictures.example.localhost/a", "//pictures.example/a", ""})
    EXPECT_FALSE(hosts.have(address)) << address;
  // An empty host must not match an empty list.
  EXPECT_FALSE(KnownHosts({}).have("https:///a"));
}

// The request is destroyed before it is done, and ahead of its server, as locals go in reverse
// order.
TEST(WebRequest, CanBeTakenBack) {
  SmallServer silent("");
  WebRequest request(silent.address());
  EXPECT_FALSE(request.isDone());
}

}  // namespace
