// The dictionaries of positions and of distinguishers. Contacts and contractors keep a copy of the name, so any row may go.
#include "platform/services/sql.hpp"
#include "platform/tables/stanowisko.hpp"
#include "platform/tables/wyroznik_kontrahenta.hpp"
#include "zelkorin/contractors.hpp"
#include "zelkorin/contractors/formparts.hpp"
#include <fmt/format.h>

namespace {

// Whoever edits contractors may add a name that he needs.
constexpr RowRights nameRights{.add = "EKontr", .change = "EKontr", .remove = "Konfig"};

class NameForm : public WINDOWMANAGER {
public:
    NameForm(text procedure, text title, text heading, FILEMANAGER& record, Field name, text taken)
        : WINDOWMANAGER(procedure, title), Name(*this, "&Nazwa", name, {.width = 40}), record(record), taken(taken)
    {
        edits(record);
        remembers(Name);
        layout(column(group(heading, form(row(Name, Hint))), Buttons));
    }
protected:
    std::string emptyName;
    Entry Name;
    Button Hint{*this, "", explainDistinguisherMask, {.hidden = true, .icon = "info", .skipped = true, .tip = "Maska wyróżnika"}};
private:
    byte check()
    {
        const std::string name = Name.variable.asText();
        if (Name.empty() || same(name, emptyName)) return refuse("Proszę wprowadzić nazwę!", Name);
        const std::string others = fmt::format("select top 1 1 from {} where NAZWA={} and {} is not {}", record.table().name,
                                               literalOf(name), record.table().id()->name, literalOf(record.id().value()));
        return one<bool>(others) ? refuse(taken, Name) : goOn;
    }

    FILEMANAGER& record;
    const text taken;
    FormButtons Buttons{*this, &NameForm::check};
};

void Stanowisko_Upd()
{
    NameForm{"Stanowisko_Upd", titleFor(GLOBALREQUEST, "Dodawanie osoby", "Edycja osoby", "Podgląd osoby"), "Dane stanowiska", STA,
             STA.NAZWA,        "Stanowisko o podanej nazwie już istnieje.|Proszę wprowadzić inną nazwę!"}
        .Run();
}

class Positions final : public Picker {
public:
    Positions()
        : Picker("Stanowisko_brw", "Stanowisko", STA, {{"Nazwa", STA.NAZWA, "", 50}},
                 {.sorts = {{"nazwa", {STA.NAZWA}}}, .form = {nameRights, Stanowisko_Upd}})
    {
        help("kar_kon.htm");
        onKey(Key::F5, [this] { Rows.reload(); });
    }
private:
    void Open() override
    {
        Picker::Open();
        if (Request != selectRecord || !Rows.locateWhere(sqlText("A.NAZWA={}", wanted))) Rows.first();
    }

    const std::string wanted = STA.NAZWA;
};

class DistinguisherForm final : public NameForm {
public:
    DistinguisherForm()
        : NameForm("Wyroznik_Kontrahenta_upd", titleFor(GLOBALREQUEST, "Dodawanie wyróżnika", "Edycja wyróżnika", "Podgląd wyróżnika"),
                   "Dane wyróżnika", WYRK, WYRK.NAZWA, "Wyróżnik o podanej nazwie już istnieje.|Proszę wprowadzić inną nazwę!")
    {
        Name.picture = distinguisherPicture();
        Hint.hidden = false;
    }
private:
    void PrimeFields() override { WYRK.NAZWA = emptyName = emptyDistinguisher(); }
};

class Distinguishers final : public WINDOWMANAGER {
public:
    Distinguishers() : WINDOWMANAGER("Wyroznik_Kontrahenta_Brw", "Wyróżniki kontrahentów")
    {
        onKey(Key::F5, [this] { Rows.reload(); });
        Buttons.needRows({&Default});
        layout(column(row(Heading, stretch(), Default), Rows, Buttons));
    }
private:
    static void fill(Row& row)
    {
        if (WYRK.DOMYSLNY == 1) row[WYRK.DOMYSLNY].icon = "32redchk";
    }

    void makeDefault()
    {
        if (const ref chosen = Rows.id()) runOrWarn("update WYROZNIK_KONTRAHENTA set DOMYSLNY=(ID_WYROZNIK_KONTRAHENTA={})", chosen);
        Rows.reload();
    }

    Label Heading{*this, "Wyróżniki", {.bold = true}};
    Browse Rows{*this,
                WYRK,
                {{.header = "D", .field = WYRK.DOMYSLNY, .picture = Column::iconOnly, .tip = "Domyślny"}, {"Nazwa", WYRK.NAZWA, "", 50}},
                {.sorts = {{"nazwa", {WYRK.NAZWA}, Locator::Step}}, .row = &fill, .form = {nameRights, [] { DistinguisherForm{}.Run(); }}}};
    Button Default{*this,
                   "Domyślny",
                   &Distinguishers::makeDefault,
                   {.disabled = Request == viewRecord || !nameRights.missing(changeRecord).empty(),
                    .icon = "32redchk",
                    .key = Key::F4,
                    .skipped = true}};
    ListButtons Buttons{*this, Rows};
};

}

void STANOWISKO_BRW() { Positions{}.Run(); }
void WYROZNIK_KONTRAHENTA_BRW() { Distinguishers{}.Run(); }
