import { draftKey, openDraft } from '#core/drafts/draft-store.ts';
import { tenantJson } from '#core/storage/tenant-storage.ts';

/** Drafts were once kept for the company alone. Who first opens the form again takes them over. */
export function takeFormerDraft(name: string): void {
  const former = tenantJson<{ values: object }>(`${name}:`);
  const values = former.read()?.values;
  if (!values) return;
  openDraft(draftKey(name)).write(values);
  former.write(null);
}
