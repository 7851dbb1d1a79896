import { Plus } from 'lucide-preact';
import { FORM_KINDS, type FormKind, type RecordType } from '#contract/fleet/record-types.ts';
import type { Action } from '#ui/actions/menu.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { mayKeep } from './records.ts';

export async function openRecord(type: RecordType, id: string): Promise<void> {
  await (await forDialog(import('../drawer/record-drawer.tsx')))?.openDrawer(type, id);
}

/** Values that hold the record's own id make it an edit. Resolves with what was saved. */
export async function openForm(
  kind: FormKind,
  values: object = {},
  { forPicker = false } = {},
): Promise<object | undefined> {
  return (await forDialog(import('../forms/record-form.tsx')))?.openRecordForm(kind, values, forPicker);
}

/** A screen's or a list's button for a new record, for those who may add one. */
export function newAction(kind: FormKind, label: string, values?: object): Action | false {
  return mayKeep(FORM_KINDS[kind]) && { label, icon: Plus, run: () => openForm(kind, values) };
}
