#pragma once

class ZyControl;

/// Lets the user configure the style of all editors in a dialog above the owner. Its OK keeps what has changed for the
/// next start, or says that it can't. While another editor has that dialog open, it is activated instead.
void ZyEditStyle(ZyControl& owner);
