// Declared and not built yet. Who builds one deletes its line.
#include "dokument/analyses.hpp"
#include "platform/services/vestran/messages.hpp"
#include "platform/services/vestran/sql.hpp"
#include "platform/tables/globals.hpp"

void DOSTAWA_BRW(ref, byte, ref, byte) { notThereYet("Adres dostawy"); }
void GRUPOWAZMIANAINTRASTAT(ref, int32, byte, byte) { notThereYet("Grupowa zmiana danych Intrastat"); }

std::string FILTRPOZDOK(byte, byte)
{
    notThereYet("Filtr pozycji dokumentu");
    return {};
}
void SpecyfikacjaJednostek(byte, ref) { notThereYet("Specyfikacja ilościowa"); }
void ImportZPeltraDos() { notThereYet("Import pozycji z pliku wymiany"); }
void EksportDoPeltraDos() { notThereYet("Eksport pozycji do pliku wymiany"); }
