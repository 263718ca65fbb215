#include "zelkorin/contractors/kontrahent_upd/identity.hpp"
#include "kontrahent/prices.hpp"
#include "platform/common/devices/collector.hpp"
#include "platform/common/dialogs/outside.hpp"
#include "platform/common/dictionaries/pickers.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/grupa_kontrahenta.hpp"
#include "platform/tables/klasyfikacja_kontrahenta.hpp"
#include "platform/tables/kontrahent.hpp"
#include "platform/tables/wyroznik_kontrahenta.hpp"
#include "zelkorin/contacts/contactlist.hpp"
#include "zelkorin/contractors.hpp"
#include "zelkorin/contractors/contractor.hpp"
#include "zelkorin/contractors/formparts.hpp"
#include <utility>

namespace contractor_form {
namespace {

constexpr byte byPesel = 0, byNip = 1;  // PLATNIK_VAT

std::string withSingleBlanks(text source)
{
    std::string words;
    for (const std::string& word : split(source, ' '))
        if (!word.empty()) words += (words.empty() ? "" : " ") + word;
    return words;
}

}

Names::Names(WINDOWMANAGER& w)
    : Component(w), Name(w, "&Nazwa", KON.NAZWA, {.accepted = {this, &Names::nameTyped}, .width = 44}),
      FullName(w, "P&ełna nazwa", KON.NAZWA_PELNA, {.width = 44}), Customer(w, "&Odbiorca", KON.ODBIORCA),
      Supplier(w, "&Dostawca", KON.DOSTAWCA), PaymentOperator(w, "Operator płatności", KON.OPERATOR_PLATNOSCI),
      Classification(w, "Klasyfikacja", classification, {this, &Names::pickClassification},
                     {.column = KON.ID_KLASYFIKACJI, .readOnly = true, .width = 30}),
      Group(w, "Grupa cenowa", group, {this, &Names::pickGroup}, {.column = KON.ID_GRUPY, .readOnly = true, .width = 30}),
      Distinguisher(w, "Wyróżnik", KON.WYROZNIK, {this, &Names::pickDistinguisher},
                    {.picture = distinguisherPicture().c_str(), .width = 30}),
      ClearGroup(w, "",
                 [this] {
                     KON.ID_GRUPY = 0;
                     group.clear();
                 },
                 {.column = KON.ID_GRUPY, .icon = "czysc", .skipped = true, .tip = "Bez grupy cenowej"}),
      MaskHint(w, "", explainDistinguisherMask, {.icon = "info", .skipped = true, .tip = "Maska wyróżnika"})
{}

Node Names::place()
{
    return form(Name, row(Customer, Supplier, PaymentOperator), FullName, Classification, row(Group, ClearGroup),
                row(Distinguisher, MaskHint));
}

void Names::open()
{
    clearsWithDelete(Group, ClearGroup);
    readDictionaries();
}

void Names::readDictionaries()
{
    classification = one<std::string>("select NAZWA from KLASYFIKACJA_KONTRAHENTA where ID_KLASYFIKACJI={}", KON.ID_KLASYFIKACJI);
    group = one<std::string>("select NAZWA from GRUPA_KONTRAHENTA where ID_GRUPY={}", KON.ID_GRUPY);
}

// A tax number that stands in for a name is no full name.
void Names::nameTyped()
{
    if (KON.NAZWA_PELNA.blank() && CLIP(KON.NAZWA).find_first_not_of("0123456789-") != std::string::npos) KON.NAZWA_PELNA = KON.NAZWA;
}

void Names::pickClassification()
{
    KLA.ID_KLASYFIKACJI = KON.ID_KLASYFIKACJI;
    if (picked(TYP_KONTRAHENTA_BRW, KON.ID_FIRMY)) KON.ID_KLASYFIKACJI = KLA.ID_KLASYFIKACJI;
    readDictionaries();
    moveOnFrom(Classification);
}

void Names::pickGroup()
{
    GRU.ID_GRUPY = KON.ID_GRUPY;
    if (picked(GRUPA_KONTRAHENTA_BRW, KON.ID_FIRMY)) KON.ID_GRUPY = GRU.ID_GRUPY;
    readDictionaries();
    moveOnFrom(Group);
}

void Names::pickDistinguisher()
{
    if (picked(WYROZNIK_KONTRAHENTA_BRW)) KON.WYROZNIK = WYRK.NAZWA;
}

TaxNumbers::TaxNumbers(WINDOWMANAGER& w, byte mode, Handler fromRegister)
    : Component(w), manager(w), awaitsFirstNip(mode == insertRecord), Kind(w, "Podlega ewidencji"),
      ByNip(w, "NIP", KON.PLATNIK_VAT, byNip, {.accepted = {this, &TaxNumbers::kindChosen}, .tip = "Podlega ewidencji NIP"}),
      ByPesel(w, "PESEL", KON.PLATNIK_VAT, byPesel, {.accepted = {this, &TaxNumbers::kindChosen}, .tip = "Podlega ewidencji PESEL"}),
      Small(w, "Mały podatnik", KON.MP), Active(w, "Czynny podatnik VAT", KON.VAT_CZYNNY),
      Union(w, "kontrahent UE", KON.KONTRAHENTUE, {.accepted = {this, &TaxNumbers::followCountry}}),
      Prefix(w, "Prefiks", NIP_PRE, {.tip = "Kod kraju przed numerem NIP"}),
      Nip(w, "N&IP", KON.NIP, {.accepted = {this, &TaxNumbers::nipGiven}, .tip = "Numer NIP", .width = 16}),
      Pesel(w, "PESEL", KON.PESEL, {.picture = "@s11", .width = 16}), Regon(w, "REGON", KON.REGON, {.width = 14}),
      Vies(w, "VIES", {this, &TaxNumbers::askVies},
           {.key = Key::Ctrl + 'U', .skipped = true, .tip = "Ctrl+U Sprawdź NIP kontrahenta w Systemie Wymiany Informacji o VAT (VIES)"}),
      Gus(w, "pobierz dane z &GUS", std::move(fromRegister),
          {.skipped = true, .tip = "Pobierz dane kontrahenta z rejestru REGON urzędu GUS."})
{}

Node TaxNumbers::place()
{
    return column(row(Kind, ByNip, ByPesel, stretch(), Gus), form(row(Small, Active, Union), row(Nip, Prefix, Vies), row(Pesel, Regon)));
}

void TaxNumbers::open() { followCountry(); }

void TaxNumbers::prepare()
{
    kind = KON.PLATNIK_VAT;
    Small.disabled = KON.PLATNIK_VAT == byPesel || manager.Request == viewRecord;
    Prefix.hidden = KON.KONTRAHENTUE != 1;
}

void TaxNumbers::followCountry() { NIP_PRE = KON.KONTRAHENTUE == 1 ? CLIP(KON.SYM_KRAJU) : ""; }

// Who goes back to NIP has his marks again; until there is a number, choosing NIP says that he pays VAT.
void TaxNumbers::kindChosen()
{
    if (KON.PLATNIK_VAT == byPesel) {
        if (kind == byNip) underNip = {KON.MP, byte(KON.VAT_CZYNNY || awaitsFirstNip)};
        KON.MP = KON.VAT_CZYNNY = 0;
        return;
    }
    const Marks marks = std::exchange(underNip, std::nullopt).value_or(Marks{KON.MP, 1});
    KON.MP = marks.small;
    KON.VAT_CZYNNY = marks.active;
}

// Who gets a tax number is registered by it, until somebody says otherwise.
void TaxNumbers::nipGiven()
{
    if (KON.NIP.blank() || !std::exchange(awaitsFirstNip, false)) return;
    KON.PLATNIK_VAT = byNip;
    kindChosen();
}

void TaxNumbers::askVies()
{
    manager.Update();
    KONTROLANIPUE_VIES(CLIP(NIP_PRE.blank() ? text(KON.SYM_KRAJU) : text(NIP_PRE)), KON.NIP, KON.ID_KONTRAHENTA);
}

Communication::Communication(WINDOWMANAGER& w, Entry& nip)
    : Component(w), Email(w, "E-mai&l", KON.ADRES_EMAIL, {.accepted = {this, &Communication::emailTyped}, .width = 34}),
      Send(w, "", [] { WYSLIJEMAIL(KON.ADRES_EMAIL, "KONTRAHENT", KON.ID_KONTRAHENTA); },
           {.icon = "sendmail", .skipped = true, .tip = "Wyślij e-mail"}),
      Dial(w, "",
           [] {
               if (!KON.TELEFON_FIRMOWY.blank()) dial(KON.ID_KONTRAHENTA, 0, KON.TELEFON_FIRMOWY);
           },
           {.disabled = ISDEFAULTPBX() != 1, .icon = "telefon2", .skipped = true, .tip = "Zadzwoń"}),
      manager(w), Nip(nip), ReportMail(w, "E-mail do wysyłki raportów", KON.KTORY_MAIL_DO_RAPORTOW, reportMailChoices),
      Phone(w, "&Telefon", KON.TELEFON_FIRMOWY, {.tip = "Telefon firmowy np. do sekretariatu.", .width = 14}),
      Allegro(w, "Login Allegro", KON.LOGIN_ALLEGRO, {.width = 12}),
      FromShop(w, "dodany w Brivel", KON.UTWORZONY_W_SYSTEMIE_ZEWNETRZNYM, {.disabled = true}),
      InShop(w, "dostępny w Brivel B2B", KON.DOSTEPNY_W_B2B,
             {.accepted = {this, &Communication::shopSwitched},
              .hidden = !hasB2bShop(),
              .tip = "Znacznik określa czy kontrahent będzie korzystał z systemu Brivel B2B w transakcjach handlowych.\n"
                     "Dla kontrahenta zostanie utworzone konto dostępowe w usłudze Brivel B2B."}),
      ShopPage(w, "", [] { openConfiguredPage("URLBrivel"); },
               {.icon = "brivel",
                .skipped = true,
                .tip = "Znacznik określa czy kontrahent został dodany \n w sklepie internetowym Brivel. \n"
                       " Kliknij jesli chcesz dowiedzieć się więcej \n o Brivel."})
{}

Node Communication::place() { return form(row(Email, Send), ReportMail, row(Phone, Dial), Allegro, row(FromShop, ShopPage, InShop)); }

void Communication::prepare() { Email.required = Nip.required = KON.DOSTEPNY_W_B2B == 1; }

byte Communication::emailTyped()
{
    if (manager.acceptingAll || (Email.empty() && KON.DOSTEPNY_W_B2B != 1)) return goOn;
    return emailPasses(KON.ADRES_EMAIL) ? goOn : notifyLevel;
}

void Communication::shopSwitched()
{
    if (KON.DOSTEPNY_W_B2B != 1) return;
    if (Nip.empty()) manager.refuse(shopNeedsNip, Nip);
    else if (Email.empty()) manager.refuse(shopNeedsEmail, Email);
}

bool takeFromRegister()
{
    GrupaGUS found;
    if (PODAJDANEGUS(found) != 1 || found.status == "EXIT") return false;
    if (found.status != "OK") {
        MSG_OSTRZEZENIE(found.status);
        return false;
    }
    const auto take = [](auto& field, const std::string& value) {  // what the register does not know stays
        if (!CLIP(value).empty()) field = value;
    };
    take(KON.REGON, found.regon);
    take(KON.NIP, found.nip);
    take(KON.NAZWA, found.name);
    take(KON.NAZWA_PELNA, found.name);
    if (!found.town.empty() && KON.MIEJSCOWOSC != found.town) KON.ULICA_LOKAL = KON.KOD_POCZTOWY = KON.POWIAT = "";  // of another town
    take(KON.MIEJSCOWOSC, found.town);
    take(KON.ULICA_LOKAL, withSingleBlanks(found.street));
    take(KON.KOD_POCZTOWY, found.postcode);
    take(KON.WOJEWODZTWO, found.province);
    take(KON.POWIAT, found.district);
    KON.SYM_KRAJU = found.country.empty() ? "PL" : found.country;
    if (!KON.UTWORZONY_W_SYSTEMIE_ZEWNETRZNYM && KON.ID_ALLEGRO.blank()) take(KON.ADRES_EMAIL, found.email);
    take(KON.TELEFON_FIRMOWY, found.phone);
    return true;
}

}
