import { pageActions } from '../current-page.ts';

/** A page's own handler must not take the shell down with it: a failure is reported, and the shell carries on. */
export function runSafely(run: () => unknown): void {
  try {
    Promise.resolve(run()).catch(reportError);
  } catch (error) {
    reportError(error);
  }
}

export function runAction(name: string): boolean {
  const action = pageActions.peek().get(name);
  if (action) runSafely(action.run);
  return action !== undefined;
}

/** Anybody can write a link, so a link runs only what the page declares harmless. */
export function runLinkedAction(name: string): boolean {
  return pageActions.peek().get(name)?.linkable === true && runAction(name);
}
