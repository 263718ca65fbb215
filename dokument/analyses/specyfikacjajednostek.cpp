// How much of each unit of measure a document or an order holds.
#include "dokument/analyses.hpp"
#include "platform/kadris/lists.hpp"
#include "platform/kadris/window.hpp"
#include "platform/services/sql.hpp"

namespace {

struct UnitSum : Group {
    COLUMN(Text<10>,   JEDNOSTKA);
    COLUMN(Decimal<4>, ILOSC);
};

// A position that the pending change has deleted stays with quantity 0.
std::vector<UnitSum> sumsOf(Specified kind, ref document)
{
    if (kind == Specified::order)
        return records<UnitSum>("select JEDNOSTKA, sum(round(ZAMOWIONO * 1.0 / PRZELICZNIK, 4)) as ILOSC from POZYCJA_ZAMOWIENIA"
                                " where ID_ZAMOWIENIA = {} and ZAMOWIONO <> 0 group by JEDNOSTKA",
                                document);
    const std::string parent = kind == Specified::invoice ? "ID_DOK_HANDLOWEGO" : "ID_DOK_MAGAZYNOWEGO";
    return records<UnitSum>("select JEDNOSTKA, sum(round(ILOSC * 1.0 / PRZELICZNIK, 4)) as ILOSC from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where "
                                + parent + " = {} and ILOSC <> 0 group by JEDNOSTKA",
                            document);
}

class UnitSums final : public WINDOWMANAGER {
public:
    UnitSums(Specified kind, ref document) : WINDOWMANAGER("SpecyfikacjaJednostek", "Specyfikacja ilościowa"), sums(sumsOf(kind, document))
    {
        help(kind == Specified::order ? "mag_zam.htm" : "dok_mag.htm");
        layout(column(Heading, Units, row(stretch(), Close)));
    }
private:
    std::vector<UnitSum> sums;
    UnitSum sum;
    Label Heading{*this, "Specyfikacja ilościowa dokumentu", {.bold = true}};
    MemoryList Units{*this, sums, sum, {{"j.m.", sum.JEDNOSTKA}, {"Ilość", sum.ILOSC, "@n-16_`4"}}};
    Button Close{*this, command::close, &UnitSums::closes};
};

}

void SpecyfikacjaJednostek(Specified kind, ref document) { UnitSums{kind, document}.Run(); }
