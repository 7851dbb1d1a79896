import { computed, signal } from '@preact/signals';
import type { PageAction, PageDeclaration } from './page-declaration.ts';
import { buildSectionTree } from './sections/section-tree.ts';

export const currentPage = signal<PageDeclaration>({ module: '', sections: [] });

/** The sections that this member sees now: it follows their roles and the page's mode. */
export const sectionTree = computed(() => {
  const { sections } = currentPage.value;
  return buildSectionTree(typeof sections === 'function' ? sections() : sections);
});

export const hasSectionRail = computed(() => {
  const { sections } = currentPage.value;
  return typeof sections === 'function' || sections.length > 1 || sections.some((section) => section.children);
});

export const isSoloProduct = computed(() => currentPage.value.solo?.() ?? false);

/** The actions that this member may run now, by name. */
export const pageActions = computed(
  () =>
    new Map<string, PageAction>(
      Object.entries(currentPage.value.actions ?? {}).filter(([, action]) => action.visible?.() !== false),
    ),
);
