import { effect, signal } from '@preact/signals';
import { DENSITY_KEY, markAppearance, THEME_KEY } from '#core/storage/appearance-storage.ts';
import { readStored, writeStored } from '#core/storage/storage.ts';
import './appearance.css';

/** A choice kept on this device. `pageKey` is the copy that every page's head script applies before the first paint. */
function tweak<Value extends string>(name: string, values: readonly [Value, ...Value[]], pageKey?: string) {
  const key = `vexla.tweak.${name}`;
  const stored = [readStored(key), pageKey && readStored(pageKey)];
  const [known = values[0]] = stored.flatMap((text) => values.filter((value) => value === text));
  const current = signal(known);
  return {
    values,
    get value() {
      return current.value;
    },
    choose(value: Value) {
      current.value = value;
      writeStored(key, value);
      if (pageKey) writeStored(pageKey, value);
    },
  };
}

// The first value of each is its default.
export const theme = tweak('theme', ['light', 'dark'], THEME_KEY);
export const density = tweak('density', ['roomy', 'cozy', 'compact'], DENSITY_KEY);
/** How wide the content may grow on a large screen. */
export const viewport = tweak('viewport', ['auto', 'narrow', 'full']);
/** A hue in degrees; empty for the company's own colour. */
export const accent = tweak('accent', ['', '260', '195', '150', '50', '15', '310']);

export function applyTweaks(): void {
  const root = document.documentElement;
  effect(() => {
    markAppearance(theme.value, density.value);
    if (viewport.value === 'auto') delete root.dataset.viewport;
    else root.dataset.viewport = viewport.value;
    root.toggleAttribute('data-accent', accent.value !== '');
    root.style.setProperty('--accent-h', accent.value);
  });
}
