// Transmissions, cartons and instance codes, on the documents and orders that the user's other work has open.
#include "platform/procedures/collector/transmissions.hpp"
#include "platform/procedures/common/codes.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/testing/random/work.hpp"

namespace random_work {
namespace {
using namespace sample;

class CollectorWork final : public Work {
public:
    using Work::Work;
    bool step() override
    {
        const ref buffer = any("select ID_BUFORA from BUFOR where ID_UZYTKOWNIKA = {} and STAN_BUFORA < Bufor::settled", user);
        return attempt([&] {
            switch (buffer ? roll(9) : 0) {
            case 0: return roll(2) ? read() : packCarton();
            case 1: return tidy();
            case 2: return ontoOrder(buffer);
            case 3: return verify(buffer);
            case 4:
            case 5: return editCodes();
            default: return ontoDocument(buffer);
            }
        });
    }
private:
    ref someArticle() { return std::array{cement, paint, soldOut, transport}[roll(4)]; }
    ref openDocument()
    {
        return any("select ID_DOK_MAGAZYNOWEGO from DOKUMENT_MAGAZYNOWY where SEMAFOR = {} and +ID_DOKUMENTU_HANDLOWEGO is null", user);
    }
    decimal toSettle(ref buffer)
    {
        return db.value<decimal>("select total(DO_ROZLICZENIA) from BUFOR_POZYCJA where ID_BUFORA = {}", buffer);
    }
    decimal quantityOn(const std::string& column, ref id)
    {
        return db.value<decimal>("select total(ILOSC) from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where " + column + " = {}", id);
    }
    template <class... V> void callWhole(text procedure, const V&... arguments)
    {
        try {
            db.call(procedure, arguments...);
        } catch (const Done&) {}  // some lines stay behind
    }
    // What the lines lose in `work`, `gained` must get.
    void keepingGoods(ref buffer, const std::function<decimal()>& gained, const std::function<void()>& work)
    {
        const decimal before = toSettle(buffer) + gained();
        work();
        if (toPlaces(toSettle(buffer) + gained() - before, 4) != 0) throw std::logic_error("A transfer has lost or doubled goods");
    }
    std::vector<ref> someMarkedLines(ref buffer)  // the user may stop the run
    {
        auto lines = readIds(db,
                             "select ID_POZYCJI from BUFOR_POZYCJA where ID_BUFORA = {} and DO_ROZLICZENIA > 0 and ID_POZYCJI in "
                                 + marked(MarkKind::bufferLines, user),
                             buffer);
        if (roll(3) == 0) lines.resize(roll(lines.size() + 1));
        return lines;
    }

    void read()
    {
        db.atomic([&] {
            const ref buffer = collector::addTransmission(db, company, TODAY(), CLOCK(), 0, user);
            for (std::size_t lines = 1 + roll(4); lines > 0; --lines) {
                const decimal quantity = decimal(1 + roll(8)) / (roll(6) ? 1 : 2);
                insertRow(db, "BUFOR_POZYCJA",
                          {{"ID_BUFORA", buffer},
                           {"ID_ARTYKULU", someArticle()},
                           {"ILOSC", quantity},
                           {"DO_ROZLICZENIA", quantity},
                           {"CENA_NETTO", decimal(roll(30))}});
            }
        });
    }

    void packCarton()
    {
        const std::string code = "K" + std::to_string(roll(3));
        const text article = std::array<text, 3>{cementBarcode, "FA-0004", "nieznany"}[roll(3)];
        const ref carton = fromValue<ref>(
            db.call("WU_Karton_ZapiszTowar", company, mainWarehouse, user, code, article, 1 + int(roll(5)), roll(3) == 0).rows.at(0).at(0));
        db.call("WU_Karton_ZaladujBufor", carton, company, user, TODAY(), CLOCK(), 0);
        if (roll(4) == 0) db.execute("delete from TORVAN_KARTON where ID_KARTONU = {}", carton);
    }

    void tidy()
    {
        const ref line = any("select ID_POZYCJI from BUFOR_POZYCJA join BUFOR using (ID_BUFORA) where ID_UZYTKOWNIKA = {}", user);
        const std::array<text, 3> statements = {
            "update BUFOR_POZYCJA set DO_ROZLICZENIA = ILOSC where ID_POZYCJI = {}", "delete from BUFOR_POZYCJA where ID_POZYCJI = {}",
            "delete from BUFOR where ID_BUFORA = (select ID_BUFORA from BUFOR_POZYCJA where ID_POZYCJI = {})"};
        db.execute(statements[roll(statements.size())], line);
    }

    void ontoDocument(ref buffer)
    {
        constexpr int warehouseFamily = 1, commercialFamily = 4;
        const ref invoice = roll(2) ? any("select ID_DOKUMENTU_HANDLOWEGO from DOKUMENT_HANDLOWY where SEMAFOR = {}", user) : ref();
        const ref id = invoice ? invoice : openDocument();
        keepingGoods(
            buffer, [&] { return quantityOn(invoice ? "ID_DOK_HANDLOWEGO" : "ID_DOK_MAGAZYNOWEGO", id); },
            [&] {
                callWhole("HX_BuforNaDokument", company, mainWarehouse, 0, buffer, id, invoice ? commercialFamily : warehouseFamily,
                          TODAY(), user, roll(2) == 0, roll(2) == 0, roll(2) == 0);
            });
    }

    void ontoOrder(ref buffer)
    {
        const ref order =
            any("select ID_ZAMOWIENIA from ZAMOWIENIE where SEMAFOR = {} and FLAGA_STANU in (EditState::added, EditState::changed)", user);
        db.call("WU_BuforNaZamowienie_Start", buffer, user);
        keepingGoods(
            buffer, [&] { return db.value<decimal>("select total(ZAMOWIONO) from POZYCJA_ZAMOWIENIA where ID_ZAMOWIENIA = {}", order); },
            [&] {
                for (ref line : someMarkedLines(buffer)) attempt([&] { db.call("WU_BuforNaZamowienie_Pozycja", line, order, user); });
                callWhole("WU_BuforNaZamowienie_Koniec", buffer, user, roll(2) == 0);
            });
    }

    void verify(ref buffer)
    {
        const ref id = openDocument();
        const decimal before = quantityOn("ID_DOK_MAGAZYNOWEGO", id);
        db.call("HX_BuforNaDokumentWeryfikacja_Start", buffer, id, user);
        for (ref line : someMarkedLines(buffer)) db.call("HX_WeryfikacjaBuforNaDokument_Pozycja", line, id, user);
        if (roll(3)) db.call("HX_BuforNaDokumentWeryfikacja_Koniec", id, buffer, user, roll(2) == 0);
        if (quantityOn("ID_DOK_MAGAZYNOWEGO", id) > before + 1e-6) throw std::logic_error("A verification has raised a quantity");
    }

    // As their window does it in a pending change.
    void editCodes()
    {
        constexpr int ofDocument = 1, ofOrder = 2, changing = 2;
        const int kind = roll(3) ? ofDocument : ofOrder;
        const ref position = any(
            kind == ofDocument ? "select ID_POZ_DOK_MAG from DOKUMENT_MAGAZYNOWY d join POZYCJA_DOKUMENTU_MAGAZYNOWEGO using"
                                 " (ID_DOK_MAGAZYNOWEGO) where d.SEMAFOR = {} and d.FLAGA_STANU in (EditState::added, EditState::changed)"
                               : "select ID_POZYCJI_ZAMOWIENIA from ZAMOWIENIE z join POZYCJA_ZAMOWIENIA using (ID_ZAMOWIENIA)"
                                 " where z.SEMAFOR = {} and z.FLAGA_STANU in (EditState::added, EditState::changed)",
            user);
        const std::string owner = kind == ofDocument ? "ID_POZYCJI_DOK_MAG" : "ID_POZYCJI_ZAMOWIENIA", first = std::to_string(roll(9));
        const ref stored =
            any("select ID_KODU from KOD_EGZEMPLARZA where " + owner + " = {} and FLAGA_STANU = EditState::atRest", position);
        if (stored && roll(2))
            return void(db.execute("update KOD_EGZEMPLARZA set FLAGA_STANU = {} where ID_KODU = {}", +codes::deleted, stored));
        db.call("HX_PowiazKodEgzRozch", kind, position, first);
        db.call("HX_GenerujKodyEgzDlaPoz", position, kind, changing, first, 2, 1);
    }
};
const Subject registered{"collector", make<CollectorWork>};
}
}
