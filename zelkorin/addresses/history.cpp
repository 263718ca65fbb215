#include "zelkorin/addresses/history.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/sql.hpp"
#include "platform/services/texts.hpp"
#include "platform/tables/kontrahent.hpp"
#include "zelkorin/addresses/addressfields.hpp"
#include "zelkorin/contractors/formparts.hpp"
#include <array>

namespace {

class AdresKontrahenta final : public WINDOWMANAGER {
public:
    AdresKontrahenta()
        : WINDOWMANAGER("Adres_kontrahenta_upd",
                        titleFor(GLOBALREQUEST, "Dodawanie adresu kontrahenta", "Edycja adresu kontrahenta", "Podgląd adresu kontrahenta"))
    {
        edits(ADRKON);
        help("kar_kon.htm");
        Address.fillsDistrict = false;
        layout(column(group("Dane adresu", form(From, Name, Nip), Address), row(Copy, Buttons)));
    }
private:
    void PrimeFields() override
    {
        ADRKON.DATA_OD = TODAY();
        ADRKON.ID_KONTRAHENTA = KON.ID_KONTRAHENTA;
    }

    void copyMainAddress()
    {
        if (!confirmed("Czy na pewno chcesz skopiować pełną nazwę, nip i adres z danych podstawowych kontrahenta?")) return;
        AddressOf main = AddressOf::record(KON);
        main.district = {};
        Address.address.take(main);
        Address.fitPostcodeToCountry();
        ADRKON.NAZWA_PELNA = KON.NAZWA_PELNA;
        ADRKON.NIP = KON.NIP;
    }

    byte check()
    {
        const bool gaps = Name.empty() || Address.Postcode.empty() || Address.Town.empty() || Address.Street.empty();
        if (gaps && askOrStay("Pola nazwy, kodu, miejscowości, ulicy nie zostały wypełnione.|Czy mimo to chcesz zapisać?", Name))
            return notifyLevel;
        const bool polish = ADRKON.SYM_KRAJU == "PL" || ADRKON.SYM_KRAJU.blank();
        if (polish && !NIPOK(ADRKON.NIP) && askOrStay("Numer NIP jest niepoprawny.|Czy zapisać adres kontrahenta?", Nip))
            return notifyLevel;
        return dayIsTaken(ADRKON) ? refuse(oneAddressADay, From.Value) : goOn;
    }

    DateEntry From{*this, "Data obowiązywania (od)", ADRKON.DATA_OD, {.required = true}};
    Entry Name{*this, "P&ełna nazwa", ADRKON.NAZWA_PELNA, {.width = 50}};
    Entry Nip{*this, "NIP", ADRKON.NIP, {.width = 18}};
    AddressFields Address{*this, AddressOf::record(ADRKON)};
    Button Copy{*this,
                "&Kopiuj z adresu podstawowego",
                &AdresKontrahenta::copyMainAddress,
                {.disabled = Request == viewRecord, .icon = "powiel", .skipped = true}};
    FieldHistory Recalled{*this};
    FormButtons Buttons{*this, &AdresKontrahenta::check};
};

}

void Adres_kontrahenta_upd() { AdresKontrahenta{}.Run(); }

bool dayIsTaken(const AdresyKontrahenta& address)
{
    return one<bool>("select 1 from ADRESY_KONTRAHENTA where ID_KONTRAHENTA={} and DATA_OD={} and ID_ADRESY_KONTRAHENTA is not {}",
                     address.ID_KONTRAHENTA, address.DATA_OD, address.ID_ADRESY_KONTRAHENTA);
}

AdresyKontrahenta presentVersion()
{
    AdresyKontrahenta version;
    Record(version).copyFrom(KON);
    version.DATA_OD = TODAY();
    if (version.NAZWA_PELNA.blank()) version.NAZWA_PELNA = KON.NAZWA;  // as it is printed
    return version;
}

void keepVersions(const AdresyKontrahenta& before)
{
    const AdresyKontrahenta now = presentVersion();
    const auto store = [](const AdresyKontrahenta& v, date since) {
        return runOrWarn("insert or replace into ADRESY_KONTRAHENTA (ID_KONTRAHENTA, DATA_OD, NAZWA_PELNA, NIP, SYM_KRAJU, KOD_POCZTOWY,"
                         " MIEJSCOWOSC, ULICA_LOKAL, WOJEWODZTWO, POWIAT) values ({},{},{},{},{},{},{},{},{},{})",
                         v.ID_KONTRAHENTA, since, v.NAZWA_PELNA, v.NIP, v.SYM_KRAJU, v.KOD_POCZTOWY, v.MIEJSCOWOSC, v.ULICA_LOKAL,
                         v.WOJEWODZTWO, v.POWIAT);
    };
    const auto identity = [](const AdresyKontrahenta& v) {
        return std::array<std::string, 6>{v.NAZWA_PELNA, v.NIP, v.SYM_KRAJU, v.KOD_POCZTOWY, v.MIEJSCOWOSC, v.ULICA_LOKAL};
    };
    if (identity(now) == identity(before)) return;
    const ref id = now.ID_KONTRAHENTA;
    // The history has one version a day; what was issued earlier on this one keeps the former.
    if (!runOrWarn(
            "insert or ignore into DAWNY_NABYWCA (ID_DOKUMENTU_HANDLOWEGO, ID_KONTRAHENTA, NAZWA_PELNA, NIP, SYM_KRAJU, KOD_POCZTOWY,"
            " MIEJSCOWOSC, ULICA_LOKAL) select ID_DOKUMENTU_HANDLOWEGO,{},{},{},{},{},{},{} from DOKUMENT_HANDLOWY"
            " where DATA_WYSTAWIENIA>={} and (+ID_KONTRAHENTA={} or +ID_PLATNIKA={}) and +FLAGA_STANU<>EditState::added",
            id, before.NAZWA_PELNA, before.NIP, before.SYM_KRAJU, before.KOD_POCZTOWY, before.MIEJSCOWOSC, before.ULICA_LOKAL, TODAY(), id,
            id))
        return;
    const auto firstDocument =
        one<date>("select min(DAY) from (select min(DATA_WYSTAWIENIA) as DAY from DOKUMENT_HANDLOWY where ID_KONTRAHENTA={}"
                  " union all select min(DATA_WYSTAWIENIA) from DOKUMENT_HANDLOWY where ID_PLATNIKA={} and +ID_KONTRAHENTA<>{}"
                  " union all select min(DATA) from DOKUMENT_MAGAZYNOWY where ID_KONTRAHENTA={}"
                  " union all select min(DATA) from DOKUMENT_FINANSOWY where ID_KONTRAHENTA={})",
                  id, id, id, id, id);
    const auto knownOn = [&](date day) {
        return one<bool>("select 1 from ADRESY_KONTRAHENTA where ID_KONTRAHENTA={} and DATA_OD<={}", id, day);
    };
    if (firstDocument > 0 && firstDocument < TODAY() && !knownOn(firstDocument) && !store(before, firstDocument)) return;
    if (firstDocument > 0 || knownOn(TODAY() - 1)) store(now, TODAY());
}
