/*
 * Makes labels that remember their text and style, so that a change of language can style them
 * again. Both creating methods go through enrol(), whose first styling takes the same way as a
 * later refresh.
 */
#include "ui/nodes/RefreshLanguageUI.h"

#include "ui/UiUtils.h"

using engine::Label;

Label* RefreshLanguageUI::createRefreshLabelWithInfo(const ui::Text& text, const ui::TextStyle& style) {
    return enrol({.text = text, .style = style});
}

Label* RefreshLanguageUI::createRefreshTextFieldWithInfo(const ui::Text& text, const ui::TextStyle& style,
                                                         const ui::TextField& field) {
    return enrol({.text = text, .style = style, .field = field, .isTextField = true});
}

void RefreshLanguageUI::refreshLanguageLabels() {
    // A count of 1 means that only this list still holds the label.
    for (LabelInfo& info : labelInfos)
        if (info.label->refCount() > 1) restyle(info);
}

Label* RefreshLanguageUI::enrol(LabelInfo info) {
    Label* label = UiUtils::createLabel({}, info.style);
    info.label = label;
    // Styled inside the list, so what refreshLabelBefore() changes in the entry lasts.
    restyle(labelInfos.emplace_back(std::move(info)));
    return label;
}

void RefreshLanguageUI::restyle(LabelInfo& info) {
    refreshLabelBefore(info);
    if (info.isTextField)
        UiUtils::updateTextField(info.label.get(), info.text, info.style, info.field);
    else
        UiUtils::updateLabel(info.label.get(), info.text, info.style);
    refreshLabelAfter(info);
}
