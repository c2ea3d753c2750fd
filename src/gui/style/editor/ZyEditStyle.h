#pragma once

class ZyControl;

/// Lets the user configure the style of all editors in a dialog above the owner, and then keeps its settings for the
/// next start; throws when they cannot be written. While another editor has that dialog open, it is activated instead.
void ZyEditStyle(ZyControl& owner);
