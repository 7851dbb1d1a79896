import { signal } from '@preact/signals';
import { pause } from '#core/time/pause.ts';
import { forgetLostScripts } from '#core/web-app/lost-scripts.ts';
import { reloadIsDue } from '#core/web-app/page-reload.ts';

type Menus = typeof import('./menus.ts');

/** Some browsers remember a failed import until the page reloads; the others may try again. */
const RETRY_AFTER_MS = [1000, 5000];

/** In a tab that nobody sees, no frame is painted. */
const LONGEST_FRAME_MS = 200;

export const menus = signal<Menus>();

function firstPaint(): Promise<unknown> {
  const painted = new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve)));
  return Promise.race([painted, pause(LONGEST_FRAME_MS)]);
}

async function fetchMenus(): Promise<Menus> {
  for (const waitMs of RETRY_AFTER_MS) {
    try {
      return await import('./menus.ts');
    } catch {
      await pause(waitMs);
      await forgetLostScripts();
    }
  }
  return import('./menus.ts');
}

/** Asked for as the page starts, so that they are here by its first paint. */
let loading: Promise<Menus> | undefined;

export function loadMenus(): void {
  loading = fetchMenus();
  loading.catch(() => (reloadIsDue.value = true));
}

/** On a slow device the menus take as long to draw as a list, so they follow the first paint. */
export async function showMenus(): Promise<Menus | undefined> {
  const [code] = await Promise.all([loading?.catch(() => undefined), firstPaint()]);
  code?.publishShellNamespaces();
  menus.value = code;
  return code;
}
