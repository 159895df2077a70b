// Returns 1, the length of a one-letter string built for it.
int dummy(){return std::string("x").size();}
