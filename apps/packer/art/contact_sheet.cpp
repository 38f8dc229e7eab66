// Many pictures on one page, for an artist to look at.

#include <algorithm>
#include <cmath>

#include "canvas.h"
#include "studio.h"

namespace art {

namespace {

// In pixels.
constexpr int kPageWidth = 1500, kPageHeight = 1400, kGap = 8, kCaption = 28, kNarrowest = 128;
// Both caps are applied together in chosen(): a drawing 484 units wide would fit at 0.70 pixels a
// unit but is held at 0.6, while one of 1000 units shrinks to 0.34.
constexpr double kLongestSide = 340, kUsualScale = 0.6;
constexpr size_t kShownOfARun = 4;

struct Cell {
    const Picture* picture;
    double scale; // pixels a unit
    double x = 0, y = 0;

    // A tiny picture still takes kNarrowest pixels, so that its captions have room.
    double width() const { return std::max<double>(picture->drawing.width * scale, kNarrowest); }
    double height() const { return picture->drawing.height * scale + kCaption; }
};

// Of a run of frames only a few.
std::vector<Cell> chosen(const std::vector<Picture>& all, const std::string& filter) {
    std::map<std::string, size_t> members, seen;
    // The runs are counted in full before the filter is applied, so a filter never changes which
    // frames stand for a run.
    for (const Picture& picture : all)
        ++members[picture.place];
    std::vector<Cell> cells;
    for (const Picture& picture : all) {
        const Drawing& drawing = picture.drawing;
        // Rounded up, so that no more than kShownOfARun frames remain. A run of 30 gets a stride
        // of 8 and shows its frames 4, 12, 20 and 28, counted from 0. Untrimmed pictures get 1,
        // which lets them all through.
        const size_t stride =
            drawing.trimmed ? (members[picture.place] + kShownOfARun - 1) / kShownOfARun : 1;
        if (seen[picture.place]++ % stride != stride / 2) continue;
        if (picture.name.find(filter) == std::string::npos && picture.place.find(filter) == std::string::npos)
            continue;
        cells.push_back(
            {&picture, std::min(kUsualScale, kLongestSide / std::max(drawing.width, drawing.height))});
    }
    // Cells of like height share rows and waste less of the page. Heights are compared in steps of
    // 60 pixels, and the stable sort keeps the order of the lines within a step.
    std::ranges::stable_sort(cells, {}, [](const Cell& cell) { return int(cell.height() / 60); });
    return cells;
}

void caption(cairo_t* c, const std::string& text, double y, double room) {
    cairo_text_extents_t extents;
    cairo_set_font_size(c, 11);
    cairo_text_extents(c, text.c_str(), &extents);
    cairo_save(c);
    cairo_move_to(c, 0, y);
    // Only the width shrinks, so a long name gets narrower letters but keeps its height and its
    // baseline.
    cairo_scale(c, std::min(1.0, room / extents.x_advance), 1);
    cairo_show_text(c, text.c_str());
    cairo_restore(c);
}

void drawCell(cairo_t* c, const Cell& cell) {
    const Drawing& drawing = cell.picture->drawing;
    const Surface picture = at(cell.picture->place, [&] { return paint(drawing); });
    cairo_save(c);
    cairo_translate(c, cell.x, cell.y);
    cairo_set_source_rgb(c, 1, 1, 1);
    caption(c, cell.picture->name, cell.height() - 16, cell.width());
    caption(c, toText(drawing.width) + "x" + toText(drawing.height), cell.height() - 3, cell.width());
    // The painted surface already has kPixelsPerUnit pixels a unit, so that much is divided out:
    // at 0.6 pixels a unit it is drawn at 0.6 / 0.75 = 0.8 of its size.
    cairo_scale(c, cell.scale / kPixelsPerUnit, cell.scale / kPixelsPerUnit);
    cairo_set_source_rgb(c, 0.42, 0.45, 0.55);
    cairo_rectangle(c, 0, 0, drawing.pixelWidth(), drawing.pixelHeight());
    cairo_fill(c);
    cairo_set_source_surface(c, picture.get(), 0, 0);
    cairo_paint(c);
    cairo_restore(c);
}

void writePage(const std::vector<Cell>& cells, const std::string& file) {
    double height = 0;
    for (const Cell& cell : cells)
        height = std::max(height, cell.y + cell.height() + kGap);
    const Surface page = makeSurface(kPageWidth, int(height));
    const Context c = makeContext(page);
    cairo_set_source_rgb(c.get(), 0.2, 0.21, 0.27);
    cairo_paint(c.get());
    cairo_select_font_face(c.get(), "Liberation Sans", CAIRO_FONT_SLANT_NORMAL, CAIRO_FONT_WEIGHT_NORMAL);
    for (const Cell& cell : cells)
        drawCell(c.get(), cell);
    if (cairo_surface_write_to_png(page.get(), file.c_str())) throw Error("cannot write " + file);
}

} // namespace

Words writeContactSheets(const Catalogue& catalogue, const std::string& filter,
                         const std::filesystem::path& file) {
    std::vector<std::vector<Cell>> pages(1);
    double x = kGap, y = kGap, bottom = 0;
    for (Cell cell : chosen(catalogue.previews, filter)) {
        // The first cell of a page never wraps, as it is at most kLongestSide wide, so no page is
        // left empty before another is begun.
        if (x + cell.width() > kPageWidth) {
            x = kGap;
            y = bottom + kGap;
            if (y + cell.height() > kPageHeight) {
                pages.emplace_back();
                // The bottom must go back too, or the next row would start below the old page's
                // cells.
                y = bottom = kGap;
            }
        }
        cell.x = std::round(x);
        cell.y = std::round(y);
        x += cell.width() + kGap;
        bottom = std::max(bottom, y + cell.height());
        pages.back().push_back(cell);
    }
    // Pages are added only while placing cells, so an empty first page means that nothing was
    // chosen.
    if (pages[0].empty()) throw Error("no picture has \"" + filter + "\" in its name or its file's");

    Words files;
    for (const std::vector<Cell>& page : pages) {
        // The first page keeps the plain name, the second gets "-2", the third "-3".
        const std::string number = files.empty() ? "" : "-" + std::to_string(files.size() + 1);
        files.push_back(file.parent_path() / (file.stem().string() + number + ".png"));
        writePage(page, files.back());
    }
    return files;
}

} // namespace art
