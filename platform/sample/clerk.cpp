#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/orders/reservations.hpp"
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
    db.call("QZ_AnulujDokumentMagazynowy", d.id(), d.ID_DOKUMENTU_HANDLOWEGO, company, d.ID_MAGAZYNU, d.ID_TYPU, d.DATA, d.AUTONUMER,
            action, 0, user, 1);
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
    Document d = warehouse::headerOfType(db, type);
    bool transfer = d.RODZAJ_DOKUMENTU == "MW";
    ref contractor = transfer ? ref() : h.contractor ? h.contractor : d.ROZCHOD ? customer : supplier;
    Rows made = db.call("QZ_DodajDokumentMagazynowy", h.warehouse, h.day ? h.day : TODAY(), type, contractor, transfer ? h.target : ref(),
                        d.PRZYCHOD, d.ROZCHOD, d.RODZAJ_DOKUMENTU, d.WYCENA, d.BRUTTO_NETTO, h.user,
                        h.deferred && !d.ROZCHOD ? +warehouse::deferred : 0, 0);
    return fromValue<ref>(made.rows.at(0).at(0));
}

ref Clerk::add(ref document, const Line& line, ref delivery)
{
    Document d = readDocument(db, document);
    Priced p = priced(db, line, d.WYCENA == "S");
    Rows made = db.call("QZ_ZatwierdzPozycje", document, 0, line.article, line.quantity < 0 ? "P" : "", p.kind, p.unit, 1,
                        std::fabs(line.quantity), p.vatCode, p.price.net, p.price.gross, 0, 0, 0, 2, 0, 2, "", 1, d.DATA, d.WYCENA, 0, 0,
                        "", d.TRYBREJESTRACJI, delivery, line.price != 0 ? "m" : "k", 0);
    return fromValue<ref>(made.rows.at(0).at(0));
}

void Clerk::setQuantity(ref position, decimal quantity)
{
    Stored p = readOne<Stored>(db, "from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_POZ_DOK_MAG = {}", position).value();
    Document d = readDocument(db, p.ID_DOK_MAGAZYNOWEGO);
    decimal packaging = p.RODZAJ_ARTYKULU == "O" ? quantity : 0;
    bool issue = p.RODZAJ_POZYCJI == "R";
    db.call("QZ_ZatwierdzZmianePozycji", d.id(), d.ID_DOKUMENTU_HANDLOWEGO, position, p.ID_ARTYKULU, p.RODZAJ_POZYCJI, p.RODZAJ_ARTYKULU,
            d.DATA, p.JEDNOSTKA, p.PRZELICZNIK, p.KOD_VAT, p.CENA_NETTO, p.CENA_BRUTTO, 0, 0, std::fabs(p.RABAT), p.RABAT < 0 ? 0 : 2,
            issue ? packaging : 0, issue ? 0 : packaging, quantity, 0, "", d.WYCENA, quantity == 0 ? "Del" : "Upd", 0, "",
            d.TRYBREJESTRACJI);
}

void Clerk::change(ref document, ref user)
{
    db.call("QZ_PoprawDokumentMagazynowyPre", document, readDocument(db, document).ID_DOKUMENTU_HANDLOWEGO, user);
}

void Clerk::approve(ref document, bool deferred)
{
    constexpr int depositDays = 14;
    Document d = readDocument(db, document);
    auto [remarks, packagingOf] =
        db.select<std::string, ref>("select UWAGI, ID_RO from DOKUMENT_MAGAZYNOWY where ID_DOK_MAGAZYNOWEGO = {}", document).at(0);
    ref employee = employeeOf(db, d.SEMAFOR);
    if (d.FLAGA_STANU == warehouse::changed) {
        db.call("QZ_ZatwierdzZmianyDokumentuMagazynowego", document, d.ID_DOKUMENTU_HANDLOWEGO, d.RODZAJ_DOKUMENTU, d.DATA, d.NUMER,
                d.ID_KONTRAHENTA, 0, 0, "", d.BRUTTO_NETTO, 0, 0, 0, company, d.ID_MAGAZYNU, d.SEMAFOR, employee, remarks, 1, packagingOf,
                "przelew", depositDays, d.DATA);
        return;
    }
    numbering::Format format = numbering::formatOf(db, d.subject());
    db.call("QZ_ZatwierdzDokumentMagazynowy", document, d.ID_TYPU, d.RODZAJ_DOKUMENTU, d.DATA,
            d.RODZAJ_DOKUMENTU == "MW" ? ref(deferred) : d.ID_KONTRAHENTA, d.ID_MAGAZYNU_DOCELOWEGO, d.PRZYCHOD, d.ROZCHOD, 0, 0,
            d.ID_DOKUMENTU_HANDLOWEGO, d.NUMER, format.pattern, format.perWarehouse, format.mode, format.restart, company, d.ID_MAGAZYNU,
            d.BRUTTO_NETTO, 0, 0, 0, 0, 0, till, 0, 0, d.SEMAFOR, employee, remarks, packagingOf, "przelew", depositDays, d.DATA);
}

void Clerk::cancel(ref document)
{
    Document d = readDocument(db, document);
    if (d.FLAGA_STANU != warehouse::changed) return erase(db, d, "Upd", d.SEMAFOR);
    db.call("QZ_AnulujZmianyDokumentuMagazynowego", document, d.ID_DOKUMENTU_HANDLOWEGO, "", d.ID_DOKUMENTU_HANDLOWEGO != 0);
}

void Clerk::remove(ref document, ref user) { erase(db, readDocument(db, document), "Del", user); }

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
