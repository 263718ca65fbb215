// The addresses and the contacts of the first tab. The rows of their lists are stored at once; a cancel takes that back.
#pragma once
#include "zelkorin/addresses/addressfields.hpp"
#include "zelkorin/addresses/places.hpp"
#include "zelkorin/contacts/contactlist.hpp"
#include "zelkorin/contractors/formparts.hpp"

namespace contractor_form {

class History : public Component {
public:
    History(WINDOWMANAGER&, bool editable, Handler copied);
    Node place() override;
    void addMainAddress();
    Control& list() { return Rows; }
private:
    void copyToMainAddress();
    void showOnMap();

    Handler copied;
    Browse Rows;
    RowButtons Buttons;
    Button Copy;
public:
    Button Map;
};

class Deliveries : public Component {
public:
    Deliveries(WINDOWMANAGER&, bool editable);
    Node place() override;
    void open() override;
    Control& list() { return Rows; }
private:
    void pickForm();
    void addMainAddress();
    void switchDefault();
    void forgetDeletedDefault();

    std::string DOM_FORMA;
    byte isDefault = 0;
    PickEntry Form;
    Button ClearForm;
    PlaceList Rows;
    RowButtons Buttons;
    Button FromAddress, Default;
public:
    Button Map;
};

class Addresses : public Component {
public:
    Addresses(WINDOWMANAGER&, bool editable);
    Node place() override;
    std::vector<Control*> mapButtons() { return {&MainMap, &Past.Map, &LettersMap, &Places.Map}; }

    AddressFields Main;
private:
    void pageTurned();
    void showMain();
    void copyToLetters();

    Sheet Pages;
    Tab MainPage, PastPage, LettersPage, PlacesPage;
    History Past;
    AddressFields Letters;
    Deliveries Places;
    Button ToHistory, FromMain, MainMap, LettersMap;
};

class Contacts : public Component {
public:
    Contacts(WINDOWMANAGER&, bool editable);
    Node place() override;
private:
    ContactList Rows;
    RowButtons Buttons;
};

}
