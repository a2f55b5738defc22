#pragma once
#include <string_view>

#include "kernel/json.hpp"

namespace ladle {

class Content;

/// A list by names that is spread over files, so that each feature has its own: the members of `file`, then those of
/// the files in `folder` in the order of their names. Either may be absent. A name that is given twice is complained
/// of, and its first holds.
JsonNode gather(Content& content, std::string_view file, std::string_view folder);

/// All icons: those of "icons.json" and of the files in "icon-lists/".
JsonNode iconList(Content& content);

}  // namespace ladle
