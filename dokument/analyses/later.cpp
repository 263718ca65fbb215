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

void SpecyfikacjaMarzy(byte, ref, ref, text) { notThereYet("Specyfikacja marży i narzutu"); }
void PokazPrognozeMarzyPozycji(const ForecastPosition&) { notThereYet("Specyfikacja marży dla pozycji"); }
bool PrognozaMarzyPozycjiFunc(const ForecastPosition& position)
{
    if (!one<bool>("select MIN_NARZUT <> 0 from ARTYKUL where ID_ARTYKULU={}", position.article)) return true;
    notThereYet("Kontrola minimalnego narzutu", "Czy zapisać pozycję bez tej kontroli?");
    return GLOBALRESPONSE == 1;
}
void DOMYSLNA_CENA_SPRZEDAZY(text, ref) { notThereYet("Prognozowany narzut i marża"); }

bool GENERUJDOKSERYJNE()
{
    notThereYet("Generator dokumentów seryjnych");
    return false;
}
