/*
 * Creates, corrects and voids manufacturing records, leaving an audit entry for each change. What
 * differs by type comes from the rules found under the record's actionType: check and complete
 * prepare the details, apply or reverse carries out the effects, and settle closes a correction or
 * a void. Both of those must pass requireBooksOf first, and do their writing inside
 * withStockTakenBack.
 */
import { now } from '#contract/clock.ts';
import { type Details, detailText, subjectOf } from '#contract/manufacturing/action.ts';
import { ORDER_KEY } from '#contract/manufacturing/order.ts';
import { inWords } from '#contract/wording.ts';
import { recordAudit } from '#server/platform/audit.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { movementsOf, voidDocuments, withStockTakenBack } from './action-books.ts';
import { type ActionRecord, actions } from './action-records.ts';
import { type CorrectedRecord, rulesOf } from './action-rules.ts';
import { requireBooksOf } from './branch-books.ts';

export function checkDetails(actionType: string, details: Details): void {
  for (const { check } of rulesOf(actionType)) check?.(details);
}

/** Empty for a record that names neither a thing, a person nor an order. */
export const subjectIn = (details: Details) => subjectOf({ details }) || detailText(details, ORDER_KEY);

/**
 * The checks see the details as given, before any rule fills them in. Each complete then receives
 * what earlier rules have added, and the later one wins on a shared key, so the order of the rules
 * matters. Only a correction passes before.
 */
function described(context: MemberContext, actionType: string, given: Details, before?: CorrectedRecord) {
  checkDetails(actionType, given);
  let details = given;
  for (const { complete } of rulesOf(actionType)) details = { ...details, ...complete?.(context, details, before) };
  // A type 'stock-receive' is worded from 'stock receive', and the subject follows after a colon.
  // The filter drops an empty subject, which would otherwise leave the colon dangling.
  return {
    details,
    summary: [inWords(actionType.replaceAll('-', ' ')), subjectIn(details)].filter(Boolean).join(': '),
  };
}

export function auditAction(
  context: MemberContext,
  action: string,
  { actionId, actionType, details }: ActionRecord,
): void {
  const summary = subjectIn(details);
  recordAudit(context, { entityType: 'manufacturing_action', kind: actionType, entityId: actionId, action, summary });
}

/** Stores a record and carries out its type's rules. Whoever calls this has admitted the member. */
export function recordAction(context: MemberContext, actionType: string, details: Details): ActionRecord {
  const action = actions.insert(context, {
    actionType,
    ...described(context, actionType, details),
    actorUserId: context.userId,
    branchId: context.homeBranchId,
    isVoided: false,
  });
  // The rules run after the insert because they are handed the stored record with its actionId.
  // The last line reads it again, so the caller also gets whatever a rule wrote to it.
  for (const { apply } of rulesOf(actionType)) apply?.(context, action);
  auditAction(context, 'created', action);
  return actions.get(context, action.actionId);
}

/** Goods are corrected where the record first moved them, whichever shop is chosen by now. */
function whereRecorded(context: MemberContext, action: ActionRecord): MemberContext {
  // The Set keeps one entry per warehouse. Movements in A and A give A; movements in A and B leave
  // B in others, so no single warehouse is set. A record without movements also ends with
  // undefined.
  const [first, ...others] = new Set(movementsOf(context, action).map(({ warehouseId }) => warehouseId));
  return { ...context, activeWarehouseId: others.length > 0 ? undefined : first };
}

/**
 * Must follow withStockTakenBack: the record is read afresh so that the rules settle its final
 * state.
 */
function settle(context: MemberContext, actionId: string): void {
  const action = actions.get(context, actionId);
  for (const rules of rulesOf(action.actionType)) rules.settle?.(context, action);
}

/** Changes some details, and restates the record's money and stock. */
export function correctAction(member: MemberContext, record: ActionRecord, patch: Details): void {
  requireBooksOf(member, record);
  const context = whereRecorded(member, record);
  const { actionId, actionType, details } = record;
  // Movements are read before the stock is taken back, so the rules can compare with what the
  // record had moved.
  const before = { ...record, moved: movementsOf(context, record) };
  withStockTakenBack(context, before, () => {
    // The patch lies over the stored details, so the checks judge the whole record and a key left
    // out keeps its value.
    const action = actions.update(context, actionId, described(context, actionType, { ...details, ...patch }, before));
    for (const { apply } of rulesOf(actionType)) apply?.(context, action, before, patch);
    auditAction(context, 'updated', action);
  });
  settle(context, actionId);
}

export function voidAction(context: MemberContext, before: ActionRecord): void {
  requireBooksOf(context, before);
  withStockTakenBack(context, before, () => {
    voidDocuments(context, before);
    // Marked before reverse runs, so the rules receive a record whose isVoided is already true.
    const action = actions.update(context, before.actionId, { isVoided: true, voidedAt: now().toISOString() });
    for (const { reverse } of rulesOf(action.actionType)) reverse?.(context, action);
    auditAction(context, 'voided', action);
  });
  settle(context, before.actionId);
}
