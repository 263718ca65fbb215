// Packaging is paid for once: by the deposit of its RO, or by the invoice that sold it.
#include "platform/testing/checks/checks.hpp"

namespace checks {
namespace {
std::vector<Check> checksOfPackaging()
{
    const std::string invoiced = "exists (select 1 from DOKUMENT_HANDLOWY where ID_DOKUMENTU_HANDLOWEGO = d.ID_FAKTURY_RO"
                                 " and FLAGA_STANU <> EditState::added)";
    return {
        {"another deposit is due than it says: document",
         "select ID_DOK_MAGAZYNOWEGO from DOKUMENT_MAGAZYNOWY d where RODZAJ_DOKUMENTU = 'RO' and FLAGA_STANU = EditState::atRest and"
         " abs(case when "
             + invoiced
             + " then 0 else WARTOSC_BRUTTO end - (select total(KIERUNEK_ZAPLATY * DO_ZAPLATY) from ROZRACHUNEK"
               " where TYP_DOK = 'm' and ID_DOKUMENTU = d.ID_DOK_MAGAZYNOWEGO)) > 0.001"},
        {"an RO names missing invoice", missing("(select ID_FAKTURY_RO from DOKUMENT_MAGAZYNOWY where ID_FAKTURY_RO)", "ID_FAKTURY_RO",
                                                "DOKUMENT_HANDLOWY", "ID_DOKUMENTU_HANDLOWEGO")},
        {"received packaging of missing RO", noDocument("OPAKOWANIA_PRZYJETE", "ID_RO")},
        {"packaging received by missing PZ", noDocument("OPAKOWANIA_PRZYJETE", "ID_PZ")},
        {"invoiced, yet open: document",
         "select ID_DOK_MAGAZYNOWEGO from DOKUMENT_MAGAZYNOWY where ID_FAKTURY_RO and FLAGA_STANU <> EditState::atRest"},
    };
}
const Subject registered{checksOfPackaging};
}
}
