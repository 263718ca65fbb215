// The tabs of the form together, and the rules that an article must meet before it is saved.
#pragma once
#include "kontrahent/articles/artykul_upd/definitionspage.hpp"
#include "kontrahent/articles/artykul_upd/particulars.hpp"
#include "kontrahent/articles/artykul_upd/pricespage.hpp"

namespace article_form {

class Pages : public Page {
public:
    Pages(Editing&, SalePrices&, TakenNumbers&);
    Node place() override { return tabs(All, Basics, Prices, Definitions, Notes, Other, Systems, Excise, Catalogue); }
    byte check();  // 5 at the first rule that is broken, with the focus at its field
    BasicsPage Basics;
private:
    byte checkIdentity();
    byte checkVat();
    byte checkKind();
    byte checkPlu();
    byte checkUniqueness();
    byte ask(text question, Control& unlessConfirmed);
    Sheet All{window};
    PricesPage Prices;
    DefinitionsPage Definitions;
    NotesPage Notes{editing};
    OtherPage Other{editing};
    SystemsPage Systems{editing};
    ExcisePage Excise{editing, Basics.From};
    CataloguePage Catalogue{editing};
};

}
