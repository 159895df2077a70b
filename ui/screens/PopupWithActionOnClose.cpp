#include "ui/screens/PopupWithActionOnClose.h"

namespace Game {

DESCRIBED(PopupWithActionOnClose)

}
