import { computed, signal } from '@preact/signals';
import { type Query, withQuery } from '#core/requests/request.ts';
import { hasUnsavedChanges, leaveUnasked, mayGoUnasked } from '#core/unsaved-work.ts';
import { closeTopOverlay } from '#ui/overlay/overlay-stack.ts';
import { activeMode, currentPage, offeredModes, sectionTree } from '../current-page.ts';
import { closeDrawer, drawerOpen } from '../frame/sidebar-state.ts';
import { linkedTab } from '../links/deep-link.ts';
import { mayLeave } from '../links/leaving.ts';
import { runSafely } from '../links/page-actions.ts';
import { addressQuery, readSectionFromAddress, requestedTab } from '../links/page-address.ts';
import { modesWithSection, pickMode } from '../modes/mode-rules.ts';
import type { PageMode } from '../page-declaration.ts';
import { findSection, firstShowable, listedSections, type SectionNode } from './section-tree.ts';

/** A section that the member lacks, or that a change of mode took away, gives way to the default. */
function sectionToShow(tree: SectionNode[], id: string, mode: PageMode | undefined): SectionNode | undefined {
  const defaultId = mode?.defaultSection ?? currentPage.value.defaultSection ?? '';
  const requested = findSection(tree, id) ?? findSection(tree, defaultId);
  return (requested && firstShowable([requested])) ?? firstShowable(tree);
}

export const shownSection = computed(() => sectionToShow(sectionTree.value, requestedTab.value, activeMode.value));

export const isOnOpeningSection = computed(
  () => shownSection.value === sectionToShow(sectionTree.value, '', activeMode.value),
);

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

/** A section that several modes have is linked together with its mode. */
export function sectionAddress(id: string, query: Query = {}, modeId = activeMode.value?.id): string {
  const isShared = modesWithSection(offeredModes.value, id).length > 1;
  return withQuery(location.pathname, { ...(isShared && { mode: modeId }), tab: id, ...query });
}

function isShown(id: string, modeId: string | undefined): boolean {
  return id === shownSectionId.peek() && modeId === activeMode.peek()?.id;
}

/** Looks in the given mode first, then in the others. */
function locateSection(id: string, modeId = activeMode.peek()?.id) {
  const owner = pickMode(offeredModes.peek(), { tab: id, linked: modeId ?? null, remembered: null });
  return { node: findSection(owner?.tree ?? sectionTree.peek(), id), modeId: owner?.mode.id };
}

export function goToSection(id: string, query: Query = {}, inMode?: string): boolean {
  const { node, modeId } = locateSection(id, inMode);
  if (node?.section.onSelect) {
    runSafely(node.section.onSelect);
    return true;
  }
  const target = node && firstShowable([node]);
  if (!target) return false;

  const address = sectionAddress(target.id, query, modeId);
  if (isShown(target.id, modeId)) history.replaceState(history.state, '', address);
  // `vxBack` tells the phone's back button that this entry lies inside the page.
  else history.pushState({ vxBack: true }, '', address);
  readSectionFromAddress();
  return true;
}

/** A move that the member asks for, which first makes sure that no half-filled form is lost by it. */
export async function chooseSection(id: string, modeId = activeMode.peek()?.id): Promise<void> {
  const losesChanges = !isShown(id, modeId) && hasUnsavedChanges();
  // Some entries lead to another page.
  if (!losesChanges) goToSection(id, {}, modeId);
  else if (await mayLeave(hasUnsavedChanges)) await leaveUnasked(() => goToSection(id, {}, modeId));
}

/** For a press of the back button, which leaves the section only when nothing covers it. */
function closeWhatIsOnTop(): boolean {
  if (closeTopOverlay()) return true;
  const coversPage = drawerOpen.peek();
  closeDrawer();
  return coversPage;
}

/**
 * The browser's back button has moved already, so the address comes back while the press closes what lies on top, or
 * until the member lets a half-filled form go.
 */
export async function followHistory(): Promise<void> {
  const shown = new URLSearchParams(addressQuery.peek());
  if (requestedTab.peek()) shown.set('tab', requestedTab.peek());
  const arrived = new URLSearchParams(location.search);
  if (linkedTab(location)) arrived.set('tab', linkedTab(location));
  const stays = arrived.toString() === shown.toString();
  // A record that has only added itself to the address closes with it.
  if (mayGoUnasked() || (stays && !hasUnsavedChanges())) return readSectionFromAddress();
  const hasClosed = closeWhatIsOnTop();
  if (!hasClosed && (stays || !hasUnsavedChanges())) return readSectionFromAddress();

  history.pushState({ vxBack: true }, '', `${location.pathname}?${shown}`);
  if (!hasClosed && (await mayLeave(hasUnsavedChanges))) await leaveUnasked(() => history.back());
}

/** From its own front a mode leads to the other's; another section stays on show if that mode has it too. */
export async function chooseMode(modeId: string): Promise<void> {
  const offered = offeredModes.peek().find(({ mode }) => mode.id === modeId);
  const kept = isOnOpeningSection.peek() ? '' : shownSectionId.peek();
  const landing = offered && sectionToShow(offered.tree, kept, offered.mode);
  if (landing) await chooseSection(landing.id, modeId);
}

/** What a choice in the rail does: a parent opens its list, and only a leaf closes the drawer. */
export function selectSection(id: string): boolean {
  const { node } = locateSection(id);
  if (!node) return false;
  if (node.view || node.section.onSelect) void chooseSection(id);
  openBranch.value = branchTo(node);
  if (listedSections(node.children).length === 0) closeDrawer();
  return true;
}

/** A second click on an open parent closes its list. */
export function clickSectionRow(node: SectionNode): void {
  const depth = openBranch.peek().indexOf(node.id);
  const leadsBackToItsOwnView =
    node.view !== undefined && firstShowable([node])?.id !== shownSectionId.peek() && !drawerOpen.peek();
  if (depth >= 0 && !leadsBackToItsOwnView) openBranch.value = openBranch.peek().slice(0, depth);
  else selectSection(node.id);
}
