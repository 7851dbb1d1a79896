/*
 * Puts the shell's search lists, its section and mode switching, the assistant's bridge and the
 * SMS purchase dialog on `globalThis`, for code that does not import these modules. The lists are
 * built afresh at each call from the page's current state. This module adds none of the globals
 * until `publishShellNamespaces` runs.
 */
import { appLabel } from './apps/app-catalogue.ts';
import { ownsPath } from './apps/app-rules.ts';
import { memberApps } from './apps/member-apps.ts';
import { moduleLook } from './apps/module-icons.ts';
import { isSoloProduct, offeredModes, sectionTree } from './current-page.ts';
import { executeFrontendAction, getFrontendContextSnapshot, navigateFrontend } from './links/page-bridge.ts';
import { openSmsBuyModal } from './pills/sidebar-pills.tsx';
import { openSearch } from './search/open-search.ts';
import { chooseMode, goToSection, selectSection, shownSectionId } from './sections/section-navigation.ts';
import { flattenSections, sectionPath, sectionSearchText } from './sections/section-tree.ts';

/**
 * The tree is read with `peek`, so a caller inside an effect does not subscribe to it and must ask
 * again after a change. Rows come flat, parents before children. With `b` under `a`, the row for
 * `b` has `topId` `a`, while `a` names itself.
 */
function searchableSections() {
  return flattenSections(sectionTree.peek()).map((node) => ({
    id: node.id,
    label: node.section.label(),
    path: sectionPath(node),
    topId: (node.parents[0] ?? node).id,
    hasChildren: node.children.length > 0,
    navOnOpen: node.children.length > 0 && node.view !== undefined,
    /** False for a row that only opens a list or changes the page's mode. */
    hasView: node.view !== undefined,
    text: sectionSearchText(node),
  }));
}

/**
 * Empty on a solo product, whatever apps the member has. `current` follows the address at the
 * moment of the call.
 */
function searchableApps() {
  return (isSoloProduct.peek() ? [] : memberApps.peek()).map((app) => ({
    key: app.appKey,
    label: appLabel(app),
    name: app.name,
    group: app.group,
    url: app.effectiveHref,
    external: Boolean(app.external),
    current: ownsPath(app, location.pathname),
  }));
}

const VexlaSidebar = {
  searchableSections,
  searchableApps,
  selectSection,
  modes: () => offeredModes.peek().map(({ mode }) => mode.id),
  selectMode: chooseMode,
  getActiveSection: () => shownSectionId.peek(),
  setActiveSection: (id: string) => void goToSection(id),
  moduleAccentColor: (moduleKey: string) => moduleLook(moduleKey).accent,
};

/** @public How the AI assistant reads and drives the page. */
export const VexlaSearch = { getFrontendContextSnapshot, executeFrontendAction, navigateFrontend };

/** For the shells and the console. Our own code imports what it needs. */
export function publishShellNamespaces(): void {
  Object.assign(globalThis, {
    VexlaSidebar,
    VexlaSearch,
    VexlaSmsBuy: { open: openSmsBuyModal },
    openSmsBuyModal,
    openSearchModal: openSearch,
  });
}
