/*
 * Lays the awards out in rows at the bottom of a bubble, with the hint above them, and fits the
 * bubble to both. initAwards and initHint each return a group, left empty when there is nothing to
 * show, so that init can measure the two before it places them.
 */
#include "ui/notices/PopupLayerAwardPreview.h"

#include <algorithm>

#include "ui/awards/AwardRows.h"
#include "ui/widgets/RichLabel.h"

using namespace ui;

namespace {

constexpr Size kCell{170, 160};
constexpr float kPlusGap = 30, kLeastHeight = 200;

} // namespace

bool PopupLayerAwardPreview::init(const AwardPreviewData& data) {
    makeBubble(data.position, data.anchorSize, data.direction);
    const auto grid = initAwards(data), hint = initHint(data);
    const Size gridSize = grid->contentSize(), hintSize = hint->contentSize();
    // One row of awards already needs 160 + 2 * 40 = 240, so the least height of 200 matters only
    // for a hint that stands alone.
    const Size size{std::max(gridSize.width, hintSize.width) + 2 * kMargin.width,
                    std::max(gridSize.height + hintSize.height + 2 * kMargin.height, kLeastHeight)};
    setBodySize(size);
    grid.anchor(0.5f, 0).at(size.width / 2, kMargin.height);
    if (data.award.empty())
        hint.anchor(0.5f, 0.5f).centred();
    else
        hint.anchor(0.5f, 1).at(size.width / 2, size.height - kMargin.height);
    intoAnimate();
    return true;
}

Ui<Node> PopupLayerAwardPreview::initAwards(const AwardPreviewData& data) {
    const auto grid = m_body.group().named("awards");
    const Awards awards = awardsOf(data.award);
    if (awards.empty()) return grid;

    const RowLengths lengths = rowsOf(awards.size(), awards.size() == 5 || awards.size() == 6 ? 3 : 4);
    const float gap = data.showPlus ? kPlusGap : 0, step = kCell.width + gap;
    // Gaps lie between cells only, so one is taken off: three cells with plus signs are 3 * 200 -
    // 30 = 570 wide.
    const Size size{lengths[0] * step - gap, lengths.size() * kCell.height};
    const Vec2 first{size.width / 2, size.height - kCell.height / 2 + 10};
    const auto widgets = awardRows(grid, AwardPage_Preview, awards, {lengths, first, {step, kCell.height}});
    // The first widget of a row gets no plus before it: with rows of three, those are indices 0
    // and 3.
    for (size_t i = 0; i < widgets.size() && data.showPlus; ++i)
        if (i % lengths[0] != 0)
            grid.picture("common_plus.png").at(widgets[i]->position() - Vec2{step / 2, 0});
    return grid.sized(size);
}

Ui<Node> PopupLayerAwardPreview::initHint(const AwardPreviewData& data) {
    const auto hint = m_body.group().named("hint");
    if (data.hint.empty()) return hint;
    // The text is made at twice its shown size, so a hintWidth of 300 wraps at 600, and the
    // measured size is halved below.
    Node* text = data.hintWidth == 0
                     ? UiUtils::createLabel(plain(data.hint), kSentence)
                     : createRichLabel(2 * data.hintWidth, {{data.hint, kSentence}}, Align::Centre);
    const Size size = hint.add(text).scale(0.5f).centred()->contentSize() * 0.5f;
    return hint.sized({size.width + 40, size.height + 20});
}
