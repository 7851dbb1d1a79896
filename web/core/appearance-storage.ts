/*
 * Reads the stored theme and density, and marks them on the root element. A missing or unknown
 * value becomes light or roomy.
 */
import { readStored } from './storage.ts';

export type Theme = 'light' | 'dark';
export type Density = 'compact' | 'cozy' | 'roomy';

export const THEME_KEY = 'vexla-theme';
export const DENSITY_KEY = 'vexla-density';

export function storedTheme(): Theme {
  return readStored(THEME_KEY) === 'dark' ? 'dark' : 'light';
}

export function storedDensity(): Density {
  const density = readStored(DENSITY_KEY);
  return density === 'compact' || density === 'cozy' ? density : 'roomy';
}

export function markAppearance(theme: Theme, density: Density): void {
  const root = document.documentElement;
  root.dataset.theme = theme;
  root.dataset.density = density;
  // The second argument sets the class instead of flipping it, so marking twice changes nothing.
  root.classList.toggle('dark', theme === 'dark');
}
