// Among deliveries and between warehouses: rules of issue that change, chosen and dated deliveries, other units, transfers there and back
// whose halves are changed or deleted alone.
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/orders/calls.hpp"
#include "platform/sample/company.hpp"
#include "platform/testing/random/work.hpp"

namespace random_work {
namespace {
using namespace sample;

class StoreWork final : public Work {
public:
    using Work::Work;
    bool step() override
    {
        return attempt([&] {
            try {
                db.atomic([&] { act(); });
            } catch (const Done&) {}  // tells what it did
        });
    }
private:
    decimal someQuantity() { return decimal(1 + roll(90)) / 10; }
    date someDay() { return TODAY() - int(roll(4)); }
    ref someWarehouse() { return roll(2) ? mainWarehouse : secondWarehouse; }
    // The other warehouse has them only after a transfer.
    ref someArticle(ref warehouse)
    {
        const ref article =
            any("select t.ID_ARTYKULU from ARTYKUL a join ARTYKUL t on t.INDEKS_KATALOGOWY = a.INDEKS_KATALOGOWY and t.ID_MAGAZYNU = {}"
                " where a.ID_ARTYKULU in ({}, {})",
                warehouse, cement, paint);
        return article ? article : throw Refusal("Nie ma artykułu w magazynie!");
    }
    ref anyDocument(const std::string& only)
    {
        return any("select ID_DOK_MAGAZYNOWEGO from DOKUMENT_MAGAZYNOWY where FLAGA_STANU = EditState::atRest and DATA >= {} and " + only,
                   TODAY() - 4);
    }

    void act()
    {
        switch (roll(19)) {
        case 0: return changeRule();
        case 1: return changeSetting();
        case 2:
        case 3: return receive();
        case 4:
        case 5: return issueFromDelivery();
        case 6: return issueAtRandom();
        case 7:
        case 8:
        case 9: return send();
        case 10: return change(anyDocument("RODZAJ_DOKUMENTU in ('MW', 'MP')"));
        case 11: return clerk.remove(anyDocument("RODZAJ_DOKUMENTU in ('MW', 'MP')"), user);
        case 12:
            return void(
                db.call("HX_ZatwierdzOdlozonyMP", company, anyDocument("TRYBREJESTRACJI = Registration::deferred"), user, 0, someDay(), 1));
        case 13: return copyOrder();
        case 14: return correct();
        case 15: return issueFromBatch();
        case 16:
        case 17: return change(anyDocument("RODZAJ_DOKUMENTU in ('PZ', 'WZ') and ID_DOKUMENTU_HANDLOWEGO is null"));
        default: return void(db.call("HX_PrzeliczRozchodyWcenachZakupu", 0, anyDocument("PRZYCHOD = 1"), user));
        }
    }

    void changeRule()
    {
        const std::array rules{"DOMYSLNIE", "FIFO", "LIFO", "DWFIFO", "DWLIFO"};
        db.execute("update ARTYKUL set ZASADA_ZDEJMOWANIA_ZE_STANU = {}, WYMUSZAJ_DOSTAWY = {} where ID_ARTYKULU = {}", rules[roll(5)],
                   roll(4) == 0, someArticle(someWarehouse()));
    }
    void changeSetting()
    {
        db.execute("insert or replace into PARAMETR_KONFIGURACJI (ZAKRES, ID_FIRMY, ID_UZYTKOWNIKA, KLUCZ, WARTOSC)"
                   " values ('s', {}, 0, 'DataZakSprzDostawa', {})",
                   company, roll(3) ? "Ostrzegaj" : "Blokuj");
    }

    // Now and then in boxes.
    void receive()
    {
        const ref warehouse = someWarehouse();
        const ref receipt = clerk.open(type::PZ, {.day = someDay(), .warehouse = warehouse, .user = user});
        const ref position = clerk.add(receipt, {someArticle(warehouse), someQuantity(), decimal(1 + roll(9000)) / 100});
        updateRow(
            db, "POZYCJA_DOKUMENTU_MAGAZYNOWEGO", position,
            {{"DATA_WAZNOSCI", date(roll(2) ? 0 : TODAY() + int(roll(50)))}, {"NR_SERII", roll(2) ? "" : "S" + std::to_string(roll(3))}});
        if (roll(3) == 0)
            updateRow(db, "POZYCJA_DOKUMENTU_MAGAZYNOWEGO", position, {{"JEDNOSTKA", "op"}, {"PRZELICZNIK", decimal(1 + roll(30)) / 3}});
        clerk.approve(receipt, false);
    }

    void issueFromDelivery()
    {
        const ref delivery = any("select ID_POZ_DOK_MAG from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where POZ_PRZYCHODU_OK = 1"
                                 " and ILOSC > WYDANO + ZAREZERWOWANO and DATA >= {}",
                                 TODAY() - 4);
        if (!delivery) return;
        const auto [article, warehouse] = db.select<ref, ref>("select a.ID_ARTYKULU, a.ID_MAGAZYNU from POZYCJA_DOKUMENTU_MAGAZYNOWEGO p"
                                                              " join ARTYKUL a using (ID_ARTYKULU) where ID_POZ_DOK_MAG = {}",
                                                              delivery)
                                              .at(0);
        const ref issue = clerk.open(roll(2) ? type::WZ : type::RW, {.day = someDay(), .warehouse = warehouse, .user = user});
        const ref position = clerk.add(issue, {article, someQuantity()}, delivery);
        if (roll(3) == 0) clerk.setQuantity(position, someQuantity());
        clerk.approve(issue);
    }

    void issueFromBatch()
    {
        const ref warehouse = someWarehouse();
        const auto found =
            db.select<ref, ref>("select id_artykulu, id_pozycji from dbo.HX_FuncPodajDostaweDoRozchodu({}, 0, 'Nr serii', {})", warehouse,
                                "S" + std::to_string(roll(3)));
        if (found.empty()) return;
        const auto& [article, delivery] = found[0];
        const ref issue = clerk.open(roll(2) ? type::WZ : type::MW, {.day = someDay(),
                                                                     .warehouse = warehouse,
                                                                     .target = warehouse == mainWarehouse ? secondWarehouse : mainWarehouse,
                                                                     .user = user});
        clerk.add(issue, {article, someQuantity()}, delivery);
        clerk.approve(issue, roll(3) == 0);
    }

    void issueAtRandom()
    {
        const ref warehouse = someWarehouse();
        clerk.issue({{someArticle(warehouse), someQuantity()}}, {.day = someDay(), .warehouse = warehouse, .user = user});
    }

    void send()
    {
        const ref from = someWarehouse(), to = from == mainWarehouse ? secondWarehouse : mainWarehouse;
        const bool deferred = roll(3) == 0;
        const ref transfer = clerk.open(type::MW, {.day = someDay(), .warehouse = from, .target = to, .user = user, .deferred = deferred});
        for (int lines = 0; lines < 2; ++lines) {
            const ref position = clerk.add(transfer, {someArticle(from), someQuantity()});
            if (roll(2)) db.call("HX_PowiazKodEgzRozch", 1, position, someCode());
        }
        clerk.approve(transfer, deferred);
    }

    std::string someCode() { return "T" + std::to_string(roll(500)); }
    // As the window of codes does it in a pending change.
    void mendGoods(ref document)
    {
        const ref position = any("select ID_POZ_DOK_MAG from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_DOK_MAGAZYNOWEGO = {}", document);
        if (!position) return;
        const ref code =
            any("select ID_KODU from KOD_EGZEMPLARZA where ID_POZYCJI_DOK_MAG = {} and FLAGA_STANU = EditState::atRest", position);
        switch (roll(4)) {
        case 0: return updateRow(db, "POZYCJA_DOKUMENTU_MAGAZYNOWEGO", position, {{"NR_SERII", "S" + std::to_string(roll(3))}});
        case 1: return void(db.call("HX_PowiazKodEgzRozch", 1, position, someCode()));
        case 2: return void(db.execute("update KOD_EGZEMPLARZA set FLAGA_STANU = KodEgzemplarza::deleted where ID_KODU = {}", code));
        default:
            db.execute(
                "update KOD_EGZEMPLARZA set FLAGA_STANU = EditState::changed, KOD_POPRZEDNI = KOD_EGZEMPLARZA, KOD_EGZEMPLARZA = {} where"
                " ID_KODU = {}",
                "Z" + std::to_string(code), code);
        }
    }

    void changeQuantity(ref document)
    {
        const ref position = any("select ID_POZ_DOK_MAG from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_DOK_MAGAZYNOWEGO = {}", document);
        if (position) clerk.setQuantity(position, roll(4) ? someQuantity() : 0);
    }

    void change(ref document)
    {
        clerk.change(document, user);
        if (roll(2)) changeQuantity(document);
        if (roll(2)) mendGoods(document);
        if (roll(5) == 0) return clerk.cancel(document);
        if (roll(3) == 0) updateRow(db, "DOKUMENT_MAGAZYNOWY", document, {{"DATA", someDay()}});
        clerk.approve(document);
    }

    void copyOrder()
    {
        const ref order = any("select ID_ZAMOWIENIA from ZAMOWIENIE where ID_MAGAZYNU = {} and FLAGA_STANU = EditState::atRest and"
                              " TYP = Zamowienie::fromCustomer",
                              mainWarehouse);
        db.run(call(WU_KopiujZamowieniaDoMagazynu{
            .company = company, .target = secondWarehouse, .warehouse = mainWarehouse, .user = user, .order = order, .numbering = 2}));
    }

    void correct()
    {
        const ref correction = fromValue<ref>(
            db.call("HX_DodajKorekteDokMag", anyDocument("RODZAJ_DOKUMENTU in ('WZ', 'PZ')"), TODAY(), user, 0).rows.at(0).at(0));
        changeQuantity(correction);
        db.call("HX_ZatwierdzKorekteDokMag", correction, TODAY(), "", "", user);
    }
};
const Subject registered{"stores", make<StoreWork>};
}
}
