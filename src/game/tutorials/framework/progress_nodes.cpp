// What a tutorial can ask about itself and others.
#include "flow/variables/blackboard.hpp"
#include "game/tutorials/framework/tutorial_node.hpp"
#include "game/tutorials/framework/tutorial_services.hpp"

namespace ladle::world::inline tutorials {

class IsOtherTutorialComplete final : public AnswerFrom<ITutorialDataAccess> {
  // Asks about the tutorial named in the node's own field, which need not be the running one. The
  // name of the output is ignored, since there is just one.
  Value GetValue(std::string_view) override { return source_->IsTutorialCompleted(tutorialIdentifier_); }

  std::string tutorialIdentifier_;
  zeph::Out complete_;
  DESCRIBED(IsOtherTutorialComplete);
};
FIELDS_OF(IsOtherTutorialComplete, BaseNode, tutorialIdentifier_, complete_)

class IsTutorialComplete final : public AnswerFrom<ITutorialDataAccess> {
  // The identifier comes from the blackboard of the running graph, and is empty if no tutorial is
  // there.
  Value GetValue(std::string_view) override { return source_->IsTutorialCompleted(TutorialIdentifier()); }

  zeph::Out complete_;
  DESCRIBED(IsTutorialComplete);
};
FIELDS_OF(IsTutorialComplete, BaseNode, complete_)

/// Whether it has been begun before this run.
class IsTutorialAttempted final : public TutorialNode {
  // TutorialManager writes this key before it marks the tutorial as attempted, so a first run
  // answers false. Anything but a stored true counts as false too.
  Value GetValue(std::string_view) override { return Blackboard().Find(IsAttemptedKey) == Value(true); }

  zeph::Out attempted_;
  DESCRIBED(IsTutorialAttempted);
};
FIELDS_OF(IsTutorialAttempted, BaseNode, attempted_)

class TutorialIdentifierNode final : public TutorialNode {
  // Gives an empty string when the blackboard holds no tutorial.
  Value GetValue(std::string_view) override { return TutorialIdentifier(); }

  zeph::Out identifier_;
  DESCRIBED(TutorialIdentifierNode);
};
FIELDS_OF(TutorialIdentifierNode, BaseNode, identifier_)

}  // namespace ladle::world::inline tutorials
