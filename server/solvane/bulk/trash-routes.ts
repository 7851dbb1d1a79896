/*
 * Lists the trash of contacts, groups, templates and campaigns, restores an entry by its id, and
 * removes entries whose keeping time is over. `purgeTime` sets that limit both for the date shown
 * and for the removal, so the two agree.
 */
import { now } from '#contract/clock.ts';
import { DAY_MS } from '#contract/durations.ts';
import type { TrashEntry } from '#contract/solvane/bulk.ts';
import { TRASH_DAYS } from '#contract/trash-days.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { serve } from '#server/platform/serve.ts';
import { refuseAsMissing } from '#server/platform/store/collection.ts';
import { campaigns, contacts, groups, sendings, templates } from './bulk-records.ts';
import { requireFreeNumbers } from './phonebook.ts';

/**
 * A restore gets an id without its kind, so it asks these collections in this order.
 */
const KINDS = [contacts, groups, templates, campaigns];

const purgeTime = (deletedAt = '') => new Date(Date.parse(deletedAt) + TRASH_DAYS * DAY_MS).toISOString();

function entryOf(
  kind: string,
  { id, name, deletedAt = '' }: { id: string; name: string; deletedAt?: string },
  detail: string,
): TrashEntry {
  return { id, kind, label: name, detail, deletedAt, purgeAt: purgeTime(deletedAt) };
}

export function purgeBulkTrash(context: TenantContext): void {
  for (const records of KINDS) {
    for (const { id, deletedAt } of records.listTrash(context)) {
      // Both are UTC times written by `toISOString`, so comparing them as text compares them in
      // time.
      if (purgeTime(deletedAt) > now().toISOString()) continue;
      records.remove(context, id);
      if (sendings.find(context, id)) sendings.remove(context, id);
    }
  }
}

export const bulkTrashRoutes = [
  serve('GET /solvane/bulk/trash', (context) => {
    // One record is requested because just `total` is used.
    const membersOf = (id: string) =>
      contacts.page(context, {}, { search: { text: id, fields: ['groupIds'] }, limit: 1 }).total;
    const entries = [
      ...contacts.listTrash(context).map((contact) => entryOf('contact', contact, contact.phone)),
      ...groups.listTrash(context).map((group) => entryOf('group', group, String(membersOf(group.id)))),
      ...templates.listTrash(context).map((template) => entryOf('template', template, template.body.slice(0, 60))),
      ...campaigns.listTrash(context).map((campaign) => entryOf('campaign', campaign, campaign.body.slice(0, 60))),
    ];
    return { entries: entries.toSorted((one, other) => other.deletedAt.localeCompare(one.deletedAt)) };
  }),

  serve('POST /solvane/bulk/trash/:id/restore', (context) => {
    const { id } = context.params;
    const records = KINDS.find((kind) => kind.findInTrash(context, id)) ?? refuseAsMissing('trash entry');
    // Another contact may have taken a number in the meantime, so this must run before the
    // restore. For the other kinds the list is empty and nothing is checked.
    requireFreeNumbers(context, contacts.findInTrash(context, id)?.phones ?? []);
    const restored = records.restore(context, id);
    // Read after the restore, when a campaign can be found among the live ones again; other kinds
    // give no status.
    const { status, scheduledFor = '' } = campaigns.find(context, id) ?? {};
    // Its time passed in the trash.
    if (status === 'scheduled' && scheduledFor <= now().toISOString())
      campaigns.update(context, id, { status: 'draft' });
    return restored;
  }),
];
