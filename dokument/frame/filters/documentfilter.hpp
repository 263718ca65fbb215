// What the windows of both document filters have in common. Each lays these controls out among its own.
#pragma once
#include "dokument/frame/filters/criteria.hpp"
#include "kontrahent/articlecriterion.hpp"
#include "platform/common/dialogs/period.hpp"

namespace document_filter {

constexpr int numberWidth = 22;  // of a field for a document's number

class DocumentFilter : public WINDOWMANAGER {
protected:
    struct Texts {  // in which the two windows differ
        text procedure, title, helpPage;
        text article, category, treeButton, withoutMargin;
        text types;  // their table
    };
    template <class Criteria> DocumentFilter(const Texts& texts, Criteria& kept, Criteria& working)
        : DocumentFilter(texts, Criteria::listKey, Criteria::owner, kept, working, working)
    {}

    virtual void pickSignature() = 0;
    virtual ref warehouseOfNames() const { return GLO::ID_MAGAZYNU; }
    virtual void OdswiezOknoFiltra();  // the working copy was replaced as a whole
    void Reset() override;

    void layOut(Node pages);
    Node typeChoice(Node kind);
    Node articleChoice(text title);
    Node amounts() { return group("Zakres kwot na dokumencie", row(Amount.Box, Amount.From, Amount.To, Gross, stretch())); }
    Node employee() { return group("Przypisane pracownikowi", Employee); }
private:
    DocumentFilter(const Texts&, text listKey, text owner, const Record& kept, const Record& working, DocumentCriteria&);
    byte TakeAccepted() override;
    void refresh() { OdswiezOknoFiltra(); }
    void showTypeName();
    void chooseSignature() { pickSignature(); }
    void findSignature(text);
    std::string columnOfType(const std::string& column, text signature) const;
    void pickEmployee();
    void takeInstanceCode(text code) { takeScanInto(*this, InstanceCode, code); }

    const Texts texts;
    const std::string owner;
    DocumentCriteria& criteria;
    std::string typeName, namedSignature;
protected:
    FilterFrame Frame;
    Sheet Pages{*this};
    Entry Remarks{*this, "Uwagi dokumentu", criteria.UWAGI, {.width = 60}};
    Entry Distinguisher{*this, "Wyróżnik", criteria.WYROZNIK};
    Entry Description{*this, "Opis pozycji", criteria.UWAGI_POZYCJI, {.width = 60}};
    Entry SerialNumber{*this, "Nr serii", criteria.NR_SERII};
    Entry InstanceCode{*this, "Kod egzemplarza", criteria.KOD_EGZEMPLARZOWY, {.width = 60}};
    FieldsCriterion PositionFields{
        *this, positionRegister, criteria.TAB_USE_POZ, criteria.TAB_OPER_POZ, "Pola dodatkowe pozycji", Key::Ctrl + Key::Shift + 'P'};
    Options Margin{*this, "Dokumenty VAT marża", criteria.MARZOWY, "wszystkie|marżowy|" + std::string(texts.withoutMargin)};
    Options Posting{*this,
                    "Stan zaksięgowania dokumentów",
                    criteria.ZAKSIEGOWANYFK,
                    {{"wszystkie", +criteria.anyPosting},
                     {"do księgowania", +criteria.toBePosted},
                     {"wysłane z Torvana", +criteria.sent},
                     {"zaksięgowane w Varnie", +criteria.postedThere},
                     {"nie zaksięgowane w Varnie", +criteria.notPostedThere}}};
private:
    FieldsCriterion Fields{*this, owner, criteria.TAB_USE, criteria.TAB_OPER};
    TablesCriterion Tables{*this, owner, criteria.ID_TABELI, criteria.FILTRTABELI};

    Options TypeChoice{*this, "Dokumenty określonego &typu", criteria.WG_TYPU_SYGN, "dowolne|o wybranej sygnaturze|wybranego rodzaju"};
    Lookup Signature{*this,
                     "Sygnatura",
                     "Wybierz typ dokumentu",
                     criteria.SYGN,
                     {.find = &DocumentFilter::findSignature, .pick = &DocumentFilter::chooseSignature, .width = 6}};
    Label TypeName{*this, "", typeName, {.width = 30}};

    ArticleCriterion Article{*this,
                             {"", texts.article, texts.category, "kategorię drzewiastą", texts.treeButton},
                             criteria.ASORTYMENT,
                             criteria.KATEGORIA,
                             criteria.KATEGORIA_TREE};

    RangeCriterion Amount{*this, "&Wartość", criteria.FLAGAKWOTA, criteria.KWOTAOD, criteria.KWOTADO, "@n-16_`2"};
    Check Gross{*this, "brutto", criteria.BRUTTO};
    ChosenCriterion Employee{Frame, "&Pracownik", criteria.ID_PRACOWNIKA, &DocumentFilter::pickEmployee,
                             "select nazwisko+' '+imie_1 from pracownik with (nolock) where id_pracownika={}"};
};

}
