import { pause } from '#core/time/pause.ts';
import type { DocumentWindow } from './document-window.ts';

const WITHOUT_PICTURES_MS = 120;
const PICTURE_LIMIT_MS = 1800;

/** Prints once the page's pictures have loaded or failed, and without them when they are slow. */
export async function printWhenReady(target: DocumentWindow): Promise<void> {
  const pictures = [...(target.document?.images ?? [])];
  const loaded = Promise.allSettled(pictures.map((picture) => picture.decode()));
  await (pictures.length > 0 ? Promise.race([loaded, pause(PICTURE_LIMIT_MS)]) : pause(WITHOUT_PICTURES_MS));
  if (target.closed) return;
  target.focus();
  target.print();
}
