import type { Action } from '#ui/actions/menu.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { plantMode } from '../frame/plant-mode.ts';
import type { Typed } from './plain-form.ts';

/** Every mode has these, and no gate stops them. */
const SHEETS = new Map<string, () => Promise<unknown>>([
  ['switch-location', async () => (await import('../locations/location-sheets.tsx')).openLocationSwitch()],
  ['add-location', async () => (await import('../locations/location-sheets.tsx')).openLocationForm()],
  ['history-feed', async () => (await import('../history/history-feed.tsx')).openHistoryFeed()],
  ['search-records', async () => (await import('../frame/search-sheet.tsx')).openSearchSheet()],
]);

const refusalOf = (flow: string) => !SHEETS.has(flow) && plantMode.value?.refusalOf?.(flow);

export const mayOpen = (flow: string) => !refusalOf(flow);

/** Opens a form of the mode that is on, or one that all modes share. It resolves once the form is on show. */
export async function openFlow(flow: string, prefill: Typed = {}): Promise<void> {
  const refusal = refusalOf(flow);
  const sheet = SHEETS.get(flow);
  if (refusal) toast(refusal, 'error');
  else if (sheet) await sheet();
  else {
    const code = await forDialog(Promise.all([plantMode.value?.forms(), import('./form-sheet.tsx')]));
    if (!code) return;
    const [own, { openFromTable }] = code;
    await openFromTable(own?.FORMS ?? {}, flow, prefill);
  }
}

/** A button that opens a form, or none for a member who may not. */
export function flowAction(flow: string, label: string, prefill?: Typed): Action | false {
  return mayOpen(flow) && { label, run: () => openFlow(flow, prefill) };
}
