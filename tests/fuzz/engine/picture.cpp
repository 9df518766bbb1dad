#include "FuzzTarget.h"
#include "drawing/PictureFile.h"

void Ostra::tryBytes(std::string_view bytes) { readPicture(bytes, "fuzz"); }
