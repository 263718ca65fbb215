#include "dokument/frame.hpp"
#include "dokument/frame/deletion.hpp"
#include "dokument/payments.hpp"
#include "platform/kadris/window.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/subjects.hpp"
#include "platform/tables/dokument_magazynowy.hpp"

namespace {

using enum Deletion;

class DeletionOfWarehouseDocument final : public WINDOWMANAGER {
public:
    DeletionOfWarehouseDocument() : WINDOWMANAGER("PotwierdzUsuwanieDokMag", "Usuwanie dokumentów magazynowych")
    {
        help("mag_dok_lis.htm");
        for (Radio* choice : {&Payment, &Both, &Warehouse}) EnterAsTab.AddExcludedControl(*choice);
        layout(column(Named, row(Question, group("Czy usunąć wybrany ?", Payment, Both, Warehouse)), Others, Ordered, PaidForInvoice,
                      PaidAsDeposit, row(stretch(), Yes, No)));
        FirstField = &No;
    }
    byte what = byte(withInvoice);
private:
    void Open() override
    {
        WINDOWMANAGER::Open();
        Payment.disabled = Both.disabled = DOKMAG.ID_DOKUMENTU_HANDLOWEGO == 0 || hanging.fiscal || !may("UDokHandl", DOKMAG.ID_MAGAZYNU);
        if (Both.disabled || !hanging.others.empty()) what = byte(documentOnly);
    }
    void Reset() override
    {
        Others.hidden = hanging.others.empty() || what == byte(documentOnly);
        Ordered.hidden = hanging.orders.empty() || what == byte(invoiceOnly);
        PaidForInvoice.hidden = ofInvoice.empty() || what == byte(documentOnly);
        PaidAsDeposit.hidden = ofDeposit.empty() || what == byte(invoiceOnly);
    }
    void agree() { finish(completed); }

    const HangingOn hanging = hangingOn(DOKMAG);
    const std::string ofInvoice = moneyThatStays(DOKMAG.ID_DOKUMENTU_HANDLOWEGO),
                      ofDeposit = moneyThatStays(DOKMAG.ID_DOK_MAGAZYNOWEGO, "m");
    std::string named = subjectOf(DOKMAG);
    Label Named{*this, "", named, {.bold = true}};
    Image Question{*this, {.icon = "question", .lines = 3}};
    Radio Payment{*this, " dokument płatności", what, byte(invoiceOnly)};
    Radio Both{*this, " dokument magazynowy + płatności", what, byte(withInvoice)};
    Radio Warehouse{*this, " dokument magazynowy", what, byte(documentOnly)};
    Label Others{*this, "Dokument handlowy obejmuje też: " + hanging.others};
    Label Ordered{*this, "Towar stąd wybrano na zamówieniach: " + hanging.orders};
    Label PaidForInvoice{*this, ofInvoice}, PaidAsDeposit{*this, ofDeposit};
    Button Yes{*this, "&Tak", &DeletionOfWarehouseDocument::agree};
    Button No{*this, "&Nie", &DeletionOfWarehouseDocument::cancels, {.key = Key::Esc}};
};

}

Deletion POTWIERDZUSUWANIEDOKMAG()
{
    DeletionOfWarehouseDocument window;
    return window.Run() == completed ? Deletion(window.what) : nothing;
}
