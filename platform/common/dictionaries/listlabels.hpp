// Coloured labels on the rows of a list.
#pragma once
#include "platform/kadris/browse.hpp"

// The sub-menu Etykiety: puts a label on the highlighted or the marked rows, takes it off, and narrows the list by labels.
class ListLabels : public Component {
public:
    struct Subject {
        text table;  // a register with the column ID_ETYKIETY
        text kind;   // for ETYKIETA_DOKUMENTU_BRW
        CompanyRight addRight, removeRight;
        text noun;                      // "dokumentów magazynowych"
        text removingOne = "usuwania";  // as the refusal for the highlighted row words it
    };
    ListLabels(WINDOWMANAGER&, Browse&, Marks&, Subject);
    void prepare() override;

    void addToPopup();  // the list's
    bool narrows() const;
    void clearFilter() { narrow(""); }
    Handler filtered;  // the condition on labels was set or cleared
private:
    enum Target : byte { highlightedRow, markedRows };
    void assign(Target);
    void remove(Target);
    bool mayChange(Target, CompanyRight, text action);
    void store(Target, ref label);
    ref chooseLabel();
    void narrowToChosen();
    void narrow(text condition);
    Browse& list;
    Marks& marks;
    Subject subject;
};
