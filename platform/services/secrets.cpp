#include "platform/services/secrets.hpp"
#include "platform/procedures/orders/reservations.hpp"
#include "platform/services/articlerights.hpp"
#include "platform/services/documentrights.hpp"
#include "platform/services/orderrights.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/dokument_handlowy.hpp"
#include "platform/tables/dokument_magazynowy.hpp"
#include <algorithm>
#include <array>
#include <map>

namespace secrets {
namespace {

template <class T> T in(const Record& row, text column) { return fromValue<T>(row.field(column).value()); }

// --- Who may know it, by the row

// A right to all warehouses saves the look for the article's own.
bool mayOfArticle(const Record& row, text right)
{
    if (may(right, 0)) return true;
    const Field warehouse = row.field("ID_MAGAZYNU");
    return may(right, warehouse ? fromValue<ref>(warehouse.value()) : warehouseOfArticle(in<ref>(row, "ID_ARTYKULU")));
}
bool stock(const Record& row) { return mayOfArticle(row, "ArtykOgladStanow"); }
bool cost(const Record& row) { return mayOfArticle(row, "ArtykCenOZ"); }

bool warehouseDocument(const Record& row)
{
    DokumentMagazynowy document;
    document.ID_MAGAZYNU = in<ref>(row, "ID_MAGAZYNU");
    document.PRZYCHOD = in<int32>(row, "PRZYCHOD");
    document.ROZCHOD = in<int32>(row, "ROZCHOD");
    document.WYCENA = in<std::string>(row, "WYCENA");
    return maySeePrices(document);
}

DokumentHandlowy invoiceOf(const Record& row)
{
    DokumentHandlowy document;
    document.ID_MAGAZYNU = in<ref>(row, "ID_MAGAZYNU");
    document.TYP_DOKUMENTU = in<std::string>(row, "TYP_DOKUMENTU");
    return document;
}
bool invoice(const Record& row) { return maySeePrices(invoiceOf(row)); }

// It stands on both of its documents, and who may see the one knows it.
bool position(const Record& row)
{
    if (maySeeAllPrices(0)) return true;
    for (const auto& document :
         records<DokumentMagazynowy>("select ID_MAGAZYNU, PRZYCHOD, ROZCHOD, WYCENA from DOKUMENT_MAGAZYNOWY where ID_DOK_MAGAZYNOWEGO={}",
                                     in<ref>(row, "ID_DOK_MAGAZYNOWEGO")))
        if (maySeePrices(document)) return true;
    for (const auto& document :
         records<DokumentHandlowy>("select ID_MAGAZYNU, TYP_DOKUMENTU from DOKUMENT_HANDLOWY where ID_DOKUMENTU_HANDLOWEGO={}",
                                   in<ref>(row, "ID_DOK_HANDLOWEGO")))
        if (maySeePrices(document)) return true;
    return false;
}

bool order(const Record& row) { return maySeeOrderPrices(in<byte>(row, "TYPNUM"), in<ref>(row, "ID_MAGAZYNU")); }

bool ofOrder(const Record& row)
{
    if (maySeeOrderPrices(orders::fromCustomer, 0) && maySeeOrderPrices(orders::toSupplier, 0)) return true;
    for (const auto& [side, warehouse] :
         rows<byte, ref>("select TYP, ID_MAGAZYNU from ZAMOWIENIE where ID_ZAMOWIENIA={}", in<ref>(row, "ID_ZAMOWIENIA")))
        return maySeeOrderPrices(side, warehouse);
    return false;
}

bool counted(const Record& row)
{
    if (std::ranges::all_of(std::array{"ArtykOgladStanow", "RemPodgladStanuPrzed", "BilPodgladStanuPrzed"},
                            [](text right) { return may(right, 0); }))
        return true;
    for (const auto& count : records<DokumentMagazynowy>("select ID_MAGAZYNU, RODZAJ_DOKUMENTU from DOKUMENT_MAGAZYNOWY"
                                                         " where ID_DOK_MAGAZYNOWEGO={}",
                                                         in<ref>(row, "ID_DOK_MAGAZYNOWEGO")))
        return maySeeStockBefore(count);
    return true;
}

// --- The secrets

struct Secret {
    text tables, columns;  // parted by blanks
    bool (*maySee)(const Record&);
};
constexpr Secret all[] = {
    {"ARTYKUL", "STAN", stock},
    {"ARTYKUL", "CENA_ZAKUPU_NETTO CENA_ZAKUPU_BRUTTO C_ZAKUPU_NETTO_WAL C_ZAKUPU_BRUTTO_WAL", cost},
    {"DOKUMENT_MAGAZYNOWY DOKUMENT_MAGAZYNOWY_V", "WARTOSC_NETTO WARTOSC_BRUTTO", warehouseDocument},
    {"DOKUMENT_HANDLOWY DOKUMENT_HANDLOWY_V KOREKTA_DOK_HANDL_V",
     "WARTOSC_NETTO WARTOSC_BRUTTO WARTOSC_NETTO_WAL WARTOSC_BRUTTO_WAL ZALICZKA ZAPLACONO ZAPLACONO_WAL POZOSTALO POZOSTALO_WAL", invoice},
    {"POZYCJA_DOKUMENTU_MAGAZYNOWEGO POZYCJA_DOKUMENTU_MAGAZYNOWEGO_V",
     "CENA_NETTO CENA_BRUTTO CENA_NETTO_WAL CENA_BRUTTO_WAL CENA_DOKLADNA CZB_MARZA", position},
    {"ZAMOWIENIE_V", "WARTOSC_NETTO WARTOSC_BRUTTO WARTOSC_NETTO_WAL WARTOSC_BRUTTO_WAL ZALICZKA", order},
    {"POZYCJE_ZAMOWIEN_ARTYKULU_V", "WARTOSC_NETTO WARTOSC_BRUTTO WARTOSC_NETTO_WAL WARTOSC_BRUTTO_WAL ZALICZKA CENA_NETTO CENA_NETTO_WAL",
     order},
    {"POZYCJA_ZAMOWIENIA_V",
     "CENA_NETTO CENA_BRUTTO CENA_NETTO_WAL CENA_BRUTTO_WAL CENA_NETTO_R CENA_NETTO_R_WAL WARTOSC_NETTO WARTOSC_BRUTTO WARTOSC_NETTO_WAL"
     " WARTOSC_BRUTTO_WAL WARTOSC_NETTO_REALIZACJA WARTOSC_BRUTTO_REALIZACJA",
     ofOrder},
    {"REALIZACJAZAMOWIENDM_V REALIZACJAZAMOWIENDH_V", "WARTOSC_NETTO WARTOSC_BRUTTO", ofOrder},
    {"POZYCJA_ZAMOWIENIA_V", "STAN ILOSC_DOSTEPNA", stock},
    {"REM_ARTYKUL REM_ARTYKUL_V", "STAN", counted},
};

const std::vector<const Secret*>& of(text table)
{
    static const auto byTable = [] {
        std::map<std::string, std::vector<const Secret*>, std::less<>> found;
        for (const Secret& secret : all)
            for (const std::string& table : split(secret.tables, ' ')) found[table].push_back(&secret);
        return found;
    }();
    static const std::vector<const Secret*> none;
    const auto found = byTable.find(table);
    return found == byTable.end() ? none : found->second;
}

}
}

std::vector<Field> secretsIn(const FILEMANAGER& row)
{
    std::vector<Field> hidden;
    for (const secrets::Secret* secret : secrets::of(row.table().name))
        if (!secret->maySee(row.record()))
            for (const std::string& column : split(secret->columns, ' ')) hidden.push_back(row.record().field(column));
    return hidden;
}
