#include <cstdio>
int main() { std::puts("Box Squad"); }
