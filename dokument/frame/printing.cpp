// Which printout a commercial document gets.
#include "dokument/frame.hpp"
#include "platform/common/devices/fiscal.hpp"
#include "platform/common/printouts/printouts.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/dokument_handlowy.hpp"
#include "platform/tables/typ_dokumentu_handlowego.hpp"

namespace {

constexpr int32 marginPrintout = 61;

void print(text report) { WYBIERZ_RAPORT(report, "", DOKH.ID_DOKUMENTU_HANDLOWEGO); }

// Receipts have recorded what an FN invoices, and an earlier program what is entered only to be corrected; a pattern sells nothing.
bool recordsSale()
{
    return TYPDH.SYGNATURA != "FN" && (DOKH.TRYBREJESTRACJI == Registration::ordinary || DOKH.TRYBREJESTRACJI == Registration::advance);
}

void printReceipt(int32 window, byte& fiscalised)
{
    if (DOKH.FISKALNY_OK && !mayOrWarned("DokHandlPonowFiskal", "Brak uprawnień na ponowną fiskalizację dokumentu!")) return;
    if (recordsSale() && XPRINTFISCALBILL(window, DOKH.ID_DOKUMENTU_HANDLOWEGO)) fiscalised = 1;
    else if (TYPDH.SYGNATURA == "PR") print("QZ_Paragon_S_Dom");
    else EXECRAP(marginPrintout, DOKH.ID_DOKUMENTU_HANDLOWEGO);
}

void printSale(int32 window, byte& fiscalised)
{
    const auto& signature = TYPDH.SYGNATURA;
    if (signature == "FV" || signature == "FN") {
        if (!recordsSale() || !XPRINTFISCALINVOICE(window, DOKH.ID_DOKUMENTU_HANDLOWEGO)) print("QZ_FV_S_Dom");
    } else if (signature == "FR") print("WU_FVRR_Z_Dom");
    else if (signature == "FW" || signature == "FUE") print("QZ_FV_W_Dom");
    else if (signature == "PR" || signature == "PM") printReceipt(window, fiscalised);
    else if (signature == "RZ") print("QZ_Rachunek_S_Dom");
    else if (signature == "FM") EXECRAP(marginPrintout, DOKH.ID_DOKUMENTU_HANDLOWEGO);
}

}

void DrukujDokumentHandlowy(int32 window, byte& fiscalised)
{
    // A farmer's invoice is a purchase, but the buyer issues it.
    if ((DOKH.TYP_DOKUMENTU == "s" || TYPDH.SYGNATURA == "FR") && !DOKH.DOK_KOREKTY) printSale(window, fiscalised);
    else if (DOKH.TYP_DOKUMENTU == "z") print(DOKH.DOK_WAL ? "QZ_FV_Z_WNT" : DOKH.WEWNETRZNY ? "QZ_FV_Z_WEW" : "QZ_FV_Z_Dom");
}

void DrukujDokumentyMagazynoweDokHandl(ref commercialDocument, text kind)
{
    for (auto [document] :
         rows<ref>("select id_dok_magazynowego from dokument_magazynowy where id_dokumentu_handlowego={} order by 1", commercialDocument))
        WYBIERZ_RAPORT(kind == "s" ? "QZ_WZ_Dom" : "QZ_PZ_Dom", "", document);
}
