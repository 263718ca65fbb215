#include "dokument/commercial_list/admission.hpp"
#include "dokument/invoicelinks.hpp"
#include "platform/kadris/browse.hpp"
#include "platform/kadris/keptbuffers.hpp"
#include "platform/services/rights.hpp"
#include "platform/tables/dokument_handlowy.hpp"
#include "platform/tables/dokument_handlowy_korekta_zbiorcza_v.hpp"

namespace {
class CorrectedDocuments final : public WINDOWMANAGER {
public:
    CorrectedDocuments(ref correction, bool viewing)
        : WINDOWMANAGER("ListaDokHandlKorektyZbiorczej", "Lista korygowanych dokumentów handlowych"), correction(correction)
    {
        Rows.key = DHKZV.ID_DOKUMENTU_HANDLOWEGO;
        View.hidden = !viewing;
        onKey(Key::F5, [this] { Rows.reload(); });
        layout(column(Heading, Rows, row(View, stretch(), Close)));
    }
private:
    void Reset() override { View.disabled = Rows.empty(); }

    void view()
    {
        constexpr text refusal = "Brak uprawnień na oglądanie dokumentów handlowych!";
        if (!mayOrWarned("ODokHandl", refusal)) return;
        const KeptBuffers kept{DOKH, KOR};
        if (!DOKH.read(Rows.id()) && !KOR.read(Rows.id())) viewCommercialDocument(refusal);
        Rows.reload();
        select(Rows);
    }

    ref correction;
    Label Heading{*this, "Dokumenty korygowane korektą zbiorczą", {.bold = true}};
    Browse Rows{*this,
                DHKZV,
                {{"", DHKZV.DH_KOREKTA_ZBIORCZA}, {"Numer", DHKZV.NUMER, "", 30}, {"Data wystawienia", DHKZV.DATA_WYSTAWIENIA}},
                {.sorts = {{"numer", {DHKZV.NUMER, DHKZV.DATA_WYSTAWIENIA}}}, .range = {{DHKZV.ID_KOREKTY_ZBIORCZEJ, correction}}}};
    Button View{*this, "Podgląd", &CorrectedDocuments::view, {.icon = "pokaz2", .key = Key::Shift + Key::F2}};
    Button Close{*this, command::close, &CorrectedDocuments::closes};
};
}

void ListaDokHandlKorektyZbiorczej(ref correction, byte request)
{
    GLOBALREQUEST = 0;
    CorrectedDocuments(correction, request == viewRecord).Run();
}
