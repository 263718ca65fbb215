// The promotion funds for agricultural products, which are not edited in this program.
#include "kontrahent/dictionaries.hpp"
#include "platform/common/dialogs/dialogs.hpp"
#include "platform/kadris/browse.hpp"
#include "platform/services/messages.hpp"
#include "platform/tables/fundusz_promocji_art_rolnych.hpp"
#include "platform/values/pictures.hpp"

namespace {

class Funds final : public WINDOWMANAGER {
public:
    Funds() : WINDOWMANAGER("FUNDUSZ_PROMOCJI_ROLNEJ", "Lista funduszy promocji produktów rolno-spożywczych")
    {
        help("INTRA_K_CN_Brw");
        Sort.Order.hidden = Sort.Direction.hidden = true;
        layout(column(Heading, row(Sort, stretch()), Rows, Buttons));
    }
private:
    void fill(Row&)
    {
        bool percentage = FPAR.PROCENT_KWOTA == 1;
        deduction = replaced(format(double(FPAR.WARTOSC), percentage ? "@n12_`1" : "@n12_`3"), " ", "")
                    + (percentage ? " %" : "zł za " + CLIP(FPAR.SKROT_JM));
    }
    std::string deduction;
    Label Heading{*this, "Lista funduszy promocji  zgodnie z Ustawą  o funduszach promocji produktów rolno-spożywczych"};
    Browse Rows{*this,
                FPAR,
                {{"Nazwa", FPAR.NAZWA, "", 55}, {"Wielkość potrącenia", deduction, "", 20}},
                {.sorts = {{"nazwa", {FPAR.NAZWA}}}, .row = &Funds::fill, .form = {forEverybody, FUNDUSZ_PROMOCJI_ROLNEJ_UPD}}};
    SortBox Sort{*this, Rows};
    ListButtons Buttons{*this, Rows};
};

}

void FUNDUSZ_PROMOCJI_ROLNEJ_UPD()
{
    MSG_INFORMACJA("Fundusze promocji ustala ustawa. Ich edycja nie jest dostępna w programie.");
    endCancelled();
}

ref FUNDUSZ_PROMOCJI_ROLNEJ(ref fund)
{
    bool picking = GLOBALREQUEST == selectRecord;
    if (FPAR.read(fund)) FPAR.clear();
    return Funds{}.Run() == completed && picking ? FPAR.ID_FPROM : ref();
}
