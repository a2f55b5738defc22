#include "engine/controls/text_field.hpp"

#include <gmock/gmock.h>

#include "engine/content/content.hpp"
#include "engine/device/device.hpp"
#include "engine/input/input.hpp"
#include "engine/prefab/prefabs.hpp"
#include "engine/scene/stage.hpp"
#include "engine/ui/interface.hpp"
#include "kernel/clock.hpp"
#include "kernel/injection/container.hpp"
#include "kernel/loop.hpp"
#include "support/temporary_folder.hpp"

using namespace ladle;

namespace {

TEST(EditedText, CountsAndErasesWholeCharacters) {
  for (std::string one : {"a", "ü", "u\u0308", "寿", "か\u3099", "🇩🇪", "👩🏽‍🍳", "❤️"}) {
    EditedText text(3, EditedText::Lines::One);
    text.insert(one + one + one + one);
    EXPECT_EQ(text.text(), one + one + one);
    text.moveLeft(EditedText::Selection::Drop);
    text.insert("x");
    text.eraseBefore();
    text.eraseAfter();
    EXPECT_EQ(text.text(), one);
  }
}

TEST(EditedText, TakesNothingHarmfulFromAClipboard) {
  EditedText text(20, EditedText::Lines::One);
  text.insert("a\r\nb\x01\xFF\tc\n");
  EXPECT_EQ(text.text(), "a b c");
  std::string pile;
  for (int i = 0; i < 10000; ++i) pile += "\u0308";
  text.insert(pile);
  EXPECT_LT(text.text().size(), 1000u);
}

struct Typing : testing::Test {
  TemporaryFolder folder;
  Loop loop{std::make_unique<VirtualClock>()};
  Content content{{folder.path()}};
  Prefabs prefabs{content};
  Keyboard keyboard;
  HeadlessDevice device;
  Container container;
  Stage stage{loop, &content};
  Input input{loop};
  Interface interface{stage, input};
  Scene& scene = stage.open("Screens");

  TextField& make(const std::string& fields) {
    container.bindInstance(keyboard);
    container.bindInstance(input);
    container.bindInstance<Device>(device);
    container.start();
    scene.setInjector([this](Component& component) { container.inject(component); });
    folder.write("field.json", R"({"components": {"Canvas": {}}, "children": {"Field": {"components":
        {"Rectangle": {"size": [400, 200]}, "TextField": )" +
                                   fields + "}}}}");
    TextField& field = *prefabs.make("field.json", scene).getBelow<TextField>();
    tap({0, 0});
    return field;
  }
  void tap(glm::vec2 fromMiddle) {
    input.press(0, stage.screen() / 2.f + fromMiddle);
    input.release(0, stage.screen() / 2.f + fromMiddle);
    loop.run(0.1);
  }
  void press(std::initializer_list<Key> keys, Shift shift = Shift::Up) {
    for (Key key : keys) keyboard.target()->keyPressed(key, shift);
  }
};

TEST_F(Typing, ACompositionIsShownAndCountsOnlyWhenItIsFinal) {
  TextField& field = make("{}");
  keyboard.target()->composed("すし");
  press({Key::Backspace, Key::Enter});
  EXPECT_EQ(field.shownText(), "すし");
  EXPECT_EQ(field.text(), "");
  keyboard.target()->typed("寿司");
  keyboard.target()->composed("や");
  tap({0, 500});
  EXPECT_EQ(field.text(), "寿司や");
  EXPECT_EQ(keyboard.target(), nullptr);
}

TEST_F(Typing, TheCaretFollowsTapsAndRowsAndStaysInSight) {
  TextField& field = make(R"({"multiline": true})");
  keyboard.target()->typed("<b>soup</b> wonderful noodles");
  press({Key::Home, Key::Up});
  keyboard.target()->typed("1");
  EXPECT_EQ(field.text(), "1<b>soup</b> wonderful noodles");
  tap({-190, -20});
  press({Key::Right, Key::Right}, Shift::Down);
  press({Key::Cut, Key::End, Key::Enter, Key::Enter, Key::Enter, Key::Paste});
  EXPECT_EQ(field.text(), "1<b>soup</b> nderful noodles\n\n\nwo");
  EXPECT_NEAR(keyboard.target()->caretPixel().y, stage.screen().y / 2, 100);
}

TEST_F(Typing, PastingNothingLeavesTheSelection) {
  TextField& field = make("{}");
  keyboard.target()->typed("soup");
  for (const char* nothing : {"", "\n", "\x1b"}) {
    device.setClipboard(nothing);
    press({Key::SelectAll, Key::Paste});
    EXPECT_EQ(field.text(), "soup");
  }
  device.setClipboard("rice\n");
  press({Key::Paste});
  EXPECT_EQ(field.text(), "rice");
}

TEST_F(Typing, ASecretIsNeitherShownNorCopiedAndAFieldThatEndsLetsGo) {
  TextField& field = make(R"({"secret": true})");
  keyboard.target()->typed("aß");
  press({Key::SelectAll, Key::Copy});
  EXPECT_EQ(field.shownText(), "••");
  EXPECT_EQ(device.clipboard(), "");
  field.object().destroy();
  loop.frame();
  EXPECT_EQ(keyboard.target(), nullptr);
}

}  // namespace
