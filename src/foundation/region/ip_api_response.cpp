#include "foundation/region/ip_api_response.hpp"

#include "kernel/json.hpp"

namespace ladle::zeph::inline util {

FIELDS(IpAPIResponse, continent, continentCode, country, countryCode, city)

IpAPIResponse IpAPIResponse::Parse(const std::string& answer) {
  JsonNode node = JsonNode::parse(answer, "the region");
  if (node.kind() != JsonNode::Kind::Object) throw JsonError("the region: an object expected");
  IpAPIResponse response;
  for (auto& problem : fromJson(response, node)) throw JsonError(problem);
  return response;
}

}  // namespace ladle::zeph::inline util
