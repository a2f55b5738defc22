#pragma once
#include <stdexcept>
#include <string>

#include "kernel/text.hpp"

namespace ladle::zeph::inline error_handler {

/// Base of the exceptions by which each part of the game can be told in the reports. A class for each part:
///
///   struct UserReviewException : ComponentException {
///     UserReviewException(std::string_view message, int errorCode)
///         : ComponentException("UserReview", message, errorCode) {}
///   };
class ComponentException : public std::runtime_error {
 protected:
  ComponentException(std::string_view component, std::string_view message, int errorCode)
      : std::runtime_error("<b>[" + toText(errorCode) + "] " + std::string(component) +
                           " has encountered an issue:</b> " + std::string(message)) {}
};

}  // namespace ladle::zeph::inline error_handler
