// Articles that are copied, given units, barcodes and substitutes, and then saved or dropped.
#include "platform/engine/programs.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/testing/random/work.hpp"

namespace random_work {
namespace {
using namespace sample;

class ArticleWork final : public Work {
public:
    using Work::Work;
    bool step() override
    {
        ref open =
            any("select ID_ARTYKULU from ARTYKUL where FLAGA_STANU = EditState::added and SEMAFOR = {} and INDEKS_KATALOGOWY = ''", user);
        return attempt([&] { db.atomic([&] { open ? edit(open) : begin(); }); });
    }
private:
    // Documents of the other subjects never come to these.
    ref someSaved()
    {
        return any("select ID_ARTYKULU from ARTYKUL where ID_MAGAZYNU = {} and INDEKS_KATALOGOWY like 'LOS-%'", mainWarehouse);
    }
    void begin()
    {
        if (ref saved = someSaved(); saved && roll(3) == 0) db.call("HX_KartotekaZapisSkasuj", "artykul", saved, user);
        else db.call("HX_PowielArtykul", company, user, saved ? saved : screws, 0);
    }
    void edit(ref article)
    {
        ref other = someSaved();
        switch (roll(8)) {
        case 0: db.call("HX_KartotekaZapisSkasuj", "artykul", article, user); break;
        case 1: save(article); break;
        case 2: db.call("HX_GenerujKodKreskowy_Server", company, mainWarehouse, article, 0); break;
        case 3: addUnit(article); break;
        case 4: db.execute("delete from JEDNOSTKA where ID_ARTYKULU = {}", article); break;
        case 5: changeUnsaved(article); break;
        default:
            if (!other) return;
            db.call("HX_DodajZamiennikWzajemny", article, other);
            db.call("HX_DodajZamiennikiDlaArt", article, other, 0);
        }
    }
    void changeUnsaved(ref article)
    {
        {
            const UnsavedForm form("ARTYKUL", article);
            db.execute("update CENA_ARTYKULU set CENA_NETTO = {}, CENA_BRUTTO = 0 where ID_ARTYKULU = {}", 1 + roll(99), article);
            if (roll(2)) db.execute("delete from JEDNOSTKA where ID_ARTYKULU = {}", article);
            addUnit(article);
        }
        if (roll(2)) db.call("HX_CofnijNiezapisane", "ARTYKUL", article);
    }
    void addUnit(ref article)
    {
        ref unit =
            insertRow(db, "JEDNOSTKA", {{"ID_FIRMY", company}, {"ID_ARTYKULU", article}, {"SKROT", "kpl"}, {"PRZELICZNIK", 2 + roll(9)}});
        updateRow(db, "ARTYKUL", article, {{"ID_JEDNOSTKI_SPRZ", unit}});
        db.execute("update KOD_KRESKOWY set ID_JEDNOSTKI = {} where ID_ARTYKULU = {}", unit, article);
    }
    void save(ref article)
    {
        Rows indexes = db.call("QZ_NadajIndeksKatalogowy", company, mainWarehouse, 0, "LOS-######", "", "", "");
        updateRow(db, "ARTYKUL", article, {{"INDEKS_KATALOGOWY", indexes.rows.at(0).at(0)}});
        db.call("HX_ZatwierdzArtykul", article, "");
        db.call("HX_KartotekaSemaforPoloz", "artykul", article, user);
    }
};
const Subject registered{"articles", make<ArticleWork>};
}
}
