// Which lists of contractors the marked templates are issued to.
#include "dokument/analyses/serial.hpp"
#include "platform/kadris/browse.hpp"
#include "platform/kadris/picking.hpp"
#include "platform/services/filters.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/torvan_lista_obiektow.hpp"
#include "platform/tables/torvan_listy_szablonow_dokser_v.hpp"

namespace {
using Link = TorvanListySzablonowDokserV;

bool detachList(ref pattern, ref list)
{
    return runOrWarn("delete from TORVAN_LISTY_SZABLONOW_DOKSER where ID_SZABLONU={} and ID_LISTY={}", pattern, list);
}

class LinkForm final : public WINDOWMANAGER {
public:
    explicit LinkForm(const Link& row)
        : WINDOWMANAGER("ListyKontrahentow_upd", row.ID_LISTY ? "Edycja listy" : "Dodawanie listy"), link(row), former(row.ID_LISTY)
    {
        Name.typing = false;
        const auto leaveOut = [this] {
            link.ID_LISTY = 0;
            link.NAZWA_LISTY.clear();
        };
        Name.Value.onKey(Key::Delete, leaveOut);
        Name.Pick.onKey(Key::Delete, leaveOut);
        layout(column(form(Pattern, Name), Buttons));
    }
private:
    void pick()
    {
        LISTY_OBIEKTOW("120", "14");
        if (GLOBALRESPONSE != completed) return;
        link.ID_LISTY = MLO.ID_LISTY;
        link.NAZWA_LISTY = MLO.NAZWA_LISTY;
    }

    byte store()
    {
        if (link.ID_LISTY == former) return goOn;
        if (!link.ID_LISTY) return detachList(link.ID_SZABLONU, former) ? goOn : notifyLevel;
        if (one<bool>("select 1 from TORVAN_LISTY_SZABLONOW_DOKSER where ID_LISTY={} and ID_SZABLONU={}", link.ID_LISTY, link.ID_SZABLONU))
            return refuse("Ta lista jest już przypisana do szablonu!");
        const bool stored = former ? runOrWarn("update TORVAN_LISTY_SZABLONOW_DOKSER set ID_LISTY={} where ID_SZABLONU={} and ID_LISTY={}",
                                               link.ID_LISTY, link.ID_SZABLONU, former)
                                   : runOrWarn("insert into TORVAN_LISTY_SZABLONOW_DOKSER (ID_SZABLONU, ID_LISTY) values ({},{})",
                                               link.ID_SZABLONU, link.ID_LISTY);
        return stored ? goOn : notifyLevel;
    }

    Link link;
    ref former;
    Entry Pattern{*this, "Numer dokumentu szablonu", link.SZABLON, {.readOnly = true, .skipped = true}};
    PickEntry Name{*this,
                   "Lista kontrahentów dla szablonu",
                   link.NAZWA_LISTY,
                   &LinkForm::pick,
                   {.key = Key::F7, .tip = "Wybierz listę. Klawisz Del zostawia szablon bez listy"}};
    FormButtons Buttons{*this, &LinkForm::store};
};

class Links final : public WINDOWMANAGER {
public:
    Links() : WINDOWMANAGER("ListyKontrahentowDokSer", "Listy kontrahentów zaznaczonych szablonów")
    {
        onKey(Key::F5, [this] { Rows.reload(); });
        layout(column(Rows, row(Add, Change, Remove, stretch(), Close)));
    }
private:
    void Reset() override { Add.disabled = Change.disabled = Remove.disabled = Rows.empty(); }

    void edit(const Link& link)
    {
        if (completes(link.ID_LISTY ? changeRecord : insertRecord, [&] { LinkForm(link).Run(); })) Rows.reload();
    }

    void add()
    {
        Link link = LSDV;
        link.ID_LISTY = 0;
        link.NAZWA_LISTY.clear();
        edit(link);
    }

    void change() { edit(Link(LSDV)); }

    void remove()
    {
        if (!LSDV.ID_LISTY) return add();
        const Link link = LSDV;
        if (!confirmed("Czy odłączyć listę " + CLIP(link.NAZWA_LISTY) + " od szablonu " + CLIP(link.SZABLON) + "?")) return;
        detachList(link.ID_SZABLONU, link.ID_LISTY);
        Rows.reload();
    }

    Browse Rows{*this,
                LSDV,
                {{"Szablon", LSDV.SZABLON}, {"Lista kontrahentów", LSDV.NAZWA_LISTY}},
                {.sorts = {{"szablon", {LSDV.SZABLON, LSDV.ID_SZABLONU, LSDV.NAZWA_LISTY, LSDV.ID_LISTY}}},
                 .range = {{LSDV.ID_SESJI, GLO::ID_UZYTKOWNIKA}},
                 .chosen = &Links::change}};
    Button Add{*this, command::add, &Links::add};
    Button Change{*this, command::change, &Links::change};
    Button Remove{*this, command::remove, &Links::remove};
    Button Close{*this, command::close, &Links::closes};
};

}

void ListyKontrahentowDokSer() { Links{}.Run(); }
