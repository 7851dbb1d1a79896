/*
 * Records which phone numbers asked for no more WhatsApp messages, with the phone as the id, and
 * holds the refusal for such a number. Nothing here checks the list before a message goes out; the
 * sending code must do so.
 */
import { now } from '#contract/clock.ts';
import type { OptOut } from '#contract/messaging/whatsapp-campaign-requests.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { defineCollection } from '#server/platform/store/collection.ts';

/** A restore only adds, so it never undoes somebody's wish to be left alone. */
export const optOuts = defineCollection<OptOut, 'phone'>({
  name: 'whatsapp-opt-outs',
  module: 'messaging',
  noun: 'opt-out',
  idField: 'phone',
});

export function optOut(context: TenantContext, phone: string, source: string): OptOut {
  const optedOutAt = now().toISOString();
  // Asking again only renews the time; the source of the first request is kept.
  if (optOuts.find(context, phone)) return optOuts.update(context, phone, { optedOutAt });
  return optOuts.insert(context, { phone, source, optedOutAt });
}

export function refuseOptedOut(): never {
  refuse(409, 'opted_out', [
    'This person asked not to be messaged on WhatsApp.',
    'Mtu huyu aliomba asitumiwe ujumbe wa WhatsApp.',
  ]);
}
