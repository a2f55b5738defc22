#include "game/presentation/cells/currency_looks.hpp"

#include <map>

namespace ladle::world::inline ui {

std::string CurrencyLooks::Hoard(int size) const {
  return "drawings/hoards/" + hoard + "-" + std::to_string(size) + ".png";
}

const CurrencyLooks& CurrencyLooks::Of(const std::string& currencyId) {
  static const std::map<std::string, CurrencyLooks> all{
      {"SC", {"coins", Colour::parse("#FFBB33"), Colour::parse("#FFEDB0")}},
      {"HC", {"gems", Colour::parse("#4FABF2"), Colour::parse("#C9DCFF")}},
      {"BT", {"tickets", Colour::parse("#F45D50"), Colour::parse("#FFDFE0"), "Common/aboutTickets"}},
      {"DT", {"palettes", Colour::parse("#AB7DEE"), Colour::parse("#E9DCFF"), "Common/aboutTokens"}},
  };
  return all.at(all.contains(currencyId) ? currencyId : "SC");
}

}  // namespace ladle::world::inline ui
