#include "dokument/order_list/dialogs.hpp"
#include "dokument/order_list/markedorders.hpp"
#include "platform/kadris/picking.hpp"
#include "platform/services/descriptions.hpp"
#include "platform/tables/opis_dok_poz_fin.hpp"

namespace {

struct NewStatus {
    Text<1> letter;  // empty = the one that realization gives
    byte commented = 0;
    Text<1000> comment;
};

class StatusChange final : public WINDOWMANAGER {
public:
    explicit StatusChange(NewStatus& chosen)
        : WINDOWMANAGER("GrupowaZmianaStatusuZamowien", "Zmiana statusu zaznaczonych zamówień"), chosen(chosen)
    {
        constexpr byte automatic = 1;
        help("mag_zam.htm");
        std::vector<Choice> offered{{"<ustaw status automatyczny>", std::string()}};
        for (const auto& state : GLO::KOLEJKASTATUSOWZAMOWIEN)
            if (state.AKTYWNY && state.RODZAJ != automatic) offered.push_back({PODAJOPISSTATUSUZAMOWIENIA(state.LITERA), state.LITERA});
        Status.setChoices(std::move(offered));
        layout(column(form(Status), Commented, group(CommentFrame, row(Comment, column(Standard, stretch()))), Buttons));
    }
private:
    void Reset() override { CommentFrame.disabled = !chosen.commented; }

    void pickComment()
    {
        constexpr int32 ofOrders = 6;
        if (!picked(OPIS_DOK_POZ_BRW, ref(1), ofOrders)) return;
        chosen.comment = ODPF.OPIS;
        selectNext();
    }

    NewStatus& chosen;
    DropList Status{*this, "&Status do ustawienia", chosen.letter};
    Check Commented{*this, "dodaj &komentarz", chosen.commented};
    Panel CommentFrame{*this, "Komentarz do zmiany statusu"};
    Memo Comment{*this, "", chosen.comment, {.lines = 4, .tip = "Komentarz", .width = 56}};
    Button Standard{*this, "", &StatusChange::pickComment, {.icon = "folder", .tip = "Wybierz gotowy tekst"}};
    FormButtons Buttons{*this, {}, "&Zatwierdź"};
};

}

byte GrupowaZmianaStatusuZamowien()
{
    NewStatus chosen;
    GLOBALREQUEST = 0;
    if (StatusChange(chosen).Run() != completed) return false;
    forMarkedOrders("Zmiana statusu dla zaznaczonych zamówień ...", [&](ref order) {
        return sqlText("call WU_ZatwierdzStatusZamowienia({},{},{},{},{})", order, GLO::ID_UZYTKOWNIKA, chosen.letter, chosen.commented,
                       chosen.comment);
    });
    return true;
}
