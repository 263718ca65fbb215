#include "dokument/commercial.hpp"
#include "dokument/warehouse/pozycja_dokumentu_magazynowego_upd/form.hpp"
#include "kontrahent/dictionaries.hpp"
#include "platform/common/dictionaries/pickers.hpp"
#include "platform/kadris/picking.hpp"
#include "platform/procedures/warehouse/presets.hpp"
#include "platform/services/additionalfields.hpp"
#include "platform/services/descriptions.hpp"
#include "platform/services/extensions/tables.hpp"
#include "platform/services/settings.hpp"
#include "platform/services/sql.hpp"
#include "platform/services/texts.hpp"
#include "platform/tables/dokument_handlowy.hpp"
#include "platform/tables/kontrahent.hpp"
#include "platform/tables/opis_dok_poz_fin.hpp"

namespace position_form {
namespace {

void presetDeclaration(bool intrastat)
{
    const auto preset = warehouse::presets::declarationOf(database(), ART.ID_ARTYKULU, KON.ID_KONTRAHENTA);
    POZDMAG.I_KOD_CN = preset.I_KOD_CN;
    if (!intrastat) return;
    POZDMAG.I_PODLEGA_DEKLARACJI = 1;
    POZDMAG.I_KOD_KRAJU_POCH = preset.I_KOD_KRAJU_POCH;
    POZDMAG.I_KOD_KRAJU_PRZEZ_WYS = preset.I_KOD_KRAJU_PRZEZ_WYS;
    POZDMAG.I_KOD_DOSTAWY = preset.I_KOD_DOSTAWY;
    POZDMAG.I_KOD_TRANSPORTU = preset.I_KOD_TRANSPORTU;
    POZDMAG.I_KOD_TRANSAKCJI = preset.I_KOD_TRANSAKCJI;
}

void presetExcise()
{
    POZDMAG.AKCYZA = KON.AKCYZA_ZWOLNIONY == 1;
    if (POZDMAG.OPIS.blank()) POZDMAG.OPIS = DOMYSLNYOPISDOK(DescriptionOf::warehousePosition, DOKMAG.ID_TYPU);
}

}

void Form::takeDeliveryDetails()
{
    const std::string wanted = warehouse::presets::columnsOfDelivery(database(), GLO::ID_FIRMY);
    if (contains(wanted, "POLE1")) KLASYFIKATORY_INITUSE(table, keyColumn, call.chosen.delivery, PozycjaPole);
    for (const auto& [description, serial, expiry] : rows<std::string, std::string, date>(
             "select OPIS, NR_SERII, DATA_WAZNOSCI from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_POZ_DOK_MAG={}", call.chosen.delivery)) {
        if (contains(wanted, "OPIS")) POZDMAG.OPIS = DODAJTEKSTJESLINIEMA(POZDMAG.OPIS, description);
        if (!contains(wanted, "NR_SERII")) continue;
        POZDMAG.NR_SERII = serial;
        POZDMAG.DATA_WAZNOSCI = expiry;
    }
}

void Form::presetDetails()
{
    if (!adding()) return;
    if (PozycjaIntrastat || ART.AKCYZA == 1) presetDeclaration(PozycjaIntrastat);
    if (ART.AKCYZA == 1) presetExcise();
    if (ofFarmer) POZDMAG.NR_PACZKI = "Klasa I";
}

void Form::openDetails()
{
    for (PickEntry* code : {&Destination, &DeliveryTerms, &Transaction, &DeclaredCn, &Transport, &Origin, &ExciseCn})
        code->Pick.icon = "folder";
    Intrastat.hidden = !PozycjaIntrastat;
    Excise.hidden = ART.AKCYZA != 1;
    Exempt.disabled = ExciseCn.Value.disabled = call.KorektaDokumentu || viewing();
    UpdatesPrices.disabled = SalePrices.disabled = isIssue() || viewing();
    ChooseDescription.disabled = viewing();
    TABELE.hidden = adding() || !SPRAWDZTABELEDODATKOWE(table);
    if (ofFarmer) Parcel.caption = "Opis klasy";
    offerAdvanceRates();
}

// A final invoice may settle advances that were taxed at a former rate; the parcel's column keeps that rate.
void Form::offerAdvanceRates()
{
    if (DOKH.ID_FZAL_ORG <= 0 || !POZDMAG.ID_DOK_HANDLOWEGO) return;
    if (POZDMAG.NR_PACZKI.blank()
        && !one<bool>("select dbo.WU_Func_CzyZaliczkowaPoZmianieVAT({},{})", POZDMAG.ID_DOK_HANDLOWEGO, DOKH.ID_FZAL_ORG))
        return;
    AdvanceRate.setChoices("|" + one<std::string>("select dbo.WU_Func_FzalPodajStawkiVAT({})", DOKH.ID_FZAL_ORG));
    AdvanceRate.hidden = false;
}

void Form::chooseDescription()
{
    if (ChooseDescription.disabled || acceptTyped()) return;
    if (picked(OPIS_DOK_POZ_BRW, DOKMAG.ID_TYPU, DescriptionOf::warehousePosition))
        POZDMAG.OPIS = DODAJTEKSTJESLINIEMA(POZDMAG.OPIS, ODPF.OPIS);
    select(Serial);
}

// --- Intrastat and excise

void Form::switchDeclaration()
{
    const auto declaration = {
        &Destination.Value, &DeliveryTerms.Value, &Transaction.Value, &DeclaredCn.Value, &Transport.Value, &Origin.Value, &Mass};
    if (!POZDMAG.I_PODLEGA_DEKLARACJI) {
        undeclared.clear();
        for (Entry* entry : declaration) {
            undeclared.push_back(entry->variable.value());
            entry->variable.clear();
        }
        return;
    }
    if (undeclared.empty()) presetDeclaration(true);
    else
        for (std::size_t i = 0; Entry * entry : declaration) entry->variable.set(undeclared[i++]);
    recompute();
}

bool Form::pickCountry(Entry& code)
{
    code.update();
    return pickCountryFor(code.variable);
}

void Form::pickCode(Entry& code, std::string (*picker)(text))
{
    Update();
    if (const auto chosen = pickedValue(picker, code.variable.asText())) code.variable.set(CLIP(*chosen));
    moveBehind(code);
}

void Form::moveBehind(Entry& code)
{
    if (!code.hasFocus() && acceptTyped()) return;
    select(code);
    selectNext();
}

void Form::chooseDestination()
{
    if (pickCountry(Destination.Value)) moveBehind(Destination.Value);
}

void Form::chooseOrigin()
{
    if (pickCountry(Origin.Value)) moveBehind(Origin.Value);
}

void Form::chooseDeliveryTerms() { pickCode(DeliveryTerms.Value, INTRA_K_DOSTAWY_BRW); }
void Form::chooseTransaction() { pickCode(Transaction.Value, INTRA_K_TRANSAKCJI_BRW); }
void Form::chooseTransport() { pickCode(Transport.Value, INTRA_K_TRANSPORTU_BRW); }
void Form::chooseCn() { pickCode(Excise.on ? ExciseCn.Value : DeclaredCn.Value, INTRA_K_CN_BRW); }

// --- Additional fields and tables

void Form::editAdditionalFields()
{
    if (!acceptTyped()) KLASYFIKATORY_OKNO(table, keyColumn, POZDMAG.ID_POZ_DOK_MAG, PozycjaPole, Request);
}

void Form::editTables()
{
    if (!acceptTyped()) TABELE_DODATKOWE(table, POZDMAG.ID_POZ_DOK_MAG, viewing() ? viewRecord : 0);
}

}
