/*
 * Reads the stored theme and density, replaces a missing or unknown value with a usable one, and
 * puts both on the root element for styles to follow. Marking stores nothing, so a choice that is
 * only marked is lost with the page.
 */
import { readStored } from './storage.ts';

export type Theme = 'light' | 'dark';
export type Density = 'compact' | 'cozy' | 'roomy';

export const THEME_KEY = 'vexla-theme';
export const DENSITY_KEY = 'vexla-density';

/** Until one is chosen it is light, or the system's on a page with `data-system-theme`. */
export function storedTheme(): Theme {
  const stored = readStored(THEME_KEY);
  if (stored === 'dark' || stored === 'light') return stored;
  const followsSystem = 'systemTheme' in document.documentElement.dataset;
  return followsSystem && matchMedia('(prefers-color-scheme: dark)').matches ? 'dark' : 'light';
}

export function storedDensity(): Density {
  const density = readStored(DENSITY_KEY);
  // Anything else in storage, a missing value included, counts as 'roomy'.
  return density === 'compact' || density === 'cozy' ? density : 'roomy';
}

export function markAppearance(theme: Theme, density: Density): void {
  const root = document.documentElement;
  root.dataset.theme = theme;
  root.dataset.density = density;
  root.classList.toggle('dark', theme === 'dark');
}
