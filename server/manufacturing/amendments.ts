import { isDeepStrictEqual } from 'node:util';
import { now } from '#contract/clock.ts';
import { type Details, isLockedType } from '#contract/manufacturing/action.ts';
import type { Amendment, FieldChange, TargetKind } from '#contract/manufacturing/amendment.ts';
import { ORDER_DETAIL_KEYS } from '#contract/manufacturing/order.ts';
import { twinsOf } from '#contract/manufacturing/trade-lines.ts';
import { isWorkedOut } from '#contract/manufacturing/worked-out.ts';
import type { MemberContext, TenantContext } from '#server/platform/context.ts';
import { type Refusal, refuse } from '#server/platform/refuse.ts';
import { attempt } from '#server/platform/scheduler.ts';
import { defineCollection } from '#server/platform/store/collection.ts';
import { type ActionRecord, actions } from './action-records.ts';
import { orders } from './factory/order-records.ts';
import { correctAction, recordAction, voidAction } from './record-action.ts';

const LONGEST_SHOWN_VALUE = 500;

export interface AmendmentRecord extends Amendment {
  /** The record that it changes: for an order, the one that raised it. */
  actionId: string;
  /** By the keys of that record's details. */
  patch?: Details;
}

export const amendments = defineCollection<AmendmentRecord, 'amendmentId'>({
  name: 'manufacturing-amendments',
  module: 'manufacturing',
  noun: 'amendment',
  idField: 'amendmentId',
  indexes: ['actionId'],
});

export function correctableAction(context: TenantContext, kind: TargetKind, id: string): ActionRecord {
  const action = actions.find(context, kind === 'action' ? id : orders.find(context, id)?.actionId);
  if (!action || action.isVoided)
    refuse(404, 'target_not_found', ['The record was not found.', 'Rekodi haikupatikana.']);
  if (isLockedType(action.actionType))
    refuse(409, 'immutable_record', ['This record cannot be corrected.', 'Rekodi hii haiwezi kurekebishwa.']);
  return action;
}

function orderDetailKey(field: string): string {
  const entry = Object.entries(ORDER_DETAIL_KEYS).find(([name]) => name === field);
  return (
    entry?.[1] ??
    refuse(400, 'field_not_editable', [`${field} cannot be corrected.`, `Sehemu ya “${field}” haiwezi kurekebishwa.`])
  );
}

/** What a patch really changes of the record's details. */
export function effectivePatch(action: ActionRecord, kind: TargetKind, sent: Details): Details {
  const entries = Object.entries(sent).flatMap(([field, value]) => {
    if (kind === 'production-order') return [[orderDetailKey(field), value] as const];
    if (isWorkedOut(action.actionType, field))
      refuse(400, 'field_not_editable', [
        `${field} cannot be corrected.`,
        `Sehemu ya “${field}” haiwezi kurekebishwa.`,
      ]);
    return twinsOf(action.actionType, field)
      .filter((key) => key === field || key in action.details)
      .map((key) => [key, value] as const);
  });
  // An order may have been updated since the record that raised it, so that record cannot tell what is a change.
  const changed = entries.filter(
    ([key, value]) => kind !== 'action' || !isDeepStrictEqual(action.details[key] ?? '', value),
  );
  if (changed.length === 0) refuse(400, 'no_changes', ['Nothing was changed.', 'Hakuna kilichobadilika.']);
  return Object.fromEntries(changed);
}

/** A picture would otherwise travel twice with every read of the register. */
const shown = (value: unknown) =>
  typeof value === 'string' && value.length > LONGEST_SHOWN_VALUE ? `${value.slice(0, 40)}…` : value;

export function changesOf({ details }: ActionRecord, patch: Details): FieldChange[] {
  return Object.entries(patch).map(([field, after]) => ({ field, before: shown(details[field]), after: shown(after) }));
}

export function decidedBy({ userId }: MemberContext, { requestedByUserId }: Amendment) {
  return { decidedByUserId: userId, decidedAt: now().toISOString(), selfApproved: requestedByUserId === userId };
}

/** A refusal changes nothing but the amendment's `applyError`. */
export function applyAmendment(context: MemberContext, amendment: AmendmentRecord, note = ''): Refusal | undefined {
  const { amendmentId, actionId, patch, reason, targetLabel } = amendment;
  const refusal = attempt(context, () => {
    const action = correctableAction(context, 'action', actionId);
    if (patch) correctAction(context, action, patch);
    else voidAction(context, action);
    recordAction(context, 'record-amendment', { Item: targetLabel, Change: patch ? 'Edit' : 'Cancel', Reason: reason });
    amendments.update(context, amendmentId, {
      ...decidedBy(context, amendment),
      status: 'applied',
      decisionNote: note,
      applyError: undefined,
      patch: undefined,
    });
  });
  if (refusal) amendments.update(context, amendmentId, { applyError: refusal.message });
  return refusal;
}
