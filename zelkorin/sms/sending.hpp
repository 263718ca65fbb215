// The commands of the list of mailings that need the provider. They act on its highlighted mailing.
#pragma once
#include "platform/kadris/browse.hpp"

class SmsSending : public Component {
public:
    SmsSending(Window&, Browse& mailings, Handler logChanged);
    Node place() override { return row(Send, Tasks, Check, Payments, Balance, Link); }

    Button Send, Tasks, Check, Payments, Balance, Link;
private:
    void send();
    void checkDelivery();
    void showLink();

    Browse& mailings;
    Handler logChanged;
};
