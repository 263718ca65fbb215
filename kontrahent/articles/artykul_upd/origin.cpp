#include "kontrahent/articles/artykul_upd/basicspage.hpp"
#include "kontrahent/dictionaries.hpp"
#include "platform/common/dictionaries/countries.hpp"
#include "platform/common/dictionaries/pickers.hpp"
#include "platform/kadris/picking.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/session.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/intra_k_cn.hpp"
#include "platform/tables/kontrahent.hpp"
#include "platform/tables/kraje.hpp"

namespace article_form {
namespace {

ref lastProducer;  // in any form
const OfUser producer{lastProducer};

std::string nameOfContractor(ref id) { return id ? one<std::string>("select NAZWA from KONTRAHENT where ID_KONTRAHENTA={}", id) : ""; }

}

void Origin::open()
{
    supplier = nameOfContractor(ART.ID_DOSTAWCY_PREFEROWANEGO);
    editing.clears(Supplier, ClearSupplier.accepted);
    ClearSupplier.disabled = ClearCn.disabled = editing.views();
}

void Origin::linkProducer() const
{
    if (ART.PRODUCENT.blank()) ART.ID_PRODUCENTA = 0;
    else if (!ART.ID_PRODUCENTA)
        ART.ID_PRODUCENTA = one<ref>("select ID_KONTRAHENTA from KONTRAHENT where ID_FIRMY={} and NAZWA={}", GLO::ID_FIRMY, ART.PRODUCENT);
}

void Origin::chooseProducer()
{
    if (!editing.picks(Producer, [] { KONTRAHENT1_BRW(ART.ID_PRODUCENTA ? ART.ID_PRODUCENTA : lastProducer); })) return;
    ART.ID_PRODUCENTA = lastProducer = KON1.ID_KONTRAHENTA;
    ART.PRODUCENT = KON1.NAZWA;
    const std::string country = CLIP(KON1.SYM_KRAJU);
    if (country.empty()) return;
    if (ART.KRAJ_POCHODZENIA.blank()
        || (ART.KRAJ_POCHODZENIA != country
            && confirmed("Kraj pochodzenia artykułu jest różny od kraju producenta.|Czy zmienić kraj pochodzenia na " + country + "?")))
        ART.KRAJ_POCHODZENIA = producersCountry = country;
    window.select(Country.Pick);
    window.selectNext();
}

// Another name is another producer, whose country nobody has told yet.
void Origin::typedProducer()
{
    if (!editing.changed(Producer.Value) || ART.PRODUCENT == nameOfContractor(ART.ID_PRODUCENTA)) return;
    ART.ID_PRODUCENTA = 0;
    if (!producersCountry.empty() && ART.KRAJ_POCHODZENIA == producersCountry) ART.KRAJ_POCHODZENIA.clear();
    producersCountry.clear();
}

void Origin::chooseCountry()
{
    auto picker = [] {
        KRA.SYMBOL = ART.KRAJ_POCHODZENIA;
        KRAJ_BRW();
    };
    if (editing.picks(Country, picker)) ART.KRAJ_POCHODZENIA = KRA.SYMBOL;
}

byte Origin::typedCountry() { return !editing.changed(Country.Value) || acceptCountry(ART.KRAJ_POCHODZENIA) ? goOn : notifyLevel; }

void Origin::chooseSupplier()
{
    if (!editing.picks(Supplier, [] { KONTRAHENT1_BRW(ART.ID_DOSTAWCY_PREFEROWANEGO); })) return;
    ART.ID_DOSTAWCY_PREFEROWANEGO = KON1.ID_KONTRAHENTA;
    supplier = KON1.NAZWA;
    window.select(Description);
}

void Origin::clearSupplier()
{
    ART.ID_DOSTAWCY_PREFEROWANEGO = 0;
    supplier.clear();
}

bool Origin::chooseCn(PickEntry& at)
{
    std::string code;
    if (!editing.picks(at, [&] { code = INTRA_K_CN_BRW(ART.KOD_CN); })) return false;
    ART.KOD_CN = CLIP(code);
    const decltype(ART.NAZWA_INTRASTAT) described = CLIP(ISTKCN.NAZWA);
    if (described.blank() || described == ART.NAZWA_INTRASTAT) return true;
    if (ART.NAZWA_INTRASTAT.blank()
        || confirmed("Opis towaru \"" + CLIP(ART.NAZWA_INTRASTAT) + "\" jest inny niż opis kodu CN !|"
                     + "Czy ZMIENIĆ opis towaru (poz.10 na Intrastacie) na \"" + CLIP(ISTKCN.NAZWA) + "\" ?"))
        ART.NAZWA_INTRASTAT = described;
    return true;
}

}
