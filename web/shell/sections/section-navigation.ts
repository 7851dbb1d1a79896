import { batch, computed, signal } from '@preact/signals';
import { type Query, withQuery } from '#core/request.ts';
import { confirmDiscard, hasUnsavedChanges } from '#ui/overlay/unsaved-guard.ts';
import { currentPage, sectionTree } from '../current-page.ts';
import { closeDrawer, drawerOpen } from '../frame/sidebar-state.ts';
import { linkedTab } from '../links/deep-link.ts';
import { runSafely } from '../links/page-actions.ts';
import { findSection, firstShowable, listedSections, type SectionNode } from './section-tree.ts';

const requestedId = signal(linkedTab(location));

export const addressQuery = signal(new URLSearchParams(location.search));

/** A section that the member lacks, or that a change of mode took away, gives way to the page's default. */
export const shownSection = computed(() => {
  const requested =
    findSection(sectionTree.value, requestedId.value) ??
    findSection(sectionTree.value, currentPage.value.defaultSection ?? '');
  return (requested && firstShowable([requested])) ?? firstShowable(sectionTree.value);
});

export const shownSectionId = computed(() => shownSection.value?.id ?? '');

/** The row that is lit: a section without a row of its own lights its parent's. */
export const markedSectionId = computed(() => {
  const shown = shownSection.value;
  return shown && [...shown.parents, shown].findLast((node) => !node.section.unlisted)?.id;
});

/** The ids of the parent and the category whose lists are open in the rail. One branch is open at a time. */
export const openBranch = signal<readonly string[]>([]);

function branchTo(node: SectionNode): string[] {
  return [...node.parents, node].filter((step) => listedSections(step.children).length > 0).map((step) => step.id);
}

export function openBranchOfShownSection(): void {
  const shown = shownSection.peek();
  openBranch.value = shown ? branchTo(shown) : [];
}

export function readSectionFromAddress(): void {
  batch(() => {
    requestedId.value = linkedTab(location);
    addressQuery.value = new URLSearchParams(location.search);
  });
}

export function sectionAddress(id: string, query: Query = {}): string {
  return withQuery(location.pathname, { tab: id, ...query });
}

export function goToSection(id: string, query: Query = {}): boolean {
  const node = findSection(sectionTree.peek(), id);
  if (node?.section.onSelect) {
    runSafely(node.section.onSelect);
    return true;
  }
  const target = node && firstShowable([node]);
  if (!target) return false;

  const address = sectionAddress(target.id, query);
  if (target.id === shownSectionId.peek()) history.replaceState(history.state, '', address);
  // `vxBack` tells the phone's back button that this entry lies inside the page.
  else history.pushState({ vxBack: true }, '', address);
  readSectionFromAddress();
  return true;
}

/** A move that the member asks for, which first makes sure that no half-filled form is lost by it. */
export async function chooseSection(id: string): Promise<void> {
  const losesChanges = id !== shownSectionId.peek() && hasUnsavedChanges();
  if (!losesChanges || (await confirmDiscard())) goToSection(id);
}

/** What a choice in the rail does: a parent opens its list, and only a leaf closes the drawer. */
export function selectSection(id: string): boolean {
  const node = findSection(sectionTree.peek(), id);
  if (!node) return false;
  if (node.view || node.section.onSelect) void chooseSection(id);
  openBranch.value = branchTo(node);
  if (listedSections(node.children).length === 0) closeDrawer();
  return true;
}

/** A second click on an open parent closes its list. */
export function clickSectionRow(node: SectionNode): void {
  const depth = openBranch.peek().indexOf(node.id);
  const leadsBackToItsOwnView = node.view !== undefined && node.id !== shownSectionId.peek() && !drawerOpen.peek();
  if (depth >= 0 && !leadsBackToItsOwnView) openBranch.value = openBranch.peek().slice(0, depth);
  else selectSection(node.id);
}
