#include "host/demo/road.hpp"
#include "host/core/host.hpp"
#include "host/demo/walker.hpp"

namespace {

constexpr text saveQuestion = "Czy chcesz zapisać wprowadzone zmiany?";

// The sample company has 150 bags of cement, delivered as 100 at 12.00 and 50 at 14.00.
class Storeman : public Walker {
public:
    explicit Storeman(std::string folder) : Walker(Company::Sample, std::move(folder), "magazyn") {}

    void logIn()
    {
        look("logowanie");
        desk.key(Key::Enter);
        desk.hostMenu("Dokumenty magazynowe");
        look("lista-dokumentow");
    }
    void receive()
    {
        begin("PZ", "cementownia");
        add("cement", {"30", "15"});
        look("przyjecie");
        approve();
        expect(cement(), "180|0", "stan po przyjęciu");
    }
    void issue()
    {
        begin("WZ", "budomex");
        desk.key(Key::Insert);
        desk.keys("cement");
        look("wybor-artykulu");
        desk.key(Key::Enter);
        desk.keys("160");
        desk.key(Key::Enter);
        look("pozycja");
        desk.key(Key::F10);
        add("przewód ydy 3x1", {"12,5"});
        expect(cement(), "180|160", "towar zajęty przez otwarty dokument");
        look("wydanie");
        issued = approve();
        expect(cement(), "20|0", "stan po wydaniu");
        expect(deliveries(), "12|100; 14|50; 15|10", "dostawy zdjęte według FIFO");
    }
    void print()
    {
        desk.key(Key::Ctrl + 'D');
        desk.answer("", "Dokument");
        keepPrintout("WZ");
    }
    void transfer()
    {
        start("MM");
        desk.press("Wybierz: Magazyn docelowy");
        desk.choose("SK");
        desk.key(Key::Enter);
        add("cement", {"5"});
        look("przesuniecie");
        std::string number = approve();
        expect(cement(), "15|0", "stan po przesunięciu");
        expect(query("select p.RODZAJ_DOKUMENTU, p.ID_MAGAZYNU, p.WARTOSC_NETTO from DOKUMENT_MAGAZYNOWY w"
                     " join DOKUMENT_MAGAZYNOWY p on p.ID_DOK_MAGAZYNOWEGO=w.ID_MM where w.NUMER={}",
                     number),
               "MP|2|75", "przyjęcie w drugim magazynie");
    }
    void lendPallets()
    {
        begin("RO", "budomex");
        desk.key(Key::Insert);
        desk.keys("paleta eur");
        desk.key(Key::Enter);
        desk.type("Wydano", "4");
        look("opakowania");
        desk.key(Key::F10);
        desk.key(Key::F10);
        desk.answer("Nie wybrano dokumentu magazynowego powiązanego", "Tak");
        expect(query("select STAN, ILOSC_EDYTOWANA from ARTYKUL where ID_ARTYKULU={}", sample::pallet), "56|0", "stan palet");
    }
    void change()
    {
        setCement("140");
        look("zmiana");
        expect(approve(), issued, "numer po zmianie");
        expect(cement(), "35|0", "stan po zmianie");
        expect(deliveries(), "12|100; 14|40", "dostawy po zmianie");
    }
    void changeAndCancel()
    {
        setCement("170");
        expect(cement(), "35|30", "towar zajęty przez zmianę");
        desk.key(Key::Esc);
        look("anulowanie");
        desk.answer(saveQuestion, "Nie");
        expect(cement(), "35|0", "stan po anulowaniu");
        expect(deliveries(), "12|100; 14|40", "dostawy po anulowaniu");
    }
    void resume()
    {
        begin("WZ", "budomex");
        add("cement", {"7"});
        desk.restart(runHost);
        expect(cement(), "35|7", "towar dokumentu, który został otwarty");
        desk.key(Key::Enter);
        desk.answer("Masz niedokończone dokumenty: 1.");
        desk.hostMenu("Dokumenty magazynowe");
        desk.choose("<auto>");
        look("dokument-niezatwierdzony");
        desk.key(Key::F2);
        approve();
        expect(cement(), "28|0", "stan po wznowieniu");
        look("lista-na-koniec");
    }
private:
    void start(text type)
    {
        desk.key(Key::Insert);
        desk.pick("Typ dokumentu", type);
    }
    void begin(text type, text contractor)
    {
        start(type);
        chooseContractor(contractor);
    }
    void add(text article, std::initializer_list<text> quantityAndPrice)
    {
        desk.key(Key::Insert);
        desk.keys(article);
        desk.key(Key::Enter);
        for (text value : quantityAndPrice) {
            desk.keys(value);
            desk.key(Key::Enter);
        }
        desk.key(Key::F10);
    }
    void setCement(text quantity)
    {
        desk.choose(issued);
        desk.key(Key::F2);
        desk.choose("Cement");
        desk.key(Key::F2);
        desk.keys(quantity);
        desk.key(Key::F10);
    }
    std::string approve()
    {
        desk.key(Key::F10);
        if (desk.title().starts_with("Wydruk")) desk.key(Key::Esc);
        expect(desk.question() + desk.title(), "Dokumenty magazynowe", "okno po zatwierdzeniu");
        return desk.selected("Numer");
    }
    static std::string cement() { return query("select STAN, ILOSC_EDYTOWANA from ARTYKUL where ID_ARTYKULU={}", sample::cement); }
    std::string deliveries()
    {
        return query("select d.CENA_NETTO, t.ILOSC from DOKUMENT_MAGAZYNOWY w"
                     " join POZYCJA_DOKUMENTU_MAGAZYNOWEGO p on p.ID_DOK_MAGAZYNOWEGO=w.ID_DOK_MAGAZYNOWEGO and p.ID_ARTYKULU={}"
                     " join TABELA_POWIAZAN_POZYCJI t on t.ID_POZ_DOK_ROZCH=p.ID_POZ_DOK_MAG"
                     " join POZYCJA_DOKUMENTU_MAGAZYNOWEGO d on d.ID_POZ_DOK_MAG=t.ID_POZ_DOK_PRZYCH where w.NUMER={} order by 1",
                     sample::cement, issued);
    }

    std::string issued;
};

}

void walkWarehouseRoad(const std::string& folder, const Teller& tell)
{
    Storeman storeman(folder);
    storeman.walk(
        {
            {[&] { storeman.logIn(); }, "Logowanie i lista dokumentów magazynu"},
            {[&] { storeman.receive(); }, "Przyjęcie (PZ) 30 worków cementu"},
            {[&] { storeman.issue(); }, "Wydanie (WZ) 160 worków z trzech dostaw"},
            {[&] { storeman.print(); }, "Wydruk wydania"},
            {[&] { storeman.transfer(); }, "Przesunięcie (MW) z przyjęciem (MP) w drugim magazynie"},
            {[&] { storeman.lendPallets(); }, "Opakowania zwrotne (RO)"},
            {[&] { storeman.change(); }, "Zmiana wydania, zatwierdzona"},
            {[&] { storeman.changeAndCancel(); }, "Zmiana wydania, anulowana"},
            {[&] { storeman.resume(); }, "Dokument otwarty w chwili przerwania programu, wznowiony"},
        },
        tell);
}
