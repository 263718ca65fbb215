#include "kontrahent/articles/artykul_upd/editing.hpp"
#include "platform/kadris/picking.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/sql.hpp"

namespace article_form {

bool isDefined() { return one<bool>("select top 1 1 from DEFINICJA_PRODUKTU where ID_ARTYKULU={}", ART.ID_ARTYKULU_PROD); }

Editing::Editing(WINDOWMANAGER& window) : window(window), mode(Mode(window.Request))
{
    if (!views() && mode != Mode::remove) window.Request = changeRecord;
}

bool Editing::may(text right) const { return ::may(right, ART.ID_MAGAZYNU); }

bool Editing::changed(const Entry& entry) const { return !window.acceptingAll && entry.variable.value() != entry.previous(); }

bool Editing::picks(PickEntry& at, const std::function<void()>& picker) const
{
    if (!at.Value.hasFocus() && window.acceptTyped()) return false;
    window.Update();
    if (!picked(picker)) return false;
    window.select(at.Pick);
    window.selectNext();
    return true;
}

void Editing::clears(PickEntry& at, Handler clear) const
{
    if (views()) return;
    at.Value.onKey(Key::Delete, clear);
    at.Pick.onKey(Key::Delete, clear);
}

bool Editing::opens(const std::function<void()>& list) const
{
    if (window.acceptTyped()) return false;
    GLOBALREQUEST = views() ? viewRecord : 0;
    list();
    return true;
}

}
