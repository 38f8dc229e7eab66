/*
 * Draws moving light over lettering. The label prepares its text picture with one program for the
 * light and puts a second sprite with the same texture behind it for edge and shadow; update then
 * only moves the light's offset. Preparation waits for update because the picture is replaced when
 * the text changes. The image variant needs no program of its own: a bright picture slides through
 * a clip in the stencil's shape.
 */
#include "ui/widgets/StreamLightLabel.h"

#include <algorithm>

using namespace ui;
using engine::Material;

namespace {

constexpr float kLightFactor = 5, kLightSpeed = 5;

Material* materialOf(Name program, const std::string& files, Size textSize) {
    // The program is added once under its name, but each call makes a new material, as the texture
    // size belongs to one picture.
    if (!engine::Programs::has(program)) engine::Programs::addFiles(program, files + ".vsh", files + ".fsh");
    auto* material = make<Material>(program);
    material->set("texture_size", textSize.width, textSize.height);
    return material;
}

void setColour(Material* material, Name uniform, Color4B colour) {
    material->set(uniform, colour.r / 255.0f, colour.g / 255.0f, colour.b / 255.0f);
}

} // namespace

bool StreamLightLabel::init(const InfoData& info) {
    m_info = info;
    setFont(Font_SYS_ArialBoldMT, info.fontSize);
    setTextColor(info.textColor);
    if (info.dimensions.width > 0) {
        // Doubled because the functions below show the label at half scale: a box 300 wide is laid
        // out as 600.
        setBox(info.dimensions * 2);
        setAlign(info.hAlignment, info.vAlignment);
    }
    everyFrame(true);
    return true;
}

void StreamLightLabel::update(float dt) {
    // First, since it renews the sprite and the limit that the next lines use.
    checkGLProgramState();
    m_lightOffset += kLightSpeed * dt;
    if (m_lightOffset > m_lightOffsetLimit) m_lightOffset = 0;
    if (m_lightSprite) m_lightSprite->material()->set("light_offset", m_lightOffset);
}

// Each new text is a new picture, which needs its programs.
void StreamLightLabel::checkGLProgramState() {
    Sprite* picture = textSprite();
    // m_lightSprite holds on to the old picture, so a new one can't appear at the same address and
    // pass for it.
    if (m_lightSprite == picture) return;
    m_lightSprite = picture;
    if (m_edgeSprite) m_edgeSprite.shown(picture != nullptr);
    if (!picture) return;

    const Size size = picture->contentSize();
    // A picture 200 wide gets a limit of 6, which at 5 a second takes 1.2 seconds from 0. Longer
    // texts take longer.
    m_lightOffsetLimit = size.width / 100 + 4;
    Material* light = materialOf("MyStreamLight", "stream_light", size);
    light->set("light_factor", kLightFactor);
    light->set("light_size", m_info.lightSize);
    setColour(light, "light_color", m_info.lightColor);
    picture->setMaterial(light);

    // Both grow with the letters: a font size of 100 has a unit of 2, so an edge of 6 and a shadow
    // of 4.
    const float edgeSize = 3 * unit(), shadowSize = 2 * unit();
    Material* edge = materialOf("MyEdgeColor", "edge_color", size);
    edge->set("edge_size", edgeSize);
    edge->set("shadow_size", shadowSize);
    setColour(edge, "color", m_info.edgeColor);
    if (!m_edgeSprite) m_edgeSprite = Ui{this}.add(make<Sprite>(), -1);
    m_edgeSprite->setTexture(picture->texture());
    // Larger than the texture, to leave room around the letters: 200 by 60 with edge 6 and shadow
    // 4 becomes 212 by 76.
    m_edgeSprite->setTextureRect({0, 0, size.width + 2 * edgeSize, size.height + 2 * edgeSize + shadowSize});
    m_edgeSprite->setMaterial(edge);
    const Rect box = picture->box();
    m_edgeSprite.at(box.origin + Vec2{box.size.width / 2, box.size.height / 2 - shadowSize});
}

StreamLightLabel* ui::createStreamLightLabel(Name text, int fontSize, uint32_t textColor, uint32_t edgeColor,
                                             uint32_t lightColor, float lightSize) {
    return createStreamLightTextField(text, fontSize, {}, Align::Centre, Align::Centre, textColor, edgeColor,
                                      lightColor, lightSize);
}

StreamLightLabel* ui::createStreamLightTextField(Name text, int fontSize, Size dimensions, Align horizontal,
                                                 Align vertical, uint32_t textColor, uint32_t edgeColor,
                                                 uint32_t lightColor, float lightSize) {
    constexpr auto colour = UiUtils::int32ToColor4B;
    auto* label = StreamLightLabel::create({2.0f * fontSize, colour(textColor), colour(edgeColor),
                                            colour(lightColor), lightSize, dimensions, horizontal, vertical});
    label->setString(text);
    label->setScale(0.5f);
    return label;
}

engine::ClipNode* ui::createSreamLightImage(Name stencilImage, Name lightImage, float speed, float duration,
                                            float opacity) {
    Sprite* stencil = Sprite::fromFrame(stencilImage);
    const Ui clip{make<engine::ClipNode>(stencil)};
    clip->setAlphaThreshold(0.5f);
    // Opacity runs from 0 to 1. The cap is for 1, whose 256 doesn't fit into a uint8_t.
    const auto light = clip.picture(lightImage).opacity(uint8_t(std::min(opacity * 256, 255.0f))).additive();
    // With a stencil of 200 and a light of 50 the start is 100 + 100 = 200 left of the middle. A
    // speed of 200 for 2 seconds ends as far to the right; a higher one carries the light further
    // out, which leaves a pause between gleams.
    const float start = stencil->contentSize().width / 2 + 2 * light->contentSize().width;
    light.at(-start, 0);
    light->run(forever(steps({place({-start, 0}), moveTo(duration, {speed * duration - start, 0})})));
    return clip;
}
