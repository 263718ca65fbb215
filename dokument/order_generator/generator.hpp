// What the window of the generator of orders to suppliers calls.
#pragma once
#include "platform/procedures/orders/generator/generator.hpp"

namespace order_generator {
using namespace orders::generator;

// Makes the orders for the stored settings. False = it did not get as far as making any, and the user knows why.
bool GenZam_Generuj(const Settings&);
}

// Types of receipts (kind 1) or issues (2) as "(0,2,7)". With `standard` WZ and WZk, without a window.
void Wybor_typu_dokumentu_magazynowego(byte kind, int32 size, std::string& chosen, bool standard);
void GenZam_ListaZmiennych();  // request 4, response 1: the variable is in MLZ
