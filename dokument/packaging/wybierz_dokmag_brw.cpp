#include "dokument/retail.hpp"
#include "platform/kadris/browse.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/dokument_magazynowy.hpp"

namespace {
class SettledDocuments final : public WINDOWMANAGER {
public:
    SettledDocuments(text number, ref document, ref contractor) : WINDOWMANAGER("Wybierz_DokMag_brw", "Dokumenty magazynowe")
    {
        help("dok_mag.htm");
        Rows.setFilter(sqlText("+A.TRYBREJESTRACJI={} and A.ID_KONTRAHENTA={} and A.ID_DOK_MAGAZYNOWEGO is not {}", Registration::ordinary,
                               contractor, document));
        Rows.setFilter(CLIP(number).empty() ? "" : sqlText("A.NUMER like {}", "%" + likeEscaped(CLIP(number)) + "%"), "number");
        Rows.sortByAnyHeader();
        onKey(Key::F5, [this] { Rows.reload(); });
        layout(column(Heading, Rows, Buttons));
    }
private:
    Label Heading{*this, "Wybierz dokument magazynowy związany z RO", {.bold = true}};
    Browse Rows{*this,
                DOKMAG1,
                {{"Nr", DOKMAG1.NUMER, "", 20},
                 {"Data", DOKMAG1.DATA},
                 {"Magazyn", DOKMAG1.MAGAZYN, "", 20},
                 {"Kontrahent", DOKMAG1.KONTRAHENT, "", 28}},
                {.sorts = {{"numer", {DOKMAG1.NUMER}}}}};
    ListButtons Buttons{*this, Rows};
};
}

void Wybierz_DokMag_brw(text number, ref document, ref contractor) { SettledDocuments(number, document, contractor).Run(); }
