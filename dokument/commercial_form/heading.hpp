// What kind of document it is: side, type, way of registration and of summing, and its numbers.
#pragma once
#include "dokument/commercial_form/edit.hpp"
#include "dokument/frame/positionlist.hpp"

namespace commercial_form {

class Heading : public Component {
public:
    Heading(Window&, Edit&, FormSlots&, PositionList&);
    Node place() override { return row(Side, Type, Number); }
    Node modes() { return row(Calculation, Advance, Deferred, Special); }
    void open() override;
    void prepare() override;

    void beginWith(text side, ref type);  // a side given cannot be changed; type 0 = the first of the side
    void applyType();
    bool typeAllowed() const { return !edit.adding() || mayOnThisType("DDokHandl"); }
    void warnOfForbiddenType() const;
    bool calculationFixed() const;
    bool followCalculation();  // what can only be summed by gross prices is, and nothing else because of it; true = it has changed
    bool numberedByHand() const { return !numbering.automatic(); }
    void UstawNumeracjeDokumentu();
    bool numberValid(bool atApproval);
    void contractorChanged() { numberChecked.clear(); }
    bool placeValid();
    bool documentsAgree();  // in their way of summing, or the user accepts that they do not

    Handler typeApplied;          // before there is a header
    Handler registrationChanged;  // likewise
    bool advanceFixed = false;
    Numbering numbering;
private:
    void offerTypes();
    void sideChosen();
    void typeChosen();
    bool mayBeAdvance() const;
    void settleRegistration();
    void registrationToggled();
    void proposeDeferral();
    Edit& edit;
    FormSlots& slots;
    PositionList& list;
    bool sideFixed = false;
    std::string numberChecked, typesRemark;
    Numbering distinguisherNumbering;
    BroughtCalculation calculation;
    Check Advance{owner,
                  "Zaliczkowy",
                  DOKH.TRYBREJESTRACJI,
                  Registration::advance,
                  Registration::ordinary,
                  {.accepted = {this, &Heading::registrationToggled}}};
    Check Deferred{owner,
                   "PZ odłożony w czasie",
                   DOKH.TRYBREJESTRACJI,
                   Registration::deferred,
                   Registration::ordinary,
                   {.accepted = {this, &Heading::registrationToggled}}};
    Label Special{owner, "", {.bold = true}};
public:
    DropList Side{owner, "Dokument", DOKH.TYP_DOKUMENTU, "Sprzedaż|#s|Zakup|#z", {.accepted = {this, &Heading::sideChosen}}};
    DropList Type{owner, "&Typ", DOKH.ID_TYPU, "", {.accepted = {this, &Heading::typeChosen}, .width = 28}};
    Entry Number{owner, "&Numer", DOKH.NUMER, {.accepted = [this] { return numberValid(false) ? goOn : notifyLevel; }, .width = 18}};
    DropList Calculation{owner, "Tryb sumowania", DOKH.OBLICZANIE_WG_CEN, "Netto|Brutto"};
    Entry Place{owner, "Miejsce wystawienia", DOKH.MIEJSCE, {.width = 24}};
    Entry Distinguisher{owner, "Wyróżnik", DOKH.WYROZNIK};
    Entry Basis{owner, "Nr podstawy", DOKH.NUMER_PARAGONU, {.width = 24}};
};

}
