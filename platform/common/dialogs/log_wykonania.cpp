#include "platform/tables/log_wykonania.hpp"
#include "platform/kadris/browse.hpp"
#include "platform/services/dates.hpp"
#include "platform/services/operations.hpp"

namespace {

class LogWykonaniaBrw final : public WINDOWMANAGER {
public:
    explicit LogWykonaniaBrw(text context) : WINDOWMANAGER("Log_Wykonania", "Dziennik wykonania operacji"), context(context)
    {
        layout(column(Lines, Buttons));
    }
private:
    void fill(Row& row) { row[LOGW.DATA_CZAS].shown = momentOf(LOGW.DATA_CZAS); }

    Text<50> context;
    Browse Lines{*this,
                 LOGW,
                 {{"Data i godzina", LOGW.DATA_CZAS, "@s16"}, {"Opis", LOGW.OPIS, "", 90}},
                 {.range = {{LOGW.ID_SESJI, GLO::ID_UZYTKOWNIKA}, {LOGW.KONTEKST, context}}, .row = &LogWykonaniaBrw::fill}};
    ListButtons Buttons{*this, Lines};
};

}

void LOG_WYKONANIA(text context) { LogWykonaniaBrw{context}.Run(); }
