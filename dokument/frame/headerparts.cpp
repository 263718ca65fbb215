#include "dokument/frame/headerparts.hpp"
#include "dokument/frame/discounts.hpp"
#include "dokument/payments/paymentforms.hpp"
#include "kontrahent/dictionaries.hpp"
#include "platform/common/dictionaries/pickers.hpp"
#include "platform/kadris/picking.hpp"
#include "platform/procedures/commercial/calls.hpp"
#include "platform/procedures/commercial/header.hpp"
#include "platform/procedures/common/remarks.hpp"
#include "platform/procedures/rights/fields.hpp"
#include "platform/services/amounts.hpp"
#include "platform/services/command.hpp"
#include "platform/services/descriptions.hpp"
#include "platform/services/desktop.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/session.hpp"
#include "platform/services/settings.hpp"
#include "platform/services/sql.hpp"
#include "platform/services/texts.hpp"
#include "platform/tables/dokument_handlowy.hpp"
#include "platform/tables/forma_platnosci.hpp"
#include "platform/tables/kontrahent.hpp"
#include "platform/tables/pracownik.hpp"
#include "zelkorin/contractors.hpp"
#include <utility>

namespace {

std::string employeeName(ref employee)
{
    if (employee == 0) return "";
    if (employee == GLO::ID_PRACOWNIKA) return GLO::NAZWA_PRACOWNIKA;
    return one<std::string>("select NAZWISKO || ' ' || IMIE_1 from PRACOWNIK where ID_PRACOWNIKA={}", employee);
}

}

bool storeCommercialHeader()
{
    HX_ZmienNaglowekDokHandl typed;
    Record(typed).copyFrom(DOKH.record());
    if (typed.DATA_WYSTAWIENIA == 0) typed.DATA_WYSTAWIENIA = typed.DATA_SPRZEDAZY;
    const auto ofBuyer = tryRows<byte, byte>(call(typed));
    if (ofBuyer.failed) return refused(FILEERRORMSG());
    for (const auto& marks : ofBuyer) std::tie(DOKH.ODWROTNY, DOKH.WEWNETRZNY) = marks;
    return true;
}

bool settingOrAnswer(text key, text question) { return settingIs("s", key) || (settingIs("s", key, "Pytaj") && confirmed(question)); }

bool givesUpChanges(Window& form, const Button& save, text question)
{
    const int32 proposed = save.usable() ? BUTTON::YES : BUTTON::NO;
    const int32 answer = MESSAGE(question, "TORVAN: Pytanie", ICON::QUESTION, BUTTON::YES + BUTTON::NO + BUTTON::CANCEL, proposed);
    if (answer == BUTTON::YES && !save.usable())
        MSG_OSTRZEZENIE("Nie można jeszcze zapisać: dokument nie ma pozycji albo brakuje danych nagłówka.");
    else if (answer == BUTTON::YES) form.press(save.key);
    return answer == BUTTON::NO;
}

bool pickContractorFor(text purpose, text locator)
{
    constexpr text searchEverywhere = "12";  // order of the contractor list
    GLO::KONTEKST = purpose;
    const bool chosen = picked(KONTRAHENT_BRW, locator.empty() ? "" : searchEverywhere, locator);
    GLO::KONTEKST = "";
    return chosen;
}

bool admitsContractor(ref contractor)
{
    constexpr byte ofContractor = 2;
    if (KON.read(contractor)) return false;
    if (KON.ZABLOKOWANY == 1) {
        MSG_OSTRZEZENIE("Obrót magazynowy z kontrahentem został zablokowany!");
        return false;
    }
    return KON.POKAZUJ_OSTRZEZENIE == 0 || OSTRZEZENIE(ofContractor, contractor) != 0;
}

bool contractorsHaveDiscounts() { return !invoices::thresholdsReplaceDiscounts(database(), GLO::ID_FIRMY, GLO::ID_UZYTKOWNIKA); }

bool prefersContractorsDiscount(decimal given)
{
    const auto percent = [](decimal discount) { return replaced(textOf(toValue(Decimal<2>(discount))), ".", ",") + " %"; };
    return confirmed("Domyślny narzut/rabat kontrahenta (" + percent(KON.DOMYSLNY_RABAT) + ")|jest inny niż na dokumencie ("
                     + percent(given) + ") !|Czy zmienić?");
}

bool mayLeaveContractor(DocumentFamily family, ref document)
{
    const auto ties = tryOne<std::string>("select dbo.HX_Func_PowiazaniaKontrahenta({},{})", family, document);
    if (!ties) return refused(FILEERRORMSG());
    return ties->empty() || confirmed(*ties + "|Czy mimo to zmienić kontrahenta?");
}

std::string BroughtCalculation::next(const std::string& present, bool customerWantsGross)
{
    if (customerWantsGross) {
        if (present != "Brutto") before = present;
        return "Brutto";
    }
    const std::string former = std::exchange(before, {});
    return former.empty() || present != "Brutto" ? present : former;
}

void openSettlementsOf(ref contractor)
{
    if (contractor == 0) return MSG_OSTRZEZENIE("Proszę wybrać kontrahenta!");
    GLO::KONTEKST = std::to_string(contractor);
    if (const int32 open = WEZOKNO("Rozr")) post(Event::RefreshFor, open);
    else post(Event::OpenSettlements, GLO::WATEKAPP);
    GLO::KONTEKST = "";  // the event carries its own copy
}

ref usualCompanyAccount(text currency)
{
    for (const CompanyAccount& account : GLO::KOLRACHBANK)
        if (same(CLIP(account.SYM_WAL), CLIP(currency))) return account.ID_RACHUNKU;
    return GLO::ID_KONTA_MAGAZYNU ? GLO::ID_KONTA_MAGAZYNU : GLO::ID_KONTA_BANKOWEGO;
}

std::string companyAccountText(ref account)
{
    return one<std::string>("select trim(coalesce(b.NAZWA, '') || ' ' || a.LK || ' ' || a.NUMER_RACHUNKU) from RACHUNEK_FIRMY a"
                            " left join BANKI b on b.ID_BANKU = a.ID_BANKU where a.ID_RACHUNKU={}",
                            account);
}

void offerOrderingPerson(text setting, ref document, DocumentFamily family, Text<50>& receiver)
{
    const bool asks = settingIs("s", setting, "Pytaj");
    if (!asks && !settingIs("s", setting)) return;
    const auto person = CLIP(one<std::string>("call WU_PobierzOsobeOdbierajacazZamowien({},{})", document, family));
    if (person.empty()) return;
    if (asks ? confirmed("Czy ustawić osobę zamawiającą " + person + " w polu \"Odebrał\" dokumentu?") : receiver.blank())
        receiver = person;
}

Numbering Numbering::read(Of subject, ref type, ref warehouse)
{
    Numbering found;
    if (!POBIERZFORMATNUMERACJI(int32(subject), type, warehouse, found.format, found.perWarehouse, found.mode, found.restart))
        found.mode = FormatNumeracji::byHand;
    found.format = CLIP(found.format);
    return found;
}

void TypedHeader::keep(std::string update)
{
    if (update == kept) return;
    kept = std::move(update);
    storeWindowState({kept});
}

void ContractorRemarks::recognizeIn(const Text<1000>& remarks)
{
    const std::string own = CLIP(KON.UWAGI);
    carried = !own.empty() && contains(remarks, own) ? own : "";
}

void ContractorRemarks::carryInto(Text<1000>& remarks)
{
    const std::string own = CLIP(KON.UWAGI);
    if (!carried.empty() && carried != own) remarks = withoutRemark(CLIP(remarks), std::exchange(carried, ""));
    if (own.empty() || contains(remarks, own) || !settingOrAnswer(setting, question)) return;
    remarks = DODAJTEKSTJESLINIEMA(remarks, own);
    carried = own;
}

bool invoicesNeedEmployee() { return settingIs("s", "WalPracPrzedZatwPar"); }
std::string pickedEmployeeName() { return CLIP(PRA.NAZWISKO) + " " + PRA.IMIE_1; }

EmployeeField::EmployeeField(Window& window, ref& employee, FormSlots& slots, bool (*needsOne)())
    : Component(window), Has(window, "P&racownik", has, {.accepted = {this, &EmployeeField::toggled}}),
      Name(window, "", name, {this, &EmployeeField::choose}, {.tip = "Pracownik przypisany do dokumentu", .width = 26}), employee(employee),
      slots(slots), needsOne(needsOne)
{
    Name.Pick.tip = "Wybierz: Pracownik";
    Name.typing = false;
}

void EmployeeField::prepare() { Name.Value.disabled = Has.disabled || !has; }

void EmployeeField::show()
{
    name = employeeName(employee);
    has = employee > 0;
}

// Until the document is saved, who was picked by mistake can be exchanged.
bool EmployeeField::fixed() const
{
    if (!settingIs("s", "BlokDokPrac") || changed || (!employee && needsOne())) return false;
    MSG_OSTRZEZENIE("Parametr konfiguracyjny firmy nie pozwala na zmianę pracownika przypisanego do tego dokumentu!");
    return true;
}

void EmployeeField::toggled()
{
    if (fixed()) return show();
    changed = true;
    if (has) return owner.post({this, &EmployeeField::choose});
    employee = 0;
    show();
}

void EmployeeField::choose()
{
    if (fixed() || !slots.allow("WPR1")) return;
    const bool chosen = picked(PRACOWNIK_BRW);
    if (chosen) {
        employee = PRA.ID_PRACOWNIKA;
        name = pickedEmployeeName();
        has = 1;
        changed = true;
    }
    slots.tell("WPR2", slotFlag("$CzyWybranoPracow", chosen));
}

std::string placeOfIssue()
{
    if (!settingIs("s", "MiejscWystMag")) return POBIERZPARAMKONF("s", "MiejWystFak/Rach");
    if (GLO::TORVAN_MIEJSCE_WYSTAWIENIA.blank())
        GLO::TORVAN_MIEJSCE_WYSTAWIENIA =
            one<std::string>("select MIEJSCE_WYSTAWIENIA from MAGAZYN where ID_MAGAZYNU={}", GLO::ID_MAGAZYNU);
    return GLO::TORVAN_MIEJSCE_WYSTAWIENIA;
}

bool pickPaymentFormOfInvoice()
{
    const bool restricted = !mayWrite(DOKH, DOKH.FORMA_PLATNOSCI);
    if (restricted)
        MSG_OSTRZEZENIE(withMissingRight(
            "Brak uprawnień do zmiany warunków płatności na inne niż gotówka 0 dni, karta kredytowa lub domyślne dla kontrahenta!",
            "DokHandlFormaPlat"));
    KON.read(DOKH.ID_KONTRAHENTA);
    FORP.clear();
    FORP.NAZWA = restricted ? cashForm : text(DOKH.FORMA_PLATNOSCI);
    FORP.fetch(FORP.NAZWA);
    return picked(FORMA_PLATNOSCI_BRW, byte(restricted));
}

PaymentFormEntry::PaymentFormEntry(Window& window, text caption, Field name, Handler taken, int width, std::function<bool()> given)
    : PickEntry(window, caption, name, {this, &PaymentFormEntry::choose}, {.width = width}), taken(std::move(taken)),
      pick(given ? std::move(given) : [this] {
          FORP.clear();
          FORP.NAZWA = Value.variable.asText();
          return picked(FORMA_PLATNOSCI_BRW, byte(0));
      })
{
    Value.accepted = {this, &PaymentFormEntry::typed};
}

void PaymentFormEntry::choose()
{
    if (Value.touched()) Value.revert();
    if (owner.acceptTyped() || !pick()) return;
    taken(owner);
    owner.select(Value);
    owner.selectNext();
}

// The picker starts from the present form, so that a hasty Enter keeps it.
byte PaymentFormEntry::typed()
{
    const std::string name = Value.variable.asText();
    Value.revert();
    return takeTypedPaymentForm(name, Value.variable.asText(), pick, [this] { taken(owner); }) ? goOn : notifyLevel;
}
