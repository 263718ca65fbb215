// One correction of a commercial document. It stands in DOKH while the window is open.
#include "dokument/commercial.hpp"
#include "dokument/corrections.hpp"
#include "dokument/corrections/correctedpositions.hpp"
#include "dokument/corrections/windows.hpp"
#include "dokument/costs/costcomponents.hpp"
#include "dokument/frame/headerparts.hpp"
#include "dokument/frame/moneyrights.hpp"
#include "dokument/frame/unapproved.hpp"
#include "dokument/invoicelinks.hpp"
#include "dokument/payments.hpp"
#include "dokument/payments/paymentforms.hpp"
#include "dokument/vat.hpp"
#include "dokument/warehouse.hpp"
#include "platform/common/printouts/files.hpp"
#include "platform/common/printouts/printouts.hpp"
#include "platform/common/printouts/words.hpp"
#include "platform/kadris/keptbuffers.hpp"
#include "platform/kadris/picking.hpp"
#include "platform/procedures/commercial/calls.hpp"
#include "platform/procedures/commercial/invoices.hpp"
#include "platform/procedures/rights/fields.hpp"
#include "platform/procedures/settlements/settlements.hpp"
#include "platform/services/documentrights.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/dokument_handlowy.hpp"
#include <cmath>

namespace {

// All that the correction of an advance invoice changes.
class AdvanceAmount : public Component {
public:
    AdvanceAmount(WINDOWMANAGER& window, Handler changed) : Component(window), window(window), changed(std::move(changed)) {}
    Node place() override { return group(Whole, row(Before, After, stretch())); }
    void open() override
    {
        Whole.hidden = DOKH.TRYBREJESTRACJI != invoices::advance;
        if (Whole.hidden) return;
        before = one<decimal>("select dbo.HX_Func_ZaliczkaPrzedKorekta({})", DOKH.ID_DOKUMENTU_HANDLOWEGO);
        after = stored = before + (DOKH.DOK_WAL ? DOKH.WARTOSC_BRUTTO_WAL : DOKH.WARTOSC_BRUTTO);
        After.readOnly = window.Request == viewRecord || !may("KorDokHandlCena", DOKH.ID_MAGAZYNU);
        if (!After.readOnly) window.FirstField = &After;
    }
private:
    byte store()
    {
        if (after == stored) return goOn;
        if (!runSql(sqlText("call HX_ZmniejszZaliczke({},{},{})", DOKH.ID_DOKUMENTU_HANDLOWEGO, GLO::ID_UZYTKOWNIKA, after))) {
            after = stored;
            return window.refuse(FILEERRORMSG(), After);
        }
        stored = after;
        changed(owner);
        return goOn;
    }

    WINDOWMANAGER& window;
    const Handler changed;
    Decimal<2> before, after, stored;
    Panel Whole{owner, "Zaliczka brutto"};
    Entry Before{owner, "Przed korektą", before, {.picture = "@n14_`2", .readOnly = true, .skipped = true}};
public:
    Entry After{owner, "Po &korekcie", after, {.accepted = {this, &AdvanceAmount::store}, .bold = true, .picture = "@n14_`2"}};
};

class InvoiceCorrection final : public WINDOWMANAGER {
public:
    InvoiceCorrection() : WINDOWMANAGER("Korekta_Upd", "Korekta dokumentu handlowego")
    {
        help("han_dok.htm");
        FirstField = &Positions.Rows;
        layout(column(formOf(2, Number, Corrected, row(Day, Received, stretch()), Contractor, row(PaymentForm, Due, stretch()),
                             row(VatDay, TaxPoints, stretch()), Rate),
                      form(Remarks), Advance, tabs(Pages, tab(PositionsPage, Positions.place()), tab(CostsPage, Costs)),
                      row(Print, Documents, Collected, stretch(), Save, Cancel)));
    }
private:
    bool viewing() const { return Request == viewRecord; }
    static bool isNew() { return DOKH.FLAGA_STANU == int16(FormMode::create); }
    static bool sells() { return DOKH.TYP_DOKUMENTU == "s"; }
    // The receipts behind an invoice have been paid, and so is what they give back.
    static bool movesMoney() { return DOKH.TRYBREJESTRACJI != invoices::nonTurnover && !(sells() && DOKH.WEWNETRZNY); }

    byte Init() override
    {
        if (!viewing() && !takeIntoEdit()) return notifyLevel;
        if (DOKH.read(id)) return refuse("Korekta nie istnieje. Mogła zostać usunięta przez innego użytkownika.");
        corrected = one<std::string>("select NUMER from DOKUMENT_HANDLOWY where ID_DOKUMENTU_HANDLOWEGO={}", DOKH.ID_DOK_ORYGINALNEGO);
        title = std::string(viewing() ? "Podgląd korekty" : isNew() ? "Nowa korekta" : "Zmiana korekty") + " dokumentu " + CLIP(corrected);
        numbering = Numbering::read(Numbering::Of::commercialDocument, DOKH.ID_TYPU, DOKH.ID_MAGAZYNU);
        if (isNew() && !viewing()) numbering.prepare(DOKH.NUMER);
        vatDay = isNew() ? DOKH.DATA_OTRZYMANIA : DOKH.DATA_SPRZEDAZY;
        atOpening = header();
        if (!viewing() && sells())
            KontrolaLimituKupieckiego(DOKH.ID_PLATNIKA, LimitObject::commercialDocument, DOKH.DATA_WYSTAWIENIA, DocumentFamily::commercial,
                                      0, 0, true, Positions.limitLifted);
        return goOn;
    }

    bool takeIntoEdit()
    {
        if (Request == insertRecord) {
            id = tryOne<ref>("call HX_DodajKorekteDokHandl({},{},{},{})", id, TODAY(), GLO::ID_UZYTKOWNIKA, GLO::ID_PRACOWNIKA)
                     .value_or(ref());
            return editing = id || !refuse(FILEERRORMSG());
        }
        // What was entered before the program closed is as unsaved as what is entered now.
        positionsChanged = one<bool>("select 1 from DOKUMENT_HANDLOWY where ID_DOKUMENTU_HANDLOWEGO={} and SEMAFOR>0", id);
        forgetUnapproved(Unapproved::invoiceOrOrder, id);
        return editing = runOrWarn("call HX_PoprawKorekteDokHandl({},{})", id, GLO::ID_UZYTKOWNIKA);
    }

    void Open() override
    {
        Day.Value.disabled = Received.Value.disabled = Due.Value.disabled = viewing();
        PaymentForm.setChoices(choicesOf("select NAZWA, NAZWA from FORMA_PLATNOSCI where "
                                         + paymentFormsToChoose(mayWrite(DOKH, DOKH.FORMA_PLATNOSCI), DOKH.ID_KONTRAHENTA)
                                         + sqlText(" or NAZWA={} order by NAZWA", DOKH.FORMA_PLATNOSCI)));
        WINDOWMANAGER::Open();
        Number.readOnly = Number.skipped = viewing() || numbering.automatic();
        Number.required = !Number.readOnly;
        Received.Value.hidden = sells();
        Rate.hidden = !DOKH.DOK_WAL;
        Rate.caption = "Kurs " + CLIP(DOKH.SYM_WAL);
        CostsPage.hidden = sells() || !maySeePrices(DOKH);
        VatDay.hidden = TaxPoints.hidden = DOKH.TRYBREJESTRACJI != invoices::ordinary;
        Collected.hidden = !DOKH.ID_KOREKTY_ZBIORCZEJ;
        Save.hidden = viewing();
        Print.hidden = !viewing();
        Documents.hidden = !viewing() || DOKH.TRYBREJESTRACJI == invoices::advance;
        if (viewing()) Cancel.caption = "&Zamknij";
        Positions.show({viewing() || DOKH.TRYBREJESTRACJI == invoices::advance, sells(), DOKH.OBLICZANIE_WG_CEN == "Brutto",
                        maySeePrices(DOKH), DOKH.DOK_WAL ? CLIP(DOKH.SYM_WAL) : "",
                        DOKH.PRZELICZNIK_WAL_PZ > 0 ? DOKH.PRZELICZNIK_WAL_PZ : DOKH.PRZELICZNIK_WAL});
        sum();
    }

    // An approved correction shows what was booked for it.
    void sum()
    {
        auto take = [this](decimal net, decimal gross, decimal currencyNet, decimal currencyGross) {
            Positions.net = DOKH.DOK_WAL ? currencyNet : net;
            Positions.gross = DOKH.DOK_WAL ? currencyGross : gross;
        };
        if (viewing() && !DOKH.FLAGA_STANU)
            return take(DOKH.WARTOSC_NETTO, DOKH.WARTOSC_BRUTTO, DOKH.WARTOSC_NETTO_WAL, DOKH.WARTOSC_BRUTTO_WAL);
        for (const auto& sums : rows<decimal, decimal, decimal, decimal>("call HX_SumujKorekteDokHandl({},{})", id, GLO::ID_UZYTKOWNIKA))
            std::apply(take, sums);
    }

    void amountsChanged()
    {
        positionsChanged = true;
        sum();
    }

    // What is left of the goods bears the costs.
    void positionStored()
    {
        if (DOKH.DOK_WAL && Costs.KOSZT_N != 0)
            runOrWarn("call HX_WyliczCenyBazowe({},0,{},{},{})", id, DOKH.OBLICZANIE_WG_CEN, DOKH.PRZELICZNIK_WAL_PZ,
                      DOKH.POZ_KOSZTOWE_BAZOWE);
        amountsChanged();
    }

    void dayTyped()
    {
        if (acceptingAll) return;
        DOKH.DATA_OTRZYMANIA = sells() ? DOKH.DATA_WYSTAWIENIA : std::max(DOKH.DATA_OTRZYMANIA, DOKH.DATA_WYSTAWIENIA);
        proposeDue();
        storeDays();
    }

    void storeDays()
    {
        if (!DOKH.DATA_WYSTAWIENIA) return;
        const auto latest =
            tryOne<date>("call HX_UstawDatyKorekty({},{},{},{})", id, GLO::ID_UZYTKOWNIKA, DOKH.DATA_WYSTAWIENIA, DOKH.DATA_OTRZYMANIA);
        if (latest) vatDay = *latest;
        else MSG_OSTRZEZENIE(FILEERRORMSG());
    }

    void editTaxPoints()
    {
        if (acceptTyped()) return;
        const date received = std::max(DOKH.DATA_OTRZYMANIA, DOKH.DATA_WYSTAWIENIA);
        date latest;
        if (!LISTADATVATDLAFAKTURY(
                viewing() ? viewRecord : insertRecord,
                {id, DOKH.DATA_WYSTAWIENIA, received, received, CLIP(DOKH.SYM_WAL), CLIP(DOKH.TYP_DOKUMENTU), CLIP(DOKH.SYGNATURA)},
                latest))
            return;
        vatDay = latest;
        amountsChanged();
    }

    void proposeDue()
    {
        DOKH.TERMIN_PLAT =
            DOKH.DATA_WYSTAWIENIA
            + one<int32>("select case when {} then DNI_NALEZNOSCI else DNI_ZOBOWIAZAN end from FORMA_PLATNOSCI where NAZWA={}", sells(),
                         DOKH.FORMA_PLATNOSCI);
    }

    // The supplier may have rounded otherwise. What was typed and not confirmed is only offered again the next time.
    bool vatConfirmed()
    {
        if (sells() || DOKH.SYGNATURA == "FRk") return true;
        const auto recount = [this] { return runOrWarn("call QZ_ObliczVATDokumentuHandlowego({},0,{})", id, DOKH.OBLICZANIE_WG_CEN); };
        if (!recount()) return false;
        if (!one<bool>("select top 1 1 from INTER_DOK_VAT where ID_DOKUMENTU_HANDLOWEGO={}", id)) return true;
        const KeptBuffers kept{DOKH};
        const bool agrees = completes(changeRecord, KONTROLAVATZPZ_2014, id);
        if (!agrees) recount();
        sum();
        return agrees;
    }

    HX_ZatwierdzKorekteDokHandl header() const
    {
        return {.correction = id,
                .number = CLIP(DOKH.NUMER),
                .day = DOKH.DATA_WYSTAWIENIA,
                .received = DOKH.DATA_OTRZYMANIA,
                .due = DOKH.TERMIN_PLAT,
                .paymentForm = CLIP(DOKH.FORMA_PLATNOSCI),
                .remarks = CLIP(DOKH.UWAGI),
                .till = GLO::ID_KASY,
                .user = GLO::ID_UZYTKOWNIKA};
    }

    // The cause of a return stands in the remark too, so that does not tell whether an amount was forgotten.
    bool amountsAreMeant()
    {
        if (DOKH.UWAGI.blank() || invoices::changesAmounts(database(), invoices::readInvoice(database(), id))) return true;
        const bool ofAdvance = DOKH.TRYBREJESTRACJI == invoices::advance;
        if (confirmedAgainstDefault(
                std::string(ofAdvance ? "Korekta nie zmienia kwoty zaliczki." : "Korekta nie zmienia ilości ani ceny żadnej pozycji.")
                + " Czy poprawia inne dane?"))
            return true;
        select(ofAdvance ? static_cast<Control&>(Advance.After) : Positions.Rows);
        return false;
    }

    // A form that settles at once makes a financial document, out of the till when the customer gets cash back.
    bool mayMoveMoney() const
    {
        using settlements::Means;
        const Means means = settlements::meansOf(database(), DOKH.ID_FIRMY, DOKH.FORMA_PLATNOSCI);
        if (!movesMoney() || means == Means::later || Positions.gross == 0 || !settlements::areAutomatic(database(), DOKH.ID_FIRMY))
            return true;
        const bool incoming = sells() == (Positions.gross > 0);
        return means == Means::cash ? mayAddCashDocument(GLO::ID_KASY, incoming) : mayAddOtherFinancialDocument(incoming);
    }

    void save()
    {
        if (acceptAll() || !amountsAreMeant() || (isNew() && !mayMoveMoney()) || !vatConfirmed()
            || !(isNew() ? approveNew() : runOrWarn(call(header()))))
            return;
        editing = false;
        const bool wasNew = isNew();
        NUMERACJADOKMAGDOKHANDL(id);
        DOKH.read(id);
        if (!wasNew && DOKH.FORMA_PLATNOSCI != atOpening.paymentForm) tellWhatStands(false);
        if (!wasNew) tellWhatIsUnsettled();
        tellOfInvoiceForReceipt();
        if (confirmed((wasNew ? aboutRefund() : "") + "Czy wydrukować korektę " + CLIP(DOKH.NUMER) + "?")) print();
        finish(completed);
    }

    // The approval itself sees to cash, and to what was paid by card beside it.
    bool approveNew()
    {
        const auto approve = [this](decimal payment) {
            HX_ZatwierdzKorekteDokHandl how = header();
            how.cardRefused = payment == 0;
            database().run(call(how));
        };
        if (!movesMoney() || settlements::meansOf(database(), DOKH.ID_FIRMY, DOKH.FORMA_PLATNOSCI) == settlements::Means::later)
            return doneOrWarned([&] { database().atomic([&] { approve(Positions.gross); }); });
        const Settling outcome = approveAndSettle({.document = id,
                                                   .amount = std::fabs(Positions.gross),
                                                   .currency = DOKH.DOK_WAL ? CLIP(DOKH.SYM_WAL) : "",
                                                   .cashRegister = GLO::ID_KASY,
                                                   .account = GLO::ID_KONTA_BANKOWEGO,
                                                   .refund = Positions.gross < 0,
                                                   .byTerminal = sells()},
                                                  approve, RefusedCard::leavesUnpaid);
        if (outcome == Settling::cardRefused) MSG_OSTRZEZENIE("Terminal odrzucił operację. Korekta pozostaje nierozliczona.");
        return outcome != Settling::failed;
    }

    // Only what was overpaid goes back, which the correction's amount does not tell.
    std::string aboutRefund() const
    {
        const decimal lowered = -Positions.gross;
        if (!movesMoney() || lowered <= 0 || !settlements::areAutomatic(database(), DOKH.ID_FIRMY)
            || settlements::meansOf(database(), DOKH.ID_FIRMY, DOKH.FORMA_PLATNOSCI) == settlements::Means::later)
            return "";
        const ref settlement = settlements::find(database(), settlements::ofInvoice, id);
        const decimal returned = settlements::paidDirectly(database(), settlement);
        if (returned == lowered) return "";
        const std::string currency = CLIP(DOKH.DOK_WAL ? text(DOKH.SYM_WAL) : text(GLO::WAL_BAZOWA));
        const decimal left = settlements::owedOf(database(), settlement, TODAY());
        if (left > 0 && sells() && settlements::goesByCard(database(), DOKH.ID_FIRMY, DOKH.FORMA_PLATNOSCI))
            return "Zwrócono " + amountText(returned) + " " + currency
                   + ", bo na kartę wraca tylko to, co nią zapłacono.|Pozostaje do zwrotu " + amountText(left) + " " + currency
                   + ". Można to zrobić w rozrachunkach.|";
        return returned > 0 ? "Do zwrotu: " + amountText(returned) + " " + currency + ", tyle wynosiła nadpłata.|"
                            : "Nie ma nadpłaty do zwrotu.|";
    }

    // A change moves no money, which whoever chose cash or a card would not expect.
    static void tellWhatIsUnsettled()
    {
        const decimal paid = DOKH.DOK_WAL ? DOKH.ZAPLACONO_WAL : DOKH.ZAPLACONO,
                      due = std::fabs(DOKH.DOK_WAL ? DOKH.WARTOSC_BRUTTO_WAL : DOKH.WARTOSC_BRUTTO);
        if ((DOKH.POZOSTALO != 0 || paid > due)
            && settlements::meansOf(database(), DOKH.ID_FIRMY, DOKH.FORMA_PLATNOSCI) != settlements::Means::later)
            MSG_OSTRZEZENIE("Zmiana korekty nie wystawia dokumentu zapłaty.|Różnica pozostaje do rozliczenia w rozrachunkach.");
    }

    static void tellOfInvoiceForReceipt()
    {
        const std::string number = one<std::string>("select dbo.HX_Func_FakturaNiezgodnaZParagonem({})", DOKH.ID_DOK_ORYGINALNEGO);
        if (!number.empty())
            MSG_INFORMACJA("Do skorygowanego paragonu wystawiono fakturę " + number + ".|Proszę skorygować także tę fakturę.");
    }

    void print() { WYBIERZ_RAPORT(ownOrPlainReportOf(DOKH) + "_Dom", "", id); }
    void showCollected() { ListaDokHandlKorektyZbiorczej(DOKH.ID_KOREKTY_ZBIORCZEJ, Request); }
    void showDocuments() { LISTADOKMAGDOKHANDL(viewRecord); }

    byte TakeCloseEvent() override
    {
        if (!editing) return goOn;
        Update();
        if (!positionsChanged && call(header()) == call(atOpening)) return goOn;
        return givesUpChanges(*this, Save, "Wartości korekty uległy zmianie.|Czy chcesz zapisać wprowadzone zmiany?") ? goOn : notifyLevel;
    }

    byte Kill() override
    {
        if (editing && (!isNew() || voidCardCharge({id}))) runOrWarn("call HX_AnulujKorekteDokHandl({},{})", id, GLO::ID_UZYTKOWNIKA);
        return WINDOWMANAGER::Kill();
    }

    ref id = DOKH.ID_DOKUMENTU_HANDLOWEGO;
    HX_ZatwierdzKorekteDokHandl atOpening;
    Numbering numbering;
    bool editing = false, positionsChanged = false;
    Text<30> corrected;
    date vatDay;

    Entry Number{*this, "&Numer", DOKH.NUMER, {.bold = true, .width = 20}};
    Entry Corrected{*this, "Korekta do", corrected, {.readOnly = true, .skipped = true, .width = 20}};
    DateEntry Day{*this, "&Data", DOKH.DATA_WYSTAWIENIA, {.accepted = &InvoiceCorrection::dayTyped, .required = true}};
    DateEntry Received{*this, "&Otrzymano", DOKH.DATA_OTRZYMANIA, {.accepted = &InvoiceCorrection::storeDays}};
    Entry Contractor{*this, "Kontrahent", DOKH.KONTRAHENT, {.readOnly = true, .skipped = true, .width = 36}};
    DropList PaymentForm{*this, "&Forma płatności", DOKH.FORMA_PLATNOSCI, "", {.accepted = &InvoiceCorrection::proposeDue, .width = 18}};
    DateEntry Due{*this, "&Termin", DOKH.TERMIN_PLAT, {.required = true}};
    Entry VatDay{*this, "Moment podatkowy", vatDay, {.readOnly = true, .skipped = true}};
    Button TaxPoints{*this,
                     "Data &VAT",
                     &InvoiceCorrection::editTaxPoints,
                     {.key = Key::Ctrl + 'U', .tip = "Daty i kursy, według których korekta trafia do rejestru VAT"}};
    Entry Rate{*this, "Kurs", DOKH.PRZELICZNIK_WAL, {.picture = "@n12_`4", .readOnly = true, .skipped = true}};
    Memo Remarks{*this, "&Uwagi/podstawa korekty", DOKH.UWAGI, {.lines = 2}};
    AdvanceAmount Advance{*this, &InvoiceCorrection::amountsChanged};
    Sheet Pages{*this};
    Tab PositionsPage{*this, "&1) Pozycje dokumentu"}, CostsPage{*this, "&2) Składniki zwiększające koszt zakupu"};
    CostComponents Costs{*this,
                         {.viewOnly = [this] { return viewing(); },
                          .hasPositions = [] { return true; },
                          .changed = &InvoiceCorrection::amountsChanged,
                          .ofCorrection = true}};
    CorrectedPositions Positions{*this, DocumentFamily::commercial, POZKOR.ID_DOK_HANDLOWEGO, id, [this] { positionStored(); }};
    Button Print{*this, command::print, &InvoiceCorrection::print};
    Button Documents{*this, "Dokumenty &magazynowe", &InvoiceCorrection::showDocuments, {.icon = "dokumenty"}};
    Button Collected{*this, "Dokumenty korygowane", &InvoiceCorrection::showCollected, {.icon = "dokumenty"}};
    Button Save{*this, command::save, &InvoiceCorrection::save};
    Button Cancel{*this, command::cancel, &InvoiceCorrection::cancels};
};

}

void KOREKTA_UPD(byte request)
{
    GLOBALREQUEST = request;
    InvoiceCorrection{}.Run();
}
