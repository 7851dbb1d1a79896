import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { longText } from '#contract/field-shapes.ts';
import type { AuditEntry } from '#contract/microfinance/office/office-records.ts';
import { recordName } from '#contract/microfinance/office/record-name.ts';
import { recordAudit } from '#server/platform/audit.ts';
import { branchOf } from '#server/platform/company/branch-scope.ts';
import { members } from '#server/platform/company/members.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { type Changes, type Collection, defineCollection, type Draft } from '#server/platform/store/collection.ts';
import { applications, clients, collateral, guarantors } from './records.ts';

interface LoggedChange extends AuditEntry {
  entityId: string;
  /** The client whose history it is part of. */
  clientId?: string;
  branchId?: string;
}

export const changeLog = defineCollection<LoggedChange, 'auditId'>({
  name: 'mf-audit-logs',
  module: 'microfinance',
  noun: 'change',
  idField: 'auditId',
  indexes: ['entityId', 'clientId'],
});

export const givenReason = v.pipe(
  longText,
  v.minLength(3, inBoth(['Give a reason of at least 3 characters.', 'Toa sababu yenye angalau herufi 3.'])),
);

type Kind = Pick<Collection<object, string>, 'noun' | 'idField'>;

interface Change {
  action: string;
  /** The record as it was; absent for a new one. */
  before?: object;
  after: object;
  reason?: string | undefined;
}

/** Stamps, and a loan's working figures, which would bury what a person changed. */
const UNLOGGED = new Set([
  'tenantId',
  'createdAt',
  'createdByUserId',
  'updatedAt',
  'terms',
  'agreedTerms',
  'events',
  'lines',
  'transfers',
  'bookedBranchId',
]);

function differences({ before = {}, after }: Change) {
  const [was, is] = [new Map(Object.entries(before)), new Map(Object.entries(after))];
  const fields = [...new Set([...was.keys(), ...is.keys()])].filter(
    (field) => !UNLOGGED.has(field) && JSON.stringify(was.get(field) ?? '') !== JSON.stringify(is.get(field) ?? ''),
  );
  const valuesIn = (record: Map<string, unknown>) =>
    JSON.stringify(Object.fromEntries(fields.map((field) => [field, record.get(field) ?? null])));
  return { fields, previousValues: valuesIn(was), newValues: valuesIn(is) };
}

export function textOf(record: object, field: string): string | undefined {
  const value: unknown = Reflect.get(record, field);
  return typeof value === 'string' ? value : undefined;
}

export function entityTypeOf({ noun }: Kind): string {
  return noun.replaceAll(' ', '_');
}

export const labelOf = (kind: Kind, record: object) => recordName(entityTypeOf(kind), record);

const HOLDERS = [clients, applications, guarantors, collateral];
const HOLDER_IDS = ['clientId', 'applicationId', 'collateralId', 'entityId'];

/** A guarantor, a security or a file has no branch of its own, and takes that of the client or application it hangs on. */
function branchOfRecord(context: TenantContext, record: object): string | undefined {
  const own = branchOf(record);
  if (own) return own;
  const ids = HOLDER_IDS.map((field) => textOf(record, field));
  const [holder] = ids.flatMap((id) => HOLDERS.flatMap((holders) => holders.find(context, id) ?? []));
  return holder && branchOfRecord(context, holder);
}

/** Keeps who changed what and why, with the values before and after, and tells the company's activity feed. */
export function logChange(context: TenantContext, kind: Kind, change: Change): void {
  const { action, before, after, reason } = change;
  // A check of collateral is known by what was checked.
  const checked = collateral.find(context, textOf(after, 'collateralId'));
  const label = checked?.description ?? labelOf(kind, { ...before, ...after });
  const { fields, previousValues, newValues } = differences(change);
  const member = members.find(context, context.userId);
  const entry = { entityType: entityTypeOf(kind), entityId: textOf(after, kind.idField) ?? '', action };
  changeLog.insert(context, {
    ...entry,
    clientId: textOf(after, 'clientId'),
    userId: context.userId ?? 'system',
    userName: member?.fullName,
    entityLabel: label,
    branchId: branchOfRecord(context, after),
    userRole: member?.roles[0],
    reason,
    previousValues: before && previousValues,
    newValues,
  });
  recordAudit(context, { ...entry, summary: label, changedFields: before && fields });
}

export function createRecord<Row extends object, Id extends string>(
  context: TenantContext,
  collection: Collection<Row, Id>,
  draft: Draft<Row, Id>,
) {
  const after = collection.insert(context, draft);
  logChange(context, collection, { action: 'created', after });
  return after;
}

/** Merges the changes and logs them. The caller has checked that the record is in the member's scope. */
export function changeRecord<Row extends object, Id extends string>(
  context: TenantContext,
  collection: Collection<Row, Id>,
  id: string,
  changes: NoInfer<Changes<Row>>,
  { action = 'updated', reason }: { action?: string; reason?: string | undefined } = {},
) {
  const before = collection.get(context, id);
  const after = collection.update(context, id, changes);
  logChange(context, collection, { action, before, after, reason });
  return after;
}
