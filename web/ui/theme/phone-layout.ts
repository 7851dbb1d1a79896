import { signal, type ReadonlySignal } from '@preact/signals';

function watchLayout(condition: string): ReadonlySignal<boolean> {
  if (typeof matchMedia === 'undefined') return signal(false);
  const query = matchMedia(condition);
  const matches = signal(query.matches);
  query.addEventListener('change', () => (matches.value = query.matches));
  return matches;
}

/** True while the window is as narrow as the style sheets' phone layout. */
export const isPhoneLayout = watchLayout('(max-width: 860px)');

/** True while a phone's keyboard leaves so little of the window that a form needs all of it. */
export const isLowWindow = watchLayout('(max-width: 860px) and (max-height: 480px)');

/** True where a page without a sidebar has room for its tabs beside their content. */
export const isDesktopLayout = watchLayout('(min-width: 1200px)');
