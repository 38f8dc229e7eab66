#include <unistd.h>

#include <filesystem>
#include <string_view>

#include "apps/fonts.h"
#include "base/files.h"
#include "base/random.h"
#include "bench.h"
#include "engine/screen.h"

namespace bench {

const std::string& folder() {
    struct Folder {
        std::string path =
            std::filesystem::temp_directory_path() / ("enginebench-" + std::to_string(getpid())) / "";
        Folder() {
            std::filesystem::create_directories(path);
            engine::Files::addSearchPath(path);
        }
        ~Folder() { std::filesystem::remove_all(path); }
    };
    static const Folder made;
    return made.path;
}

} // namespace bench

// enginebench [--counts]: target and measured value of each promise; 1 when one is missed. With --counts
// the times are left out, for builds and machines that are not made for speed.
int main(int count, char** arguments) {
    usePacksFonts();
    bench::Report report(count < 2 || std::string_view(arguments[1]) != "--counts");
    const int width = report.times() ? 540 : 54; // counts are the same in a tiny window
    for (const auto scene :
         {bench::still, bench::mapChapter, bench::board, bench::levelStart, bench::manyParticles,
          bench::clockText, bench::skeletons, bench::actions, bench::settings, bench::level}) {
        engine::Random::seed(1);
        engine::Screen::setDesign(1080, 1920, engine::Screen::Keep::Width);
        engine::TestKit kit(width, width * 16 / 9);
        kit.app().setDrawing(true);
        scene(report, kit);
    }
    return report.good() ? 0 : 1;
}
