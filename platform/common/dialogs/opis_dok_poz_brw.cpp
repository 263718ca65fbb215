#include "platform/kadris/browse.hpp"
#include "platform/services/descriptions.hpp"
#include "platform/services/sql.hpp"
#include "platform/services/texts.hpp"
#include "platform/tables/opis_dok_poz_fin.hpp"

namespace {

class OpisUpd final : public WINDOWMANAGER {
public:
    explicit OpisUpd(ref type) : WINDOWMANAGER("Opis_Dok_Poz_Upd", "Standardowy opis"), type(type)
    {
        edits(ODPF);
        layout(column(Words, OwnType, Standard, Buttons));
    }
private:
    void PrimeFields() override { ODPF.ID_TYPU = type; }

    byte TakeCompleted() override
    {
        if (ODPF.DOMYSLNY)
            runOrWarn("update OPIS_DOK_POZ_FIN set DOMYSLNY=0 where RODZAJ={} and ID_TYPU={} and ID_OPISU<>{}", ODPF.RODZAJ,
                      std::int64_t(ODPF.ID_TYPU), ODPF.ID_OPISU);
        return WINDOWMANAGER::TakeCompleted();
    }

    ref type;
    Memo Words{*this, "&Opis", ODPF.OPIS, {.lines = 5, .required = true, .width = 60}};
    Check OwnType{*this, "&Tylko dla tego typu dokumentu", ODPF.ID_TYPU, type, ref(), {.hidden = type == 0}};
    Check Standard{*this, "&Domyślny: wstawiany do nowych zapisów", ODPF.DOMYSLNY};
    FormButtons Buttons{*this};
};

class OpisyBrw final : public WINDOWMANAGER {
public:
    OpisyBrw(ref type, int32 documentClass)
        : WINDOWMANAGER("Opis_Dok_Poz_Brw", "Standardowe opisy"), type(type), documentClass(documentClass)
    {
        Texts.setFilter(sqlText("A.ID_TYPU in (0, {})", type));
        layout(column(Texts, Buttons));
    }
private:
    void fill(Row& row)
    {
        row[ODPF.OPIS].shown = WYTNIJZNAKIZOPISU(ODPF.OPIS);
        standard = ODPF.DOMYSLNY ? "Tak" : "";
    }

    void edit() { OpisUpd{type}.Run(); }

    ref type;
    int32 documentClass;
    Text<3> standard;
    Browse Texts{*this,
                 ODPF,
                 {{"Opis", ODPF.OPIS, "", 70}, {"Domyślny", standard}},
                 {.sorts = {{"opis", {ODPF.OPIS}, Locator::Step}},
                  .range = {{ODPF.RODZAJ, documentClass}},
                  .row = &OpisyBrw::fill,
                  .form = {forEverybody, &OpisyBrw::edit}}};
    ListButtons Buttons{*this, Texts};
};

}

void OPIS_DOK_POZ_BRW(ref typeOrDirection, int32 documentClass) { OpisyBrw{typeOrDirection, documentClass}.Run(); }
