// One position of the open warehouse document: gets its article and price, and hands it to the right form.
#include "dokument/commercial.hpp"
#include "dokument/frame.hpp"
#include "dokument/warehouse.hpp"
#include "dokument/warehouse/positioncalls.hpp"
#include "kontrahent/buffer.hpp"
#include "kontrahent/dictionaries.hpp"
#include "platform/kadris/window.hpp"
#include "platform/services/peldor/slots.hpp"
#include "platform/services/vestran/marks.hpp"
#include "platform/services/vestran/messages.hpp"
#include "platform/services/vestran/settings.hpp"
#include "platform/services/vestran/sql.hpp"
#include "platform/tables/artykul.hpp"
#include "platform/tables/dokument_handlowy.hpp"
#include "platform/tables/dokument_magazynowy.hpp"
#include "platform/tables/jednostka.hpp"
#include "platform/tables/kontrahent.hpp"
#include "platform/tables/pozycja_dokumentu_magazynowego_v.hpp"
#include "platform/tables/typ_dokumentu_magazynowego.hpp"
#include <utility>

namespace {
using namespace position_calls;

// The contractor's price, of a storage unit.
struct Offer : Group {
    COLUMN(ref,         ID_CENY);
    COLUMN(Decimal<2>,  CENA_NETTO);
    COLUMN(Decimal<2>,  CENA_BRUTTO);
    COLUMN(Decimal<2>,  RABAT);
    COLUMN(Text<10>,    JEDNOSTKA);
    COLUMN(Decimal<6>,  PRZELICZNIK);
    COLUMN(Text<30>,    NAZWA_CENY);
    COLUMN(ref,         ID_POZYCJI);  // of the same article on the document
    COLUMN(int32,       PODZIELNA);
    COLUMN(Text<3>,     SYM_WAL);
    COLUMN(std::string, OPIS);
    COLUMN(Text<1>,     ZNACZNIK_CENY);
};

bool takesServices() { return TYPDMAG.RODZAJ == "Zakup usług" || TYPDMAG.RODZAJ == "Sprzedaż usług"; }
bool countsPackaging() { return POZDMAG.RODZAJ_ARTYKULU == "O" && !documentIs("MW") && !documentIs("MP"); }

bool sells() { return TYPDMAG.SYGNATURA == "WZ" || ((documentIs("WZ") || documentIs("MW")) && startsWith(TYPDMAG.WYCENA, "S")); }

bool fitsDocument()
{
    const bool service = ART.RODZAJ == "Usługa";
    if (service == takesServices()) return true;
    MSG_OSTRZEZENIE(service ? "Usługi można wprowadzać tylko na dokument specyfikacji usług!"
                            : "Na dokumencie specyfikacji usług można wprowadzać jedynie usługi!");
    return false;
}

bool passesWarning()
{
    constexpr byte ofArticle = 1, useIt = 1;
    return ART.POKAZUJ_OSTRZEZENIE != 1 || ART.OSTRZEZENIE.blank() || OSTRZEZENIE(ofArticle, ART.ID_ARTYKULU) == useIt;
}

ref proposedUnit()
{
    if (GLO::ID_JEDNOSTKI_KRES > 0) return GLO::ID_JEDNOSTKI_KRES;
    if (DOKMAG.WYCENA == "Z" && ART.ID_JEDNOSTKI_ZAK > 0) return ART.ID_JEDNOSTKI_ZAK;
    if (DOKMAG.WYCENA == "S" && ART.ID_JEDNOSTKI_SPRZ > 0) return ART.ID_JEDNOSTKI_SPRZ;
    return ART.ID_JEDNOSTKI;
}

std::optional<Offer> findOffer()
{
    const bool lastPrice = DOKMAG.ID_KONTRAHENTA != GLO::ID_KONTR_SPRZEDAZY && settingIs("u", "OstatCenaDlaKontr");
    JED.ID_JEDNOSTKI = proposedUnit();
    auto found = records<Offer>("select * from dbo.HX_Func_PobierzCeneArtKontr ({},{},{},{},{},{},{},'')", ART.ID_ARTYKULU,
                                JED.ID_JEDNOSTKI, DOKMAG.ID_KONTRAHENTA, lastPrice, DOKMAG.ID_DOK_MAGAZYNOWEGO, sells(), DOKMAG.DATA);
    if (!found.empty()) return found[0];
    MSG_OSTRZEZENIE(found.failed ? FILEERRORMSG()
                                 : "Nie znaleziono pozycji w cenniku sprzedaży/zakupu dla wybranego kontrahenta/artykułu!");
    return std::nullopt;
}

void primePosition(const Offer& offer)
{
    POZDMAG.clear();
    POZDMAG.ID_DOK_MAGAZYNOWEGO = DOKMAG.ID_DOK_MAGAZYNOWEGO;
    POZDMAG.ID_ARTYKULU = ART.ID_ARTYKULU;
    POZDMAG.RODZAJ_ARTYKULU = text(ART.RODZAJ);
    POZDMAG.KOD_VAT = documentIs("WZ") ? ART.VAT_SPRZEDAZY : ART.VAT_ZAKUPU;
    if (GLO::OPIS_KRES)
        POZDMAG.OPIS = FUNCSQL("select OPIS from KOD_KRESKOWY where ID_ARTYKULU={} and KOD_KRESKOWY={}", ART.ID_ARTYKULU, GLO::KOD_KRES);
    POZDMAG.JEDNOSTKA = offer.JEDNOSTKA;
    POZDMAG.PRZELICZNIK = offer.PRZELICZNIK;
    POZDMAG.RABAT = offer.RABAT;
    POZDMAG.ZNACZNIK_CENY = offer.ZNACZNIK_CENY;
    JED.PODZIELNA = offer.PODZIELNA;
    const auto [rate, note] = offer.SYM_WAL.blank() ? BaseRate{1} : baseRate(offer.SYM_WAL, DOKMAG.DATA);
    POZDMAG.CENA_NETTO = ROUND(offer.CENA_NETTO * rate, grosz);
    POZDMAG.CENA_BRUTTO = ROUND(offer.CENA_BRUTTO * rate, grosz);
    POZDMAG.OPIS_CENY = note;
}

enum class Repeated { add, leave, change };
Repeated askAboutRepeated()
{
    constexpr int32 yes = 1, no = 2, change = 3;
    if (settingIs("u", "OstrzOArtNaDok", "Blokuj")) {
        MSG_OSTRZEZENIE("Artykuł jest już wprowadzony na dokument!");
        return Repeated::leave;
    }
    if (!settingIs("u", "OstrzOArtNaDok")) return Repeated::add;
    const int32 answer =
        MESSAGE("Towar/Usługa występuje już na dokumencie.|Dodać?", "TORVAN: Pytanie", ICON::QUESTION, "&Tak|&Nie|&Popraw", no);
    return answer == yes ? Repeated::add : answer == change ? Repeated::change : Repeated::leave;
}

// So that the document's list finds the row in any of its orders.
void leaveForList()
{
    POZDOKMAGV.ID_POZ_DOK_MAG = POZDMAG.ID_POZ_DOK_MAG;
    POZDOKMAGV.ID_DOK_MAGAZYNOWEGO = POZDMAG.ID_DOK_MAGAZYNOWEGO;
    POZDOKMAGV.NAZWA = ART.NAZWA;
    POZDOKMAGV.INDEKS_KATALOGOWY = ART.INDEKS_KATALOGOWY;
    POZDOKMAGV.INDEKS_HANDLOWY = ART.INDEKS_HANDLOWY;
}

class Dispatcher {
public:
    Dispatcher(int16 mode, byte source, decimal quantity, decimal grossPrice)
        : mode(mode), checksRepeated(source != ArticleSource::bufferEvenIfRepeated),
          source(checksRepeated ? source : ArticleSource::buffer), quantity(quantity), grossPrice(grossPrice)
    {}
    // What came with this article must not reach the next one, also when no form has taken it.
    ~Dispatcher()
    {
        GLO::WYBORZDOSTAWYOK = GLO::OPIS_KRES = 0;
        GLO::IDPOZDOSTAWY = GLO::ID_JEDNOSTKI_KRES = 0;
        GLO::IDPOZDOSTAWY_ILOSC = 0;
        GLO::ARTYKUL_RESPONSE = "";
    }

    byte run()
    {
        DOKH.clear();
        if (TYPDMAG.ID_TYPU != DOKMAG.ID_TYPU) TYPDMAG.read(DOKMAG.ID_TYPU);
        if (KON.ID_KONTRAHENTA != DOKMAG.ID_KONTRAHENTA && KON.read(DOKMAG.ID_KONTRAHENTA)) KON.clear();
        if (request != insertRecord) {
            GLOBALRESPONSE = cancelled;
            openStored(request, POZDOKMAGV.ID_POZ_DOK_MAG, POZDOKMAGV.ID_ARTYKULU);
            return 0;
        }
        if (!getArticle()) return 0;
        if (source == ArticleSource::list && ILEZAZNACZONYCH(MarkKind::articles) > 0) return addMarked();
        if (!ART.read(ART.ID_ARTYKULU) && (source != ArticleSource::buffer || passesWarning()) && fitsDocument()) add();
        return 0;
    }
private:
    bool getArticle()
    {
        if (documentIs("WZ") || documentIs("MW") || documentIs("RO")) {
            GLO::WYBORZDOSTAWYOK = 1;
            if (source != ArticleSource::buffer) {
                GLO::IDPOZDOSTAWY = 0;
                GLO::DATADOSTAWY = DOKMAG.DATA;
            }
        }
        GLOBALRESPONSE = completed;
        if (source == ArticleSource::buffer) return true;
        GLO::KONTEKST_ARTYKULU = CLIP(TYPDMAG.RODZAJ) + (DOKMAG.MARZOWY == 1 ? "M" : "");
        GLO::KONTEKST = takesServices() ? "a.rodzaj='Usługa'" : documentIs("RO") ? "a.rodzaj='Opakowanie'" : "a.rodzaj<>'Usługa'";
        PARAMETRYRPORTUG = {};
        PARAMETRYRPORTUG.ID = DOKMAG.ID_KONTRAHENTA;
        const bool chosen = chooseArticle(callingDocument());
        GLO::KONTEKST = context;
        return runSlots(before, 0, ART.ID_ARTYKULU) && chosen;
    }

    static CallingDocument callingDocument()
    {
        CallingDocument document;
        document.ID_DOKUMENTU = DOKMAG.ID_DOK_MAGAZYNOWEGO;
        document.ID_TYPU = DOKMAG.ID_TYPU;
        document.RODZAJ = "DM";
        document.SYGNATURA = text(TYPDMAG.SYGNATURA);
        document.UZYCIE = MarkKind::warehouseDocuments;
        return document;
    }

    static byte addMarked()
    {
        DodajZaznaczoneArtykulyNaDokument(MarkKind::warehouseDocuments, DOKMAG.DATA, DOKMAG.ID_DOK_MAGAZYNOWEGO, DOKMAG.ID_KONTRAHENTA,
                                          DOKMAG.WYCENA == "S" ? "s" : "z");
        GLOBALRESPONSE = cancelled;
        return 1;
    }

    void add()
    {
        const std::optional<Offer> offer = findOffer();
        if (!offer) return;
        const Repeated repeated = offer->ID_POZYCJI && checksRepeated ? askAboutRepeated() : Repeated::add;
        if (repeated == Repeated::leave) return;
        if (repeated == Repeated::change) {
            const bool highlighted =
                POZDOKMAGV.ID_ARTYKULU == ART.ID_ARTYKULU && POZDOKMAGV.ID_DOK_MAGAZYNOWEGO == DOKMAG.ID_DOK_MAGAZYNOWEGO;
            return openStored(changeRecord, highlighted ? POZDOKMAGV.ID_POZ_DOK_MAG : offer->ID_POZYCJI, ART.ID_ARTYKULU);
        }
        primePosition(*offer);
        PodajIloscSzybkiejSprzedazy(MarkKind::warehouseDocuments, source, quantity);
        if (quantity == quantityNotGiven) {  // the form must ask for it
            source = ArticleSource::list;
            quantity = 0;
        }
        GLOBALREQUEST = insertRecord;
        if (countsPackaging()) {
            const byte direction = DOKMAG.PRZYCHOD == 1 ? Direction::received : DOKMAG.ROZCHOD == 1 ? Direction::issued : 0;
            GLO::KONTEKST = context;
            POZYCJA_DOKUMENTU_MAGAZYNOWEGO_OP(mode, 0, "", 0, source, quantity, direction);
        } else {
            POZYCJA_DOKUMENTU_MAGAZYNOWEGO_UPD(mode, offer->ID_CENY, offer->NAZWA_CENY, 0, "", 0, offer->OPIS, source, quantity,
                                               grossPrice);
            runSlots(after, POZDMAG.ID_POZ_DOK_MAG, ART.ID_ARTYKULU);
        }
        leaveForList();
    }

    void openStored(byte asked, ref position, ref article)
    {
        if (!runSlots(before, position, article) || POZDMAG.read(position) || ART.read(POZDMAG.ID_ARTYKULU)) return;
        GLOBALREQUEST = asked;
        if (countsPackaging()) POZYCJA_DOKUMENTU_MAGAZYNOWEGO_OP(mode, 0, "", 0, source);
        else {
            POZYCJA_DOKUMENTU_MAGAZYNOWEGO_UPD(mode, 0, "", 0, "", 0, "", source);
            runSlots(after, position, ART.ID_ARTYKULU);
        }
        leaveForList();
    }

    // --- Slots: those of the document's state, then those of any; in each the request's own, then that of any request
    static constexpr char before = '1', after = '2';

    bool runSlots(char phase, ref position, ref article) const
    {
        const int16 state = mode == FormMode::resume ? DOKMAG.FLAGA_STANU : mode;
        if ((state != FormMode::create && state != FormMode::change) || request < insertRecord || request > deleteRecord) return true;
        const char action = request == insertRecord ? 'D' : request == changeRecord ? 'P' : 'U';
        for (char base : {state == FormMode::create ? 'D' : 'P', 'A'})
            for (char letter : {action, 'A'}) {
                const std::string code = std::string("XGMO") + base + 'Y' + letter + phase;
                if (!SLOTY_SPRAWDZCZYISTNIEJEGNIAZDO(code)) continue;
                publish(code, article);
                publishOutcome(code, letter, phase);
                const bool allowed = SLOTY_RUN(code, position, MarkKind::warehousePositions, DOKMAG.ID_DOK_MAGAZYNOWEGO);
                SLOTY_KASUJZMIENNEGNIAZDA(code);
                if (!allowed && phase == before) return false;
            }
        return true;
    }

    void publish(text code, ref article) const
    {
        const auto give = [&](text name, text sqlType, const Literal& value) { SLOTY_USTAWZMIENNA(code, name, sqlType, textOf(value)); };
        give("$RodzajDokMag", "varchar(10)", TYPDMAG.SYGNATURA);
        give("$Brutto_Netto", "varchar(10)", DOKMAG.BRUTTO_NETTO);
        give("$RodzajZdarzenia", "tinyint", request);
        give("$TrybRejestracji", "tinyint", DOKMAG.TRYBREJESTRACJI);
        give("$WartoscNettoPLN", "decimal(14,4)", DOKMAG.WARTOSC_NETTO);
        give("$WartoscBruttoPLN", "decimal(14,4)", DOKMAG.WARTOSC_BRUTTO);
        const std::pair<text, std::int64_t> ids[] = {{"$IdKontrahenta", DOKMAG.ID_KONTRAHENTA},
                                                     {"$IdMagazynu", DOKMAG.ID_MAGAZYNU},
                                                     {"$IdMagDocelowego", DOKMAG.ID_MAGAZYNU_DOCELOWEGO},
                                                     {"$IdPracownika", DOKMAG.ID_PRACOWNIKA},
                                                     {"$IdArtykulu", article}};
        for (auto [name, id] : ids) give(name, "numeric", id);
    }

    void publishOutcome(text code, char letter, char phase) const
    {
        const auto give = [&](text name, byte asked) {
            SLOTY_USTAWZMIENNA(code, name, "tinyint", GLOBALRESPONSE == completed && request == asked ? "1" : "0");
        };
        if (phase == before && letter == 'D') give("$CzyWybranoArtykul", insertRecord);
        if (phase == before) return;
        if (letter == 'D' || letter == 'A') give("$CzyDodano", insertRecord);
        if (letter == 'P' || letter == 'A') give("$CzyPoprawiono", changeRecord);
        if (letter == 'U' || letter == 'A') give("$CzyUsunieto", deleteRecord);
    }

    const byte request = std::exchange(GLOBALREQUEST, 0);
    const std::string context = GLO::KONTEKST;
    const int16 mode;
    const bool checksRepeated;
    byte source;
    decimal quantity;
    const decimal grossPrice;
};

}

byte POZYCJA_DOKUMENTU_MAGAZYNOWEGO_UPD_PRE(int16 mode, byte source, decimal quantity, decimal grossPrice)
{
    return Dispatcher{mode, source, quantity, grossPrice}.run();
}
