#include "dokument/commercial_form/edit.hpp"
#include "platform/procedures/warehouse/documents.hpp"
#include "platform/services/documentrights.hpp"
#include "platform/services/texts.hpp"

namespace commercial_form {

bool sellsToConsumer(text kind, text signature, ref buyer)
{
    return kind != "z"
           && (signature == "PR" || signature == "PM"
               || database().value<bool>("select AUTOFISKALIZACJA from KONTRAHENT where ID_KONTRAHENTA={}", buyer));
}

void addRemark(text remark) { DOKH.UWAGI = DODAJTEKSTJESLINIEMA(DOKH.UWAGI, remark); }

void reachFromAnyTab(Button& button)
{
    button.window().onKey(button.key, [&button] {
        if (!button.usable() || button.window().acceptTyped()) return;
        if (!button.inSight()) button.window().select(button);
        button.press();
    });
}

bool refused(text why, Control* at)
{
    MSG_OSTRZEZENIE(why);
    if (at) at->window().select(*at);
    return false;
}

bool invalid(text why, Control* at)
{
    WALIDACJA(why, at);
    return false;
}

byte Edit::request() const { return viewing() ? viewRecord : byte(mode); }

bool Edit::mayChangePositions() const
{
    const std::string goods = sqlText("A.ID_DOKUMENTU_HANDLOWEGO={} and (A.DOK_ZABLOKOWANY=1 or A.DOK_ZAKSIEGOWANY=1 or A.ID_TYPU not in"
                                      " (select y.ID_TYPU from TYP_DOKUMENTU_MAGAZYNOWEGO y where " TAKES_SERVICES "))",
                                      documentId());
    return !changing() || mayAllOrWarned(Action::change, DocumentFamily::warehouse, goods);
}

bool Edit::store() const { return documentId() == 0 || viewing() || storeCommercialHeader(); }

void Edit::unsettleTaxPoints()
{
    taxPointsSettled = taxPointsByHand = false;
    if (stored()) runOrWarn("call HX_UniewaznijMomentyVAT({})", documentId());
}

}
