#include "platform/procedures/settlements/settlements.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/warehouse/documents.hpp"

namespace settlements {
namespace {
constexpr int paysSettlement = 2;  // CZY_POWSTAJE_ROZRACHUNEK

struct Settlement : Group {
    COLUMN(ref,         ID_ROZRACHUNKU);
    COLUMN(ref,         ID_FIRMY);
    COLUMN(ref,         ID_MAGAZYNU);
    COLUMN(ref,         ID_PLATNIKA);
    COLUMN(std::string, NUMER);
    COLUMN(date,        DATA);
    COLUMN(int32,       KIERUNEK_ZAPLATY);
    COLUMN(decimal,     DO_ZAPLATY);
};

std::optional<Settlement> settlementOf(Server& db, text kind, ref document)
{
    return readOne<Settlement>(db, "from ROZRACHUNEK where TYP_DOK = {} and ID_DOKUMENTU = {} and ID_POZYCJI = 0", kind, document);
}

void countPaid(Server& db, ref settlement)
{
    auto [paid, currencyPaid] =
        db.select<decimal, decimal>(
              "select round(total(KWOTA), 2), round(total(KWOTA_WAL), 2) from INTER_FIN_ROZRACH where ID_ROZRACHUNKU = {}", settlement)
            .at(0);
    db.execute("update ROZRACHUNEK set POZOSTALO = round(DO_ZAPLATY - {}, 2), POZOSTALO_WAL = round(DO_ZAPLATY_WAL - {}, 2),"
               " ROZLICZONY = case when DO_ZAPLATY = {} then 2 when {} <> 0 then 1 else 0 end where ID_ROZRACHUNKU = {}",
               paid, currencyPaid, paid, paid, settlement);
}
}

ref store(Server& db, const Debt& debt)
{
    auto known = settlementOf(db, debt.kind, debt.document);
    ref id = known ? known->ID_ROZRACHUNKU
                   : insertRow(db, "ROZRACHUNEK", {{"TYP_DOK", debt.kind}, {"ID_DOKUMENTU", debt.document}, {"TYP_PLATNIKA", "k"}});
    bool receivable = debt.amount >= 0;
    updateRow(db, "ROZRACHUNEK", id,
              {
                  {"ID_FIRMY", debt.company},
                  {"ID_MAGAZYNU", debt.warehouse},
                  {"ID_PLATNIKA", debt.payer},
                  {"NUMER", debt.number},
                  {"DATA", debt.day},
                  {"RODZAJ", receivable ? "N" : "Z"},
                  {"KIERUNEK_ZAPLATY", receivable ? 1 : -1},
                  {"DO_ZAPLATY", std::fabs(debt.amount)},
                  {"SYM_WAL", debt.currency},
                  {"DO_ZAPLATY_WAL", std::fabs(debt.currencyAmount)},
                  {"FORMA_PLATNOSCI", CLIP(debt.paymentForm)},
                  {"TERMIN_PLATNOSCI", debt.due},
              });
    countPaid(db, id);
    return id;
}

decimal leftToPay(Server& db, ref settlement)
{
    return db.value<decimal>("select POZOSTALO from ROZRACHUNEK where ID_ROZRACHUNKU = {}", settlement);
}

void payInCash(Server& db, ref settlement, decimal amount, const Cashier& cashier)
{
    if (money(amount) <= 0) return;
    Settlement s = readOne<Settlement>(db, "from ROZRACHUNEK where ID_ROZRACHUNKU = {}", settlement).value();
    std::string signature = s.KIERUNEK_ZAPLATY > 0 ? "KP" : "KW";
    ref type = db.value<ref>("select ID_TYPU from TYP_DOKUMENTU_FINANSOWEGO where ID_FIRMY = {} and SYGNATURA = {}", s.ID_FIRMY, signature);
    if (!type) throw Refusal("W firmie nie zdefiniowano typu dokumentu kasowego " + signature + "!");
    ref till = cashier.till ? cashier.till : db.value<ref>("select min(ID_KASY) from KASA where ID_FIRMY = {}", s.ID_FIRMY);
    numbering::Number number = numbering::take(db, {numbering::financialDocument, s.ID_FIRMY, s.ID_MAGAZYNU, type, s.DATA},
                                               {signature + " ####/RR", false, numbering::automatic, numbering::yearly});
    ref payment = insertRow(db, "DOKUMENT_FINANSOWY",
                            {
                                {"ID_FIRMY", s.ID_FIRMY},
                                {"ID_MAGAZYNU", s.ID_MAGAZYNU},
                                {"ID_TYPU", type},
                                {"NUMER", number.shown},
                                {"DATA", s.DATA},
                                {"ID_KONTRAHENTA", s.ID_PLATNIKA},
                                {"TYP_PLATNIKA", "k"},
                                {"KWOTA", money(amount)},
                                {"ID_KASY", till},
                                {"ID_UZYTKOWNIKA", cashier.user},
                                {"ID_PRACOWNIKA", cashier.employee},
                                {"OPIS", Text<50>("Zapłata za " + s.NUMER)},
                            });
    insertRow(db, "INTER_FIN_ROZRACH",
              {{"ID_DOKUMENTU_FINANSOWEGO", payment},
               {"ID_ROZRACHUNKU", settlement},
               {"KWOTA", money(amount)},
               {"CZY_POWSTAJE_ROZRACHUNEK", paysSettlement}});
    countPaid(db, settlement);
}

void remove(Server& db, text kind, ref document)
{
    for (ref id : readIds(db, "select ID_ROZRACHUNKU from ROZRACHUNEK where TYP_DOK = {} and ID_DOKUMENTU = {}", kind, document)) {
        std::vector<ref> payments = readIds(db, "select ID_DOKUMENTU_FINANSOWEGO from INTER_FIN_ROZRACH where ID_ROZRACHUNKU = {}", id);
        db.execute("delete from INTER_FIN_ROZRACH where ID_ROZRACHUNKU = {}", id);
        for (ref payment : payments)
            if (!anyRow(db, "from INTER_FIN_ROZRACH where ID_DOKUMENTU_FINANSOWEGO = {}", payment))
                db.execute("delete from DOKUMENT_FINANSOWY where ID_DOKUMENTU_FINANSOWEGO = {}", payment);
        db.execute("delete from ROZRACHUNEK where ID_ROZRACHUNKU = {}", id);
    }
}

void settlePackaging(Server& db, ref document, text paymentForm, int days, const Cashier& cashier)
{
    warehouse::Document d = warehouse::readDocument(db, document);
    // Cash paid for another sum or to another payer is taken back with its settlement.
    auto known = settlementOf(db, ofWarehouseDocument, document);
    ref payer = db.value<ref>("select coalesce(ID_PLATNIKA, ID_KONTRAHENTA) from KONTRAHENT where ID_KONTRAHENTA = {}", d.ID_KONTRAHENTA);
    if (known) {
        decimal before = known->KIERUNEK_ZAPLATY * known->DO_ZAPLATY;
        bool differs = before != d.WARTOSC_BRUTTO || known->ID_PLATNIKA != payer;
        if (before * d.WARTOSC_BRUTTO <= 0 || (differs && days == 0)) remove(db, ofWarehouseDocument, document);
    }
    if (d.WARTOSC_BRUTTO == 0) return;
    ref id = store(db, {ofWarehouseDocument, document, d.ID_FIRMY, d.ID_MAGAZYNU, payer, d.NUMER, d.DATA, d.DATA + days,
                        std::string(paymentForm), d.WARTOSC_BRUTTO});
    if (days == 0) payInCash(db, id, leftToPay(db, id), cashier);
}
}
