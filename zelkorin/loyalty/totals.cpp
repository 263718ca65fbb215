#include "zelkorin/loyalty/totals.hpp"
#include "platform/kadris/window.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/sql.hpp"
#include <algorithm>

namespace {

// The sum and the balance of the entries of one sign.
class Side : public Component {
public:
    Side(Window& w, text caption, const std::string& name)
        : Component(w), caption(caption), Value(w, "Suma: Wartość", value, shown("@n-16_`2")), Points(w, "Punkty", points, shown("@n-14_")),
          ValueLeft(w, "Saldo: Wartość", valueLeft, shown("@n-16_`2")), PointsLeft(w, "Punkty", pointsLeft, shown("@n-14_"))
    {
        Value.tip = "Suma wartości " + name;
        Points.tip = "Suma punktów " + name;
        ValueLeft.tip = "Saldo wartości " + name;
        PointsLeft.tip = "Saldo punktów " + name;
    }
    Node place() override { return group(caption, formOf(2, Value, Points, ValueLeft, PointsLeft)); }

    void sum(const std::string& condition)
    {
        const auto found =
            tryRows<Decimal<2>, std::int64_t>("select sum(A.WARTOSC), sum(A.ILOSC_PKT) from PROGRAM_LOJAL_V A where " + condition);
        if (found.failed) MSG_OSTRZEZENIE(FILEERRORMSG());
        else std::tie(value, points) = found[0];
    }

    Decimal<2> value, valueLeft;
    std::int64_t points = 0, pointsLeft = 0;
private:
    static Setup shown(const char* picture) { return {.picture = picture, .readOnly = true}; }
    const text caption;
    Entry Value, Points, ValueLeft, PointsLeft;
};

class SumaPrgLojal final : public WINDOWMANAGER {
public:
    explicit SumaPrgLojal(text condition) : WINDOWMANAGER("Suma_PrgLojal", "Podsumowanie programu lojalnościowego"), listed(condition)
    {
        help("han_fin.htm");
        layout(column(Earned, Spent, row(Listed, Marked), row(stretch(), Close)));
    }
private:
    void Open() override
    {
        WINDOWMANAGER::Open();
        compute();
    }

    void compute()
    {
        const std::string marked = ZAZ_ODZ ? " and A.ID_PROGRAMU in (" + markedSelect(MarkKind::loyaltyEntries) + ")" : "";
        Earned.sum("A.ILOSC_PKT>0 and (" + listed + ")" + marked);
        Spent.sum("A.ILOSC_PKT<0 and (" + listed + ")" + marked);
        const decimal value = Earned.value + Spent.value;
        const std::int64_t points = Earned.points + Spent.points;
        Earned.valueLeft = std::max(value, 0.0);
        Spent.valueLeft = std::min(value, 0.0);
        Earned.pointsLeft = std::max<std::int64_t>(points, 0);
        Spent.pointsLeft = std::min<std::int64_t>(points, 0);
    }

    const std::string listed;
    byte ZAZ_ODZ = ILEZAZNACZONYCH(MarkKind::loyaltyEntries) > 0;
    Side Earned{*this, "Dodatnie", "dodatnich"}, Spent{*this, "Ujemne", "ujemnych"};
    Radio Listed{*this, "sumuj pozycje filtrowane", ZAZ_ODZ, 0, {.accepted = &SumaPrgLojal::compute}};
    Radio Marked{*this, "sumuj pozycje zaznaczone", ZAZ_ODZ, 1, {.accepted = &SumaPrgLojal::compute}};
    Button Close{*this, command::close, &SumaPrgLojal::closes};
};

}

void Suma_PrgLojal(text condition) { SumaPrgLojal{condition}.Run(); }
