import { computed, signal, useSignal } from '@preact/signals';
import type { ComponentChildren } from 'preact';
import { useEffect } from 'preact/hooks';
import { activeMode, currentPage, sectionTree } from '../current-page.ts';
import type { PhoneHome } from '../page-declaration.ts';
import { shownSectionId } from '../sections/section-navigation.ts';
import { firstShowable } from '../sections/section-tree.ts';

const phoneWidth = matchMedia('(max-width: 720px)');
const isPhoneWidth = signal(phoneWidth.matches);
phoneWidth.addEventListener('change', () => (isPhoneWidth.value = phoneWidth.matches));

const shownHome = computed(() => {
  const home = activeMode.value?.phoneHome ?? currentPage.value.phoneHome;
  const frontedId = home?.section ?? firstShowable(sectionTree.value)?.id;
  return isPhoneWidth.value && shownSectionId.value === frontedId && !home?.givesWay?.() ? home : undefined;
});

/** Should the home's code not arrive, the section under it shows whole, as on a wide screen. */
function LazyHome({ home }: { home: PhoneHome }) {
  const content = useSignal<ComponentChildren>(null);
  useEffect(() => {
    Promise.all([import('./phone-home.tsx'), home.load()]).then(
      ([{ PhoneHomeScreen }, { figures }]) => (content.value = <PhoneHomeScreen home={home} figures={figures} />),
      (error: unknown) => console.warn('[shell] the phone home did not load', error),
    );
  }, [home]);
  return <>{content.value}</>;
}

export function PhoneHomeSlot() {
  return shownHome.value ? <LazyHome key={activeMode.value?.id} home={shownHome.value} /> : null;
}
