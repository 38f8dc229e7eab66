/*
 * Presents goods under a ribbon: light, ribbon and star burst are there from the start, captions
 * and goods grow in, and after a second a touch may claim. claim shrinks it all and leaves when
 * that is done.
 */
#include "popups/awards/PopupLayerAwardClaim.h"

#include "engine/particles.h"
#include "popups/awards/AwardStage.h"

using namespace ui;

namespace {

constexpr int kRevealSound = 61;
constexpr float kSeconds = 0.2f, kRowStep = 320;
constexpr Vec2 kLightPlace{0, 80};

} // namespace

bool PopupLayerAwardClaim::init(const std::string& award, const std::string& hint, Call callback,
                                Node* target) {
    makeStage("PopupLayerAwardClaim", "turntable_#0", std::move(callback), target);
    m_panel.scale(0.9f);
    lightUp(stageLight(m_panel).at(kLightPlace));
    stageRibbon(m_panel).at(0, 720).z(1);
    makeCaptions(hint, kHint.sized(66), {900, 350}, 46, -560);
    m_panel.burst("effect_particle_cb_turntable.plist").at(kLightPlace).z(100);

    const Awards awards = awardsOf(award);
    const RowLengths lengths = rowsOf(awards.size(), 5);
    // Each further row lifts the first by 200: it lies at -120 for one row, 80 for two, 280 for
    // three. kRowStep is a float, so the negative result for one row doesn't wrap around.
    m_awards = awardRows(m_panel.group().at(0, 240).z(1).scale(0.9f), AwardPage_AwardClaim, awards,
                         {lengths, {0, lengths.size() * 200 - kRowStep}, {kAwardStep, kRowStep}});

    playSound(kRevealSound);
    growCaptions(0, kSeconds);
    growAwards(0.1f, kSeconds);
    claimOnTouchAfter(1);
    return true;
}

void PopupLayerAwardClaim::claim() {
    shrinkAll(kSeconds);
    leaveAfter(kSeconds);
}
