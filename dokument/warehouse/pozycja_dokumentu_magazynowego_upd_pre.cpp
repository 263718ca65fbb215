// One position of the open warehouse document: gets its article and price, and hands it to the right form.
#include "dokument/frame.hpp"
#include "dokument/frame/formslots.hpp"
#include "dokument/frame/positionoffer.hpp"
#include "dokument/frame/pricing.hpp"
#include "dokument/warehouse.hpp"
#include "dokument/warehouse/positioncalls.hpp"
#include "kontrahent/articles/codelookup.hpp"
#include "platform/kadris/window.hpp"
#include "platform/procedures/warehouse/documents.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/messages.hpp"
#include "platform/tables/artykul.hpp"
#include "platform/tables/dokument_handlowy.hpp"
#include "platform/tables/dokument_magazynowy.hpp"
#include "platform/tables/kontrahent.hpp"
#include "platform/tables/pozycja_dokumentu_magazynowego_v.hpp"
#include "platform/tables/typ_dokumentu_magazynowego.hpp"
#include <utility>

namespace {
using namespace position_calls;

bool countsPackaging() { return POZDMAG.RODZAJ_ARTYKULU == "O" && !documentIs("MW") && !documentIs("MP"); }

bool sells() { return DOKMAG.ROZCHOD == 1 && DOKMAG.WYCENA == "S"; }

class WarehousePosition {
public:
    WarehousePosition(FormMode mode, ArticleSource source, const Chosen& chosen)
        : mode(mode), checksRepeated(source != ArticleSource::bufferEvenIfRepeated),
          source(checksRepeated ? source : ArticleSource::buffer), chosen(chosen)
    {}

    byte run()
    {
        const MarkSet articles(MarkKind::articles), quantities(MarkKind::articleQuantities);
        DOKH.clear();
        if (TYPDMAG.ID_TYPU != DOKMAG.ID_TYPU) TYPDMAG.read(DOKMAG.ID_TYPU);
        if (KON.ID_KONTRAHENTA != DOKMAG.ID_KONTRAHENTA && KON.read(DOKMAG.ID_KONTRAHENTA)) KON.clear();
        if (request != insertRecord) {
            GLOBALRESPONSE = cancelled;
            openStored(request, POZDOKMAGV.ID_POZ_DOK_MAG, POZDOKMAGV.ID_ARTYKULU, source);
            return 0;
        }
        if (!getArticle()) return 0;
        if (chosen.marked) return addMarked();
        if (!ART.read(chosen.article) && (source != ArticleSource::buffer || passesArticleWarning())) add();
        return 0;
    }
private:
    bool getArticle()
    {
        GLOBALRESPONSE = completed;
        if (source == ArticleSource::buffer) return true;
        GLO::KONTEKST_ARTYKULU = CLIP(TYPDMAG.RODZAJ) + (DOKMAG.MARZOWY == 1 ? "M" : "");
        GLO::KONTEKST = warehouse::takesServices(database(), TYPDMAG.ID_TYPU) ? "a.rodzaj='Usługa'"
                        : documentIs("RO")                                    ? "a.rodzaj='Opakowanie'"
                                                                              : "a.rodzaj<>'Usługa'";
        PARAMETRYRPORTUG = {};
        PARAMETRYRPORTUG.ID = DOKMAG.ID_KONTRAHENTA;
        const std::optional<Chosen> picked = chooseArticle(callingDocument());
        GLO::KONTEKST = context;
        article = ART.ID_ARTYKULU;
        auto tellsChoice = [&](SlotVariables& slot) {
            if (slots.running().ends_with("YD1")) slot.give("$CzyWybranoArtykul", "tinyint", picked.has_value());
        };
        if (picked) chosen = *picked;
        return slots.allowPosition(request, 0, tellsChoice) && picked;
    }

    static CallingDocument callingDocument()
    {
        CallingDocument document;
        document.ID_DOKUMENTU = DOKMAG.ID_DOK_MAGAZYNOWEGO;
        document.ID_TYPU = DOKMAG.ID_TYPU;
        document.RODZAJ = "DM";
        document.SYGNATURA = text(TYPDMAG.SYGNATURA);
        document.UZYCIE = MarkKind::warehouseDocuments;
        if (documentIs("WZ") || documentIs("MW") || documentIs("RO")) document.deliveriesOf = DOKMAG.DATA;
        return document;
    }

    byte addMarked() const
    {
        DodajZaznaczoneArtykulyNaDokument(DocumentFamily::warehouse, DOKMAG.DATA, DOKMAG.ID_DOK_MAGAZYNOWEGO, DOKMAG.ID_KONTRAHENTA,
                                          DOKMAG.WYCENA == "S" ? "s" : "z", onlyReturns);
        GLOBALRESPONSE = cancelled;
        return 1;
    }

    void add()
    {
        const auto vatCode = vatCodeIfAdmitted();
        if (!vatCode || (source == ArticleSource::buffer && DOKMAG.ROZCHOD == 1 && !deliveryChosenIfNeeded(chosen, DOKMAG.DATA))) return;
        weighLabel(chosen, documentIsGross(), sells());
        const bool atOnce = !mayBeLentOrReturned() && storedAtOnce(DocumentFamily::warehouse, source, chosen);
        const prices::Portion portion = portionOf(chosen, sideOfValuation(DOKMAG.WYCENA));
        const prices::Deal deal = dealInForm();
        const auto terms = termsOf(
            deal, {.article = ART.ID_ARTYKULU, .unit = portion.unit, .vatCode = *vatCode, .labelled = labelledPrice(chosen, portion)});
        if (!terms) return;
        const ref present = checksRepeated ? presentPosition() : ref();
        const RepeatedArticle repeated = present ? askAboutRepeated() : RepeatedArticle::add;
        if (repeated == RepeatedArticle::leave) return;
        if (repeated == RepeatedArticle::change)
            return openStored(changeRecord, repeatedPosition(present, POZDOKMAGV.ID_DOK_MAGAZYNOWEGO == DOKMAG.ID_DOK_MAGAZYNOWEGO),
                              ART.ID_ARTYKULU, ArticleSource::list);  // who answers "Popraw" is to see the form, however the article came
        primePosition(*terms, chosen, portion);
        GLOBALREQUEST = insertRecord;
        if (countsPackaging()) {
            const PackagingDirection direction = DOKMAG.PRZYCHOD == 1  ? PackagingDirection::received
                                                 : DOKMAG.ROZCHOD == 1 ? PackagingDirection::issued
                                                                       : PackagingDirection::none;
            GLO::KONTEKST = context;
            addPackaging(mode, "", 0, atOnce, chosen, direction);
        } else {
            POZYCJA_DOKUMENTU_MAGAZYNOWEGO_UPD(mode, terms->column(), terms->offer.name, 0, "", 0, "", atOnce, chosen);
            tellSlots(POZDMAG.ID_POZ_DOK_MAG);
        }
        leavePositionForList();
    }

    // The person says which, in the form. What is scanned comes back.
    bool mayBeLentOrReturned() const
    {
        return source == ArticleSource::list && DOKMAG.PRZYCHOD == 1 && DOKMAG.ROZCHOD == 1 && !onlyReturns;
    }

    void openStored(byte asked, ref position, ref itsArticle, ArticleSource from)
    {
        article = itsArticle;
        if (!slots.allowPosition(request, position) || POZDMAG.read(position) || ART.read(POZDMAG.ID_ARTYKULU)) return;
        GLOBALREQUEST = asked;
        if (countsPackaging()) POZYCJA_DOKUMENTU_MAGAZYNOWEGO_OP(mode, 0, "", 0, from);
        else {
            POZYCJA_DOKUMENTU_MAGAZYNOWEGO_UPD(mode, 0, "", 0, "", 0, "", byte(from));
            tellSlots(position);
        }
        leavePositionForList();
    }

    void tellSlots(ref position)
    {
        article = ART.ID_ARTYKULU;
        slots.tellPosition(request, position, GLOBALRESPONSE == completed);
    }

    void publish(SlotVariables& slot) const
    {
        slot.give("$RodzajDokMag", "varchar(10)", TYPDMAG.SYGNATURA);
        slot.give("$Brutto_Netto", "varchar(10)", DOKMAG.BRUTTO_NETTO);
        slot.give("$RodzajZdarzenia", "tinyint", request);
        slot.give("$TrybRejestracji", "tinyint", DOKMAG.TRYBREJESTRACJI);
        slot.give("$WartoscNettoPLN", "decimal(14,4)", DOKMAG.WARTOSC_NETTO);
        slot.give("$WartoscBruttoPLN", "decimal(14,4)", DOKMAG.WARTOSC_BRUTTO);
        slot.give("$IdKontrahenta", "numeric", DOKMAG.ID_KONTRAHENTA);
        slot.give("$IdMagazynu", "numeric", DOKMAG.ID_MAGAZYNU);
        slot.give("$IdMagDocelowego", "numeric", DOKMAG.ID_MAGAZYNU_DOCELOWEGO);
        slot.give("$IdPracownika", "numeric", DOKMAG.ID_PRACOWNIKA);
        slot.give("$IdArtykulu", "numeric", article);
    }

    const byte request = std::exchange(GLOBALREQUEST, 0);
    const std::string context = GLO::KONTEKST;
    const bool onlyReturns = context == "Zwrot";
    const FormMode mode;
    const bool checksRepeated;
    const ArticleSource source;
    Chosen chosen;
    ref article;
    const FormMode state = mode == FormMode::resume ? FormMode(DOKMAG.FLAGA_STANU) : mode;
    Window unseen{"Pozycja_Dokumentu_Magazynowego_Upd_Pre", ""};  // slots belong to a window
    FormSlots slots{unseen,
                    {.prefix = "XGMO",
                     .context = MarkKind::warehouseDocuments,
                     .positionContext = MarkKind::warehousePositions,
                     .document = DOKMAG.ID_DOK_MAGAZYNOWEGO,
                     .mode = state,
                     .publish = {this, &WarehousePosition::publish}}};
};

}

byte POZYCJA_DOKUMENTU_MAGAZYNOWEGO_UPD_PRE(FormMode mode, ArticleSource source, const Chosen& chosen)
{
    return WarehousePosition{mode, source, chosen}.run();
}
