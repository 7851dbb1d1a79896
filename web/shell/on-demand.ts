import { lang } from '#core/language.ts';
import { toast } from '#ui/feedback/toast.tsx';

export function tellNotOpened(): void {
  toast(lang('Could not open this. Check your connection.', 'Imeshindwa kufungua. Angalia mtandao wako.'), 'error');
}

/** Awaits code that loads on first use. When it cannot be fetched the member is told, and the answer is undefined. */
export async function onDemand<Module>(loading: Promise<Module>): Promise<Module | undefined> {
  try {
    return await loading;
  } catch {
    tellNotOpened();
    return undefined;
  }
}

/** Whether the member asked the browser to spare their data, so that nothing is fetched on a guess. */
export function savesData(): boolean {
  const { connection }: Navigator & { connection?: { saveData?: boolean } } = navigator;
  return connection?.saveData === true;
}

export function whenIdle(): Promise<void> {
  return new Promise((resolve) => {
    if (typeof requestIdleCallback === 'function') requestIdleCallback(() => resolve(), { timeout: 4000 });
    else setTimeout(resolve, 1500);
  });
}
