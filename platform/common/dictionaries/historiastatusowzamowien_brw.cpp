#include "platform/common/dictionaries/pickers.hpp"
#include "platform/kadris/lists.hpp"
#include "platform/kadris/window.hpp"
#include "platform/services/dates.hpp"
#include "platform/services/sql.hpp"
#include "platform/services/texts.hpp"

namespace {

class StatusHistory final : public WINDOWMANAGER {
public:
    explicit StatusHistory(ref order) : WINDOWMANAGER("HistoriaStatusowZamowien_Brw", "Historia zmian statusu")
    {
        title += ": " + one<std::string>("select NUMER from ZAMOWIENIE where ID_ZAMOWIENIA={}", order);
        for (const auto& [moment, status, comment, user] : rows<double, std::string, std::string, std::string>(
                 "select h.DATA_CZAS, coalesce(s.NAZWA, h.LITERA), h.KOMENTARZ, u.NAZWA from ZAMOWIENIE_STATUS h"
                 " left join SLOWNIK_STATUSOW s on s.LITERA = h.LITERA left join UZYTKOWNIK u on u.ID_UZYTKOWNIKA = h.ID_UZYTKOWNIKA"
                 " where h.ID_ZAMOWIENIA={} order by h.ID_WPISU desc",
                 order))
            changes.push_back({momentOf(moment), status, user, WYTNIJZNAKIZOPISU(comment), comment});
        Changes.emptyText = "Statusu tego zamówienia nie zmieniano";
        FirstField = &Changes;
        layout(column(Changes, Comment, row(stretch(), Close)));
    }
private:
    struct Change {
        std::string moment, status, user, inLine, comment;
    };
    std::vector<Change> changes;
    Change change;
    MemoryList Changes{*this,
                       changes,
                       change,
                       {{"Kiedy", change.moment, "", 16},
                        {"Status", change.status, "", 22},
                        {"Użytkownik", change.user, "", 20},
                        {"Komentarz", change.inLine, "", 40}}};
    Memo Comment{*this, "", change.comment, {.lines = 3, .readOnly = true, .skipped = true}};
    Button Close{*this, command::close, &StatusHistory::closes};
};

}

void HISTORIASTATUSOWZAMOWIEN_BRW(ref order)
{
    GLOBALREQUEST = 0;
    StatusHistory{order}.Run();
}
