// The other fields of the header. Their values reach the server with Zapisz; only the day and the calculation mode do so at once.
#include "dokument/analyses.hpp"
#include "dokument/retail.hpp"
#include "dokument/warehouse/pozycje_dokumentu_magazynowego_brw/form.hpp"
#include "platform/common/dictionaries/pickers.hpp"
#include "platform/kadris/picking.hpp"
#include "platform/services/additionalfields.hpp"
#include "platform/services/descriptions.hpp"
#include "platform/tables/forma_platnosci.hpp"
#include "platform/tables/opis_dok_poz_fin.hpp"
#include "platform/tables/osoba_powiazana.hpp"

namespace warehouse_form {

void Form::dayEntered()
{
    if (numbering.automatic() || !DOKMAG.NUMER.blank()) proposeDates();
    else refuse("Proszę wprowadzić numer dokumentu!", Number);
}

void Form::dayChanged()
{
    if (DOKMAG.DATA > 0) {
        changeHeader(DOKMAG.ID_KONTRAHENTA, DOKMAG.DATA);
        for (const auto& [day, invoiceDay] :
             rows<date, date>("select DATA, DATA_DH_WYMAGANA from DOKUMENT_MAGAZYNOWY where ID_DOK_MAGAZYNOWEGO={}", documentId())) {
            DOKMAG.DATA = day;
            DOKMAG.DATA_DH_WYMAGANA = invoiceDay;
        }
    }
    proposeDates();
    Positions.refresh();
    refreshLastPrices(Positions);
}

void Form::calculationChanged()
{
    if (documentId() == 0) return;
    repricePositions();
    Positions.refresh();
}

void Form::deferralToggled()
{
    if (given.advance != Registration::deferred) USTAWPARAMKONF("u", "OdlozonyMP", MP_ODLOZONY ? "1" : "0");
}

void Form::chooseReceiver()
{
    Update();
    const bool leavesCompany = (TYPDMAG.RODZAJ == "Rozchód" && TYPDMAG.SYGNATURA != "RW") || TYPDMAG.SYGNATURA == "SU";
    const ref contractor = DOKMAG.ID_KONTRAHENTA > 0 ? DOKMAG.ID_KONTRAHENTA : ref(-1);
    if (!leavesCompany) {
        if (picked(PRACOWNIK_BRW)) DOKMAG.ODEBRAL = pickedEmployeeName();
    } else if (picked([&] { OSOBA_POWIAZANA_BRW(contractor); })) DOKMAG.ODEBRAL = OSOP.NAZWA;
    selectNext();
}

void Form::chooseRemark()
{
    Update();
    if (picked(OPIS_DOK_POZ_BRW, DOKMAG.ID_TYPU, DescriptionOf::warehouseDocument)) addRemark(ODPF.OPIS);
    selectNext();
}

void Form::showSettledNumber()
{
    RO_NR = DOKMAG.ID_RO > 0 ? one<std::string>("select NUMER from DOKUMENT_MAGAZYNOWY where ID_DOK_MAGAZYNOWEGO={}", DOKMAG.ID_RO) : "";
}

void Form::settledNumberTyped()
{
    if (RO_NR.blank()) {
        DOKMAG.ID_RO = 0;
        return;
    }
    const bool known = one<bool>("select 1 from DOKUMENT_MAGAZYNOWY where ID_KONTRAHENTA={} and NUMER like {} limit 1",
                                 DOKMAG.ID_KONTRAHENTA, "%" + likeEscaped(CLIP(RO_NR)) + "%");
    chooseSettledDocument(known ? CLIP(RO_NR) : "");
}

void Form::pickSettledDocument()
{
    Update();
    chooseSettledDocument(CLIP(RO_NR));
    selectNext();
}

void Form::chooseSettledDocument(text locator)
{
    if (picked(Wybierz_DokMag_brw, locator, documentId(), DOKMAG.ID_KONTRAHENTA)) DOKMAG.ID_RO = DOKMAG1.ID_DOK_MAGAZYNOWEGO;
    showSettledNumber();
}

void Form::takePaymentForm()
{
    RO_FORMA = FORP.NAZWA;
    if (adding()) RO_TERMIN = FORP.DNI_NALEZNOSCI;
}

void Form::editAdditionalFields()
{
    const bool onlyShown = frozen() && !descriptiveOnly;
    KLASYFIKATORY_OKNO(documentTable, documentKey, documentId(), additionalFields, onlyShown ? FieldsMode::view : int32(mode));
}

void Form::editDelivery()
{
    const auto address = [this] { return database().query("select * from DOSTAWA where ID_DOK_MAGAZYNOWEGO={}", documentId()).rows; };
    const auto before = address();
    DOSTAWA_BRW(documentId(), DocumentFamily::warehouse, DOKMAG.ID_KONTRAHENTA, mode);
    if (address() != before) documentChanged = true;
}

}
