#include "platform/procedures/commercial/advances.hpp"
#include "platform/procedures/common/holders.hpp"
#include "platform/procedures/common/rows.hpp"
#include <algorithm>

namespace invoices::advances {
namespace {
const std::string proportions = "INTER_DOKH_VAT_PROPORCJE_ZALICZKI";

struct Share {
    std::string code;
    decimal rate;
    Amount left;
    decimal gross = 0;
};

// Amounts typed count before percentages typed.
void shareByHand(Server& db, const Invoice& h, std::vector<Share>& shares)
{
    auto rows = db.select<Text<3>, decimal, decimal, decimal>(
        "select s.KOD_VAT, s.PROCENT_PROPORCJI, s.KWOTA_BRUTTO_ZALICZKI,"
        " round(case when {} then v.NETTO_WAL + v.VAT_WAL else v.NETTO + v.VAT end, 2) from INTER_DOKH_VAT_PROPORCJE_ZALICZKI s"
        " left join INTER_DOKH_VAT v on v.ID_DOKUMENTU_HANDLOWEGO = s.ID_DOKUMENTU_HANDLOWEGO and v.KOD_VAT = s.KOD_VAT"
        " where s.ID_DOKUMENTU_HANDLOWEGO = {}",
        h.DOK_WAL, h.id());
    for (auto& [code, percent, amount, taxed] : rows) {
        auto share = std::ranges::find(shares, CLIP(code), &Share::code);
        if (share == shares.end()) continue;
        const bool percentTyped = amount == taxed && money(amount * 100 / h.ownGross) != percent;
        share->gross = percentTyped ? money(h.ownGross * percent / 100) : amount;
    }
}

void shareByValue(const Invoice& h, std::vector<Share>& shares, decimal Amount::*side)
{
    decimal whole = 0;
    for (const Share& share : shares) whole += share.left.*side;
    for (Share& share : shares) share.gross = whole > 0 ? money(h.ownGross * share.left.*side / whole) : 0;
}

// What the shares leave goes to the highest rate that has room.
void fit(std::vector<Share>& shares, decimal amount)
{
    std::ranges::stable_sort(shares, std::greater(), &Share::rate);
    for (Share& share : shares) {
        share.gross = std::max(0.0, std::min({share.gross, share.left.gross, amount}));
        amount = money(amount - share.gross);
    }
    for (Share& share : shares) {
        const decimal more = std::min(amount, money(share.left.gross - share.gross));
        share.gross = money(share.gross + more);
        amount = money(amount - more);
    }
}

void endChainIn(Server& db, ref first, ref last)
{
    db.execute("update DOKUMENT_HANDLOWY set ID_FZAL_OST = {} where ID_FZAL_ORG = {}", last, first);
}

// Of a member or a correction that came into the chain later; empty when there is none.
std::string numberAfter(Server& db, const Invoice& h, const std::string& narrowed = {})
{
    return CLIP(db.value<std::string>(
        "select NUMER from DOKUMENT_HANDLOWY where ID_FZAL_ORG = {} and FLAGA_STANU <> EditState::added and +ID_DOKUMENTU_HANDLOWEGO > {}"
            + narrowed,
        h.ID_FZAL_ORG, h.id()));
}

void settleFormer(Server& db, vat::ByCode& left, const std::vector<std::string>& codes, decimal Amount::*side, decimal taxed)
{
    for (const std::string& code : codes) {
        Amount& rest = left[code];
        const decimal part = code == codes.back() ? taxed : std::clamp(taxed, 0.0, std::max(0.0, rest.*side)), rate = vatRate(db, code);
        taxed = money(taxed - part);
        rest.*side = money(rest.*side - part);
        rest = side == &Amount::gross ? fromGross(rest.gross, rate) : fromNet(rest.net, rate);
    }
}

void refuseClosed(Server& db, const Invoice& h)
{
    const auto first = readOne<Invoice>(db, "from DOKUMENT_HANDLOWY h where ID_DOKUMENTU_HANDLOWEGO = {}", h.ID_FZAL_ORG);
    if (!first || !first->isAdvance() || first->FLAGA_STANU == warehouse::added)
        throw Refusal("Nie znaleziono początkowej faktury zaliczkowej!");
    if (first->currency() != h.currency()) throw Refusal("Faktura musi być w walucie początkowej faktury zaliczkowej!");
    const Invoice last = readInvoice(db, first->ID_FZAL_OST);
    if (last.isOpen())
        throw Refusal(Refusal::held, "Faktura " + CLIP(last.NUMER) + " jest właśnie modyfikowana" + heldBy(db, last.SEMAFOR) + "!");
    if (last.isFinal()) throw Refusal("Do tej faktury zaliczkowej wystawiono już fakturę końcową " + CLIP(last.NUMER) + "!");
    refuseOpenCorrection(db, first->id());
    if (const std::string later = numberAfter(db, h); !later.empty())
        throw Refusal("W międzyczasie wystawiono fakturę " + later + ". Proszę wystawić tę fakturę od nowa!");
    if (anyRow(db, issuesOf(*first))) throw Refusal("Do faktury zaliczkowej istnieje już dokument magazynowy!");
}
}

void refuseOpenCorrection(Server& db, ref first)
{
    if (anyRow(db, "from DOKUMENT_HANDLOWY where ID_FZAL_ORG = {} and DOK_KOREKTY = 1 and FLAGA_STANU <> EditState::atRest", first))
        throw Refusal("Korekta faktury zaliczkowej nie została jeszcze zatwierdzona!");
}

void refuseFixedRefund(Server& db, const Invoice& correction)
{
    const Invoice first = readInvoice(db, correction.ID_FZAL_ORG), last = readInvoice(db, first.ID_FZAL_OST);
    if (last.isFinal())
        throw Refusal("Zaliczkę rozliczono już fakturą końcową " + CLIP(last.NUMER) + ". Proszę skorygować fakturę końcową!");
    if (anyRow(db, issuesOf(first)))
        throw Refusal("Do faktury zaliczkowej istnieje dokument magazynowy!|Odłącz najpierw dokument magazynowy od faktury zaliczkowej.");
    if (const std::string later = numberAfter(db, correction, " and DOK_KOREKTY is null"); !later.empty())
        throw Refusal("Po tej korekcie wystawiono już fakturę zaliczkową " + later + "!");
}

void joinChain(Server& db, Invoice& h)
{
    if (h.DOK_KOREKTY || h.FLAGA_STANU != warehouse::added) return;
    if (h.isAdvance() && !h.ID_FZAL_ORG) h.ID_FZAL_ORG = h.id();
    if (!h.isAdvance() && (!h.isFinal() || h.ID_FZAL_ORG == h.id())) h.ID_FZAL_ORG = 0;
    if (h.ID_FZAL_ORG && h.ID_FZAL_ORG != h.id()) refuseClosed(db, h);
    h.ID_FZAL_OST = h.ID_FZAL_ORG ? h.id() : ref();
    if (h.isAdvance() && h.PROPORCJA_ZAL_AUTO_NETTO_BRUTTO == byHand && !anyRow(db, "from " + proportions + h.where()))
        h.PROPORCJA_ZAL_AUTO_NETTO_BRUTTO = highestRateFirst;
    updateRow(db, "DOKUMENT_HANDLOWY", h.id(),
              {{"ID_FZAL_ORG", std::int64_t(h.ID_FZAL_ORG)},
               {"ID_FZAL_OST", std::int64_t(h.ID_FZAL_OST)},
               {"PROPORCJA_ZAL_AUTO_NETTO_BRUTTO", h.PROPORCJA_ZAL_AUTO_NETTO_BRUTTO}});
    if (h.ID_FZAL_ORG) endChainIn(db, h.ID_FZAL_ORG, h.id());
}

void leaveChain(Server& db, const Invoice& h)
{
    if (!h.ID_FZAL_ORG) return;
    if (!isLast(h)) throw Refusal("Usunąć można tylko ostatnią fakturę zaliczkową!");
    if (anyRow(db, issuesOf(readInvoice(db, h.ID_FZAL_ORG))))
        throw Refusal("Do faktury zaliczkowej istnieje dokument magazynowy!|Odłącz najpierw dokument magazynowy od faktury zaliczkowej.");
    ref last = db.value<ref>("select max(+ID_DOKUMENTU_HANDLOWEGO) from DOKUMENT_HANDLOWY where ID_FZAL_ORG = {} and DOK_KOREKTY is null"
                             " and FLAGA_STANU <> EditState::added and +ID_DOKUMENTU_HANDLOWEGO <> {}",
                             h.ID_FZAL_ORG, h.id());
    if (last) endChainIn(db, h.ID_FZAL_ORG, last);
}

vat::ByCode taxedBefore(Server& db, const Invoice& h)
{
    vat::ByCode taxed;
    if (!h.ID_FZAL_ORG) return taxed;
    for (auto [code, net, tax] : db.select<std::string, decimal, decimal>(
             "select rtrim(v.KOD_VAT), case when {} then v.NETTO_WAL else v.NETTO end, case when {} then v.VAT_WAL else v.VAT end"
             " from DOKUMENT_HANDLOWY m cross join INTER_DOKH_VAT v on v.ID_DOKUMENTU_HANDLOWEGO = m.ID_DOKUMENTU_HANDLOWEGO"
             " where m.ID_FZAL_ORG = {} and m.TRYBREJESTRACJI = {} and m.FLAGA_STANU <> {} and +m.ID_DOKUMENTU_HANDLOWEGO < {}",
             h.DOK_WAL, h.DOK_WAL, h.ID_FZAL_ORG, advance, added, h.id()))
        taxed[code] += {net, net + tax};
    return taxed;
}

std::map<std::string, std::vector<std::string>> formerCodes(Server& db, const Invoice& h)
{
    std::map<std::string, std::vector<std::string>> codes;
    if (!h.ID_FZAL_ORG || h.ID_FZAL_ORG == h.id()) return codes;
    const std::string own = sqlText("ID_DOK_HANDLOWEGO = {} and ILOSC > 0", h.id());
    for (const auto& [former, present] : db.select<std::string, std::string>(
             "select distinct rtrim(NR_PACZKI), rtrim(KOD_VAT) from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where " + own
             + " and NR_PACZKI in (select KOD_VAT from STAWKA_VAT) and NR_PACZKI not in (select KOD_VAT from POZYCJA_DOKUMENTU_MAGAZYNOWEGO"
               " where "
             + own + ") order by 1, 2"))
        codes[former].push_back(present);
    return codes;
}

decimal Amount::*agreedSide(Server& db, const Invoice& h)
{
    const Amount agreed = vat::sumOf(vat::valueOfPositions(db, readInvoice(db, h.ID_FZAL_ORG))),
                 present = vat::sumOf(vat::valueOfPositions(db, h));
    return std::fabs(present.gross - agreed.gross) < std::fabs(present.net - agreed.net) ? &Amount::gross : &Amount::net;
}

vat::ByCode rest(Server& db, const Invoice& h)
{
    vat::ByCode left = vat::valueOfPositions(db, h);
    const auto former = formerCodes(db, h);
    for (const auto& [code, taxed] : taxedBefore(db, h)) {
        if (!former.contains(code)) left[code] += taxed * -1;
        else if (decimal Amount::*const side = agreedSide(db, h)) settleFormer(db, left, former.at(code), side, taxed.*side);
    }
    return left;
}

vat::ByCode taxedPart(Server& db, const Invoice& h)
{
    const vat::ByCode left = rest(db, h);
    std::vector<Share> shares;
    for (const auto& [code, amount] : left) {
        if (amount.gross > 0) shares.push_back({code, vatRate(db, code), amount});
        // A rate that has been withdrawn since an earlier advance has no positions any more.
        if (amount.gross < 0 && !h.isOpen() && anyRow(db, "from STAWKA_VAT where KOD_VAT = {} and AKTYWNY = 1", code))
            throw Refusal("Pozycje ze stawką VAT " + code + " są warte mniej niż zaliczki, które nią opodatkowano!");
    }
    if (!h.isOpen() && h.ownGross <= 0)
        throw Refusal("Nie można zapisać faktury zaliczkowej bez wpłaty bieżącej lub powiązania z płatnością!");
    if (!h.isOpen() && h.ownGross > vat::sumOf(left).gross)
        throw Refusal("Kwota zaliczki jest większa od wartości pozostałej do rozliczenia!");
    if (h.PROPORCJA_ZAL_AUTO_NETTO_BRUTTO == byHand && h.ownGross > 0) shareByHand(db, h, shares);
    if (h.PROPORCJA_ZAL_AUTO_NETTO_BRUTTO == byNet) shareByValue(h, shares, &Amount::net);
    if (h.PROPORCJA_ZAL_AUTO_NETTO_BRUTTO == byGross) shareByValue(h, shares, &Amount::gross);
    fit(shares, h.ownGross);
    vat::ByCode taxed;
    for (const Share& share : shares)
        if (share.gross > 0) taxed[share.code] = share.gross == share.left.gross ? share.left : fromGross(share.gross, share.rate);
    return taxed;
}

void followVatTable(Server& db, const Invoice& h)
{
    db.execute("delete from INTER_DOKH_VAT_FZAL" + h.where());
    db.execute("insert into INTER_DOKH_VAT_FZAL (ID_DOKUMENTU_HANDLOWEGO, KOD_VAT, NETTO, VAT)"
               " select ID_DOKUMENTU_HANDLOWEGO, KOD_VAT, NETTO, VAT from INTER_DOKH_VAT"
               + h.where());
    if (!h.isAdvance()) return;
    db.execute("delete from " + proportions + h.where());
    for (const vat::Entry& most : vat::spread(db, h, rest(db, h))) {
        if (vat::own(h, most).gross <= 0) continue;
        auto taxed = db.value<decimal>("select round(case when {} then NETTO_WAL + VAT_WAL else NETTO + VAT end, 2) from INTER_DOKH_VAT"
                                           + h.where() + " and KOD_VAT = {}",
                                       h.DOK_WAL, most.code);
        insertRow(db, proportions,
                  {
                      {"ID_DOKUMENTU_HANDLOWEGO", h.id()},
                      {"KOD_VAT", most.code},
                      {"STAWKA", vatRate(db, most.code)},
                      {"PROCENT_PROPORCJI", h.ownGross > 0 ? money(taxed * 100 / h.ownGross) : 0},
                      {"KWOTA_BRUTTO_ZALICZKI", taxed},
                      {"WARTOSC_NETTO", most.base.net},
                      {"WARTOSC_VAT", most.base.vat()},
                      {"WARTOSC_NETTO_WAL", most.currency.net},
                      {"WARTOSC_VAT_WAL", most.currency.vat()},
                      {"WALUTA", h.DOK_WAL ? h.currency() : vat::baseCurrency(db)},
                  });
    }
}

decimal leftOfChain(Server& db, const Invoice& first)
{
    auto taxed =
        db.value<decimal>("select total(case DOK_WAL when 1 then WARTOSC_BRUTTO_WAL else WARTOSC_BRUTTO end) from DOKUMENT_HANDLOWY"
                          " where ID_FZAL_ORG = {} and TRYBREJESTRACJI = {} and FLAGA_STANU <> {}",
                          first.id(), advance, added);
    return money(vat::sumOf(vat::valueOfPositions(db, first)).gross - taxed);
}

std::string issuesOf(const Invoice& first)
{
    return sqlText("from DOKUMENT_MAGAZYNOWY where ID_KONTRAHENTA is {} and ID_DOKUMENTU_HANDLOWEGO is null and ID_FZAL_ORG = {}",
                   first.ID_KONTRAHENTA, first.id());
}
}
