// Takes back what the form of an article or a contractor has stored before it was saved, or forgets how it was.
#include "platform/procedures/sessions/unsaved.hpp"
#include "platform/engine/programs.hpp"
#include "platform/engine/schema.hpp"
#include "platform/engine/storage.hpp"
#include "platform/procedures/common/arrivals.hpp"
#include "platform/procedures/common/holders.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/tables/states.hpp"
#include <fmt/format.h>

namespace {

struct Form : Group {
    COLUMN(std::string, table);
    COLUMN(ref,         row);
};

Form formNamed(const std::string& name)
{
    const std::string table = name.substr(0, name.find(' '));
    return {.table = table, .row = ref(numberOf(name.substr(table.size())))};
}

std::vector<Form> openForms(Server& db)
{
    std::vector<Form> all;
    for (const auto& [name] : db.select<std::string>("select distinct FORMULARZ from T_KARTOTEKA")) all.push_back(formNamed(name));
    return all;
}

struct Noted : Group {
    COLUMN(std::string,  TABELA);
    COLUMN(std::int64_t, WIERSZ);
    COLUMN(std::string,  BYLO);
};

// What a row of a price list, a task or a mailing cannot be without. Articles, variants and contacts are seen to by triggers.
constexpr struct {
    text table, column, target;
} needed[] = {{"CENA_ARTYKULU", "ID_CENY", "CENA"},
              {"CENNIK_INDYWIDUALNY", "ID_GRUPY", "GRUPA_KONTRAHENTA"},
              {"NOSTREL_INTER_KONTAKT", "ID_ZADANIA", "NOSTREL_ZADANIE"},
              {"SMS_WYSYLKA_KONTAKTU", "ID_SMS_WYSYLKI", "SMS_WYSYLKA"}};

// Others may have deleted what a row named before.
constexpr struct {
    text table, column, target, key;
} named[] = {
    {"ARTYKUL", "ID_JEDNOSTKI_ZAK", "JEDNOSTKA", "ID_JEDNOSTKI"},
    {"ARTYKUL", "ID_JEDNOSTKI_SPRZ", "JEDNOSTKA", "ID_JEDNOSTKI"},
    {"ARTYKUL", "ID_JEDNOSTKI_REF", "JEDNOSTKA", "ID_JEDNOSTKI"},
    {"KOD_KRESKOWY", "ID_JEDNOSTKI", "JEDNOSTKA", "ID_JEDNOSTKI"},
    {"KONTRAHENT", "ID_MIEJSCA_DOSTAWY_DOM", "MIEJSCE_DOSTAWY", "ID_MIEJSCA_DOSTAWY"},
    {"KONTRAHENT", "ID_RACHUNKU", "RACHUNEK_KONTRAHENTA", "ID_RACHUNKU"},
    {"POZYCJA_ZAMOWIENIA", "ID_WARIANTU", "PRODUKT_WARIANT", "ID_WARIANTU"},
    {"ZAMOWIENIE", "ID_KONTAKTU", "KONTAKT", "ID_KONTAKTU"},
};

std::string rowsOf(const std::vector<Noted>& all, text table)
{
    std::string rows = "0";
    for (const Noted& noted : all)
        if (noted.TABELA == table) rows += sqlText(", {}", noted.WIERSZ);
    return rows;
}

void putBack(Server& db, const Noted& noted)
{
    for (const auto& [table, column, target] : needed)
        if (noted.TABELA == table
            && !anyRow(db, fmt::format("from {0} where {1} = json_extract({{}}, '$.{1}')", target, column), noted.BYLO))
            return;
    std::string columns, values, assigned;
    for (const auto& cell : db.run(sqlText("select key, value from json_each({})", noted.BYLO)).rows) {
        const std::string column = textOf(cell[0]), value = literalOf(cell[1]);
        columns += (columns.empty() ? "" : ", ") + column;
        values += (values.empty() ? "" : ", ") + value;
        assigned += (assigned.empty() ? "" : ", ") + column + " = " + value;
    }
    const std::string row = noted.TABELA + sqlText(" where rowid = {}", noted.WIERSZ);
    if (anyRow(db, "from " + row)) {
        db.run("update or ignore " + noted.TABELA + " set " + assigned + sqlText(" where rowid = {}", noted.WIERSZ));
        if (noted.TABELA == "CENA_ARTYKULU")
            db.execute("update CENA_ARTYKULU set KROTNOSC_ZAKUPU = json_extract({}, '$.KROTNOSC_ZAKUPU') where rowid = {}", noted.BYLO,
                       noted.WIERSZ);
    } else {
        // Without a key of its own, a row would take the place of one that is yet to be put back.
        const bool keepsPlace = noted.WIERSZ > 0 && !findTable(noted.TABELA)->id();
        db.run("insert or ignore into " + noted.TABELA + " (" + (keepsPlace ? "rowid, " : "") + columns + ") values ("
               + (keepsPlace ? sqlText("{}, ", noted.WIERSZ) : "") + values + ")");
    }
}

void removeAdded(Server& db, const Noted& noted)
{
    if (noted.TABELA == "MIEJSCE_DOSTAWY") db.call("HX_UsunMiejsceDostawy", ref(noted.WIERSZ));  // refuses one that documents name
    db.execute("delete from " + noted.TABELA + " where rowid = {}", noted.WIERSZ);
}

Rows forget(Server& db, const Form& a)
{
    db.execute("delete from T_KARTOTEKA where FORMULARZ = {}", UnsavedForm::nameOf(a.table, a.row));
    return {};
}

// What was added goes first, as it may stand in the way of what was there; a variant comes before its components, and last what has lost its
// place to a row of others.
Rows takeBack(Server& db, const Form& a)
{
    const auto all =
        readAll<Noted>(db, "from T_KARTOTEKA where FORMULARZ = {} order by BYLO <> '', WIERSZ < 0, TABELA <> 'PRODUKT_WARIANT', NR",
                       UnsavedForm::nameOf(a.table, a.row));
    forget(db, a);  // else putting a row back would count as another change
    // What an added row is used for by now keeps it, and what a deleted one belonged to may be gone as well.
    for (const Noted& noted : all) refusalOf(db, [&] { noted.BYLO.empty() ? removeAdded(db, noted) : putBack(db, noted); });
    for (const auto& [table, column, target, key] : named)
        db.run(fmt::format("update {0} set {1} = null where {1} > 0 and rowid in ({2}) and {1} not in (select {3} from {4})", table, column,
                           rowsOf(all, table), key, target));
    return {};
}

const Procedure registered[] = {{"HX_CofnijNiezapisane", takeBack}, {"HX_ZapomnijNiezapisane", forget}};

}

void refuseNeverSaved(Server& db, ref article)
{
    for (const auto& [name, holder] : db.select<std::string, ref>(
             "select NAZWA, SEMAFOR from ARTYKUL where ID_ARTYKULU = {} and FLAGA_STANU = {}", article, EditState::added))
        throw Refusal(Refusal::held, "Artykuł " + CLIP(name) + " nie został jeszcze zapisany w kartotece" + heldBy(db, holder)
                                         + ". Spróbuj ponownie, gdy zostanie zapisany!");
}

std::string objectionToUnsaved(Server& db, text table, ref row)
{
    for (const auto& [form] : db.select<std::string>(
             "select FORMULARZ from T_KARTOTEKA where TABELA = {} and WIERSZ = {} and BYLO = '' and FORMULARZ <> unsaved_form()", table,
             row)) {
        const Form owner = formNamed(form);
        const auto holder = db.value<ref>("select SEMAFOR from " + owner.table + whereId(owner.table, owner.row));
        return "Ta pozycja kartoteki została dopiero dopisana" + heldBy(db, holder)
               + " i może jeszcze zniknąć. Spróbuj ponownie, gdy tamto okno zostanie zamknięte!";
    }
    return "";
}

// As the triggers note it (tables/t_kartoteka.hpp); empty = there is no such row.
static std::string contentOf(Server& db, const Noted& noted)
{
    std::string values;
    for (const ColumnInfo& column : findTable(noted.TABELA)->layout->columns)
        if (!hasNote(column, "kept")) values += fmt::format("{0}'{1}', {1}", values.empty() ? "" : ", ", column.name);
    return db.value<std::string>("select json_object(" + values + ") from " + noted.TABELA + " where rowid = {}", noted.WIERSZ);
}

void changeSavedPrices(Server& db, ref article, const std::function<void()>& work)
{
    const std::string form = UnsavedForm::nameOf("ARTYKUL", article), ofForm = sqlText("FORMULARZ = {} and TABELA = 'CENA_ARTYKULU'", form);
    std::vector<Noted> saved;
    if (db.value<std::string>("select unsaved_form()") != form)
        saved = readAll<Noted>(db, "from T_KARTOTEKA where " + ofForm + " order by NR");
    if (saved.empty()) return work();
    std::vector<Noted> typed = saved;
    for (Noted& price : typed) price.BYLO = contentOf(db, price);
    struct Enough {};
    try {
        db.atomic([&] {
            takeBack(db, {.table = "ARTYKUL", .row = article});
            work();
            for (Noted& price : saved)
                if (!price.BYLO.empty()) price.BYLO = contentOf(db, price);
            throw Enough();
        });
    } catch (const Enough&) {}
    work();
    db.execute("delete from T_KARTOTEKA where " + ofForm);
    for (const Noted& price : typed)
        if (!price.BYLO.empty()) putBack(db, price);
    for (const Noted& price : saved)
        db.execute("insert into T_KARTOTEKA (FORMULARZ, TABELA, WIERSZ, BYLO) values ({}, {}, {}, {})", form, price.TABELA, price.WIERSZ,
                   price.BYLO);
}

void takeBackOrphans(Server& db)
try {
    for (const Form& form : openForms(db))
        if (!anyRow(db, "where " + heldAnywhere(form.table, sqlText("{}", form.row)))) writeIfFree(db, [&] { takeBack(db, form); });
} catch (const DatabaseError&) {}  // a full disk: later

// Takes back what the other forms have changed, reads, and lets them have it again.
void asSaved(Server& db, const std::function<void()>& read)
{
    struct Enough {};
    const auto others = [&] {
        auto forms = openForms(db);
        std::erase_if(forms, [&](const Form& form) {
            return UnsavedForm::nameOf(form.table, form.row) == db.value<std::string>("select unsaved_form()");
        });
        return forms;
    };
    if (others().empty()) return lockingLate(db, read);
    try {
        db.atomic([&] {
            for (const Form& form : others()) takeBack(db, form);
            read();
            throw Enough();
        });
    } catch (const Enough&) {}
}

static std::string notedByOthers(text table)
{
    return "T_KARTOTEKA where TABELA = '" + std::string(table) + "' and FORMULARZ <> unsaved_form()";
}

std::string savedColumn(text table, text column, text alias)
{
    const text row = alias.empty() ? table : alias;
    const std::string noted = fmt::format("from {} and WIERSZ = {}.rowid and BYLO <> ''", notedByOthers(table), row);
    return fmt::format("iif(exists (select 1 {0}), (select json_extract(BYLO, '$.{1}') {0}), {2}.{1})", noted, column, row);
}

std::string savedRows(text table)
{
    std::string present, before;
    for (const ColumnInfo& column : findTable(table)->layout->columns) {
        present += fmt::format("{}{}", present.empty() ? "" : ", ", column.name);
        const text type = storageOf(column);
        before += fmt::format("{0}cast(json_extract(BYLO, '$.{1}') as {2}){3} as {1}", before.empty() ? "" : ", ", column.name, type,
                              type == "text" ? " collate polish" : "");
    }
    return fmt::format("(select {1} from {0} where rowid not in (select WIERSZ from {3}) union all select {2} from {3} and BYLO <> '')",
                       table, present, before, notedByOthers(table));
}
