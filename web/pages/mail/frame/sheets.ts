import { signal } from '@preact/signals';
import type { Result } from '#core/requests/request.ts';
import { type DialogHandle, mountDialog } from '#ui/overlay/open-dialog.tsx';
import { friendlyError } from '../session/error-texts.ts';
import { onSessionEnd } from '../session/mail-session.ts';

const openSheets = signal<Pick<DialogHandle<never>, 'close' | 'dismiss'>[]>([]);

export const hasOpenSheet = () => openSheets.value.length > 0;

/** `openDialog` for this page: Back knows of the sheet, and it closes when the session ends. */
export async function openSheet<Outcome = void>(draw: Parameters<typeof mountDialog<Outcome>>[0]) {
  const sheet = mountDialog(draw);
  openSheets.value = [...openSheets.peek(), sheet];
  const outcome = await sheet.outcome;
  openSheets.value = openSheets.peek().filter((open) => open !== sheet);
  return outcome;
}

/** For going elsewhere, which may come unasked, as from a notice: a sheet with unsaved work asks before it closes. */
export function dismissSheets(): void {
  for (const sheet of openSheets.peek()) sheet.dismiss();
}

/** A request's outcome as a form takes it, with a failure in the page's own words. */
export async function worded<Data>(request: Promise<Result<Data>>): Promise<Result<Data> | string> {
  const result = await request;
  return result.ok ? result : friendlyError(result);
}

onSessionEnd(() => {
  for (const sheet of openSheets.peek()) sheet.close();
});
