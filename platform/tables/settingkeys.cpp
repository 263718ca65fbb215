#include "platform/tables/settingkeys.hpp"
#include <fmt/format.h>
#include <map>

namespace {

constexpr text warehouse = "Dokumenty magazynowe";
constexpr text documents = "Wszystkie dokumenty";
constexpr text commercial = "Dokumenty handlowe";
constexpr text retail = "Sprzedaż detaliczna";
constexpr text orders = "Zamówienia";
constexpr text prices = "Ceny i rabaty";
constexpr text articles = "Artykuły";
constexpr text contractors = "Kontrahenci";

constexpr text fromDelivery = "nic|#000|opis|#100|serię i datę ważności|#010|pola dodatkowe|#001|opis i serię|#110|"
                              "opis i pola dodatkowe|#101|serię i pola dodatkowe|#011|opis, serię i pola dodatkowe|#111";
constexpr text reportAddresses =
    "kontrahenta|domyślnego kontaktu|wszystkich kontaktów|kontrahenta i domyślnego kontaktu|kontrahenta i wszystkich kontaktów";
constexpr text warehouseTypes = "select SYGNATURA + ' – ' + NAZWA, SYGNATURA from TYP_DOKUMENTU_MAGAZYNOWEGO where ID_FIRMY={}"
                                " and RODZAJ not in ('Zamówienie','Zlecenie','Korekta','Inwentaryzacja','MP') order by SYGNATURA";
constexpr text commercialTypes = "select SYGNATURA + ' – ' + NAZWA, SYGNATURA from TYP_DOKUMENTU_HANDLOWEGO where ID_FIRMY={}"
                                 " and AKTYWNY=1 and TYP_DOKUMENTU in ('s','z') order by SYGNATURA";

constexpr Setting settings[] = {
    {"AktualizujCenyMM", "s", "Tylko zakupu", "Zakupu i sprzedaży|Tylko zakupu|Nie", warehouse,
     "Przesunięcie aktualizuje ceny w magazynie docelowym"},
    {"AutomatArtykMag", "s", "Nie", "Tak|Nie", warehouse, "Po zapisaniu pozycji od razu pytaj o następny artykuł"},
    {"AutoZlecDokMag", "s", "Nie", "Tak|Nie", warehouse, "Przy braku towaru twórz zlecenie produkcyjne"},
    {"AutoGenDokAkcyza", "s", "Nie", "Tak|Nie", warehouse, "Po zatwierdzeniu twórz dokumenty akcyzowe"},
    {"DataZakSprzDostawa", "s", "Nie", "Blokuj|Nie", warehouse, "Rozchód z dostawy o późniejszej dacie"},
    {"DMDniDoFaktury", "u", "0", "", warehouse, "Liczba dni na zafakturowanie dokumentu", Setting::Count},
    {"DodajRubrykiMM", "s", "Nie", "Tak|Nie", warehouse, "Przy przesunięciu dodawaj brakujące ceny w magazynie docelowym"},
    {"DomTypDokMagDod", "u", "WZ", warehouseTypes, warehouse, "Typ nowego dokumentu"},
    {"FIFO_LIFO", "s", "FIFO", "FIFO|LIFO", warehouse, "Kolejność wydawania dostaw"},
    {"FormPozDokMag", "u", "z cenami", "bez cen|z cenami", warehouse, "Układ okna pozycji"},
    {"KasowanieMWMP", "s", "Tak", "Tak|Nie", warehouse, "Usunięcie jednej strony przesunięcia usuwa drugą"},
    {"KontrDostDlaRozch", "s", "Nie", "Ostrzegaj|Blokuj|Nie", warehouse, "WZ bez danych dostawy"},
    {"ModCenDlaMMPowrot", "s", "Nie", "Tak|Nie", warehouse, "Zmieniaj ceny także przy przesunięciu powrotnym"},
    {"OdlozonyMP", "u", "0", "0|1", warehouse, "Przyjęcie przesunięcia jest odłożone"},
    {"OstrzEdycjiDokZafakt", "s", "Ostrzegaj", "Blokuj|Ostrzegaj|Nie", warehouse, "Poprawianie dokumentu zafakturowanego"},
    {"OstrzPozDokPrzych", "s", "Nie", "Tak|Nie", warehouse, "Ostrzegaj przy poprawianiu przychodu, z którego już wydano"},
    {"OstrzegajMinMax", "s", "Min i Max", "Min i Max|Min|Max", warehouse, "Ostrzegaj o przekroczeniu stanu"},
    {"PowrMPDoDostPierw", "s", "Nie", "Tak|Nie", warehouse, "Rozpoznawaj towar, który wraca do magazynu pierwotnej dostawy"},
    {"PropKontrRW", "s", "0", "", warehouse, "Kontrahent nowego RW", Setting::Contractor},
    {"PrzenosOsobeZamNaMag", "s", "Nie", "Tak|Pytaj|Nie", warehouse, "Przenoś osobę odbierającą z zamówienia"},
    {"PrzenosUwagiKonNaMag", "s", "Pytaj", "Tak|Pytaj|Nie", warehouse, "Przenoś uwagi z kartoteki kontrahenta"},
    {"PrzenosZDostawy", "s", "000", fromDelivery, warehouse, "Przenoś z dostawy na pozycję"},
    {"SzybkaSprzedazM", "u", "Nie", "Tak|Nie", warehouse, "Zapisuj zeskanowaną pozycję bez otwierania okna"},
    {"UstawDateVATDmag", "s", "0", "", warehouse, "Data VAT rozchodu: dni po dacie dokumentu", Setting::Days},
    {"WalPracPrzedZatwMag", "s", "Nie", "Tak|Nie", warehouse, "Dokument musi mieć pracownika"},
    {"WydrDokMagPoZap", "u", "Nie", "Tak|Nie", warehouse, "Drukuj dokument po zapisaniu"},

    {"DniOdciecia", "s", "0", "", documents, "Pełny zakres dat obejmuje ostatnich dni (0: wszystkie)", Setting::Count},
    {"BlokDokPrac", "s", "Nie", "Tak|Nie", documents, "Nie pozwalaj zmieniać pracownika na dokumencie"},
    {"BlokFuncHaslo", "s", "Nie", "Tak|Nie", documents, "Zablokowane funkcje można otworzyć hasłem"},
    {"NaOstatZapis", "u", "Tak", "Tak|Nie", documents, "Listy dokumentów otwieraj na ostatnim zapisie"},
    {"OmijajIloscJedMag", "u", "Tak", "Tak|Nie", documents, "Tab pomija ilość w jednostce magazynowej"},
    {"OpakowaniaPowiazane", "s", "Nie", "Tak|Nie", documents, "Przy zatwierdzaniu proponuj powiązane opakowania"},
    {"SprzedazPowiazana", "s", "Nie", "Tak|Nie", documents, "Przy zatwierdzaniu proponuj sprzedaż powiązaną"},
    {"OstrzOArtNaDok", "u", "Tak", "Tak|Nie|Blokuj", documents, "Ostrzegaj, gdy artykuł jest już na dokumencie"},
    {"OstrzegODokumZDnia", "s", "Nie", "Tak|Nie", documents, "Ostrzegaj, gdy kontrahent ma już dokument z tego dnia"},
    {"PodglOpisPozSchow", "u", "Nie", "Tak|Nie", documents, "Pokazuj opis pozycji w schowku"},
    {"PrzelDokPoZmKontr", "s", "Pytaj", "Tak|Pytaj|Nie", documents, "Przeliczaj ceny po zmianie kontrahenta"},
    {"PropKursDzienRob", "s", "Tak", "Tak|Nie", documents, "Proponuj kurs z ostatniego dnia roboczego"},
    {"WalDomDokWal", "s", "EUR", "select SYM_WALUTY, SYM_WALUTY from WALUTY where NUMER<>1 order by NUMER", documents,
     "Waluta nowego dokumentu walutowego"},

    {"AutoParPoFak", "u", "Nie", "Tak|Pytaj|Nie", commercial, "Wystawiaj paragon po fakturze"},
    {"AutomatArtykHan", "s", "Nie", "Tak|Nie", commercial, "Po zapisaniu pozycji od razu pytaj o następny artykuł"},
    {"DomOpisFaktMarza", "s", "procedura marży", "", commercial, "Opis faktury VAT marża"},
    {"DomTypDokHanDod", "u", "FV", commercialTypes, commercial, "Typ nowego dokumentu"},
    {"DrukParagZaliczka", "s", "Nie", "Tak|Nie", commercial, "Drukuj paragon do faktury zaliczkowej"},
    {"GrupPozNaFak", "u", "0", "0|1", commercial, "Grupuj pozycje na nowej fakturze"},
    {"KontrDatDokMag", "s", "Brak reakcji", "Brak reakcji|Ostrzegaj|Blokuj", commercial, "Różne daty dołączonych dokumentów magazynowych"},
    {"KontrSumDokHanMag", "u", "Brak reakcji", "Brak reakcji|Ostrzegaj|Blokuj", commercial,
     "Niezgodna suma dołączonych dokumentów magazynowych"},
    {"MiejWystFak/Rach", "s", "", "", commercial, "Miejsce wystawienia (puste: miejscowość firmy)"},
    {"MiejscWystMag", "s", "Nie", "Tak|Nie", commercial, "Miejsce wystawienia bierz z magazynu"},
    {"OknoReszty", "u", "Nie", "Tak|Nie", commercial, "Po sprzedaży gotówkowej pokazuj resztę"},
    {"PrzenosOsobeZamNaHan", "s", "Nie", "Tak|Pytaj|Nie", commercial, "Przenoś osobę odbierającą z zamówienia"},
    {"PrzenosUwagiKonNaHan", "s", "Pytaj", "Tak|Pytaj|Nie", commercial, "Przenoś uwagi z kartoteki kontrahenta"},
    {"RabatDokHZam", "s", "Nie", "Tak|Nie|Żadnych", commercial, "Rabat dokumentu obejmuje pozycje z zamówień"},
    {"RozDokGot", "s", "automatycznie", "automatycznie|ręcznie", commercial, "Rozliczanie dokumentów gotówkowych"},
    {"SprNFDokMagKon", "u", "0", "0|1", commercial, "Po wyborze kontrahenta szukaj niezafakturowanych dokumentów"},
    {"SprNFZamKon", "u", "0", "0|1", commercial, "Po wyborze kontrahenta szukaj otwartych zamówień"},
    {"SzybkaSprzedazH", "u", "Nie", "Tak|Nie", commercial, "Zapisuj zeskanowaną pozycję bez otwierania okna"},
    {"TermPlatOdDaty", "s", "Wystawienia", "Wystawienia|Sprzedaży", commercial, "Termin płatności licz od daty"},
    {"UstawDateVATDHan", "s", "0", "", commercial, "Data sprzedaży: dni po dacie wystawienia", Setting::Days},
    {"UwagiDokMagNaDokHan", "s", "Nie", "Tak|Nie", commercial, "Przenoś uwagi z dokumentów magazynowych"},
    {"WalPracPrzedZatwPar", "s", "Nie", "Tak|Nie", commercial, "Dokument i paragon muszą mieć pracownika"},
    {"WerDanDokHandl", "s", "Nie", "pokaż przed zapisem|ostrzegaj|Nie", commercial, "Nieobejrzany nagłówek sprzedaży"},
    {"WerDanDokHandlZak", "s", "Nie", "pokaż przed zapisem|ostrzegaj|Nie", commercial, "Nieobejrzany nagłówek zakupu"},
    {"WydrDokFinPoHan", "u", "Nie", "Tak|Nie", commercial, "Po zapisaniu drukuj KP lub KW"},
    {"WydrDokHandlPoZap", "u", "Nie", "Tak|Nie", commercial, "Drukuj dokument po zapisaniu"},
    {"WydrDokMagPoHan", "u", "Nie", "Tak|Nie", commercial, "Po zapisaniu drukuj dokumenty magazynowe"},
    {"WydrPrzelewPoHan", "u", "Nie", "Tak|Nie", commercial, "Po zapisaniu drukuj polecenie przelewu"},
    {"ZapiszObrazEDok", "s", "Nie", "Po zatwierdzeniu|Po zatwierdzeniu gdy dokument z zamówienia internetowego|Nie", commercial,
     "Zachowuj wydruk jako e-dokument"},

    {"DetalPozPoPoz", "u", "Nie", "Tak|Nie", retail, "Wysyłaj każdą pozycję od razu na drukarkę fiskalną"},
    {"DetalTrybOkna", "u", "Pełny", "Pełny|Uproszczony", retail, "Układ okna sprzedaży"},
    {"DrukIdentyfNaParag", "s", "", "indeks katalogowy|indeks handlowy|domyślny kod kreskowy|PLU|", retail,
     "Identyfikator przed nazwą na paragonie"},
    {"KPDoDetalu", "s", "Pojedyncze", "Pojedyncze|Zbiorcze", retail, "Dokumenty KP do paragonów"},
    {"PomijajKWWielowal", "s", "0", "", retail, "Reszta w innej walucie bez KW, do (w groszach)", Setting::Count},
    {"PłatnikKarta", "s", "0", "", retail, "Płatnik płatności kartą", Setting::Contractor},
    {"PłatnikKredyt", "s", "0", "", retail, "Płatnik kredytu", Setting::Contractor},
    {"PłatnikSprzRat", "s", "0", "", retail, "Płatnik sprzedaży ratalnej", Setting::Contractor},

    {"AutoZlecZam", "s", "Nie", "Tak|Nie", orders, "Przy braku towaru twórz zlecenie produkcyjne"},
    {"AutomatArtykZam", "s", "Nie", "Tak|Nie", orders, "Po zapisaniu pozycji od razu pytaj o następny artykuł"},
    {"DataOdPelnyZakres", "u", "0", "", orders, "Początek pełnego zakresu dat", Setting::Day},
    {"DomTrybRez", "s", "ręczny", "automatyczny|ręczny", orders, "Tryb rezerwacji nowego zamówienia"},
    {"FormPozZam", "u", "z cenami", "bez cen|z cenami", orders, "Układ okna pozycji"},
    {"MinNarzutZam", "s", "Nie", "Tak|Nie", orders, "Sprawdzaj minimalny narzut"},
    {"NaOstatZapisu", "u", "Tak", "Tak|Nie", orders, "Listę otwieraj na ostatnim zapisie"},
    {"OstrzZamPrzyReal", "u", "Ostrzegaj", "Ostrzegaj|Kopiuj na dokument|Brak reakcji", orders, "Uwagi zamówienia przy realizacji"},
    {"PodglOpisPozZam", "u", "Nie", "Tak|Nie", orders, "Pokazuj opis pozycji do realizacji"},
    {"PrzenosUwagiNaZam", "s", "Pytaj", "Tak|Pytaj|Nie", orders, "Przenoś uwagi z kartoteki kontrahenta"},
    {"PrzenosZDostZam", "s", "000", fromDelivery, orders, "Przenoś z dostawy na pozycję"},
    {"RealZamSpDet", "s", "Tak", "Tak|Nie", orders, "Pozwalaj realizować zamówienia kontrahenta detalicznego"},
    {"SklepInternetowy", "s", "Nie", "Tak|Nie", orders, "Obsługa sklepu internetowego: grupowa zmiana statusu zamówień"},
    {"SprGotCaleZamRlz", "u", "0", "0|1", orders, "Do realizacji pokazuj tylko gotowe w całości"},
    {"SprGotZamRlz", "u", "0", "0|1", orders, "Do realizacji pokazuj tylko gotowe choć w części"},
    {"WerDanZam", "s", "Nie", "pokaż przed zapisem|ostrzegaj|Nie", orders, "Nieobejrzany nagłówek zamówienia"},
    {"WerFormPlatZam", "s", "Po realizacji zamówienia", "Przed zatwierdzeniem dokumentu|Po realizacji zamówienia", orders,
     "Porównuj formy płatności"},
    {"WydrDokFinPoZam", "u", "Nie", "Tak|Nie", orders, "Po zapisaniu drukuj KP lub KW"},
    {"WydrZamPoZap", "u", "Nie", "Tak|Nie", orders, "Drukuj zamówienie po zapisaniu"},
    {"ZamZeroVat", "s", "Nie", "Tak|Nie", orders, "Kontrahentom zagranicznym licz VAT 0%"},

    {"AlgOblCenSprz", "s", "Netto", "Netto|Brutto", prices, "Cena sprzedaży, od której liczy się drugą"},
    {"CenaZakSprz", "s", "Ostrzegaj", "Ostrzegaj|Blokuj|Nie", prices, "Sprzedaż poniżej ceny zakupu"},
    {"DeaktywCenIndPromo", "s", "Nie", "Tak|Nie", prices, "Bez dalszych rabatów od cen indywidualnych i promocyjnych"},
    {"OstatCenaDlaKontr", "u", "Nie", "Tak|Nie", prices, "Proponuj ostatnią cenę dla kontrahenta"},
    {"PokazOstCenaDlaKontr", "u", "1", "0|1", prices, "W wyborze ceny pokazuj ostatnią cenę"},
    {"PorOstatCenaDlaKontr", "u", "Nie", "Tak|Nie", prices, "Pokazuj kolumnę porównania z ostatnią ceną"},
    {"ProgiRabat", "u", "Nie", "Tak|Nie", prices, "Stosuj progi rabatowe"},
    {"ProgiRabatDeaktKontr", "u", "Nie", "Tak|Nie", prices, "Progi rabatowe zastępują rabat kontrahenta"},
    {"PrzelCenZak", "s", "narzuty i marże", "ceny sprzedaży|narzuty i marże", prices, "Po zmianie ceny zakupu zachowaj"},
    {"PrzeliczajCeny", "s", "Tylko zakupu", "Zakupu i sprzedaży|Tylko zakupu|Pytaj", prices, "Przychód przelicza ceny"},
    {"SortOstCenaDlaKontr", "u", "1", "", prices, "Kolumna sortowania w wyborze ceny (ujemna: malejąco)", Setting::Unlisted},
    {"WybCeneArtZakladka", "u", "1", "", prices, "Zakładka w wyborze ceny", Setting::Unlisted},

    {"FormKodWagowy", "s", "2?PPPPPIIIIIK", "", articles, "Format kodów wagowych (P: PLU, I: ilość, W: wartość, K: kontrolna)"},
    {"IloscArtBezPrzecinka", "u", "Nie", "Tak|Nie", articles, "Pokazuj ilości bez miejsc po przecinku"},
    {"BrivelArtDostB2CB2B", "s", "Tak", "Tak|Nie", articles, "Artykuł może być dostępny tylko w jednym sklepie"},
    {"DomJedMag", "s", "szt", "select NAZWA, SKROT from JEDNOSTKA_PODSTAWOWA where ID_FIRMY={} order by NAZWA", articles,
     "Jednostka magazynowa nowego artykułu"},
    {"DomRodzajArt", "s", "Towar", "Towar|Usługa|Produkt|Opakowanie|Materiał", articles, "Rodzaj nowego artykułu"},
    {"FiltrArtIntuicyjne", "u", "Kasuj", "Kasuj|Zostaw", articles, "Wyszukiwanie intuicyjne po wyborze artykułu"},
    {"FormKodKres", "s", "590#########K", "", articles, "Format generowanych kodów kreskowych"},
    {"KontrolaDefPrSkl0", "s", "Tak", "Tak|Nie", articles, "Składnik produktu musi mieć ilość większą od zera"},
    {"LokalSiecZdjecArt", "s", "", "", articles, "Folder zdjęć (pusty: zdjęcia w bazie)", Setting::Folder},
    {"NiePokazujRezStan0", "u", "0", "0|1", articles, "Filtr F7 uwzględnia rezerwacje"},
    {"NumKodKres", "s", "ręczna", "automatyczna|ręczna", articles, "Numeracja kodów kreskowych"},
    {"NumNumHandArt", "s", "ręczna", "automatyczna|ręczna", articles, "Numeracja indeksów handlowych"},
    {"NumNumKatArt", "s", "automatyczna", "automatyczna|ręczna", articles, "Numeracja indeksów katalogowych"},
    {"ObslZam", "s", "Tak", "Tak|Nie", articles, "Przy zerowym stanie proponuj zamienniki"},
    {"PokazujUslugiStan0", "u", "Tak", "Tak|Nie", articles, "Filtr F7 zostawia usługi"},
    {"PotwArtIntuicyjne", "u", "", "Z potwierdzeniem|", articles, "Wyszukiwanie intuicyjne czeka na Enter"},
    {"SynchroArt", "s", "Rozłączne", "Rozłączne|Wspólne", articles, "Kartoteki artykułów w magazynach"},
    {"SzukArtIntuicyjne", "u", "", "Od początku|", articles, "Wyszukiwanie intuicyjne (puste: dowolny fragment)"},
    {"TrybOgladZdjec", "u", "0", "0|1", articles, "Inny sposób wyświetlania zdjęć"},
    {"UnikArtIndeksHandl", "u", "Pytaj", "Pytaj|Tak|Nie", articles, "Indeks handlowy musi być niepowtarzalny"},
    {"WyszArtWgLok", "u", "", "dokładnie pasujący|", articles, "Wyszukiwanie wpisanego artykułu"},

    {"DomBlokDlaNewKontr", "u", "0", blockingChoices, contractors, "Blokowanie sprzedaży nowemu kontrahentowi"},
    {"DomFormPlat", "s", "gotówka", "select NAZWA, NAZWA from FORMA_PLATNOSCI where ID_FIRMY in (0,{}) and AKTYWNA=1 order by NAZWA",
     contractors, "Forma płatności nowego kontrahenta"},
    {"EmailDoRaportow", "s", "kontrahenta", reportAddresses, contractors, "Adresy e-mail do raportów nowego kontrahenta"},
    {"LimitDokZam", "s", "Nie", "Tak|Nie", contractors, "Sprawdzaj limit kupiecki na zamówieniach"},
    {"LimitGotowka0Dni", "s", "Nie", "Tak|Nie", contractors, "Sprawdzaj limit kupiecki także przy gotówce i karcie"},
    {"WliczajWZDoLimitu", "s", "Nie", "Tak|Nie", contractors, "Wliczaj niezafakturowane WZ do limitu kupieckiego"},
    {"MaskaWyrKontr", "s", "", "", contractors, "Maska wyróżnika (# cyfra, ? dowolny znak)"},
    {"NaOstatKontr", "u", "", "Ostatnio wybrany|", contractors, "Listę otwieraj na kontrahencie"},
    {"nostrelkonfgensms", "u", "0", "0|1", contractors, "Po wysyłce SMS twórz zadanie"},
    {"TerminalGrafika", "u", "Nie", "Tak|Nie", contractors, "Ukrywaj ozdobne obrazki"},
    {"UslugiZewnetrzne", "s", "Brak", "Brak|Próba", contractors, "Dostawca SMS-ów, danych GUS i ocen wiarygodności"},
    {"URLBrivel", "s", "", "", contractors, "Strona sklepu internetowego Brivel"},
    {"URLCoface", "s", "", "", contractors, "Strona wywiadowni gospodarczej"},
    {"URLPlatnosciSMS", "s", "", "", contractors, "Strona płatności za SMS-y"},
    {"URLVies", "s", "https://ec.europa.eu/taxation_customs/vies/services/checkVatService", "", contractors, "Adres usługi VIES"},
    {"URLLokNaMapie", "s", "", "", contractors, "Wzór adresu mapy ({ulica}, {kod}, {miasto}, {wojewodztwo}, {kraj})"},
    {"WyszKonWgLok", "u", "", "dokładnie pasujący|", contractors, "Wyszukiwanie wpisanego kontrahenta"},
};

}

std::span<const Setting> allSettings() { return settings; }

const Setting& settingOf(text key)
{
    static const auto byKey = [] {
        std::map<std::string, const Setting*> all;
        for (const Setting& setting : settings) all[folded(setting.key)] = &setting;
        return all;
    }();
    const auto found = byKey.find(folded(key));
    if (found == byKey.end()) throw std::logic_error(fmt::format("Nieznany parametr konfiguracji: '{}'", key));
    return *found->second;
}
