#pragma once

#include <array>
#include <map>

#include "engine/clip.h"
#include "events/collection/UserDataActivityJigsaw.h"
#include "ui/popup/PopupLayerBase.h"

namespace engine {
class Button;
}

// The jigsaw's own screen: a picture of four by four pieces that stars light up, a gift for each row and
// column, and a head for the whole. It asks for whatever is due and shows what the replies have granted.
// A piece or gift that the event lacks is left out.
class PopupLayerActJigsawMain : public PopupLayerBase {
public:
    bool init() override;
    void update(float dt) override;
    void intoAnimate(ui::Call) override {}
    void layerClose() override;

private:
    static constexpr int kSide = 4, kPieces = kSide * kSide; // ids run from 1, as one reads
    static constexpr float kCell = 220, kPicture = kSide * kCell;
    static constexpr Vec2 kMiddle{kPicture / 2, kPicture / 2};
    static constexpr int kHelpZ = 1000;

    // Each layer shows a picture through the pieces that lie in its stencil.
    enum PictureLayer { Unlit = 1, Lit, LightingUp };
    struct PieceInfo {
        int shape;
        float rotation;
        Vec2 position;
    };
    // Gifts 1 to 4 stand under the columns, 5 to 8 beside the rows from the bottom up.
    struct GiftBoxInfo {
        int look, boxKind;
        Vec2 position; // from the picture's lower left corner
    };
    static const std::array<PieceInfo, kPieces> s_mapPieceInfo;
    static inline std::map<int, GiftBoxInfo> s_mapGiftBoxInfo;

    static const StrDataJigsaw::PieceInfo* pieceOf(int id); // null when there is none
    static const StrDataJigsaw::GiftInfo* giftOf(int id);
    static bool isLit(int pieceId) { return pieceOf(pieceId) && pieceOf(pieceId)->lighted; }
    static std::string pictureName(const char* part) { return "single/" + DataJigsaw.picture(part); }

    // --- PopupLayerActJigsawMain.cpp: building, the clock, the stars and the buttons ---
    void initData();
    void initUI();
    void initBottom(float extraHeight);
    void initPicture();
    void initPiece(int id);
    void initGiftBox(int id, const GiftBoxInfo& info);
    void initHead();
    void playOpening();
    bool updateTimeUI();
    void setStarNum(int count);
    void updateStarNum();
    void refreshListener();
    int pieceAt(Vec2 point) const; // 0 outside the picture
    void onClickBtnOK();
    void showOver(PopupLayerEnum popup);

    // --- JigsawSequences.cpp: requests, and the shows of their replies ---
    void tryUnlockPiece(int pieceId);
    void tryClaimGift();
    static bool isGiftDue(int giftId);
    void await(RequestNetEnum request, ui::Name reply, std::function<void(void*)> show);
    void changePiece(int pieceId, PictureLayer layer);
    void playOnPicture(ui::Ui<ui::Skeleton> effect, ui::Name animation, Vec2 place, int sound);
    void showUnlockPiece(int pieceId);
    void showClaimGift(int giftId);
    void showGetHead();
    void updateUnlockPiece();
    void updateHead();
    void onClickBtnGift(int giftId);
    void onClickBtnHead(engine::Button* button);

    // --- JigsawHints.cpp ---
    void showHint();
    void hideHint();
    void showGuideIfDue();
    void showGuide();

    std::map<int, ui::Ui<Node>> m_layerStencils, m_pieceSprites;
    std::map<int, engine::Button*> m_giftButtons;
    std::vector<ui::Ui<ui::Skeleton>> m_hintAnimations;
    ui::Ui<Node> m_plate, m_grayPicture, m_fullPicture, m_gridNet, m_unlockClip, m_okButton;
    ui::Ui<ui::Label> m_timeLabel, m_starLabel, m_tipsText;
    ui::Ui<ui::Skeleton> m_starBurst, m_feedbackEffect;

    // Not made when the screen opens on a finished picture.
    ui::Ui<ui::Skeleton> m_unlockEffect, m_lineEffect, m_pictureEffect, m_headAnimation;
    ui::Ui<Node> m_headFrame;
    const engine::Bone *m_pieceBone = nullptr, *m_headBone = nullptr;

    bool m_headFlies = false, m_guided = false;
    float m_shownValue = 0, m_starStep = 0; // of the star counter; the step is that of one frame
    int m_targetStar = 0;
};
