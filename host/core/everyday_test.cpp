// What a shop and a wholesaler do all day: each road, by whom it is walked, whatever a colleague has open meanwhile. A box that the road does
// not need stops it. A later rule that breaks one of these roads is wrong, not the table.
#include "dokument/commercial.hpp"
#include "dokument/orders.hpp"
#include "dokument/retail.hpp"
#include "dokument/warehouse.hpp"
#include "kontrahent/articles.hpp"
#include "platform/desk/fixture.hpp"
#include "platform/engine/programs.hpp"
#include "platform/procedures/rights/codes.hpp"
#include "platform/sample/invoices.hpp"
#include "platform/tables/globals.hpp"
#include "platform/testing/fixture.hpp"
#include <fmt/format.h>

using namespace sample;

namespace {

using Rights = std::vector<text>;
Rights operator+(Rights all, const Rights& more)
{
    all.insert(all.end(), more.begin(), more.end());
    return all;
}

// What a boss ticks by the captions for somebody who is to do just that work.
const Rights registers{"SYS", "Artyk", "OArtyk", "ArtykOgladStanow", "ArtykCenSprz", "Kontr", "OKontr", "OKontrO", "OKontrD"};
const Rights storemans = registers + Rights{"DokMag", "ODokMag", "DDokMag", "EDokMag", "KorDokMag", "KorDokHandlIlosc", "DokMagRealZam"};
const Rights sellers = registers + Rights{"DokMag", "ODokMag", "DDokMag", "DolaczDokMag", "ODokHandl", "DDokHandl", "DokHandlRealZam",
                                          "Zam",    "OZam",    "DZam",    "DZamBufor",    "RezTowZam", "DDokFinKas"};
const Rights cashiers = registers + Rights{"DDokMag", "DDokHandl", "ODokHandl", "DDokFinKas"};
const Rights buyers =
    registers + Rights{"DokMag",     "ODokMag",       "DDokMag",  "DolaczDokMag",        "ODokHandl", "DDokHandl", "DokHandlRealZam",
                       "ArtykCenOZ", "ArtykCenEZDok", "PodglCen", "CenyDokMagOglCenZak", "Zam",       "OZam",      "DZam",
                       "DZamBufor"};
const Rights accountants = registers + Rights{"ODokHandl",       "DDokHandl", "EDokHandl", "KorDokHandl", "KorDokHandlIlosc",
                                              "KorDokHandlCena", "PodglCen",  "DostDoNal", "DostDoZob",   "CenyDokMagOglCenSpr"};
const Rights shopkeepers = sellers + Rights{"EArtyk", "ArtykCenOZ", "ArtykCenES", "ArtykCenSprzKP"};

class Shop : public AtDesk {
public:
    // What can be granted for one warehouse is. A transfer takes its right at the other one too.
    void keepToOneWarehouse()
    {
        for (const Right& right : allRights())
            if (right.perWarehouse) db.execute("update UPRAWNIENIE set ID_MIEJSCA={} where KOD={}", mainWarehouse, right.code);
        for (text receiving : {"SYS", "DDokMag"})
            db.execute("insert into UPRAWNIENIE (ID_UZYTKOWNIKA, KOD, ID_MIEJSCA) values ({}, {}, {})", guest, receiving, secondWarehouse);
        desk.loginAs(guest);
    }

    // --- The hands
    void enter(text typed)
    {
        desk.keys(typed);
        desk.key(Key::Enter);
    }
    void chooseContractor(text name)
    {
        desk.fill("Kontrahent", name);
        desk.key(Key::Enter);
        if (desk.title().starts_with("Kontrahenci")) desk.key(Key::Enter);
    }
    void addArticle(text name, text quantity, text price = "")
    {
        desk.key(Key::Insert);
        enter(name);
        desk.keys(quantity);
        if (!price.empty()) {
            desk.key(Key::Enter);
            desk.keys(price);
        }
        desk.key(Key::F10);
    }
    void save()
    {
        confirm();
        if (desk.title().starts_with("Wydruk")) desk.key(Key::Esc);
    }
    void confirm()
    {
        constexpr text code = "Wpisz szukany kod.";
        if (mistypesCodes && desk.has(code)) {
            const std::string form = desk.title();
            desk.fill(code, "brak");
            desk.key(Key::F10);
            desk.answer("Nie znaleziono dostawy o podanym kodzie");
            EXPECT_EQ(desk.title() + ": " + desk.field(code), form + ": brak");
        }
        desk.key(Key::F10);
    }
    bool mistypesCodes = false;
    void saveCorrection()
    {
        desk.key(Key::F10);
        if (desk.title().starts_with("Weryfikacja kwot")) desk.key(Key::F10);  // the supplier's
        desk.answer("Czy wydrukować korektę", "Nie");
        desk.key(Key::Esc);
    }
    void openWarehouse()
    {
        desk.open([] { DOKUMENT_MAGAZYNOWY_BRW(std::to_string(GLO::ID_MAGAZYNU)); });
    }
    void beginDocument(text type, text contractor)
    {
        openWarehouse();
        desk.key(Key::Insert);
        desk.pick("Typ dokumentu", type);
        if (!contractor.empty()) chooseContractor(contractor);
    }
    void operate(text operation)  // on the row where the list stands
    {
        desk.key(Key::Space);
        desk.press("Operacje");
        desk.choose(operation);
        desk.key(Key::Enter);
    }

    // --- The roads
    void issue()
    {
        beginDocument("WZ", "budomex");
        addArticle("cement", "120");
        save();
    }
    void issueByIndex()
    {
        beginDocument("WZ", "budomex");
        desk.key(Key::F3);
        enter(db.value<std::string>("select INDEKS_KATALOGOWY from ARTYKUL where ID_ARTYKULU={}", cement));
        desk.key(Key::F2);
        desk.keys("120");
        desk.key(Key::F10);
        save();
    }
    void invoiceOfIssue()
    {
        const ref issued = desk.company.issue({{cement, 5, 20}});
        openWarehouse();
        desk.choose(desk.company.number(issued));
        operate("Faktura do zaznaczonych dokumentów");
        save();
    }
    void invoice()
    {
        desk.open(DOKUMENT_HANDLOWY_BRW);
        desk.key(Key::Insert);
        chooseContractor("budomex");
        addArticle("cement", "120");
        save();
    }
    void order()
    {
        desk.open([] { ZAMOWIENIE_BRW(); });
        desk.key(Key::Insert);
        desk.pick("Zamówienie", "od odbiorcy");
        chooseContractor("budomex");
        addArticle("cement", "120");
        save();
    }
    void invoiceOfOrder()
    {
        desk.company.order({{cement, 120, 20}});
        desk.open([] { ZAMOWIENIE_BRW(); });
        desk.key(Key::End);
        operate("Realizacja na dokument handlowy");
        save();
    }
    void issueOfOrder()
    {
        desk.company.order({{cement, 120, 20}});
        desk.open([] { ZAMOWIENIE_BRW(); });
        desk.key(Key::End);
        operate("Realizacja na dokument magazynowy");
        save();
    }
    void deliveryWithInvoice()
    {
        beginDocument("PZ", "cementownia");
        addArticle("cement", "30", "15");
        desk.press("Rejestruj dok. handl.");
        desk.key(Key::F10);
        desk.key(Key::F10);
        save();
    }
    void delivery()
    {
        beginDocument("PZ", "cementownia");
        addArticle("cement", "30");
        save();
    }
    void transfer()
    {
        beginDocument("MM", "");
        desk.press("Wybierz: Magazyn docelowy");
        desk.choose("SK");
        desk.key(Key::Enter);
        addArticle("cement", "40");
        save();
    }
    void correct(text field, text value, const Terms& terms = {})
    {
        const ref sold = InvoiceClerk(db).invoice({{cement, 10, 20}}, terms);
        desk.open(DOKUMENT_HANDLOWY_BRW);
        desk.choose(db.value<std::string>("select rtrim(NUMER) from DOKUMENT_HANDLOWY where ID_DOKUMENTU_HANDLOWEGO={}", sold));
        desk.key(Key::Ctrl + 'K');
        desk.key(Key::Insert);
        desk.key(Key::F2);
        desk.type(field, value);
        desk.key(Key::F10);
        saveCorrection();
    }
    void correction() { correct("Ilość", "8"); }
    void correctionOfPrice() { correct("Cena netto", "18"); }
    void correctionOfPurchase() { correct("Ilość", "8", {.type = sample::type::FZ}); }
    void mendedCorrection()
    {
        correction();
        desk.key(Key::Ctrl + 'K');
        desk.key(Key::F2);
        desk.key(Key::F2);
        desk.type("Ilość", "7");
        desk.key(Key::F10);
        saveCorrection();
    }
    void returnToWarehouse()
    {
        const ref issued = desk.company.issue({{cement, 5, 20}});
        openWarehouse();
        desk.choose(desk.company.number(issued));
        desk.key(Key::Ctrl + 'K');
        desk.key(Key::Insert);
        desk.key(Key::F2);
        desk.type("Ilość", "3");
        desk.key(Key::F10);
        saveCorrection();
    }
    void till()
    {
        desk.open(SPRZEDAZDETALICZNA);
        desk.scan(cementBarcode);
        confirm();
        enter("100");
        save();
    }
    void invoiceForReceipt()
    {
        const ref sold = InvoiceClerk(db).invoice({{cement, 10, 24.6}}, {.type = sample::type::PR, .contractor = retail});
        desk.open(DOKUMENT_HANDLOWY_BRW);
        desk.choose(db.value<std::string>("select rtrim(NUMER) from DOKUMENT_HANDLOWY where ID_DOKUMENTU_HANDLOWEGO={}", sold));
        operate("Faktura do zaznaczonych paragonów");
        chooseContractor("budomex");
        save();
    }
    void issueAtTypedPrice()
    {
        desk.open(ARTYKUL_BRW);
        desk.choose("Cement", "Nazwa");
        desk.key(Key::F2);
        desk.choose(db.value<std::string>("select NAZWA from CENA where ID_CENY={}", retailPrice), "Nazwa ceny");
        desk.key(Key::F2);
        desk.keys("22");
        desk.key(Key::F10);
        desk.key(Key::F10);
        issue();
    }

    // The stock of cement, and of each register what is newest there, with its value.
    std::string outcome()
    {
        return fmt::format("{}|{}|{}|{}", db.value<decimal>("select STAN from ARTYKUL where ID_ARTYKULU={}", cement), issues.newest(db),
                           invoices.newest(db), orders.newest(db));
    }
    void leave()
    {
        for (int i = 0; i < 40 && (desk.box() || !desk.title().empty()); ++i) {
            const bool saves = contains(desk.question(), "Czy chcesz zapisać");
            if (desk.box()) desk.answer("", saves ? "Nie" : contains(desk.question(), "Czy chcesz zrezygnować") ? "Tak" : "");
            else desk.key(Key::Esc);
        }
    }
private:
    struct Register {
        text table, key, value;
        ref last;
        Register(Server& db, text table, text key, text value)
            : table(table), key(key), value(value), last(db.value<ref>(fmt::format("select max({}) from {}", key, table)))
        {}
        std::string newest(Server& db) const
        {
            return shown(
                db.query(fmt::format("select rtrim(NUMER), {1} from {0} where FLAGA_STANU=0 and {2} > {{}} order by {2} desc limit 1",
                                     table, value, key),
                         last));
        }
    };
    const Register issues{db, "DOKUMENT_MAGAZYNOWY", "ID_DOK_MAGAZYNOWEGO", "WARTOSC_NETTO"},
        invoices{db, "DOKUMENT_HANDLOWY", "ID_DOKUMENTU_HANDLOWEGO", "WARTOSC_BRUTTO"},
        orders{db, "ZAMOWIENIE", "ID_ZAMOWIENIA", "WARTOSC_BRUTTO"};
};

struct Worker {
    text name;
    const Rights& rights;
};
const Worker seller{"seller", sellers}, keeper{"storeman", storemans}, cashier{"cashier", cashiers}, buyer{"buyer", buyers},
    accountant{"accountant", accountants}, shopkeeper{"shopkeeper", shopkeepers};

// The lists let nobody choose what is open in a form.
enum Picked : byte { neither = 0, article = 1, contractor = 2, both = 3 };

const struct Road {
    text name;
    void (Shop::*walk)();
    Picked picks;
    std::vector<Worker> workers;
    text outcome;
} roads[] = {
    {"issue", &Shop::issue, both, {keeper, seller}, "30|WZ 0053/24/MG|2400||"},
    {"issue by index", &Shop::issueByIndex, contractor, {keeper, seller}, "30|WZ 0053/24/MG|2400||"},
    {"invoice of an issue", &Shop::invoiceOfIssue, neither, {seller}, "145|WZ 0053/24/MG|100|FV 0015/24|123|"},
    {"invoice", &Shop::invoice, both, {seller}, "30|WZ 0053/24/MG|2400|FV 0015/24|2952|"},
    {"order", &Shop::order, both, {seller}, "150|||ZO 0005/24/MG|2952"},
    {"invoice of an order", &Shop::invoiceOfOrder, neither, {seller}, "30|WZ 0053/24/MG|2400|FV 0015/24|2952|ZO 0005/24/MG|2952"},
    {"issue of an order", &Shop::issueOfOrder, neither, {keeper}, "30|WZ 0053/24/MG|2400||ZO 0005/24/MG|2952"},
    {"delivery", &Shop::delivery, both, {keeper, buyer}, "180|PZ 0022/24/MG|420||"},
    {"delivery with its invoice", &Shop::deliveryWithInvoice, both, {buyer}, "180|PZ 0022/24/MG|450|FZ 0006/24|553.5|"},
    {"transfer", &Shop::transfer, article, {keeper}, "110|MP 0006/24/SK|480||"},
    {"correction", &Shop::correction, neither, {accountant}, "142|WZk 0002/24/MG|-40|FVk 0001/24|-49.2|"},
    {"correction of a price", &Shop::correctionOfPrice, neither, {accountant}, "140|WZk 0002/24/MG|-20|FVk 0001/24|-24.6|"},
    {"correction of a purchase", &Shop::correctionOfPurchase, neither, {accountant}, "158|PZk 0001/24/MG|-40|FZk 0001/24|-49.2|"},
    {"mended correction", &Shop::mendedCorrection, neither, {accountant}, "143|WZk 0002/24/MG|-60|FVk 0001/24|-73.8|"},
    {"return", &Shop::returnToWarehouse, neither, {keeper}, "147|WZk 0002/24/MG|-40||"},
    {"till", &Shop::till, neither, {cashier}, "149|WZ 0053/24/MG|20|PR 0001/24|24.6|"},
    {"invoice for a receipt", &Shop::invoiceForReceipt, contractor, {cashier, seller}, "140|FN 0001/24|200|FN 0001/24|246|"},
    {"issue at a typed price", &Shop::issueAtTypedPrice, both, {shopkeeper}, "30|WZ 0053/24/MG|2640||"},
};

// At work in another program, where he has changed something in a form and not saved it yet.
class Colleague {
public:
    explicit Colleague(const std::string& file) : db(file) {}
    void nothing() {}
    void article()
    {
        const UnsavedForm form = open("ARTYKUL", cement);
        db.execute("update CENA_ARTYKULU set CENA_NETTO=2, CENA_BRUTTO=2.46 where ID_ARTYKULU={}", cement);
        db.execute("update KOD_KRESKOWY set KOD_KRESKOWY='590' where KOD_KRESKOWY={}", cementBarcode);
        db.execute("insert into JEDNOSTKA (ID_FIRMY, ID_ARTYKULU, SKROT, PRZELICZNIK) values ({}, {}, 'pal', 40)", company, cement);
    }
    void customer() { listPrice(sample::customer); }
    void otherCustomer() { listPrice(regularCustomer); }
    void supplier() { listPrice(sample::supplier); }
    void goods()
    {
        Clerk clerk(db);
        clerk.add(clerk.open(type::WZ, {.user = storeman}), {cement, 5});
    }
    void invoice()
    {
        InvoiceClerk clerk(db);
        clerk.add(clerk.open({.user = storeman}), {cement, 5});
    }
private:
    UnsavedForm open(text table, ref row)
    {
        db.call(same(table, "ARTYKUL") ? "HX_KartotekaSemaforUstaw" : "HXW_KartotekaSemaforUstaw", table, row, storeman, 2);
        return {table, row};
    }
    void listPrice(ref contractor)
    {
        const UnsavedForm form = open("KONTRAHENT", contractor);
        db.execute(
            "insert into CENNIK_KONTRAHENTA (ID_KONTRAHENTA, ID_ARTYKULU, TRYB, CENA_NETTO, CENA_BRUTTO) values ({}, {}, 2, 2, 2.46)",
            contractor, cement);
    }
    Server db;
};

struct Open {
    text name;
    void (Colleague::*open)();
    Picked held = neither;
    bool oneWarehouse = false;  // by rights for that alone
    friend std::ostream& operator<<(std::ostream& out, const Open& one) { return out << one.name; }
};
std::string nameOf(const testing::TestParamInfo<Open>& info) { return std::string(info.param.name); }

class Everyday : public testing::TestWithParam<Open> {};

TEST_P(Everyday, RoadsEndWithoutABoxThatTheyDoNotNeed)
{
    for (const Road& road : roads)
        for (const Worker& worker : road.workers) {
            if (road.picks & GetParam().held) continue;
            SCOPED_TRACE(fmt::format("{}, by a {}", road.name, worker.name));
            Shop shop;
            Colleague colleague(shop.desk.company.file());
            (colleague.*GetParam().open)();
            shop.loginWithOnly(worker.rights);
            if (GetParam().oneWarehouse) shop.keepToOneWarehouse();
            std::string stopped;
            try {
                (shop.*road.walk)();
                stopped = shop.desk.question();
            } catch (const std::exception& inTheWay) {
                stopped = inTheWay.what();
                stopped = stopped.substr(0, stopped.find("window \"")) + stopped.substr(std::min(stopped.size(), stopped.rfind('\n')));
            }
            EXPECT_EQ(stopped, "");
            EXPECT_EQ(shop.outcome(), road.outcome);
            shop.leave();
        }
}

TEST(EverydayCode, StopsTheSaveOnceWhenItsGoodsDidNotCome)
{
    for (const Road& road : roads) {
        if (!std::ranges::count(std::array<text, 4>{"issue", "invoice", "order", "till"}, road.name)) continue;
        SCOPED_TRACE(road.name);
        Shop shop;
        shop.mistypesCodes = true;
        (shop.*road.walk)();
        EXPECT_EQ(shop.outcome(), road.outcome);
    }
}

INSTANTIATE_TEST_SUITE_P(
    WhileAColleagueChanges, Everyday,
    testing::Values(Open{"Nothing", &Colleague::nothing}, Open{"NothingInTheOnlyWarehouse", &Colleague::nothing, neither, true},
                    Open{"TheArticle", &Colleague::article, article}, Open{"TheCustomer", &Colleague::customer, contractor},
                    Open{"TheSupplier", &Colleague::supplier, contractor}, Open{"AnotherCustomer", &Colleague::otherCustomer},
                    Open{"AnIssueOfTheSameGoods", &Colleague::goods}, Open{"AnInvoiceOfThem", &Colleague::invoice}),
    nameOf);

}
