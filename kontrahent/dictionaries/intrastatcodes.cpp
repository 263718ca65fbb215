// The four dictionaries of Intrastat codes, each with one default code at most.
#include "kontrahent/dictionaries.hpp"
#include "platform/kadris/browse.hpp"
#include "platform/kadris/fieldhistory.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/intra_k_cn.hpp"
#include "platform/tables/intra_k_dostawy.hpp"
#include "platform/tables/intra_k_transakcji.hpp"
#include "platform/tables/intra_k_transportu.hpp"
#include <deque>

namespace {

struct IntrastatCodes {
    struct Rule {
        text caption;
        Field flag;
    };
    std::string table() const { return std::string(record.table().name); }
    std::string nameOf(const Field& column) const { return std::string(record.record().nameOf(column)); }
    Field field(text name) const { return record.record().field(name); }

    FILEMANAGER& record;
    Field code;
    text title;
    std::vector<Rule> rules = {};
    bool unique = false;
    RowRights rights = only("Konfig");
};

class IntrastatForm final : public WINDOWMANAGER {
public:
    explicit IntrastatForm(const IntrastatCodes& codes) : WINDOWMANAGER(codes.table() + "_Upd", ""), codes(codes)
    {
        title = Request == insertRecord ? "Dodawanie kodu" : "Zmiana kodu";
        help("INTRA_K_CN_Upd");
        edits(codes.record);
        Node flags = column(), all = column(group("Dane kodu", form(Code, Name)));
        for (const auto& [caption, flag] : codes.rules) flags.parts.push_back(Rules.emplace_back(*this, caption, flag));
        if (!Rules.empty()) all.parts.push_back(group("Reguły INTRASTAT", flags));
        layout(column(all, Buttons));
    }
private:
    byte check()
    {
        bool taken = codes.unique && !same(codes.code.asText(), codeAtOpening)
                     && one<bool>("select 1 from " + codes.table() + " where " + codes.nameOf(codes.code) + "={}", codes.code.value());
        return taken ? refuse("Podany kod już istnieje!", Code) : goOn;
    }
    const IntrastatCodes& codes;
    const std::string codeAtOpening = codes.code.asText();
    Entry Code{*this, "&Kod", codes.code};
    Entry Name{*this, "&Nazwa", codes.field("NAZWA"), {.width = 60}};
    std::deque<Check> Rules;
    FieldHistory Recalled{*this};
    FormButtons Buttons{*this, &IntrastatForm::check};
};

class IntrastatList final : public WINDOWMANAGER {
public:
    IntrastatList(const IntrastatCodes& codes, text start)
        : WINDOWMANAGER(codes.table() + "_Brw", codes.title), codes(codes), start(CLIP(start))
    {
        help("INTRA_K_CN_Brw");
        if (codes.rights.missing(changeRecord).empty()) Buttons.needRows({&Default});
        else Default.disabled = true;
        layout(column(row(Sort, stretch(), Default), Rows, Buttons));
    }
private:
    void Open() override
    {
        WINDOWMANAGER::Open();
        if (start.empty() || !Rows.locateWhere(sqlText("A." + codes.nameOf(codes.code) + "={}", start))) Rows.first();
    }
    void fill(Row& row)
    {
        if (isDefault.asNumber() == 1) row[isDefault].icon = "32redchk";
    }
    void edit() { IntrastatForm{codes}.Run(); }
    void toggleDefault()
    {
        runOrWarn("update " + codes.table() + " set DOMYSLNY=case when " + codes.nameOf(codes.record.id())
                      + "={} and DOMYSLNY<>1 then 1 else 0 end",
                  Rows.id());
        Rows.reload();
        select(Rows);
    }
    const IntrastatCodes& codes;
    const std::string start;
    const Field name = codes.field("NAZWA"), isDefault = codes.field("DOMYSLNY");
    Browse Rows{
        *this,
        codes.record,
        {{"", isDefault, Column::iconOnly}, {"Kod", codes.code}, {"Nazwa", name, "", 60}},
        {.sorts = {{"kod", {codes.code}}, {"nazwa", {name}}}, .row = &IntrastatList::fill, .form = {codes.rights, &IntrastatList::edit}}};
    SortBox Sort{*this, Rows};
    Button Default{*this, "D&omyślny", &IntrastatList::toggleDefault, {.icon = "32redchk", .skipped = true}};
    ListButtons Buttons{*this, Rows};
};

std::string listOf(const IntrastatCodes& codes, text start)
{
    bool picking = GLOBALREQUEST == selectRecord;
    return IntrastatList{codes, start}.Run() == completed && picking ? CLIP(codes.code.asText()) : "";
}

}

std::string INTRA_K_CN_BRW(text code)
{
    return listOf({ISTKCN,
                   ISTKCN.KOD_CN,
                   "Lista kodów CN",
                   {{"reguła1 - towar posiada uzupełniającą jednostkę miary", ISTKCN.POSIADA_UZUP_JM},
                    {"reguła2 - nie podaje się masy netto", ISTKCN.BRAK_MASY_NETTO},
                    {"towar znajduje się w słowniku dodatkowych kodów towarowych dla  deklaracji", ISTKCN.JEST_W_DODAT_SL},
                    {"reguła3 - nie podaje się wartości faktury", ISTKCN.BRAK_WART_FAK},
                    {"reguła4 - nie podaje się wartości statystycznej", ISTKCN.BRAK_WART_STAT},
                    {"reguła5 - wartość statystyczna jest wymagana", ISTKCN.WYMAGANA_WART_STAT}},
                   true,
                   {.add = "EArtyk", .change = "EArtyk", .remove = "Konfig", .place = GLO::ID_MAGAZYNU}},
                  code);
}

std::string INTRA_K_DOSTAWY_BRW(text code) { return listOf({ISTKD, ISTKD.KOD_DOSTAWY, "Lista kodów dostawy"}, code); }

std::string INTRA_K_TRANSAKCJI_BRW(text code)
{
    return listOf(
        {ISTKT, ISTKT.KOD_TRANSAKCJI, "Lista kodów transakcji", {{"wartość statystyczna jest wymagana", ISTKT.WYMAGANA_WART_STAT}}}, code);
}

std::string INTRA_K_TRANSPORTU_BRW(text code) { return listOf({ISTKR, ISTKR.KOD_TRANSPORTU, "Lista kodów transportu"}, code); }
