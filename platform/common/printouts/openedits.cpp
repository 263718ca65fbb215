#include "platform/common/printouts/openedits.hpp"
#include "platform/procedures/common/documentnames.hpp"
#include "platform/procedures/common/holders.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/tables/states.hpp"

namespace {

// What other documents write into a position is no change of the form.
bool positionsDiffer(const std::string& table, const std::string& copy, const std::string& where)
{
    const std::string columns = columnsOf(table, {"WYDANO", "ZAREZERWOWANO", "ID_POZ_OBROTOWEJ", "FLAGA_STANU", "WPISANE"});
    const auto beyond = [&](const std::string& one, const std::string& other) {
        return anyRow(database(),
                      "from (select " + columns + " from " + one + where + " except select " + columns + " from " + other + where + ")");
    };
    return beyond(table, copy) || beyond(copy, table);
}

// An open invoice has opened only those of its warehouse documents that it has touched.
bool positionsChanged(text table, ref document)
{
    if (same(table, "ZAMOWIENIE")) return positionsDiffer("POZYCJA_ZAMOWIENIA", "T_POZYCJA_ZAMOWIENIA", whereId(table, document));
    const std::string documents = same(table, "DOKUMENT_HANDLOWY") ? "ID_DOKUMENTU_HANDLOWEGO" : "ID_DOK_MAGAZYNOWEGO";
    for (const auto& [id, state] : database().select<ref, int32>(
             "select ID_DOK_MAGAZYNOWEGO, FLAGA_STANU from DOKUMENT_MAGAZYNOWY where " + documents + " = {}", document))
        if (state == EditState::added || state == EditState::detached
            || (state == EditState::changed
                && positionsDiffer("POZYCJA_DOKUMENTU_MAGAZYNOWEGO", "T_POZYCJA_MAG", whereId("DOKUMENT_MAGAZYNOWY", id))))
            return true;
    return false;
}

}

bool isOpenElsewhere(text table, ref document)
{
    return database().value<bool>(
        "select exists (select 1 from BLOKADA where TABELA = {} and BLOKADA.ID = {} and PROGRAM not in (0, this_program()))"
        " and FLAGA_STANU in (EditState::added, EditState::changed) from "
            + std::string(table) + whereId(table, document),
        table, document);
}

void takeSaved(text table, ref document, const Record& header)
{
    if (!isOpenElsewhere(table, document)) return;
    const std::string copy = "T_" + std::string(table);
    // What is written from outside an edit stands.
    const std::string columns = columnsOf(copy, {"SEMAFOR", "FLAGA_STANU", "ID_ETYKIETY", "DOK_ZABLOKOWANY", "FISKALNY_OK"});
    const Rows saved = database().run("select " + columns + " from " + copy + whereId(table, document));
    if (saved.empty() || positionsChanged(table, document)) {
        const auto holder = database().value<ref>("select SEMAFOR from " + std::string(table) + whereId(table, document));
        throw Refusal(Refusal::held, "Dokument " + documentName(database(), table, document) + " jest właśnie zmieniany na innym stanowisku"
                                         + heldBy(database(), holder) + ". Spróbuj ponownie, gdy zostanie zapisany!");
    }
    Server::read(saved, 0, header);
    if (Field state = header.field("FLAGA_STANU")) state.set(toValue(0));  // a printout calls it approved
}
