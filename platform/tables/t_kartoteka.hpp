// What the open form of an article or a contractor, or a window that it has opened, has changed in the rows that hang on it: each row as it was
// before. A cancel puts them back, and so does the next login after the program died (procedures/sessions/unsaved.cpp). A row that others have
// changed since is theirs.
#pragma once
#include "platform/tables/adresy_kontrahenta.hpp"
#include "platform/tables/artykul_wiazany.hpp"
#include "platform/tables/cena_artykulu.hpp"
#include "platform/tables/cennik_indywidualny.hpp"
#include "platform/tables/cennik_kontrahenta.hpp"
#include "platform/tables/definicja_produktu.hpp"
#include "platform/tables/jednostka.hpp"
#include "platform/tables/kod_kreskowy.hpp"
#include "platform/tables/kontakt.hpp"
#include "platform/tables/miejsce_dostawy.hpp"
#include "platform/tables/nostrel_inter_kontakt.hpp"
#include "platform/tables/osoba_powiazana.hpp"
#include "platform/tables/produkt_wariant.hpp"
#include "platform/tables/program_lojal.hpp"
#include "platform/tables/rachunek_kontrahenta.hpp"
#include "platform/tables/sms_wysylka_kontaktu.hpp"
#include "platform/tables/zamiennik.hpp"
#include <deque>
#include <fmt/format.h>

// Of some columns only the changes count, for the rest of their rows is the form's own or nothing of its concern.
class NotingTriggers {
public:
    NotingTriggers()
    {
        noteRows<AdresyKontrahenta, ArtykulWiazany, CenaArtykulu, CennikIndywidualny, CennikKontrahenta, DefinicjaProduktu, Jednostka,
                 KodKreskowy, Kontakt, MiejsceDostawy, NostrelInterKontakt, OsobaPowiazana, ProduktWariant, ProgramLojal,
                 RachunekKontrahenta, SmsWysylkaKontaktu, Zamiennik>();
        noteColumns("ARTYKUL", {"KOD_KRESKOWY", "ID_JEDNOSTKI_ZAK", "ID_JEDNOSTKI_SPRZ", "ID_JEDNOSTKI_REF", "IND_KAT_TOWAR_ZAST"});
        noteColumns("KONTRAHENT", {"ID_MIEJSCA_DOSTAWY_DOM", "ID_RACHUNKU"});
        noteColumns("ZAMOWIENIE", {"ID_KONTAKTU"});
        noteColumns("POZYCJA_ZAMOWIENIA", {"ID_WARIANTU"});
        for (const std::string& one : texts) all.push_back(one.c_str());
    }
    auto begin() const { return all.begin(); }
    auto end() const { return all.end(); }
private:
    template <class... Tables> void noteRows() { (noteRowsOf(Tables::table, layoutOf<Tables>()), ...); }
    void noteRowsOf(const std::string& table, const Layout& layout)
    {
        std::vector<text> columns;
        bool keyed = false;
        for (const ColumnInfo& column : layout.columns) {
            if (!hasNote(column, "kept")) columns.push_back(column.name);
            keyed = keyed || hasNote(column, "key");
        }
        // Without a key of its own, a new row may have got the place of one that a form has deleted.
        const std::string deleted =
            "T_KARTOTEKA where TABELA = '" + table + "' and WIERSZ = new.rowid and BYLO <> '' and FORMULARZ <> unsaved_form()";
        texts.push_back("ZMIANA_DODANIE_" + table + " after insert on " + table + " when unsaved_form() <> ''"
                        + (keyed ? "" : " or exists (select 1 from " + deleted + ")") + " begin"
                        + (keyed ? "" : " update " + replaced(deleted, " where", " set WIERSZ = -NR where") + ";")
                        + note(table, "new", "''") + " end");
        add("ZMIANA_POPRAWA_" + table + " before update on ", table, columns);
        add("ZMIANA_USUNIECIE_" + table + " before delete on ", table, columns);
    }
    void noteColumns(const std::string& table, const std::vector<text>& columns)
    {
        std::string names;
        for (text column : columns) names += (names.empty() ? "" : ", ") + std::string(column);
        add("ZMIANA_POLA_" + table + " before update of " + names + " on ", table, columns);
    }
    void add(const std::string& event, const std::string& table, const std::vector<text>& columns)
    {
        std::string values;
        for (text column : columns) values += fmt::format("{}'{}', old.{}", values.empty() ? "" : ", ", column, column);
        const std::string noted = "T_KARTOTEKA where TABELA = '" + table + "' and WIERSZ = old.rowid and BYLO <> ''";
        texts.push_back(event + table + " when unsaved_form() <> '' or exists (select 1 from " + noted + ") begin"
                        + note(table, "old", "json_object(" + values + ")") + " delete from " + noted + " and unsaved_form() = ''; end");
    }
    static std::string note(const std::string& table, const std::string& row, const std::string& was)
    {
        return " insert into T_KARTOTEKA (FORMULARZ, TABELA, WIERSZ, BYLO) select unsaved_form(), '" + table + "', " + row + ".rowid, "
               + was + " where unsaved_form() <> '' and not exists (select 1 from T_KARTOTEKA where TABELA = '" + table
               + "' and WIERSZ = " + row + ".rowid);";
    }
    std::deque<std::string> texts;
    std::vector<const char*> all;
};

struct TKartoteka : Group {
    static constexpr auto table = "T_KARTOTEKA";
    COLUMN(ref,          NR, "key");
    COLUMN(Text<40>,     FORMULARZ);  // "ARTYKUL 15"
    COLUMN(Text<50>,     TABELA);
    COLUMN(std::int64_t, WIERSZ);  // its rowid
    COLUMN(std::string,  BYLO);     // columns and values as JSON; empty = there was no such row
    static constexpr TableKey keys[] = {{"T_KARTOTEKA_WIERSZ", "TABELA, WIERSZ", TableKey::Unique}, {"T_KARTOTEKA_FORMULARZ", "FORMULARZ"}};
    inline static const NotingTriggers triggers;
};
