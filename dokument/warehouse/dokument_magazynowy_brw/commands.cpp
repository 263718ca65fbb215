// Commands that only look: printouts, totals, and a document's invoice.
#include "dokument/commercial_list/admission.hpp"
#include "dokument/frame.hpp"
#include "dokument/warehouse/dokument_magazynowy_brw/window.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/dokument_handlowy.hpp"

namespace warehouse_list {
namespace {

constexpr auto listReport = "QZ_ZEST_DM";

std::string reportOf(const DokumentMagazynowy& document)
{
    const std::string own = "QZ_" + CLIP(document.RODZAJ_DOKUMENTU);
    if (ofKind(document, {"WZ", "PZ"})) return document.DOK_KOREKTY ? own + "k" : own;
    if (ofKind(document, {"MW", "MP", "RO"})) return own;
    return isStocktaking(document) ? "QZ_REM" : listReport;
}

}

std::string numberOfDocument(ref document)
{
    return CLIP(one<std::string>("select NUMER from DOKUMENT_MAGAZYNOWY where ID_DOK_MAGAZYNOWEGO={}", document));
}

void Documents::print()
{
    Register.print([] { return reportOf(DOKMAG); }, listReport);
}

void Documents::sum()
{
    if (!mayOrWarned("SumDokMag", "Brak uprawnień na sumowanie dokumentów magazynowych!")) return;
    Register.describeRows(false);
    Suma_DokMag(Marked.count() > 0, Kinds.showsPackaging());
}

// An issue that realized an advance invoice has no commercial document of its own.
void Documents::viewInvoice()
{
    if (!Register.readHighlighted()) return;
    const ref invoice = DOKMAG.ID_DOKUMENTU_HANDLOWEGO ? DOKMAG.ID_DOKUMENTU_HANDLOWEGO : DOKMAG.ID_FZAL_ORG;
    if (!invoice || DOKH.read(invoice) != 0)
        return MSG_OSTRZEZENIE("Dokument magazynowy nie jest powiązany z żadnym dokumentem handlowym!");
    viewCommercialDocument();
}

}
