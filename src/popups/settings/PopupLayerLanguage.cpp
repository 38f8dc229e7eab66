/*
 * Shows the languages in two columns and switches the game to the one that is tapped. init goes
 * through one table and gives the current language a fixed plate and the others a button. The
 * button's tag carries the language to the click handler, which changes it, saves it, tells the
 * listeners and then has the popup closed. Those steps build on each other, so their order
 * matters.
 */
#include "base/settings.h"
#include "core/Constants.h"
#include "engine/widgets/button.h"
#include "platform/AIHelp.h"
#include "ui/popup/PopupLayerBase.h"

using namespace ui;
using engine::Button;

namespace {

struct Entry {
    UiUtils::Language language;
    const char* key;
    Vec2 place;
};
constexpr Entry kEntries[] = {
    {UiUtils::EN, "language_text_en", {295, 900}},  {UiUtils::ES, "language_text_es", {775, 900}},
    {UiUtils::JP, "language_text_jp", {295, 730}},  {UiUtils::FR, "language_text_fr", {775, 730}},
    {UiUtils::TW, "language_text_cnn", {295, 560}}, {UiUtils::DE, "language_text_de", {775, 560}},
    {UiUtils::IT, "language_text_it", {295, 390}},  {UiUtils::ZH_CN, "language_text_cn", {775, 390}},
    {UiUtils::PT, "language_text_po", {295, 230}},  {UiUtils::TH, "language_text_th", {775, 230}},
};

constexpr char kChosen[] = "common_btn_bg_1.png";
constexpr TextStyle kName{
    .font = Font_SYS_ArialBoldMT, .size = 48, .color = 0xFFFCD5FF, .outline{0x00000097, 4}};

} // namespace

// The ten languages. A choice holds at once, and for all later starts.
class PopupLayerLanguage : public PopupLayerBase {
public:
    bool init() override {
        makeFrame({.name = "PopupLayerLanguage",
                   .panel = "single/confirmbuy_bg.png",
                   .panelName = "bgpanel",
                   .panelScale = 0.9f,
                   .title = "language_titile",
                   .titleAt{540, 1190},
                   .closeName = "closeBtn",
                   .closeAt{985, 1168}});
        // The current language gets no button, so it can't be chosen again.
        for (const Entry& entry : kEntries)
            entry.language == UiUtils::CurLanguage ? addCurrent(entry) : addChoice(entry);
        intoAnimate();
        return true;
    }

private:
    void addCurrent(const Entry& entry) {
        const auto plate = m_panel.picture(kChosen).named("current").at(entry.place);
        plate.picture("common_res_check_sign_2.png").at(80, 80);
        plate.label(entry.key, kName.colored(0xFCE9BDFF)).at(250, 90);
    }

    void addChoice(const Entry& entry) {
        // The current language's plate is also the button's second and third picture.
        const auto pictures = Button::Pictures::fromFrames("common_btn_yellow_3.png", kChosen, kChosen);
        const auto button = m_panel.add(make<Button>(pictures)).title(entry.key, kName, {230, 80});
        button.named(entry.key).tagged(entry.language).at(entry.place);
        button->setHandler([this](Button* pressed, Button::Event event) {
            // The handler hears of other events as well; only the release counts as a choice.
            if (event == Button::Event::Released) onClickBtnLanguage(pressed);
        });
    }

    void onClickBtnLanguage(Button* pressed) {
        // Keeps a second tap from starting the change again while the popup closes.
        pressed->setEnabled(false);
        // Must come first: the next line saves CurLanguage, not the tag, and whoever hears the
        // message builds its texts anew in that language.
        UiUtils::refreshLanguage(static_cast<UiUtils::Language>(pressed->tag()));
        engine::Settings::setInt("SelectLanguageKey", UiUtils::CurLanguage);
        dk::MessageCenter::getInstance()->postMessage(Msg_RefreshLanguageUI);
        // The closing is handed to play instead of being called from inside the button's own
        // handler.
        play(this, {0, [this] { layerClose(); }});
        AIHelp::updateLanguage();
    }
};
POPUP_MAKER(PopupLayerLanguage)
