import { computed, effect, signal } from '@preact/signals';
import { readChoice, writeChoice } from '#core/storage/storage.ts';
import { addressQuery, requestedTab } from './links/page-address.ts';
import { declaredSections, offerModes, pickMode } from './modes/mode-rules.ts';
import type { PageAction, PageDeclaration } from './page-declaration.ts';
import { buildSectionTree } from './sections/section-tree.ts';

export const currentPage = signal<PageDeclaration>({ module: '', sections: [] });

export const offeredModes = computed(() => offerModes(currentPage.value));

/** It does not follow later switches, so that Back to an address without a mode leads to where the page began. */
const startingMode = computed(() => {
  const { modes } = currentPage.value;
  const remembered = modes ? readChoice(modes.storageKey()) : null;
  return modes?.startIn ? modes.startIn(remembered) : remembered;
});

const shownMode = computed(() =>
  pickMode(offeredModes.value, {
    tab: requestedTab.value,
    linked: addressQuery.value.get('mode'),
    remembered: startingMode.value,
  }),
);

export const activeMode = computed(() => shownMode.value?.mode);

export function rememberActiveMode(): void {
  effect(() => {
    const { modes } = currentPage.value;
    if (modes && activeMode.value) writeChoice(modes.storageKey(), activeMode.value.id);
  });
}

/** The sections that this member sees now: it follows their roles and the page's mode. */
export const sectionTree = computed(
  () => shownMode.value?.tree ?? buildSectionTree(declaredSections(currentPage.value)),
);

export const hasSectionRail = computed(() => {
  const { sections = [], modes } = currentPage.value;
  if (modes || typeof sections === 'function') return true;
  return sections.length > 1 || sections.some((section) => section.children);
});

export const isSoloProduct = computed(() => currentPage.value.solo?.() ?? false);

/** The actions that this member may run now, by name. */
export const pageActions = computed(
  () =>
    new Map<string, PageAction>(
      Object.entries({ ...currentPage.value.actions, ...activeMode.value?.actions }).filter(
        ([, action]) => action.visible?.() !== false,
      ),
    ),
);
