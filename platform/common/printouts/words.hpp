// Values as paper shows them.
#pragma once
#include "platform/values/numbers.hpp"
#include "platform/values/texts.hpp"

std::string inWords(decimal amount, text currency = "PLN");  // "sto dwa złote 50/100"
std::string amountText(decimal amount);                      // two places
std::string priceText(decimal price);                        // two places, or the three or four that it has
std::string quantityText(decimal quantity);                  // only the places that it has
std::string dateText(date);
std::string accountText(text checkDigits, text number);                 // a domestic one in groups of four, as banks write it
std::string joined(std::initializer_list<text> parts, text separator);  // leaves out the empty ones
