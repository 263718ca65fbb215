#include "dokument/retail/desk/receipt.hpp"
#include "dokument/frame.hpp"
#include "dokument/frame/headerparts.hpp"
#include "dokument/frame/unapproved.hpp"
#include "dokument/payments/paymentforms.hpp"
#include "platform/common/devices/fiscal.hpp"
#include "platform/procedures/commercial/calls.hpp"
#include "platform/procedures/common/holders.hpp"
#include "platform/services/additionalfields.hpp"
#include "platform/services/descriptions.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/settings.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/dokument_magazynowy.hpp"
#include "platform/tables/kontrahent.hpp"
#include "platform/tables/typ_dokumentu_handlowego.hpp"
#include "platform/values/xml.hpp"
#include <algorithm>

namespace retail_desk {
namespace {

constexpr text table = "Dokument_handlowy", keyColumn = "id_dokumentu_handlowego";

// The row gets its number with the approval.
struct TypedNumber : Group {
    COLUMN(Text<30>, NUMER);
};

bool told(text fallback)
{
    const std::string why = FILEERRORMSG();
    MSG_OSTRZEZENIE(why.empty() ? fallback : why);
    return false;
}

bool partiesRead(ref contractor, ref type)
{
    if (KON.read(contractor)) return told("Nie znaleziono kontrahenta dokumentu!");
    return !TYPDH.read(type) || told("Brak typu paragonu!");
}

bool removed(ref receipt)
{
    if (!withdrawFromDevices(receipt)
        || !runOrWarn(call(QZ_AnulujDokumentHandlowy{.invoice = receipt,
                                                     .action = "Upd",
                                                     .company = GLO::ID_FIRMY,
                                                     .warehouse = GLO::ID_MAGAZYNU,
                                                     .withdrawal = POBIERZPARAMKONF("s", "FIFO_LIFO"),
                                                     .user = GLO::ID_UZYTKOWNIKA})))
        return false;
    CZYSCDMFAKTURY(receipt);
    return true;
}

std::string openReceipts()
{
    return sqlText(" from DOKUMENT_HANDLOWY h where SEMAFOR={} and FLAGA_STANU=EditState::added and ID_TYPU+0={} and ID_MAGAZYNU={}"
                   " and TRYBREJESTRACJI=Registration::ordinary",
                   GLO::ID_UZYTKOWNIKA, GLO::ID_TYPU_PARAGONU, GLO::ID_MAGAZYNU);
}

std::string inNoWindow() { return openReceipts() + " and not " + heldAnywhere("DOKUMENT_HANDLOWY", "h.ID_DOKUMENTU_HANDLOWEGO"); }

bool parked(ref receipt, ref contractor, text mode)
{
    return runOrWarn("call HX_ZawiesDokumentHandlowy({},{},{},{})", receipt, contractor, mode, GLO::ID_UZYTKOWNIKA);
}

// The login has taken them up for this program.
void suspendUnapproved()
{
    for (const auto& [receipt, contractor, mode] :
         rows<ref, ref, std::string>("select ID_DOKUMENTU_HANDLOWEGO, ID_KONTRAHENTA, OBLICZANIE_WG_CEN" + openReceipts() + " and not "
                                     + heldElsewhere("DOKUMENT_HANDLOWY", "h.ID_DOKUMENTU_HANDLOWEGO")))
        if (isUnapproved(Unapproved::invoiceOrOrder, receipt)) parked(receipt, contractor, mode);
}

}

std::pair<decimal, decimal> totalsOf(ref receipt, text mode, bool* failed)
{
    const auto sums = rows<decimal, decimal>("call QZ_SumujDokumentHandlowy({},'s',{},1)", receipt, mode);
    if (failed) *failed = sums.empty();
    return sums.empty() ? std::pair<decimal, decimal>() : std::pair(std::get<0>(sums[0]), std::get<1>(sums[0]));
}

ref Receipt::invoiceType()
{
    return one<ref>("select ID_TYPU from TYP_DOKUMENTU_HANDLOWEGO where ID_FIRMY={} and SYGNATURA='FV'", GLO::ID_FIRMY);
}

text Receipt::usualForm() { return KON.FORMA_PLATNOSCI.blank() ? cashForm : text(KON.FORMA_PLATNOSCI); }

bool Receipt::prime()
{
    DOKH.clear();
    DOKMAG.clear();
    fields = {};
    currentPayment = 0;
    if (!partiesRead(GLO::ID_KONTR_SPRZEDAZY, GLO::ID_TYPU_PARAGONU)) return false;
    DOKH.ID_FIRMY = GLO::ID_FIRMY;
    DOKH.ID_MAGAZYNU = GLO::ID_MAGAZYNU;
    DOKH.TYP_DOKUMENTU = "s";
    DOKH.FLAGA_STANU = EditState::added;
    DOKH.DATA_WYSTAWIENIA = DOKH.DATA_SPRZEDAZY = DOKH.DATA_WPLYWU = DOKH.DATA_OTRZYMANIA = TODAY();
    DOKH.ID_KONTRAHENTA = DOKH.ID_PLATNIKA = KON.ID_KONTRAHENTA;
    DOKH.OBLICZANIE_WG_CEN = CLIP(summing).empty() ? "Brutto" : summing;
    DOKH.FORMA_PLATNOSCI = usualForm();
    DOKH.METODA_KASOWA = GLO::METODA_KASOWA;
    DOKH.MP = GLO::MP;
    DOKH.MIEJSCE = placeOfIssue();
    DOKH.ID_PRACOWNIKA = GLO::ID_PRACOWNIKA;
    DOKH.PRZELICZNIK_WAL = 1;
    DOKH.ID_RACHUNKU = GLO::ID_KONTA_MAGAZYNU > 0 ? GLO::ID_KONTA_MAGAZYNU : GLO::ID_KONTA_BANKOWEGO;
    takeType(GLO::ID_TYPU_PARAGONU);
    return true;
}

bool Receipt::create()
{
    DOKH.UWAGI = DOMYSLNYOPISDOK(DescriptionOf::commercialDocument, DOKH.ID_TYPU);
    const auto made = tryOne<ref>("call QZ_DodajParagon_Pre({},{},{},{},{},{},{})", GLO::ID_UZYTKOWNIKA, GLO::ID_MAGAZYNU, GLO::ID_FIRMY,
                                  DOKH.DATA_WYSTAWIENIA, DOKH.ID_KONTRAHENTA, DOKH.ID_TYPU, DOKH.MIEJSCE);
    if (!made) return told("");
    DOKH.ID_DOKUMENTU_HANDLOWEGO = *made;
    storeHeader();
    return true;
}

// A bill that a cut-off program left open is broken off; line by line it is then printed anew.
bool Receipt::resume(ref receipt)
{
    DOKH.clear();
    DOKMAG.clear();
    if (!runOrWarn("call HX_WznowDokumentHandlowy({},{})", receipt, GLO::ID_UZYTKOWNIKA)) return false;
    if (DOKH.read(receipt)) return told("Nie znaleziono zawieszonego dokumentu!");
    forgetUnapproved(Unapproved::invoiceOrOrder, receipt);
    TypedNumber typed{.NUMER = DOKH.NUMER};
    fromXml(one<std::string>("select WARTOSCI from DOKUMENT_WPISANY where ID_DOKUMENTU_HANDLOWEGO={}", receipt), typed);
    DOKH.NUMER = typed.NUMER;
    LADUJDMFAKTURY(receipt);
    KLASYFIKATORY_INITUSE(table, keyColumn, receipt, fields);
    XPOS_CANCELBILL(0);
    takeType(DOKH.ID_TYPU);
    // Of an approval that was cut off the threshold's percent may still stand on the positions.
    runOrWarn("call HX_RabatDokumentuNaPozycje({},{},{})", receipt, ref(), DOKH.NARZUT_RABAT);
    return partiesRead(DOKH.ID_KONTRAHENTA, DOKH.ID_TYPU);
}

bool Receipt::suspend()
{
    TypedNumber typed{.NUMER = DOKH.NUMER};
    if (!storeHeader() || !storeFields()
        || !runOrWarn("insert or replace into DOKUMENT_WPISANY (ID_DOKUMENTU_HANDLOWEGO, WARTOSCI) values ({}, {})", id(), toXml(typed))
        || !parked(id(), DOKH.ID_KONTRAHENTA, DOKH.OBLICZANIE_WG_CEN))
        return false;
    CZYSCDMFAKTURY(id());
    return true;
}

bool Receipt::cancel() { return removed(id()); }

bool Receipt::storeHeader() { return storeCommercialHeader(); }

void Receipt::followIssueDay()
{
    if (DOKH.DATA_WYSTAWIENIA == 0) return;
    const date before = DOKH.DATA_SPRZEDAZY, due = DOKH.TERMIN_PLAT;
    DOKH.TERMIN_PLAT = DOKH.DATA_WYSTAWIENIA + (due - before);
    DOKH.DATA_SPRZEDAZY = DOKH.DATA_WYSTAWIENIA;
    if (storeHeader()) return;
    DOKH.DATA_WYSTAWIENIA = DOKH.DATA_SPRZEDAZY = before;  // the goods were not there yet on the typed day
    DOKH.TERMIN_PLAT = due;
}

// DATA_WPLYWU is the day on which the desk last had the receipt.
void Receipt::followCalendar()
{
    if (DOKH.DATA_WPLYWU == TODAY()) return;
    if (DOKH.DATA_WYSTAWIENIA == DOKH.DATA_WPLYWU) DOKH.DATA_WYSTAWIENIA = TODAY();
    DOKH.DATA_WPLYWU = TODAY();
    followIssueDay();
}

bool Receipt::storeFields() const { return KLASYFIKATORY_ZAPISZ(table, keyColumn, id(), fields); }

void Receipt::takeType(ref type)
{
    DOKH.ID_TYPU = type;
    numbering = Numbering::read(Numbering::Of::commercialDocument, type, DOKH.ID_MAGAZYNU);
    numbering.prepare(DOKH.NUMER);
}

std::vector<SuspendedReceipt> Receipt::suspended()
{
    std::vector<SuspendedReceipt> found;
    for (const auto& [receipt, number, contractor, mode] : rows<ref, std::string, std::string, std::string>(
             "select ID_DOKUMENTU_HANDLOWEGO, NUMER, KONTRAHENT, OBLICZANIE_WG_CEN" + inNoWindow() + " order by 1"))
        found.push_back({receipt, number.empty() ? std::string(autoNumber) : number, contractor, totalsOf(receipt, mode).second});
    return found;
}

void Receipt::tidyUp()
{
    suspendUnapproved();
    for (auto [empty] : rows<ref>("select ID_DOKUMENTU_HANDLOWEGO" + inNoWindow()
                                  + " and not exists (select 1 from POZYCJA_DOKUMENTU_MAGAZYNOWEGO p"
                                    " where p.ID_DOK_HANDLOWEGO=h.ID_DOKUMENTU_HANDLOWEGO and p.ILOSC<>0)"))
        if (removed(empty)) forgetUnapproved(Unapproved::invoiceOrOrder, empty);
}

}
