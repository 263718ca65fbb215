#include "zelkorin/contractors/kontrahent_upd/trade.hpp"
#include "kontrahent/dictionaries.hpp"
#include "platform/common/dictionaries/pickers.hpp"
#include "platform/services/filters.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/kontrahent.hpp"
#include "platform/tables/settingkeys.hpp"
#include "platform/tables/tabela_odsetek.hpp"
#include "platform/tables/torvan_profile_ustawien.hpp"
#include "platform/tables/waluty.hpp"
#include "zelkorin/contractors.hpp"
#include "zelkorin/contractors/contractor.hpp"
#include <utility>

namespace contractor_form {
namespace {

constexpr auto amount = "@n14_`2", days = "@n4";
constexpr text consentChoices = "Bez określenia|#0|Zgoda|#1|Brak zgody|#2";

}

Credit::Credit(WINDOWMANAGER& w, byte mode)
    : Component(w), mode(mode), Frame(w, "Dane handlowe", {.column = KON.LIMIT_KUPIECKI}),
      Blocking(w, "&Blokowanie sprzedaży", KON.BLOKOWANIE, blockingChoices),
      Limit(w, "&Limit kupiecki", KON.LIMIT_KUPIECKI, {.picture = amount}), Overdue(w, "Powyżej", KON.DNI_PO_TERMINIE, {.picture = "@n3"}),
      OverdueUnit(w, "dni po terminie"),
      Interest(w, "Tabela odsetek", interest, [this] { pickInterest(); }, {.accepted = {this, &Credit::interestTyped}, .width = 30}),
      Payer(w, "Płatnik", PLATNIK, {this, &Credit::pickPayer}, {.readOnly = true, .width = 30}),
      Virtual(w, "Generuj rachunek wirtualny", GEN_RACH_WIRT),
      HasSalesman(w, "&Handlowiec", CZY_HANDL, {.accepted = {this, &Credit::salesmanSwitched}}),
      Salesman(w, "", HANDLOWIEC, [this] { pickSalesman(KON, HANDLOWIEC); },
               {.readOnly = true, .tip = "Handlowiec kontrahenta", .width = 24}),
      Accounts(w, "Rachunki bankowe", [mode] { RACHUNKI_KONTRAHENTA_BRW(mode); },
               {.icon = "rachbank", .key = Key::Ctrl + 'R', .skipped = true})
{
    Salesman.Pick.tip = "Wybierz: Handlowiec";
}

Node Credit::place()
{
    return group(Frame, form(Blocking, Limit, row(Overdue, OverdueUnit), Interest, Payer, row(HasSalesman, Salesman), Accounts, Virtual));
}

void Credit::open()
{
    CZY_HANDL = KON.ID_HANDLOWCA > 0;
    HANDLOWIEC = one<std::string>("select NAZWISKO+' '+IMIE_1 from PRACOWNIK where ID_PRACOWNIKA={}", KON.ID_HANDLOWCA);
    interest = one<std::string>("select NAZWA from TABELA_ODSETEK where ID_TABELI_ODSETEK={}", KON.ID_TABELI_ODSETEK);
    if (KON.ID_TABELI_ODSETEK && interest.empty()) {
        MSG_OSTRZEZENIE("Nie znaleziono tabeli odsetek tego kontrahenta.");
        KON.ID_TABELI_ODSETEK = 0;
    }
    if (mode == insertRecord)
        virtualScheme = one<ref>("select top 1 s.ID_SCHEMATU from RACHUNEK_WIRTUALNY_SCHEMAT s, RACHUNEK_FIRMY r"
                                 " where r.ID_FIRMY={} and r.ID_RACHUNKU=s.ID_RACHUNKU_FIRMY and s.CZY_DOMYSLNY=1",
                                 KON.ID_FIRMY);
    GEN_RACH_WIRT = virtualScheme > 0;
    Virtual.disabled = !virtualScheme;
    prepare();
}

void Credit::prepare()
{
    Limit.disabled = KON.BLOKOWANIE < Kontrahent::overdueAboveLimit;
    Overdue.disabled = KON.BLOKOWANIE < Kontrahent::whenOverdue || KON.BLOKOWANIE == Kontrahent::allAboveLimit;
    Salesman.Value.disabled = !CZY_HANDL;
    if (KON.ID_PLATNIKA <= 0) KON.ID_PLATNIKA = KON.ID_KONTRAHENTA;
    const bool changed = std::exchange(payerShown, KON.ID_PLATNIKA) != KON.ID_PLATNIKA;
    if (KON.ID_PLATNIKA == KON.ID_KONTRAHENTA) PLATNIK = KON.NAZWA;
    else if (changed) PLATNIK = one<std::string>("select NAZWA from KONTRAHENT where ID_KONTRAHENTA={}", KON.ID_PLATNIKA);
}

void Credit::addVirtualAccount() const
{
    if (GEN_RACH_WIRT && virtualScheme) runOrWarn("call HX_RACHUNKI_WIRTUALNE({}, {})", virtualScheme, KON.ID_KONTRAHENTA);
}

byte Credit::interestTyped()
{
    if (same(interest, one<std::string>("select NAZWA from TABELA_ODSETEK where ID_TABELI_ODSETEK={}", KON.ID_TABELI_ODSETEK))) return goOn;
    KON.ID_TABELI_ODSETEK = one<ref>("select ID_TABELI_ODSETEK from TABELA_ODSETEK where NAZWA={}", interest);
    return KON.ID_TABELI_ODSETEK || Interest.Value.empty() || pickInterest() ? goOn : notifyLevel;
}

bool Credit::pickInterest()
{
    TABODS.ID_TABELI_ODSETEK = KON.ID_TABELI_ODSETEK;
    if (!picked(TABELA_ODSETEK_BRW)) return false;
    KON.ID_TABELI_ODSETEK = TABODS.ID_TABELI_ODSETEK;
    interest = TABODS.NAZWA;
    return true;
}

void Credit::pickPayer()
{
    if (picked(KONTRAHENT1_BRW, KON.ID_PLATNIKA)) KON.ID_PLATNIKA = KON1.ID_KONTRAHENTA;
    moveOnFrom(Payer);
}

void Credit::salesmanSwitched()
{
    if (CZY_HANDL) return pickSalesman(KON, HANDLOWIEC);
    KON.ID_HANDLOWCA = 0;
    HANDLOWIEC.clear();
}

DocumentDefaults::DocumentDefaults(WINDOWMANAGER& w)
    : Component(w), payment(KON), Frame(w, "Domyślne dla dokumentów", {.column = KON.FORMA_PLATNOSCI}),
      Payment(w, "&Forma płatności", KON.FORMA_PLATNOSCI,
              [this, &w] {
                  w.Update();
                  payment.pick();
              },
              {.accepted = [this] { return payment.typed(); }, .picture = "@s30", .width = 20}),
      Receivables(w, "Termin &należności", KON.TERMIN_NALEZNOSCI, {.picture = days}),
      Liabilities(w, "Termin zobowiązań", KON.TERMIN_ZOBOWIAZAN, {.picture = days}),
      Discount(w, "Domyślny &rabat/narzut [-/+]", KON.DOMYSLNY_RABAT, {.picture = "@n-10_`2"}), Percent(w, "%"),
      HasCurrency(w, "&Waluta dla dokumentów", CZY_WAL, {.accepted = {this, &DocumentDefaults::currencySwitched}}),
      Currency(w, "", KON.DOM_SYM_WAL, {this, &DocumentDefaults::pickCurrency}, {.readOnly = true, .tip = "Waluta", .width = 4}),
      Receiver(w, "Osoba odbierająca", ODBIORCA, {this, &DocumentDefaults::pickReceiver}, {.readOnly = true, .width = 24}),
      Priority(w, "Priorytet zamówień", KON.PRIORYTET, priorityChoices)
{
    Currency.Pick.tip = "Wybierz: Waluta";
}

Node DocumentDefaults::place()
{
    return group(Frame, form(Payment, Receivables, Liabilities, row(Discount, Percent), row(HasCurrency, Currency), Receiver, Priority));
}

void DocumentDefaults::open()
{
    payment.open();
    CZY_WAL = !KON.DOM_SYM_WAL.blank();
    readReceiver();
}

void DocumentDefaults::currencySwitched()
{
    if (CZY_WAL) pickCurrency();
    else KON.DOM_SYM_WAL = "";
}

void DocumentDefaults::pickCurrency()
{
    WAL.SYM_WALUTY = KON.DOM_SYM_WAL;
    if (picked(WALUTY_BRW)) KON.DOM_SYM_WAL = WAL.SYM_WALUTY;
}

void DocumentDefaults::pickReceiver()
{
    GLOBALREQUEST = 0;
    OSOBA_POWIAZANA_BRW(KON.ID_KONTRAHENTA);
    readReceiver();
    moveOnFrom(Receiver);
}

void DocumentDefaults::readReceiver()
{
    ODBIORCA = one<std::string>(
        "select top 1 NAZWA from OSOBA_POWIAZANA where ID_KONTRAHENTA={} and FUNKCJA='Odbiorca' and DOKUMENT=MarkKind::commercialDocuments"
        " and CZY_DOMYSLNY=1",
        KON.ID_KONTRAHENTA);
}

Codes::Codes(Window& w)
    : Component(w), Account(w, "&Konto FK", KON.KOD_KONTRAHENTA, {.picture = "@n10"}),
      Barcode(w, "Kod kreskowy", KON.KOD_KRESKOWY, {.width = 16}), Web(w, "Strona WWW", KON.ADRES_WWW, {.width = 36}),
      OpenWeb(w, "",
              [this] {
                  if (OTWORZSTRONEWWW(KON.ADRES_WWW) == 1) owner.select(Web);
              },
              {.icon = "strona_www", .skipped = true, .tip = "Otwórz stronę WWW"})
{}

void Codes::takeScanned(text code)
{
    if (Barcode.readOnly || CLIP(code).empty() || owner.acceptTyped()) return;
    if (Barcode.empty() || confirmed("Wprowadzono nowy kod kreskowy.|Czy zastąpić istniejący?", "TORVAN: Pytanie")) KON.KOD_KRESKOWY = code;
    owner.select(Barcode);
}

PersonalData::PersonalData(Window& w)
    : Component(w), Document(w, "Dokument tożsamości", KON.DOKUMENT_TOZSAMOSCI_NAZWA, {.width = 28}),
      Number(w, "Numer dokumentu", KON.DOKUMENT_TOZSAMOSCI_NUMER, {.width = 28}),
      Issuer(w, "Organ wydający", KON.DOKUMENT_WYDANY_PRZEZ, {.width = 28}), Issued(w, "Data wydania", KON.DOKUMENT_DATA_WYDANIA),
      Invoices(w, "Faktury elektroniczne", KON.ZGODA_NA_FAKTURY_ELEKTRONICZNE, consentChoices),
      Processing(w, "Przetwarzanie danych", KON.ZGODA_NA_PRZETWARZANIE, consentChoices),
      Excise(w, "Akcyza", KON.AKCYZA_ZWOLNIONY, exciseChoices)
{}

Node PersonalData::place() { return group("Dane personalne", form(Document, Number, Issuer, Issued, Invoices, Processing, Excise)); }

Loyalty::Loyalty(Window& w)
    : Component(w), Frame(w, "Program lojalnościowy", {.column = KON.PRG_LOJAL}),
      Member(w, "&Uczestniczy w programie lojalnościowym", KON.PRG_LOJAL),
      Threshold(w, "Punkty za dokumenty o wartości brutto powyżej", KON.PRG_LOJAL_KWOTA, {.picture = amount}),
      Points(w, "Ilość punktów", KON.LOJAL_PKT, {.picture = "@n-14_", .readOnly = true}),
      Value(w, "Wartość", KON.LOJAL_WARTOSC, {.picture = "@n-16_`2", .readOnly = true}),
      Recount(w, "Przelicz &stan rejestru", recount, {.icon = "suma"}), Register(w, "Przeglądaj &rejestr",
                                                                                 [] {
                                                                                     showLoyaltyRegister(KON.ID_KONTRAHENTA);
                                                                                     recount();
                                                                                 },
                                                                                 {.icon = "pokaz2"}),
      Blocked(w, "&Blokuj obrót magazynowy", KON.ZABLOKOWANY), Fiscal(w, "Autofiskal. po fakturze", KON.AUTOFISKALIZACJA),
      Collective(w, "Zbiorcze płatności z dnia", KON.ZBIORCZE_PLATNOSCI), Promotions(w, "Uczestniczy w promocjach", KON.PODLEGA_PROMOCJI),
      Internal(w, "Wewnętrzny", KON.WEWNETRZNY)
{}

Node Loyalty::place()
{
    return column(group(Frame, Member, form(Threshold)),
                  group("Aktualny stan rejestru", row(Points, Value), row(Recount, Register, stretch())),
                  group("Znaczniki", Blocked, Fiscal, Collective, Promotions, Internal), stretch());
}

void Loyalty::recount()
{
    for (auto [points, value] :
         rows<int32, decimal>("select sum(ILOSC_PKT), sum(WARTOSC) from PROGRAM_LOJAL where ID_KONTRAHENTA={}", KON.ID_KONTRAHENTA)) {
        KON.LOJAL_PKT = points;
        KON.LOJAL_WARTOSC = value;
    }
}

Remarks::Remarks(Window& w)
    : Component(w), Notes(w, "&Uwagi", KON.UWAGI, {.lines = 6}), Warning(w, "&Tekst ostrzeżenia", KON.OSTRZEZENIE, {.lines = 4}),
      Warns(w, "&Pokazuj ostrzeżenie przy wyborze kontrahenta", KON.POKAZUJ_OSTRZEZENIE),
      Profile(w, "Domyślny wariant ustawień wymiany danych XML", PROFIL_USTAWIEN_XML, {this, &Remarks::pickProfile},
              {.readOnly = true, .width = 30}),
      ClearProfile(w, "",
                   [this] {
                       profile = 0;
                       PROFIL_USTAWIEN_XML.clear();
                   },
                   {.icon = "czysc", .skipped = true, .tip = "Bez wariantu ustawień"})
{}

Node Remarks::place() { return column(Notes, Warning, Warns, row(Profile, ClearProfile, stretch())); }

void Remarks::open()
{
    clearsWithDelete(Profile, ClearProfile);
    for (const auto& found :
         rows<ref, std::string>("select id_profilu, nazwa from dbo.WU_Func_PodajProfilXMLKontrahenta({})", KON.ID_KONTRAHENTA))
        std::tie(profile, PROFIL_USTAWIEN_XML) = found;
    profileAtOpening = profile;
}

void Remarks::pickProfile()
{
    PUX.ID_PROFILU = profile;
    if (!picked(PROFILE_USTAWIEN_BRW, "XML")) return;
    profile = PUX.ID_PROFILU;
    PROFIL_USTAWIEN_XML = PUX.NAZWA;
}

void Remarks::storeProfile() const
{
    if (profile == profileAtOpening) return;
    runOrWarn("call WU_ProfilXMLKontrahenta({}, {}, {})", KON.ID_KONTRAHENTA, profile ? profile : profileAtOpening,
              profile ? "zapisz" : "skasuj");
}

}
