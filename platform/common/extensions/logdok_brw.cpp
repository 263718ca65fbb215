#include "platform/kadris/browse.hpp"
#include "platform/services/dates.hpp"
#include "platform/services/extensions/operations.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/log_zmian.hpp"

namespace {

BUFFER(LogZmian, LOGZ);

text tableOfKind(int32 kind)
{
    switch (kind) {
    case MarkKind::warehouseDocuments: return "Dokument_magazynowy";
    case MarkKind::commercialDocuments: return "Dokument_handlowy";
    case MarkKind::orderLog:
    case MarkKind::orders: return "Zamowienie";
    case MarkKind::articles: return "Artykul";
    case MarkKind::contractors: return "Kontrahent";
    default: throw std::logic_error("Nieznany rodzaj historii zmian: " + std::to_string(kind));
    }
}

class LogDok final : public WINDOWMANAGER {
public:
    LogDok(ref object, int32 kind) : WINDOWMANAGER("LogDok_Brw", "Historia zmian"), object(object), table(tableOfKind(kind))
    {
        Changes.setDescending(true);
        Changes.emptyText = "Nie zapisano żadnych zmian";
        layout(column(Changes, Buttons));
    }
private:
    void fill(Row&)
    {
        when = momentOf(LOGZ.DATA_CZAS);
        who = one<std::string>("select NAZWA from UZYTKOWNIK where ID_UZYTKOWNIKA={}", LOGZ.ID_UZYTKOWNIKA);
        what = LOGZ.OPERACJA == insertRecord ? "dodanie" : LOGZ.OPERACJA == deleteRecord ? "usunięcie" : "zmiana";
    }

    ref object;
    Text<30> table;
    std::string when, who, what;
    Browse Changes{*this,
                   LOGZ,
                   {{"Data i godzina", when, "", 16},
                    {"Użytkownik", who, "", 18},
                    {"Operacja", what, "", 10},
                    {"Zapis", LOGZ.NAZWA, "", 20},
                    {"Opis", LOGZ.OPIS, "", 28}},
                   {.sorts = {{"kolejność", {LOGZ.ID_LOGU}, Locator::None}},
                    .range = {{LOGZ.OBIEKT, table}, {LOGZ.ID_OBIEKTU, object}},
                    .row = &LogDok::fill}};
    ListButtons Buttons{*this, Changes};
};

}

void LOGDOK_BRW(ref id, int32 kind)
{
    GLOBALREQUEST = 0;
    LogDok{id, kind}.Run();
}
