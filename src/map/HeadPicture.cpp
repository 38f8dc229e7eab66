#include "map/HeadPicture.h"

#include "ui/widgets/SpriteEx.h"

using namespace ui;

bool HeadPicture::init(const Look& look) {
    constexpr float kFrameScale = 0.81f;
    setPicture(this, "friends_head_tx_bg.png");
    const Ui head{this};
    const Vec2 middle = UiUtils::sizeToVec2(contentSize()) / 2;

    const std::string source = UiUtils::transHeadUrl(look.head, look.self);
    const bool download = UiUtils::checkUseFbHead(look.head, look.self);
    head.add(SpriteEx::createWithUrl(download ? source : "", contentSize(),
                                     download ? look.whileLoading : source),
             kUnderFrameZ)
        .at(middle);

    const auto frame = [&](Name picture) {
        return head.picture(picture).scale(kFrameScale).z(kUnderFrameZ + 1);
    };
    m_normalFrame = frame("head_frame_1.png").at(middle - Vec2{0, 8}).named("TAG_SP_HEAD_FRAME_1");
    m_privilegeFrame = frame("head_frame_2.png").at(middle).named("TAG_SP_HEAD_FRAME_2");
    setPrivileged(look.privileged);
    return true;
}

void HeadPicture::setPrivileged(bool on) {
    m_normalFrame->setVisible(!on);
    m_privilegeFrame->setVisible(on);
}
