#pragma once

class ZyWindow;

/// Gives a window whose content scrolls the bar beside it, up to date, and takes it from others.
void ZyAttachScrollBar(ZyWindow& window);
