#pragma once

namespace ladle {

class Stage;

/// For runs that nobody watches: accepts the terms, picks the newest content and agrees to fetch a font, if asked just
/// now.
void answerStartQuestions(Stage& stage);

}  // namespace ladle
