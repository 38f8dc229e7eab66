#pragma once

#include "board/config/MissionTypes.h"
#include "gamedata/DataGame.h"
#include "gamedata/PlayedLevel.h"
#include "level/GameDirector.h"
#include "store/screens/StorePopup.h"

// The video has paid for a continue of the level that is played.
inline constexpr char Msg_ContinueVideoPaid[] = "Msg_ContinueVideoPaid";

// The base of the two offers to go on with a lost level. They come in from the left and leave to the right,
// so that one seems to push the other on.
class ContinueOffer : public StorePopup {
public:
    void intoAnimate(ui::Call then = {}) override {
        const Vec2 rest = restPlace();
        setPanelPos({VisibleRect::left().x - m_panel->contentSize().width / 2, rest.y});
        intoWith(ui::ease(ui::BackOut, ui::moveTo(kSlideSeconds, rest)), std::move(then));
    }

    void outAnimate(ui::Call then) override {
        const Vec2 away{VisibleRect::right().x + m_panel->contentSize().width, getPanelPos().y};
        outWith(ui::ease(ui::BackIn, ui::moveTo(kSlideSeconds, away)), std::move(then));
    }

    // A timed level goes on for some seconds, any other for some moves. All offers say which.
    static const SRebornConfig& offered() {
        return *CDataGame::getInstance()->getFixedTimesRebornData(std::max(Times_RebornNoAd, 1));
    }
    static bool offersTime() {
        return GameDirector::getInstance()->getMissionLimitType() == MissionLimitTime;
    }
    static ui::Text withSeconds(const char* key) {
        return ui::plain(
            UiUtils::replaceString(ui::translated(key), "[I]", std::to_string(offered().addSeconds)));
    }
    // In place of the picture that shows the moves.
    static ui::Ui<ui::Sprite> secondsSign(ui::Ui<Node> parent) {
        const auto sign = parent.picture("selectcontinue_seconds.png");
        sign.label(ui::plain("+%d s", offered().addSeconds), ui::kButtonText.sized(50)).centred();
        return sign;
    }

protected:
    static constexpr ui::Name kSheet = "popup_selectcontinue_#0";
    static constexpr ui::TextStyle kPlayOn = ui::kButtonText.sized(60).outlined(0x076B0CFF, 4);

    virtual Vec2 restPlace() const { return VisibleRect::center(); }

private:
    static constexpr float kSlideSeconds = 0.4f;
};
