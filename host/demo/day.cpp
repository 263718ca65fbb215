// The first day of a firm that trades in honey, taxed at 23%. The figures, worked out by hand:
//   bought     40 x 31.50 net   = 1260.00 + 289.80 = 1549.80
//   invoiced   12 x 48.90 net   =  586.80 + 134.96 =  721.76
//   corrected  to 10            =  489.00 + 112.47 =  601.47, which is 97.80 + 22.49 = 120.29 less
//   retail      3 x 60.15 gross =  146.71 +  33.74 =  180.45
//   left       27 x 31.50 = 850.50; earned 489.00 + 146.71 - 13 x 31.50 = 226.21
#include "host/demo/walker.hpp"
#include "platform/common/printouts/papers.hpp"

namespace {

constexpr text firm = "Miodosytnia Pod Lipą", article = "Miód pitny trójniak 0,75 l", supplier = "Pasieka Nowaków",
               customer = "Karczma Bartnik", invoiceNumber = "FV 0001/24";

class Owner : public Walker {
public:
    explicit Owner(std::string folder) : Walker(Company::Empty, std::move(folder), "dzien") {}

    void describeFirm()
    {
        desk.key(Key::Enter);
        open("Dane firmy", Key::F2);
        type({{"Nazwa", firm},
              {"NIP", "123-456-32-18"},
              {"Ulica i numer", "ul. Lipowa 7"},
              {"Kod pocztowy", "62-200"},
              {"Miejscowość", "Gniezno"}});
        look("firma");
        saveAndLeave();
        open("Rachunki bankowe firmy", Key::Insert);
        type({{"Numer rachunku", "61109010140000071219812874"}, {"Bank", "Bank Pszczelarzy"}});
        saveAndLeave();
    }
    void addArticle()
    {
        open("Artykuły", Key::Insert);
        type({{"Nazwa artykułu", article}, {"Indeks handlowy", "TROJNIAK"}, {"Cena zakupu netto", "31,50"}});
        desk.choose("Detaliczna", "Nazwa ceny");
        desk.key(Key::F2);
        desk.fill("Cena netto", "48,90");
        desk.key(Key::F10);
        look("artykul");
        saveAndLeave();
        expect(query("select CENA_NETTO, CENA_BRUTTO from CENA_ARTYKULU"), "48.9|60.15", "cena sprzedaży");
    }
    void addContractors()
    {
        addContractor(supplier, "Dostawca", "526-000-12-46", "ul. Polna 3");
        addContractor(customer, "Odbiorca", "777-000-11-11", "Rynek 12");
    }
    void orderFromSupplier()
    {
        beginOrder("do dostawcy", supplier, "40");
        expect(totals(), "1 260,00 + 289,80 = 1 549,80", "wartość zamówienia");
        look("zamowienie-do-dostawcy");
        saveAndLeave();
        expect(stock(), "0|0|40", "towar zamówiony");
    }
    void buy()
    {
        realize("ZD");
        desk.type("Numer", "118/2024");  // the supplier's own
        expect(totals(), "1 260,00 + 289,80 = 1 549,80", "wartość faktury zakupu");
        look("faktura-zakupu");
        desk.key(Key::F10);
        look("vat-zakupu");
        saveAndLeave();
        expect(stock(), "40|0|0", "stan po zakupie");
        expect(amounts("118/2024"), "1260|1549.8|0", "faktura zakupu, zapłacona gotówką");
    }
    void takeOrder()
    {
        beginOrder("od odbiorcy", customer, "12");
        expect(totals(), "586,80 + 134,96 = 721,76", "wartość zamówienia");
        look("zamowienie-od-odbiorcy");
        desk.key(Key::F10);
        print("zamowienie");
        look("zamowienia");
        leave();
        expect(stock(), "40|12|0", "towar zarezerwowany");
    }
    void abandonInvoice()
    {
        realize("ZO");
        desk.key(Key::Esc);
        desk.answer("Czy chcesz zapisać wprowadzone zmiany?", "Nie");
        expect(desk.selected("S"), "N", "stan zamówienia na liście");
        leave();
        expect(stock(), "40|12|0", "rezerwacja po rezygnacji z faktury");
    }
    void sell()
    {
        realize("ZO");
        expect(totals(), "586,80 + 134,96 = 721,76", "wartość faktury");
        look("faktura");
        desk.press("Wybierz: Forma płatności");
        desk.choose("przelew");
        desk.key(Key::Enter);
        look("faktura-naglowek");
        desk.key(Key::F10);
        look("zamowienia-zrealizowane");
        leave();
        expect(query("select STAN_REALIZ from ZAMOWIENIE"), "Z; Z", "realizacja zamówień");
        expect(stock(), "28|0|0", "stan po sprzedaży");
        expect(amounts(invoiceNumber), "586.8|721.76|721.76", "faktura sprzedaży");
    }
    void printInvoice()
    {
        standOnInvoice();
        print("faktura");
        const ref invoice = database().value<ref>("select ID_DOKUMENTU_HANDLOWEGO from DOKUMENT_HANDLOWY where NUMER={}", invoiceNumber);
        Paper paper;
        desk.run([&] { paper = commercialPaper(invoice); });
        expect(paper.parties.at(0).name, firm, "sprzedawca na fakturze");
        expect(paper.parties.at(1).name, customer, "nabywca na fakturze");
        leave();
    }
    void correct()
    {
        standOnInvoice();
        desk.key(Key::Ctrl + 'K');
        desk.key(Key::Insert);
        desk.key(Key::F2);
        desk.type("Ilość", "10");
        desk.key(Key::F10);
        desk.type("Uwagi/podstawa korekty", "Zwrot dwóch butelek");
        expect(desk.field("brutto"), "-120,29", "wartość korekty");
        look("korekta");
        desk.key(Key::F10);
        desk.answer("Czy wydrukować korektę", "Tak");
        keepPrintout("korekta");
        desk.key(Key::Esc);
        leave();
        expect(stock(), "30|0|0", "stan po zwrocie");
    }
    void sellOverTheCounter()
    {
        desk.hostMenu("Sprzedaż detaliczna");
        desk.key(Key::Insert);
        enter("Miód");
        enter("3");
        desk.key(Key::F10);
        expect(desk.field("Do zapłaty"), "180,45", "wartość paragonu");
        look("paragon");
        desk.key(Key::F10);
        enter("200");
        look("zaplata");
        desk.key(Key::F10);
        expect(desk.field("Reszta"), "19,55", "reszta");
        leave();
        expect(stock(), "27|0|0", "stan po paragonie");
        expect(amounts("PR 0001/24"), "146.71|180.45|0", "paragon");
    }
    void closeTheDay()
    {
        desk.hostMenu("Dokumenty handlowe");
        look("dokumenty-handlowe");
        leave();
        open("Artykuły", Key::Ctrl + 'H');
        look("historia");
        desk.key(Key::Ctrl + 'S');
        look("obroty");
        expect(desk.field("Ilość końcowa") + " " + desk.field("Wartość końcowa"), "27,0000 850,50", "zapas na koniec dnia");
        expect(desk.field("Zysk"), "226,21", "zysk dnia");
    }
private:
    void open(text list, int key)
    {
        desk.hostMenu(list);
        desk.key(key);
    }
    void type(std::initializer_list<std::pair<text, text>> fields)
    {
        for (auto [field, value] : fields) desk.type(field, value);
    }
    void enter(text typed)
    {
        desk.keys(typed);
        desk.key(Key::Enter);
    }
    void leave()
    {
        desk.key(Key::Esc);
        expect(desk.question() + desk.title(), "", "okno po zakończeniu pracy");
    }
    void saveAndLeave()
    {
        desk.key(Key::F10);
        leave();
    }
    void addContractor(text name, text role, text nip, text street)
    {
        open("Kontrahenci", Key::Insert);
        desk.type("Nazwa", name);
        desk.press(role);
        type({{"NIP", nip}, {"Kod pocztowy", "62200"}, {"Miejscowość", "Gniezno"}, {"Ulica, lokal", street}});
        look(name == supplier ? "dostawca" : "odbiorca");
        saveAndLeave();
    }
    void beginOrder(text side, text contractor, text quantity)
    {
        open("Zamówienia", Key::Insert);
        desk.pick("Zamówienie", side);
        if (desk.has("Rezerwacja")) desk.pick("Rezerwacja", "automatyczna");
        chooseContractor(contractor);
        desk.key(Key::Insert);
        desk.key(Key::Enter);
        desk.type("Ilość zamówiono", quantity);
        desk.key(Key::F10);
    }
    // Up to the invoice's form with all the order's positions.
    void realize(text order)
    {
        constexpr text orders = "Termin realizacji";
        desk.hostMenu("Zamówienia");
        desk.choose(order, orders);
        desk.menu("Realizacja na dokument handlowy", orders);
    }
    void standOnInvoice()
    {
        desk.hostMenu("Dokumenty handlowe");
        desk.choose(invoiceNumber);
    }
    void print(text name)
    {
        desk.key(Key::Ctrl + 'D');
        desk.answer("czy zestawienie");
        keepPrintout(name);
    }
    std::string totals() { return desk.field("Netto") + " + " + desk.field("VAT") + " = " + desk.field("Brutto"); }
    static std::string stock() { return query("select STAN, ZAREZERWOWANO, OD_DOSTAWCOW from ARTYKUL"); }
    static std::string amounts(text number)
    {
        return query("select WARTOSC_NETTO, WARTOSC_BRUTTO, POZOSTALO from DOKUMENT_HANDLOWY_V where NUMER={}", number);
    }
};

}

void walkFirmsDay(const std::string& folder, const Teller& tell)
{
    Owner owner(folder);
    owner.walk(
        {
            {[&] { owner.describeFirm(); }, "Dane firmy i jej rachunek bankowy"},
            {[&] { owner.addArticle(); }, "Artykuł z ceną zakupu i sprzedaży"},
            {[&] { owner.addContractors(); }, "Dostawca i odbiorca"},
            {[&] { owner.orderFromSupplier(); }, "Zamówienie do dostawcy (ZD) na 40 butelek"},
            {[&] { owner.buy(); }, "Jego realizacja: faktura zakupu (FZ) na 1 549,80 zł"},
            {[&] { owner.takeOrder(); }, "Zamówienie od odbiorcy (ZO) na 12 butelek, z rezerwacją i wydrukiem"},
            {[&] { owner.abandonInvoice(); }, "Faktura do niego, zaczęta i anulowana: rezerwacja wraca"},
            {[&] { owner.sell(); }, "Realizacja zamówienia: faktura sprzedaży (FV) na 721,76 zł"},
            {[&] { owner.printInvoice(); }, "Wydruk faktury"},
            {[&] { owner.correct(); }, "Korekta (FVk) po zwrocie 2 butelek, z wydrukiem"},
            {[&] { owner.sellOverTheCounter(); }, "Sprzedaż detaliczna (PR) 3 butelek za gotówkę"},
            {[&] { owner.closeTheDay(); }, "Historia artykułu: zostało 27 butelek, zysk 226,21 zł"},
        },
        tell);
}
