// The instance codes of one position, and the form of one code.
#include "kontrahent/buffer.hpp"
#include "platform/kadris/browse.hpp"
#include "platform/procedures/common/codes.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/sql.hpp"
#include "platform/services/subjects.hpp"
#include "platform/tables/kod_egzemplarza.hpp"
#include <fmt/format.h>

namespace {

enum Mode : byte { newOwner = 1, pendingEdit = 2, choosing = 4, viewing = 6, viewingDocument = 10 };

struct OwnerKind {
    CodesOf number;
    text column, caption;
    int32 marks;
    text position;  // selects its article and quantity
    text duplicate = {};
    text edit = {};  // selects whether its owner is open, and whether a cancel would bring the position back
};
constexpr text goodsOfDocument = "select ID_ARTYKULU, ILOSC from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_POZ_DOK_MAG={}";
constexpr text onDocument = "Kod egzemplarzowy dla pozycji dokumentu już istnieje!|Proszę zmienić kod.";
constexpr text documentEdit =
    "select d.FLAGA_STANU in (EditState::added, EditState::changed), t.ID_POZ_DOK_MAG from POZYCJA_DOKUMENTU_MAGAZYNOWEGO p"
    " join DOKUMENT_MAGAZYNOWY d on d.ID_DOK_MAGAZYNOWEGO=p.ID_DOK_MAGAZYNOWEGO"
    " left join T_POZYCJA_MAG t on t.ID_POZ_DOK_MAG=p.ID_POZ_DOK_MAG where p.ID_POZ_DOK_MAG={}";
constexpr text orderEdit =
    "select z.FLAGA_STANU in (EditState::added, EditState::changed), t.ID_POZYCJI_ZAMOWIENIA from POZYCJA_ZAMOWIENIA p"
    " join ZAMOWIENIE z on z.ID_ZAMOWIENIA=p.ID_ZAMOWIENIA"
    " left join T_POZYCJA_ZAMOWIENIA t on t.ID_POZYCJI_ZAMOWIENIA=p.ID_POZYCJI_ZAMOWIENIA where p.ID_POZYCJI_ZAMOWIENIA={}";
constexpr OwnerKind kinds[] = {
    {CodesOf::warehousePosition, "ID_POZYCJI_DOK_MAG", "Kody dla pozycji dokumentu magazynowego", MarkKind::documentCodes, goodsOfDocument,
     onDocument, documentEdit},
    {CodesOf::orderPosition, "ID_POZYCJI_ZAMOWIENIA", "Kody dla pozycji zamówienia", MarkKind::orderCodes,
     "select ID_ARTYKULU, ZAMOWIONO from POZYCJA_ZAMOWIENIA where ID_POZYCJI_ZAMOWIENIA={}",
     "Kod egzemplarzowy dla pozycji zamówienia już istnieje!|Proszę zmienić kod.", orderEdit},
    {CodesOf::commercialPosition, "ID_POZYCJI_DOK_MAG", "Kody dla pozycji dokumentu handlowego", MarkKind::documentCodes, goodsOfDocument,
     onDocument, documentEdit},
    {CodesOf::customsPosition, "ID_POZYCJI_SADU", "Kody dla pozycji przychodowej sadu", MarkKind::customsCodes,
     "select ID_ARTYKULU, ILOSC from SAD_POZYCJA_PRZYCHODU where ID_POZ_PRZYCH={}"},
    {CodesOf::productionPosition, "ID_POZYCJI_ZLECENIA", "Kody dla pozycji zlecenia", MarkKind::productionCodes,
     "select ID_ARTYKULU, ILOSC from POZYCJE_ZLECENIA where ID_POZYCJI={}"},
};

struct Owner {
    const OwnerKind& kind;
    ref position;
    byte mode;
    std::string codes() const { return " from KOD_EGZEMPLARZA A where " + condition(); }
    // Of an order's codes only those can be chosen that have not left yet.
    std::string condition() const
    {
        return fmt::format("A.{}={} and A.FLAGA_STANU<>{}", kind.column, std::int64_t(position), +KodEgzemplarza::deleted)
               + (mode == choosing && kind.number == CodesOf::orderPosition ? " and " + ::codes::notRealized("A") : "");
    }
};

bool allowsEditing(byte mode) { return mode != choosing && mode != viewing && mode != viewingDocument; }

// The caller tells the mode of its form, but a new invoice holds old warehouse documents too, open or not. Every edit of a code must
// be settled by an approval, or taken back by a cancel.
byte modeOf(const OwnerKind& kind, ref position, byte asked)
{
    if (kind.edit.empty() || !allowsEditing(asked)) return asked;
    const auto found = rows<bool, bool>(kind.edit, position);
    const auto [open, copied] = found.empty() ? std::tuple(false, false) : found[0];
    return !open ? +viewing : copied ? +pendingEdit : asked;
}

class CodeForm final : public WINDOWMANAGER {
public:
    // With a `scanned` code it saves by itself.
    CodeForm(const Owner& owner, int32 possible, text scanned)
        : WINDOWMANAGER("Kody_egzemplarzowe_upd", ""), owner(owner), possible(possible), scanned(scanned)
    {
        title = Request == insertRecord ? "Dodawanie kodu" : Request == changeRecord ? "Edycja kodu" : "Podgląd kodu";
        edits(KODE);
        help("kar_tow.htm");
        takesScans([](text code) { KODE.KOD_EGZEMPLARZA = code; });
        layout(column(form(Code), AsRun, group(Numbers, form(Possible, Count, Step)), Buttons));
    }
private:
    void PrimeFields() override
    {
        KODE.clear();
        KODE.KOD_EGZEMPLARZA = scanned;
        KODE.record().field(owner.kind.column).set(toValue(owner.position));
        KODE.FLAGA_STANU = owner.mode == newOwner ? EditState::atRest : EditState::added;
    }
    void Open() override
    {
        WINDOWMANAGER::Open();
        before = KODE.KOD_EGZEMPLARZA;
        AsRun.disabled = Request != insertRecord || possible <= 1;
        if (!scanned.empty()) press(Key::F10);
    }
    void Reset() override { Numbers.disabled = !asRun; }

    static bool isNumeric()
    {
        return !KODE.KOD_EGZEMPLARZA.blank() && CLIP(KODE.KOD_EGZEMPLARZA).find_first_not_of("0123456789") == std::string::npos;
    }
    byte refuseRun() { return refuse("Operację grupowego wprowadzenia można wykonać tylko dla kodu o wartości numerycznej!", Code); }

    void runToggled()
    {
        count = possible;
        step = 1;
        if (asRun && !isNumeric()) asRun = !refuseRun();
    }

    byte check()
    {
        if (KODE.KOD_EGZEMPLARZA.blank()) return refuse("Proszę wprowadzić kod egzemplarzowy!", Code);
        if (!owner.kind.duplicate.empty()
            && tryOne<bool>("select top 1 1" + owner.codes() + " and KOD_EGZEMPLARZA={} and ID_KODU is not {}", KODE.KOD_EGZEMPLARZA,
                            KODE.ID_KODU)
                   != false)
            return refuse(owner.kind.duplicate, Code);
        if (asRun && !isNumeric()) return refuseRun();
        if (asRun && count <= 0) return refuse("Ilość kodów do wprowadzenia musi być większa od 0!", Count);
        if (asRun && count > possible) return refuse(fmt::format("Nie można wprowadzić większej ilości kodów niż {}!", possible), Count);
        if (asRun && step == 0) return refuse("Nie można wprowadzić większej ilości kodów egzemplarzowych ze skokiem 0 !", Step);
        if (Request == changeRecord && owner.mode != newOwner && KODE.FLAGA_STANU != EditState::added) {
            KODE.FLAGA_STANU = EditState::changed;
            if (KODE.KOD_POPRZEDNI.blank()) KODE.KOD_POPRZEDNI = before;
        }
        return goOn;
    }

    byte TakeCompleted() override
    {
        if (asRun)
            runOrWarn("call HX_GenerujKodyEgzDlaPoz({},{},{},{},{},{})", owner.position, byte(owner.kind.number), owner.mode,
                      KODE.KOD_EGZEMPLARZA, count, step);
        return WINDOWMANAGER::TakeCompleted();
    }

    const Owner& owner;
    int32 possible, count = 0, step = 0;
    const std::string scanned;
    Text<100> before;
    byte asRun = 0;
    Entry Code{*this, "&Kod egzemplarzowy", KODE.KOD_EGZEMPLARZA, {.width = 40}};
    Check AsRun{*this, "&Grupowe wprowadzanie kodów egzemplarzowych", asRun, {.accepted = &CodeForm::runToggled}};
    Panel Numbers{*this};
    Entry Possible{*this, "Ilość wszystkich możliwych kodów", possible, {.readOnly = true, .skipped = true}};
    Entry Count{*this, "&Ilość kodów do wprowadzenia", count, {.picture = "@n9_"}};
    Entry Step{*this, "&Skok wartości (o ile zwiększać następny kod?)", step, {.picture = "@n-9_"}};
    FormButtons Buttons{*this, &CodeForm::check};
};

class Codes final : public WINDOWMANAGER {
public:
    Codes(const Owner& owner, int32 difference)
        : WINDOWMANAGER("Kody_Egzemplarzowe_Brw", "Kody egzemplarzowe"), owner(owner), difference(difference)
    {
        help("kar_tow.htm");
        takesScans(&Codes::take);
        Rows.emptyText = "Brak kodów";
        Marked.ofCaller = owner.mode == choosing;
        Marked.Only.hidden = true;
        Marked.allowed = &Codes::mayMark;
        Marked.changed = &Codes::marksChanged;
        for (Button* button : {&Add, &Change, &Delete}) Rows.Popup.add(*button);
        if (editable() && owner.kind.number != CodesOf::orderPosition) Marked.addItems(Rows.Popup).hidden = true;
        for (int key : {Key::Enter, Key::F10}) Scan.onKey(key, &Codes::takeTyped);
        if (owner.mode == choosing) onKey(Key::F10, &Codes::choose);
        FirstField = editable() ? static_cast<Control*>(&Scan) : &Rows;
        layout(column(Caption, formOf(2, Possible, Entered), Rows, group(Scanner, row(Scan, Reader, ReaderText, stretch())),
                      row(Add, Change, Delete, stretch(), Choose, Close)));
    }
    std::string answered;  // the code that was chosen
private:
    enum ReaderMode { adding, deleting, searching };
    bool editable() const { return allowsEditing(owner.mode); }

    byte Init() override
    {
        for (auto [article, onPosition] : rows<ref, decimal>(owner.kind.position, owner.position)) {
            quantity = onPosition + (owner.mode == choosing ? 0 : difference);
            for (auto [unit, factor, divisible] :
                 rows<std::string, decimal, bool>("call HX_PobierzJednostkeArtykulu(0,{},{},'')", GLO::ID_FIRMY, article))
                if (divisible)
                    return refuse(
                        "Nie można wprowadzić kodów egzemplarzowych dla pozycji,|której artykuł posiada podzielną jednostkę magazynowania "
                        + CLIP(unit) + "!");
        }
        Caption.caption = !difference              ? std::string(owner.kind.caption)
                          : owner.mode == choosing ? fmt::format("Proszę zaznaczyć kody do realizacji (ilość {})", difference)
                          : difference < 0         ? fmt::format("Proszę usunąć nadmiarowe kody (ilość {})", -difference)
                                                   : fmt::format("Proszę wprowadzić brakujące kody (ilość {})", difference);
        Rows.setFilter(owner.condition());
        recount();
        return WINDOWMANAGER::Init();
    }

    void Reset() override
    {
        Scanner.disabled = Add.disabled = !editable();
        Change.disabled = Delete.disabled = !editable() || listed == 0;
        Choose.hidden = owner.mode != choosing;
        ReaderText.caption = Reader.Switch.tip;
    }

    void recount() { listed = one<int32>("select count(*)" + owner.codes()); }
    void show(ref code)
    {
        recount();
        Rows.reload();
        if (code) Rows.locate(code);
    }

    // --- Editing

    void add(text scanned)
    {
        if (listed >= quantity)
            return MSG_OSTRZEZENIE("Wprowadzenie większej ilości kodów egzemplarzowych niż " + textOf(+quantity) + " jest niemożliwe!");
        GLOBALREQUEST = insertRecord;
        if (CodeForm(owner, int32(quantity) - listed, scanned).Run() == completed) show(KODE.ID_KODU);
    }

    void change()
    {
        if (owner.mode == choosing) return choose();
        if (!editable() || KODE.read(Rows.id())) return;
        GLOBALREQUEST = changeRecord;
        if (CodeForm(owner, 0, "").Run() == completed) show(KODE.ID_KODU);
    }

    void erase(const std::string& ids)
    {
        const std::string chosen = " where ID_KODU in (" + ids + ")";
        const bool erased = inTransaction([&] {
            return runSql("delete from KOD_EGZEMPLARZA" + chosen
                          + (owner.mode == newOwner ? "" : sqlText(" and FLAGA_STANU={}", EditState::added)))
                   && runSql(sqlText("update KOD_EGZEMPLARZA set FLAGA_STANU={}", KodEgzemplarza::deleted) + chosen);
        });
        if (!erased) return MSG_OSTRZEZENIE(FILEERRORMSG());
        show(0);
    }

    void eraseOne(ref code)
    {
        if (!confirmedFor("Czy usunąć kod egzemplarzowy?", subjectsOf("KOD_EGZEMPLARZA", sqlText("ID_KODU={}", code), "KOD_EGZEMPLARZA")))
            return;
        Marked.unmark(code);
        erase(sqlText("{}", code));
    }

    void remove()
    {
        if (chosen() == 0) return eraseOne(Rows.id());
        if (!confirmedFor("Czy usunąć zaznaczone kody egzemplarzowe?",
                          subjectsOf("KOD_EGZEMPLARZA", "ID_KODU in (select ID_KODU" + markedCodes() + ")", "KOD_EGZEMPLARZA")))
            return;
        erase("select ID_KODU" + markedCodes());
        Marked.clear();
    }

    // --- The reader

    void takeTyped()
    {
        Scan.update();
        if (lengthOf(CLIP(typed)) >= 2) take(CLIP(typed));
    }

    void take(text scanned)
    {
        const std::string code(scanned);
        typed.clear();
        if (Reader.mode == adding && editable()) add(code);
        else if (const ref found = one<ref>("select ID_KODU" + owner.codes() + " and KOD_EGZEMPLARZA={}", code); !found)
            MSG_OSTRZEZENIE("Kod egzemplarzowy " + code + " nie został znaleziony.");
        else if (Rows.locate(found) && Reader.mode == deleting && editable()) eraseOne(found);
        if (editable()) select(Scan);
    }

    // --- Marks. Those of a realization stay for the caller, and name their position.

    std::string markedCodes() const { return owner.codes() + " and ID_KODU in (" + markedSelect(owner.kind.marks) + ")"; }
    int32 chosen() const { return one<int32>("select count(*)" + markedCodes()); }

    std::string againstMarking(int32 count) const
    {
        if (editable() || count == 0) return {};
        if (owner.mode != choosing || owner.kind.number != CodesOf::orderPosition)
            return "W trybie podglądu/wyboru brak możliwości zaznaczania.";
        return count <= difference ? ""
                                   : fmt::format("Przy realizacji zamówienia nie można zaznaczyć|"
                                                 "większej ilości kodów egzemplarzowych niż ilość do realizacji równa {}",
                                                 difference);
    }

    byte mayMark()
    {
        const std::string why = Marked.marked(Rows.id()) ? "" : againstMarking(chosen() + 1);
        return why.empty() ? goOn : refuse(why);
    }

    // The keypad marks without asking.
    void marksChanged()
    {
        const std::string ofPosition = sqlText(" where UZYCIE={} and ID in (select ID_KODU", owner.kind.marks) + owner.codes() + ")";
        if (const std::string why = againstMarking(chosen()); !why.empty()) {
            runOrWarn("delete from ZAZNACZONE" + ofPosition);
            Marked.refresh();
            return MSG_OSTRZEZENIE(why);
        }
        runOrWarn(sqlText("update ZAZNACZONE set ID2={}", owner.position) + ofPosition);
    }

    void choose()
    {
        if (Rows.empty()) return;
        answered = CLIP(KODE.KOD_EGZEMPLARZA);
        finish(completed);
    }

    byte TakeCloseEvent() override
    {
        if (owner.mode != choosing && listed > 0 && listed != quantity)
            MSG_OSTRZEZENIE("Ilość kodów egzemplarzowych nie jest zgodna z ilością wprowadzoną na pozycji dokumentu!");
        if (owner.mode == choosing && difference > 0 && chosen() != difference)
            MSG_OSTRZEZENIE("Ilość zaznaczonych kodów egzemplarzowych nie jest zgodna z ilością do realizacji!");
        return goOn;
    }

    const Owner owner;
    const int32 difference;
    Decimal<4> quantity;
    int32 listed = 0;
    Text<29> typed;

    Label Caption{*this, "", {.bold = true}};
    Entry Possible{*this, "Ilość możliwych kodów do wprowadzenia", quantity, {.picture = "@n9_", .readOnly = true, .skipped = true}};
    Entry Entered{*this, "Ilość wprowadzonych kodów", listed, {.picture = "@n9_", .readOnly = true, .skipped = true}};
    Browse Rows{
        *this,
        KODE,
        {{"", KODE.ID_KODU, Column::iconOnly}, {"Lp.", Rows.rowNumber, "", 5}, {"Kod kreskowy egzemplarza", KODE.KOD_EGZEMPLARZA, "", 50}},
        {.chosen = &Codes::change, .whole = true}};
    Marks Marked{*this, Rows, owner.kind.marks, "kodów"};
    Panel Scanner{*this};
    Entry Scan{*this, "&Kod", typed, {.key = Key::F11}};
    ScannerMode Reader{*this,
                       {{adding, "ico_czytnik_dodawanie", "Czytnik w trybie dodawania. <F6 zmiana trybu>"},
                        {deleting, "ico_czytnik_odejmowanie", "Czytnik w trybie kasowania. <F6 zmiana trybu>"},
                        {searching, "ico_czytnik_szukanie", "Czytnik w trybie szukania. <F6 zmiana trybu>"}},
                       Key::F6};
    Label ReaderText{*this, ""};
    Button Add{*this, command::add, [this] { add(""); }};
    Button Change{*this, command::change, &Codes::change};
    Button Delete{*this, command::remove, &Codes::remove};
    Button Choose{*this, "&Wybierz", &Codes::choose, {.icon = "wybierz"}};
    Button Close{*this, command::close, &Codes::closes};
};

}

std::string KODY_EGZEMPLARZOWE_BRW(ref position, CodesOf kind, byte mode, int32 difference)
{
    const auto known = std::ranges::find(kinds, kind, &OwnerKind::number);
    if (known == std::end(kinds)) throw std::logic_error(fmt::format("Nieznany rodzaj pozycji z kodami egzemplarzowymi: {}", byte(kind)));
    GLOBALREQUEST = mode == choosing ? selectRecord : 0;
    Codes window({*known, position, modeOf(*known, position, mode)}, difference);
    window.Run();
    return window.answered;
}
