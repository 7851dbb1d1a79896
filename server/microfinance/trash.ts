import type { Right } from '#contract/auth/permissions.ts';
import { branchOf, getInScope } from '#server/platform/company/branch-scope.ts';
import { requirePermission } from '#server/platform/company/rights.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { type Collection, defineCollection, refuseAsMissing, type Stored } from '#server/platform/store/collection.ts';
import { entityTypeOf, labelOf, logChange } from './change-log.ts';

interface TrashItem {
  trashId: string;
  resourceType: string;
  resourceId: string;
  label?: string;
  reason?: string;
  branchId?: string;
}

/** What lies in the module's trash. An item's stamps say who deleted the record, and when. */
const trashItems = defineCollection<TrashItem, 'trashId'>({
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
}

const restorers = new Map<string, (context: MemberContext, id: string) => void>();

/** Lets a collection's records go to the trash and come back. Answers the function that deletes one. */
export function defineTrashable<Row extends object, Id extends string>(
  collection: Collection<Row, Id>,
  { permission, beforeTrash, afterRestore }: TrashRules<Row>,
) {
  const resourceType = entityTypeOf(collection);

  restorers.set(resourceType, (context, id) => {
    requirePermission(context, permission);
    collection.restore(context, id);
    const record = getInScope(context, collection, id);
    afterRestore?.(context, record);
    logChange(context, collection, { action: 'restored', before: record, after: record });
  });

  return (context: MemberContext, resourceId: string, reason?: string) => {
    requirePermission(context, permission);
    const record = getInScope(context, collection, resourceId);
    beforeTrash?.(context, record);
    collection.trash(context, resourceId);
    const label = labelOf(collection, record);
    trashItems.insert(context, { resourceType, resourceId, label, reason, branchId: branchOf(record) });
    logChange(context, collection, { action: 'deleted', before: record, after: record, reason });
    return { ok: true };
  };
}

export function restoreFromTrash(context: MemberContext, resourceType: string, resourceId: string): void {
  const item = trashItems.findBy(context, { resourceType, resourceId });
  const restore = restorers.get(resourceType);
  if (!item || !restore) refuseAsMissing(trashItems.noun);
  restore(context, resourceId);
  trashItems.remove(context, item.trashId);
}
