// The deliveries that an issue took from, the issues of a delivery, and what reserves or realizes the position of an order.
#include "kontrahent/dictionaries.hpp"
#include "kontrahent/history/history.hpp"
#include "platform/common/printouts/words.hpp"
#include "platform/kadris/browse.hpp"
#include "platform/kadris/lists.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/sql.hpp"
#include <fmt/format.h>

namespace history {
namespace {

constexpr text issue = "R", delivery = "P", customersOrder = "REALIZ_ZO";

// Selects ID and ILOSC of the linked positions. The links of a corrected position lie with its last correction.
std::string linksOf(text kind, ref position)
{
    const std::string last = sqlText("(select ID_OST_KOREKTY from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_POZ_DOK_MAG={})", position);
    if (kind == issue) return "select ID_POZ_DOK_PRZYCH as ID, ILOSC from TABELA_POWIAZAN_POZYCJI where ID_POZ_DOK_ROZCH=" + last;
    if (kind == delivery) return "select ID_POZ_DOK_ROZCH as ID, ILOSC from TABELA_POWIAZAN_POZYCJI where ID_POZ_DOK_PRZYCH=" + last;
    const bool reserved = kind == "REZ";
    return fmt::format("select ID_POZ_DOK_MAG as ID, {0} as ILOSC from TABELA_POWIAZAN_ZAMOWIEN where REZ_REALIZ={1} and {0}>0",
                       reserved ? "ZAREZERWOWANO" : "ZREALIZOWANO", reserved ? 1 : 2)
           + sqlText(" and ID_POZYCJI_ZAMOWIENIA={}", position);
}

struct Link : Group {
    COLUMN(Text<30>,   NUMERZAM);
    COLUMN(date,       DATAZAM);
    COLUMN(Text<75>,   NUMERDM);
    COLUMN(date,       DATADM);
    COLUMN(ref,        ID_MAGAZYNU);
    COLUMN(Text<50>,   MAGAZYN);
    COLUMN(Text<30>,   NUMERDH);
    COLUMN(date,       DATADH);
    COLUMN(Text<100>,  KONTRAHENT);
    COLUMN(Decimal<4>, ILOSC);
    COLUMN(Text<20>,   JEDNOSTKA);
    COLUMN(Decimal<2>, CENA_NETTO);
    COLUMN(Text<100>,  NR_SERII);
    COLUMN(date,       DATA_WAZNOSCI);
    COLUMN(Text<1>,    WYCENA);
};

// A correction shows under the documents, and with the order, of its first position.
std::vector<Link> described(const std::string& links)
{
    return records<Link>(
        "select zam.NUMER as NUMERZAM, zam.DATA as DATAZAM, dm.NUMER || iif(dm2.NUMER<>dm.NUMER, ' (po kor.' || rtrim(dm2.NUMER) || ')', '')"
        " as NUMERDM, dm.DATA as DATADM, dm.ID_MAGAZYNU, m.NAZWA as MAGAZYN, dh.NUMER as NUMERDH, dh.DATA_WYSTAWIENIA as DATADH, dh.KONTRAHENT,"
        " tt.ILOSC/p.PRZELICZNIK as ILOSC, p.JEDNOSTKA, dbo.HX_Func_PodajCenePoRabacie(p.CENA_NETTO, 1, p.RABAT, p.RABAT2) as CENA_NETTO,"
        " p.NR_SERII, p.DATA_WAZNOSCI, dm.WYCENA from ("
        + links
        + ") tt cross join POZYCJA_DOKUMENTU_MAGAZYNOWEGO p on p.ID_POZ_DOK_MAG=tt.ID"
          " cross join DOKUMENT_MAGAZYNOWY dm2 on dm2.ID_DOK_MAGAZYNOWEGO=p.ID_DOK_MAGAZYNOWEGO"
          " cross join DOKUMENT_MAGAZYNOWY dm on dm.ID_DOK_MAGAZYNOWEGO=dm2.ID_DOK_ORYGINALNEGO"
          " cross join MAGAZYN m on m.ID_MAGAZYNU=dm.ID_MAGAZYNU"
          " left join DOKUMENT_HANDLOWY dh on dh.ID_DOKUMENTU_HANDLOWEGO=dbo.WU_Func_DostawaPierwotna(dm.ID_DOKUMENTU_HANDLOWEGO, 2)"
          " left join POZYCJA_DOKUMENTU_MAGAZYNOWEGO o on o.ID_POZ_DOK_MAG=p.ID_POZ_ORYGINALNEJ"
          " left join POZYCJA_ZAMOWIENIA pz on pz.ID_POZYCJI_ZAMOWIENIA=o.ID_POZ_ZAM"
          " left join ZAMOWIENIE zam on zam.ID_ZAMOWIENIA=pz.ID_ZAMOWIENIA order by dm.DATA, o.ID_POZ_DOK_MAG");
}

class PowiazanePozycje final : public WINDOWMANAGER {
public:
    PowiazanePozycje(text kind, ref position) : WINDOWMANAGER("PowiazanePozycje", "Powiązane pozycje"), kind(kind), position(position)
    {
        links = described(linksOf(kind, position));
        if (kind == issue || kind == delivery) addOrigin();
        Order.hidden = order.empty();
        Rows.tip = "Lista powiązanych pozycji";
        Rows.emptyText = "Brak powiązanych pozycji";
        Rows.Popup.add(
            "Eksport do Excela", [this] { EXPORTBROWSERTOEXCEL(Rows); }, "export");
        layout(column(Order, Rows, Batch, row(Sum, stretch(), Close)));
    }
private:
    // The order that the position realizes, and its other half in a transfer or under a non-turnover invoice.
    void addOrigin()
    {
        for (const auto& [number, day] :
             rows<std::string, date>("select zam.NUMER, zam.DATA from POZYCJA_DOKUMENTU_MAGAZYNOWEGO p"
                                     " join POZYCJA_DOKUMENTU_MAGAZYNOWEGO o on o.ID_POZ_DOK_MAG=p.ID_POZ_ORYGINALNEJ"
                                     " join POZYCJA_ZAMOWIENIA pz on pz.ID_POZYCJI_ZAMOWIENIA=o.ID_POZ_ZAM"
                                     " join ZAMOWIENIE zam on zam.ID_ZAMOWIENIA=pz.ID_ZAMOWIENIA where p.ID_POZ_DOK_MAG={}",
                                     position))
            order = "Wg zamówienia nr: " + CLIP(number) + " z dnia: " + dateText(day);
        for (const Link& other : described(sqlText("select t.ID_POZ_DOK_MAG as ID, t.ILOSC from POZYCJA_DOKUMENTU_MAGAZYNOWEGO s"
                                                   " join POZYCJA_DOKUMENTU_MAGAZYNOWEGO t on t.ID_POZ_DOK_MAG=s.ID_POZ_OBROTOWEJ"
                                                   " where s.ID_POZ_DOK_MAG={}",
                                                   position)))
            links.push_back(other);
    }

    std::vector<Column> columns()
    {
        const std::string ordered = "Zamówienie", stored = "Dokument magazynowy", invoiced = "Dokument handlowy";
        return {{.header = "Numer", .field = LIS.NUMERZAM, .width = 14, .group = ordered},
                {.header = "Data", .field = LIS.DATAZAM, .group = ordered},
                {.header = "Numer", .field = LIS.NUMERDM, .width = 24, .group = stored},
                {.header = "Data", .field = LIS.DATADM, .group = stored},
                {.header = "Magazyn", .field = LIS.MAGAZYN, .width = 14, .group = stored},
                {.header = "Numer", .field = LIS.NUMERDH, .width = 14, .group = invoiced},
                {.header = "Data", .field = LIS.DATADH, .group = invoiced},
                {.header = "Kontrahent", .field = LIS.KONTRAHENT, .width = 14, .group = invoiced},
                {"Ilość", LIS.ILOSC, quantityPicture(), 10},
                {"J.m.", LIS.JEDNOSTKA, "", 4},
                {"Cena netto", LIS.CENA_NETTO, moneyPicture, 10},
                {"Nr serii", LIS.NR_SERII, "", 10},
                {"Data ważności", LIS.DATA_WAZNOSCI}};
    }

    void fill(Row& row)
    {
        const bool linksIssues = kind == delivery || kind == customersOrder, purchasePrice = !linksIssues || LIS.WYCENA == "Z";
        if (purchasePrice && !may("ArtykCenOZ", LIS.ID_MAGAZYNU)) row[LIS.CENA_NETTO].shown = withheld;
        if (!seesNames || !may("ArtykNazwyKontr", LIS.ID_MAGAZYNU)) row[LIS.KONTRAHENT].shown = "**********";
    }

    void Reset() override
    {
        Rows.UpdateViewRecord();
        batch = links.empty() ? "" : "Nr serii pozycji: " + CLIP(LIS.NR_SERII) + "  Data ważności: " + dateText(LIS.DATA_WAZNOSCI);
    }

    void sum() { SUMAPOWIAZANYCHPOZYCJI(position, kind); }

    const std::string kind;
    const ref position;
    const bool seesNames = may("OKontr") && (kind != issue || may("OKontrD")) && (kind != delivery || may("OKontrO"));
    std::vector<Link> links;
    Link LIS;
    std::string order, batch;

    Label Order{*this, "", order, {.bold = true}};
    MemoryList Rows{*this, links, LIS, columns(), &PowiazanePozycje::fill};
    Label Batch{*this, "", batch};
    Button Sum{*this, command::sum, &PowiazanePozycje::sum};
    Button Close{*this, command::close, &PowiazanePozycje::closes};
};

class SumaPowiazanychPozycji final : public WINDOWMANAGER {
public:
    SumaPowiazanychPozycji(ref position, text kind) : WINDOWMANAGER("SumaPowiazanychPozycji", "Podsumowanie powiązanych pozycji")
    {
        for (auto [warehouse] : rows<ref>("select distinct d.ID_MAGAZYNU from (" + linksOf(kind, position)
                                          + ") tt cross join POZYCJA_DOKUMENTU_MAGAZYNOWEGO p on p.ID_POZ_DOK_MAG=tt.ID"
                                            " cross join DOKUMENT_MAGAZYNOWY d on d.ID_DOK_MAGAZYNOWEGO=p.ID_DOK_MAGAZYNOWEGO"))
            if (!may("ArtykCenOZ", warehouse)) Price.hidden = Value.hidden = true;
        layout(column(form(Quantity, Price, Value), row(stretch(), Close)));
        PleaseWait wait("Podsumowanie powiązanych pozycji", "Sumowanie .....");
        // Goods valued at their cost count with it, not with its rounding.
        for (const auto& found : rows<decimal, decimal>(
                 "select sum(tt.ILOSC), sum(iif(p.CENA_NETTO_R=p.CENA_DOKLADNA, p.CENA_DOKLADNA,"
                 " dbo.HX_Func_PodajCenePoRabacie(p.CENA_NETTO, 1, p.RABAT, p.RABAT2)) * round(tt.ILOSC/p.PRZELICZNIK, 4)) from ("
                 + linksOf(kind, position) + ") tt cross join A1_POZYCJA p on p.ID_POZ_DOK_MAG=tt.ID"))
            std::tie(P_ILOSC, P_CZ_WARTOSC) = found;
        P_CZ_CENA = ratio(P_CZ_WARTOSC, P_ILOSC);
    }
private:
    Decimal<4> P_ILOSC;
    Decimal<2> P_CZ_WARTOSC, P_CZ_CENA;
    Entry Quantity{*this, "Ilość", P_ILOSC, quantityFigure()};
    Entry Price{*this, "Średnia cena", P_CZ_CENA, moneyFigure()};
    Entry Value{*this, "Wartość", P_CZ_WARTOSC, moneyFigure()};
    Button Close{*this, command::close, &SumaPowiazanychPozycji::closes};
};

}
}

void POWIAZANEPOZYCJE(text kind, ref position) { history::PowiazanePozycje{CLIP(kind), position}.Run(); }
void SUMAPOWIAZANYCHPOZYCJI(ref position, text kind) { history::SumaPowiazanychPozycji{position, CLIP(kind)}.Run(); }
