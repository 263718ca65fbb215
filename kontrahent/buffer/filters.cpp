// The filters of transmissions and of cartons. Their criteria last as long as the program.
#include "kontrahent/buffer/cartons.hpp"
#include "kontrahent/buffer/goodsparts.hpp"
#include "kontrahent/buffer/intake.hpp"
#include "platform/services/conditions.hpp"

namespace goods_buffer {
namespace {

// Edits a copy, which counts once it has passed `objection`.
template <class Criteria> class CriteriaWindow : public WINDOWMANAGER {
protected:
    CriteriaWindow(text procedure, text title, Criteria& kept) : WINDOWMANAGER(procedure, title), FL8(kept), kept(kept) { help("art.htm"); }
    virtual text objection() const = 0;
    Node buttons() { return row(Clear, stretch(), Accept, Close); }
    Criteria FL8;
private:
    void accept()
    {
        if (acceptAll() || (!objection().empty() && refuse(objection()))) return;
        kept = FL8;
        finish(completed);
    }
    Criteria& kept;
    Button Clear{*this, "&Czyść ustawienia", [this] { FL8 = {}; }, {.icon = "czysc", .key = Key::Ctrl + 'K'}};
    Button Accept{*this, "Za&twierdź", [this] { accept(); }, {.icon = "zapisz", .key = Key::F10}};
    Button Close{*this, command::close, [this] { cancels(); }};
};

struct BufferCriteria {
    Text<30> NUMER;
    byte CZY_PRAC = 0;
    Text<49> NAZWA_PRAC;
    ref ID_PRAC;
} F8BUF;

class BufferFilter final : public CriteriaWindow<BufferCriteria> {
public:
    BufferFilter() : CriteriaWindow("FiltrBufora", "Filtr bufora", F8BUF)
    {
        layout(column(group("Identyfikacja bufora kolektora", column(form(Number), Employee)), buttons()));
    }
private:
    text objection() const override { return FL8.CZY_PRAC && !FL8.ID_PRAC ? "Musisz wybrać pracownika!" : ""; }
    Entry Number{*this, "&Numer", FL8.NUMER};
    EmployeeCriterion Employee{*this, FL8.CZY_PRAC, FL8.NAZWA_PRAC, FL8.ID_PRAC, false};
};

struct CartonCriteria {
    byte IMP_EXP = 1, CZY_PRAC = 0;
    Text<50> NAZWA_PRAC;
    ref ID_PRAC;  // a user
    byte WYEKSPORTOWANY = 0, STATUSKARTONU = 0;
} F8K;

class CartonFilter final : public CriteriaWindow<CartonCriteria> {
public:
    CartonFilter() : CriteriaWindow("FiltrKartonow", "Filtr kartonów", F8K)
    {
        layout(column(group("Pracownik wykonujący import / eksport kartonów", column(row(Import, Export, stretch()), Employee)),
                      group("Rodzaj kartonów", row(All, Imported, Exported, stretch())),
                      group("Status kartonu", column(Any, Ready, Short, Unknown)), buttons()));
    }
private:
    text objection() const override
    {
        return FL8.CZY_PRAC && !FL8.ID_PRAC ? "Musisz wybrać pracownika będącego użytkownikiem systemu!" : "";
    }
    Radio Import{*this, "import", FL8.IMP_EXP, 1}, Export{*this, "eksport", FL8.IMP_EXP, 2};
    EmployeeCriterion Employee{*this, FL8.CZY_PRAC, FL8.NAZWA_PRAC, FL8.ID_PRAC, true};
    Radio All{*this, "wszystkie", FL8.WYEKSPORTOWANY, 0}, Imported{*this, "tylko zaimportowane", FL8.WYEKSPORTOWANY, 1};
    Radio Exported{*this, "tylko wyeksportowane", FL8.WYEKSPORTOWANY, 2};
    Radio Any{*this, "dowolny", FL8.STATUSKARTONU, 0};
    Radio Ready{*this, "gotowe do przeniesienia na dokument przychodu / rozchodu", FL8.STATUSKARTONU, 1, {.icon = "s_zielone"}};
    Radio Short{*this, "brak pokrycia zawartości kartonu w towarze dostępnym na magazynie", FL8.STATUSKARTONU, 2, {.icon = "s_czerwone"}};
    Radio Unknown{*this, "w kartonie jest towar, którego nie ma w kartotece !", FL8.STATUSKARTONU, 3, {.icon = "zakaz"}};
};

}

std::string FiltrBufora(byte buildOnly)
{
    GLOBALREQUEST = 0;
    if (!buildOnly && BufferFilter{}.Run() != completed) return {};
    return Conditions().holds("A.NUMER", F8BUF.NUMER).when(F8BUF.CZY_PRAC, "A.ID_PRACOWNIKA={}", F8BUF.ID_PRAC).sql();
}

std::string FiltrKartonow(byte buildOnly, Target::Side side)
{
    GLOBALREQUEST = 0;
    if (!buildOnly && CartonFilter{}.Run() != completed) return {};
    const std::string status = "dbo.WU_Karton_Func_PobierzStatus(A.ID_KARTONU)";
    return Conditions()
        .when(F8K.CZY_PRAC, F8K.IMP_EXP == 1 ? "A.ID_UZYTKOWNIKA_I={}" : "A.ID_UZYTKOWNIKA_E={}", F8K.ID_PRAC)
        .oneOf(F8K.STATUSKARTONU, {status + (side == Target::Side::in ? " < 2" : " = 0"), status + " = 1", status + " = 2"})
        .oneOf(F8K.WYEKSPORTOWANY, {"isnull(A.ID_UZYTKOWNIKA_E,0)=0", "isnull(A.ID_UZYTKOWNIKA_E,0)>0"})
        .sql();
}

void clearCartonCriteria() { F8K = {}; }

}
