import { countOpened } from '#ui/overlay/open-dialog.tsx';
import { pageActions } from '../current-page.ts';

/** A page's own handler must not take the shell down with it: a failure is reported, and the shell carries on. */
export function runSafely(run: () => unknown): void {
  try {
    Promise.resolve(run()).catch(reportError);
  } catch (error) {
    reportError(error);
  }
}

/** The actions under way, each with the number of dialogs that had been opened when it began. */
const underWay = new Map<string, { opened: number }>();

/** A second press, while the first one's dialog is on its way, would open another behind it. */
export function runAction(name: string): boolean {
  const action = pageActions.peek().get(name);
  if (!action || underWay.get(name)?.opened === countOpened()) return action !== undefined;
  const press = { opened: countOpened() };
  underWay.set(name, press);
  runSafely(async () => {
    try {
      await action.run();
    } finally {
      if (underWay.get(name) === press) underWay.delete(name);
    }
  });
  return true;
}

/** Anybody can write a link, so a link runs only what the page declares harmless. */
export function runLinkedAction(name: string): boolean {
  return pageActions.peek().get(name)?.linkable === true && runAction(name);
}
