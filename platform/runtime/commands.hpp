// The commands that many windows have, with one name, icon and key each.
//   Button Print{*this, command::print, &Orders::print};   Button Close{*this, command::close, &Orders::closes};
#pragma once
#include "platform/runtime/display.hpp"

struct CommonCommand {
    const char* caption;  // empty: a small button above a list, which Tab skips
    const char* icon;
    int key = 0;
    const char* tip = "";
};

namespace command {
inline constexpr CommonCommand add{"&Dodaj", "dodaj2", Key::Insert};
inline constexpr CommonCommand change{"&Popraw", "popraw2", Key::F2};
inline constexpr CommonCommand remove{"&Usuń", "usun2", Key::Delete};
inline constexpr CommonCommand view{"Pokaż", "pokaz2", Key::Shift + Key::F2};
inline constexpr CommonCommand choose{"&Wybierz", "wybierz", Key::Enter};
inline constexpr CommonCommand close{"&Zamknij", "zamknij", Key::Esc};
inline constexpr CommonCommand save{"&Zapisz", "zapisz", Key::F10};
inline constexpr CommonCommand cancel{"&Anuluj", "anuluj", Key::Esc};
inline constexpr CommonCommand print{"Drukuj", "wydruki2", Key::Ctrl + 'D'};       // the one document in the window
inline constexpr CommonCommand printouts{"Wydruki", "wydruki2", Key::Ctrl + 'D'};  // a list's choice of them
inline constexpr CommonCommand sum{"Suma", "suma", Key::Ctrl + 'S'};
inline constexpr CommonCommand operations{"Operacje", "operacje", Key::Ctrl + 'O'};
inline constexpr CommonCommand attachments{"e-Dokumenty", "zalaczniki", Key::Ctrl + 'E'};
inline constexpr CommonCommand additionalFields{"Pola dodatkowe", "pola_dodat", Key::Ctrl + 'P'};
inline constexpr CommonCommand additionalTables{"Tabele", "tabele", Key::Ctrl + 'T'};
inline constexpr CommonCommand refresh{"", "refresh2", Key::F5, "Odswieżenie kartoteki."};
inline constexpr CommonCommand filter{"", "filtrno", Key::F8, "Filtr"};  // icon "filtryes" while one is set
inline constexpr CommonCommand savedFilters{"", "filtry_lista", Key::Shift + Key::F8, "Lista zapisanych filtrów"};
inline constexpr CommonCommand clearFilters{"", "kasuj_filtry", Key::Ctrl + Key::F10, "Kasuj wszystkie filtry."};
inline constexpr CommonCommand pick{"", "szukaj", 0, "Wybierz"};  // beside a field
}
