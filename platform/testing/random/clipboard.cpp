// The clipboard: positions copied from any document, cut from and pasted onto those that the user's other work has open.
#include "platform/procedures/clipboard/clipboard.hpp"
#include "platform/tables/zaznaczone.hpp"
#include "platform/testing/random/work.hpp"

namespace random_work {
namespace {
struct Kind {
    std::string name, table, id, ofPositions;
    int positionMarks;
};
const std::string stockPositions = "select ID_POZ_DOK_MAG as ID from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ";
const Kind kinds[] = {
    {"ZAM", "ZAMOWIENIE", "ID_ZAMOWIENIA", "select ID_POZYCJI_ZAMOWIENIA as ID from POZYCJA_ZAMOWIENIA where ID_ZAMOWIENIA = {}", 212},
    {"DM", "DOKUMENT_MAGAZYNOWY", "ID_DOK_MAGAZYNOWEGO", stockPositions + "ID_DOK_MAGAZYNOWEGO = {}", 11},
    {"DH", "DOKUMENT_HANDLOWY", "ID_DOKUMENTU_HANDLOWEGO", stockPositions + "ID_DOK_HANDLOWEGO = {}", 14},
};

class ClipboardWork final : public Work {
public:
    using Work::Work;
    bool step() override
    {
        constexpr int plenty = 4;
        const Kind& kind = kinds[roll(std::size(kinds))];
        const std::string documents = "select " + kind.id + " from " + kind.table;
        const ref open = any(documents + " where SEMAFOR = {} and FLAGA_STANU in (EditState::added, EditState::changed)", user);
        const int kept = db.value<int>("select count(*) from (" + ownRows() + ")");
        if (open && roll(4) == 0) return attempt([&] { keep(kind, open, true); });
        if (open && kept > 0) return attempt([&] { paste(kind, open); });
        if (kept < plenty) return attempt([&] { keep(kind, any(documents + " order by 1 desc limit 5"), false); });
        mark(MarkKind::clipboardRows, ownRows());
        db.call("WU_SCHOWEK_UsunZaznaczonePozycje", user);
        return true;
    }
private:
    std::string ownRows() const
    {
        return sqlText("select ID_POZYCJI_SCHOWKA as ID from TORVAN_SCHOWEK_POZYCJI_DOKUMENTU where ID_UZYTKOWNIKA = {}", user);
    }

    void mark(int marks, const std::string& ids)
    {
        db.execute("delete from ZAZNACZONE where UZYCIE = {} and ID_SESJI = {}", marks, user);
        db.execute("insert into ZAZNACZONE (UZYCIE, ID, ID_SESJI) select {}, ID, {} from (" + ids + ")", marks, user);
    }

    void keep(const Kind& kind, ref document, bool cut)
    {
        mark(kind.positionMarks, sqlText(kind.ofPositions + " order by 1 limit {}", document, int(1 + roll(2))));
        db.call("WU_SCHOWEK_DodajZaznaczonePozycje", kind.name, document, user, cut, true);
    }

    void paste(const Kind& kind, ref document)
    {
        mark(MarkKind::clipboardRows, ownRows());
        const bool stays = roll(4) == 0, onlyUnrealized = roll(2), merge = roll(2);
        try {
            db.call("WU_SCHOWEK_PrzeniesPozycjeNaDokument", kind.name, document, user, 0, stays, onlyUnrealized, merge);
        } catch (const Done&) {}  // the rows before a refused one are moved
    }
};
const Subject registered{"clipboard", make<ClipboardWork>};
}
}
