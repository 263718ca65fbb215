#include "dokument/payments/paymentlist.hpp"
#include "dokument/payments/paymentforms.hpp"
#include "dokument/payments/zaplaty_wielo_wal_upd.hpp"
#include "platform/procedures/settlements/settlements.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/settings.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/dokument_handlowy.hpp"
#include "platform/tables/zaplata_wielo_wal.hpp"

std::string whatIsPaid(ref document, ref settlement)
{
    if (settlement)
        return one<std::string>(
            "select iif(a.RODZAJ='Z', 'Wypłata: ', '') || rtrim(a.NUMER) || ', ' || rtrim(b.NAZWA) from ROZRACHUNEK a join KONTRAHENT b on"
            " b.ID_KONTRAHENTA=a.ID_PLATNIKA where a.ID_ROZRACHUNKU={}",
            settlement);
    if (!document) return "";
    const std::string number = CLIP(DOKH.NUMER);
    return number + (number.empty() ? "" : ", ")
           + one<std::string>("select NAZWA from KONTRAHENT where ID_KONTRAHENTA={}", DOKH.ID_KONTRAHENTA);
}

PaymentList::PaymentList(WINDOWMANAGER& window, ref document, ref settlement, decimal due, std::vector<Column> columns, SortOrder order,
                         bool startsAsCash)
    : Component(window), DO_ZAPLATY(due),
      Rows(window, ZWW, std::move(columns),
           {.sorts = {std::move(order)},
            .form = {askedByWindow,
                     [=, this] {
                         const byte request = GLOBALREQUEST;
                         const decimal change = Zaplaty_wielo_wal_upd(document, settlement, POZOSTALO, startsAsCash, day, agentPays());
                         const byte response = GLOBALRESPONSE;
                         if (response == completed) handedBack = change;
                         sum();
                         owner.select(Rows);
                         if (response == completed && request != deleteRecord) stored(owner, request);
                         GLOBALRESPONSE = response;
                     }}}),
      Buttons(window, Rows), settlement(settlement),
      condition(settlement ? sqlText("ID_ROZRACHUNKU={} and ID_UZYTKOWNIKA={}", settlement, GLO::ID_UZYTKOWNIKA)
                           : sqlText("ID_DOKUMENTU_HANDLOWEGO={}", document))
{
    window.refusesScans(takingPayment);
    Rows.setFilter("A." + condition);
    Rows.emptyText = "Brak wpłat";
    static_cast<Control&>(Rows).lines = 5;
    Buttons.Close.hidden = true;
    sum();
}

void PaymentList::sum()
{
    WPLATA_GOT = WPLATA_KART = WPLATA_PRZELEW = WPLATA_INNA = 0;
    forms.clear();
    Decimal<2> withoutCash;
    for (const auto& [form, amount, currency] :
         rows<Text<50>, decimal, Text<3>>("select FORMA_PLAT, KWOTA, SYM_WAL from ZAPLATA_WIELO_WAL where " + condition)) {
        if (form != cashForm && currency.blank()) withoutCash += amount;
        (form == cashForm ? WPLATA_GOT : form == cardForm ? WPLATA_KART : form == transferForm ? WPLATA_PRZELEW : WPLATA_INNA) += amount;
        forms.push_back(CLIP(form));
    }
    WPLATA_RAZEM = WPLATA_GOT + WPLATA_KART + WPLATA_PRZELEW + WPLATA_INNA;
    overpaidWithoutCash = withoutCash > DO_ZAPLATY;
    POZOSTALO = std::max(0.0, DO_ZAPLATY - WPLATA_RAZEM);
    RESZTA = std::max(0.0, WPLATA_RAZEM - DO_ZAPLATY) + handedBack;
}

bool PaymentList::removeAll() { return forms.empty() || runOrWarn("delete from ZAPLATA_WIELO_WAL where " + condition); }

void PaymentList::moveTo(date to)
{
    day = to;
    for (const auto& [currency] : rows<std::string>("select distinct SYM_WAL from ZAPLATA_WIELO_WAL where SYM_WAL<>'' and " + condition))
        if (const decimal rate = settlements::rateOn(database(), settlement, currency, day); rate > 0)
            runOrWarn("update ZAPLATA_WIELO_WAL set PRZELICZNIK_WAL={}, KWOTA=round(KWOTA_WAL*{}, 2) where SYM_WAL={} and " + condition,
                      rate, rate, currency);
    Rows.reload();
    sum();
}

std::string PaymentList::aboutSmallChange()
{
    return "Pomijaj generację KW dla zapłat wielowalutowych: " + POBIERZPARAMKONF("s", "PomijajKWWielowal") + "/100 "
           + CLIP(GLO::WAL_BAZOWA);
}
