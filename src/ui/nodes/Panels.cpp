// Pictures that are put together: mirrored panels, gift boxes, tiles.

#include <algorithm>

#include "engine/skeleton.h"
#include "engine/sprite.h"
#include "ui/UiUtils.h"
#include "ui/nodes/WbxButton.h"
#include "ui/resources/SpriteFactory.h"

using namespace engine;

namespace {

constexpr Vec2 kMiddle{0.5f, 0.5f};

// The picture is the upper left piece, so a piece whose anchor is on its left or upper edge is a mirror
// image.
struct Piece {
    const char* name;
    Vec2 anchor;
};
struct PieceGrid {
    int columns, rows;
    Piece pieces[4];
};
// Indexed by PieceStyle, so the rows must stand in the order of that enum, from Normal to Corners.
// checkPieceStyle() tells the styles apart by the first name of each row, so these names must
// differ.
constexpr PieceGrid kGrids[] = {
    {1, 1, {{UiUtils::PieceNormal, kMiddle}}},
    {2, 1, {{UiUtils::PieceLeft, {1, 0.5f}}, {UiUtils::PieceRight, {0, 0.5f}}}},
    {1, 2, {{UiUtils::PieceTop, {0.5f, 0}}, {UiUtils::PieceBottom, {0.5f, 1}}}},
    {2,
     2,
     {{UiUtils::PieceLeftTop, {1, 0}},
      {UiUtils::PieceRightTop, {0, 0}},
      {UiUtils::PieceBottomLeft, {1, 1}},
      {UiUtils::PieceBottomRight, {0, 1}}}},
};

Node* makeHolder(Size size) {
    auto* holder = make<Node>();
    holder->setAnchor(kMiddle);
    holder->setContentSize(size);
    return holder;
}

} // namespace

// With cap insets the pieces share the given size: 200 by 100 in four corners makes pieces of 100
// by 50. Without them the size is ignored and each piece is as large as its picture. A style
// outside the enum's range gives null.
Node* UiUtils::createPiecePanel(const std::string& image, PieceStyle style, Size size, Rect capInsets) {
    if (style < Normal || style > Corners) return nullptr;
    const PieceGrid& grid = kGrids[style];
    SpriteFrame* frame = Common::SpriteFactory::GetInstance()->GetFrame(image);
    const bool stretches = capInsets != Rect{};
    const Size each = stretches ? Size{size.width / grid.columns, size.height / grid.rows} : frame->size();

    Node* panel = makeHolder({each.width * grid.columns, each.height * grid.rows});
    for (int i = 0; i < grid.columns * grid.rows; ++i) {
        const Piece& piece = grid.pieces[i];
        Sprite* sprite = stretches ? make<NineSlice>(frame, capInsets) : make<Sprite>(frame);
        sprite->setContentSize(each);
        // All pieces sit on the panel's middle, and the anchor moves each to its side. The anchor
        // {1, 0} puts a piece to the left and above; {0, 1} puts it to the right and below,
        // mirrored both ways.
        sprite->setAnchor(piece.anchor);
        sprite->setFlippedX(piece.anchor.x == 0);
        sprite->setFlippedY(piece.anchor.y == 1);
        sprite->setPositionInParent(kMiddle);
        panel->add(sprite, 0, piece.name);
    }
    return panel;
}

// Goes by the names that createPiecePanel() gave to the pieces, and returns -1 if none is found.
int UiUtils::checkPieceStyle(const Node* panel) {
    for (int style = Normal; style <= Corners; ++style)
        if (panel->child(kGrids[style].pieces[0].name)) return style;
    return -1;
}

// A type that is neither skeleton nor picture gives an empty holder, not null, so the result can
// be placed in any case.
Node* UiUtils::makeGiftBox(int type, int index) {
    auto* holder = make<Node>();
    Node* box = nullptr;
    if (type == GiftBoxSkeleton) {
        box = make<Skeleton>("spine_ui_rewardsbox.json", "spine_ui_rewardsbox_#0.atlas");
        // The negative width mirrors the skeleton.
        box->setScale(-0.45f, 0.45f);
    } else if (type == GiftBoxPicture) {
        box = make<Sprite>();
    } else {
        return holder;
    }
    // refreshGiftBox() finds the box by this tag, so it must be set before the call below.
    box->setTag(type);
    holder->add(box, 0, GiftBox);
    refreshGiftBox(holder, type, index);
    return holder;
}

bool UiUtils::refreshGiftBox(Node* holder, int type, int index) {
    constexpr int kBigBox = 7, kLastSkin = 9;
    // An index of 12 becomes 7 for a picture and 9 for a skeleton; 0 becomes 1.
    index = std::clamp(index, 1, type == GiftBoxPicture ? kBigBox : kLastSkin); // the server chooses it
    Node* box = holder ? holder->childByTag(type) : nullptr;
    // Both the class of the node and the type must fit. A missing holder or a box of another type
    // ends in false, with nothing changed.
    if (auto* skeleton = dynamic_cast<Skeleton*>(box); skeleton && type == GiftBoxSkeleton) {
        skeleton->setSkin(std::to_string(index));
        skeleton->setSetupPose();
        skeleton->setAnimation("breath", true);
        skeleton->advance(0);
        return true;
    }
    if (auto* sprite = dynamic_cast<Sprite*>(box); sprite && type == GiftBoxPicture) {
        sprite->setScale(index == kBigBox ? 0.72f : 1);
        sprite->setFrame(ui::filled("daily_reward_giftbox_%d.png", index));
        return true;
    }
    return false;
}

WbxButton* UiUtils::createOpaqueButton(Size size, bool bounce) {
    WbxButton* button = WbxButton::create("common_btn_opaque_1.png");
    button->setCapInsets({11, 1, 1, 1});
    button->setContentSize(size);
    button->setBounceEnable(bounce);
    return button;
}

Node* UiUtils::createRepeatImage(const std::string& image, uint32_t color, Size size, float scale) {
    const float shown = scale * AUTORES_SCALE;
    Sprite* tiles = Sprite::fromFile(image);
    tiles->texture()->setRepeat(true);
    // A rectangle larger than the texture repeats it. It is divided by the scale that is applied
    // below: for a width of 400 at 0.5 it spans 800, which is shown as 400 again. The scale must
    // not be 0.
    tiles->setTextureRect({{}, size * (1 / shown)});
    tiles->setColor(int32ToColor3B(color));
    tiles->setOpacity(int32ToColor4B(color).a);
    tiles->setScale(shown);
    tiles->setPositionInParent(kMiddle);
    Node* holder = makeHolder(size);
    holder->add(tiles);
    return holder;
}
