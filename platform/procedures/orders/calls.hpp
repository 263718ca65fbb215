// The long calls about orders. Quantities are in storage units, prices for one `unit`.
#pragma once
#include "platform/engine/server.hpp"
#include "platform/tables/pozycja_zamowienia.hpp"
#include "platform/tables/zamowienie.hpp"

// Orders pass a discount as its size and this sign; documents have it the other way round.
inline constexpr int32 orderDiscountSign(decimal discount) { return discount < 0 ? 2 : 0; }
inline decimal orderDiscount(decimal size, int32 sign) { return sign == 2 ? -std::fabs(size) : std::fabs(size); }

// Answers the id of a new header, open for the user.
struct WU_DodajZamowienie : Group {
    static constexpr auto procedure = "WU_DodajZamowienie";
    COLUMN(ref,     company);
    COLUMN(ref,     contractor);
    COLUMN(ref,     warehouse);
    COLUMN(int32,   side);
    COLUMN(date,    day);
    COLUMN(ref,     user);
    COLUMN(int32,   registration);
    COLUMN(Text<6>, basis);
};

// Stores the header, numbers the order and ends its edit. With numbering mode 0 the order's type says how it is numbered.
struct WU_ZatwierdzZamowienie : Group {
    static constexpr auto procedure = "WU_ZatwierdzZamowienie";
    COLUMN(ref,        order);
    COLUMN(ref,        contractor);
    COLUMN(ref,        type);
    COLUMN(Text<30>,   number);
    COLUMN(Text<50>,   format);
    COLUMN(int32,      perWarehouse);
    COLUMN(int32,      numberingMode);
    COLUMN(int32,      restart);
    COLUMN(int32,      figure);
    COLUMN(ref,        company);
    COLUMN(ref,        warehouse);
    COLUMN(date,       day);
    COLUMN(date,       due);
    COLUMN(decimal,    advances);
    COLUMN(int32,      priority);
    COLUMN(int32,      reserving);
    COLUMN(Text<30>,   contractorsNumber);
    COLUMN(int32,      side);
    COLUMN(ref,        employee);
    COLUMN(decimal,    rate);
    COLUMN(date,       rateDay);
    COLUMN(Text<3>,    currency);
    COLUMN(bool,       inCurrency);
    COLUMN(int32,      state);
    COLUMN(int32,      registration);
    COLUMN(decimal,    discount);
    COLUMN(int32,      discountSign);
    COLUMN(Text<1000>, remarks);
    COLUMN(ref,        account, "optional");
    COLUMN(Text<1000>, information, "optional");
    COLUMN(Text<101>,  orderingPerson, "optional");
    COLUMN(ref,        contact, "optional");
    COLUMN(Text<50>,   paymentForm, "optional");
    COLUMN(int32,      paymentDays, "optional");
    COLUMN(int32,      preferredDocument, "optional default 99");  // 99: these seven were left out, and stay as stored
};
// All but the type and the numbering, from a header such as ZAM.
WU_ZatwierdzZamowienie approvalOf(const Zamowienie&);

// The header as it stands in the form, stored or not yet. Answers it with what follows from another contractor or day (header.hpp).
struct WU_ZmienNaglowekZamowienia : Group {
    static constexpr auto procedure = "WU_ZmienNaglowekZamowienia";
    COLUMN(ref,        formerContractor);  // these two count while there is no row
    COLUMN(date,       formerDay);
    COLUMN(ref,        ID_ZAMOWIENIA);
    COLUMN(byte,       TYP);
    COLUMN(byte,       TRYBREJESTRACJI);
    COLUMN(ref,        ID_KONTRAHENTA);
    COLUMN(date,       DATA);
    COLUMN(date,       DATA_REALIZACJI);
    COLUMN(Text<6>,    OBLICZANIE_WG_CEN);
    COLUMN(Decimal<2>, RABAT_NARZUT);
    COLUMN(byte,       DOK_WAL);
    COLUMN(Text<3>,    SYM_WAL);
    COLUMN(Decimal<8>, PRZELICZNIK_WAL);
    COLUMN(date,       DATA_KURS_WAL);
    COLUMN(int32,      AUTO_REZERWACJA);
    COLUMN(int32,      PRIORYTET_ZAMOWIENIA);
    COLUMN(Text<30>,   NR_ZAMOWIENIA_KLIENTA);
    COLUMN(ref,        ID_PRACOWNIKA);
    COLUMN(ref,        ID_RACHUNKU);
    COLUMN(ref,        ID_KONTAKTU);
    COLUMN(Text<101>,  OSOBA_ZAMAWIAJACA);
    COLUMN(Text<50>,   FORMA_PLATNOSCI);
    COLUMN(int32,      DNI_PLATNOSCI);
    COLUMN(byte,       FAKTURA_DO_ZAMOWIENIA);
    COLUMN(Text<1000>, UWAGI);
    COLUMN(Text<1000>, INFORMACJE_DODATKOWE);
};

// Answers the new position's id, which is the highest of its order.
struct WU_DodajPozycjeZamowienia : Group {
    static constexpr auto procedure = "WU_DodajPozycjeZamowienia";
    COLUMN(ref,       position);
    COLUMN(ref,       order);
    COLUMN(ref,       article);
    COLUMN(Text<3>,   vatCode);
    COLUMN(decimal,   ordered);
    COLUMN(decimal,   realized);  // this and the next are the database's to count
    COLUMN(decimal,   reserved);
    COLUMN(decimal,   toReserve);
    COLUMN(decimal,   net);
    COLUMN(decimal,   gross);
    COLUMN(decimal,   currencyNet);
    COLUMN(decimal,   currencyGross);
    COLUMN(decimal,   factor);
    COLUMN(Text<10>,  unit);
    COLUMN(decimal,   discount);
    COLUMN(Text<500>, description);
    COLUMN(int32,     discountSign);
    COLUMN(int32,     registration);
    COLUMN(ref,       delivery);  // to reserve from first
    COLUMN(ref,       variant);
    COLUMN(Text<1>,   priceSource);
};

struct WU_PoprawPozycjeZamowienia : Group {
    static constexpr auto procedure = "WU_PoprawPozycjeZamowienia";
    COLUMN(ref,       position);
    COLUMN(ref,       order);
    COLUMN(ref,       article);
    COLUMN(Text<3>,   vatCode);
    COLUMN(decimal,   ordered);
    COLUMN(decimal,   realized);
    COLUMN(decimal,   reserved);
    COLUMN(decimal,   toReserve);
    COLUMN(decimal,   net);
    COLUMN(decimal,   gross);
    COLUMN(decimal,   currencyNet);
    COLUMN(decimal,   currencyGross);
    COLUMN(decimal,   factor);
    COLUMN(Text<10>,  unit);
    COLUMN(decimal,   discount);
    COLUMN(Text<500>, description);
    COLUMN(int32,     discountSign);
    COLUMN(ref,       variant);
    COLUMN(Text<1>,   priceSource);
    COLUMN(ref,       delivery, "optional");  // to reserve from in place of the one chosen before; 0 keeps that, below 0 means any
};

// Either call from a position such as POZZ: storing<WU_PoprawPozycjeZamowienia>(POZZ).
template <class Call> Call storing(const PozycjaZamowienia& p)
{
    return {.position = p.ID_POZYCJI_ZAMOWIENIA,
            .order = p.ID_ZAMOWIENIA,
            .article = p.ID_ARTYKULU,
            .vatCode = p.KOD_VAT,
            .ordered = p.ZAMOWIONO,
            .toReserve = p.DO_REZERWACJI,
            .net = p.CENA_NETTO,
            .gross = p.CENA_BRUTTO,
            .currencyNet = p.CENA_NETTO_WAL,
            .currencyGross = p.CENA_BRUTTO_WAL,
            .factor = p.PRZELICZNIK,
            .unit = p.JEDNOSTKA,
            .discount = std::fabs(p.NARZUT),
            .description = p.OPIS,
            .discountSign = orderDiscountSign(p.NARZUT),
            .variant = p.ID_WARIANTU,
            .priceSource = p.ZNACZNIK_CENY};
}

// An approved copy of the order in another warehouse, whose articles are found by catalogue index.
struct WU_KopiujZamowieniaDoMagazynu : Group {
    static constexpr auto procedure = "WU_KopiujZamowieniaDoMagazynu";
    COLUMN(ref,   company);
    COLUMN(ref,   target);
    COLUMN(ref,   warehouse);
    COLUMN(ref,   user);
    COLUMN(ref,   order);
    COLUMN(int32, numbering);  // 1 the same number, 2 the target's next
    COLUMN(bool,  noteSource);
    COLUMN(bool,  copyBarcode);
    COLUMN(bool,  mayNotReserve, "optional");
};
