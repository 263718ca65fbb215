#include "dokument/frame/positionoffer.hpp"
#include "dokument/warehouse/positioncalls.hpp"
#include "kontrahent/dictionaries.hpp"
#include "platform/kadris/window.hpp"
#include "platform/procedures/common/amounts.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/settings.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/artykul.hpp"
#include "platform/tables/dokument_magazynowy.hpp"
#include "platform/tables/globals.hpp"
#include "platform/tables/jednostka.hpp"
#include "platform/tables/pozycja_dokumentu_magazynowego_v.hpp"

using namespace position_calls;

std::optional<PositionOffer> findOffer(const OfferTerms& terms)
{
    const bool lastPrice = terms.lastPrice && settingIs("u", "OstatCenaDlaKontr");
    JED.ID_JEDNOSTKI = terms.unit;
    auto found =
        records<PositionOffer>("select * from dbo.HX_Func_PobierzCeneArtKontr ({},{},{},{},{},{},{},{})", ART.ID_ARTYKULU, JED.ID_JEDNOSTKI,
                               terms.contractor, lastPrice, terms.warehouseDocument, terms.salePrice, terms.day, CLIP(terms.currency));
    if (!found.empty()) return found[0];
    if (terms.mayLack && !found.failed) return std::nullopt;
    MSG_OSTRZEZENIE(found.failed ? FILEERRORMSG()
                                 : "Nie znaleziono pozycji w cenniku sprzedaży/zakupu dla wybranego kontrahenta/artykułu!");
    return std::nullopt;
}

prices::Portion portionOf(const Chosen& chosen, TradeSide side)
{
    return prices::portionOf(database(), ART.ID_ARTYKULU, side, chosen.quantity, GLO::ID_FIRMY);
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

bool deliveryChosenIfNeeded(Chosen& chosen, date day)
{
    return ART.WYMUSZAJ_DOSTAWY != 1 || chosen.delivery || ART.STAN <= ART.ZAREZERWOWANO || chooseDelivery(chosen, day);
}

bool storedAtOnce(DocumentFamily family, ArticleSource source, Chosen& chosen)
{
    const bool known = chosen.quantity.known();
    const bool quick =
        source == ArticleSource::buffer || settingIs("u", family == DocumentFamily::warehouse ? "SzybkaSprzedazM" : "SzybkaSprzedazH");
    if (!quick || (!known && chosen.measured)) return false;
    if (!known) chosen.quantity = chosen.quantity.with(1);
    return true;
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

void primePosition(const PositionOffer& offer, const Chosen& chosen, const prices::Portion& portion)
{
    POZDMAG.clear();
    POZDMAG.ID_DOK_MAGAZYNOWEGO = DOKMAG.ID_DOK_MAGAZYNOWEGO;
    POZDMAG.ID_ARTYKULU = ART.ID_ARTYKULU;
    POZDMAG.RODZAJ_ARTYKULU = text(ART.RODZAJ);
    POZDMAG.OPIS = chosen.description;
    POZDMAG.ILOSC = portion.storageUnits;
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

void addPackaging(FormMode mode, text currency, decimal rate, bool atOnce, const Chosen& chosen, PackagingDirection direction)
{
    POZYCJA_DOKUMENTU_MAGAZYNOWEGO_OP(mode, 0, currency, rate, atOnce ? ArticleSource::buffer : ArticleSource::list,
                                      POZDMAG.ILOSC / POZDMAG.PRZELICZNIK, direction, chosen.delivery);
    if (GLOBALRESPONSE == completed && !chosen.description.empty()) OPISPOZZKODUKRES(POZDMAG.ID_POZ_DOK_MAG, "d", chosen.description);
}

void leavePositionForList()
{
    POZDOKMAGV.ID_POZ_DOK_MAG = POZDMAG.ID_POZ_DOK_MAG;
    POZDOKMAGV.ID_DOK_MAGAZYNOWEGO = POZDMAG.ID_DOK_MAGAZYNOWEGO;
    POZDOKMAGV.NAZWA = ART.NAZWA;
    POZDOKMAGV.INDEKS_KATALOGOWY = ART.INDEKS_KATALOGOWY;
    POZDOKMAGV.INDEKS_HANDLOWY = ART.INDEKS_HANDLOWY;
}
