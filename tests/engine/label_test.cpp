#include "engine/label.h"

#include "base/log.h"
#include "base/utf.h"
#include "engine/action.h"
#include "engine/counters.h"
#include "engine/layer.h"
#include "engine/rich_text.h"
#include "engine/shortened.h"
#include "engine/sprite.h"
#include "tests/engine/gallery.h"

namespace engine {
namespace {

class Texts : public Gallery {
protected:
    Texts()
        : Gallery(800) {
        scene().add(make<ColorLayer>(Color4B{60, 90, 140}), -1);
    }
    Label* put(std::string_view text, float size, float x, float y) {
        auto* label = make<Label>(text, "Arial-BoldMT", size);
        label->setPosition(x, y);
        scene().add(label);
        return label;
    }
};

TEST_F(Texts, EveryScriptLooksRight) {
    put("Ça va? Größe, Łódź, Ñandú", 40, 400, 750);
    put("消除三个相同的糖果", 40, 400, 690);
    put("おめでとう！レベルクリア", 40, 400, 630);
    put("ยินดีด้วย! น้ำ ที่นี่", 40, 400, 570);
    put("∞ ₹ ￥ ¥ 100%", 40, 400, 510);

    Label* outlined = put("Level 1234", 60, 200, 430);
    outlined->setTextColor({255, 220, 0});
    outlined->setOutline({120, 40, 0}, 5);
    outlined->setShadow({0, 0, 0, 160}, {6, -6}, 3);
    Label* half = put("Level 1234", 120, 600, 430); // as the game makes them: double size at half scale
    half->setScale(0.5f);
    half->setOutline({120, 40, 0}, 10);

    Label* box = put("Swap two pieces to make a line of three, then clear the whole board.", 30, 200, 250);
    box->setBox({300, 200});
    box->setAlign(Align::Centre, Align::Centre);
    Label* right = put("一二三四五六七八九十，一二三四五六七八九十。", 30, 600, 250);
    right->setBox({270, 0});
    right->setAlign(Align::End);
    const std::string cut = std::string("Cut in ยิ").substr(0, 12);
    EXPECT_EQ(put(cut, 30, 600, 60)->contentSize().width, put("Cut in ย", 30, 600, 60)->contentSize().width);

    const Ptr<Image> shown = picture("text");
    EXPECT_EQ(recentLog().size(), 0u);
    const auto inked = [&](Rect area) {
        int count = 0;
        for (int y = int(area.minY()); y < int(area.maxY()); ++y)
            for (int x = int(area.minX()); x < int(area.maxX()); ++x)
                count += at(*shown, float(x), float(y)).r > 200;
        return count;
    };
    for (const float y : {750.0f, 690.0f, 630.0f, 570.0f, 510.0f})
        EXPECT_GT(inked({100, y - 25, 600, 50}), 1500) << y;
    EXPECT_GT(inked({60, 400, 280, 60}), 2000);
}

TEST_F(Texts, SizesAreRightBeforeAnythingIsDrawn) {
    Label* label = put("Moves", 40, 0, 0);
    const Size one = label->contentSize();
    EXPECT_NEAR(one.width, 40 * (0.833 + 0.611 + 0.556 + 0.556 + 0.556), 3); // about Arial Bold's widths
    EXPECT_NEAR(one.height, 40 * 1.15, 0.5);
    label->setFontSize(80);
    EXPECT_EQ(label->contentSize(), one * 2);
    label->setFontSize(40);
    label->setOutline({0, 0, 0}, 8); // takes no room
    EXPECT_EQ(label->contentSize(), one);

    struct Case {
        const char* text;
        Size box;
        float maxLine;
        int lines;
        float width; // -1: any
    };
    const float w = one.width;
    const Case cases[] = {
        {"Moves Moves", {}, 0, 1, -1},
        {"Moves\nMoves", {}, 0, 2, w},
        {"Moves Moves Moves", {w + 1, 0}, 0, 3, w + 1},
        {"Moves Moves Moves", {}, w + 1, 3, w},
        {"MovesMovesMoves", {w + 1, 0}, 0, 3, w + 1}, // cut, as there is no blank
        {"Moves Moves", {300, 200}, 0, 1, 300},
        {"三个相同的糖果", {81, 0}, 0, 4, 81},
        {"三个，相同", {81, 0}, 0, 3, 81}, // the comma begins no line
        {"", {}, 0, 1, 0},
        {"\n", {}, 0, 2, 0},
    };
    for (const Case& c : cases) {
        label->setBox(c.box);
        label->setMaxLineWidth(c.maxLine);
        label->setString(c.text);
        EXPECT_EQ(label->lines(), c.lines) << c.text;
        if (c.width >= 0) {
            EXPECT_NEAR(label->contentSize().width, c.width, 0.01) << c.text;
        }
        const float natural = one.height * static_cast<float>(c.lines);
        EXPECT_NEAR(label->contentSize().height, c.box.height > 0 ? c.box.height : natural, 0.01) << c.text;
    }
}

TEST_F(Texts, LinesEndWhereAReaderExpectsIt) {
    const struct {
        const char *text, *fits, *lines; // the lines have room for `fits`
    } cases[] = {
        {"三个相「同」", "三个相「", "三个相\n「同」"},
        {"三个相(同)", "三个相(", "三个相\n(同)"},
        {"点击\"开始\"", "点击\"", "点\n击\"开\n始\""},
        {"太棒了——继续", "太棒了—", "太棒\n了——继\n续"},
        {"只要￥600", "只要￥", "只要\n￥600"},
        {"获得1,000金币", "获得1,0", "获得\n1,000\n金币"},
        {"がんばれ～！", "がんばれ", "がんば\nれ～！"},
        {"あと三ヶ月", "あと三", "あと\n三ヶ月"},
        {"ยินดีต้อนรับ", "ยินดีต้อนรั", "ยินดี\nต้อนรับ"},
        {"ลองเล่นบ่อยๆ", "ลองเล่นบ่อย", "ลองเล่น\nบ่อยๆ"},
        {"ลองเล่นบ่อย ๆ", "ลองเล่นบ่อย ", "ลองเล่น\nบ่อย ๆ"},
        {"Encore bravo !", "Encore bravo ", "Encore\nbravo !"},
    };
    const Font& font = *Font::get("");
    const auto baseLines = [&](std::string_view text, float room) {
        TextLayout layout;
        font.layOut(text, 40, {.maxLineWidth = room}, layout);
        std::vector<float> heights;
        for (const PlacedGlyph& glyph : layout.glyphs)
            heights.push_back(glyph.place.y);
        return heights;
    };
    for (const auto& [text, fits, lines] : cases)
        EXPECT_EQ(baseLines(text, font.measure(fits, 40).width + 0.1f), baseLines(lines, 0)) << text;
}

TEST_F(Texts, LinesInSeveralColoursAreAsFullAsOthers) {
    const float room = Font::get("")->measure("Collect everything", 40).width + 0.1f;
    const auto makeLabel = [](size_t, const std::string& part) { return make<Label>(part, "", 40); };
    const auto lines = flowIntoLines({"Collect ", "everything ", "now twice"}, room, makeLabel);
    ASSERT_EQ(lines.size(), 2u);
    EXPECT_EQ(lines[1].front()->string(), "now twice");
}

// Both languages write this sign, each in its own way.
TEST_F(Texts, ChineseAndJapaneseHaveFontsOfTheirOwnUnlessTheTypefaceHasTheSign) {
    Files::write(folder() + "own.otf", *Files::readBytes("sans.otf"));
    const auto fileOf = [](std::string_view font, bool japanese) {
        writesJapanese = japanese;
        TextLayout layout;
        Font::get(font)->layOut("直", 40, {}, layout);
        writesJapanese = false;
        return layout.glyphs.at(0).file;
    };
    const auto &helpers = Font::get("")->files(), &own = Font::get("own.otf")->files();
    EXPECT_EQ(fileOf("", true), helpers.front().get());
    EXPECT_EQ(fileOf("", false), helpers.back().get());
    EXPECT_EQ(fileOf("own.otf", true), own.front().get());
    EXPECT_EQ(fileOf("own.otf", false), own.front().get());
}

TEST_F(Texts, WhatHasNoRoomIsCutBetweenTwoLetters) {
    const struct {
        const char *text, *room, *shown;
        int lines = 1;
    } cases[] = {
        {"Alexandra", "Alexandra", "Alexandra"},
        {"Alexandra", "Alexan...", "Alexan..."},
        {"Anna Maria", "Anna ...", "Anna..."},
        {"Александра", "Алекса...", "Алекса..."},
        {"三个相同的糖果", "三个相同...", "三个相同..."},
        {"น้ำน้ำน้ำ", "น้ำน้...", "น้ำ..."},      // a vowel behind its consonant
        {"เก่งเก่งเก่ง", "เก่งเ...", "เก่ง..."}, // and one before it
        {"A👩🏽‍🚀👩🏽‍🚀👩🏽‍🚀", "A👩🏽‍🚀👩🏽...",
         "A👩🏽‍🚀..."},
        {"MovesMovesMoves", "Moves", "MovesMov...", 2},
        {"Moves", "", "..."},
    };
    for (const auto& [text, room, shown, lines] : cases)
        EXPECT_EQ(shortened(text, 40, Font::get("")->measure(room, 40).width + 0.1f, lines), shown);
}

TEST_F(Texts, AHalfClearOutlineIsEvenWhereLettersOverlap) {
    float y = 700;
    for (const float scale : {1.0f, 0.8f, 0.5f, 0.0f}) { // 0: as one picture
        Label* label = put("Play AVATAR\nWin 100", 70, 400, std::exchange(y, y - 190));
        label->setOutline({0, 0, 0, 128}, 8);
        scale > 0 ? label->setScale(scale) : void(label->textSprite());
    }
    const Ptr<Image> shown = picture("half_clear_outline");
    int outline = 0, blots = 0;
    for (int row = 0; row < 800; ++row)
        for (int column = 0; column < 800; ++column) {
            const int blue = shown->pixel(column, row).b; // 140 on the ground
            outline += std::abs(blue - 70) <= 2;
            blots += blue < 66;
        }
    EXPECT_GT(outline, 40'000);
    EXPECT_LT(blots, 100); // a tail of the upper line may touch the lower one
}

TEST_F(Texts, EqualSettingsAndRunningClocksCostNothing) {
    Label* clock = put("00:00", 60, 400, 400);
    clock->setOutline({0, 0, 0}, 3);
    frames(1);
    const Counters before = counters;
    for (int i = 0; i < 1000; ++i) {
        clock->setString("00:00");
        clock->setFont("Arial-BoldMT", 60);
        clock->setTextColor({});
        clock->setBox({});
    }
    EXPECT_EQ(counters.textLayouts, before.textLayouts);
    EXPECT_EQ(counters.newGlyphs, before.newGlyphs);

    clock->run(act::forever(act::sequence({act::scaleTo(0.2f, 1.2f), act::scaleTo(0.2f, 0.4f)})));
    char text[16];
    for (int i = 0; i < 75; ++i) { // all digits, and three rounds of the action
        std::snprintf(text, sizeof text, "%02d:%02d", i / 60, i % 60);
        clock->setString(text);
        frames(1);
    }
    EXPECT_LE(counters.newGlyphs - before.newGlyphs, 2 * 10u); // ten digits, each with its outline
}

TEST_F(Texts, RichTextFlowsInCommonLines) {
    const std::vector<TextRun> runs{{"Collect ", "", 40, {}},
                                    {"100", "", 80, {255, 220, 0}},
                                    {" stars to open the golden gate.\nGood luck!", "", 40, {}}};
    auto* natural = make<RichText>(Size{}, runs);
    EXPECT_EQ(natural->contentSize().height, Font::get("")->lineHeight(80) + Font::get("")->lineHeight(40));
    auto* rich = make<RichText>(Size{400, 0}, runs);
    EXPECT_EQ(rich->contentSize().width, 400);
    EXPECT_NEAR(rich->contentSize().height, Font::get("")->lineHeight(80 + 3 * 40), 0.1);
    rich->setPosition(400, 600);
    scene().add(rich);

    // One line ends in the middle of a run, and a word that has no room left goes down whole.
    auto* tight = make<RichText>(Size{200, 0},
                                 std::vector<TextRun>{{"Collect ", "", 40, {}}, {"everything", "", 30, {}}});
    tight->setPosition(400, 300);
    scene().add(tight);
    EXPECT_NEAR(tight->contentSize().height, Font::get("")->lineHeight(40 + 30), 0.1);
    tight->setRuns({{"三个相同的", "", 40, {}}, {"！继续", "", 40, {255, 220, 0}}}); // "！" begins no line
    EXPECT_EQ(TestKit::texts(*tight), (std::vector<std::string>{"三个相同", "的", "！继续"}));
    picture("rich_text");
}

// For shader programs that need the whole text in one texture.
TEST_F(Texts, ATextCanBeOneSprite) {
    Label* label = put("Season", 100, 400, 400);
    label->setTextColor({255, 0, 0});
    label->setOutline({0, 0, 0}, 4);
    Sprite* sprite = label->textSprite();
    ASSERT_TRUE(sprite);
    EXPECT_NEAR(sprite->contentSize().width, label->contentSize().width + 8, 1);
    label->setString("Season");
    EXPECT_EQ(label->textSprite(), sprite);
    label->setString("Seasons");
    EXPECT_NE(label->textSprite(), sprite);
    const Ptr<Image> shown = picture("text_sprite");
    int red = 0;
    for (float x = 200; x < 600; ++x)
        red += at(*shown, x, 400) == kRed;
    EXPECT_GT(red, 80);
    label->setString("");
    EXPECT_EQ(label->textSprite(), nullptr);
}

TEST_F(Texts, AnEmojiLeavesAGapAndNoBox) {
    const float alone = put("Tom", 60, 400, 700)->contentSize().width;
    EXPECT_GT(put("Tom👍🏽", 60, 400, 600)->contentSize().width, alone);
    put("🎉👍🏽", 60, 400, 400);
    const Ptr<Image> shown = picture("emoji");
    for (float y = 360; y < 440; ++y)
        for (float x = 300; x < 500; ++x)
            ASSERT_LT(at(*shown, x, y).r, 100) << x << ", " << y;
}

TEST_F(Texts, AMarkThatItsLettersFontLacksLeavesNoBox) {
    EXPECT_EQ(Font::get("")->measure("n\u0336n\u0336", 40), Font::get("")->measure("nn", 40));
}

TEST_F(Texts, MissingFontsFallBack) {
    auto* label = make<Label>("Moves", "no such font.ttf", 40.0f);
    auto* known = make<Label>("Moves", "", 40.0f);
    EXPECT_EQ(label->contentSize(), known->contentSize());
    EXPECT_TRUE(logHas("no such font.ttf"));
}

} // namespace
} // namespace engine
