// One position of the open commercial document: gets its article, warehouse document and price, and hands it to the right form.
#include "dokument/commercial.hpp"
#include "dokument/commercial_list/backgrounddocument.hpp"
#include "dokument/frame.hpp"
#include "dokument/frame/formslots.hpp"
#include "dokument/frame/positionoffer.hpp"
#include "dokument/frame/pricing.hpp"
#include "dokument/warehouse.hpp"
#include "dokument/warehouse/positioncalls.hpp"
#include "kontrahent/articles/codelookup.hpp"
#include "platform/kadris/window.hpp"
#include "platform/procedures/commercial/vatcode.hpp"
#include "platform/services/amounts.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/settings.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/artykul.hpp"
#include "platform/tables/dokument_handlowy.hpp"
#include "platform/tables/dokument_magazynowy.hpp"
#include "platform/tables/pozycja_dokumentu_magazynowego_v.hpp"
#include "platform/tables/typ_dokumentu_handlowego.hpp"
#include <utility>

namespace {
using namespace position_calls;

bool isSale() { return TYPDH.TYP_DOKUMENTU == "s"; }
bool isPackaging() { return POZDMAG.RODZAJ_ARTYKULU == "O"; }

std::string vatCode()
{
    const bool buyerPaysVat =
        DOKH.ODWROTNY == 1 && one<bool>("select VAT_CZYNNY=1 from KONTRAHENT where ID_KONTRAHENTA={}", DOKH.ID_KONTRAHENTA);
    const std::string demanded = invoices::demandedVatCode(
        {.sale = isSale(),
         .inCurrency = DOKH.DOK_WAL == 1,
         .domesticCurrency = DOKH.DOK_WAL_KRAJOWY == 1,
         .triangular = DOKH.TROJSTRONNY_UE == 1,
         .reverseCharge = buyerPaysVat,
         .signature = TYPDH.SYGNATURA,
         .issued = DOKH.DATA_WYSTAWIENIA},
        {ART.VAT_SPRZEDAZY, ART.VAT_ZAKUPU, startsWith(ART.RODZAJ, "O"), ART.DOMYSLNY_VAT_ZA_GRANICA == 1, ART.ODWROTNY == 1});
    return !demanded.empty() ? demanded : isSale() ? ART.VAT_SPRZEDAZY : ART.VAT_ZAKUPU;
}

// The position in POZDMAG came with a warehouse document that this edit has attached.
bool attachedMayTake(byte request)
{
    if (request != deleteRecord)
        return confirmed("W podpiętych pozycjach dokumentu magazynowego można zmienić tylko cenę (bez zmiany ilości).|Czy kontynuować?");
    MSG_OSTRZEZENIE("Nie można usuwać pozycji dokumentu magazynowego zaraz jego podpięciu!|"
                    "Proszę zatwierdzić dokument, następnie wejść do niego ponownie i wprowadzić niezbędne zmiany.");
    return false;
}

class InvoicePosition {
public:
    InvoicePosition(FormMode mode, ArticleSource source, const Chosen& chosen, bool retail)
        : mode(mode), retail(retail), source(source), chosen(chosen)
    {
        if (retail && state != FormMode::create) state = FormMode::view;  // the retail desk has slots only for a new receipt
        if (TYPDH.ID_TYPU != DOKH.ID_TYPU) TYPDH.read(DOKH.ID_TYPU);
    }

    // Windows that only ask on the way leave responses of their own.
    byte run()
    {
        const MarkSet articles(MarkKind::articles), quantities(MarkKind::articleQuantities);
        bool addedMarked = false;
        if (request != insertRecord) openStored(request, POZDOKMAGV.ID_POZ_DOK_MAG, POZDOKMAGV.ID_ARTYKULU);
        else if (source == ArticleSource::buffer) {
            takeTypedAhead();
            add();
        } else if (articleChosen()) {
            addedMarked = chosen.marked;
            addedMarked ? addMarked() : add();
        }
        GLOBALRESPONSE = done ? completed : cancelled;
        return addedMarked;
    }
private:
    // It goes with one marked article as with any other that is chosen; which of several would be meant nobody knows.
    void takeTypedAhead()
    {
        const TypedAhead typed = std::exchange(KontekstPozycjiDokumentu.next, {});
        if (chosen.marked && typed.quantity > 0 && ILEZAZNACZONYCH(MarkKind::articles) == 1)
            chosen = {.article = markedIds(MarkKind::articles)[0]};
        chosen.take(typed);
    }

    bool articleChosen()
    {
        GLO::KONTEKST_ARTYKULU = std::string(isSale() ? "Rozchód" : "Przychód") + (DOKH.MARZOWY == 1 ? "M" : "");
        PARAMETRYRPORTUG = {};
        PARAMETRYRPORTUG.ID = DOKH.ID_KONTRAHENTA;
        CallingDocument document;
        document.ID_DOKUMENTU = DOKH.ID_DOKUMENTU_HANDLOWEGO;
        document.ID_TYPU = DOKH.ID_TYPU;
        document.RODZAJ = "DH";
        document.SYGNATURA = text(TYPDH.SYGNATURA);
        document.UZYCIE = MarkKind::commercialDocuments;
        if (isSale()) document.deliveriesOf = DOKH.DATA_SPRZEDAZY;
        const std::optional<Chosen> picked = chooseArticle(document);
        GLO::KONTEKST = context;
        article = ART.ID_ARTYKULU;
        if (picked) {
            chosen = *picked;
            takeTypedAhead();
        }
        return slotsAllowAdding(picked.has_value()) && picked;
    }

    bool slotsAllowAdding(bool picked)
    {
        return slots.allowPosition(request, 0, [&](SlotVariables& slot) {
            if (slots.running().ends_with("YD1")) slot.give("$CzyWybranoArtykul", "tinyint", picked);
        });
    }

    static void addMarked()
    {
        DodajZaznaczoneArtykulyNaDokument(DocumentFamily::commercial, DOKH.DATA_SPRZEDAZY, DOKH.ID_DOKUMENTU_HANDLOWEGO,
                                          DOKH.ID_KONTRAHENTA, isSale() ? "s" : "z");
        LADUJDMFAKTURY(DOKH.ID_DOKUMENTU_HANDLOWEGO);
    }

    bool articleAccepted()
    {
        article = chosen.article;
        if (ART.read(article)) {
            if (const std::string why = FILEERRORMSG(); !why.empty()) MSG_OSTRZEZENIE(why);
            return false;
        }
        return source != ArticleSource::buffer || (passesArticleWarning() && (!retail || slotsAllowAdding(true)));
    }

    void add()
    {
        if (!articleAccepted() || !takeBackgroundDocument() || !vatCodeIfAdmitted()) return;
        if (source == ArticleSource::buffer && isSale() && !deliveryChosenIfNeeded(chosen, DOKH.DATA_SPRZEDAZY)) return;
        weighLabel(chosen, isGross(DOKH.OBLICZANIE_WG_CEN), isSale());
        const bool atOnce = storedAtOnce(DocumentFamily::commercial, source, chosen);
        const prices::Portion portion = portionOf(chosen, documentIs("WZ") ? TradeSide::sale : TradeSide::purchase);
        const prices::Deal deal = dealInForm();
        const auto terms =
            termsOf(deal, {.article = article, .unit = portion.unit, .vatCode = vatCode(), .labelled = labelledPrice(chosen, portion)});
        if (!terms) return;
        const bool asks = source == ArticleSource::list && !(retail && settingIs("u", "DetalPozPoPoz"));
        const ref present = asks ? presentPosition() : ref();
        const RepeatedArticle repeated = present ? askAboutRepeated() : RepeatedArticle::add;
        if (repeated == RepeatedArticle::change)
            openStored(changeRecord, repeatedPosition(present, POZDOKMAGV.ID_DOK_HANDLOWEGO == DOKH.ID_DOKUMENTU_HANDLOWEGO), article);
        if (repeated != RepeatedArticle::add) return;
        primePosition(*terms, chosen, portion);
        openNew(*terms, atOnce);
    }

    void openNew(const prices::Terms& terms, bool atOnce)
    {
        GLOBALREQUEST = insertRecord;
        if (isPackaging()) {
            addPackaging(mode, DOKH.SYM_WAL, DOKH.PRZELICZNIK_WAL_PZ, atOnce, chosen,
                         isSale() ? PackagingDirection::issued : PackagingDirection::received);
            return afterPackaging();
        }
        POZYCJA_DOKUMENTU_MAGAZYNOWEGO_UPD(mode, terms.column(), terms.offer.name, 0, DOKH.SYM_WAL, DOKH.PRZELICZNIK_WAL_PZ, "", atOnce,
                                           chosen);
        afterGoods(POZDMAG.ID_POZ_DOK_MAG);
    }

    bool readStored(byte asked, ref position)
    {
        if (POZDMAG.read(position) || POZDOKMAGV.read(position) || KONTROLAZMIANYPOZDOKHAN()) return false;
        if (POZDMAG.FLAGA_STANU == EditState::attached && !attachedMayTake(asked)) return false;
        if (DOKMAG.read(POZDMAG.ID_DOK_MAGAZYNOWEGO) || ART.read(POZDMAG.ID_ARTYKULU)) return false;
        if (mode == FormMode::change && !KontrolaEdycjiDokMag()) return false;
        DOKMAG.DATA = DOKH.DATA_SPRZEDAZY;
        return true;
    }

    void openStored(byte asked, ref position, ref itsArticle)
    {
        article = itsArticle;
        if (!slots.allowPosition(request, position) || !readStored(asked, position)) return;
        GLOBALREQUEST = asked;
        if (isPackaging() && source == ArticleSource::retailQuantity) {
            const decimal quantity = portionOf(chosen, TradeSide::none).storageUnits / POZDMAG.PRZELICZNIK;
            const bool returned = isSale() && quantity < 0;
            return openPackaging(source, returned ? -quantity : quantity,
                                 returned ? PackagingDirection::received : PackagingDirection::issued);
        }
        if (isPackaging()) return openPackaging(ArticleSource::list, 0, PackagingDirection::none);
        POZYCJA_DOKUMENTU_MAGAZYNOWEGO_UPD(mode, 0, "", 0, DOKH.SYM_WAL, DOKH.PRZELICZNIK_WAL_PZ, "", byte(source));
        afterGoods(position);
    }

    void openPackaging(ArticleSource from, decimal given, PackagingDirection direction)
    {
        POZYCJA_DOKUMENTU_MAGAZYNOWEGO_OP(mode, 0, DOKH.SYM_WAL, DOKH.PRZELICZNIK_WAL_PZ, from, given, direction);
        afterPackaging();
    }

    void afterPackaging()
    {
        done = GLOBALRESPONSE == completed;
        leavePositionForList();
    }

    void afterGoods(ref position)
    {
        done = GLOBALRESPONSE == completed;
        slots.tellPosition(request, position, done);
        leavePositionForList();
    }

    void publish(SlotVariables& slot) const
    {
        slot.give("$RodzajDokHan", "varchar(10)", TYPDH.SYGNATURA);
        slot.give("$Brutto_Netto", "varchar(10)", DOKH.OBLICZANIE_WG_CEN);
        slot.give("$RodzajZdarzenia", "tinyint", request);
        slot.give("$TrybRejestracji", "tinyint", DOKH.TRYBREJESTRACJI);
        slot.give("$WartoscNettoPLN", "decimal(14,4)", DOKH.WARTOSC_NETTO);
        slot.give("$WartoscBruttoPLN", "decimal(14,4)", DOKH.WARTOSC_BRUTTO);
        slot.give("$WartoscNettoWal", "decimal(14,4)", DOKH.WARTOSC_NETTO_WAL);
        slot.give("$WartoscBruttoWal", "decimal(14,4)", DOKH.WARTOSC_BRUTTO_WAL);
        slot.give("$IdKontrahenta", "numeric", DOKH.ID_KONTRAHENTA);
        slot.give("$IdPlatnika", "numeric", DOKH.ID_PLATNIKA);
        slot.give("$IdMagazynu", "numeric", DOKH.ID_MAGAZYNU);
        slot.give("$IdPracownika", "numeric", DOKH.ID_PRACOWNIKA);
        slot.give("$IdArtykulu", "numeric", article);
    }

    const byte request = std::exchange(GLOBALREQUEST, 0);
    const std::string context = GLO::KONTEKST;
    const FormMode mode;
    FormMode state = mode == FormMode::resume ? FormMode(DOKH.FLAGA_STANU) : mode;
    const bool retail;
    const ArticleSource source;
    Chosen chosen;
    ref article;
    bool done = false;
    Window unseen{"Pozycja_Dokumentu_Handlowego_Upd_Pre", ""};  // slots belong to a window
    FormSlots slots{unseen,
                    {.prefix = retail ? "XGHS" : "XGHO",
                     .context = MarkKind::commercialDocuments,
                     .positionContext = MarkKind::commercialPositions,
                     .document = DOKH.ID_DOKUMENTU_HANDLOWEGO,
                     .mode = state,
                     .publish = {this, &InvoicePosition::publish},
                     .withAny = !retail}};
};

}

byte POZYCJA_DOKUMENTU_HANDLOWEGO_UPD_PRE(FormMode mode, ArticleSource source, const Chosen& chosen, byte retail)
{
    return InvoicePosition{mode, source, chosen, retail == 1}.run();
}
