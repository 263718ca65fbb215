#include "dokument/packaging/zatwierdzro.hpp"
#include "dokument/payments/paymentforms.hpp"
#include "platform/common/dialogs/largeamount.hpp"
#include "platform/kadris/window.hpp"
#include "platform/procedures/rights/fields.hpp"
#include "platform/services/command.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/dokument_magazynowy.hpp"
#include <utility>

namespace {
class PayoutWindow final : public WINDOWMANAGER {
public:
    explicit PayoutWindow(decimal liability) : WINDOWMANAGER("ZatwierdzRO", "Zatwierdzenie RO"), WARTOSC_BRUTTO(std::abs(liability))
    {
        help("han_det.htm");
        leastWidth = 56;
        Means.setChoices(
            choicesOf("select NAZWA, NAZWA from FORMA_PLATNOSCI where " + paymentFormsToChoose(!restricted, DOKMAG.ID_KONTRAHENTA)));
        Days.disabled = restricted;
        followForm();
        layout(column(Liability, Paid, Change, form(Means, Days), Buttons));
    }

    PackagingPayout payout{std::string(cashForm)};
private:
    static std::string ofContractor(text column)
    {
        return CLIP(one<std::string>("select " + std::string(column) + " from KONTRAHENT where ID_KONTRAHENTA={}", DOKMAG.ID_KONTRAHENTA));
    }

    void Reset() override { RESZTA = std::max(0.0, Paid.typed() - WARTOSC_BRUTTO); }

    void followForm()
    {
        if (acceptingAll) return;
        const ref agent = retail ? payerOfPaymentForm(payout.form) : ref();
        payout.contractor = agent ? agent : DOKMAG.ID_KONTRAHENTA;
        payout.days = !retail && same(payout.form, cashForm) && !same(contractorsForm, cashForm)
                          ? one<int32>("select DNI_NALEZNOSCI from FORMA_PLATNOSCI where AKTYWNA=1 and KOD='g'")
                          : one<int32>("select TERMIN_NALEZNOSCI from KONTRAHENT where ID_KONTRAHENTA={}", payout.contractor);
    }

    void warnOfRestriction()
    {
        if (!restricted || std::exchange(warned, true)) return;
        MSG_OSTRZEZENIE(withMissingRight("Uwaga! Brak uprawnień do zmiany warunków płatności na inne niż gotówka 0 dni (karta kredytowa)! "
                                         "Lista możliwych form płatności została ograniczona !",
                                         "DokHandlFormaPlat"));
        payout.form = cashForm;
        payout.days = 0;
    }

    byte takePayout()
    {
        if (WPLATA >= WARTOSC_BRUTTO) return goOn;
        return refuse("Proszę wprowadzić kwotę większą od należności!", Paid.Value);
    }

    byte check() { return WPLATA >= WARTOSC_BRUTTO ? goOn : refuse("Proszę wprowadzić kwotę większą od zobowiązania!", Paid.Value); }

    const bool retail = same(ofContractor("NAZWA"), "sprzedaż detaliczna");
    const bool restricted = !retail && !mayWrite("DOKUMENT_HANDLOWY", "FORMA_PLATNOSCI", DOKMAG.ID_MAGAZYNU, DOKMAG.ID_TYPU);
    const std::string contractorsForm = ofContractor("FORMA_PLATNOSCI");
    bool warned = false;
    Decimal<2> WARTOSC_BRUTTO, WPLATA = WARTOSC_BRUTTO, RESZTA;
    LargeAmount Liability{*this, "Zobowiązanie", WARTOSC_BRUTTO, GLO::WAL_BAZOWA};
    LargeAmountEntry Paid{*this, "Wypłata", WPLATA, GLO::WAL_BAZOWA, &PayoutWindow::takePayout};
    LargeAmount Change{*this, "Reszta", RESZTA, GLO::WAL_BAZOWA, LargeAmount::changeColour};
    DropList Means{
        *this, "&Forma płatności", payout.form, "", {.accepted = &PayoutWindow::followForm, .selected = &PayoutWindow::warnOfRestriction}};
    Entry Days{*this, "&Termin płatności (dni)", payout.days, {.picture = "@n4"}};
    FormButtons Buttons{*this, &PayoutWindow::check, "&Zatwierdź RO"};
};
}

std::optional<PackagingPayout> ZatwierdzRO(decimal liability)
{
    GLOBALREQUEST = 0;
    PayoutWindow window(liability);
    return window.Run() == completed ? std::optional(window.payout) : std::nullopt;
}
