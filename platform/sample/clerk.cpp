#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/orders/orders.hpp"
#include "platform/procedures/rights/rights.hpp"
#include "platform/procedures/warehouse/calls.hpp"
#include "platform/procedures/warehouse/documents.hpp"
#include "platform/sample/company.hpp"

namespace sample {
using warehouse::Document;
using warehouse::readDocument;

namespace {
struct Stored : Group {
    COLUMN(ref,         ID_DOK_MAGAZYNOWEGO);
    COLUMN(ref,         ID_ARTYKULU);
    COLUMN(std::string, RODZAJ_POZYCJI);
    COLUMN(std::string, RODZAJ_ARTYKULU);
    COLUMN(std::string, JEDNOSTKA);
    COLUMN(decimal,     PRZELICZNIK);
    COLUMN(std::string, KOD_VAT);
    COLUMN(decimal,     CENA_NETTO);
    COLUMN(decimal,     CENA_BRUTTO);
    COLUMN(decimal,     RABAT);
};

struct Priced {
    std::string kind, unit, vatCode;
    Amount price;
};
Priced priced(Server& db, const Line& line, bool sale)
{
    auto [kind, unit, code, listed] =
        db.select<Text<1>, std::string, std::string, decimal>(
              "select a.RODZAJ, j.SKROT, case when {} then a.VAT_SPRZEDAZY else a.VAT_ZAKUPU end,"
              " case when {} then c.CENA_NETTO else a.CENA_ZAKUPU_NETTO end from ARTYKUL a left join JEDNOSTKA j"
              " on j.ID_JEDNOSTKI = a.ID_JEDNOSTKI left join CENA_ARTYKULU c on c.ID_ARTYKULU = a.ID_ARTYKULU and c.ID_CENY = a.ID_CENY_DOM"
              " where a.ID_ARTYKULU = {}",
              sale, sale, line.article)
            .at(0);
    return {kind, unit, code, fromNet(line.price != 0 ? line.price : listed, vatRate(db, code))};
}

ref employeeOf(Server& db, ref user) { return db.value<ref>("select ID_PRACOWNIKA from UZYTKOWNIK where ID_UZYTKOWNIKA = {}", user); }

void erase(Server& db, const Document& d, text action, ref user)
{
    db.query(call(QZ_AnulujDokumentMagazynowy{.document = d.id(), .action = action, .user = user}));
}
}

ref Clerk::document(ref type, const std::vector<Line>& lines, const Header& header)
{
    ref id;
    db.atomic([&] {
        id = open(type, header);
        for (const Line& line : lines) add(id, line);
        approve(id, header.deferred);
    });
    return id;
}

ref Clerk::open(ref type, const Header& h)
{
    const WorkingAs rights{worksAs};
    Document d = warehouse::headerOfType(db, type);
    bool transfer = d.RODZAJ_DOKUMENTU == "MW";
    ref contractor = transfer ? ref() : h.contractor ? h.contractor : d.ROZCHOD ? customer : supplier;
    Rows made = db.query(call(QZ_DodajDokumentMagazynowy{.warehouse = h.warehouse,
                                                         .day = h.day ? h.day : TODAY(),
                                                         .type = type,
                                                         .contractor = contractor,
                                                         .target = transfer ? h.target : ref(),
                                                         .receipt = d.PRZYCHOD == 1,
                                                         .issue = d.ROZCHOD == 1,
                                                         .kind = d.RODZAJ_DOKUMENTU,
                                                         .valuation = d.WYCENA,
                                                         .mode = d.BRUTTO_NETTO,
                                                         .user = h.user,
                                                         .registration = h.deferred && !d.ROZCHOD ? +warehouse::deferred : 0}));
    return fromValue<ref>(made.rows.at(0).at(0));
}

ref Clerk::add(ref document, const Line& line, ref delivery)
{
    const WorkingAs rights{worksAs};
    Document d = readDocument(db, document);
    Priced p = priced(db, line, d.WYCENA == "S");
    Rows made = db.query(call(QZ_ZatwierdzPozycje{.document = document,
                                                  .article = line.article,
                                                  .direction = line.quantity < 0 ? "P" : "",
                                                  .unit = p.unit,
                                                  .factor = 1,
                                                  .quantity = std::fabs(line.quantity),
                                                  .vatCode = p.vatCode,
                                                  .net = p.price.net,
                                                  .gross = p.price.gross,
                                                  .discountSign = 2,
                                                  .documentDiscountSign = 2,
                                                  .delivery = delivery,
                                                  .priceSource = line.price != 0 ? "m" : "k"}));
    return fromValue<ref>(made.rows.at(0).at(0));
}

void Clerk::setQuantity(ref position, decimal quantity)
{
    const WorkingAs rights{worksAs};
    Stored p = readOne<Stored>(db, "from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_POZ_DOK_MAG = {}", position).value();
    decimal packaging = p.RODZAJ_ARTYKULU == "O" ? quantity : 0;
    bool issue = p.RODZAJ_POZYCJI == "R";
    db.query(call(QZ_ZatwierdzZmianePozycji{.position = position,
                                            .direction = p.RODZAJ_POZYCJI,
                                            .unit = p.JEDNOSTKA,
                                            .factor = p.PRZELICZNIK,
                                            .vatCode = p.KOD_VAT,
                                            .net = p.CENA_NETTO,
                                            .gross = p.CENA_BRUTTO,
                                            .discount = std::fabs(p.RABAT),
                                            .discountSign = p.RABAT < 0 ? 0 : 2,
                                            .packagingIssued = issue ? packaging : 0,
                                            .packagingReceived = issue ? 0 : packaging,
                                            .quantity = quantity,
                                            .action = quantity == 0 ? "Del" : "Upd",
                                            .marginPrice = -1}));
}

void Clerk::change(ref document, ref user)
{
    const WorkingAs rights{worksAs};
    db.call("QZ_PoprawDokumentMagazynowyPre", document, readDocument(db, document).ID_DOKUMENTU_HANDLOWEGO, user);
}

void Clerk::approve(ref document, bool deferred)
{
    const WorkingAs rights{worksAs};
    constexpr int depositDays = 14;
    Document d = readDocument(db, document);
    auto [remarks, packagingOf] =
        db.select<std::string, ref>("select UWAGI, ID_RO from DOKUMENT_MAGAZYNOWY where ID_DOK_MAGAZYNOWEGO = {}", document).at(0);
    ref employee = employeeOf(db, d.SEMAFOR);
    if (d.FLAGA_STANU == warehouse::changed) {
        db.query(call(QZ_ZatwierdzZmianyDokumentuMagazynowego{.document = document,
                                                              .day = d.DATA,
                                                              .number = d.NUMER,
                                                              .contractor = d.ID_KONTRAHENTA,
                                                              .mode = d.BRUTTO_NETTO,
                                                              .user = d.SEMAFOR,
                                                              .employee = employee,
                                                              .remarks = remarks,
                                                              .packagingOf = packagingOf,
                                                              .packagingPayment = "przelew",
                                                              .packagingDays = depositDays}));
        return;
    }
    numbering::Format format = numbering::formatOf(db, d.subject());
    db.query(call(QZ_ZatwierdzDokumentMagazynowy{.document = document,
                                                 .day = d.DATA,
                                                 .contractor = d.RODZAJ_DOKUMENTU == "MW" ? ref(deferred) : d.ID_KONTRAHENTA,
                                                 .target = d.ID_MAGAZYNU_DOCELOWEGO,
                                                 .number = d.NUMER,
                                                 .format = format.pattern,
                                                 .perWarehouse = format.perWarehouse,
                                                 .numberingMode = format.mode,
                                                 .restart = format.restart,
                                                 .mode = d.BRUTTO_NETTO,
                                                 .till = till,
                                                 .user = d.SEMAFOR,
                                                 .employee = employee,
                                                 .remarks = remarks,
                                                 .packagingOf = packagingOf,
                                                 .packagingPayment = "przelew",
                                                 .packagingDays = depositDays}));
}

void Clerk::cancel(ref document)
{
    const WorkingAs rights{worksAs};
    Document d = readDocument(db, document);
    if (d.FLAGA_STANU != warehouse::changed) return erase(db, d, "Upd", d.SEMAFOR);
    db.call("QZ_AnulujZmianyDokumentuMagazynowego", document, d.ID_DOKUMENTU_HANDLOWEGO, "", d.ID_DOKUMENTU_HANDLOWEGO != 0);
}

void Clerk::remove(ref document, ref user)
{
    const WorkingAs rights{worksAs};
    erase(db, readDocument(db, document), "Del", user);
}

ref Clerk::article(text name, text kind, ref warehouse)
{
    constexpr decimal rate = 23;
    const Amount purchase = fromNet(10, rate), sale = fromNet(15, rate);
    ref id =
        insertRow(db, "ARTYKUL",
                  {
                      {"ID_MAGAZYNU", warehouse},
                      {"NAZWA", Text<40>(name)},
                      {"RODZAJ", kind},
                      {"VAT_ZAKUPU", "23"},
                      {"VAT_SPRZEDAZY", "23"},
                      {"ID_KATEGORII",
                       db.value<ref>("select ID_KATEGORII from KATEGORIA_ARTYKULU where ID_MAGAZYNU = {} and DOMYSLNA = 1", warehouse)},
                      {"ID_JEDNOSTKI", db.value<ref>("select ID_JEDNOSTKI from JEDNOSTKA_PODSTAWOWA where SKROT = 'szt'")},
                      {"ID_CENY_DOM", retailPrice},
                      {"CENA_ZAKUPU_NETTO", purchase.net},
                      {"CENA_ZAKUPU_BRUTTO", purchase.gross},
                      {"PODLEGA_RABATOWANIU", 1},
                      {"AKT_CEN_PRZY_DOSTAWIE", 1},
                      {"ZASADA_ZDEJMOWANIA_ZE_STANU", "DOMYSLNIE"},
                  });
    db.execute("update ARTYKUL set ID_ARTYKULU_PROD = ID_ARTYKULU, ID_JEDNOSTKI_ZAK = ID_JEDNOSTKI, ID_JEDNOSTKI_SPRZ = ID_JEDNOSTKI,"
               " ID_JEDNOSTKI_REF = ID_JEDNOSTKI, INDEKS_KATALOGOWY = {} where ID_ARTYKULU = {}",
               "ART-" + std::to_string(id), id);
    insertRow(db, "CENA_ARTYKULU",
              {{"ID_CENY", retailPrice},
               {"ID_ARTYKULU", id},
               {"CENA_NETTO", sale.net},
               {"CENA_BRUTTO", sale.gross},
               {"AKT_CEN_PRZY_DOSTAWIE", 1}});
    return id;
}

ref Clerk::contractor(text name)
{
    constexpr int days = 14, ordinaryPriority = 2;
    ref id = insertRow(db, "KONTRAHENT",
                       {
                           {"ID_FIRMY", company},
                           {"NAZWA", Text<50>(name)},
                           {"NAZWA_PELNA", name},
                           {"ODBIORCA", 1},
                           {"DOSTAWCA", 1},
                           {"PLATNIK_VAT", 1},
                           {"SYM_KRAJU", "PL"},
                           {"FORMA_PLATNOSCI", "przelew"},
                           {"TERMIN_NALEZNOSCI", days},
                           {"TERMIN_ZOBOWIAZAN", days},
                           {"PRIORYTET", ordinaryPriority},
                           {"PODLEGA_PROMOCJI", 1},
                           {"ID_GRUPY", db.value<ref>("select ID_GRUPY from GRUPA_KONTRAHENTA where DOMYSLNA = 1")},
                           {"ID_KLASYFIKACJI", db.value<ref>("select ID_KLASYFIKACJI from KLASYFIKACJA_KONTRAHENTA where DOMYSLNA = 1")},
                       });
    updateRow(db, "KONTRAHENT", id, {{"ID_PLATNIKA", id}});
    return id;
}

ref Clerk::order(const std::vector<Line>& lines, ref contractor)
{
    constexpr int daysToDeliver = 7, ordinaryPriority = 2;
    bool sale = contractor != supplier;
    int side = sale ? orders::fromCustomer : orders::toSupplier;
    ref id;
    db.atomic([&] {
        numbering::Number number = numbering::take(db, {numbering::order, company, mainWarehouse, sale ? type::ZO : type::ZD, TODAY()});
        id = insertRow(db, "ZAMOWIENIE",
                       {
                           {"ID_FIRMY", company},
                           {"ID_MAGAZYNU", mainWarehouse},
                           {"ID_KONTRAHENTA", contractor},
                           {"NUMER", number.shown},
                           {"AUTONUMER", number.figure},
                           {"DATA", TODAY()},
                           {"DATA_REALIZACJI", TODAY() + daysToDeliver},
                           {"TYP", side},
                           {"PRIORYTET_ZAMOWIENIA", sale ? ordinaryPriority : 0},
                           {"AUTO_REZERWACJA", sale ? 1 : 2},
                           {"OBLICZANIE_WG_CEN", "Netto"},
                           {"STAN_REALIZ", "N"},
                           {"ID_UZYTKOWNIKA", administrator},
                           {"ID_PRACOWNIKA", administratorEmployee},
                           {"FORMA_PLATNOSCI", "przelew"},
                       });
        for (const Line& line : lines) {
            Priced p = priced(db, line, sale);
            orders::followRealization(db, insertRow(db, "POZYCJA_ZAMOWIENIA",
                                                    {
                                                        {"ID_ZAMOWIENIA", id},
                                                        {"ID_ARTYKULU", line.article},
                                                        {"TYP", side},
                                                        {"KOD_VAT", p.vatCode},
                                                        {"ZAMOWIONO", line.quantity},
                                                        {"DO_REZ_USER", sale ? line.quantity : 0},
                                                        {"JEDNOSTKA", p.unit},
                                                        {"CENA_NETTO", p.price.net},
                                                        {"CENA_BRUTTO", p.price.gross},
                                                    }));
        }
        orders::recompute(db, id);
    });
    return id;
}

decimal Clerk::stock(ref article) { return db.value<decimal>("select STAN from ARTYKUL where ID_ARTYKULU = {}", article); }

decimal Clerk::available(ref article)
{
    return db.value<decimal>("select STAN - ILOSC_EDYTOWANA - ZAREZERWOWANO from ARTYKUL where ID_ARTYKULU = {}", article);
}

std::string Clerk::number(ref document) { return readDocument(db, document).NUMER; }

std::vector<ref> Clerk::positions(ref document)
{
    return readIds(db, "select ID_POZ_DOK_MAG from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_DOK_MAGAZYNOWEGO = {} order by 1", document);
}
}
