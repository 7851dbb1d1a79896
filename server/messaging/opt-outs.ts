import { now } from '#contract/clock.ts';
import type { OptOut } from '#contract/messaging/whatsapp-campaign-requests.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { defineCollection } from '#server/platform/store/collection.ts';

/** Left out of backups: going back to an earlier day must not undo somebody's wish to be left alone. */
export const optOuts = defineCollection<OptOut, 'phone'>({
  name: 'whatsapp-opt-outs',
  module: 'messaging',
  noun: 'opt-out',
  idField: 'phone',
  inBackups: false,
});

export function optOut(context: TenantContext, phone: string, source: string): OptOut {
  return optOuts.find(context, phone) ?? optOuts.insert(context, { phone, source, optedOutAt: now().toISOString() });
}
