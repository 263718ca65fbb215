#include "dokument/commercial_list/backgrounddocument.hpp"
#include "dokument/frame.hpp"
#include "dokument/frame/headerparts.hpp"
#include "platform/procedures/warehouse/calls.hpp"
#include "platform/services/additionalfields.hpp"
#include "platform/services/command.hpp"
#include "platform/services/descriptions.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/artykul.hpp"
#include "platform/tables/dokument_handlowy.hpp"
#include "platform/tables/dokument_magazynowy.hpp"
#include "platform/tables/typ_dokumentu_handlowego.hpp"
#include "platform/tables/typ_dokumentu_magazynowego.hpp"

namespace {

bool isService() { return startsWith(ART.RODZAJ, "U"); }
text articleClass() { return isService() ? "U" : "T"; }

ref noDocument(text why)
{
    MSG_OSTRZEZENIE(why);
    return 0;
}

void presetAdditionalFields(ref document)
{
    Texts10 values;
    KLASYFIKATORY_INITUSE("Dokument_magazynowy", "id_dok_magazynowego", document, values, insertRecord);
    KLASYFIKATORY_ZAPISZ("Dokument_magazynowy", "id_dok_magazynowego", document, values);
}

ref create()
{
    const bool sale = TYPDH.TYP_DOKUMENTU == "s";
    const text signature = sale ? (isService() ? "SU" : "WZ") : (isService() ? "ZU" : "PZ");
    const ref type =
        one<ref>("select ID_TYPU from TYP_DOKUMENTU_MAGAZYNOWEGO where ID_FIRMY={} and SYGNATURA={}", GLO::ID_FIRMY, signature);
    if (type == 0 || TYPDMAG.read(type))
        return noDocument(sale ? "Brak zdefiniowanego typu dokumentu magazynowego WZ/SU!"
                               : "Brak zdefiniowanego typu dokumentu magazynowego PZ/ZU!");
    if (!isService() && !may("DDokMag", ART.ID_MAGAZYNU, type))
        return noDocument(withMissingRight("Brak uprawnień na dodawanie dokumentów wybranego typu!", "DDokMag"));
    const auto numbering = Numbering::read(Numbering::Of::warehouseDocument, type, ART.ID_MAGAZYNU);
    const auto made = tryOne<ref>(call(QZ_DodajWTleDokumentMagazynowy{.company = GLO::ID_FIRMY,
                                                                      .invoice = DOKH.ID_DOKUMENTU_HANDLOWEGO,
                                                                      .warehouse = ART.ID_MAGAZYNU,
                                                                      .day = sale ? DOKH.DATA_SPRZEDAZY : DOKH.DATA_WPLYWU,
                                                                      .type = type,
                                                                      .contractor = DOKH.ID_KONTRAHENTA,
                                                                      .receipt = !sale,
                                                                      .issue = sale,
                                                                      .kind = sale ? "WZ" : "PZ",
                                                                      .valuation = TYPDMAG.WYCENA,
                                                                      .mode = DOKH.OBLICZANIE_WG_CEN,
                                                                      .user = GLO::ID_UZYTKOWNIKA,
                                                                      .format = numbering.format,
                                                                      .perWarehouse = numbering.perWarehouse != 0,
                                                                      .restart = numbering.restart,
                                                                      .registration = DOKH.TRYBREJESTRACJI,
                                                                      .invoiceNumber = DOKH.NUMER,
                                                                      .marginVat = DOKH.MARZOWY == 1,
                                                                      .remarks = DOMYSLNYOPISDOK(DescriptionOf::warehouseDocument, type)}));
    if (!made) return noDocument(FILEERRORMSG());
    DodajDMFaktury(DOKH.ID_DOKUMENTU_HANDLOWEGO, ART.ID_MAGAZYNU, *made, 0, articleClass());
    presetAdditionalFields(*made);
    return *made;
}

}

bool takeBackgroundDocument()
{
    ref document = PodajDMFaktury(DOKH.ID_DOKUMENTU_HANDLOWEGO, ART.ID_MAGAZYNU, articleClass());
    const bool hasGoods = TYPDH.TYP_DOKUMENTU == "s" || TYPDH.TYP_DOKUMENTU == "z";
    if (document == 0 && hasGoods) {
        document = create();
        if (document == 0) return false;
    }
    if (DOKMAG.read(document)) {
        MSG_OSTRZEZENIE("Brak nagłówka dokumentu magazynowego!");
        return false;
    }
    if (DOKMAG.WARTOSC_NETTO != 0 && !KontrolaEdycjiDokMag()) return false;
    DOKMAG.DATA = DOKH.DATA_SPRZEDAZY;
    return true;
}
