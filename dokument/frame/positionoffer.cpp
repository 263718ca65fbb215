#include "dokument/frame/positionoffer.hpp"
#include "dokument/commercial.hpp"
#include "dokument/warehouse/positioncalls.hpp"
#include "kontrahent/articles/codelookup.hpp"
#include "kontrahent/buffer.hpp"
#include "kontrahent/dictionaries.hpp"
#include "platform/kadris/window.hpp"
#include "platform/procedures/common/amounts.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/scanner.hpp"
#include "platform/services/settings.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/artykul.hpp"
#include "platform/tables/dokument_handlowy.hpp"
#include "platform/tables/dokument_magazynowy.hpp"
#include "platform/tables/globals.hpp"
#include "platform/tables/jednostka.hpp"
#include "platform/tables/pozycja_dokumentu_magazynowego_v.hpp"

using namespace position_calls;

namespace {

ref proposedUnit(TradeSide side)
{
    if (GLO::ID_JEDNOSTKI_KRES > 0) return GLO::ID_JEDNOSTKI_KRES;
    if (side == TradeSide::purchase && ART.ID_JEDNOSTKI_ZAK > 0) return ART.ID_JEDNOSTKI_ZAK;
    if (side == TradeSide::sale && ART.ID_JEDNOSTKI_SPRZ > 0) return ART.ID_JEDNOSTKI_SPRZ;
    return ART.ID_JEDNOSTKI;
}

}

std::optional<PositionOffer> findOffer(const OfferTerms& terms)
{
    const bool lastPrice = terms.lastPrice && settingIs("u", "OstatCenaDlaKontr");
    JED.ID_JEDNOSTKI = proposedUnit(terms.unit);
    auto found =
        records<PositionOffer>("select * from dbo.HX_Func_PobierzCeneArtKontr ({},{},{},{},{},{},{},{})", ART.ID_ARTYKULU, JED.ID_JEDNOSTKI,
                               terms.contractor, lastPrice, terms.warehouseDocument, terms.salePrice, terms.day, CLIP(terms.currency));
    if (!found.empty()) return found[0];
    if (terms.mayLack && !found.failed) return std::nullopt;
    MSG_OSTRZEZENIE(found.failed ? FILEERRORMSG()
                                 : "Nie znaleziono pozycji w cenniku sprzedaży/zakupu dla wybranego kontrahenta/artykułu!");
    return std::nullopt;
}

std::string descriptionOfCode()
{
    if (!GLO::OPIS_KRES) return "";
    return CLIP(one<std::string>("select OPIS from KOD_KRESKOWY where ID_ARTYKULU={} and KOD_KRESKOWY={}", ART.ID_ARTYKULU, GLO::KOD_KRES));
}

bool passesArticleWarning()
{
    constexpr byte ofArticle = 1, useIt = 1;
    return ART.POKAZUJ_OSTRZEZENIE != 1 || ART.OSTRZEZENIE.blank() || OSTRZEZENIE(ofArticle, ART.ID_ARTYKULU) == useIt;
}

std::optional<std::string> vatCodeIfAdmitted()
{
    auto code = tryOne<std::string>("call WU_DopuscArtykulNaDokument({},{})", DOKMAG.ID_DOK_MAGAZYNOWEGO, ART.ID_ARTYKULU);
    if (!code) MSG_OSTRZEZENIE(FILEERRORMSG());
    return code;
}

bool deliveryChosenIfNeeded(date day)
{
    if (ART.WYMUSZAJ_DOSTAWY != 1 || GLO::IDPOZDOSTAWY || ART.STAN <= ART.ZAREZERWOWANO) return true;
    GLO::WYBORZDOSTAWYOK = 1;
    DOSTAWYARTYKULU(day);
    return GLOBALRESPONSE == completed && GLO::IDPOZDOSTAWY;
}

RepeatedArticle askAboutRepeated(text question)
{
    constexpr int32 yes = 1, no = 2, change = 3;
    if (settingIs("u", "OstrzOArtNaDok", "Blokuj")) {
        MSG_OSTRZEZENIE("Artykuł jest już wprowadzony na dokument!");
        return RepeatedArticle::leave;
    }
    if (!settingIs("u", "OstrzOArtNaDok")) return RepeatedArticle::add;
    const int32 answer = MESSAGE(question, "TORVAN: Pytanie", ICON::QUESTION, "&Tak|&Nie|&Popraw", no);
    return answer == yes ? RepeatedArticle::add : answer == change ? RepeatedArticle::change : RepeatedArticle::leave;
}

void primePosition(const PositionOffer& offer)
{
    POZDMAG.clear();
    POZDMAG.ID_DOK_MAGAZYNOWEGO = DOKMAG.ID_DOK_MAGAZYNOWEGO;
    POZDMAG.ID_ARTYKULU = ART.ID_ARTYKULU;
    POZDMAG.RODZAJ_ARTYKULU = text(ART.RODZAJ);
    POZDMAG.OPIS = descriptionOfCode();
    POZDMAG.JEDNOSTKA = offer.JEDNOSTKA;
    POZDMAG.PRZELICZNIK = offer.PRZELICZNIK;
    POZDMAG.RABAT = offer.RABAT;
    POZDMAG.ZNACZNIK_CENY = offer.ZNACZNIK_CENY;
    JED.PODZIELNA = offer.PODZIELNA;
}

void priceInBaseCurrency(const PositionOffer& offer, date day)
{
    const auto [rate, note] = offer.SYM_WAL.blank() ? BaseRate{1} : baseRate(offer.SYM_WAL, day);
    POZDMAG.CENA_NETTO = ROUND(offer.CENA_NETTO * POZDMAG.PRZELICZNIK * rate, grosz);
    POZDMAG.CENA_BRUTTO = ROUND(offer.CENA_BRUTTO * POZDMAG.PRZELICZNIK * rate, grosz);
    POZDMAG.OPIS_CENY = note;
}

ref repeatedPosition(const PositionOffer& offer, bool highlightedIsOfDocument)
{
    return highlightedIsOfDocument && POZDOKMAGV.ID_ARTYKULU == ART.ID_ARTYKULU ? POZDOKMAGV.ID_POZ_DOK_MAG : offer.ID_POZYCJI;
}

void takeAmountOfLabel(TradeSide side, bool byGross, decimal& quantity, decimal& grossPrice)
{
    if (GLO::N_CENA_KRES <= 0) return;
    BARCODE_INFO label{.NTYPE = BarcodeType::inStore, .NAMOUNT = GLO::N_CENA_KRES};
    weighByAmount(label, ART.ID_ARTYKULU, proposedUnit(TradeSide::sale), byGross);
    quantity = label.NQUANTITY;
    if (side == TradeSide::sale) grossPrice = label.NAMOUNT;
}

void presetQuantityOf(DocumentFamily family, ArticleSource& source, decimal& quantity, decimal& grossPrice)
{
    byte quick = byte(source);
    PodajIloscSzybkiejSprzedazy(family, quick, quantity);
    source = ArticleSource(quick);
    takeAmountOfLabel(DOKMAG.ROZCHOD == 1 ? TradeSide::sale : TradeSide::purchase,
                      isGross(family == DocumentFamily::warehouse ? text(DOKMAG.BRUTTO_NETTO) : text(DOKH.OBLICZANIE_WG_CEN)), quantity,
                      grossPrice);
    if (quantity != quantityNotGiven) return;
    source = ArticleSource::list;  // the form must ask for it
    quantity = 0;
}

void leavePositionForList()
{
    POZDOKMAGV.ID_POZ_DOK_MAG = POZDMAG.ID_POZ_DOK_MAG;
    POZDOKMAGV.ID_DOK_MAGAZYNOWEGO = POZDMAG.ID_DOK_MAGAZYNOWEGO;
    POZDOKMAGV.NAZWA = ART.NAZWA;
    POZDOKMAGV.INDEKS_KATALOGOWY = ART.INDEKS_KATALOGOWY;
    POZDOKMAGV.INDEKS_HANDLOWY = ART.INDEKS_HANDLOWY;
}

ForgetsArticle::~ForgetsArticle()
{
    GLO::WYBORZDOSTAWYOK = GLO::OPIS_KRES = 0;
    GLO::IDPOZDOSTAWY = GLO::ID_JEDNOSTKI_KRES = 0;
    GLO::IDPOZDOSTAWY_ILOSC = 0;
    GLO::N_ILOSC_KRES = 0;
    GLO::N_CENA_KRES = 0;
    GLO::ARTYKUL_RESPONSE = "";
}
