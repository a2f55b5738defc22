// The services that the start asks, and how far it has come.
#include "app/driver/service_line.hpp"
#include "services/accounts/local_auth_service.hpp"
#include "services/cloud/cloud_dependencies.hpp"
#include "services/config/local_remote_config.hpp"
#include "services/push/local_push_service.hpp"
#include "services/social/account_chooser.hpp"
#include "services/web/geolocation.hpp"

namespace ladle {
namespace {

void atStart(Driver& driver, Words& words, JsonNode&) {
  // A reference into the driver's own settings, so the change outlasts this command. No words
  // empty the list; otherwise the rest of the line is added as a single command, spaces included.
  auto& commands = driver.settings().atStart;
  if (words.isEmpty()) return commands.clear();
  commands.push_back(words.rest());
}

void network(Driver& driver, Words& words, JsonNode&) {
  static const std::map<std::string, Reachability> kinds{
      {"off", Reachability::None}, {"mobile", Reachability::Mobile}, {"wifi", Reachability::Wifi}};
  auto kind = kinds.find(words.next("off, mobile or wifi"));
  // Refused before the device is touched, so a wrong word leaves the network as it was.
  if (kind == kinds.end()) throw Command::Failure("the network is off, mobile or wifi");
  driver.host().container().get<Device>().setReachability(kind->second);
}

void remote(Driver& driver, Words& words, JsonNode& answer) {
  auto& config = driver.host().container().get<LocalRemoteConfig>();
  if (!words.isEmpty()) {
    std::string key = words.next("KEY");
    // A key alone publishes an empty node. Otherwise all the rest is the value, as text: "remote
    // greeting good day" publishes "good day" under "greeting".
    config.publish(key, words.isEmpty() ? JsonNode() : JsonNode(words.rest()));
  }
  JsonNode active = JsonNode::object();
  // Read from the config after any publishing, not repeated from the words, so it shows the values
  // that the config gives out now.
  for (auto& key : config.keys()) active.set(key, config.value(key).text);
  answer.set("active", std::move(active));
}

void push(Driver& driver, Words& words, JsonNode& answer) {
  // Sets "line" in the answer itself, and throws if the JSON does not fit, so "known" is added
  // only when the line was accepted.
  setLine<LocalPushService>(driver, words, answer);
  answer.set("known", JsonNode::parse(toJson(driver.host().container().get<LocalPushService>().known())));
}

void notification(Driver& driver, Words& words, JsonNode&) {
  // Passes the ID on as it was given, without looking whether the service knows a notification by
  // that name.
  driver.host().container().get<LocalPushService>().notificationOpened()(words.next("ID"));
}

// setLine has the signature of a command, so a service that needs no more than its line is listed
// with the template itself. One that answers more gets a function around it, as `push` does.
const Commands commands{
    {"at-start", "[COMMAND]", atStart},
    {"network", "off|mobile|wifi", network},
    {"sign-in", "[{\"isSilent\": true, ...}]", setLine<LocalAuthService>},
    {"social", "[{\"failure\": \"busy\", ...}]", setLine<AccountChooser>},
    {"remote-config", "[{\"delay\": 1.6, ...}]", setLine<LocalRemoteConfig>},
    {"remote", "[KEY [VALUE]]", remote},
    {"geolocation", "[{\"isDown\": true, ...}]", setLine<LocalGeolocation>},
    {"dependencies", "[{\"status\": \"UnavailableDisabled\", ...}]", setLine<LocalCloudDependencies>},
    {"push", "[{\"failure\": \"busy\", ...}]", push},
    {"notification", "ID", notification},
};

}  // namespace
}  // namespace ladle
