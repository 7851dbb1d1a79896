/*
 * Turns the amendments register into what screens ask of it: which rules apply to a correction,
 * which records are cancelled, and which have a change waiting. All three are computed from the
 * one `register` resource, so they follow it when it is read again, and give defaults or empty
 * collections while it holds no data.
 */
import { computed } from '@preact/signals';
import type { ManufacturingAction } from '#contract/manufacturing/action.ts';
import { type AmendmentPolicy, USUAL_REASON_LENGTH } from '#contract/manufacturing/amendment.ts';
import type { ProductionOrder } from '#contract/manufacturing/order.ts';
import { companyData } from '#core/session/company-data.ts';

export type Target = ManufacturingAction | ProductionOrder;

export const isAction = (target: Target) => 'actionType' in target;

export const idOf = (target: Target) => (isAction(target) ? target.actionId : target.orderId);

export const register = companyData.resource('GET /manufacturing/amendments', { query: { limit: 500 } });

export const policy = computed((): AmendmentPolicy => {
  const told = register.data ?? {};
  const least = told.reasonMinLength;
  // Silence is read strictly: approval is required and nobody may approve unless told so, though
  // requesting stays open. A told minimum of 0 counts.
  return {
    canRequest: told.canRequest !== false,
    canApprove: told.canApprove === true,
    approvalRequired: told.approvalRequired !== false,
    selfApprovalAllowed: told.selfApprovalAllowed === true,
    reasonMinLength: typeof least === 'number' && least >= 0 ? least : USUAL_REASON_LENGTH,
  };
});

/** A list that includes cancelled records need not say which those are. */
export const cancelledTargets = computed(() => {
  const cancelled = register.data?.amendments?.filter(
    ({ changeKind, status, applyError }) => changeKind === 'void' && status === 'applied' && !applyError,
  );
  return new Set(cancelled?.map(({ targetId }) => targetId));
});

export const pendingByTarget = computed(() => {
  const pending = register.data?.amendments?.filter(({ status }) => status === 'pending');
  // With several pending amendments for one target, the last in the list wins.
  return new Map(pending?.map((amendment) => [amendment.targetId, amendment]));
});
