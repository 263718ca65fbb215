#include "dokument/frame/positionoffer.hpp"
#include "dokument/frame/pricing.hpp"
#include "dokument/warehouse/positioncalls.hpp"
#include "kontrahent/dictionaries.hpp"
#include "platform/kadris/window.hpp"
#include "platform/procedures/common/amounts.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/settings.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/artykul.hpp"
#include "platform/tables/dokument_handlowy.hpp"
#include "platform/tables/dokument_magazynowy.hpp"
#include "platform/tables/globals.hpp"
#include "platform/tables/jednostka.hpp"
#include "platform/tables/pozycja_dokumentu_magazynowego_v.hpp"

using namespace position_calls;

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

void primePosition(const prices::Terms& terms, const Chosen& chosen, const prices::Portion& portion)
{
    POZDMAG.clear();
    POZDMAG.ID_DOK_MAGAZYNOWEGO = DOKMAG.ID_DOK_MAGAZYNOWEGO;
    POZDMAG.ID_DOK_HANDLOWEGO = DOKH.ID_DOKUMENTU_HANDLOWEGO;
    POZDMAG.ID_ARTYKULU = ART.ID_ARTYKULU;
    POZDMAG.RODZAJ_ARTYKULU = text(ART.RODZAJ);
    POZDMAG.OPIS = chosen.description;
    POZDMAG.ILOSC = portion.storageUnits;
    POZDMAG.JEDNOSTKA = terms.unit.abbreviation;
    POZDMAG.PRZELICZNIK = terms.unit.factor;
    POZDMAG.KOD_VAT = terms.vatCode;
    POZDMAG.CENA_NETTO = terms.price.net;
    POZDMAG.CENA_BRUTTO = terms.price.gross;
    POZDMAG.CENA_NETTO_WAL = terms.currencyPrice.net;
    POZDMAG.CENA_BRUTTO_WAL = terms.currencyPrice.gross;
    POZDMAG.CZB_MARZA = terms.marginPrice;
    POZDMAG.RABAT = terms.discount;
    POZDMAG.ZNACZNIK_CENY = terms.source;
    POZDMAG.OPIS_CENY = terms.note;
    JED.ID_JEDNOSTKI = terms.unit.id;
    JED.PODZIELNA = terms.unit.divisible;
}

ref presentPosition()
{
    return one<ref>(
        "select min(ID_POZ_DOK_MAG) from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_DOK_MAGAZYNOWEGO={} and +ID_ARTYKULU={} and ILOSC>0",
        DOKMAG.ID_DOK_MAGAZYNOWEGO, ART.ID_ARTYKULU);
}

ref repeatedPosition(ref present, bool highlightedIsOfDocument)
{
    return highlightedIsOfDocument && POZDOKMAGV.ID_ARTYKULU == ART.ID_ARTYKULU ? POZDOKMAGV.ID_POZ_DOK_MAG : present;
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
