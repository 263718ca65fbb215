// Orders to suppliers generated, then approved one by one or withdrawn.
#include "platform/procedures/orders/generator/generator.hpp"
#include "platform/procedures/orders/calls.hpp"
#include "platform/procedures/orders/orders.hpp"
#include "platform/testing/random/work.hpp"
#include "platform/values/xml.hpp"

namespace random_work {
namespace {
using namespace orders::generator;

class GeneratorWork final : public Work {
public:
    using Work::Work;
    bool step() override
    {
        const ref order = any(generatedOrders(user));
        if (!order) return attempt([&] { generate(); });
        if (roll(3) == 0) return attempt([&] { db.call("WU_GenZam_Wycofaj", user); });
        return attempt([&] {
            db.call("WU_UstawCenyAktualne", order, user, 0);
            db.run(call(approvalOf(orders::readOrder(db, order))));
        });
    }
private:
    void storeSettings()
    {
        Settings s;
        s.RODZAJE_TOWAROW = "11111";
        s.ZAM_OD_ODBIORCOW = 1;
        s.POZIOM_ZAMAWIANIA_ZAMODB = byte(50 + roll(51));
        s.PROPOZYCJE_DOSTAWCOW = byte(roll(preferred + 1));
        s.SPOSOB_POMNIEJSZANIA = byte(roll(byBoth + 1));
        const std::string named = sqlText(" from TORVAN_DEFINICJA_FILTRA where PODSYSTEM = {} and NAZWA = {}", subsystem, subsystem);
        db.execute("insert into TORVAN_DEFINICJA_FILTRA (PODSYSTEM, NAZWA) select {}, {} where not exists (select 1" + named + ")",
                   subsystem, subsystem);
        const ref row = db.value<ref>("select ID_FILTRA" + named);
        db.execute("delete from TORVAN_FILTR_UZYTKOWNIKA where ID_FILTRA = {} and ID_UZYTKOWNIKA = {}", row, user);
        db.execute("insert into TORVAN_FILTR_UZYTKOWNIKA (ID_FILTRA, ID_FIRMY, ID_UZYTKOWNIKA, OPIS_DEFINICJI) values ({}, {}, {}, {})",
                   row, sample::company, user, toXml(s));
    }

    void generate()
    {
        constexpr std::size_t few = 3;
        db.atomic([&] { storeSettings(); });
        const auto proposed = db.select<ref, ref, decimal>(call(WU_GenZam_Przygotowanie{{}, sample::company, sample::mainWarehouse, user}));
        for (std::size_t i = 0; i < std::min(few, proposed.size()); ++i)
            if (const auto [article, supplier, quantity] = proposed[roll(proposed.size())]; supplier)
                db.run(call(WU_GenZam_DodajAsortyment{.user = user, .article = article, .supplier = supplier, .quantity = quantity}));
    }
};
const Subject registered{"generator", make<GeneratorWork>};
}
}
