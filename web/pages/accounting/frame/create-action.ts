import { runPageAction } from '#core/page-navigation.ts';
import { pageActions } from '#shell/current-page.ts';
import type { Action } from '#ui/actions/menu.tsx';

/** A list's main action. It runs one of the page's actions, under that action's name. */
export function createAction(name: string): Action | undefined {
  const declared = pageActions.value.get(name);
  return declared && { label: declared.label(), run: () => runPageAction(name) };
}
