// From the order list to the form of a new document: the choice of its type, and the lock on the order.
#include "dokument/commercial.hpp"
#include "dokument/order_list/realization/steps.hpp"
#include "dokument/orders.hpp"
#include "dokument/warehouse.hpp"
#include "platform/kadris/browse.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/dokument_handlowy.hpp"
#include "platform/tables/dokument_magazynowy.hpp"
#include "platform/tables/kontrahent.hpp"
#include "platform/tables/typ_dokumentu_handlowego.hpp"
#include "platform/tables/typ_dokumentu_magazynowego.hpp"
#include <fmt/format.h>

namespace realization {
namespace {

constexpr byte suppliersOrder = 1;
constexpr auto heading = "Wybierz rodzaj dokumentu do realizacji zamówienia", systemIcon = "32redchk";
constexpr text typeRefused = "Brak uprawnień na dodawanie dokumentów wybranego typu!";

ref typeSigned(text table, text signature)
{
    return one<ref>("select ID_TYPU from " + std::string(table) + " where ID_FIRMY={} and SYGNATURA={}", GLO::ID_FIRMY, signature);
}
ref usualWarehouseType(bool purchase) { return typeSigned("TYP_DOKUMENTU_MAGAZYNOWEGO", purchase ? "PZ" : "WZ"); }

// Both windows: a list of types, opened on the usual one. Response 1 leaves the chosen one in the buffer.
class TypeChoice : public WINDOWMANAGER {
public:
    TypeChoice(text procedure, text title, FILEMANAGER& types, std::vector<Column> columns, BrowseSetup setup, ref usual)
        : WINDOWMANAGER(procedure, title), Rows(*this, types, std::move(columns), std::move(setup)), usual(usual)
    {
        Rows.emptyText = "Brak rodzajów dokumentów, które wolno dodawać";
        Buttons.Close.caption = "&Anuluj";
        onKey(Key::F5, [this] { Rows.reload(); });
    }
    void Open() override
    {
        WINDOWMANAGER::Open();
        Rows.locate(usual);
    }
protected:
    Label Heading{*this, heading, {.bold = true}};
    Browse Rows;
    ListButtons Buttons{*this, Rows};
private:
    ref usual;
};

class WarehouseTypes final : public TypeChoice {
public:
    WarehouseTypes(bool purchase, text number)
        : TypeChoice("Wybierz_typ_dokumentu_magazynowego_brw", "Realizacja zamówienia " + CLIP(number) + " na dokument magazynowy", TYPDMAG,
                     {{"S", TYPDMAG.SYSTEMOWY, Column::iconOnly},
                      {"Nazwa typu", TYPDMAG.NAZWA, "", 36},
                      {"Sygnatura", TYPDMAG.SYGNATURA},
                      {"Rodzaj", TYPDMAG.RODZAJ},
                      {"Wycena wg cen", TYPDMAG.WYCENA}},
                     {.sorts = {{"wg nazwy", {TYPDMAG.NAZWA}, Locator::Step}},
                      .filter = sqlText("A.ID_FIRMY={} and ", GLO::ID_FIRMY)
                                + (purchase ? "A.RODZAJ in ('Przychód','Zakup usług') and A.SYGNATURA<>'OO'"
                                            : "A.RODZAJ in ('Rozchód','Sprzedaż usług')"),
                      .row = [](Row& row) { row[TYPDMAG.SYSTEMOWY].icon = TYPDMAG.SYSTEMOWY ? systemIcon : ""; }},
                     usualWarehouseType(purchase))
    {
        help("kar_typdok_mag.htm");
        registeredAs("TypDokMag");
        Rows.validate = [] { return POBIERZUPRAWNIENIE("DDokMag", GLO::ID_MAGAZYNU, TYPDMAG.ID_TYPU); };
        layout(column(Heading, Rows, Buttons));
    }
};

class CommercialTypes final : public TypeChoice {
public:
    CommercialTypes(bool purchase, text number, ref usual)
        : TypeChoice("Wybierz_typ_dokumentu_handlowego_brw", "Realizacja zamówienia " + CLIP(number) + " na dokument handlowy", TYPDH,
                     {{"S", TYPDH.SYSTEMOWY, Column::iconOnly},
                      {"Nazwa typu", TYPDH.NAZWA, "", 36},
                      {"Sygnatura", TYPDH.SYGNATURA},
                      {"Wycena wg cen", TYPDH.SUMOWANIE}},
                     {.sorts = {{"wg nazwy", {TYPDH.NAZWA}, Locator::Step}},
                      .filter = sqlText("A.ID_FIRMY={} and A.AKTYWNY=1 and A.TYP_DOKUMENTU={} and A.SYGNATURA not in ('N','DRS','FN','FM')",
                                        GLO::ID_FIRMY, purchase ? "z" : "s"),
                      .row = [](Row& row) { row[TYPDH.SYSTEMOWY].icon = TYPDH.SYSTEMOWY ? systemIcon : ""; },
                      .changed = [this] { offerOptions(); }},
                     usual)
    {
        help("kar_typdok_han.htm");
        Rows.validate = [] { return POBIERZUPRAWNIENIE("DDokHandl", GLO::ID_MAGAZYNU, TYPDH.ID_TYPU); };
        for (Check* option : {&Advance, &Domestic, &Reverse}) option->onKey(Key::Enter, [this] { Buttons.Select.press(); });
        layout(column(Heading, Rows, row(Advance, Domestic, Reverse, stretch()), Buttons));
    }
private:
    void offerOptions()
    {
        const auto& signature = TYPDH.SYGNATURA;
        Advance.hidden = signature != "FV" && signature != "FW" && signature != "FUE";
        Domestic.hidden = signature != "FV" && signature != "FW" && signature != "FZ";
        if (Advance.hidden) RELZAM.FZAL = 0;
        if (Domestic.hidden) RELZAM.FWAL_KRAJOWA = 0;
    }
    Check Advance{*this, "faktura &zaliczkowa", RELZAM.FZAL};
    Check Domestic{*this, "walutowa &krajowa", RELZAM.FWAL_KRAJOWA};
    Check Reverse{*this, "&odwrotny", RELZAM.ODWROTNY};
};

// For the type in TYPDH. An advance invoice is always counted from gross prices.
void offerSameBasis(ref order)
{
    const bool gross = RELZAM.FZAL || same(TYPDH.SUMOWANIE, "Brutto");
    const text wanted = gross ? "Brutto" : "Netto", other = gross ? "Netto" : "Brutto";
    if (!same(FUNCSQL("select OBLICZANIE_WG_CEN from ZAMOWIENIE where ID_ZAMOWIENIA={}", order), other)) return;
    if (confirmed(fmt::format("Wartości na wybranym rodzaju dokumentu {}{} obliczane są wg cen {} zaś w zamówieniu obliczone są wg cen {}. "
                              "Czy przeliczyć ceny na zamówieniu?",
                              CLIP(TYPDH.NAZWA), RELZAM.FZAL ? " (zaliczkowa)" : "", wanted, other)))
        runOrWarn("call WU_ZmienNettoBruttoZamowienia({},{},{})", order, GLO::ID_UZYTKOWNIKA, gross ? 2 : 1);
}

// However the form ends, even by refusing to open, the order is free and the next document starts afresh.
struct Attempt {
    const ref order = RELZAM.ID_ZAM_REALIZ;
    bool locked = false;
    bool lock() { return order <= 0 || (locked = lockOrder(order, false)); }
    void end()
    {
        if (locked) releaseOrder(order);
        RELZAM = {};
    }
};

}
}

void Wybierz_typ_dokumentu_magazynowego_brw(byte orderKind, byte direct, text orderNumber)
{
    using namespace realization;
    const bool purchase = orderKind == suppliersOrder;
    Attempt attempt;
    GLOBALREQUEST = selectRecord;
    const ref type = direct == 1                                                ? usualWarehouseType(purchase)
                     : WarehouseTypes(purchase, orderNumber).Run() == completed ? ref(TYPDMAG.ID_TYPU)
                                                                                : ref();
    if (type && permitted("DDokMag", typeRefused, GLO::ID_MAGAZYNU, type) && attempt.lock()) {
        RELZAM.ID_TYPU_DMH = type;
        RELZAM.WYSTAWDM = 1;
        DOKMAG.clear();
        GLOBALREQUEST = changeRecord;
        POZYCJE_DOKUMENTU_MAGAZYNOWEGO_BRW(FormMode::create);
    }
    attempt.end();
}

void Wybierz_typ_dokumentu_handlowego_brw(byte orderKind, byte direct, text orderNumber)
{
    using namespace realization;
    const bool purchase = orderKind == suppliersOrder;
    Attempt attempt;
    if (!permitted("DDokMag", "Brak uprawnień na dodawanie dokumentów magazynowych!", GLO::ID_MAGAZYNU, usualWarehouseType(purchase)))
        return attempt.end();
    const ref usual = typeSigned("TYP_DOKUMENTU_HANDLOWEGO", purchase ? "FZ" : "FV");
    RELZAM.FWAL_KRAJOWA = one<byte>("select DOK_WAL from ZAMOWIENIE where ID_ZAMOWIENIA={}", attempt.order);
    GLOBALREQUEST = selectRecord;
    const bool chosen = direct == 1 ? TYPDH.read(usual) == 0 : CommercialTypes(purchase, orderNumber, usual).Run() == completed;
    if (chosen && permitted("DDokHandl", typeRefused, GLO::ID_MAGAZYNU, TYPDH.ID_TYPU) && attempt.lock()) {
        offerSameBasis(attempt.order);
        RELZAM.ID_TYPU_DMH = TYPDH.ID_TYPU;
        RELZAM.WYSTAWDH = 1;
        KON.read(RELZAM.ID_KONTRAHENTA);
        DOKH.clear();
        GLOBALREQUEST = changeRecord;
        DOKUMENT_HANDLOWY_UPD(FormMode::create, CommercialPurpose::plain, purchase ? "z" : "s");
    }
    attempt.end();
}
