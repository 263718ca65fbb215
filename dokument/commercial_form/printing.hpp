// What is printed when the document has been saved, or when Drukuj is pressed.
#pragma once
#include "dokument/commercial_form/payment.hpp"

namespace commercial_form {

class Printing : public Component {
public:
    Printing(Window&, const Edit&, const Payment&);
    Node place() override { return row(Print, Intro, Document, Cash, Goods); }
    void open() override;
    void prepare() override;
    void afterApproval();
    void skipWorthless() { document = cash = "Nie"; }
    bool documentOnly = false;  // one of a group of copies
private:
    void printNow();
    void printPayments() const;
    void printTransferOrder() const;
    static Setup remembered(text setting, const Text<3>& choice, const char* tip);
    const Edit& edit;
    const Payment& payment;
    Text<3> document, cash, goods, transfer;
    Button Print{owner, "Drukuj", {this, &Printing::printNow}, {.icon = "wydruki2", .key = Key::Ctrl + 'D'}};
    Label Intro{owner, "Po zapisie:"};
    Check Document{owner, "Dok.", document,
                   "Tak", "Nie",  remembered("WydrDokHandlPoZap", document, "Drukuj dokument handlowy po zapisie.")};
    Check Cash{owner, "KP/KW", cash, "Tak", "Nie", remembered("WydrDokFinPoHan", cash, "Drukuj dokument kasowy po zapisie.")};
    Check Goods{owner, "WZ/PZ", goods, "Tak", "Nie", remembered("WydrDokMagPoHan", goods, "Drukuj dokumenty magazynowe po zapisie.")};
public:
    Check Transfer{owner, "Drukuj wzór przelewu po zapisie dokumentu.", transfer, "Tak",
                   "Nie", remembered("WydrPrzelewPoHan", transfer, "")};
    Check Grouped{owner, "Grupuj identyczne pozycje", DOKH.GRUPUJ_POZYCJE, {.accepted = [] {
                      USTAWPARAMKONF("u", "GrupPozNaFak", DOKH.GRUPUJ_POZYCJE ? "1" : "0");
                  }}};
};

// For the approved document in DOKH.
void DokumentyAkcyzowe();
void ZapiszObrazDokumentu();

}
