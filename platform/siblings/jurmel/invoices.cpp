// Commercial documents in XML files. An import is a new document of today; the file's number and totals only inform.
#include "platform/procedures/commercial/invoices.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/services/vestran/documentrights.hpp"
#include "platform/services/vestran/marks.hpp"
#include "platform/services/vestran/messages.hpp"
#include "platform/services/vestran/rights.hpp"
#include "platform/siblings/halveto/contents.hpp"
#include "platform/siblings/halveto/files.hpp"
#include "platform/siblings/jurmel/exchange.hpp"
#include "platform/siblings/jurmel/files.hpp"
#include "platform/tables/globals.hpp"

namespace {
struct ForeignInvoice : Group {
    COLUMN(std::string, SYGNATURA);
    COLUMN(std::string, NUMER);
    COLUMN(date,        DATA_WYSTAWIENIA);
    COLUMN(date,        DATA_SPRZEDAZY);
    COLUMN(date,        TERMIN_PLAT);
    COLUMN(std::string, KONTRAHENT);
    COLUMN(std::string, NIP);
    COLUMN(std::string, OBLICZANIE_WG_CEN);
    COLUMN(Text<50>,    FORMA_PLATNOSCI);
    COLUMN(byte,        TRYBREJESTRACJI);
    COLUMN(byte,        DOK_WAL);
    COLUMN(std::string, SYM_WAL);
    COLUMN(byte,        MARZOWY);
    COLUMN(byte,        ODWROTNY);
    COLUMN(decimal,     WARTOSC_NETTO);
    COLUMN(decimal,     WARTOSC_BRUTTO);
    COLUMN(Text<1000>,  UWAGI);
};

void writeInvoice(const Xml& file, ref id)
{
    auto document = commercialDocument(id);
    ForeignInvoice header;
    const Record from(document), to(header);
    for (std::size_t i = 0; i < to.size(); ++i)
        if (const Field own = from.field(to.nameOf(to.field(i)))) to.field(i).set(own.value());
    header.NIP = contractorAddress(document.ID_KONTRAHENTA).NIP;
    const Xml xml = file.add("DOKUMENT");
    xml.add("NAGLOWEK", header);
    exchange_file::writePositions(
        xml,
        sqlText("ID_DOK_HANDLOWEGO={} and ID_POW_KOREKTY is not null and RODZAJ_POZYCJI={}", id, document.TYP_DOKUMENTU == "s" ? "R" : "P"),
        maySeePrices(document));
}

ref typeOf(const ForeignInvoice& header)
{
    const ref type = database().value<ref>(
        "select ID_TYPU from TYP_DOKUMENTU_HANDLOWEGO where ID_FIRMY={} and SYGNATURA={} and TYP_DOKUMENTU in ('s','z') and AKTYWNY=1",
        GLO::ID_FIRMY, header.SYGNATURA);
    if (!type) throw Refusal("Dokumentów " + header.SYGNATURA + " nie można importować jako dokumentów handlowych!");
    if (header.TRYBREJESTRACJI != warehouse::ordinary || header.DOK_WAL || header.MARZOWY || header.ODWROTNY)
        throw Refusal("Importować można tylko zwykłe dokumenty w walucie bazowej, bez marży i odwrotnego obciążenia!");
    if (!POBIERZUPRAWNIENIE("DDokHandl", GLO::ID_MAGAZYNU, type) || !POBIERZUPRAWNIENIE("DDokMag", GLO::ID_MAGAZYNU))
        throw Refusal("Brak uprawnień na dodawanie dokumentów tego typu!");
    return type;
}

ref addInvoice(const Xml& xml)
{
    Server& db = database();
    ForeignInvoice header;
    xml.child("NAGLOWEK").read(header);
    const ref type = typeOf(header), contractor = exchange_file::contractorOf(header.KONTRAHENT, header.NIP);
    if (!contractor) throw Refusal("Dokument nie ma kontrahenta!");
    const ref id = invoices::add(
        db, {.type = type, .warehouse = GLO::ID_MAGAZYNU, .contractor = contractor, .user = GLO::ID_UZYTKOWNIKA, .day = TODAY()});
    const bool dated = header.DATA_WYSTAWIENIA && header.TERMIN_PLAT > header.DATA_WYSTAWIENIA;
    updateRow(db, "DOKUMENT_HANDLOWY", id,
              {{"OBLICZANIE_WG_CEN", isGross(header.OBLICZANIE_WG_CEN) ? "Brutto" : "Netto"},
               {"FORMA_PLATNOSCI", header.FORMA_PLATNOSCI},
               {"TERMIN_PLAT", TODAY() + (dated ? header.TERMIN_PLAT - header.DATA_WYSTAWIENIA : 0)},
               {"ID_PRACOWNIKA", GLO::ID_PRACOWNIKA},
               {"UWAGI", header.UWAGI}});
    addInvoicePositions(id, exchange_file::positionsIn({xml}));
    return id;
}
}

void XMLEXPORT(XmlDocuments kind)
{
    if (kind != XmlDocuments::commercial) return exchange_file::exchangeOrders(0, exchange_file::exportDocuments);
    doneOrWarned([] {
        const std::vector<ref> ids = markedIds(MarkKind::commercialDocuments);
        if (ids.empty()) throw Refusal("Nie zaznaczono żadnych dokumentów handlowych!");
        const Xml file(exchange_file::root);
        for (ref id : ids) writeInvoice(file, id);
        exchange_file::save(file, ids.size() == 1 ? CLIP(commercialDocument(ids[0]).NUMER) : "Dokumenty handlowe");
    });
}

void XMLIMPORT(XmlDocuments kind)
{
    if (kind != XmlDocuments::commercial) return exchange_file::exchangeOrders(0, exchange_file::importDocuments);
    doneOrWarned([] {
        const auto documents = exchange_file::askAndRead();
        if (!documents) return;
        constexpr int16 commercialKind = 2;
        std::vector<ref> added;
        exchange_file::addDocuments(*documents, [&](const Xml& each) { added.push_back(addInvoice(each)); });
        for (ref id : added) {  // so that Popraw resumes them
            UnapprovedDocument& left = DOKNIEZATWQ.emplace_back();
            left.RODZAJ = commercialKind;
            left.ID = id;
        }
    });
}
