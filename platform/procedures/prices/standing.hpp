// The prices that stand right after a delivery: after the latest one they are the article's own, else those that the next delivery has found.
// So a purchase is mended, dated otherwise or deleted in one way, whatever has come after it.
#pragma once
#include "platform/procedures/prices/saleprices.hpp"
#include "platform/tables/cena_dostawy.hpp"
#include "platform/tables/cena_sprzed_dostawy.hpp"
#include <array>

namespace prices {
struct Purchase {
    Amount base, inCurrency;
    std::array<decimal, 4> sides() const { return {base.net, base.gross, inCurrency.net, inCurrency.gross}; }
};

struct Priced : Group {
    COLUMN(ref,        ID_ARTYKULU);
    COLUMN(ref,        ID_KATEGORII);
    COLUMN(ref,        ID_MAGAZYNU);
    COLUMN(Text<3>,    VAT_SPRZEDAZY);
    COLUMN(byte,       MARZOWY);
    COLUMN(Text<3>,    SYM_WAL);
    COLUMN(Decimal<4>, CENA_ZAKUPU_NETTO);
    COLUMN(Decimal<4>, CENA_ZAKUPU_BRUTTO);
    COLUMN(Decimal<4>, C_ZAKUPU_NETTO_WAL);
    COLUMN(Decimal<4>, C_ZAKUPU_BRUTTO_WAL);
};

// A sale price that a delivery has moved, or found to agree with it.
struct MovedPrice : CenaSprzedDostawy {
    bool stands(const CenaArtykulu& now) const { return PO_DOSTAWIE_NETTO == now.CENA_NETTO && PO_DOSTAWIE_BRUTTO == now.CENA_BRUTTO; }
    CenaArtykulu asFound(CenaArtykulu now) const;
    void swapSides();  // what it was before, and what the delivery has made of it
};
std::vector<MovedPrice> movedBy(Server&, const CenaDostawy&);
bool isOfDelivery(Server&, const CenaArtykulu&);  // one has made it what it is
void remember(Server&, const CenaDostawy&, const CenaArtykulu& found, const CenaArtykulu& made);

Purchase foundBy(const CenaDostawy&);
void setFound(CenaDostawy&, const Purchase&);
void store(Server&, const CenaDostawy&);

class Standing {
public:
    Standing(Server&, ref article);  // after its latest delivery
    Standing(Server&, const CenaDostawy&);
    Priced article;
    Purchase purchase;
    std::vector<CenaArtykulu> sales;  // those that deliveries may change

    void set(const Purchase&, date day);
    void set(const std::vector<CenaArtykulu>&);
    void takeOver(const CenaDostawy& gone);  // the next delivery has found what this one did, where it has no word of its own
private:
    Server& db;
    ref next;
};
}
