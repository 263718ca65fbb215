#include "dokument/order_form/zamowienie_upd/edit.hpp"

namespace order_form {

// Not the number, which is checked at the approval, nor the lock and the sums, which are the server's.
std::string Edit::header()
{
    const auto& z = ZAM;
    return sqlText("TYP={}, TRYBREJESTRACJI={}, ID_KONTRAHENTA={}, DATA={}, DATA_REALIZACJI={}, OBLICZANIE_WG_CEN={}, RABAT_NARZUT={},",
                   z.TYP, z.TRYBREJESTRACJI, z.ID_KONTRAHENTA, z.DATA, z.DATA_REALIZACJI, z.OBLICZANIE_WG_CEN, z.RABAT_NARZUT)
           + sqlText(" DOK_WAL={}, SYM_WAL={}, PRZELICZNIK_WAL={}, DATA_KURS_WAL={}, AUTO_REZERWACJA={}, PRIORYTET_ZAMOWIENIA={},",
                     z.DOK_WAL, z.SYM_WAL, z.PRZELICZNIK_WAL, z.DATA_KURS_WAL, z.AUTO_REZERWACJA, z.PRIORYTET_ZAMOWIENIA)
           + sqlText(" NR_ZAMOWIENIA_KLIENTA={}, ID_PRACOWNIKA={}, ID_RACHUNKU={}, ID_KONTAKTU={}, OSOBA_ZAMAWIAJACA={},",
                     z.NR_ZAMOWIENIA_KLIENTA, z.ID_PRACOWNIKA, z.ID_RACHUNKU, z.ID_KONTAKTU, z.OSOBA_ZAMAWIAJACA)
           + sqlText(" FORMA_PLATNOSCI={}, DNI_PLATNOSCI={}, FAKTURA_DO_ZAMOWIENIA={}, UWAGI={}, INFORMACJE_DODATKOWE={}",
                     z.FORMA_PLATNOSCI, z.DNI_PLATNOSCI, z.FAKTURA_DO_ZAMOWIENIA, z.UWAGI, z.INFORMACJE_DODATKOWE);
}

bool Edit::ZapiszZmianyNaglowka()
{
    const std::string now = header();
    if (!mayChangePositions() || now == written) return true;
    if (!runSql("update ZAMOWIENIE set " + now + sqlText(" where ID_ZAMOWIENIA={}", orderId()))) return false;
    written = now;
    return true;
}

void Edit::PrzeliczSumyZamowienia()
{
    if (orderId() == 0) return;
    ZapiszZmianyNaglowka();
    const auto sums = rows<decimal, decimal, decimal, decimal>(
        writable ? "call WU_SumujZamowienie({})"
                 : "select WARTOSC_NETTO, WARTOSC_BRUTTO, WARTOSC_NETTO_WAL, WARTOSC_BRUTTO_WAL from ZAMOWIENIE where ID_ZAMOWIENIA={}",
        orderId());
    if (sums.failed) MSG_OSTRZEZENIE("Błąd wykonania sumowania dokumentu!|" + FILEERRORMSG());
    if (sums.empty()) return;
    std::tie(ZAM.WARTOSC_NETTO, ZAM.WARTOSC_BRUTTO, ZAM.WARTOSC_NETTO_WAL, ZAM.WARTOSC_BRUTTO_WAL) = sums[0];
    net = inCurrency() ? +ZAM.WARTOSC_NETTO_WAL : +ZAM.WARTOSC_NETTO;
    gross = inCurrency() ? +ZAM.WARTOSC_BRUTTO_WAL : +ZAM.WARTOSC_BRUTTO;
    vat = gross - net;
}

void Edit::refresh()
{
    hasPositions = one<bool>("select top 1 1 from POZYCJA_ZAMOWIENIA where ID_ZAMOWIENIA={}", orderId());
    PrzeliczSumyZamowienia();
    reloads();
}

void Edit::positionsChanged()
{
    modified = true;
    refresh();
}

void Edit::watching(const std::string& select, const std::function<void()>& window)
{
    const auto before = database().run(select).rows;
    window();
    if (writable && database().run(select).rows != before) modified = true;
}

bool Edit::creditAllows(bool onlyRead)
{
    if (!fromCustomer() || inBuffer() || limitLifted) return true;
    return KontrolaLimituKupieckiego(payer, LimitObject::order, ZAM.DATA, DocumentFamily::order, 0, ZAM.WARTOSC_BRUTTO, onlyRead,
                                     limitLifted);
}

}
