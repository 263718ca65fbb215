// Nothing outlives its warehouse document or position.
#include "platform/testing/checks/checks.hpp"

namespace checks {
namespace {
std::vector<Check> checksOfLeftovers()
{
    return {
        {"positions outlive document", noDocument("POZYCJA_DOKUMENTU_MAGAZYNOWEGO", "ID_DOK_MAGAZYNOWEGO")},
        {"a transfer names missing document", noDocument("DOKUMENT_MAGAZYNOWY", "ID_MM")},
        {"an RO names missing document", noDocument("DOKUMENT_MAGAZYNOWY", "ID_RO")},
        {"a settlement outlives document", noDocument("(select ID_DOKUMENTU from ROZRACHUNEK where TYP_DOK = 'm')", "ID_DOKUMENTU")},
        {"a document names missing invoice",
         missing("DOKUMENT_MAGAZYNOWY", "ID_DOKUMENTU_HANDLOWEGO", "DOKUMENT_HANDLOWY", "ID_DOKUMENTU_HANDLOWEGO")},
        {"shipping data outlive document", noDocument("DOSTAWA", "ID_DOK_MAGAZYNOWEGO")},
        {"shipping data outlive order", missing("DOSTAWA", "ID_ZAMOWIENIA", "ZAMOWIENIE", "ID_ZAMOWIENIA")},
        {"not the only one of its document or order: shipping record",
         "select max(ID_DOSTAWY) from DOSTAWA group by ID_DOK_MAGAZYNOWEGO, ID_ZAMOWIENIA having count(*) > 1"
         " and coalesce(ID_DOK_MAGAZYNOWEGO, ID_ZAMOWIENIA) > 0"},
        {"history outlives position", noPosition("HISTORIA_MAGAZYNU", "ID_POZYCJI")},
        {"a link outlives issue position", noPosition("TABELA_POWIAZAN_POZYCJI", "ID_POZ_DOK_ROZCH")},
        {"a link outlives delivery position", noPosition("TABELA_POWIAZAN_POZYCJI", "ID_POZ_DOK_PRZYCH")},
        {"a link of an order outlives position", noPosition("TABELA_POWIAZAN_ZAMOWIEN", "ID_POZ_DOK_MAG")},
        {"an instance code outlives position", noPosition("KOD_EGZEMPLARZA", "ID_POZYCJI_DOK_MAG")},
        {"a transferred position names missing position", noPosition("POZYCJA_DOKUMENTU_MAGAZYNOWEGO", "ID_POZ_OBROTOWEJ")},
        {"a copy outlives the change of document",
         missing("T_POZYCJA_MAG", "ID_DOK_MAGAZYNOWEGO", "T_DOKUMENT_MAGAZYNOWY", "ID_DOK_MAGAZYNOWEGO")},
        {"a copied link outlives the change of position",
         missing("T_TABELA_POWIAZAN_POZYCJI", "ID_POZ_DOK_ROZCH", "T_POZYCJA_MAG", "ID_POZ_DOK_MAG")},
        {"typed values outlive the edit of invoice",
         "select ID_DOKUMENTU_HANDLOWEGO from DOKUMENT_WPISANY w where not exists (select 1 from DOKUMENT_HANDLOWY h"
         " where h.ID_DOKUMENTU_HANDLOWEGO = w.ID_DOKUMENTU_HANDLOWEGO and h.FLAGA_STANU <> EditState::atRest)"},
        {"a former buyer outlives invoice",
         missing("DAWNY_NABYWCA", "ID_DOKUMENTU_HANDLOWEGO", "DOKUMENT_HANDLOWY", "ID_DOKUMENTU_HANDLOWEGO")},
        {"the stock has not followed position", "select ID_POZ_DOK_MAG from POZYCJA_ZMIENIONA"},
    };
}
const Subject registered{checksOfLeftovers};
}
}
