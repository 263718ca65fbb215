// From the order list to the form of a new document: the choice of its type, and the lock on the order.
#include "dokument/order_list/realization/steps.hpp"
#include "platform/kadris/browse.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/typ_dokumentu_handlowego.hpp"
#include "platform/tables/typ_dokumentu_magazynowego.hpp"
#include <fmt/format.h>

namespace realization {
namespace {

constexpr auto heading = "Wybierz rodzaj dokumentu do realizacji zamówienia", systemIcon = "32redchk";
constexpr text typeRefused = "Brak uprawnień na dodawanie dokumentów wybranego typu!";

ref typeSigned(text table, text signature)
{
    return one<ref>("select ID_TYPU from " + std::string(table) + " where ID_FIRMY={} and SYGNATURA={}", GLO::ID_FIRMY, signature);
}
bool isPurchase(const OrderToRealize& order) { return order.as == RealizedAs::receipt; }
ref usualWarehouseType(const OrderToRealize& order) { return typeSigned("TYP_DOKUMENTU_MAGAZYNOWEGO", isPurchase(order) ? "PZ" : "WZ"); }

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
    explicit WarehouseTypes(const OrderToRealize& order)
        : TypeChoice("Wybierz_typ_dokumentu_magazynowego_brw", "Realizacja zamówienia " + CLIP(order.number) + " na dokument magazynowy",
                     TYPDMAG,
                     {{"S", TYPDMAG.SYSTEMOWY, Column::iconOnly},
                      {"Nazwa typu", TYPDMAG.NAZWA, "", 36},
                      {"Sygnatura", TYPDMAG.SYGNATURA},
                      {"Rodzaj", TYPDMAG.RODZAJ},
                      {"Wycena wg cen", TYPDMAG.WYCENA}},
                     {.sorts = {{"wg nazwy", {TYPDMAG.NAZWA}, Locator::Step}},
                      .filter = sqlText("A.ID_FIRMY={} and ", GLO::ID_FIRMY)
                                + (isPurchase(order) ? "A.RODZAJ in ('Przychód','Zakup usług') and A.SYGNATURA<>'OO'"
                                                     : "A.RODZAJ in ('Rozchód','Sprzedaż usług')"),
                      .row = [](Row& row) { row[TYPDMAG.SYSTEMOWY].icon = TYPDMAG.SYSTEMOWY ? systemIcon : ""; }},
                     usualWarehouseType(order))
    {
        help("kar_typdok_mag.htm");
        registeredAs("TypDokMag");
        Rows.validate = [] { return may("DDokMag", GLO::ID_MAGAZYNU, TYPDMAG.ID_TYPU); };
        layout(column(Heading, Rows, Buttons));
    }
};

class CommercialTypes final : public TypeChoice {
public:
    CommercialTypes(OrderToRealize& order, ref usual)
        : TypeChoice("Wybierz_typ_dokumentu_handlowego_brw", "Realizacja zamówienia " + CLIP(order.number) + " na dokument handlowy", TYPDH,
                     {{"S", TYPDH.SYSTEMOWY, Column::iconOnly},
                      {"Nazwa typu", TYPDH.NAZWA, "", 36},
                      {"Sygnatura", TYPDH.SYGNATURA},
                      {"Wycena wg cen", TYPDH.SUMOWANIE}},
                     {.sorts = {{"wg nazwy", {TYPDH.NAZWA}, Locator::Step}},
                      .filter = sqlText("A.ID_FIRMY={} and A.AKTYWNY=1 and A.TYP_DOKUMENTU={} and A.SYGNATURA not in ('N','DRS','FN','FM')",
                                        GLO::ID_FIRMY, isPurchase(order) ? "z" : "s"),
                      .row = [](Row& row) { row[TYPDH.SYSTEMOWY].icon = TYPDH.SYSTEMOWY ? systemIcon : ""; },
                      .changed = [this] { offerOptions(); }},
                     usual),
          order(order)
    {
        help("kar_typdok_han.htm");
        Rows.validate = [] { return may("DDokHandl", GLO::ID_MAGAZYNU, TYPDH.ID_TYPU); };
        for (Check* option : {&Advance, &Domestic, &Reverse}) option->onKey(Key::Enter, [this] { Buttons.Select.press(); });
        layout(column(Heading, Rows, row(Advance, Domestic, Reverse, stretch()), Buttons));
    }
private:
    void offerOptions()
    {
        const auto& signature = TYPDH.SYGNATURA;
        Advance.hidden = signature != "FV" && signature != "FW" && signature != "FUE";
        Domestic.hidden = signature != "FV" && signature != "FW" && signature != "FZ";
        if (Advance.hidden) order.advance = 0;
        if (Domestic.hidden) order.domestic = 0;
    }
    OrderToRealize& order;
    Check Advance{*this, "faktura &zaliczkowa", order.advance};
    Check Domestic{*this, "walutowa &krajowa", order.domestic};
    Check Reverse{*this, "&odwrotny", order.reverse};
};

// For the type in TYPDH. An advance invoice is always counted from gross prices.
void offerSameBasis(const OrderToRealize& order)
{
    const bool gross = order.advance || same(TYPDH.SUMOWANIE, "Brutto");
    const text wanted = gross ? "Brutto" : "Netto", other = gross ? "Netto" : "Brutto";
    if (!same(one<std::string>("select OBLICZANIE_WG_CEN from ZAMOWIENIE where ID_ZAMOWIENIA={}", order.id), other)) return;
    if (confirmed(fmt::format("Wartości na wybranym rodzaju dokumentu {}{} obliczane są wg cen {} zaś w zamówieniu obliczone są wg cen {}. "
                              "Czy przeliczyć ceny na zamówieniu?",
                              CLIP(TYPDH.NAZWA), order.advance ? " (zaliczkowa)" : "", wanted, other)))
        runOrWarn("call WU_ZmienNettoBruttoZamowienia({},{},{})", order.id, GLO::ID_UZYTKOWNIKA, gross ? 2 : 1);
}

ref chosenWarehouseType(const OrderToRealize& order)
{
    GLOBALREQUEST = selectRecord;
    return WarehouseTypes(order).Run() == completed ? ref(TYPDMAG.ID_TYPU) : ref();
}
ref chosenCommercialType(OrderToRealize& order, ref usual)
{
    GLOBALREQUEST = selectRecord;
    return CommercialTypes(order, usual).Run() == completed ? ref(TYPDH.ID_TYPU) : ref();
}

// However the form ends, even by refusing to open, the order is free.
void whileLocked(const OrderToRealize& order, const std::function<void()>& openForm)
{
    if (!lockOrder(order.id, false)) return;
    openForm();
    releaseOrder(order.id);
}

}
}

void Wybierz_typ_dokumentu_magazynowego_brw(OrderToRealize order, bool usualType)
{
    using namespace realization;
    order.type = usualType ? usualWarehouseType(order) : chosenWarehouseType(order);
    if (order.type == 0 || !mayOrWarned("DDokMag", typeRefused, GLO::ID_MAGAZYNU, order.type)) return;
    whileLocked(order, [&] { newWarehouseDocumentFor(order); });
}

void Wybierz_typ_dokumentu_handlowego_brw(OrderToRealize order, bool usualType)
{
    using namespace realization;
    if (!mayOrWarned("DDokMag", "Brak uprawnień na dodawanie dokumentów magazynowych!", GLO::ID_MAGAZYNU, usualWarehouseType(order)))
        return;
    const ref usual = typeSigned("TYP_DOKUMENTU_HANDLOWEGO", isPurchase(order) ? "FZ" : "FV");
    order.domestic = one<byte>("select DOK_WAL from ZAMOWIENIE where ID_ZAMOWIENIA={}", order.id);
    order.type = usualType ? usual : chosenCommercialType(order, usual);
    if (order.type == 0 || TYPDH.read(order.type) || !mayOrWarned("DDokHandl", typeRefused, GLO::ID_MAGAZYNU, order.type)) return;
    whileLocked(order, [&] {
        offerSameBasis(order);
        newInvoiceFor(order);
    });
}
