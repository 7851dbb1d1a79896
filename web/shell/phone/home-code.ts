import { computed, effect, signal } from '@preact/signals';
import type { ComponentType } from 'preact';
import { notePending } from '#core/requests/page-reads.ts';
import { pause } from '#core/time/pause.ts';
import { activeMode, currentPage, sectionTree } from '../current-page.ts';
import type { HomeFigures, PhoneHome } from '../page-declaration.ts';
import { shownSectionId } from '../sections/section-navigation.ts';
import { firstShowable } from '../sections/section-tree.ts';
import { phoneWidth } from './phone-width.ts';

const LONGEST_BANNER_WAIT_MS = 4000;

interface HomeCode {
  Screen: typeof import('./phone-home.tsx').PhoneHomeScreen;
  figures: () => HomeFigures;
  AppTiles: ComponentType | undefined;
}

const isPhoneWidth = signal(phoneWidth.matches);
phoneWidth.addEventListener('change', () => (isPhoneWidth.value = phoneWidth.matches));

/** What the shown section has above it on a phone. */
export const shownHome = computed(() => {
  const home = activeMode.value?.phoneHome ?? currentPage.value.phoneHome;
  const frontedId = home?.section ?? firstShowable(sectionTree.value)?.id;
  return isPhoneWidth.value && shownSectionId.value === frontedId && !home?.givesWay?.() ? home : undefined;
});

/** By what loads it, since a page may declare its modes afresh. It is undefined where the code could not be fetched. */
const fetched = signal<ReadonlyMap<PhoneHome['load'], HomeCode | undefined>>(new Map());

export const homeCode = computed(() => shownHome.value && fetched.value.get(shownHome.value.load));

/** The section under a home waits for it, or the home would push it away from under the thumb. */
export const isHomeComing = computed(() => !!shownHome.value && !fetched.value.has(shownHome.value.load));

/** Whether there is a home above the section, or soon will be. */
export const hasHome = computed(() => isHomeComing.value || !!homeCode.value);

/** Settles once it is known whether the page's banner shows, but does not hold the home back on a dead line. */
const bannerKnown = () =>
  Promise.race([
    Promise.all((currentPage.peek().bannerData ?? []).map((resource) => resource.load())),
    pause(LONGEST_BANNER_WAIT_MS),
  ]);

async function fetchCode({ load, tiles }: PhoneHome): Promise<HomeCode | undefined> {
  try {
    const [{ PhoneHomeScreen: Screen }, { figures }, menus] = await Promise.all([
      import('./phone-home.tsx'),
      load(),
      tiles === 'apps' ? import('../frame/menus.ts') : undefined,
      bannerKnown(),
    ]);
    return { Screen, figures, AppTiles: menus?.AppTiles };
  } catch (error) {
    console.warn('[shell] the phone home did not load', error);
    return undefined;
  }
}

let loading: Promise<unknown> | undefined;

export function followShownHome(): void {
  effect(() => {
    if (!isHomeComing.value || !shownHome.value) return;
    const home = shownHome.value;
    loading = fetchCode(home).then((code) => (fetched.value = new Map([...fetched.peek(), [home.load, code]])));
    notePending(loading);
  });
}

/** Settles once the code of the home that the page opens with is here, if it has one. */
export const shownHomeLoaded = () => loading;
