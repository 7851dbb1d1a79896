import type { ManufacturingAction } from '#contract/manufacturing/action.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { defineCollection } from '#server/platform/store/collection.ts';

export interface ActionRecord extends ManufacturingAction {
  isVoided: boolean;
  /** Whose books it went into. Only sales and expenses are kept from other branches: a plant's places are its own locations. */
  branchId: string;
  /** The ids of its accounting documents, by the part that each plays. */
  documentIds?: Record<string, string>;
  /** Those of them that were booked unpaid. Their payments are Accounting's. */
  owedIds?: string[];
}

export const actions = defineCollection<ActionRecord, 'actionId'>({
  name: 'manufacturing-actions',
  module: 'manufacturing',
  noun: 'action',
  idField: 'actionId',
  indexes: ['actionType'],
});

/** The records of these types that have not been cancelled, oldest first. */
export function liveActions(context: TenantContext, ...types: string[]): ActionRecord[] {
  return actions.list(context, { actionType: { in: types }, isVoided: false });
}
