// The sample company: what it holds, and the clerk who makes its documents.
#pragma once
#include "platform/engine/server.hpp"

// Fills an empty database: a builders' merchant with the documents of the three months before TODAY().
void makeSampleCompany(Server&);

namespace sample {
inline constexpr ref company = 1, till = 1;
inline constexpr ref mainWarehouse = 1, secondWarehouse = 2, thirdWarehouse = 3;  // MG, SK, BU; the third has no articles
// Logins "admin", "magazynier" and "gosc", without passwords. The storeman may add, change, correct and print warehouse documents of
// the main warehouse, but deletes none and sees no purchase prices; the guest has no rights.
inline constexpr ref administrator = 5204718, storeman = 2, guest = 3;
inline constexpr ref administratorEmployee = 1, storemanEmployee = 2;

// Types of warehouse documents and orders, numbered "PZ 0001/24/MG".
namespace type {
inline constexpr ref PZ = 1, WZ = 2, MW = 3, MP = 4, RO = 5, PW = 6, RW = 7, SU = 8, ZU = 9, ZO = 10, ZD = 11;
}

inline constexpr ref retail = 1;           // "Sprzedaż detaliczna"
inline constexpr ref customer = 2;         // "Budomex": no discount, no limit; has a contact, an open order and an unpaid invoice
inline constexpr ref supplier = 3;         // "Cementownia Odra"
inline constexpr ref regularCustomer = 4;  // "Dom i Ogród": 5 % discount, price group "Hurt", a limit, a default delivery place
inline constexpr ref blockedCustomer = 5;  // "Rembud": no warehouse turnover

// Articles of the main warehouse, VAT 23. No sample document or order but those told here moves or reserves them.
inline constexpr ref cement = 1;       // "Cement portlandzki 25 kg", szt; 100 at 12.00, later 50 at 14.00; sells at 20.00
inline constexpr ref screws = 2;       // "Wkręt do drewna 4x40", szt and op = 100; 5000 at 0.10; sells at 0.20
inline constexpr ref cable = 3;        // "Przewód YDY 3x1,5", m, divisible; 500 at 2.00; sells at 3.50
inline constexpr ref paint = 4;        // "Farba akrylowa biała 10 l"; 40 at 60.00; sells at 100.00; substitute `soldOut`
inline constexpr ref soldOut = 5;      // "Farba lateksowa biała 10 l"; no stock; bought at 80.00, sells at 130.00
inline constexpr ref transport = 6;    // "Transport", a service; sells at 150.00
inline constexpr ref pallet = 7;       // "Paleta EUR", packaging; 60 at 30.00; deposit 40.00; invoiced as `palletGoods`
inline constexpr ref palletGoods = 8;  // "Paleta EUR (sprzedaż)"; no stock
inline constexpr ref bricks = 9;       // "Cegła pełna", szt; 4000 at 1.00; sells at 1.60; one `pallet` to 400
inline constexpr text cementBarcode = "5901234000017", screwsBarcode = "5901234000024", screwsBoxBarcode = "5901234100014";
inline constexpr ref retailPrice = 1, wholesalePrice = 2;  // price columns; the first is every article's default

// One position. The quantity is in storage units; a price of 0 is the article's purchase or sale price. Prices are net.
struct Line {
    ref article;
    decimal quantity = 1;
    decimal price = 0;
};
// What is left out follows from the type: the supplier or the customer, today.
struct Header {
    ref contractor;
    date day;
    ref warehouse = mainWarehouse;
    ref target = secondWarehouse;  // of a transfer
    ref user = administrator;
    bool deferred = false;  // the transfer's receipt waits for its warehouse
};

// Work through the real procedures, as the windows call them, whoever has logged in. A refusal is thrown on.
class Clerk {
public:
    explicit Clerk(Server& server) : db(server) {}
    Server& db;
    ref worksAs = administrator;  // whose rights hold

    ref receipt(const std::vector<Line>& lines, const Header& header = {}) { return document(type::PZ, lines, header); }
    ref issue(const std::vector<Line>& lines, const Header& header = {}) { return document(type::WZ, lines, header); }
    ref transfer(const std::vector<Line>& lines, const Header& header = {}) { return document(type::MW, lines, header); }
    ref document(ref type, const std::vector<Line>&, const Header& = {});  // approved; on an RO a negative quantity comes back

    // The same step by step.
    ref open(ref type, const Header& = {});
    ref add(ref document, const Line&, ref delivery = 0);  // answers the position
    void setQuantity(ref position, decimal quantity);      // 0 deletes it
    void change(ref document, ref user = administrator);
    void approve(ref document, bool deferred = false);    // a new document or a change
    void cancel(ref document);                            // the same
    void remove(ref document, ref user = administrator);  // an approved one

    ref article(text name, text kind = "Towar", ref warehouse = mainWarehouse);  // szt, VAT 23, bought at 10.00, sells at 15.00
    ref contractor(text name);
    ref order(const std::vector<Line>&, ref contractor = customer);  // a customer's, reserved; from `supplier` a supplier's

    decimal stock(ref article);
    decimal available(ref article);
    std::string number(ref document);
    std::vector<ref> positions(ref document);
};
}
