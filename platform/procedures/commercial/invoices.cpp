#include "platform/procedures/commercial/invoices.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/settlements/settlements.hpp"
#include "platform/procedures/warehouse/documents.hpp"
#include "platform/procedures/warehouse/totals.hpp"

namespace invoices {
namespace {
constexpr text headers = "DOKUMENT_HANDLOWY";
constexpr int advanceInvoice = 3;  // TRYBREJESTRACJI
const std::string vatTables[] = {"INTER_DOKH_VAT", "INTER_DOKH_VAT_UE", "INTER_DOK_VAT"};

struct Invoice : Group {
    COLUMN(ref,      ID_FIRMY);
    COLUMN(ref,      ID_MAGAZYNU);
    COLUMN(ref,      ID_TYPU);
    COLUMN(Text<2>,  TYP_DOKUMENTU);
    COLUMN(int32,    AUTONUMER);
    COLUMN(Text<30>, NUMER);
    COLUMN(date,     DATA_WYSTAWIENIA);
    COLUMN(date,     TERMIN_PLAT);
    COLUMN(ref,      payer, "= coalesce(ID_PLATNIKA, ID_KONTRAHENTA)");
    COLUMN(Text<6>,  OBLICZANIE_WG_CEN);
    COLUMN(Text<50>, FORMA_PLATNOSCI);
    COLUMN(byte,     DOK_WAL);
    COLUMN(Text<3>,  SYM_WAL);
    COLUMN(byte,     TRYBREJESTRACJI);
    COLUMN(ref,      SEMAFOR);
    COLUMN(byte,     FISKALNY_OK);
    COLUMN(bool,     corrected, "= DOK_KOREKTY = 1 or ID_OST_KOREKTY <> ID_DOKUMENTU_HANDLOWEGO");
    COLUMN(bool,     european, "= (select SYGNATURA like '%UE%' from TYP_DOKUMENTU_HANDLOWEGO t where t.ID_TYPU = h.ID_TYPU)");
};

Invoice readInvoice(Server& db, ref id)
{
    auto found = readOne<Invoice>(db, "from DOKUMENT_HANDLOWY h where ID_DOKUMENTU_HANDLOWEGO = {}", id);
    if (!found) throw Refusal("Nie znaleziono dokumentu handlowego!");
    return *found;
}

std::string whereInvoice(ref id) { return sqlText(" where ID_DOKUMENTU_HANDLOWEGO = {}", id); }

void copyRows(Server& db, const std::string& from, const std::string& into, ref invoice)
{
    std::string columns = columnsOf(from);
    db.execute("delete from " + into + whereInvoice(invoice));
    db.execute("insert into " + into + " (" + columns + ") select " + columns + " from " + from + whereInvoice(invoice));
}

bool changedByHand(Server& db, const std::string& table, ref invoice)
{
    std::string flag = table == "INTER_DOK_VAT" ? "MODYFIKOWANY" : "CZY_MODYFIKOWANO";
    return anyRow(db, "from " + table + whereInvoice(invoice) + " and " + flag + " = 1");
}

bool agreesWithHeader(Server& db, const std::string& table, ref invoice)
{
    return anyRow(db, "from DOKUMENT_HANDLOWY" + whereInvoice(invoice)
                          + " and (WARTOSC_NETTO, WARTOSC_BRUTTO) ="
                            " (select round(sum(NETTO), 2), round(sum(NETTO + VAT), 2) from "
                          + table + whereInvoice(invoice) + ")");
}

void registerVat(Server& db, ref invoice, const Invoice& h, text mode, const std::string& positions)
{
    for (auto [day, document] : db.select<date, ref>("select d.DATA_VAT, min(d.ID_DOK_MAGAZYNOWEGO) from POZYCJA_DOKUMENTU_MAGAZYNOWEGO p"
                                                     " join DOKUMENT_MAGAZYNOWY d on d.ID_DOK_MAGAZYNOWEGO = p.ID_DOK_MAGAZYNOWEGO where "
                                                     + positions + " group by 1")) {
        Calendar when = calendarOf(day);
        for (const warehouse::VatLine& line : warehouse::vatLines(db, positions + sqlText(" and d.DATA_VAT = {}", day), mode))
            insertRow(db, "INTER_DOK_VAT",
                      {
                          {"ID_DOKUMENTU_HANDLOWEGO", invoice},
                          {"ID_DOK_MAGAZYNOWEGO", document},
                          {"DATA_VAT", day},
                          {"KOD_VAT", line.code},
                          {"NETTO", line.base.net},
                          {"VAT", line.base.vat()},
                          {"NETTO_WAL", line.currency.net},
                          {"VAT_WAL", line.currency.vat()},
                          {"SPRZEDAZ", h.TYP_DOKUMENTU == "s"},
                          {"ZAKUP", h.TYP_DOKUMENTU == "z"},
                          {"MIESIAC", when.month},
                          {"KWARTAL", (when.month + 2) / 3},
                          {"ROK", when.year},
                      });
    }
}
}

void beginChange(Server& db, ref invoice, ref user)
{
    Invoice h = readInvoice(db, invoice);
    warehouse::refuseForeignLock(h.SEMAFOR, user);
    if (h.FISKALNY_OK) throw Refusal("Nie można zmienić dokumentu powiązanego z zafiskalizowanym dokumentem handlowym!");
    if (h.DOK_WAL) throw Refusal("Nie można zmienić dokumentu powiązanego z walutowym dokumentem handlowym!");
    if (h.corrected) throw Refusal("Nie można zmienić dokumentu, ponieważ istnieją korekty do jego dokumentu handlowego!");
    lock(db, invoice, user);
}

void lock(Server& db, ref invoice, ref user)
{
    Invoice h = readInvoice(db, invoice);
    warehouse::refuseForeignLock(h.SEMAFOR, user);
    if (!user) throw Refusal("Nie podano użytkownika zmieniającego dokument!");
    if (h.SEMAFOR) throw Refusal("Dokument handlowy " + CLIP(h.NUMER) + " jest już otwarty do edycji!");
    copyRows(db, "DOKUMENT_HANDLOWY", "T_DOKUMENT_HANDLOWY", invoice);
    updateRow(db, headers, invoice, {{"FLAGA_STANU", +warehouse::changed}, {"SEMAFOR", user}});
}

void cancelChange(Server& db, ref invoice)
{
    if (!anyRow(db, "from T_DOKUMENT_HANDLOWY" + whereInvoice(invoice))) return;
    std::string columns = columnsOf(headers, {"ID_DOKUMENTU_HANDLOWEGO", "ID_ETYKIETY"}), where = whereInvoice(invoice);
    db.execute("update DOKUMENT_HANDLOWY set (" + columns + ") = (select " + columns + " from T_DOKUMENT_HANDLOWY" + where + ")" + where);
    db.execute("delete from T_DOKUMENT_HANDLOWY" + where);
    // The VAT check before saving may have filled the tables anew; what had been typed into them waits in their copies.
    if (agreesWithHeader(db, "INTER_DOKH_VAT", invoice) && agreesWithHeader(db, "INTER_DOK_VAT", invoice)) return;
    std::vector<std::string> typed;
    for (const std::string& table : vatTables) {
        if (!agreesWithHeader(db, "T_" + table, invoice)) db.execute("delete from T_" + table + where);
        else typed.push_back(table);
        db.execute("delete from " + table + where);
    }
    computeVat(db, invoice, readInvoice(db, invoice).OBLICZANIE_WG_CEN);
    for (const std::string& table : typed) copyRows(db, "T_" + table, table, invoice);
}

void computeVat(Server& db, ref invoice, text mode, ref document)
{
    Invoice h = readInvoice(db, invoice);
    for (const std::string& table : vatTables) {
        if (changedByHand(db, table, invoice)) copyRows(db, table, "T_" + table, invoice);
        db.execute("delete from " + table + whereInvoice(invoice));
    }
    std::string positions = sqlText("p.ID_DOK_HANDLOWEGO = {}", invoice);
    if (document) positions = sqlText("(" + positions + " or p.ID_DOK_MAGAZYNOWEGO = {})", document);
    for (const warehouse::VatLine& line : warehouse::vatLines(db, positions, mode)) {
        insertRow(db, "INTER_DOKH_VAT",
                  {{"ID_DOKUMENTU_HANDLOWEGO", invoice},
                   {"KOD_VAT", line.code},
                   {"NETTO", line.base.net},
                   {"VAT", line.base.vat()},
                   {"NETTO_WAL", line.currency.net},
                   {"VAT_WAL", line.currency.vat()}});
        if (h.european)
            insertRow(db, "INTER_DOKH_VAT_UE",
                      {{"ID_DOKUMENTU_HANDLOWEGO", invoice}, {"KOD_VAT", line.code}, {"NETTO", line.base.net}, {"VAT", line.base.vat()}});
    }
    registerVat(db, invoice, h, mode, positions);
}

ref approve(Server& db, ref invoice)
{
    Invoice h = readInvoice(db, invoice);
    std::string where = whereInvoice(invoice);
    // A purchase's VAT was computed and verified a moment ago; what was typed there stands.
    bool verified = changedByHand(db, "INTER_DOKH_VAT", invoice) || changedByHand(db, "INTER_DOK_VAT", invoice);
    if (!verified || h.TYP_DOKUMENTU == "s") computeVat(db, invoice, h.OBLICZANIE_WG_CEN);
    std::string table = changedByHand(db, "INTER_DOK_VAT", invoice) ? "INTER_DOK_VAT" : "INTER_DOKH_VAT";
    auto [net, gross, currencyNet, currencyGross] =
        db.select<Decimal<2>, Decimal<2>, Decimal<2>, Decimal<2>>(
              "select total(NETTO), total(NETTO + VAT), total(NETTO_WAL), total(NETTO_WAL + VAT_WAL) from " + table + where)
            .at(0);
    updateRow(db, headers, invoice,
              {{"WARTOSC_NETTO", net},
               {"WARTOSC_BRUTTO", gross},
               {"WARTOSC_NETTO_WAL", currencyNet},
               {"WARTOSC_BRUTTO_WAL", currencyGross},
               {"FLAGA_STANU", +warehouse::atRest},
               {"SEMAFOR", ref()}});
    db.execute("delete from T_DOKUMENT_HANDLOWY" + where);
    if (h.TRYBREJESTRACJI != warehouse::ordinary && h.TRYBREJESTRACJI != advanceInvoice && h.TRYBREJESTRACJI != warehouse::deferred)
        return 0;
    int sign = h.TYP_DOKUMENTU == "s" ? 1 : -1;
    return settlements::store(db, {settlements::ofInvoice, invoice, h.ID_FIRMY, h.ID_MAGAZYNU, h.payer, h.NUMER, h.DATA_WYSTAWIENIA,
                                   h.TERMIN_PLAT, h.FORMA_PLATNOSCI, sign * gross, h.DOK_WAL ? h.SYM_WAL : "", currencyGross});
}

std::vector<warehouse::Document> documentsOf(Server& db, ref invoice)
{
    return readAll<warehouse::Document>(db, "from DOKUMENT_MAGAZYNOWY" + whereInvoice(invoice) + " order by 1");
}

void undoEditOfDocuments(Server& db, ref invoice)
{
    using namespace warehouse;
    constexpr int attached = 10, detached = 11;  // FLAGA_STANU of a position, of a document
    for (const Document& d : documentsOf(db, invoice)) {
        std::string ofDocument = sqlText(" where ID_DOK_MAGAZYNOWEGO = {}", d.id());
        if (d.FLAGA_STANU == added) deleteDocument(db, d);
        else if (anyRow(db, "from POZYCJA_DOKUMENTU_MAGAZYNOWEGO" + ofDocument + " and FLAGA_STANU = {}", attached)) {
            db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set ID_DOK_HANDLOWEGO = null, FLAGA_STANU = 0" + ofDocument);
            db.execute("update DOKUMENT_MAGAZYNOWY set ID_DOKUMENTU_HANDLOWEGO = null, FLAGA_STANU = 0, SEMAFOR = null" + ofDocument);
        } else if (d.FLAGA_STANU == changed || d.FLAGA_STANU == detached) warehouse::cancelChange(db, d);
    }
}

void remove(Server& db, ref invoice, ref user)
{
    Invoice h = readInvoice(db, invoice);
    std::string where = whereInvoice(invoice);
    warehouse::refuseForeignLock(h.SEMAFOR, user);
    if (h.corrected) throw Refusal("Nie można usunąć dokumentu handlowego, ponieważ istnieją korekty do tego dokumentu!");
    if (anyRow(db, "from DOKUMENT_MAGAZYNOWY" + where + " and FLAGA_STANU = {}", +warehouse::changed))
        throw Refusal("Nie można usunąć dokumentu handlowego, ponieważ jego dokument magazynowy jest właśnie modyfikowany!");
    db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set ID_DOK_HANDLOWEGO = null where ID_DOK_HANDLOWEGO = {}", invoice);
    db.execute("update DOKUMENT_MAGAZYNOWY set ID_DOKUMENTU_HANDLOWEGO = null" + where);
    db.execute("update DOKUMENT_MAGAZYNOWY set ID_FAKTURY_RO = 0 where ID_FAKTURY_RO and ID_FAKTURY_RO = {}", invoice);
    db.execute("update INTER_FIN_ROZRACH set ID_FAKTURY = 0, FLAGA_STANU = 0 where ID_FAKTURY = {}", invoice);
    db.execute("delete from INTER_KOSZT_POZ where ID_KOSZTU in (select ID_KOSZTU from KOSZT_DOK_HANDL" + where + ")");
    db.execute("delete from ZAZNACZONE where UZYCIE = 4 and ID = {}", invoice);
    db.execute("delete from EDOKUMENT where UZYCIE = 4 and ID_OBIEKTU = {}", invoice);
    settlements::remove(db, settlements::ofInvoice, invoice);
    for (const std::string& table : vatTables) {
        db.execute("delete from " + table + where);
        db.execute("delete from T_" + table + where);
    }
    for (std::string table : {"KOSZT_DOK_HANDL", "ZAPLATA_WIELO_WAL", "DOK_ROZLICZ_TMP", "T_DOKUMENT_HANDLOWY", "DOKUMENT_HANDLOWY"})
        db.execute("delete from " + table + where);
    numbering::giveBack(db, {numbering::commercialDocument, h.ID_FIRMY, h.ID_MAGAZYNU, h.ID_TYPU, h.DATA_WYSTAWIENIA}, h.AUTONUMER);
}
}
