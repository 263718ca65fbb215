// The retail desk. One window serves receipt after receipt, so that nothing typed or scanned ahead falls between two of them.
#include "dokument/frame.hpp"
#include "dokument/invoicelinks.hpp"
#include "dokument/orders.hpp"
#include "dokument/retail.hpp"
#include "dokument/retail/desk/approval.hpp"
#include "dokument/retail/desk/deskrights.hpp"
#include "dokument/retail/desk/sidepanel.hpp"
#include "platform/common/dialogs/largeamount.hpp"
#include "platform/runtime/wholecode.hpp"
#include "platform/services/extensions/slots.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/settings.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/kontrahent.hpp"
#include "platform/tables/typ_dokumentu_handlowego.hpp"
#include <fmt/format.h>

namespace retail_desk {
namespace {

struct Named : WINDOWMANAGER {  // the components read their options while they are made
    Named() : WINDOWMANAGER("PozycjeParagonu", "Sprzedaż detaliczna") { parameters = "Sprzedaz_Detaliczna"; }
};

class PozycjeParagonu final : public Named {
public:
    explicit PozycjeParagonu(text summing) : receipt(summing)
    {
        help("han_det.htm");
        registeredAs("DETAL");
        FirstField = &lines.List.Rows;
        terms.chosen = {&lines, &Lines::focusStart};
        header.Mode.hidden = header.Fields.hidden = Attach.hidden = Order.hidden = simplified;
        onKey(Key::Ctrl + Key::Shift + 'S', OPENDRAWER);
        onKey(Key::Ctrl + Key::Shift + Key::F12, [] { EDYTUJSLOTY("DOKHAN_BRW", "XGHS"); });
        lines.List.Rows.onKey(Key::Enter, [this] { takeHotKey(Ok.key); });
        buildMenu();
        // The field for codes is the last stop before the list, to which it leads back.
        layout(column(row(header.identity(), stretch(), lines.List.Sort.Order, lines.tools()),
                      row(header.parties(), stretch(), lines.focusOption()), row(terms, stretch(), lines.quickIssue()),
                      beside(Split, column(lines.List.Rows, side.Article), side), lines.buttons(), row(bill, options, stretch(), Net, Vat),
                      row(Change.Caption, Change.Value, Change.Currency, stretch(), Due.Caption, Due.Value, Due.Currency),
                      row(Attach, Order, header.Fields, stretch(), side.Reminder, Withheld, stretch(), Invoice, Ok, Cancel)));
        for (Control* control : controls())
            if (control != &lines.Reader.Quick.Code) control->alert(Key::WholeCode);
    }
private:
    void buildMenu()
    {
        POPUPCLASS& menu = lines.List.Rows.Popup;
        lines.addItems(menu);
        side.addItems(menu);
        menu.separator();
        menu.add("Stornowanie paragonu", {&bill, &Bill::enterStorno}, "storno2").name = "Storno";
        menu.separator();
        lines.Commands.Operations.addTo(menu);
    }

    byte Init() override
    {
        if (!maySell()) return notifyLevel;
        Withheld.hidden = withheld.empty();
        arrange();
        Receipt::tidyUp();
        return take(0) ? goOn : notifyLevel;
    }
    void Ask() override
    {
        post([this] { greet(true); });
    }
    byte Kill() override
    {
        releaseArticleList();
        return WINDOWMANAGER::Kill();
    }

    void Reset() override
    {
        options.follow(bill.isLineByLine());
        lines.follow();
        header.follow();
        bill.Fiscal.hidden = options.issueOnly();
        terms.Whole.hidden = Invoice.hidden = simplified && Receipt::anonymous();
        Ok.caption = options.issueOnly() ? "WZ" : "Parag.";
        Due.name = options.issueOnly() ? "Tylko WZ, bez zapłaty" : "Do zapłaty";  // the choice stays for the next customers
        Due.Caption.style.colour = options.issueOnly() ? LargeAmount::missingColour : noColour;
        Ok.disabled = !lines.List.any();
        Invoice.disabled = Ok.disabled || options.issueOnly();
        Order.disabled = bill.isLineByLine();
        lines.List.Rows.Popup.find("Storno")->hidden = !bill.isLineByLine();
        if (lines.List.any()) approval.change = 0;
        Change.Caption.hidden = Change.Value.hidden = Change.Currency.hidden = approval.change == 0;
    }

    byte TakeEvent() override
    {
        if (holding && DOKH.FLAGA_STANU != 0) Receipt::followCalendar();
        return WINDOWMANAGER::TakeEvent();
    }

    // What is typed after a scan is the quantity of its own line.
    byte TakeWindowEvent() override
    {
        const bool scan = event() == Event::Scanned;
        if (scan) lines.endTyping();
        const byte result = WINDOWMANAGER::TakeWindowEvent();
        if (scan && lines.Reader.Mode.mode() != ReaderMode::searches) lines.awaitQuantity();
        return result;
    }

    // --- From receipt to receipt

    // A new one, or with an id a suspended one.
    bool take(ref suspended)
    {
        holding = false;
        terms.forgetLimit();
        if (!receipt.prime()) return false;
        terms.followContractor(false);
        terms.takeDiscount();
        if (!slots.allow("O1") || !(suspended ? receipt.resume(suspended) : receipt.create())) return false;
        holding = true;
        terms.followHeader();
        options.hasAttached = suspended
                              && one<bool>("select 1 from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_DOK_HANDLOWEGO={} and FLAGA_STANU={}",
                                           suspended, EditState::attached);
        bill.begin(lines.printsLineByLine());
        options.follow(bill.isLineByLine());
        bill.Fiscal.hidden = options.issueOnly();
        lines.begin();
        header.begin();
        approval.begin();
        terms.withinLimit();
        side.readSuspended();
        return true;
    }

    // Only a desk that opens tells of suspended receipts in a box: between two sales it would drop what was typed ahead.
    void greet(bool opening)
    {
        if (!slots.allow("O2")) return cancels();
        if (side.showsSuspended()) side.bringSuspendedForward();
        if (side.showsSuspended() && opening) {
            Reset();
            for (Component* component : components) component->prepare();  // the window stands behind the box
            show();
            MSG_INFORMACJA(side.Reminder.caption);
        }
        lines.focusStart();
    }

    void takeNext()
    {
        if (take(0)) greet(false);
        else cancels();
    }

    bool cancelReceipt()
    {
        if (!slots.allow("A1") || !receipt.cancel()) return false;
        holding = false;
        slots.tellOutcome("A2", false);
        return true;
    }

    void suspend()
    {
        if (acceptTyped()) return;
        if (!lines.List.any()) return MSG_OSTRZEZENIE("Zawiesić można tylko taki dokument, który posiada wprowadzone pozycje!");
        if (bill.isLineByLine()) return MSG_OSTRZEZENIE("W trybie fiskalizacji \"pozycja po pozycji\" nie można zawiesić dokumentu!");
        if (!receipt.suspend()) return;
        if (!take(0)) return cancels();
        lines.focusStart();
    }

    void switchReceipt()
    {
        const ref wanted = side.highlighted();
        if (wanted == 0) return;
        if (lines.List.any()) return MSG_OSTRZEZENIE("Dokument posiada wprowadzone pozycje.|Proszę go zatwierdzić lub zawiesić.");
        if (!cancelReceipt()) return;
        if (!take(wanted) && !holding && !take(0)) return cancels();
        lines.focusStart();
    }

    void approve(bool asInvoice)
    {
        if (acceptTyped() || lines.Reader.Quick.stopsSave() || !lines.List.any() || !mayFinish(asInvoice)) return;
        select(lines.List.Rows);
        show();  // the total behind the payment is what is paid
        const Approval::Outcome outcome = approval.run(asInvoice);
        if (outcome == Approval::Outcome::finished) takeNext();
        if (outcome != Approval::Outcome::billFailed) return;
        if (keepsWithoutPrinter()) approve(asInvoice);
    }

    static int32 asked(text question)
    {
        return MESSAGE(question, "TORVAN: Pytanie", ICON::QUESTION, BUTTON::YES + BUTTON::NO + BUTTON::CANCEL, BUTTON::CANCEL);
    }

    // After a failure of the printer in line-by-line mode. A receipt that is given up makes way for the next.
    bool keepsWithoutPrinter()
    {
        const int32 answer = asked("Czy zapisać pozycje na dokumencie niefiskalnym?");
        if (answer == BUTTON::NO && cancelReceipt()) takeNext();
        return answer == BUTTON::YES && bill.breakOff();
    }

    byte TakeCloseEvent() override
    {
        if (!holding) return goOn;
        if (side.showsSuspended() && !confirmed("Istnieją zawieszone dokumenty.|Czy mimo to zakończyć?")) return notifyLevel;
        if (!lines.List.any()) return cancelReceipt() ? goOn : notifyLevel;
        if (bill.hasFailed()) {
            if (keepsWithoutPrinter()) press(Ok.key);
            return notifyLevel;
        }
        const bool billIsOpen = bill.isOpen();
        const int32 answer =
            asked(billIsOpen ? "Przed opuszczeniem okna sprzedaży detalicznej zakończ<TAK> lub przerwij<NIE> transakcje.Czy zakończyć?"
                             : "Czy zapisać zmiany na dokumencie?");
        if (answer == BUTTON::YES) press(Ok.key);
        if (answer != BUTTON::NO || !cancelReceipt()) return notifyLevel;
        if (!billIsOpen) return goOn;
        takeNext();
        return notifyLevel;
    }

    // --- Goods from other documents

    void attach()
    {
        if (acceptTyped()) return;
        if (options.issueOnly()) return MSG_OSTRZEZENIE("Proszę wyłączyć tryb wystawiania tylko WZ!");
        if (bill.isLineByLine()) return MSG_OSTRZEZENIE("Operacja niedozwolona w trybie fiskalizacji pozycja po pozycji!");
        if (TYPDH.read(DOKH.ID_TYPU) || DOKUMENTYMAGDOKHANDL(insertRecord) == 0) return lines.List.refresh();
        options.hasAttached = true;
        options.setIssueOnly(false);
        lines.takeOverDiscount();
    }

    void realizeOrder()
    {
        if (acceptTyped() || !mayOrWarned("DokHandlRealZam", "Brak uprawnień na realizację zamówień!", DOKH.ID_MAGAZYNU)) return;
        if (Receipt::anonymous() && !settingIs("s", "RealZamSpDet") && (!header.chooseBuyer(false) || Receipt::anonymous())) return;
        if (!slots.runForDocument("XGHSDRLZ1", 0)) return;
        const OrderOnReceipt order = RealizacjaZamowieniaONumerze([this](ref contractor) { header.giveTo(contractor); });
        slots.runForDocument("XGHSDRLZ2", order.givenByNumber, slotFlag("$CzyZrealizowano", order.givenByNumber > 0));
        DOKH.UWAGI = CLIP(DOKH.UWAGI) + order.remarks;
        LADUJDMFAKTURY(Receipt::id());
        if (DOKH.NARZUT_RABAT != 0) lines.applyDiscount();
        else lines.List.refresh();
        select(lines.List.Rows);
    }

    void issueOnlySwitched()
    {
        header.carryRemarks();
        lines.List.limitLifted = 0;
        terms.withinLimit();
        select(lines.List.Rows);
    }

    // --- Slots

    void publish(SlotVariables& slot)
    {
        slotMode = DOKH.OBLICZANIE_WG_CEN;
        slotIssueOnly = options.issueOnly();
        slot.give("$RodzajDokHan", "varchar(10)", approval.invoice ? "FV" : "PR");
        slot.share("$Brutto_Netto", "varchar(10)", slotMode);
        slot.give("$RodzajZdarzenia", "tinyint", insertRecord);
        slot.give("$TrybRejestracji", "tinyint", DOKH.TRYBREJESTRACJI);
        slot.give("$WartoscNettoPLN", "decimal(14,4)", DOKH.WARTOSC_NETTO);
        slot.give("$WartoscBruttoPLN", "decimal(14,4)", DOKH.WARTOSC_BRUTTO);
        slot.share("$IdKontrahenta", "numeric", DOKH.ID_KONTRAHENTA);
        slot.share("$WyborIdKontrahenta", "numeric", KON.ID_KONTRAHENTA);
        slot.share("$IdPlatnika", "numeric", DOKH.ID_PLATNIKA);
        slot.give("$IdMagazynu", "numeric", DOKH.ID_MAGAZYNU);
        slot.share("$IdPracownika", "numeric", DOKH.ID_PRACOWNIKA);
        slot.give("$NumerDokHan", "varchar(50)", DOKH.NUMER);
        for (std::size_t i = 0; i < receipt.fields.size(); ++i)
            slot.share(fmt::format("$DokHanPole{:02}", i + 1), "varchar(100)", receipt.fields[i]);
        slot.share("$WplataBiezacaPLN", "decimal(14,4)", receipt.currentPayment);
        slot.share("$WystawTylkoWZ", "tinyint", slotIssueOnly);
        slot.give("$CzyFaktura", "tinyint", approval.invoice);
        slot.give("$DataWystawieniaDH", "int", DOKH.DATA_WYSTAWIENIA);
        slot.give("$DataSprzedazyZakupuDH", "int", DOKH.DATA_SPRZEDAZY);
        slot.share("$RabatProcentowy", "decimal(14,4)", DOKH.NARZUT_RABAT);
        terms.publish(slot);
        lines.Reader.Mode.publish(slot);
    }

    void takeBack()
    {
        terms.takeBack();
        header.show();
        if (bool(slotIssueOnly) != options.issueOnly()) options.setIssueOnly(slotIssueOnly);
        if (slotMode == DOKH.OBLICZANIE_WG_CEN || header.Mode.hidden || bill.isLineByLine() || DOKH.FLAGA_STANU == 0) return;
        DOKH.OBLICZANIE_WG_CEN = slotMode == "Netto" ? "Netto" : "Brutto";
        if (holding && lines.List.any()) lines.recalculate();
    }

    const bool simplified = settingIs("u", "DetalTrybOkna", "Uproszczony");
    const FormMode mode = FormMode::create;
    std::string withheld = withheldDocuments();
    bool holding = false;  // an open receipt
    Text<10> slotMode;
    byte slotIssueOnly = 0;

    Receipt receipt;
    FormSlots slots{*this,
                    {.prefix = "XGHS",
                     .context = MarkKind::commercialDocuments,
                     .positionContext = MarkKind::commercialPositions,
                     .document = DOKH.ID_DOKUMENTU_HANDLOWEGO,
                     .mode = mode,
                     .publish = &PozycjeParagonu::publish,
                     .takeBack = &PozycjeParagonu::takeBack,
                     .refresh =
                         [this] {
                             if (holding) lines.List.refresh();
                         },
                     .withAny = false}};
    Options options{*this, simplified, &PozycjeParagonu::issueOnlySwitched};
    Bill bill{*this};
    Lines lines{*this, slots, bill, simplified};
    Terms terms{*this, slots, options, lines.List.limitLifted};
    Header header{*this, receipt, slots, lines, terms, bill, options};
    SidePanel side{*this, lines, &PozycjeParagonu::suspend, &PozycjeParagonu::switchReceipt};
    Approval approval{{*this, receipt, slots, header, terms, lines, bill, options}};
    Splitter Split{*this, 740, "vsplit"};
    Label Withheld{*this, "Brak uprawnień na:", withheld, {.bold = true}};
    Label Net{*this, "Netto", lines.net, {.picture = "@n-14_`2"}};
    Label Vat{*this, "VAT", lines.vat, {.picture = "@n-14_`2"}};
    LargeAmount Due{*this, "Do zapłaty", lines.gross, GLO::WAL_BAZOWA};
    LargeAmount Change{*this, "Reszta", approval.change, GLO::WAL_BAZOWA, LargeAmount::changeColour};
    Button Attach{
        *this, "Dołącz", &PozycjeParagonu::attach, {.icon = "poddokmag2", .key = Key::Ctrl + 'M', .tip = "Ctrl+M Podłącz dokumenty WZ"}};
    Button Order{
        *this, "Zam.", &PozycjeParagonu::realizeOrder, {.icon = "druk_zam", .key = Key::Ctrl + 'R', .tip = "Realizacja zamówienia."}};
    Button Invoice{*this, "Fakt.", [this] { approve(true); }, {.icon = "druk_handl", .key = Key::F9, .tip = "Wystaw fakturę."}};
    Button Ok{*this, "Parag.", [this] { approve(false); }, {.icon = "fiskal", .key = Key::F10, .tip = "Zatwierdź paragon."}};
    Button Cancel{*this, command::cancel, &PozycjeParagonu::cancels};
};

}
}

void SPRZEDAZDETALICZNA()
{
    const auto type = rows<ref, std::string>("select ID_TYPU, SUMOWANIE from TYP_DOKUMENTU_HANDLOWEGO where ID_FIRMY={} and SYGNATURA='PR'",
                                             GLO::ID_FIRMY);
    if (type.empty()) return MSG_OSTRZEZENIE("Brak typu paragonu!");
    GLO::ID_TYPU_PARAGONU = std::get<ref>(type[0]);
    if (GLO::ID_KONTR_SPRZEDAZY == 0)
        GLO::ID_KONTR_SPRZEDAZY =
            one<ref>("select ID_KONTRAHENTA from KONTRAHENT where ID_FIRMY={} and NAZWA='Sprzedaż detaliczna'", GLO::ID_FIRMY);
    if (GLO::ID_KONTR_SPRZEDAZY == 0)
        return MSG_OSTRZEZENIE("Brak kontrahenta SPRZEDAŻ DETALICZNA!|Proszę dodać do kartoteki kontrahenta o nazwie SPRZEDAŻ DETALICZNA");
    retail_desk::PozycjeParagonu{std::get<std::string>(type[0])}.Run();
}
