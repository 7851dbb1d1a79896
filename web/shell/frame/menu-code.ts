import { signal } from '@preact/signals';
import { pause } from '#core/time/pause.ts';
import { reloadIsDue } from '#core/web-app/page-reload.ts';

type Menus = typeof import('./menus.ts');

/** In a tab that nobody sees, no frame is painted. */
const LONGEST_FRAME_MS = 200;

export const menus = signal<Menus>();

function firstPaint(): Promise<unknown> {
  const painted = new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve)));
  return Promise.race([painted, pause(LONGEST_FRAME_MS)]);
}

/** On a slow device the menus take as long to draw as a list, so they follow the first paint. */
export async function showMenus(loading: Promise<Menus>): Promise<Menus | undefined> {
  try {
    const [code] = await Promise.all([loading, firstPaint()]);
    menus.value = code;
    return code;
  } catch {
    reloadIsDue.value = true;
    return undefined;
  }
}
