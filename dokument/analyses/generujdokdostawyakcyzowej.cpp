// Excise goods travel with a delivery document: the server makes it, this tells its number and offers to print it.
#include "dokument/analyses.hpp"
#include "platform/common/printouts/printouts.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/dokument_handlowy.hpp"
#include "platform/tables/dokument_magazynowy.hpp"
#include "platform/tables/globals.hpp"

namespace {

constexpr byte noExciseDocuments = 2;  // AKCYZA_ZWOLNIONY
constexpr text forWarehouseDocument = "call HX_GenerujDostaweAkcyzowa({},{},{})";
constexpr text forCommercialDocument = "call HX_GenerujDostaweAkcyzowaDH({},{},{})";

std::string generation(text call, ref document) { return sqlText(call, GLO::ID_FIRMY, document, GLO::ID_UZYTKOWNIKA); }

void print(ref exciseDocument)
{
    PARAMETRYRPORTUG = {};
    WYBIERZ_RAPORT("HX_AkcyzaDom", "HX_AkcyzaDom", exciseDocument);
}

// `condition` is on the warehouse documents, m.
void offerPrinting(const std::string& condition)
{
    if (!confirmed("Czy wydrukować dokumenty dostaw akcyzowych?")) return;
    for (auto [document] : rows<ref>("select a.id_dok_dostawy from dokument_magazynowy m inner join akcyza_dostawa a "
                                     "on (m.id_dok_magazynowego=a.id_dok_magazynowego) where "
                                     + condition + " order by 1"))
        print(document);
}

void generateForWarehouseDocument(ref document)
{
    if (document <= 0 || DOKMAG.read(document) != 0) return;
    if (DOKMAG.RODZAJ_DOKUMENTU != "WZ" && DOKMAG.RODZAJ_DOKUMENTU != "PZ") return;
    auto made = tryRows<ref, std::string>(generation(forWarehouseDocument, document));
    if (made.failed) MSG_OSTRZEZENIE(FILEERRORMSG());
    if (made.empty()) return;
    auto& [id, number] = made[0];
    MSG_INFORMACJA("Wygenerowano dokument dostawy akcyzowej numer " + number);
    if (confirmed("Czy wydrukować dokument dostawy akcyzowej?")) print(id);
}

bool generateForCommercialDocument(ref document)
{
    if (DOKH.ID_DOKUMENTU_HANDLOWEGO <= 0 || DOKH.TRYBREJESTRACJI != Registration::ordinary) return true;
    auto made = tryRows<ref, std::string>(generation(forCommercialDocument, document));
    if (made.failed) MSG_OSTRZEZENIE(FILEERRORMSG());
    if (made.empty()) return !made.failed;
    Text<500> numbers;
    for (auto& [id, number] : made) numbers += (numbers.empty() ? "" : ",") + number;
    MSG_INFORMACJA("Wygenerowano dokumenty dostawy akcyzowej numer:|" + numbers);
    offerPrinting(sqlText("m.id_dokumentu_handlowego={}", document));
    return true;
}

// `documents` selects id and number. False = the user did not want it.
bool generateForEach(text call, const std::string& documents)
{
    if (!confirmed("Czy wystawić dokumenty dostawy akcyzowej dla zaznaczonych dokumentów?")) return false;
    for (auto& [document, number] : rows<ref, std::string>(documents + " order by 1"))
        if (!EXECSQLWIN(generation(call, document), "Generacja dostawy akcyzowej " + number)
            && confirmed("Czy przerwać generowanie dokumentów dostawy akcyzowej?"))
            break;
    return true;
}

void generateForMarked(bool commercial, int32 marks)
{
    std::string marked = " in (" + markedSelect(marks) + ")";
    if (!commercial) {
        generateForEach(forWarehouseDocument, "select id_dok_magazynowego,numer from dokument_magazynowy "
                                              "where rodzaj_dokumentu in ('WZ','PZ') and id_dok_magazynowego"
                                                  + marked);
        offerPrinting("m.id_dok_magazynowego" + marked);
    } else if (generateForEach(forCommercialDocument, "select id_dokumentu_handlowego,numer from dokument_handlowy "
                                                      "where trybrejestracji=0 and id_dokumentu_handlowego"
                                                          + marked))
        offerPrinting("m.id_dokumentu_handlowego" + marked);
}

}

bool makeExciseDeliveriesOfInvoice(ref document) { return generateForCommercialDocument(document); }
void makeExciseDeliveriesOfMarkedInvoices(int32 marks) { generateForMarked(true, marks); }

byte GENERUJDOKDOSTAWYAKCYZOWEJ(ref document, DocumentFamily family, int32 marks, byte single)
{
    bool commercial = family == DocumentFamily::commercial;
    ref contractor = commercial ? DOKH.ID_KONTRAHENTA : DOKMAG.ID_KONTRAHENTA;
    if (one<byte>("select AKCYZA_ZWOLNIONY from kontrahent with (nolock) where id_kontrahenta={}", contractor) == noExciseDocuments)
        return 0;
    if (marks != 0 && single != 1) generateForMarked(commercial, marks);
    else if (commercial) return generateForCommercialDocument(document);
    else generateForWarehouseDocument(document);
    return 1;
}
