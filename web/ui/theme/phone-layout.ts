import { signal, type ReadonlySignal } from '@preact/signals';

function watchPhoneLayout(): ReadonlySignal<boolean> {
  if (typeof matchMedia === 'undefined') return signal(false);
  const query = matchMedia('(max-width: 860px)');
  const matches = signal(query.matches);
  query.addEventListener('change', () => (matches.value = query.matches));
  return matches;
}

/** True while the window is as narrow as the style sheets' phone layout. */
export const isPhoneLayout = watchPhoneLayout();
