// Which program holds a locked row. SEMAFOR names only the user, who may be logged in twice, or whose program may have died.
// The triggers keep it, and keep every other program away from the lock while its holder runs.
#pragma once
#include "platform/tables/record.hpp"

// clang-format off
#define BLOKADA_ROW(TABLE, ID) " from BLOKADA where TABELA = '" TABLE "' and ID = " ID
#define BLOKADA_REFUSES(TABLE, ID, REFUSAL) " select raise(abort, '" REFUSAL "')" BLOKADA_ROW(TABLE, ID) " and runs_elsewhere(PROGRAM);"
#define BLOKADA_FOLLOWS(TABLE, KEY) " delete" BLOKADA_ROW(TABLE, "new." KEY) ";" \
    " insert into BLOKADA select '" TABLE "', new." KEY ", this_program() where new.SEMAFOR is not null;"
#define BLOKADA_OF(TABLE, KEY, REFUSAL) \
    "BLOKADA_NOWA_" TABLE " after insert on " TABLE " when new.SEMAFOR is not null begin" BLOKADA_FOLLOWS(TABLE, KEY) " end", \
    "BLOKADA_ZMIANA_" TABLE " after update of SEMAFOR, FLAGA_STANU on " TABLE " when coalesce(old.SEMAFOR, new.SEMAFOR) is not null" \
        " begin" BLOKADA_REFUSES(TABLE, "old." KEY, REFUSAL) BLOKADA_FOLLOWS(TABLE, KEY) " end", \
    "BLOKADA_KONIEC_" TABLE " after delete on " TABLE " when old.SEMAFOR is not null" \
        " begin" BLOKADA_REFUSES(TABLE, "old." KEY, REFUSAL) " delete" BLOKADA_ROW(TABLE, "old." KEY) "; end"
#define BLOKADA_NEEDS(TABLE, COLUMN, OWNER, KEY, REFUSAL) \
    "BLOKADA_BRAK_" TABLE "_" COLUMN " before insert on " TABLE " when new." COLUMN " is not null" \
        " and not exists (select 1 from " OWNER " where " KEY " = new." COLUMN ") begin select raise(abort, '" REFUSAL "'); end"
#define BLOKADA_NEEDS_CONTRACTOR(TABLE) \
    BLOKADA_NEEDS(TABLE, "ID_KONTRAHENTA", "KONTRAHENT", "ID_KONTRAHENTA", "Kontrahent został w międzyczasie usunięty z kartoteki!")
#define BLOKADA_NEEDS_ARTICLE(TABLE, COLUMN) \
    BLOKADA_NEEDS(TABLE, COLUMN, "ARTYKUL", "ID_ARTYKULU", "Artykuł został w międzyczasie usunięty z kartoteki!")
// A change that is still open can be cancelled, so what its copies name must stay.
#define BLOKADA_KEEPS(OWNER, KEY, COPY, COLUMN, EDITED, EDITED_KEY, REFUSAL) \
    "BLOKADA_KOPIA_" OWNER "_" COPY "_" COLUMN " before delete on " OWNER \
        " when exists (select 1 from " COPY " where " COLUMN " = old." KEY ") begin" \
        " select held_by(u.NAZWA) from " COPY " t join " EDITED " d on d." EDITED_KEY " = t." EDITED_KEY \
        " join UZYTKOWNIK u on u.ID_UZYTKOWNIKA = d.SEMAFOR where t." COLUMN " = old." KEY ";" \
        " select raise(abort, '" REFUSAL "'); end"
#define BLOKADA_KEEPS_CONTRACTOR(COPY, COLUMN, EDITED, EDITED_KEY) \
    BLOKADA_KEEPS("KONTRAHENT", "ID_KONTRAHENTA", COPY, COLUMN, EDITED, EDITED_KEY, \
                  "Nie można usunąć kontrahenta, ponieważ występuje na dokumencie lub zamówieniu, które ktoś właśnie zmienia!")
#define BLOKADA_KEEPS_ARTICLE(COPY, EDITED, EDITED_KEY) \
    BLOKADA_KEEPS("ARTYKUL", "ID_ARTYKULU", COPY, "ID_ARTYKULU", EDITED, EDITED_KEY, \
                  "Nie można usunąć artykułu, ponieważ występuje na dokumencie lub zamówieniu, które ktoś właśnie zmienia!")
// A form may name a row that another window has deleted since.
#define BLOKADA_NAMES(TABLE, COLUMN, OWNER, KEY, REFUSAL) \
    "BLOKADA_WSKAZANY_" TABLE "_" COLUMN " after update of " COLUMN " on " TABLE \
        " when new." COLUMN " > 0 and new." COLUMN " is not old." COLUMN \
        " and not exists (select 1 from " OWNER " where " KEY " = new." COLUMN ") begin select raise(abort, '" REFUSAL "'); end"
#define BLOKADA_NAMES_CONTRACTOR(TABLE, COLUMN, REFUSAL) BLOKADA_NAMES(TABLE, COLUMN, "KONTRAHENT", "ID_KONTRAHENTA", REFUSAL)
#define BLOKADA_DOCUMENT "Dokument jest otwarty w innym uruchomionym programie!"
#define BLOKADA_ORDER "Zamówienie jest otwarte w innym uruchomionym programie!"

struct Blokada : Group {
    static constexpr auto table = "BLOKADA";
    COLUMN(Text<30>,     TABELA);
    COLUMN(ref,          ID);
    COLUMN(std::int64_t, PROGRAM);  // 0 = let go on purpose, below 0 = left by a former session
    static constexpr TableKey keys[] = {{"PK_BLOKADA", "TABELA, ID", TableKey::Unique}};
    static constexpr const char* triggers[] = {
        BLOKADA_OF("DOKUMENT_MAGAZYNOWY", "ID_DOK_MAGAZYNOWEGO", BLOKADA_DOCUMENT),
        BLOKADA_OF("DOKUMENT_HANDLOWY", "ID_DOKUMENTU_HANDLOWEGO", BLOKADA_DOCUMENT),
        BLOKADA_OF("ZAMOWIENIE", "ID_ZAMOWIENIA", BLOKADA_ORDER),
        BLOKADA_OF("ARTYKUL", "ID_ARTYKULU", "Artykuł jest aktualizowany w innym uruchomionym programie! (Lock)"),
        BLOKADA_OF("KONTRAHENT", "ID_KONTRAHENTA", "Kontrahent jest aktualizowany w innym uruchomionym programie! (Lock)"),
        // What hangs on a register's row is added without its lock, so another window may have deleted the row meanwhile.
        BLOKADA_NEEDS_CONTRACTOR("KONTAKT"),
        BLOKADA_NEEDS_CONTRACTOR("MIEJSCE_DOSTAWY"),
        BLOKADA_NEEDS_CONTRACTOR("ADRESY_KONTRAHENTA"),
        BLOKADA_NEEDS_CONTRACTOR("RACHUNEK_KONTRAHENTA"),
        BLOKADA_NEEDS_CONTRACTOR("OSOBA_POWIAZANA"),
        BLOKADA_NEEDS_CONTRACTOR("CENNIK_KONTRAHENTA"),
        BLOKADA_NEEDS_CONTRACTOR("PROGRAM_LOJAL"),
        BLOKADA_NEEDS_CONTRACTOR("HASLO_SKLEPU"),
        BLOKADA_NEEDS_CONTRACTOR("OCENA_WIARYGODNOSCI"),
        BLOKADA_NEEDS_CONTRACTOR("KONTRAHENT_WIARYGODNOSC_ZAMOWIENIA"),
        BLOKADA_NEEDS_CONTRACTOR("TORVAN_PROFIL_USTAWIEN_KONTRAHENTA"),
        BLOKADA_NEEDS_ARTICLE("KOD_KRESKOWY", "ID_ARTYKULU"),
        BLOKADA_NEEDS_ARTICLE("JEDNOSTKA", "ID_ARTYKULU"),
        BLOKADA_NEEDS_ARTICLE("CENA_ARTYKULU", "ID_ARTYKULU"),
        BLOKADA_NEEDS_ARTICLE("CENNIK_KONTRAHENTA", "ID_ARTYKULU"),
        BLOKADA_NEEDS_ARTICLE("CENNIK_INDYWIDUALNY", "ID_ARTYKULU"),
        BLOKADA_NEEDS_ARTICLE("ZAMIENNIK", "ID_ARTYKULU"),
        BLOKADA_NEEDS_ARTICLE("ARTYKUL_WIAZANY", "ID_ARTYKULU"),
        BLOKADA_NEEDS_ARTICLE("PRODUKT_WARIANT", "ID_ARTYKULU"),
        BLOKADA_NEEDS_ARTICLE("DEFINICJA_PRODUKTU", "ID_ARTYKULU"),
        BLOKADA_NEEDS_ARTICLE("ZAMIENNIK", "ID_ZAMIENNIKA"),
        BLOKADA_NEEDS_ARTICLE("ARTYKUL_WIAZANY", "ID_ARTYKULU_WIAZ"),
        BLOKADA_NEEDS_ARTICLE("DEFINICJA_PRODUKTU", "ID_SKLADNIKA"),
        BLOKADA_NEEDS("SMS_WYSYLKA_KONTAKTU", "ID_KONTAKTU", "KONTAKT", "ID_KONTAKTU", "Kontakt został w międzyczasie usunięty!"),
        BLOKADA_NEEDS("DEFINICJA_PRODUKTU", "ID_WARIANTU", "PRODUKT_WARIANT", "ID_WARIANTU", "Wariant został w międzyczasie usunięty!"),
        BLOKADA_NEEDS("SMS_WYSYLKA_KONTAKTU", "ID_SMS_WYSYLKI", "SMS_WYSYLKA", "ID_SMS_WYSYLKI", "Wysyłka została w międzyczasie usunięta!"),
        BLOKADA_NEEDS("BUFOR_POZYCJA", "ID_BUFORA", "BUFOR", "ID_BUFORA", "Transmisja została w międzyczasie usunięta!"),
        BLOKADA_NEEDS("TORVAN_KARTON_TOWAR", "ID_KARTONU", "TORVAN_KARTON", "ID_KARTONU", "Karton został w międzyczasie usunięty!"),
        BLOKADA_NEEDS("CENA_KATEGORII", "ID_KATEGORII", "KATEGORIA_ARTYKULU", "ID_KATEGORII", "Kategoria została w międzyczasie usunięta!"),
        BLOKADA_KEEPS_ARTICLE("T_POZYCJA_MAG", "DOKUMENT_MAGAZYNOWY", "ID_DOK_MAGAZYNOWEGO"),
        BLOKADA_KEEPS_ARTICLE("T_POZYCJA_ZAMOWIENIA", "ZAMOWIENIE", "ID_ZAMOWIENIA"),
        BLOKADA_KEEPS_CONTRACTOR("T_DOKUMENT_MAGAZYNOWY", "ID_KONTRAHENTA", "DOKUMENT_MAGAZYNOWY", "ID_DOK_MAGAZYNOWEGO"),
        BLOKADA_KEEPS_CONTRACTOR("T_DOKUMENT_MAGAZYNOWY", "ID_KONTRAHENTA2", "DOKUMENT_MAGAZYNOWY", "ID_DOK_MAGAZYNOWEGO"),
        BLOKADA_KEEPS_CONTRACTOR("T_DOKUMENT_HANDLOWY", "ID_KONTRAHENTA", "DOKUMENT_HANDLOWY", "ID_DOKUMENTU_HANDLOWEGO"),
        BLOKADA_KEEPS_CONTRACTOR("T_DOKUMENT_HANDLOWY", "ID_PLATNIKA", "DOKUMENT_HANDLOWY", "ID_DOKUMENTU_HANDLOWEGO"),
        BLOKADA_KEEPS_CONTRACTOR("T_KOSZT_DOK_HANDL", "ID_PLATNIKA", "DOKUMENT_HANDLOWY", "ID_DOKUMENTU_HANDLOWEGO"),
        BLOKADA_KEEPS_CONTRACTOR("T_ZAMOWIENIE", "ID_KONTRAHENTA", "ZAMOWIENIE", "ID_ZAMOWIENIA"),
        BLOKADA_KEEPS("MIEJSCE_DOSTAWY", "ID_MIEJSCA_DOSTAWY", "T_DOSTAWA", "ID_MIEJSCA_DOSTAWY", "ZAMOWIENIE", "ID_ZAMOWIENIA",
                      "Nie można usunąć miejsca dostawy, ponieważ wskazuje je zamówienie, które ktoś właśnie zmienia!"),
        BLOKADA_KEEPS("KONTAKT", "ID_KONTAKTU", "T_ZAMOWIENIE", "ID_KONTAKTU", "ZAMOWIENIE", "ID_ZAMOWIENIA",
                      "Nie można usunąć kontaktu, ponieważ wskazuje go zamówienie, które ktoś właśnie zmienia!"),
        BLOKADA_KEEPS("PRODUKT_WARIANT", "ID_WARIANTU", "T_POZYCJA_ZAMOWIENIA", "ID_WARIANTU", "ZAMOWIENIE", "ID_ZAMOWIENIA",
                      "Nie można usunąć wariantu, ponieważ wskazuje go zamówienie, które ktoś właśnie zmienia!"),
        BLOKADA_NAMES("ZAMOWIENIE", "ID_KONTAKTU", "KONTAKT", "ID_KONTAKTU", "Wybrany kontakt został w międzyczasie usunięty!"),
        BLOKADA_NAMES_CONTRACTOR("DOKUMENT_MAGAZYNOWY", "ID_KONTRAHENTA", "Wybrany kontrahent został w międzyczasie usunięty z kartoteki!"),
        BLOKADA_NAMES_CONTRACTOR("DOKUMENT_HANDLOWY", "ID_KONTRAHENTA", "Wybrany kontrahent został w międzyczasie usunięty z kartoteki!"),
        BLOKADA_NAMES_CONTRACTOR("DOKUMENT_HANDLOWY", "ID_PLATNIKA", "Wybrany płatnik został w międzyczasie usunięty z kartoteki!"),
        BLOKADA_NAMES_CONTRACTOR("ZAMOWIENIE", "ID_KONTRAHENTA", "Wybrany kontrahent został w międzyczasie usunięty z kartoteki!"),
        BLOKADA_NAMES_CONTRACTOR("KONTRAHENT", "ID_PLATNIKA", "Wybrany płatnik został w międzyczasie usunięty z kartoteki!"),
        BLOKADA_NAMES_CONTRACTOR("ARTYKUL", "ID_DOSTAWCY_PREFEROWANEGO", "Wybrany dostawca został w międzyczasie usunięty z kartoteki!"),
        BLOKADA_NAMES_CONTRACTOR("ARTYKUL", "ID_PRODUCENTA", "Wybrany producent został w międzyczasie usunięty z kartoteki!"),
        BLOKADA_NAMES("KONTRAHENT", "ID_GRUPY", "GRUPA_KONTRAHENTA", "ID_GRUPY", "Wybrana grupa cenowa została w międzyczasie usunięta!"),
        BLOKADA_NAMES("KONTRAHENT", "ID_KLASYFIKACJI", "KLASYFIKACJA_KONTRAHENTA", "ID_KLASYFIKACJI",
                      "Wybrana klasyfikacja została w międzyczasie usunięta!"),
        BLOKADA_NAMES("KONTRAHENT", "ID_HANDLOWCA", "PRACOWNIK", "ID_PRACOWNIKA", "Wybrany handlowiec został w międzyczasie usunięty!"),
        BLOKADA_NAMES("KONTRAHENT", "ID_TABELI_ODSETEK", "TABELA_ODSETEK", "ID_TABELI_ODSETEK",
                      "Wybrana tabela odsetek została w międzyczasie usunięta!"),
        BLOKADA_NAMES("KONTRAHENT", "ID_FORMY_DOSTAWY_DOM", "FORMA_DOSTAWY", "ID_FORMY_DOSTAWY",
                      "Wybrana forma dostawy została w międzyczasie usunięta!"),
        BLOKADA_NAMES("ARTYKUL", "ID_KATEGORII", "KATEGORIA_ARTYKULU", "ID_KATEGORII",
                      "Wybrana kategoria artykułów została w międzyczasie usunięta!"),
        BLOKADA_NAMES("ARTYKUL", "ID_KATEGORII_TREE", "KATEGORIA_ARTYKULU_TREE", "ID_KATEGORII_TREE",
                      "Wybrana kategoria wielopoziomowa została w międzyczasie usunięta!"),
        BLOKADA_NAMES("ARTYKUL", "ID_CENY_DOM", "CENA", "ID_CENY", "Wybrana cena domyślna została w międzyczasie usunięta!"),
        BLOKADA_NAMES("ARTYKUL", "ID_JEDNOSTKI", "JEDNOSTKA", "ID_JEDNOSTKI", "Wybrana jednostka została w międzyczasie usunięta!"),
        BLOKADA_NAMES("ARTYKUL", "ID_OPAKOWANIA_REF", "ARTYKUL", "ID_ARTYKULU",
                      "Towar skojarzony z opakowaniem został w międzyczasie usunięty!"),
        // Forms change amounts by plain statements, which would be booked at once if the document were closed.
        "BLOKADA_POZYCJI after update of ILOSC, PRZELICZNIK, CENA_NETTO, CENA_BRUTTO, CENA_NETTO_WAL, CENA_BRUTTO_WAL, RABAT, RABAT2,"
            " KOD_VAT on POZYCJA_DOKUMENTU_MAGAZYNOWEGO when written_by_window() begin"
            " select raise(abort, 'Dokument nie jest otwarty do edycji!') from DOKUMENT_MAGAZYNOWY"
            " where ID_DOK_MAGAZYNOWEGO = old.ID_DOK_MAGAZYNOWEGO and SEMAFOR is null;"
            BLOKADA_REFUSES("DOKUMENT_MAGAZYNOWY", "old.ID_DOK_MAGAZYNOWEGO", BLOKADA_DOCUMENT) " end",
        // One that was blocked while it stands on an open document takes no more; lent packaging still comes back.
        "BLOKADA_ARTYKULU after update of ILOSC on POZYCJA_DOKUMENTU_MAGAZYNOWEGO when new.ILOSC > old.ILOSC and written_by_window()"
            " and not (new.RODZAJ_ARTYKULU = 'O' and new.RODZAJ_POZYCJI = 'P') begin"
            " select raise(abort, 'Obrót artykułem został zablokowany!') from ARTYKUL"
            " where ID_ARTYKULU = new.ID_ARTYKULU and ZABLOKOWANY = 1 and not exists"
            " (select 1 from T_POZYCJA_MAG t where t.ID_POZ_DOK_MAG = new.ID_POZ_DOK_MAG and t.ILOSC >= new.ILOSC); end",
    };
};
// clang-format on

// A condition over a commercial document's id: a receipt that the retail desk has let go. With its warehouse documents it waits for whichever
// desk of its user asks first, and no other window may touch it.
inline constexpr auto waitsAtTheDesk =
    "Dokument należy do zawieszonego paragonu. Proszę dokończyć lub usunąć paragon w oknie sprzedaży detalicznej!";
inline std::string isSuspendedReceipt(text invoice)
{
    return "exists (select 1 from BLOKADA b cross join DOKUMENT_HANDLOWY s on s.ID_DOKUMENTU_HANDLOWEGO = b.ID"
           " cross join TYP_DOKUMENTU_HANDLOWEGO t on t.ID_TYPU = s.ID_TYPU where b.TABELA = 'DOKUMENT_HANDLOWY' and b.ID = "
           + std::string(invoice) + " and b.PROGRAM = 0 and s.FLAGA_STANU = EditState::added and t.SYGNATURA = 'PR')";
}
