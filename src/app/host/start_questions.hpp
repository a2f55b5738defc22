#pragma once

namespace ladle {

class Stage;

/// For runs that nobody watches: accepts the terms and picks the newest content, if the boot scene asks just now.
void answerStartQuestions(Stage& stage);

}  // namespace ladle
