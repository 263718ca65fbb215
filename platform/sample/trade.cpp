// Three months of trade. The dice are always the same, so every sample company of a day is alike.
#include "platform/procedures/warehouse/documents.hpp"
#include "platform/sample/invoices.hpp"
#include "platform/sample/making.hpp"
#include <algorithm>
#include <random>

namespace sample {
namespace {
constexpr int daysOfTrade = 90;

class Trade {
public:
    explicit Trade(Server& db)
        : db(db), clerk(db), goods(readIds(db, "select ID_ARTYKULU from ARTYKUL where RODZAJ = 'Towar' and ID_ARTYKULU >= {} order by 1",
                                           firstOrdinaryArticle)),
          buyers(readIds(db, "select ID_KONTRAHENTA from KONTRAHENT where ODBIORCA = 1 and ZABLOKOWANY = 0 order by 1")),
          sellers(readIds(db, "select ID_KONTRAHENTA from KONTRAHENT where DOSTAWCA = 1 and ID_KONTRAHENTA <> {} order by 1", supplier))
    {}

    void run()
    {
        const date first = TODAY() - daysOfTrade;
        clerk.receipt({{cement, 100, 12}, {screws, 5000}, {cable, 500}, {paint, 40}, {pallet, 60}, {bricks, 4000}}, {.day = first});
        for (ref seller : sellers) buy(seller, first, 1);
        for (int days = 1; days < daysOfTrade; ++days) work(first + days, days);
        takeBackGoods();
        takeOrders();
        receiveShopOrders();
        InvoiceClerk(db).prepayment(freeAdvance, {.contractor = regularCustomer, .day = TODAY() - 3, .paymentForm = "przelew"});
    }
private:
    std::size_t roll(std::size_t sides) { return dice() % sides; }

    // Cheap things go by the hundred.
    decimal lotOf(ref article)
    {
        auto price = db.value<decimal>("select CENA_ZAKUPU_NETTO from ARTYKUL where ID_ARTYKULU = {}", article);
        return price < 1 ? 100 : price < 10 ? 10 : price < 40 ? 4 : 1;
    }

    std::vector<Line> basket(std::size_t size)
    {
        std::vector<Line> lines;
        while (lines.size() < size) {
            ref article = goods[roll(goods.size())];
            decimal quantity = std::min(clerk.available(article), lotOf(article) * decimal(1 + roll(6)));
            if (quantity > 0 && std::ranges::find(lines, article, &Line::article) == lines.end()) lines.push_back({article, quantity});
        }
        return lines;
    }

    // One in `oneIn` of the supplier's articles; a few are never bought.
    ref buy(ref seller, date day, std::size_t oneIn)
    {
        std::vector<Line> lines;
        for (ref article : readIds(db,
                                   "select ID_ARTYKULU from ARTYKUL where ID_MAGAZYNU = {} and ID_DOSTAWCY_PREFEROWANEGO = {}"
                                   " and ID_ARTYKULU >= {} order by 1",
                                   mainWarehouse, seller, firstOrdinaryArticle))
            if (article % 23 != 0 && roll(oneIn) == 0) lines.push_back({article, lotOf(article) * decimal(5 + roll(16))});
        return lines.empty() ? ref() : clerk.receipt(lines, {seller, day});
    }

    void work(date day, int passed)
    {
        constexpr int sunday = 0, cementDay = 60, lastTransfer = 85;
        if (passed == cementDay) clerk.receipt({{cement, 50, 14}}, {.day = day});
        if (passed % 17 == 0) clerk.transfer(basket(6), {.day = day, .deferred = passed == lastTransfer});
        if (passed % 40 == 0) clerk.document(type::RW, basket(2), {.contractor = retail, .day = day});
        if (passed % 35 == 0) sellService(day);
        if (passed == cementDay + 1) lendCrates(day);
        if (passed == cementDay + 2) invoice(clerk.issue(basket(3), {customer, day}), false);
        if (passed % 8 == 0)
            if (ref receipt = buy(sellers[roll(sellers.size() - 1)], day, 4); receipt && passed % 16 == 0)
                invoice(receipt, passed < cementDay);
        if (day % 7 == sunday || passed % 3 == 0) return;
        ref issue = clerk.issue(basket(1 + roll(5)),
                                {.contractor = buyers[roll(buyers.size())], .day = day, .user = passed % 2 ? storeman : administrator});
        if (passed % 4 == 0) invoice(issue, passed < cementDay);
        if (passed % 29 == 0)
            updateRow(db, "DOKUMENT_MAGAZYNOWY", issue,
                      {{"ID_ETYKIETY", passed % 2 ? toExplain : urgent}, {"UWAGI", "Dostawa na budowę do 10:00."}});
    }

    void sellService(date day)
    {
        ref service = db.value<ref>("select max(ID_ARTYKULU) from ARTYKUL where RODZAJ = 'Usługa'");
        clerk.document(type::SU, {{service, 8}}, {buyers[roll(buyers.size())], day});
    }

    void lendCrates(date day)
    {
        ref crate = db.value<ref>("select min(ID_ARTYKULU) from ARTYKUL where RODZAJ = 'Opakowanie' and ID_ARTYKULU <> {}", pallet);
        clerk.document(type::PW, {{crate, 40}}, {retail, day});
        clerk.document(type::RO, {{crate, 6}}, {buyers.back(), day});
    }

    void invoice(ref document, bool paid)
    {
        const warehouse::Document d = warehouse::readDocument(db, document);
        InvoiceClerk(db).invoiceOf({document}, {.type = d.ROZCHOD ? type::FV : type::FZ,
                                                .contractor = d.ID_KONTRAHENTA,
                                                .day = d.DATA,
                                                .paymentForm = paid ? "gotówka" : "przelew"});
    }

    void takeBackGoods()
    {
        ref issue = db.value<ref>("select max(ID_DOK_MAGAZYNOWEGO) from DOKUMENT_MAGAZYNOWY where ID_TYPU = {} and DATA < {}"
                                  " and ID_DOKUMENTU_HANDLOWEGO is null",
                                  type::WZ, TODAY() - 7);
        const date day = warehouse::readDocument(db, issue).DATA + 1;
        ref correction = db.value<ref>("call HX_DodajKorekteDokMag({}, {}, {}, {})", issue, day, storeman, storemanEmployee);
        clerk.setQuantity(clerk.positions(correction).at(0), 0);
        db.call("HX_ZatwierdzKorekteDokMag", correction, day, "", "Zwrot towaru zamówionego omyłkowo.", storeman);
    }

    void takeOrders()
    {
        int age = 12;
        for (ref contractor : {buyers[7], supplier, customer, regularCustomer, buyers[12]}) {
            ref order = clerk.order(basket(3), contractor);
            db.execute("update ZAMOWIENIE set DATA = DATA - {}, DATA_REALIZACJI = DATA_REALIZACJI - {} where ID_ZAMOWIENIA = {}", age, age,
                       order);
            db.execute("update ZAMOWIENIE set (FORMA_PLATNOSCI, DNI_PLATNOSCI) = (select k.FORMA_PLATNOSCI,"
                       " iif(ZAMOWIENIE.TYP = Zamowienie::fromCustomer, TERMIN_NALEZNOSCI,"
                       " TERMIN_ZOBOWIAZAN) from KONTRAHENT k where k.ID_KONTRAHENTA = {}) where ID_ZAMOWIENIA = {}",
                       contractor, order);
            age -= 3;
        }
    }

    void receiveShopOrders()
    {
        for (std::size_t nth = 1; nth <= 3; ++nth) {
            const ref order = insertRow(db, "INT_ZAMOWIENIE",
                                        {{"ID_FIRMY", company},
                                         {"ID_MAGAZYNU", mainWarehouse},
                                         {"ID_KONTRAHENTA", buyers[4 + nth]},
                                         {"NUMER", "WWW/" + std::to_string(1040 + nth)},
                                         {"DATA", TODAY() + int(nth) - 3},
                                         {"UWAGI", nth == 1 ? "Proszę o telefon przed dostawą." : ""}});
            db.execute(
                "insert into INT_POZYCJA_ZAMOWIENIA (ID_ZAMOWIENIA, ID_ARTYKULU, ILOSC, JEDNOSTKA, CENA_NETTO, CENA_BRUTTO, KOD_VAT)"
                " select {}, a.ID_ARTYKULU, {}, j.SKROT, c.CENA_NETTO, c.CENA_BRUTTO, a.VAT_SPRZEDAZY from ARTYKUL a"
                " join JEDNOSTKA j on j.ID_JEDNOSTKI = a.ID_JEDNOSTKI"
                " join CENA_ARTYKULU c on c.ID_ARTYKULU = a.ID_ARTYKULU and c.ID_CENY = a.ID_CENY_DOM where a.ID_ARTYKULU in ({}, {})",
                order, 2 * nth, goods[nth], goods[nth + 10]);
        }
        db.execute("update INT_ZAMOWIENIE as z set (WARTOSC_NETTO, WARTOSC_BRUTTO) = (select round(total(WARTOSC_NETTO), 2),"
                   " round(total(WARTOSC_BRUTTO), 2) from INT_POZYCJA_ZAMOWIENIA_V where ID_ZAMOWIENIA = z.ID_ZAMOWIENIA)");
    }

    Server& db;
    Clerk clerk;
    std::mt19937 dice;
    std::vector<ref> goods, buyers, sellers;
};
}

void makeDocuments(Server& db) { Trade(db).run(); }
}
