#pragma once

#include "engine/clip.h"
#include "ui/Kit.h"

// A headline over which a band of light passes again and again, with a coloured edge and shadow behind it.
// Screens make it with the two functions below.
class StreamLightLabel : public engine::Label {
public:
    struct InfoData {
        float fontSize;
        Color4B textColor, edgeColor, lightColor;
        float lightSize;
        Size dimensions; // without a width, the text has no box
        ui::Align hAlignment = ui::Align::Centre, vAlignment = ui::Align::Centre;
    };

    static StreamLightLabel* create(const InfoData& info) { return ui::make<StreamLightLabel>(info); }
    bool init(const InfoData& info);
    void update(float dt) override;

private:
    using Label::init;
    float unit() const { return m_info.fontSize / 50; }
    void checkGLProgramState();

    InfoData m_info{};
    float m_lightOffset = 0.5f, m_lightOffsetLimit = 0;
    Ptr<ui::Sprite> m_lightSprite; // the label's own picture, as it was last prepared
    ui::Ui<ui::Sprite> m_edgeSprite;
};

namespace ui {

// The text is shown as it stands, in the system's font. Both come at half scale, to be sharp.
StreamLightLabel* createStreamLightLabel(Name text, int fontSize, uint32_t textColor, uint32_t edgeColor,
                                         uint32_t lightColor, float lightSize);
StreamLightLabel* createStreamLightTextField(Name text, int fontSize, Size dimensions, Align horizontal,
                                             Align vertical, uint32_t textColor, uint32_t edgeColor,
                                             uint32_t lightColor, float lightSize);

// A gleam that crosses the shape of a picture once in `duration`. Lay it on that picture's middle.
engine::ClipNode* createSreamLightImage(Name stencilImage, Name lightImage, float speed, float duration,
                                        float opacity);

} // namespace ui
