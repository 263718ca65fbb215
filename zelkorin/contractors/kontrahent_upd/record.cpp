#include "zelkorin/contractors/kontrahent_upd/record.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/settings.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/globals.hpp"
#include "platform/tables/kontrahent.hpp"
#include "zelkorin/contractors/contractor.hpp"
#include "zelkorin/contractors/formparts.hpp"
#include <fmt/format.h>
#include <utility>

namespace contractor_form {
namespace {

// The one that the list shows, else the company's default.
ref startingEntry(const std::string& table, const std::string& key, ref shown)
{
    return one<ref>("select top 1 " + key + " from " + table + " where ID_FIRMY={} and (" + key + "={} or DOMYSLNA=1) order by DOMYSLNA",
                    GLO::ID_FIRMY, shown);
}

byte defaultReportMail()
{
    const auto choices = split(reportMailChoices, '|');  // each text is followed by its value
    for (std::size_t place = 0; place < choices.size(); place += 2)
        if (settingIs("s", "EmailDoRaportow", choices[place])) return byte(place / 2);
    return 0;
}

}

void primeContractor()
{
    KON.clear();
    KON.ID_FIRMY = GLO::ID_FIRMY;
    KON.PRIORYTET = usualPriority;
    KON.SYM_KRAJU = KON.SYM_KRAJU_KOR = "PL";
    KON.FORMA_PLATNOSCI = POBIERZPARAMKONF("s", "DomFormPlat");
    for (const auto& terms :
         rows<int32, int32>("select DNI_NALEZNOSCI, DNI_ZOBOWIAZAN from FORMA_PLATNOSCI where NAZWA={}", KON.FORMA_PLATNOSCI))
        std::tie(KON.TERMIN_NALEZNOSCI, KON.TERMIN_ZOBOWIAZAN) = terms;
    KON.BLOKOWANIE = byte(settingNumber("u", "DomBlokDlaNewKontr"));
    KON.KTORY_MAIL_DO_RAPORTOW = defaultReportMail();
    const NewContractor given = std::exchange(ofNewContractor, {});
    KON.ID_KLASYFIKACJI = startingEntry("KLASYFIKACJA_KONTRAHENTA", "ID_KLASYFIKACJI", given.classification);
    KON.ID_GRUPY = startingEntry("GRUPA_KONTRAHENTA", "ID_GRUPY", given.priceGroup);
    KON.ODBIORCA = given.customer;
    KON.DOSTAWCA = given.supplier;
    KON.PLATNIK_VAT = KON.PODLEGA_PROMOCJI = 1;
    KON.WYROZNIK = emptyDistinguisher();
}

bool addContractor()
{
    primeContractor();
    const bool added = inTransaction([] {
        return KON.insert() == 0
               && EXECSQL("call HXW_KartotekaSemaforUstaw('kontrahent', {}, {}, 1)", KON.ID_KONTRAHENTA, GLO::ID_UZYTKOWNIKA) == 0
               && KON.read(KON.ID_KONTRAHENTA) == 0;
    });
    if (!added) MSG_OSTRZEZENIE(FILEERRORMSG());
    return added;
}

void publish(SlotVariables& slot, Texts10& additional, bool readBack)
{
    constexpr text id = "numeric", flag = "tinyint", words = "varchar(50)", longWords = "varchar(255)";
    const auto offer = [&](text name, text type, Field field) {
        readBack ? slot.share(name, type, field) : slot.give(name, type, field.value());
    };
    offer("$IdPlatnika", id, KON.ID_PLATNIKA);
    offer("$PlatnikVAT", flag, KON.PLATNIK_VAT);
    offer("$Wojewodztwo", words, KON.WOJEWODZTWO);
    offer("$UlicaLokal", words, KON.ULICA_LOKAL);
    offer("$Miejscowosc", words, KON.MIEJSCOWOSC);
    offer("$KodPocztowy", words, KON.KOD_POCZTOWY);
    offer("$SymbolKraju", "varchar(10)", KON.SYM_KRAJU);
    offer("$KonNazwaSkrocona", longWords, KON.NAZWA);
    offer("$KonNazwaPelna", longWords, KON.NAZWA_PELNA);
    offer("$TelefonFirmowy", words, KON.TELEFON_FIRMOWY);
    for (int number = 0; std::string & value : additional) offer(fmt::format("$KontrahentPole{:02}", ++number), "varchar(100)", value);

    slot.give("$FormaPlatnosci", words, KON.FORMA_PLATNOSCI);
    slot.give("$TerminNaleznosci", "int", KON.TERMIN_NALEZNOSCI);
    slot.give("$TerminZobowiazan", "int", KON.TERMIN_ZOBOWIAZAN);
    slot.give("$LimitKupiecki", "decimal(14,4)", KON.LIMIT_KUPIECKI);
    slot.give("$NIP", words, KON.NIP);
    slot.give("$Regon", words, KON.REGON);
    slot.give("$Wyroznik", words, KON.WYROZNIK);
    slot.give("$IdHandlowca", id, KON.ID_HANDLOWCA);
    slot.give("$KodKreskowy", words, KON.KOD_KRESKOWY);
    slot.give("$AdresWWW", words, KON.ADRES_WWW);
    slot.give("$AdresEmail", longWords, KON.ADRES_EMAIL);
    slot.give("$PESEL", "varchar(20)", KON.PESEL);
    slot.give("$DokumentNazwa", words, KON.DOKUMENT_TOZSAMOSCI_NAZWA);
    slot.give("$DokumentNumer", words, KON.DOKUMENT_TOZSAMOSCI_NUMER);
    slot.give("$WydanyPrzez", longWords, KON.DOKUMENT_WYDANY_PRZEZ);
    slot.give("$Odbiorca", flag, KON.ODBIORCA);
    slot.give("$Dostawca", flag, KON.DOSTAWCA);
    slot.give("$OperatorPlatnosci", flag, KON.OPERATOR_PLATNOSCI);
    slot.give("$Klasyfikacja", words,
              one<std::string>("select NAZWA from KLASYFIKACJA_KONTRAHENTA where ID_KLASYFIKACJI={}", KON.ID_KLASYFIKACJI));
    slot.give("$IdKlasyfikacji", id, KON.ID_KLASYFIKACJI);
}

void renameProducer(text before)
{
    runOrWarn("update ARTYKUL set PRODUCENT={} where PRODUCENT={} and ID_MAGAZYNU in (select ID_MAGAZYNU from MAGAZYN where ID_FIRMY={})",
              KON.NAZWA, before, GLO::ID_FIRMY);
}

}
