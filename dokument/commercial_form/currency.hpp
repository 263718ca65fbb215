// The currency of the document and its two rates: one for VAT, one for income tax and the value of the goods.
#pragma once
#include "dokument/commercial_form/payment.hpp"

namespace commercial_form {

class Currency : public Component {
public:
    Currency(Window&, Edit&, FormSlots&, PositionList&, BankAccount&);
    Node place() override { return group(Rates, form(Symbol, CostRate, CostRateDay, VatRate, VatRateDay), ByTaxPoints); }
    Node boxes() { return row(Foreign, Domestic); }
    void prepare() override;

    void followType();                       // of a document that is not stored yet
    void WalutaDokumentu(text symbol = "");  // after DOK_WAL has changed
    void offerContractors();                 // the currency of the one in KON, and what his country means for its VAT
    bool proposeRates() const;               // of the last working day, for the caller to store; false = they stay
    void followTaxPoints();
    void takeFromSlot();
    void ZapiszKursWaluty();
    void computeBasePrices() const;
    bool named();  // with a rate; or the user is told
    void choose();
    void select() { owner.select(Symbol.Pick); }
    Handler rated;  // by a person
private:
    bool fixed() const { return edit.frozen() || continuesChain() || DOKH.ID_FZAL_ORG != DOKH.ID_FZAL_OST; }
    bool offerCurrency();
    bool followCountry();
    void leaveFormerContractors();
    void takeRatesOf(date day) const;
    bool mayChangeSymbol() const;
    void convertPrices(decimal formerRate) const;
    void domesticToggled();
    void vatRateTyped();
    void vatRateDayTyped();
    void costRateTyped();
    void costRateDayTyped();
    void record(decimal rate, date day);

    struct Brought {  // by the contractor, in place of what the document had
        byte foreign, domestic;
        std::string former, symbol;
    };
    std::optional<Brought> brought;
    bool domesticForBuyer = false;  // marked because he is from Poland, so that it goes with him

    static constexpr auto ratePicture = "@n14_`6";
    Edit& edit;
    FormSlots& slots;
    PositionList& list;
    BankAccount& account;
    Check Foreign{owner, "Walutowy", DOKH.DOK_WAL, {.accepted = [this] { WalutaDokumentu(); }}};
    Check Domestic{owner, "Krajowy", DOKH.DOK_WAL_KRAJOWY, {.accepted = {this, &Currency::domesticToggled}}};
    Panel Rates{owner, "Waluta"};
    PickEntry Symbol{owner, "Waluta (kurs NBP)", DOKH.SYM_WAL, {this, &Currency::choose}, {.width = 5}};
    Entry CostRate{owner,
                   "Kurs do podatku dochodow.",
                   DOKH.PRZELICZNIK_WAL_PZ,
                   {.accepted = {this, &Currency::costRateTyped}, .picture = ratePicture, .width = 10}};
    DateEntry CostRateDay{owner, "Data kursu", DOKH.DATA_KURS_WAL_PZ, {.accepted = {this, &Currency::costRateDayTyped}}};
    Entry VatRate{
        owner, "Kurs do VAT-u", DOKH.PRZELICZNIK_WAL, {.accepted = {this, &Currency::vatRateTyped}, .picture = ratePicture, .width = 10}};
    DateEntry VatRateDay{owner, "Data kursu VAT", DOKH.DATA_KURS_WAL, {.accepted = {this, &Currency::vatRateDayTyped}}};
    Label ByTaxPoints{owner, "Kurs VAT ustala się dla momentów podatkowych"};
};

}
