#include "platform/display/icons.hpp"
#include "platform/display/theme.hpp"
#include <QFile>
#include <QIconEngine>
#include <QPainter>
#include <QStandardPaths>
#include <QSvgRenderer>
#include <map>

namespace qt {
namespace {

using colour::accent, colour::amber, colour::faint, colour::green, colour::ink, colour::red;
constexpr QRgb violet = 0x7b4bb7, yellow = 0xf2c218;

// `drawing` and `badge` name a Breeze icon or one of `ownDrawings`; the tint replaces the ink of the drawing.
struct IconSource {
    text names, drawing;
    QRgb tint = ink;
    text badge = {};
};

constexpr text on = "emblem-success", added = "emblem-added", removed = "emblem-remove", cleared = "emblem-error";

constexpr IconSource sources[] = {
    // Standard buttons and the host
    {"dodaj2 _plus", "plus", green},
    {"_minus", "minus", red},
    {"_rowne", "equals", accent},
    {"popraw2 edit", "document-edit", accent},
    {"usun2", "edit-delete", red},
    {"pokaz2", "view-visible", accent},
    {"wybierz 32grechk", "tick", green},
    {"32redchk", "tick", red},
    {"zamknij", "cross"},
    {"anuluj", "cross", red},
    {"zapisz", "document-save", accent},
    {"kalendarz", "view-calendar-day", accent},
    {"szukaj", "edit-find"},
    {"boxon", "box-on", accent},
    {"boxoff", "box-off", faint},
    {"rosnaco", "view-sort-ascending"},
    {"malejaco", "view-sort-descending"},
    {"artykuly", "parcel", amber},
    {"kontrahenci", "system-users", accent},
    {"dokumenty", "document-multiple", accent},
    {"magazyn", "warehouse", green},
    {"ustawienia konfkolo _konfkol", "configure"},
    {"uzytkownik", "user-identity"},
    {"qel", "logo", accent},
    {"pomoc", "help-contents"},
    {"koniec", "application-exit"},
    {"operacje", "system-run", accent},
    {"poprzedni", "go-previous"},
    {"nastepny", "go-next"},
    {"wyk", "warning-sign"},
    // Messages
    {"info", "dialog-information"},
    {"warning", "warning-sign"},
    {"question", "dialog-question"},
    {"stop", "dialog-error"},
    {"wykrz", "emblem-important"},
    {"zakaz", "dialog-cancel", red},
    {"gears tab_to_db progressbar_blue3", "view-refresh", accent},
    // Trees, marks and states
    {"folder 1", "folder-shape", amber},
    {"2 7", "folder-shape", accent},
    {"3 8", "folder-shape", green},
    {"4 9", "folder-shape", violet},
    {"5 10", "folder-shape", red},
    {"6", "folder-shape", faint},
    {"rozwin2", "drop"},
    {"up", "arrow-up"},
    {"dn", "arrow-down"},
    {"_zaznall", "edit-select-all", accent},
    {"_odznall", "edit-select-none"},
    {"_odznacz", "edit-select-invert"},
    {"pokaz_zaznaczone", "view-filter", accent, on},
    {"s_czerwone", "dot", red},
    {"s_zielone", "dot", green},
    {"p_doreal", "ring", red},
    {"p_wtoku", "half", amber},
    {"p_zreal", "dot", green},
    {"zam_full", "dot", green},
    {"zam_full_wl", "dot", accent},
    {"zam_part", "half", green},
    {"zam_part_wl", "half", accent},
    {"c_c_down", "falling", red},
    {"c_c_up", "rising", red},
    {"c_z_down", "falling", green},
    {"c_z_up", "rising", green},
    {"c_z_poz", "equals", green},
    {"etykieta", "tag"},
    {"etyk_yes", "tag", accent, on},
    {"zegarek rtfdatetime", "clock"},
    // Filters
    {"filtrno", "view-filter"},
    {"filtryes filtr_wyp", "view-filter", accent, on},
    {"kasuj_filtry", "view-filter", ink, cleared},
    {"filtry_lista", "view-list-details"},
    {"filtr_zapisz", "document-save"},
    {"filtr_zapisz_jako", "document-save-as"},
    {"filtrdaty", "view-calendar"},
    {"filtrdatyyes", "view-calendar", accent, on},
    {"filtrkontr filtr_kontrah", "system-users"},
    {"filtr_kontrah_on", "system-users", accent, on},
    {"filtr_artykuly_z_obrotem", "office-chart-bar", accent},
    {"filtr_ceny_ind", "tag-people", accent},
    {"filtr_zamiennikow podmien", "document-swap", accent},
    {"filtrrealizacjanadzis_off", "sheet-due"},
    {"filtrrealizacjanadzis_on", "sheet-due", accent},
    {"filtrrealizacjaprzeterm_off", "sheet-late"},
    {"filtrrealizacjaprzeterm_on", "sheet-late", red},
    {"kf_blokady", "padlock", yellow},
    {"kf_blokady_all", "padlock", faint},
    {"kf_blokady_on", "padlock", red},
    {"stannot0", "parcel", green, on},
    // Scanner
    {"kod_kreskowy ico_kod_kreskowy", "view-barcode"},
    {"kod_egzemplarzowy", "view-barcode-qr"},
    {"kolektor", "smartphone"},
    {"ico_czytnik_dodawanie", "view-barcode", ink, added},
    {"ico_czytnik_odejmowanie", "view-barcode", ink, removed},
    {"ico_czytnik_nadpisywanie", "view-barcode", ink, "emblem-warning"},
    {"ico_czytnik_nowe_pozycje", "view-barcode", ink, on},
    {"ico_czytnik_szukanie", "view-barcode", ink, "emblem-question"},
    // Documents
    {"wydruki2", "document-print"},
    {"druk_fin", "document-print", violet},
    {"druk_handl", "document-print", accent},
    {"druk_mag", "document-print", green},
    {"druk_zam", "document-print", amber},
    {"fiskal", "receipt"},
    {"ico_fv_on", "sheet", accent, on},
    {"ico_kp", "wallet-open"},
    {"ico_kp_on", "wallet-open", accent, on},
    {"ico_tylko_wz", "sheet", green},
    {"ico_tylko_wz_on ico_wz_on", "sheet", green, on},
    {"ico_zd_on", "sheet", amber, on},
    {"poddokhan2", "sheet", accent},
    {"poddokmag2", "sheet", green},
    {"korekta2", "document-replace", amber},
    {"storno2", "edit-undo", red},
    {"likwidacja", "edit-delete-shred", red},
    {"powiel", "edit-copy"},
    {"czysc cut", "edit-clear-all"},
    {"eksport export", "document-export"},
    {"import", "document-import"},
    {"refresh2", "view-refresh", green},
    {"suma", "black_sum"},
    {"szczegoly props", "document-properties"},
    {"smpropti", "configure"},
    {"panel_dolny", "view-split-top-bottom"},
    {"poz_kol", "view-file-columns"},
    {"podgl_pozycji_asort", "view-list-text"},
    {"powiazane_pozycje", "edit-link"},
    {"sprzedaz_wiazana", "edit-link", accent},
    {"pola_dodat", "view-form"},
    {"pola_dodat_zmiana", "view-form-action"},
    {"opis_nrserii", "edit-comment"},
    {"zalaczniki", "mail-attachment"},
    {"wpisz_ep", "document-sign"},
    {"grupowy_intrastat", "globe"},
    {"rozlicz2", "view-financial-transfer-reconcile"},
    {"zaliczka", "view-financial-account-cash"},
    {"przelicz_zwrot", "edit-undo"},
    // Articles
    {"dostawy", "lorry"},
    {"stany_w_mag", "warehouse"},
    {"przychrozch", "exchange-positions"},
    {"marza", "office-chart-line"},
    {"progi_rab", "percent"},
    {"cen_grup", "view-currency-list"},
    {"specilosc", "view-grid"},
    {"skladnik", "component"},
    {"foto", "camera-photo"},
    {"tabele", "view-grid", accent},
    // Contractors
    {"kontakt_kontrah kf_kontrahenta", "view-pim-contacts"},
    {"aktywnosc_usera", "view-history"},
    {"rachbank", "view-bank"},
    {"telefon2", "call-start"},
    {"sendmail", "mail-message"},
    {"sms", "smartphone"},
    {"gg", "dialog-messages", amber},
    {"skype", "dialog-messages", accent},
    {"strona_www", "internet-services"},
    {"mapalokalizator", "find-location"},
    {"coface_duza", "security-high"},
    {"allegro", "cart", amber},
    {"brivel", "cart"},
    {"brivelb2b", "cart", accent},
    {"brivelb2c", "cart", green},
    {"brivelb2cb2b", "cart", violet},
};

constexpr text breezeInk = "#232629";

// Shapes on 16 × 16, outlined with the ink unless they say otherwise.
const std::map<text, text> ownDrawings = {
    {"plus", "<path stroke-width='2' d='M8 3v10M3 8h10'/>"},
    {"minus", "<path stroke-width='2' d='M3 8h10'/>"},
    {"equals", "<path stroke-width='2' d='M3 6h10M3 10h10'/>"},
    {"tick", "<path stroke-width='2' d='M2.5 8.5l3.5 3.5 7.5-8'/>"},
    {"cross", "<path stroke-width='1.5' d='M4 4l8 8M12 4l-8 8'/>"},
    {"box-off", "<rect x='2.5' y='2.5' width='11' height='11' rx='2' fill='#fff'/>"},
    {"box-on", "<rect x='2.5' y='2.5' width='11' height='11' rx='2' fill='#232629'/>"
               "<path stroke='#fff' stroke-width='1.7' d='M5 8l2 2.3 4-4.6'/>"},
    {"dot", "<circle cx='8' cy='8' r='5' fill='#232629'/>"},
    {"ring", "<circle cx='8' cy='8' r='4.8' stroke-width='1.4'/>"},
    {"half", "<circle cx='8' cy='8' r='5'/><path fill='#232629' d='M8 3a5 5 0 0 0 0 10z'/>"},
    {"rising", "<path fill='#232629' d='M8 4l5 7H3z'/>"},
    {"falling", "<path fill='#232629' d='M8 12l5-7H3z'/>"},
    {"folder-shape", "<path fill='#232629' fill-opacity='.3' d='M1.5 3.5h4.5l1.5 2h7v8h-13z'/>"},
    {"sheet", "<path d='M3.5 1.5h6l3 3v10h-9zM5.5 7.5h5M5.5 9.5h5M5.5 11.5h3'/>"},
    {"sheet-due", "<path d='M5.5 14.5h-4v-13h9v4M3.5 4.5h5M3.5 7.5h2'/><circle cx='11' cy='11' r='4.2'/><path d='M11 8.5v2.5h2'/>"},
    {"sheet-late", "<path d='M3.5 14.5h-2v-13h9v2M3.5 4.5h4M3.5 7.5h3'/><path fill='#232629' d='M10.5 6l5 8.5h-10z'/>"
                   "<path stroke='#fff' stroke-width='1.3' d='M10.5 9v2.2M10.5 13.2v.1'/>"},
    {"warning-sign", "<path fill='#f6c21c' stroke='#c98f00' stroke-width='.7' d='M8 1.5l7 12.5H1z'/>"
                     "<path stroke='#1a1a1a' stroke-width='1.7' d='M8 6v3.4M8 12v.1'/>"},
    {"padlock", "<path stroke='#555c66' stroke-width='1.4' d='M5 7.5V5a3 3 0 0 1 6 0v2.5'/>"
                "<rect x='2.5' y='7.5' width='11' height='7' rx='1' fill='#232629' stroke='#555c66' stroke-width='.7'/>"},
    {"drop", "<path fill='#232629' d='M8 10l3-3.5H5z'/>"},
    {"receipt", "<path d='M3.5 1.5h9v13l-2.25-1.5-2.25 1.5-2.25-1.5-2.25 1.5zM5.5 4.5h5M5.5 6.5h5M8.5 9.5h2'/>"},
    {"parcel", "<path fill='#232629' fill-opacity='.2' d='M8 1.5l6 3v7l-6 3-6-3v-7z'/><path d='M2 4.5l6 3 6-3M8 7.5v7'/>"},
    {"warehouse", "<path d='M1.5 14.5v-9L8 2l6.5 3.5v9zM4.5 14.5v-7h7v7M4.5 9.5h7M4.5 11.5h7'/>"},
    {"lorry", "<path d='M2.5 11.5h-1v-8h8v8H6M9.5 6.5h3l2 2.5v2.5h-1'/>"
              "<circle cx='4.2' cy='12' r='1.5'/><circle cx='11.7' cy='12' r='1.5'/>"},
    {"cart", "<path d='M1.5 2.5h2l2 8h7l2-6H4'/><circle cx='6.5' cy='13' r='1'/><circle cx='11.5' cy='13' r='1'/>"},
    {"percent", "<path d='M12.5 3.5l-9 9'/><circle cx='4.5' cy='4.5' r='2'/><circle cx='11.5' cy='11.5' r='2'/>"},
    {"logo", "<rect x='1.5' y='1.5' width='13' height='13' rx='3' fill='#232629'/><path stroke='#fff' stroke-width='2' d='M5 5h6M8 5v7'/>"},
};

QByteArray breeze(text name)
{
    for (auto folder : {"actions/16", "status/64", "status/16", "emblems/16", "devices/16", "places/16", "actions/22"}) {
        QFile file(QStandardPaths::locate(QStandardPaths::GenericDataLocation, QString("icons/breeze/%1/%2.svg").arg(folder, str(name))));
        if (!file.fileName().isEmpty() && file.open(QIODevice::ReadOnly)) return file.readAll();
    }
    return {};
}

QByteArray drawingOf(text name, QRgb tint)
{
    auto own = ownDrawings.find(name);
    QByteArray svg =
        own == ownDrawings.end()
            ? breeze(name)
            : "<svg xmlns='http://www.w3.org/2000/svg' viewBox='0 0 16 16'><g fill='none' stroke='#232629' stroke-linecap='round' "
              "stroke-linejoin='round'>"
                  + str(own->second).toUtf8() + "</g></svg>";
    return svg.replace(QByteArrayView(breezeInk), QColor(tint).name().toLatin1());
}

// Draws anew for every size, so that icons are sharp on any screen.
class DrawnIcon final : public QIconEngine {
public:
    DrawnIcon(QByteArray drawing, QByteArray badge) : drawing(std::move(drawing)), badge(std::move(badge)) {}
    QIconEngine* clone() const override { return new DrawnIcon(drawing, badge); }

    void paint(QPainter* painter, const QRect& area, QIcon::Mode mode, QIcon::State state) override
    {
        painter->drawPixmap(area, pixmap(area.size() * painter->device()->devicePixelRatioF(), mode, state));
    }

    QPixmap pixmap(const QSize& size, QIcon::Mode mode, QIcon::State) override
    {
        int side = std::max(1, std::min(size.width(), size.height()));
        QPixmap& made = drawn[{side, mode == QIcon::Disabled}];
        if (!made.isNull()) return made;
        made = QPixmap(side, side);
        made.fill(Qt::transparent);
        QPainter painter(&made);
        QSvgRenderer(drawing).render(&painter, made.rect());
        if (!badge.isEmpty()) QSvgRenderer(badge).render(&painter, QRectF(side * 0.375, side * 0.375, side * 0.625, side * 0.625));
        if (mode == QIcon::Disabled) {
            painter.setCompositionMode(QPainter::CompositionMode_SourceAtop);
            painter.fillRect(made.rect(), QColor(190, 197, 206, 220));
        }
        painter.end();
        return made;
    }

private:
    QByteArray drawing, badge;
    std::map<std::pair<int, bool>, QPixmap> drawn;
};

QIcon makeIcon(text name)
{
    if (name.starts_with('~')) name.remove_prefix(1);
    std::string plain = LOWER(CLIP(name.substr(0, name.rfind('.'))));
    for (const IconSource& source : sources) {
        if (!std::ranges::count(split(source.names, ' '), plain)) continue;
        QByteArray drawing = drawingOf(source.drawing, source.tint);
        if (drawing.isEmpty()) break;
        return QIcon(new DrawnIcon(drawing, source.badge.empty() ? QByteArray() : drawingOf(source.badge, ink)));
    }
    return {};
}

}

QIcon iconNamed(text name)
{
    // Never destroyed: pixmaps must not be freed after the application.
    static auto& known = *new std::map<std::string, QIcon, std::less<>>;
    auto found = known.find(name);
    return found != known.end() ? found->second : known[std::string(name)] = makeIcon(name);
}

std::vector<std::string> iconNames()
{
    std::vector<std::string> names;
    for (const IconSource& source : sources) std::ranges::move(split(source.names, ' '), std::back_inserter(names));
    return names;
}

}
