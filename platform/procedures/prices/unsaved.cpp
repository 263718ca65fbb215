// The form of an article changes its stored sale prices before it is saved. A cancel, or the login after its program died, takes back
// what the form did to them, and nothing of what others did meanwhile.
#include "platform/procedures/common/rows.hpp"

namespace {

enum Moment { beforeForm = 0, leftByForm = 1 };  // ZOSTAWIONA

struct Article : Group {
    COLUMN(ref, article);
};
struct Edited : Article {
    COLUMN(ref, column, "optional");
};

class Unsaved {
public:
    Unsaved(Server& db, ref article) : db(db), ofArticle(sqlText(" where ID_ARTYKULU = {}", article)) {}

    void begin()
    {
        if (!any()) keep(beforeForm);
        else noteOthers("(0)");
        keepLeft();
    }
    // `ours` are the columns that the form has just changed, to stand after "in".
    void end(const std::string& ours)
    {
        noteOthers(ours);
        keepLeft();
    }
    void takeBack()
    {
        if (!any()) return;
        noteOthers("(0)");
        db.run("delete from CENA_ARTYKULU" + ofArticle);
        db.run("insert into CENA_ARTYKULU (" + columns + ") select " + columns + from(beforeForm));
        forget();
    }
    void forget() { db.run("delete from T_CENA_ARTYKULU" + ofArticle); }
private:
    bool any() { return anyRow(db, "from T_CENA_ARTYKULU" + ofArticle); }
    std::string from(Moment moment) const { return " from T_CENA_ARTYKULU" + ofArticle + sqlText(" and ZOSTAWIONA = {}", int(moment)); }
    void keep(Moment moment, const std::string& condition = "")
    {
        db.run("insert into T_CENA_ARTYKULU (" + columns + ", ZOSTAWIONA) select " + columns + sqlText(", {}", int(moment))
               + " from CENA_ARTYKULU" + ofArticle + condition);
    }
    void keepLeft()
    {
        db.run("delete" + from(leftByForm));
        keep(leftByForm);
    }
    // What others have changed since counts as having been there before; but a column that the form has added still goes with it.
    void noteOthers(const std::string& ours)
    {
        const std::string now = "select " + columns + " from CENA_ARTYKULU" + ofArticle, left = "select " + columns + from(leftByForm);
        const std::string added = "select ID_CENY" + from(leftByForm) + " except select ID_CENY" + from(beforeForm);
        for (ref column :
             readIds(db, "select ID_CENY from (select * from (" + now + " except " + left + ") union select * from (" + left + " except "
                             + now + ")) where ID_CENY not in " + ours + " and ID_CENY not in (" + added + ") group by 1")) {
            const std::string inColumn = sqlText(" and ID_CENY = {}", column);
            db.run("delete" + from(beforeForm) + inColumn);
            keep(beforeForm, inColumn);
        }
    }

    inline static const std::string columns = columnsOf("CENA_ARTYKULU");
    Server& db;
    const std::string ofArticle;
};

Rows begin(Server& db, const Article& a)
{
    Unsaved(db, a.article).begin();
    return {};
}

// Without a column all that has changed is the form's. Columns that are computed follow by themselves.
Rows end(Server& db, const Edited& a)
{
    Unsaved(db, a.article)
        .end(a.column ? sqlText("(select ID_CENY from CENA where ID_CENY = {} or ID_CENY_ZAL > 0)", a.column)
                      : "(select ID_CENY from CENA)");
    return {};
}

Rows takeBack(Server& db, const Article& a)
{
    Unsaved(db, a.article).takeBack();
    return {};
}

Rows forget(Server& db, const Article& a)
{
    Unsaved(db, a.article).forget();
    return {};
}

const Procedure registered[] = {
    {"HX_ZachowajCenyArtykulu", begin},
    {"HX_ZostawCenyArtykulu", end},
    {"HX_CofnijCenyArtykulu", takeBack},
    {"HX_ZatwierdzCenyArtykulu", forget},
};

}
