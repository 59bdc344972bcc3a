#include "match3/rules/RandomLevel.cpp"  // the levels of the rules' own tests
