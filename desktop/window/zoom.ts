/*
 * Chooses, applies and remembers the zoom of the window. The value in memory wins; before there is
 * one, the saved file is used, and failing that a factor worked out from the display.
 */
import path from 'node:path';
import { clamp } from '#contract/numbers.ts';
import type { DesktopHost, Display } from '../host/desktop-host.ts';
import { memberOf } from '../loose-values.ts';
import { readJsonFile, writeFileAtomically } from '../user-files.ts';

const TARGET_CSS_WIDTH = 1440;
const MIN_AUTO_ZOOM = 0.8;

const toHundredths = (factor: number) => Math.round(factor * 100) / 100;

/** Wins back the room that display scaling took: 1920 px at 150 % leaves 1280, which gives 0.89. */
export function resolveAutoZoom(readDisplay: () => Display): number {
  try {
    const { scaleFactor, workAreaWidth } = readDisplay();
    if (scaleFactor <= 1 || workAreaWidth >= TARGET_CSS_WIDTH) return 1;
    return Math.max(MIN_AUTO_ZOOM, toHundredths(workAreaWidth / TARGET_CSS_WIDTH));
  } catch {
    return 1;
  }
}

/**
 * `setFactor` must not be called during creation: the main window passes a callback that uses a
 * window not yet made.
 */
export function createZoom(host: Pick<DesktopHost, 'paths' | 'primaryDisplay'>, setFactor: (factor: number) => void) {
  const file = path.join(host.paths.userData, 'ui-zoom.json');
  let uiZoom: number | undefined;

  function resolveLaunchZoom(): number {
    const saved = memberOf(readJsonFile(file), 'zoom');
    return typeof saved === 'number' ? saved : resolveAutoZoom(host.primaryDisplay);
  }

  function saveZoom(): void {
    try {
      writeFileAtomically(file, JSON.stringify({ zoom: uiZoom }));
    } catch {
      // The zoom then lasts until the application quits.
    }
  }

  function applyZoom(zoomFactor: number, persist = true): void {
    // The limits also cover a saved number that is out of range. The value is kept even if
    // `setFactor` throws.
    uiZoom = clamp(toHundredths(zoomFactor), 0.5, 2);
    try {
      setFactor(uiZoom);
    } catch {
      // The window is closing.
    }
    if (persist) saveZoom();
  }

  const currentZoom = () => uiZoom ?? resolveLaunchZoom();

  return {
    applyZoom,
    // Rounding in `applyZoom` stops drift: 1.1 + 0.1 gives 1.2000000000000002, kept as 1.2.
    nudgeZoom: (delta: number) => applyZoom(currentZoom() + delta),
    /** The host forgets the zoom at every navigation. */
    reapplyZoom: () => applyZoom(currentZoom(), false),
  };
}
