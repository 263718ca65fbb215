#include "zelkorin/contractors/kontrahent_brw/commands.hpp"
#include "platform/common/dictionaries/pickers.hpp"
#include "platform/common/printouts/printouts.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/openhere.hpp"
#include "platform/tables/globals.hpp"
#include "platform/tables/kontrahent.hpp"
#include "zelkorin/contractors.hpp"
#include "zelkorin/contractors/contractor.hpp"

namespace contractor_list {

byte runForm(byte request)
{
    GLOBALREQUEST = request;
    KONTRAHENT_UPD();
    return GLOBALRESPONSE;
}

bool mayBegin(byte request, ref contractor)
{
    if (request == insertRecord) return mayAddContractors();
    if ((request == changeRecord || request == deleteRecord) && isOpenInAnotherWindow("KONTRAHENT", contractor)) return false;
    return request != changeRecord || (mayViewContractors() && mayEditContractors() && lockContractor(contractor));
}

byte editAndLog(byte request, ref& contractor)
{
    if (request != insertRecord) KON.read(contractor);  // now with its lock
    byte response = runForm(request);
    const Kontrahent saved = KON;
    if (request == insertRecord) contractor = response == completed ? saved.ID_KONTRAHENTA : ref();
    if (contractor) unlockContractor(contractor);
    if (response == completed) logContractor(saved, request);
    KON = saved;
    return response;
}

bool mayDelete() { return mayInCompany("UKontr", "Brak uprawnień na usuwanie kontrahentów!"); }

byte deleteAndLog()
{
    const Kontrahent doomed = KON;
    if (!deleteContractor(doomed.ID_KONTRAHENTA)) return cancelled;
    logContractor(doomed, deleteRecord);
    return completed;
}

void view(Browse& list)
{
    list.window().select(list);
    if (ref contractor = list.id(); contractor && mayViewContractors() && KON.read(contractor) == 0) runForm(viewRecord);
}

void editBankAccounts(Browse& list)
{
    if (ref contractor = list.id(); !contractor || KON.read(contractor) || !mayEditContractors()) return;
    if (KON.SEMAFOR) return tellHeldContractor(KON.ID_KONTRAHENTA);
    GLOBALREQUEST = 0;
    RACHUNKI_KONTRAHENTA_BRW();
    list.reload();
}

void print(Browse& list, Marks& marks)
{
    list.window().select(list);
    if (!marks.meant()) return;
    PARAMETRYRPORTUG = {};
    PARAMETRYRPORTUG.WARUNEK = marks.count() > 0 ? marks.condition() : list.filterText();
    PARAMETRYRPORTUG.KOLEJNOSC = list.orderText();
    WYBIERZ_RAPORT("HX_Kontrahent", "HX_Kontrahent", list.id());
}

void addMarkItems(POPUPCLASS& menu, Marks& marks)
{
    marks.noneMarked = "Brak zaznaczonych kontrahentów!";
    marks.addItems(menu).chosen = [&marks] {
        if (marks.count() > 0) marks.showOnly(!marks.showsOnly());
        else MSG_INFORMACJA("Brak zaznaczonych kontrahentów.");
    };
}

void addExportItems(Browse& list)
{
    const auto exportRows = [&list] { EXPORTBROWSERTOEXCEL(list, "KONTRAHENT"); };
    const auto configure = [&list] { configureColumns(list, "KonfKolKontr"); };
    list.Popup.add("Eksport do Excela", exportRows, "export");
    list.Popup.add("Konfiguracja kolumn", configure, "_konfkol");
}

}
