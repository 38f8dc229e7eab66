#include "tests/ui/stage_test.h"
#include "ui/nodes/RefreshLanguageUI.h"
#include "ui/widgets/RichLabel.h"

using namespace ui;

namespace {

using LabelsTest = StageTest;

TEST_F(LabelsTest, theLanguageDecidesOnSizeAndCapitals) {
    const struct {
        UiUtils::Language language;
        const char *font, *shown;
        float size;
    } cases[] = {{UiUtils::EN, Font_TTF_INSANIBU, "éœß go\nnow", 50},
                 {UiUtils::ES, Font_TTF_INSANIBU, "ÉŒSS GO\nNOW", 40},
                 {UiUtils::ES, Font_SYS_ArialBoldMT, "éœß go\nnow", 50},
                 {UiUtils::DE, Font_TTF_FZCY, "éœß go\nnow", 40},
                 {UiUtils::JP, Font_TTF_INSANIBU, "éœß go\nnow", 40},
                 {UiUtils::FR, "", "éœß go\nnow", 40}};
    DataMultiLanguage["go"].text = "éœß go\\nnow";
    for (const auto& [language, font, shown, size] : cases) {
        UiUtils::CurLanguage = language;
        Label* label = UiUtils::createLabel("go", {.font = font, .size = 50});
        EXPECT_EQ(label->string(), shown) << language << font;
        label->setString("éœß go\nnow");
        EXPECT_EQ(label->string(), shown) << "set later, " << language << font;
        EXPECT_FLOAT_EQ(label->fontSize(), size) << language << font;
    }
}

TEST_F(LabelsTest, fieldsGetTheirLineHeightOnlyWithTheGamesOwnFonts) {
    const auto secondLine = [this](int lineHeight) {
        const auto height = [&](Name text) {
            return scene().field(plain(text), {}, {500, 0}, lineHeight)->contentSize().height;
        };
        return height("a\nb") - height("a");
    };
    EXPECT_NEAR(secondLine(45), 67, 0.01);
    for (const int tooLow : {20, 0})
        EXPECT_NEAR(secondLine(tooLow), 44, 0.01) << "lines of 40 touch";
    UiUtils::CurLanguage = UiUtils::FR;
    EXPECT_NEAR(secondLine(45), engine::Font::get("")->lineHeight(32), 1);
}

TEST_F(LabelsTest, aLongTitleShrinksToItsButton) {
    addFrame("button.png", 200, 80);
    const auto title = [](Name text) {
        return titleOf(UiUtils::createWbxButton("button.png", {}, plain(text), {}));
    };
    EXPECT_EQ(title("OK")->scale(), 1);
    EXPECT_NEAR(title("A very long way to say yes")->box().size.width, 160, 0.01);
}

TEST_F(LabelsTest, aTranslationShrinksToWhatItLiesOn) {
    constexpr TextStyle kStyle{.font = Font_SYS_ArialBoldMT, .size = 40};
    const Text words = plain("Geschwindigkeit");
    addFrame("plate.png", 260, 90);
    const auto plate = scene().picture("plate.png").at(500, 900);
    const auto inside = plate.label(words, kStyle).centred(),
               above = scene().label(words, kStyle).at(500, 900),
               beside = scene().label(words, kStyle).at(500, 700);
    const auto field = scene().field(words, kStyle, {250, 60}).at(500, 500);
    const auto lines = scene().field(plain("a b c d e f"), kStyle, {60, 100}).at(500, 300);
    kit.app().setDrawing(true);
    kit.frame();
    for (const auto& label : {inside, above, beside, field, lines})
        EXPECT_EQ(label->fontSize(), 40) << "the screens are made for English";

    UiUtils::CurLanguage = UiUtils::DE;
    for (const auto& label : {inside, above, beside, field, lines})
        UiUtils::updateLabel(label, plain(label->string()), kStyle);
    kit.frame();
    EXPECT_LE(inside->contentSize().width, 260);
    EXPECT_LE(above->contentSize().width, 260);
    EXPECT_EQ(beside->fontSize(), 40);
    EXPECT_EQ(field->lines(), 1) << "no word is cut";
    EXPECT_LT(lines->fontSize(), 40);

    inside->setString("OK");
    kit.frame();
    EXPECT_EQ(inside->fontSize(), 40);
    inside->setString(words.value);
    kit.frame();
    EXPECT_LE(inside->contentSize().width, 260) << "what is set later has to fit too";
}

TEST_F(LabelsTest, whatIsWrittenWithoutBlanksGoesOnInTheNextLineAtItsFullSize) {
    constexpr TextStyle kStyle{.font = Font_SYS_ArialBoldMT, .size = 40};
    kit.app().setDrawing(true);
    for (const auto language : {UiUtils::FR, UiUtils::JP})
        for (const char* name :
             {"名前がとても長いプレイヤーです", "ยินดีต้อนรับยินดีต้อนรับยินดีต้อนรับ", "Anna Maria Josefina"}) {
            UiUtils::CurLanguage = language;
            const auto field = scene().field(plain(name), kStyle, {400, 100}).at(500, 500);
            kit.frame();
            EXPECT_EQ(field->fontSize(), 40) << name << language;
        }
}

TEST_F(LabelsTest, aTranslationKeepsItsSizeWhileItPopsUpRunsCountsOrFlows) {
    UiUtils::CurLanguage = UiUtils::DE;
    constexpr TextStyle kStyle{.font = Font_SYS_ArialBoldMT, .size = 40};
    const Text words = plain("Geschwindigkeit 19");
    addFrame("plate.png", 260, 90);
    const auto plate = scene().picture("plate.png").at(500, 900);
    const auto still = plate.label(words, kStyle).centred(), popping = plate.label(words, kStyle).centred(),
               landing = plate.label(words, kStyle).centred();
    const auto strip = plate.add(createMarquee({200, 90}, 100, false, words, kStyle)).at(30, 0);
    const float width = still->contentSize().width;
    const auto lines = scene().add(createRichLabel(width + 1, {{words.value, kStyle}, {"km", kStyle}}));
    lines.at(500, 500);
    popping.scale(0)->run(scaleTo(1, 1));
    landing.scale(4)->run(scaleTo(1, 1));
    kit.app().setDrawing(true);
    kit.frame();
    const float size = still->fontSize();
    EXPECT_LT(size, 40);
    EXPECT_EQ(popping->fontSize(), size);
    EXPECT_EQ(landing->fontSize(), size);
    for (const Ptr<Node>& copy : strip->children())
        EXPECT_EQ(dynamic_cast<Label&>(*copy).fontSize(), 40);
    for (const Ptr<Node>& line : lines->children())
        for (const Ptr<Node>& part : line->children())
            EXPECT_EQ(dynamic_cast<Label&>(*part).fontSize(), 40) << "the line was broken where it is full";

    still->setString("Geschwindigkeit 20");
    EXPECT_EQ(still->fontSize(), size);
}

TEST_F(LabelsTest, registeredLabelsFollowTheLanguageUnlessTheyWereDropped) {
    struct : RefreshLanguageUI {
    } screen;
    DataMultiLanguage["play"].text = "Play";
    const auto kept = scene().add(screen.createRefreshTextFieldWithInfo("play", {}, {{300, 100}}));
    Label* dropped = screen.createRefreshLabelWithInfo("play", {});
    kit.frame();

    UiUtils::CurLanguage = UiUtils::FR;
    DataMultiLanguage["play"].text = "Jouer";
    screen.refreshLanguageLabels();
    EXPECT_EQ(kept->string(), "JOUER");
    EXPECT_EQ(kept->contentSize(), (Size{300, 100}));
    EXPECT_EQ(dropped->string(), "Play");
}

TEST(TextFormat, fillsInOnlyWhatFits) {
    EXPECT_EQ(filled("%s has %d", std::string("Ann"), 3), "Ann has 3");
    EXPECT_EQ(filled("50% off%% %d%", 7), "50off 7");
    EXPECT_EQ(filled("%s|%d|%s%n", 1, 2), "|2|");
    EXPECT_EQ(filled("%d%折", 5), "5折");
    EXPECT_EQ(UiUtils::strTransTime("1.5") + UiUtils::strTransTime("0.25") + UiUtils::strTransTime("2"),
              "1h30m15m2h");
}

TEST(TextFormat, neverCutsACharacter) {
    const struct {
        const char* text;
        size_t budget;
        const char* clipped;
    } cases[] = {{"abcdefghijkl", 12, "abcdefghijkl"},
                 {"abcdefghijklm", 12, "abcdefghijkl..."},
                 {"一二三四五", 12, "一二三四..."},
                 {"一二三", 4, "一二..."},
                 {"ééé", 3, "éé..."},
                 {"😀😀", 1, "😀..."},
                 {"abc", 0, "abc"},
                 {"ab\xE4", 3, "ab\xE4"}};
    for (const auto& [text, budget, clipped] : cases)
        EXPECT_EQ(UiUtils::clippingString(text, budget), clipped);

    std::vector<std::string> words;
    for (int at = 0; at != -1;)
        words.push_back(UiUtils::clippingOneWord("ab  déjà cd一二 x  ", at, at));
    EXPECT_THAT(words, ElementsAre("ab  ", "déjà ", "cd一", "二", " x  "));
}

// In the scripts that the pack's fonts have.
TEST_F(LabelsTest, aNameShowsWhatCanBeWrittenOfIt) {
    DataMultiLanguage["popup_option_default"].text = "Player";
    const struct {
        const char *name, *shown;
    } cases[] = {{"", "Player"},
                 {"🎉👍🏽", "Player"},
                 {"👩🏽‍🚀 ❤️", "Player"},
                 {"علي", "Player"},
                 {"\u3164\u200d ", "Player"}, // blanks that pass for letters
                 {"🌸 Tom 🎉 Jerry👍🏽", "Tom Jerry"},
                 {"Tom🎉Jerry", "Tom Jerry"},
                 {"Łukasz Ñandú", "Łukasz Ñandú"},
                 {"Александра", "Александра"},
                 {"น้ำ ที่นี่", "น้ำ ที่นี่"},
                 {"山田　太郎", "山田 太郎"},
                 {"김민준 ★", "김민준 ★"}};
    for (const auto& [name, shown] : cases)
        EXPECT_EQ(UiUtils::transPetName(name), shown) << name;
}

TEST(TextFormat, splitsAtAnyOfTheDelimiters) {
    std::vector<int> numbers{9};
    VisibleRect::stringToIntVector(",1,, -2;x;3a,", numbers, ",;");
    EXPECT_THAT(numbers, ElementsAre(1, -2, 0, 3));
}

} // namespace
