#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "base/geom.h"
#include "base/ref.h"
#include "engine/image.h"

namespace engine {

// Picture pixels divided by this are units, everywhere.
float contentScale();
void setContentScale(float pixelsPerUnit);

// A picture on the graphics card. Its pixels go there at once when there is a context, else with the
// first drawing. One from a file is clear until they have been decoded, also after a lost context.
class Texture2D : public Ref {
public:
    bool init(Image* image, std::string file = {});
    ~Texture2D() override;

    int pixelWidth() const { return m_width; }
    int pixelHeight() const { return m_height; }
    Size size() const; // in units
    const std::string& file() const { return m_file; }

    void setRepeat(bool on) { m_repeat = on; } // sprites then draw it in tiles, whatever its size
    bool repeats() const { return m_repeat; }

    // For the renderer: the card's name of the texture, with everything uploaded.
    uint32_t handle();

protected:
    void setPixelSize(int width, int height);
    virtual void upload();    // into the bound texture, after it was made anew
    virtual void refresh() {} // into the bound texture, before each use

private:
    int m_width = 0, m_height = 0;
    uint32_t m_handle = 0;
    int m_context = 0;
    bool m_repeat = false;
    std::string m_file;
    Ptr<Image> m_image;
};

// All textures that were read from files, one for each full path. Users keep theirs alive after it
// was removed from here.
class Textures {
public:
    static Texture2D* load(std::string_view name); // a stand-in and a log line when missing
    static Texture2D* find(std::string_view name); // loads it too; null when missing
    static Texture2D* standIn();

    // `done` is called once, on the game thread, when the pixels are there; with null when it failed.
    using Done = std::function<void(Texture2D*)>;
    static void loadInBackground(std::string_view name, Done done);
    static void cancel(std::string_view name); // those that asked for it hear nothing

    // Simulated time can't wait for another thread: there, every answer takes exactly one frame.
    enum class Decoding {
        Usual,     // the size is known at once, the pixels come from other threads
        WhenDrawn, // on the game thread; most tests never draw
    };
    static void setDecoding(Decoding decoding); // for what is loaded from now on

    static void remove(Texture2D* texture);
    static void remove(std::string_view name);
    static void removeUnused();
    static std::string report(); // one line for each texture, and the sum
};

// A part of a texture with a name: what a sprite shows.
class SpriteFrame : public Ref {
public:
    // In pixels of the texture, from its upper left corner.
    struct Area {
        Rect rect;           // as the picture stands upright
        bool turned = false; // lies in the texture turned by 90 degrees clockwise
        Vec2 offset;         // centre of the kept part from the centre of the whole picture, y up
        Size source;         // the whole picture, before its clear edges were cut off
    };
    bool init(Texture2D* texture, const Area& area, std::string name = {});
    bool init(Texture2D* texture); // all of it

    const std::string& name() const { return m_name; }
    Texture2D* texture() const { return m_texture.get(); }
    const Area& area() const { return m_area; }
    Size size() const;                               // of the whole picture, in units
    Size pixelSize() const { return m_area.source; } // the same in pixels

private:
    Ptr<Texture2D> m_texture;
    Area m_area;
    std::string m_name;
};

// All named frames. When two sheets hold the same name the last loaded shows; once that sheet is
// gone, the older one shows again.
class Frames {
public:
    // "x.plist" together with the texture it names (else "x.webp", "x.png"), or with one at hand.
    static bool load(std::string_view sheet, Texture2D* texture = nullptr);
    static bool loaded(std::string_view sheet);
    static void add(SpriteFrame* frame, std::string_view name);

    static SpriteFrame* get(std::string_view name);  // a stand-in and a log line when missing
    static SpriteFrame* find(std::string_view name); // null when missing, without a word

    static void remove(std::string_view name);
    static void removeSheet(std::string_view sheet);
    static void clear();
};

} // namespace engine
