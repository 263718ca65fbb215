// Every way out passes here; all but Zapisz take the edit back on the server.
#include "dokument/order_form/zamowienie_upd/form.hpp"
#include "platform/common/printouts/printouts.hpp"
#include "platform/procedures/orders/calls.hpp"
#include "platform/services/additionalfields.hpp"

namespace order_form {

void Form::save()
{
    if (acceptTyped() || Goods.Quick.stopsSave() || !edit.creditAllows() || !Money.complete() || !ZapiszZamowienie()) return;
    edit.writable = false;  // the order is no longer locked: nothing that a slot asks for may write its header
    Slots.tellOutcome("Z2", true);
    if (edit.adding() && prints == "Tak") DrukujZamowienie();
    finish(completed);
}

bool Form::mayBeAdded()
{
    if (!mayOrWarned("DZam", "Brak uprawnień na dodawanie zamówień wybranego typu!", 0, orderType())) return false;
    const bool warns = settingIs("s", "WerDanZam", "ostrzegaj");
    if (headerSeen || (!warns && !settingIs("s", "WerDanZam", "pokaż przed zapisem"))) return true;
    if (warns) MSG_OSTRZEZENIE("Proszę sprawdzić dane nagłówkowe zamówienia!");
    Pages.bringForward(HeaderPage);
    return false;
}

bool Form::contentsAgreed()
{
    const bool taxedAbroad =
        inCurrency()
        && one<bool>("select top 1 1 from POZYCJA_ZAMOWIENIA p join STAWKA_VAT v on v.KOD_VAT = p.KOD_VAT"
                     " join KONTRAHENT k on k.ID_KONTRAHENTA={} where p.ID_ZAMOWIENIA={} and k.KONTRAHENTUE=1 and v.STAWKA > 0",
                     ZAM.ID_KONTRAHENTA, orderId());
    if (taxedAbroad
        && !surely("Na zamówieniu walutowym znajdują się pozycje posiadające niezerową stawkę VAT!|Czy zatwierdzić zamówienie mimo to ?"))
        return false;
    if (edit.adding()) return true;
    Text<255> errmsg1;
    byte RetCode1 = 0;
    {
        const BoundVariable question{"errmsg1", errmsg1}, answer{"RetCode1", RetCode1};
        EXECSQL2("&RetCode1 = call WU_KontrolaArtykulowNaZamowieniu({},'DOSTEPNY_W_SKLEPIE_INTERNETOWYM',&errmsg1[OUT])", orderId());
    }
    return RetCode1 != 1 || confirmed(CLIP(errmsg1));
}

// The order and its new advance are stored both or neither. What fails after that is told, and undoes nothing.
bool Form::ZapiszZamowienie()
{
    if (!Slots.allow("Z1") || (edit.adding() && !mayBeAdded()) || !contentsAgreed()) return false;
    if (KLASYFIKATORY_WALIDUJ(orderTable, fields)) {
        post(Event::Accepted, Fields);
        return false;
    }
    edit.ZapiszZmianyNaglowka();
    auto approval = approvalOf(ZAM);
    approval.type = orderType();
    approval.format = numbering.format;
    approval.perWarehouse = numbering.perWarehouse;
    approval.numberingMode = numbering.mode;
    approval.restart = numbering.restart;
    const bool withAdvance = Paid.offered();
    if (!inTransaction([&] { return runSql(call(approval)) && (!withAdvance || Paid.add()); }))
        return !refuse("Wystąpił błąd podczas zatwierdzania zamówienia!|" + FILEERRORMSG());
    KLASYFIKATORY_ZAPISZ(orderTable, orderKey, orderId(), fields);
    if (withAdvance) Paid.wasAdded();
    State.ZapiszStatusZamowienia();
    ZAM.read(orderId());
    return true;
}

bool Form::unsaved() const
{
    const auto* field = dynamic_cast<const Entry*>(focused());
    if (field && field->touched() && field != &Goods.Sort.Search && field != &Goods.Quick.Code) return true;
    return edit.modified || Edit::header() != headerAtStart || CLIP(ZAM.NUMER) != CLIP(numberAtStart) || fields != fieldsAtStart
           || State.changed() || Paid.changed();
}

byte Form::TakeCloseEvent()
{
    if (Response != 0 || edit.viewing()) return goOn;
    if (unsaved() && Save.usable()) {
        if (!givesUpChanges(*this, Save, "Wartości w zamówieniu uległy zmianie.|Czy chcesz zapisać wprowadzone zmiany?"))
            return notifyLevel;
    } else if (unsaved() || (edit.adding() && orderId() > 0)) {
        if (!surely(edit.adding() ? "Czy chcesz zrezygnować z dodawania zamówienia?"
                                  : "Wartości w zamówieniu uległy zmianie.|Czy chcesz zrezygnować z wprowadzonych zmian?"))
            return notifyLevel;
    }
    return AnulujEdycjeZamowienia() ? goOn : notifyLevel;
}

bool Form::AnulujEdycjeZamowienia()
{
    if (!Slots.allow("A1")) return false;
    Slots.tellOutcome("A2", rollBack());
    return true;
}

// The header comes back from its copy too.
bool Form::rollBack()
{
    if (orderId() == 0 || edit.viewing()) return true;
    edit.writable = false;
    if (edit.adding()) return deleteOrder();
    const auto lost = tryOne<std::string>("call WU_UsunBlokadeZamowienia({},{})", orderId(), edit.modified);
    if (!lost) return refused(FILEERRORMSG());
    if (!lost->empty()) MSG_OSTRZEZENIE("Zamówienie odzyskało tylko część rezerwacji, bo inni zajęli ten towar:|" + *lost);
    ZAM.read(orderId());
    return true;
}

void Form::DrukujZamowienie()
{
    if (edit.writable && acceptTyped()) return;
    edit.ZapiszZmianyNaglowka();
    PARAMETRYRPORTUG = {};
    if (const auto number = tryOne<std::string>("select NUMER from ZAMOWIENIE where ID_ZAMOWIENIA={}", orderId())) {
        PARAMETRYRPORTUG.ID = orderId();
        PARAMETRYRPORTUG.OPIS = *number;
    } else MSG_OSTRZEZENIE("Błąd podczas przygotowania wydruku w trybie automatycznym dla zamówienia!");
    WYBIERZ_RAPORT(fromCustomer() ? "WU_Zamowienia1_Dom" : "WU_Zamowienia2_Dom", "", orderId());
}

}
