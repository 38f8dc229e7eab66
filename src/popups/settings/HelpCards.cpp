/*
 * Reads help cards from YAML text and lays them out as a scrolling list. readHelpCards yields
 * plain values and addHelpList builds the nodes from them, so the two share nothing but the
 * vector. Each button keeps a copy of its card, and the vector may go once the list is built. YAML
 * faults are logged here and don't reach the caller.
 */
#include "popups/settings/HelpCards.h"

#include <yaml-cpp/yaml.h>

#include "base/log.h"
#include "engine/widgets/scroll_view.h"
#include "platform/PlatformInterface.h"

using namespace ui;

namespace {

constexpr Size kView{1010, 1080};
constexpr float kCardHeight = 429, kGap = 20;

// A missing key, a null, a list and a map all give an empty string.
std::string textOrNone(const YAML::Node& node) {
    return node && node.IsScalar() ? node.Scalar() : "";
}

std::string forThisPlatform(const YAML::Node& node) {
    return node && node.IsMap() ? textOrNone(node["android"]) : "";
}

HelpCard readCard(const YAML::Node& entry) {
    // An empty text counts as missing. The exception leaves readCard at once, so no half-filled
    // card gets into the list.
    const auto required = [&entry](const char* key) {
        std::string text = textOrNone(entry[key]);
        if (text.empty()) throw YAML::Exception(entry.Mark(), std::string("a card has no ") + key);
        return text;
    };
    HelpCard card;
    card.mainIcon = required("mainicon");
    card.cornerIcon = required("cornericon");
    card.button = required("button");
    card.title = required("title");
    card.content = required("content");
    card.package = forThisPlatform(entry["apppackagename"]);
    card.appUrl = forThisPlatform(entry["appurl"]);
    card.browserUrl = textOrNone(entry["browserurl"]);
    return card;
}

// Used at two levels by readHelpCards: a syntax error in the text ends the whole reading, while a
// bad entry costs only itself. Of three entries with no title in the second, the first and third
// remain.
void tryReading(const std::function<void()>& read) {
    try {
        read();
    } catch (const YAML::Exception& fault) {
        engine::logLine("The help cards: %s", fault.what());
    }
}

void onClickBtnVideoHelp(const HelpCard& card) {
    // The web page is the fallback for an empty app address and for an app that didn't open. With
    // neither address the tap does nothing.
    if (!card.appUrl.empty() && PlatformInterface::openApp(card.package, card.appUrl)) return;
    if (!card.browserUrl.empty()) PlatformInterface::gotoUrl(card.browserUrl);
}

void fillCard(const Parent& face, const HelpCard& card, engine::ScrollView* view) {
    constexpr TextStyle kText{.font = Font_TTF_FZCY};
    face.picture(card.mainIcon).at(120, 330).picture(card.cornerIcon).at(180, 138);
    const auto button = face.button(card.button, {}).named("btnGo").at(750, 82).inList();
    button.title("button_go", kText.sized(45).colored(0xFFFCD5FF).outlined(0x00000080, 4), {160, 57});
    button->onClick([card, button, view] {
        // One that has been scrolled out of sight still lies under the tabs.
        const Vec2 middle = view->toLocal(button->parent()->toWorld(button->position()));
        // A button whose middle lies at height 1090 in the view's coordinates is above its 1080
        // and ignores the tap.
        if (Rect{0, 0, kView.width, kView.height}.contains(middle)) onClickBtnVideoHelp(card);
    });
    face.field(card.title, kText.sized(50).colored(0xFBD842FF), {550, 150}, 0, Align::Start)
        .anchor(0, 0.5f)
        .at(300, 330);
    face.field(card.content, kText, {850, 150}, 0, Align::Start).anchor(0, 0.5f).at(56, 180);
}

} // namespace

std::vector<HelpCard> readHelpCards(const std::string& yaml) {
    std::vector<HelpCard> cards;
    tryReading([&] {
        for (const YAML::Node& entry : YAML::Load(yaml))
            tryReading([&] { cards.push_back(readCard(entry)); });
    });
    return cards;
}

void addHelpList(const Parent& page, const std::vector<HelpCard>& cards) {
    const auto view = page.add(make<engine::ScrollView>(kView)).named("helpList").at(34.5f, 200);
    // Two cards need 2 * 449 + 20 = 918, less than the view's 1080, so the list stays still; three
    // need 1367 and scroll.
    const float height = float(cards.size()) * (kCardHeight + kGap) + kGap;
    view->setTouchEnabled(height >= kView.height);
    view->setInnerSize({kView.width, std::max(height, kView.height)});
    // Cards hang down from the top of the inner area, which is at least as high as the view, so a
    // short list starts at the top too. The steps use the picture's real height, so kCardHeight
    // has to agree with it.
    float top = view->innerSize().height - kGap;
    for (size_t i = 0; i < cards.size(); ++i) {
        const auto face = view.picture("single/popup_option_img_list.png").named(filled("card_%d", i));
        fillCard(face.anchor(0.5f, 1).at(kView.width / 2, top), cards[i], view);
        top -= face->contentSize().height + kGap;
    }
}
