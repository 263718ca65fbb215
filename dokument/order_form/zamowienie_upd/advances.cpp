#include "dokument/order_form/zamowienie_upd/advances.hpp"
#include "dokument/frame/moneyrights.hpp"
#include "dokument/payments/paymentforms.hpp"
#include "platform/common/printouts/printouts.hpp"
#include "platform/procedures/commercial/calls.hpp"
#include "platform/values/pictures.hpp"

namespace order_form {
namespace {

text cashDocument() { return fromCustomer() ? "KP" : "KW"; }

}

void Advances::open()
{
    if (orderId() > 0) readSum();
    owner.onKey(List.key, [this] {
        if (List.usable()) link();  // from any tab
    });
}

void Advances::prepare()
{
    List.disabled = orderId() == 0 || inBuffer();
    New.disabled = List.disabled || !edit.adding();
    Amount.caption = inCurrency() ? "Kwota " + CLIP(ZAM.SYM_WAL) : "Kwota";
    Print.hidden = !edit.adding();
}

void Advances::readSum()
{
    ZAM.ZALICZKA = one<decimal>("select abs(sum(kwota)) from dbo.HX_Func_PodajZaliczkiFaktury('z',{},{},{})", ZAM.ID_KONTRAHENTA, orderId(),
                                tradeLetter());
}

void Advances::link()
{
    if (owner.acceptTyped()) return;
    edit.ZapiszZmianyNaglowka();
    edit.watching(sqlText("select ID_POWIAZANIA from INTER_FIN_ROZRACH where ID_ZAMOWIENIA={}", orderId()),
                  [this] { KojarzenieZaliczekZam(edit.allowedRequest(), edit.gross); });
}

byte Advances::amountTyped()
{
    if (amount <= edit.gross + mostChange) return goOn;
    amount = 0;
    MSG_OSTRZEZENIE(implausibleAmount);
    return notifyLevel;
}

bool Advances::offered()
{
    if (amount <= 0 || inBuffer()) return false;
    if (!mayAddCashDocument(GLO::ID_KASY, fromCustomer())) {
        MSG_INFORMACJA("Zaliczka nie została dodana!");
        return false;
    }
    std::string question = fromCustomer() ? "Czy zarejestrować przyjęcie zaliczki i utworzyć dokument KP ?"
                                          : "Czy zarejestrować wypływ zaliczki i utworzyć dokument KW ?";
    if (inCurrency())
        question += "|Kwota: " + format(amount, money) + " " + CLIP(ZAM.SYM_WAL) + ", czyli " + format(amount * ZAM.PRZELICZNIK_WAL, money)
                    + " " + CLIP(GLO::WAL_BAZOWA);
    return MESSAGE(question, "TORVAN: Pytanie", ICON::QUESTION, BUTTON::YES + BUTTON::NO, BUTTON::YES) == BUTTON::YES;
}

bool Advances::add() const
{
    return runSql(call(HX_DodajZaliczke{.company = GLO::ID_FIRMY,
                                        .warehouse = GLO::ID_MAGAZYNU,
                                        .till = GLO::ID_KASY,
                                        .contractor = ZAM.ID_KONTRAHENTA,
                                        .side = fromCustomer() ? "w" : "y",
                                        .amount = amount,
                                        .order = orderId(),
                                        .family = int32(DocumentFamily::order),
                                        .day = TODAY(),
                                        .user = GLO::ID_UZYTKOWNIKA}))
        .has_value();
}

void Advances::wasAdded()
{
    amount = 0;
    readSum();
    if (prints == "Tak") print();
}

// The newest: older payments may be linked too.
void Advances::print() const
{
    constexpr int32 cashPrintout = 111;
    PARAMETRYRPORTUG = {};
    PARAMETRYRPORTUG.ID = financialType(cashDocument());
    PARAMETRYRPORTUG.OPIS = cashDocument();
    EXECRAP(cashPrintout, one<ref>("select max(ID_DOKUMENTU_FINANSOWEGO) from INTER_FIN_ROZRACH where ID_ZAMOWIENIA={} and"
                                   " CZY_POWSTAJE_ROZRACHUNEK=InterFinRozrach::makesSettlement",
                                   orderId()));
}

}
