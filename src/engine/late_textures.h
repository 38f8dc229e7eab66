#pragma once

namespace engine {

// Textures whose pixels are still being decoded, on other threads. They have their sizes and are clear.
struct LateTextures {
    static bool none();
    static void takeSome(); // of those that are ready, in each frame of the app
    static void renew();    // after a lost context: asks for those that aren't shown now, but may be next
    static bool takeAll();  // waits for them, so that a picture is complete; false when there were none
};

} // namespace engine
