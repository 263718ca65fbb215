#include "platform/common/printouts/pdf.hpp"
#include "platform/common/printouts/bars.hpp"
#include <algorithm>
#include <array>
#include <cairo-pdf.h>
#include <pango/pangocairo.h>
#include <stdexcept>

namespace {
constexpr double pointsPerMillimetre = 72 / 25.4, shortSide = 210, longSide = 297, ruleThickness = 0.15;
constexpr double thinnestBar = 0.17, widestBar = 0.33;
constexpr int quietModules = 10;

template <auto release> struct Release {
    void operator()(auto* object) const { release(object); }
};
template <class T, auto release> using Owned = std::unique_ptr<T, Release<release>>;
using Canvas = Owned<cairo_t, cairo_destroy>;

Canvas canvasOn(cairo_surface_t* surface)
{
    Canvas canvas(cairo_create(surface));
    cairo_surface_destroy(surface);
    return canvas;
}

cairo_status_t append(void* file, const unsigned char* data, unsigned length)
{
    static_cast<std::string*>(file)->append(reinterpret_cast<const char*>(data), length);
    return CAIRO_STATUS_SUCCESS;
}

double millimetres(int pangoUnits) { return pango_units_to_double(pangoUnits) / pointsPerMillimetre; }
}

// Pages are recorded first, so that each can still be told how many there are.
struct Pdf::Body {
    bool landscape;
    Owned<PangoContext, g_object_unref> context{pango_font_map_create_context(pango_cairo_font_map_get_default())};
    Owned<PangoLayout, g_object_unref> layout{pango_layout_new(context.get())};
    std::vector<Canvas> pages;
    cairo_t* page = nullptr;

    PangoRectangle set(text words, double width, const Font& font)
    {
        Owned<PangoFontDescription, pango_font_description_free> face(pango_font_description_from_string("DejaVu Sans"));
        pango_font_description_set_absolute_size(face.get(), font.size * PANGO_SCALE);
        pango_font_description_set_weight(face.get(), font.bold ? PANGO_WEIGHT_BOLD : PANGO_WEIGHT_NORMAL);
        pango_layout_set_font_description(layout.get(), face.get());
        pango_layout_set_width(layout.get(), width > 0 ? pango_units_from_double(width * pointsPerMillimetre) : -1);
        pango_layout_set_alignment(layout.get(), std::array{PANGO_ALIGN_LEFT, PANGO_ALIGN_RIGHT, PANGO_ALIGN_CENTER}[font.align]);
        pango_layout_set_ellipsize(layout.get(), font.lines ? PANGO_ELLIPSIZE_END : PANGO_ELLIPSIZE_NONE);
        pango_layout_set_height(layout.get(), -std::max(font.lines, 1));
        pango_layout_set_text(layout.get(), words.empty() ? "" : words.data(), int(words.size()));
        PangoRectangle extent;
        pango_layout_get_extents(layout.get(), nullptr, &extent);
        return extent;
    }
};

Pdf::Pdf(bool landscape) : own(new Body{landscape})
{
    Owned<cairo_font_options_t, cairo_font_options_destroy> options(cairo_font_options_create());
    cairo_font_options_set_hint_metrics(options.get(), CAIRO_HINT_METRICS_OFF);
    cairo_font_options_set_hint_style(options.get(), CAIRO_HINT_STYLE_NONE);
    pango_cairo_context_set_font_options(own->context.get(), options.get());
    pango_context_set_round_glyph_positions(own->context.get(), false);
    pango_layout_set_wrap(own->layout.get(), PANGO_WRAP_WORD_CHAR);
}

Pdf::~Pdf() = default;

double Pdf::width() const { return own->landscape ? longSide : shortSide; }
double Pdf::height() const { return own->landscape ? shortSide : longSide; }
int Pdf::pages() const { return int(own->pages.size()); }
void Pdf::turnTo(int page) { own->page = own->pages.at(page).get(); }

void Pdf::addPage()
{
    const cairo_rectangle_t paper{0, 0, width() * pointsPerMillimetre, height() * pointsPerMillimetre};
    own->pages.push_back(canvasOn(cairo_recording_surface_create(CAIRO_CONTENT_COLOR_ALPHA, &paper)));
    turnTo(pages() - 1);
}

double Pdf::heightOf(text words, double width, const Font& font) { return millimetres(own->set(words, width, font).height); }
double Pdf::widthOf(text words, const Font& font) { return millimetres(own->set(words, 0, font).width); }

double Pdf::write(text words, double x, double y, double width, const Font& font)
{
    const double height = heightOf(words, width, font);
    cairo_set_source_rgb(own->page, font.grey, font.grey, font.grey);
    cairo_move_to(own->page, x * pointsPerMillimetre, y * pointsPerMillimetre);
    pango_cairo_show_layout(own->page, own->layout.get());
    return height;
}

void Pdf::fill(const Box& box, double grey)
{
    constexpr double scale = pointsPerMillimetre;
    cairo_new_path(own->page);
    cairo_set_source_rgb(own->page, grey, grey, grey);
    cairo_rectangle(own->page, box.x * scale, box.y * scale, box.width * scale, box.height * scale);
    cairo_fill(own->page);
}

void Pdf::rule(double x, double y, double width, double grey) { fill({x, y - ruleThickness / 2, width, ruleThickness}, grey); }

bool Pdf::barcode(text code, const Box& box, Align align)
{
    const std::string widths = barsOf(code);
    int modules = 0;
    for (char width : widths) modules += width - '0';
    const double module = std::min(widestBar, box.width / (modules + 2 * quietModules));
    if (widths.empty() || module < thinnestBar) return false;

    double x = box.x + (box.width - modules * module) * std::array{0.0, 1.0, 0.5}[align];
    for (std::size_t i = 0; i < widths.size(); ++i) {
        const double width = (widths[i] - '0') * module;
        if (i % 2 == 0) fill({x, box.y, width, box.height}, 0);
        x += width;
    }
    return true;
}

std::string Pdf::bytes(text title)
{
    std::string file;
    const Canvas canvas =
        canvasOn(cairo_pdf_surface_create_for_stream(append, &file, width() * pointsPerMillimetre, height() * pointsPerMillimetre));
    cairo_surface_t* surface = cairo_get_target(canvas.get());
    cairo_pdf_surface_set_metadata(surface, CAIRO_PDF_METADATA_TITLE, std::string(title).c_str());
    cairo_pdf_surface_set_metadata(surface, CAIRO_PDF_METADATA_CREATOR, "Torvan");
    for (const Canvas& page : own->pages) {
        cairo_set_source_surface(canvas.get(), cairo_get_target(page.get()), 0, 0);
        cairo_paint(canvas.get());
        cairo_show_page(canvas.get());
    }
    cairo_surface_finish(surface);
    if (cairo_status(canvas.get()) || cairo_surface_status(surface)) throw std::runtime_error("Nie udało się przygotować pliku PDF!");
    return file;
}
