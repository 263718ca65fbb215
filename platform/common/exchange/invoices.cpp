// Commercial documents in XML files. A sale that is imported is a new document of today; a purchase keeps its supplier's days and number.
#include "platform/common/exchange/exchange.hpp"
#include "platform/common/exchange/files.hpp"
#include "platform/common/printouts/contents.hpp"
#include "platform/common/printouts/files.hpp"
#include "platform/procedures/commercial/header.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/rights/fields.hpp"
#include "platform/services/command.hpp"
#include "platform/services/documentrights.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/rights.hpp"
#include "platform/tables/globals.hpp"

namespace {
constexpr text headers = "DOKUMENT_HANDLOWY";

struct ForeignInvoice : ForeignFields {
    COLUMN(std::string, SYGNATURA);
    COLUMN(std::string, NUMER);
    COLUMN(date,        DATA_WYSTAWIENIA);
    COLUMN(date,        DATA_SPRZEDAZY);
    COLUMN(date,        DATA_WPLYWU);
    COLUMN(date,        DATA_OTRZYMANIA);
    COLUMN(date,        TERMIN_PLAT);
    COLUMN(std::string, KONTRAHENT);
    COLUMN(std::string, NIP);
    COLUMN(std::string, OBLICZANIE_WG_CEN);
    COLUMN(Text<50>,    FORMA_PLATNOSCI);
    COLUMN(byte,        TRYBREJESTRACJI);
    COLUMN(byte,        DOK_KOREKTY);
    COLUMN(byte,        KOLEJNA_ZALICZKOWA);  // any member of a chain of advances but the first
    COLUMN(byte,        DOK_WAL);
    COLUMN(byte,        DOK_WAL_KRAJOWY);
    COLUMN(std::string, SYM_WAL);
    COLUMN(Decimal<8>,  PRZELICZNIK_WAL);
    COLUMN(date,        DATA_KURS_WAL);
    COLUMN(Decimal<8>,  PRZELICZNIK_WAL_PZ);
    COLUMN(date,        DATA_KURS_WAL_PZ);
    COLUMN(byte,        TROJSTRONNY_UE);
    COLUMN(byte,        WEWNETRZNY);
    COLUMN(byte,        METODA_KASOWA);
    COLUMN(byte,        MARZOWY);
    COLUMN(Text<50>,    MARZOWY_OPIS);
    COLUMN(byte,        ODWROTNY);
    COLUMN(decimal,     WARTOSC_NETTO);
    COLUMN(decimal,     WARTOSC_BRUTTO);
    COLUMN(Text<1000>,  UWAGI);
    COLUMN(Text<50>,    ODEBRAL);
    COLUMN(byte,        MP);
    COLUMN(byte,        GRUPUJ_POZYCJE);
    COLUMN(byte,        UPROSZCZONY);
};

void writeInvoice(const Xml& file, ref id)
{
    auto document = commercialDocument(id);
    ForeignInvoice header;
    Record(header).copyFrom(document);
    header.KOLEJNA_ZALICZKOWA = document.ID_FZAL_ORG && document.ID_FZAL_ORG != id;
    header.NIP = contractorAddress(document.ID_KONTRAHENTA, document).NIP;
    const bool withPrices = mayPrintPrices(document);
    if (!withPrices) header.WARTOSC_NETTO = header.WARTOSC_BRUTTO = 0;
    const Xml xml = file.add("DOKUMENT");
    xml.add("NAGLOWEK", header);
    exchange_file::writePositions(
        xml,
        sqlText("ID_DOK_HANDLOWEGO={} and ID_POW_KOREKTY is not null and RODZAJ_POZYCJI={}", id, document.TYP_DOKUMENTU == "s" ? "R" : "P"),
        {withPrices, may("ArtykCenOZ", document.ID_MAGAZYNU)});
}

// An import gets new numbers, so nothing in a file could name the document that another one arises from.
void refuseDerived(const ForeignInvoice& header)
{
    if (header.DOK_KOREKTY) throw Refusal("Korekty nie można importować: wystawia się ją do dokumentu korygowanego (Ctrl+K).");
    if (header.KOLEJNA_ZALICZKOWA)
        throw Refusal("Kolejnej faktury zaliczkowej ani końcowej nie można importować: wystawia się ją do początkowej (Ctrl+Z).");
    if (header.TRYBREJESTRACJI == invoices::nonTurnover)
        throw Refusal("Faktury do paragonów nie można importować: wystawia się ją do zaznaczonych paragonów.");
}

// The columns of a copy that an import fills by rules of its own.
constexpr text handled = "OBLICZANIE_WG_CEN, FORMA_PLATNOSCI, DOK_WAL, DOK_WAL_KRAJOWY, SYM_WAL, PRZELICZNIK_WAL, DATA_KURS_WAL,"
                         " PRZELICZNIK_WAL_PZ, DATA_KURS_WAL_PZ, TROJSTRONNY_UE, WEWNETRZNY, METODA_KASOWA, MARZOWY, ODWROTNY";

ref typeOf(const ForeignInvoice& header)
{
    using namespace invoices;
    const auto found = database().select<ref, bool>("select ID_TYPU, TYP_DOKUMENTU='s' from TYP_DOKUMENTU_HANDLOWEGO where ID_FIRMY={}"
                                                    " and SYGNATURA={} and SYGNATURA<>'FN' and TYP_DOKUMENTU in ('s','z') and AKTYWNY=1",
                                                    GLO::ID_FIRMY, header.SYGNATURA);
    if (found.empty()) throw Refusal("Dokumentów " + header.SYGNATURA + " nie można importować jako dokumentów handlowych!");
    const auto [type, sale] = found[0];
    const int state = header.TRYBREJESTRACJI;
    if (state != ordinary && state != unregistered && state != pattern && state != (sale ? invoices::advance : deferred))
        throw Refusal("Niepoprawny tryb rejestracji dokumentu " + header.SYGNATURA + "!");
    if (!may("DDokHandl", GLO::ID_MAGAZYNU, type))
        throw Refusal(withMissingRight("Brak uprawnień na dodawanie dokumentów tego typu!", "DDokHandl"));
    return type;
}

// The rates are the file's; the form lets the user take others.
void takeCurrency(Server& db, ref invoice, const ForeignInvoice& header)
{
    exchange_file::refuseUnfitCurrency(header.SYM_WAL, header.PRZELICZNIK_WAL);
    const bool ownCostRate = header.PRZELICZNIK_WAL_PZ > 0;
    updateRow(db, headers, invoice,
              {{"DOK_WAL", 1},
               {"DOK_WAL_KRAJOWY", header.DOK_WAL_KRAJOWY != 0},
               {"TROJSTRONNY_UE", header.TROJSTRONNY_UE != 0},
               {"SYM_WAL", header.SYM_WAL},
               {"PRZELICZNIK_WAL", header.PRZELICZNIK_WAL},
               {"DATA_KURS_WAL", header.DATA_KURS_WAL},
               {"PRZELICZNIK_WAL_PZ", ownCostRate ? header.PRZELICZNIK_WAL_PZ : header.PRZELICZNIK_WAL},
               {"DATA_KURS_WAL_PZ", ownCostRate ? header.DATA_KURS_WAL_PZ : header.DATA_KURS_WAL}});
}

// The month of its VAT follows from its days. They take the right of typing them.
void takeSuppliersDays(Server& db, ref invoice, const ForeignInvoice& header)
{
    const date issued = header.DATA_WYSTAWIENIA, sold = header.DATA_SPRZEDAZY ? header.DATA_SPRZEDAZY : issued;
    updateRow(db, headers, invoice,
              {{"DATA_WYSTAWIENIA", issued},
               {"DATA_SPRZEDAZY", sold},
               {"DATA_WPLYWU", header.DATA_WPLYWU ? header.DATA_WPLYWU : sold},
               {"DATA_OTRZYMANIA", std::max(header.DATA_OTRZYMANIA, issued)}});
}

struct TypedNumber : Group {
    COLUMN(Text<30>, NUMER);
};
// Where the firm numbers its purchases itself, their own number stands as what they are based on.
void takeSuppliersNumber(Server& db, const invoices::Invoice& h, text number)
{
    if (numbering::formatOf(db, h.subject()).mode == numbering::automatic)
        return updateRow(db, headers, h.id(), {{"NUMER_PARAGONU", Text<30>(number)}});
    TypedNumber typed{.NUMER = number};
    db.execute("insert into DOKUMENT_WPISANY (ID_DOKUMENTU_HANDLOWEGO, WARTOSCI) values ({}, {})", h.id(), toXml(typed));
}

Imported addInvoice(const Xml& xml)
{
    Server& db = database();
    ForeignInvoice header;
    xml.child("NAGLOWEK").read(header);
    refuseDerived(header);
    const ref type = typeOf(header), contractor = exchange_file::contractorOf(header.KONTRAHENT, header.NIP);
    if (!contractor) throw Refusal("Dokument nie ma kontrahenta!");
    const ref id = invoices::add(
        db, {.type = type, .warehouse = GLO::ID_MAGAZYNU, .contractor = contractor, .user = GLO::ID_UZYTKOWNIKA, .day = TODAY()});
    const bool sale = invoices::readInvoice(db, id).sells();  // which says how this firm is taxed, and whether the buyer belongs to it
    const bool suppliers = !sale && header.SYGNATURA != "FR";
    if (suppliers && header.DATA_WYSTAWIENIA && mayWrite(headers, "DATA_WYSTAWIENIA", GLO::ID_MAGAZYNU, type))
        takeSuppliersDays(db, id, header);
    if (header.DOK_WAL) takeCurrency(db, id, header);
    const bool dated = header.DATA_WYSTAWIENIA && header.TERMIN_PLAT > header.DATA_WYSTAWIENIA;
    updateRow(db, headers, id,
              {{"OBLICZANIE_WG_CEN", isGross(header.OBLICZANIE_WG_CEN) ? "Brutto" : "Netto"},
               {"FORMA_PLATNOSCI", header.FORMA_PLATNOSCI},
               {"TERMIN_PLAT", invoices::readInvoice(db, id).DATA_WYSTAWIENIA + (dated ? header.TERMIN_PLAT - header.DATA_WYSTAWIENIA : 0)},
               {"ID_PRACOWNIKA", GLO::ID_PRACOWNIKA},
               {"TRYBREJESTRACJI", header.TRYBREJESTRACJI},
               {"ODWROTNY", header.ODWROTNY != 0}});
    if (!sale) updateRow(db, headers, id, {{"WEWNETRZNY", header.WEWNETRZNY != 0}, {"METODA_KASOWA", header.METODA_KASOWA != 0}});
    takeDetails(headers, id, header, std::string(handled) + (sale ? ", MP" : ""));
    if (header.MARZOWY) updateRow(db, headers, id, {{"MARZOWY", 1}});
    invoices::bringWithinRights(db, id);
    if (suppliers) takeSuppliersNumber(db, invoices::readInvoice(db, id), header.NUMER);
    return addInvoicePositions(id, exchange_file::positionsIn({xml}));
}
}

void XMLEXPORT(XmlDocuments kind)
{
    if (kind != XmlDocuments::commercial) return exchange_file::exchangeOrders(0, Exchange::exportDocuments);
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
    if (kind != XmlDocuments::commercial) return exchange_file::exchangeOrders(0, Exchange::importDocuments);
    doneOrWarned([] {
        const auto documents = exchange_file::askAndRead();
        if (!documents) return;
        constexpr int16 commercialKind = 2;
        std::vector<ref> added;
        exchange_file::addDocuments(*documents, headers, [&](const Xml& each) {
            const Imported one = addInvoice(each);
            added.push_back(one.document);
            return one;
        });
        for (ref id : added) {  // so that Popraw resumes them
            UnapprovedDocument& left = DOKNIEZATWQ.emplace_back();
            left.RODZAJ = commercialKind;
            left.ID = id;
        }
    });
}
