/*
 * Describes the page's sections and actions as plain data, and runs an action or a move asked for
 * by key or name. Keys join the module and the name, as `plant:settings`, and
 * executeFrontendAction accepts the action keys that a snapshot lists. The page's signals are read
 * with peek, so that a caller inside an effect does not subscribe to them.
 */
import { moduleLink, moduleSlug } from '#core/page-navigation.ts';
import { currentPage, pageActions, sectionTree } from '../current-page.ts';
import { selectSection } from '../sections/section-navigation.ts';
import { flattenSections } from '../sections/section-tree.ts';
import { askAndGoTo } from './leaving.ts';
import { runAction, runLinkedAction } from './page-actions.ts';

// How the AI assistant reads and drives the page in front of the member.

const currentModule = () => moduleSlug(currentPage.peek().module);

function describeActions() {
  const module = currentModule();
  return [...pageActions.peek()].map(([fn, action]) => ({
    actionKey: `${module}:${fn}`,
    fn,
    label: action.label(),
    module,
    source: 'declaration',
  }));
}

export function getFrontendContextSnapshot() {
  const module = currentModule();
  const navs = flattenSections(sectionTree.peek()).map(({ id, section }) => ({
    key: `${module}:${id}`,
    label: section.label(),
    module,
    tab: id,
  }));
  return { currentModule: module, currentPath: location.pathname, actions: describeActions(), navs };
}

/**
 * The list is built afresh on each call, so a key from an older snapshot throws once the page no
 * longer has that action. The entry is returned without waiting for the action to finish.
 */
export function executeFrontendAction(actionKey: string) {
  const key = actionKey.trim();
  const action = describeActions().find((entry) => entry.actionKey === key);
  if (!action) throw new Error(`frontend_action_not_found:${key}`);
  runAction(action.fn);
  return action;
}

/** A move does what the same link would do, so it too runs only a linkable action. */
export function navigateFrontend({
  module = '',
  tab,
  action,
}: { module?: string; tab?: string; action?: string } = {}) {
  // Where the slug comes out empty, the move stays on the current page.
  const target = moduleSlug(module) || currentModule();
  const staysHere = target === currentModule();
  if (staysHere && tab) selectSection(tab);
  if (staysHere && action) runLinkedAction(action);
  if (!staysHere) void askAndGoTo(moduleLink(target, { tab, action }));
  return { module: target, tab: tab || null, action: action || null, mode: staysHere ? 'in-page' : 'navigation' };
}
