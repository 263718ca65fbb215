#include "kontrahent/articles/artykul_upd/slots.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/sql.hpp"
#include <fmt/format.h>

namespace article_form {

Field additionalField(std::size_t place) { return ART.record().field(fmt::format("POLE{}", place + 1)); }

Slots::Slots(Editing& editing, Callback<text> kindWanted)
    : editing(editing), kindWanted(std::move(kindWanted)), hooks(editing.window, prefix, MarkKind::articles, {this, &Slots::publish})
{}

void Slots::publish(SlotVariables& slot)
{
    auto share = [&](text name, text type, Field field) {
        readsBack ? slot.share(name, type, field) : slot.give(name, type, field.value());
    };
    slot.give("$IdKategoriiWielopoz", "numeric", ART.ID_KATEGORII_TREE);
    slot.give("$NazwaKategoriiWielopoz", "varchar(50)",
              one<std::string>("select NAZWA from KATEGORIA_ARTYKULU_TREE where ID_KATEGORII_TREE={}", ART.ID_KATEGORII_TREE));
    slot.give("$IdKategoriiArtykulu", "numeric", ART.ID_KATEGORII);
    slot.give("$VATsprzedazy", "varchar(10)", ART.VAT_SPRZEDAZY);
    slot.give("$VATzakupu", "varchar(10)", ART.VAT_ZAKUPU);
    slot.give("$Zablokowany", "tinyint", ART.ZABLOKOWANY);
    slot.give("$WylaczCennikiInd", "tinyint", ART.WYLACZ_CENY_IND);
    share("$NazwaArtykulu", "varchar(50)", ART.NAZWA);
    share("$NazwaCdArtykulu", "varchar(50)", ART.NAZWA2);
    share("$NazwaOrygArtykulu", "varchar(255)", ART.NAZWA_ORYG);
    share("$RodzajArtykulu", "varchar(50)", kind);
    slot.give("$NazwaKategoriiArtykulu", "varchar(50)",
              one<std::string>("select NAZWA from KATEGORIA_ARTYKULU where ID_KATEGORII={}", ART.ID_KATEGORII));
    slot.give("$Wysokosc", "decimal(14,4)", ART.WYMIAR_W);
    slot.give("$Szerokosc", "decimal(14,4)", ART.WYMIAR_S);
    slot.give("$Glebokosc", "decimal(14,4)", ART.WYMIAR_G);
    slot.give("$JednostkaWagi", "varchar(10)", ART.JED_WAGI);
    slot.give("$JednostkaWymiaru", "varchar(10)", ART.JED_WYMIARU);
    slot.give("$Waga", "decimal(14,4)", ART.WAGA);
    share("$AktywnyDlaSysZewn", "tinyint", ART.AKTYWNY_DLA_SYS_ZEW);
    for (std::size_t i = 0; i < std::tuple_size_v<Texts10>; ++i)
        share(fmt::format("$ArtykulPole{:02}", i + 1), "varchar(100)", additionalField(i));
    share("$IndeksKatalogowyArtykulu", "varchar(50)", ART.INDEKS_KATALOGOWY);
    share("$IndeksHandlowyArtykulu", "varchar(50)", ART.INDEKS_HANDLOWY);
    share("$ProducentArtykulu", "varchar(50)", ART.PRODUCENT);
    share("$IstatKodCN", "varchar(10)", ART.KOD_CN);
    share("$IstatOpisTowaru", "varchar(50)", ART.NAZWA_INTRASTAT);
    slot.give("$IdDostawcyPreferowanego", "numeric", ART.ID_DOSTAWCY_PREFEROWANEGO);
}

bool Slots::run(char action, text event, const Hooks::Variables& more)
{
    if (editing.views()) return true;
    kind = ART.RODZAJ;
    bool allowed = hooks.runSlot(fmt::format("{}{}{}", prefix, action, event), ART.ID_ARTYKULU, ART.ID_ARTYKULU, more);
    if (ART.RODZAJ != kind) kindWanted(editing.window, kind);
    return allowed;
}

bool Slots::allow(text event) { return run(ownAction(), event) && run('A', event); }

void Slots::tell(text event)
{
    readsBack = false;
    for (char action : {ownAction(), 'A'})
        run(action, event, [&](SlotVariables& slot) {
            if (action != 'P') slot.give("$CzyDodano", "tinyint", int(editing.isNew()));
            if (action != 'D') slot.give("$CzyPoprawiono", "tinyint", int(!editing.isNew()));
        });
}

}
