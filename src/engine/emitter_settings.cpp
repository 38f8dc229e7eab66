#include "engine/emitter_settings.h"

#include <algorithm>
#include <cctype>
#include <map>

#include "base/base64.h"
#include "base/files.h"
#include "base/inflate.h"
#include "base/missing.h"

namespace engine {

namespace {

float number(const Value& file, std::string_view key, float otherwise = 0) {
    return static_cast<float>(file[key].toDouble(otherwise));
}

Spread spread(const Value& file, std::string_view key, std::string_view about) {
    return {number(file, key), number(file, about)};
}

// Builds keys such as startColorRed and startColorVarianceRed from "start", in the order red,
// green, blue, alpha.
void readColours(const Value& file, const std::string& when, Spread (&colours)[4]) {
    constexpr const char* kParts[] = {"Red", "Green", "Blue", "Alpha"};
    for (int i = 0; i < 4; ++i)
        colours[i] = spread(file, when + "Color" + kParts[i], when + "ColorVariance" + kParts[i]);
}

// Such a text runs over many lines, and some tools compress the picture first.
Bytes pictureInText(std::string text) {
    std::erase_if(text, [](unsigned char character) { return std::isspace(character); });
    const std::string packed = base64_decode(text);
    // When the data does not inflate, it is taken as the picture itself.
    const std::string picture = inflated(packed).value_or(packed);
    return {picture.begin(), picture.end()};
}

// The picture lies next to the file, or anywhere on the search paths, or inside the file.
Ptr<Texture2D> readTexture(const Value& file, std::string_view what) {
    const std::string name = file["textureFileName"].toText();
    // For "effects/fire.plist" this keeps "effects/". Without a slash, rfind gives npos, and
    // adding 1 wraps to 0, so the folder is empty.
    const std::string beside = std::string(what.substr(0, what.rfind('/') + 1)) + name;
    for (const std::string& path : {beside, name})
        if (!name.empty() && Files::exists(path))
            if (Texture2D* texture = Textures::find(path)) return texture;
    // Comes into play only after both paths have failed, so a picture in a file wins over the one
    // inside the list.
    const std::string inside = file["textureImageData"].toText();
    if (!inside.empty())
        if (const Ptr<Image> image = Image::decode(pictureInText(inside)))
            return make<Texture2D>(image.get());
    reportMissing("picture of particles", what);
    return Textures::standIn();
}

} // namespace

std::shared_ptr<const EmitterSettings> EmitterSettings::read(const Value& file, std::string_view what) {
    constexpr int kRound = 1;         // kinds of emitters: flying and going round
    constexpr int kAdding = 1;        // the blend factor "one" for what is there already
    constexpr int kWithEmitter = 2;   // position types: free, with the parent, with the emitter
    constexpr int kSensible = 100000; // particles

    auto settings = std::make_shared<EmitterSettings>();
    EmitterSettings& s = *settings;
    // A negative count becomes 0 and is turned away below.
    s.most = static_cast<size_t>(std::clamp(file["maxParticles"].toInt(), 0, kSensible));
    s.life = spread(file, "particleLifespan", "particleLifespanVariance");
    // The longest possible life is the middle plus the variance, so a middle of 0 is fine as long
    // as the variance is above 0.
    if (s.most == 0 || s.life.middle + s.life.about <= 0) {
        reportMissing("particles", what);
        return nullptr;
    }
    s.rate = number(file, "emissionRate");
    // Without a rate of its own, an emitter gets the one that keeps it full: 100 particles that
    // live 2 seconds need 50 each second. The lower bound avoids a division by 0 when the middle
    // is 0.
    if (s.rate <= 0) s.rate = static_cast<float>(s.most) / std::max(s.life.middle, 0.001f);
    s.duration = number(file, "duration", -1);
    s.follows = file["positionType"].toInt() == kWithEmitter;
    s.blend = file["blendFuncDestination"].toInt() == kAdding ? Blend::Additive : Blend::Normal;
    s.texture = readTexture(file, what);
    s.place = {number(file, "sourcePositionx"), number(file, "sourcePositiony")};

    s.angle = spread(file, "angle", "angleVariance");
    s.startSize = spread(file, "startParticleSize", "startParticleSizeVariance");
    s.endSize = spread(file, "finishParticleSize", "finishParticleSizeVariance");
    s.startSpin = spread(file, "rotationStart", "rotationStartVariance");
    s.endSpin = spread(file, "rotationEnd", "rotationEndVariance");
    // The middle is 0 because the position itself is already in s.place.
    s.placeX = {0, number(file, "sourcePositionVariancex")};
    s.placeY = {0, number(file, "sourcePositionVariancey")};
    readColours(file, "start", s.startColour);
    readColours(file, "finish", s.endColour);

    // The values for both kinds of emitters are read, whichever kind the file names.
    s.circles = file["emitterType"].toInt() == kRound;
    s.gravity = {number(file, "gravityx"), number(file, "gravityy")};
    s.speed = spread(file, "speed", "speedVariance");
    s.awayPull = spread(file, "radialAcceleration", "radialAccelVariance");
    s.sidePull = spread(file, "tangentialAcceleration", "tangentialAccelVariance");
    s.turnsWithFlight = file["rotationIsDir"].toBool();
    // The radius runs from the file's maximum at the start to its minimum at the end.
    s.startRadius = spread(file, "maxRadius", "maxRadiusVariance");
    s.endRadius = spread(file, "minRadius", "minRadiusVariance");
    s.roundSpeed = spread(file, "rotatePerSecond", "rotatePerSecondVariance");
    return settings;
}

// Null is remembered too when the file exists but is of no use, so it is read and reported once. A
// name without a file goes through read with an empty value and is looked up again at the next
// call.
std::shared_ptr<const EmitterSettings> EmitterSettings::ofFile(std::string_view name) {
    static std::map<std::string, std::shared_ptr<const EmitterSettings>, std::less<>> known;
    const auto found = known.find(name);
    if (found != known.end()) return found->second;
    const std::string path = Files::fullPath(name);
    auto settings = read(path.empty() ? Value() : readPlist(path), path.empty() ? name : path);
    if (!path.empty()) known[std::string(name)] = settings; // a missing file may still be downloaded
    return settings;
}

} // namespace engine
