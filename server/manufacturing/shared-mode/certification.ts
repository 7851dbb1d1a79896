/*
 * Records a verdict on a manufacturing record inside that record's own details. The record is
 * first looked up among the types the caller allows, then the verdict is tested against its
 * present state, stored and audited. Stock and type rules are not touched.
 */
import * as v from 'valibot';
import { now } from '#contract/clock.ts';
import { longText } from '#contract/field-shapes.ts';
import { certificationOf, VERDICTS } from '#contract/manufacturing/shared-mode/certification.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { type ActionRecord, actions } from '../action-records.ts';
import { auditAction } from '../record-action.ts';

export const certifyInput = v.object({
  actionId: v.string(),
  decision: v.picklist(VERDICTS),
  remarks: v.optional(longText, ''),
});

/**
 * A missing record, a voided one and one of another type all get the same 404, so the answer does
 * not tell them apart.
 */
export function liveActionOf(context: MemberContext, actionId: string, types: readonly string[]): ActionRecord {
  const action = actions.find(context, actionId);
  if (action && !action.isVoided && types.includes(action.actionType)) return action;
  return refuse(404, 'action_not_found', ['The record was not found.', 'Rekodi haikupatikana.']);
}

/** Whoever calls this has made sure that the member may certify. An approval is final. */
export function certify(
  context: MemberContext,
  types: readonly string[],
  input: v.InferOutput<typeof certifyInput>,
): void {
  const { actionId, decision, remarks } = input;
  const action = liveActionOf(context, actionId, types);
  // Only 'certified' closes the matter. After any other verdict a new one may be given, and it
  // replaces the earlier status and remarks.
  if (certificationOf(action) === 'certified')
    refuse(409, 'already_certified', ['This is already certified.', 'Hii imeshathibitishwa.']);
  if (decision !== 'certified' && !remarks)
    refuse(400, 'remarks_required', ['A remark is required.', 'Maelezo yanahitajika.']);
  // The existing details are spread first because the update passes details as a whole. The time
  // and the certifier are added for an approval only; otherwise the spread of false adds nothing.
  actions.update(context, actionId, {
    details: {
      ...action.details,
      certificationStatus: decision,
      certificationRemarks: remarks,
      ...(decision === 'certified' && { certifiedAt: now().toISOString(), certifiedByUserId: context.userId }),
    },
  });
  auditAction(context, decision, action);
}
