import { effect } from '@preact/signals';
import { markAppearance, storedDensity, storedTheme } from '#core/storage/appearance-storage.ts';
import { theme } from '#shell/top-bar/appearance.ts';

const BAR_COLOURS = { light: '#1075eb', dark: '#010919' };

export function followTheme(): void {
  theme.choose(storedTheme());
  effect(() => {
    markAppearance(theme.value, storedDensity());
    document.querySelector('#vmlThemeColor')?.setAttribute('content', BAR_COLOURS[theme.value]);
  });
}

/** Some web views draw under the status bar and report it only as the visual viewport's offset. */
export function followSafeArea(): void {
  const { style } = document.documentElement;
  function measure() {
    const offset = Math.round(visualViewport?.offsetTop ?? 0);
    style.setProperty('--vml-safe-top', `max(env(safe-area-inset-top, 0px), ${offset}px)`);
    if (visualViewport?.height) style.setProperty('--vml-vv-height', `${Math.round(visualViewport.height)}px`);
  }
  measure();
  addEventListener('resize', measure);
  for (const type of ['resize', 'scroll']) visualViewport?.addEventListener(type, measure);
}

/** A link to the server is never opened as a page: an installed app would have no way back from it. */
export function guardServerLinks(): void {
  function guard(event: MouseEvent) {
    const address = event.target instanceof Element && event.target.closest('a[href]')?.getAttribute('href');
    if (address && /^(https?:\/\/[^/]+)?\/api\//i.test(address)) event.preventDefault();
  }
  document.addEventListener('click', guard, true);
}
