// The kept criteria of the contractor filter, and the condition that they make.
#include "platform/services/additionalfields.hpp"
#include "platform/services/conditions.hpp"
#include "platform/services/filters.hpp"
#include "platform/services/session.hpp"
#include "platform/services/texts.hpp"
#include "zelkorin/contractors.hpp"
#include "zelkorin/contractors/criteria.hpp"

ContractorCriteria FK;
const OfUser contractorFilter{FK};

namespace {

void addIdentity(Conditions& all)
{
    all.oneOf(FK.DOST_ODB, {"A.dostawca=1", "A.odbiorca=1", "A.odbiorca=1 and A.dostawca=1"})
        .equals("A.ID_KONTRAHENTA", ref(numberOf(REPLACEALLSPACE(FK.ID_KONTRAHENTA))))
        .begins("A.NAZWA", FK.NAZWA)
        .begins("A.WYROZNIK", FK.WYROZNIK)
        .when(FK.PLATNIKVAT == FK.byNip, "A.PLATNIK_VAT=1")
        .when(FK.PLATNIKVAT == FK.byPesel, "A.PLATNIK_VAT=0")
        .when(FK.KONTRAHENTUE, "A.kontrahentue=1")
        .when(FK.PRG_LOJAL, "A.prg_lojal=1")
        .between(FK.PRG_LOJAL_PKT, FK.PRG_LOJAL_PKT == 1 ? "A.LOJAL_PKT" : "A.LOJAL_WARTOSC", FK.PRG_LOJAL_PKT_OD, FK.PRG_LOJAL_PKT_DO)
        .oneOf(FK.ZABLOKOWANY, {"A.BLOKOWANIE=Kontrahent::blocked", "A.BLOKOWANIE=Kontrahent::unblocked"})
        .equals("A.ID_KLASYFIKACJI", FK.ID_KLAS)
        .equals("A.ID_GRUPY", FK.ID_GRUP)
        .equals("A.ID_PLATNIKA", FK.ID_PLATNIKA)
        .equals("A.ID_HANDLOWCA", FK.ID_HANDLOWCA);
}

// Of a delivery place, country, postcode and city are alternatives; the street narrows only the last of them that is given.
void addAddress(Conditions& all)
{
    if (FK.TYP_ADRESU == FK.deliveryPlaces) {
        Conditions place;
        place.joinedBy("or").holds("k.sym_kraju", FK.KRAJ).begins("k.kod_pocztowy", FK.KOD).holds("k.miejscowosc", FK.MIASTO);
        place.joinedBy("and").holds("k.ulica_lokal", FK.ULICA);
        all.among("A.id_kontrahenta", "select k.id_kontrahenta from miejsce_dostawy k with (nolock)", place);
        return;
    }
    const std::string ending = FK.TYP_ADRESU == FK.correspondence ? "_KOR" : "";
    all.begins("A.KOD_POCZTOWY" + ending, FK.KOD)
        .begins("A.WOJEWODZTWO" + ending, FK.WOJEWODZTWO)
        .begins("A.POWIAT" + ending, FK.POWIAT)
        .begins("A.MIEJSCOWOSC" + ending, FK.MIASTO)
        .holds("A.ULICA_LOKAL" + ending, FK.ULICA)
        .begins("A.SYM_KRAJU" + ending, FK.KRAJ);
}

void addTerms(Conditions& all)
{
    all.between(FK.CZY_LIMIT, "A.LIMIT_KUPIECKI", FK.LIMIT, FK.LIMIT_DO)
        .between(FK.CZY_TERMINNAL, "A.TERMIN_NALEZNOSCI", FK.TERMINNAL, FK.TERMINNAL_DO)
        .between(FK.CZY_TERMINZOB, "A.TERMIN_ZOBOWIAZAN", FK.TERMINZOB, FK.TERMINZOB_DO)
        .when(FK.RABAT != 0, "A.DOMYSLNY_RABAT = {}", FK.RABAT)
        .equals("A.FORMA_PLATNOSCI", FK.FORMA_PLATNOSCI);
}

// Numbers are stored and typed in groups of digits or in one.
std::string ungrouped(text typed) { return REPLACEALLSPACE(replaced(typed, "-", "")); }
std::string ungroupedColumn(const std::string& column) { return "replace(replace(" + column + ",' ',''),'-','')"; }

void addParticulars(Conditions& all)
{
    all.oneOf(FK.CZY_EMAIL, {"isnull(A.ADRES_EMAIL,'') <> ''", "isnull(A.ADRES_EMAIL,'')=''"})
        .holds("A.ADRES_EMAIL", FK.E_MAIL)
        .oneOf(FK.CZY_ZGODA, {"A.ZGODA_NA_PRZETWARZANIE=1", "A.ZGODA_NA_PRZETWARZANIE=2"})
        .when(FK.KON_ZWOLNIONY_Z_AKCYZY, "A.AKCYZA_ZWOLNIONY={}", FK.KON_ZWOLNIONY_Z_AKCYZY - 1)
        .among("A.ID_KONTRAHENTA", "select r.id_kontrahenta from rachunek_kontrahenta r with (nolock)",
               Conditions().holds(ungroupedColumn("r.lk+r.numer_rachunku"), plainAccount(FK.NUMER_KONTA)))
        .begins("A.NAZWA_PELNA", FK.NAZWA_PELNA)
        .holds("A.UWAGI", FK.UWAGI)
        .holds("A.OSTRZEZENIE", FK.OSTRZEZENIE)
        .holds("A.LOGIN_ALLEGRO", FK.LOGIN_ALLEGRO)
        .when(FK.KONTRAHENT_ALLEGRO, "len(rtrim(isnull(A.login_allegro,'')))>0")
        .among("A.id_kontrahenta", "select id_kontrahenta from TORVAN_PROFIL_USTAWIEN_KONTRAHENTA with (nolock)",
               Conditions().equals("id_profilu", FK.ID_PROFILU_XML));
}

// The first name belongs to the surname; each of the rest is enough by itself.
void addContactPerson(Conditions& all)
{
    Conditions person;
    person.holds("k.nazwisko", FK.KON_NAZWISKO).holds("k.imie", FK.KON_IMIE);
    person.joinedBy("or")
        .holds("k.stanowisko", FK.KON_STANOWISKO)
        .holds(ungroupedColumn("k.tel"), ungrouped(FK.KON_TEL))
        .holds(ungroupedColumn("k.tel_kom"), ungrouped(FK.KON_TEL_KOM))
        .holds("k.e_mail", FK.KON_E_MAIL)
        .when(FK.KON_ZGODA_SMS, "k.sms_zgoda=1");
    all.among("A.id_kontrahenta", "select k.id_kontrahenta from kontakt k with (nolock)", person);
}

std::string without(const std::string& table, const std::string& dateColumn)
{
    return Conditions()
        .unlinked("A.ID_KONTRAHENTA", "select d.id_kontrahenta from " + table + " d",
                  Conditions().add(dateColumn + " " + withinGlobalDates()))
        .sql();
}

void addTrade(Conditions& all)
{
    all.oneOf(FK.CZY_ZGODA_NA_FAKT, {"A.ZGODA_NA_FAKTURY_ELEKTRONICZNE=1", "A.ZGODA_NA_FAKTURY_ELEKTRONICZNE=2"})
        .when(FK.KONTRAHENTBRIVEL, "A.utworzony_w_systemie_zewnetrznym=1")
        .when(FK.KONTRAHENTBRIVELB2B, "A.dostepny_w_b2b=1")
        .when(FK.BEZDANYCHADRESOWYCH, "len(rtrim(A.ULICA_LOKAL))=0")
        .oneOf(FK.BEZ_DOKUMENTOW,
               {without("dokument_magazynowy", "d.data"), without("zamowienie", "d.data"),
                without("dokument_finansowy", "typ_platnika='k' and d.data"), without("dokument_handlowy", "d.data_wystawienia")})
        .oneOf(FK.CENY_INDYWIDUALNE, {"A.id_kontrahenta in (select id_kontrahenta from cennik_kontrahenta with (nolock))",
                                      "A.id_kontrahenta not in (select id_kontrahenta from cennik_kontrahenta with (nolock))"});
}

}

std::string BUDUJFILTRKONTRAHENTA()
{
    Conditions all;
    for (auto add : {addIdentity, addAddress, addTerms, addParticulars, addContactPerson, addTrade}) add(all);
    all.add(KLASYFIKATORY_UTWORZSQL(contractorRegister, FK.TAB_USE, FK.TAB_OPER));
    all.when(FK.ID_TABELI > 0, FK.FILTRTABELI);
    return all.sql();
}

std::string POBIERZFK() { return GRUPADOXML(FK); }

void USTAWFK(text xml)
{
    FK = {};
    XMLDOGRUPY(xml, FK);
}
