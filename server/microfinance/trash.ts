/*
 * Moves deleted records to a trash, from which they can be restored or purged for good.
 * defineTrashable registers how one kind of record is restored and purged, and returns the
 * function that deletes it. That function leaves an entry in trashItems, whose resourceType later
 * leads back to the registered kind. Restoring or purging ends by removing the entry, so an entry
 * stands for a record that is still in the trash.
 */
import type { Right } from '#contract/auth/permissions.ts';
import { now } from '#contract/clock.ts';
import { clientDisplayName } from '#contract/microfinance/clients/client.ts';
import type { TrashItem } from '#contract/microfinance/office/office-records.ts';
import { TRASH_DAYS, trashDaysLeft } from '#contract/trash-days.ts';
import { branchOf, getInScope, isInScope } from '#server/platform/company/branch-scope.ts';
import { requirePermission } from '#server/platform/company/rights.ts';
import type { MemberContext, TenantContext } from '#server/platform/context.ts';
import { type Collection, defineCollection, refuseAsMissing, type Stored } from '#server/platform/store/collection.ts';
import { entityTypeOf, labelOf, logChange, textOf } from './change-log.ts';
import { clients } from './records.ts';

interface TrashEntry extends TrashItem {
  trashId: string;
  branchId?: string;
}

/** What lies in the module's trash. An item's stamps say who deleted the record, and when. */
export const trashItems = defineCollection<TrashEntry, 'trashId'>({
  name: 'mf-trash',
  module: 'microfinance',
  noun: 'trash item',
  idField: 'trashId',
});

interface TrashRules<Row> {
  /** Needed to delete a record, and to bring it back. */
  permission: Right;
  /** Both may refuse, which undoes the move. */
  beforeTrash?: (context: MemberContext, record: Stored<Row>) => void;
  afterRestore?: (context: MemberContext, record: Stored<Row>) => void;
  /** Removes what went to the trash with the record. */
  afterPurge?: (context: TenantContext, id: string) => void;
}

interface TrashedKind {
  restore: (context: MemberContext, id: string) => void;
  purge: (context: TenantContext, id: string) => void;
}

const kinds = new Map<string, TrashedKind>();

/** Lets a collection's records go to the trash and come back. Answers the function that deletes one. */
export function defineTrashable<Row extends object, Id extends string>(
  collection: Collection<Row, Id>,
  { permission, beforeTrash, afterRestore, afterPurge }: TrashRules<Row>,
) {
  const resourceType = entityTypeOf(collection);

  kinds.set(resourceType, {
    restore(context, id) {
      requirePermission(context, permission);
      // The record has to be back in its collection before getInScope can find it, so the branch
      // check comes after the move and relies on a refusal undoing it.
      collection.restore(context, id);
      const record = getInScope(context, collection, id);
      afterRestore?.(context, record);
      logChange(context, collection, { action: 'restored', before: record, after: record });
    },
    purge(context, id) {
      // Read before the removal, because the change log still needs the record's contents
      // afterwards. If it is no longer in the trash, nothing is logged, and the caller still
      // clears the entry.
      const record = collection.findInTrash(context, id);
      if (!record) return;
      collection.remove(context, id);
      afterPurge?.(context, id);
      logChange(context, collection, { action: 'purged', before: record, after: record });
    },
  });

  return (context: MemberContext, resourceId: string, reason?: string) => {
    requirePermission(context, permission);
    const record = getInScope(context, collection, resourceId);
    beforeTrash?.(context, record);
    collection.trash(context, resourceId);
    const label = [labelOf(collection, record), ownerOf(context, record)].filter(Boolean).join(' · ');
    // The label is stored as text and the branch is copied from the record, so the entry can be
    // shown and checked for scope without loading the record.
    trashItems.insert(context, { resourceType, resourceId, label, reason, branchId: branchOf(record) });
    logChange(context, collection, { action: 'deleted', before: record, after: record, reason });
    return { ok: true };
  };
}

/** Whose it is: nobody knows a client, a loan or a group by its number alone. */
function ownerOf(context: TenantContext, record: object): string | undefined {
  const clientId = textOf(record, 'clientId') ?? '';
  // The client may have been deleted before the record that belongs to it, so the trash is
  // searched too.
  const client = clients.find(context, clientId) ?? clients.findInTrash(context, clientId);
  return textOf(record, 'groupName') ?? clientDisplayName(client);
}

function entryInScope(context: MemberContext, resourceType: string, resourceId: string): TrashEntry {
  const entry = trashItems.findBy(context, { resourceType, resourceId });
  // A missing entry and one in another branch get the same refusal, so the answer does not reveal
  // which it was.
  return entry && isInScope(context.member, entry) ? entry : refuseAsMissing(trashItems.noun);
}

export function restoreFromTrash(context: MemberContext, resourceType: string, resourceId: string): void {
  const { trashId } = entryInScope(context, resourceType, resourceId);
  kinds.get(resourceType)?.restore(context, resourceId);
  // Comes last, so that a refused restore does not reach it.
  trashItems.remove(context, trashId);
}

function purge(context: TenantContext, { trashId, resourceType, resourceId }: TrashEntry): void {
  kinds.get(resourceType)?.purge(context, resourceId);
  trashItems.remove(context, trashId);
}

export function purgeFromTrash(context: MemberContext, resourceType: string, resourceId: string): void {
  purge(context, entryInScope(context, resourceType, resourceId));
}

/**
 * Takes a context without a member, so it checks no branch and goes through the whole company's
 * trash. An entry's age counts from createdAt, the moment of deletion.
 */
export function purgeExpired(context: TenantContext): void {
  for (const entry of trashItems.list(context)) {
    if (trashDaysLeft(entry.createdAt, TRASH_DAYS, now().getTime()) === 0) purge(context, entry);
  }
}
