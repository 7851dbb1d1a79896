import type { MainWindow } from '../host/desktop-host.ts';

/** Brings the window in front of other applications, and answers whether it got the focus. */
export function raiseMainWindow(window: MainWindow | undefined): boolean {
  if (!window || window.isDestroyed()) return false;
  if (window.isMinimized()) window.restore();
  if (!window.isVisible()) window.show();

  // Windows ignores a background application's request for the focus, but not a window held on top.
  const wasOnTop = window.isAlwaysOnTop();
  try {
    window.setAlwaysOnTop(true);
    window.show();
    window.focus();
    window.moveTop();
  } finally {
    window.setAlwaysOnTop(wasOnTop);
  }

  if (window.isFocused()) return true;
  window.flashFrame(true);
  window.onceFocused(() => {
    if (!window.isDestroyed()) window.flashFrame(false);
  });
  return false;
}
