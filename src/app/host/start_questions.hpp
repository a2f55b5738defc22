#pragma once

namespace ladle {

class Container;
class Stage;

/// For runs that nobody watches: accepts the terms, picks the newest content and agrees to fetch a font, if asked just
/// now.
void answerStartQuestions(Stage& stage);
/// The same for what a developer is asked whenever a world loads: the tutorials stay as he has chosen them.
void answerWorldQuestions(Container& universe);

}  // namespace ladle
