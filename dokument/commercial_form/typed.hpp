// The number and the payment reach the row only with the approval. Until then the user's window parameters keep them for the
// document that he last typed them on, so that it still has them when it is resumed after a breakdown.
#pragma once
#include "dokument/commercial_form/payment.hpp"

namespace commercial_form {

class TypedValues : public Component {
public:
    TypedValues(Window& window, const Edit& edit, Payment& payment) : Component(window), edit(edit), payment(payment) {}
    void open() override;
    void prepare() override;
    void close() override;
private:
    void keep(ref document, text number, decimal paid);
    const Edit& edit;
    Payment& payment;
    std::pair<std::string, decimal> kept;
};

}
