#include "dokument/order_form/zamowienie_upd/status.hpp"
#include "platform/common/dictionaries/pickers.hpp"
#include "platform/kadris/picking.hpp"
#include "platform/services/descriptions.hpp"
#include "platform/services/texts.hpp"
#include "platform/tables/opis_dok_poz_fin.hpp"

namespace order_form {
namespace {

bool ends(text letter) { return letter == "Y" || letter == "A"; }

}

void addStandardText(Text<1000>& remarks)
{
    if (picked(OPIS_DOK_POZ_BRW, ref(ZAM.TYP), DescriptionOf::order)) remarks = DODAJTEKSTJESLINIEMA(remarks, ODPF.OPIS);
}

void Status::open()
{
    constexpr byte automatic = 1;
    const std::string progress = PODAJOPISSTATUSUZAMOWIENIA(ZAM.STAN_REALIZ);
    Automatic.caption = "Status realizacji na dokumenty magazynowe/handlowe (status automatyczny)  -  zamówienie " + progress;
    Manual.caption = "zamówienie " + PODAJOPISSTATUSUZAMOWIENIA(ZAM.STATUS_ZAM);
    Manual.hidden = ZAM.STATUS_ZAM.blank();

    std::vector<Choice> choices{{progress + " (status automatyczny)", ZAM.STAN_REALIZ}};
    offered = ZAM.STAN_REALIZ;
    for (const OrderState& state : GLO::KOLEJKASTATUSOWZAMOWIEN) {
        if (state.RODZAJ == automatic || (!state.AKTYWNY && state.LITERA != ZAM.STATUS_ZAM)) continue;
        choices.push_back({PODAJOPISSTATUSUZAMOWIENIA(state.LITERA), state.LITERA});
        offered += state.LITERA;
    }
    Chosen.setChoices(choices);
    owner.onKey(History.key, [this] {
        if (History.usable()) showHistory();  // from any tab
    });
    letter = accepted = letterAtOpening = Manual.hidden ? ZAM.STAN_REALIZ : ZAM.STATUS_ZAM;
    if (orderId() > 0)
        comment = commentAtOpening = one<std::string>("select dbo.WU_Func_PodajKomentarzDoOstStatusu({},{})", orderId(), letter);
}

void Status::prepare()
{
    Page.disabled = inBuffer();
    Chosen.disabled = Comment.readOnly = Standard.disabled = !edit.writable;
    History.disabled = orderId() == 0;
}

void Status::publish(SlotVariables& slot) { slot.share("$StatusZamowienia", "char(1)", letter); }

void Status::takeBack()
{
    if (letter.blank() || !contains(offered, letter)) letter = accepted;
    accepted = letter;
}

void Status::chosen()
{
    if (ends(letter) && !mayOrWarned("UstStatusZam", "Brak uprawnień do zmiany statusu zamówienia na anulowane/zamknięte!")) {
        letter = accepted;
        return;
    }
    accepted = letter;
    if (letter != letterAtOpening && comment == commentAtOpening) comment.clear();
    if (letter == letterAtOpening && comment.blank()) comment = commentAtOpening;
    slots.tell("USZ2");
}

void Status::addStandardComment()
{
    Comment.update();
    addStandardText(comment);
    owner.select(Comment);
}

void Status::showHistory() { HISTORIASTATUSOWZAMOWIEN_BRW(orderId()); }

void Status::ZapiszStatusZamowienia()
{
    if (!changed()) return;
    if (ends(letter)
        && !mayOrWarned("UstStatusZam",
                        "Brak uprawnień do zmiany statusu zamówienia na anulowane/zamknięte!|Zmina statusu nie została wykonana."))
        return;
    const bool other = letter != letterAtOpening;
    if (other && !runOrWarn("call WU_ZatwierdzStatusZamowienia({},{},{})", orderId(), GLO::ID_UZYTKOWNIKA, letter)) return;
    if (other ? !comment.blank() : comment != commentAtOpening)
        runOrWarn("call WU_UstawKomentarzDoStatusuZamowienia({},{},{})", orderId(), letter, CLIP(comment));
}

}
