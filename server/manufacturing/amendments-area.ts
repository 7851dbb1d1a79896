import * as v from 'valibot';
import { now } from '#contract/clock.ts';
import { longText } from '#contract/field-shapes.ts';
import { CATALOGUE_TYPES } from '#contract/manufacturing/action.ts';
import { type Amendment, USUAL_REASON_LENGTH } from '#contract/manufacturing/amendment.ts';
import { isCashierAtPlant } from '#contract/manufacturing/factory-roles.ts';
import { defineArea } from '#server/platform/area.ts';
import { holdsModule, isAdmin, requireAdmin } from '#server/platform/company/rights.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { type Refusal, refuse } from '#server/platform/refuse.ts';
import { reply } from '#server/platform/route.ts';
import { serve } from '#server/platform/serve.ts';
import { type ActionRecord, actions } from './action-records.ts';
import { admitWriter, rulesOf } from './action-rules.ts';
import {
  type AmendmentRecord,
  amendments,
  applyAmendment,
  changesOf,
  correctableAction,
  decidedBy,
  effectivePatch,
} from './amendments.ts';
import { detailsShape } from './details-shape.ts';
import { checkDetails, subjectIn } from './record-action.ts';
import { mayAmend, requireRole } from './shared-mode/mode-rights.ts';

const MOST_LISTED = 500;

const amendmentRequest = v.object({
  targetKind: v.picklist(['action', 'production-order']),
  targetId: v.string(),
  changeKind: v.picklist(['edit', 'void']),
  patch: v.optional(detailsShape, {}),
  reason: v.optional(longText, ''),
});

const decisionRequest = v.object({
  amendmentId: v.string(),
  decision: v.picklist(['approve', 'reject', 'cancel']),
  note: v.optional(longText, ''),
});

/** Answered, not thrown, so that the register keeps the failure. */
const notApplied = ({ message, error }: Refusal) => reply(409, { error: 'apply_failed', message, cause: error });

/** Shows only the changes of those details that the member may see on the record itself, or would once they are added. */
function present(context: MemberContext, { patch: _patch, ...amendment }: AmendmentRecord): Amendment[] {
  const views = rulesOf(amendment.targetType).flatMap(({ viewFor }) => viewFor?.(context) ?? []);
  if (views.length === 0) return [amendment];
  const action = actions.find(context, amendment.actionId);
  const added = Object.fromEntries((amendment.changes ?? []).map(({ field, after }) => [field, after]));
  let seen: ActionRecord | undefined = action && { ...action, details: { ...added, ...action.details } };
  for (const view of views) seen &&= view(seen);
  const details = seen?.details;
  return details ? [{ ...amendment, changes: amendment.changes?.filter(({ field }) => field in details) }] : [];
}

/** The menu is changed at once by whoever keeps it. A cashier keeps it only in a hotel. */
function isApplied(context: MemberContext, actionType: string): boolean {
  if (isAdmin(context.member)) return true;
  const keepsMenu = !isCashierAtPlant(context.member) || holdsModule(context, ['hotel']);
  return keepsMenu && CATALOGUE_TYPES.includes(actionType);
}

function fileRequest(context: MemberContext, request: v.InferOutput<typeof amendmentRequest>): AmendmentRecord {
  const { targetKind, targetId, changeKind, reason } = request;
  const action = correctableAction(context, targetKind, targetId);
  const { actionId, actionType } = action;
  admitWriter(context, actionType, action.details);
  requireRole(rulesOf(actionType).every(({ mayCorrect }) => mayCorrect?.(context) ?? true));
  if (!reason) refuse(400, 'reason_required', ['Give a reason.', 'Toa sababu.']);
  if (reason.length < USUAL_REASON_LENGTH)
    refuse(400, 'reason_too_short', ['The reason is too short.', 'Sababu ni fupi mno.']);
  if (amendments.findBy(context, { actionId, status: 'pending' })) {
    refuse(409, 'amendment_pending', [
      'A correction of this record is already waiting.',
      'Marekebisho mengine ya rekodi hii yanasubiri.',
    ]);
  }
  const patch = changeKind === 'edit' ? effectivePatch(action, targetKind, request.patch) : undefined;
  if (patch) {
    const corrected = { ...action.details, ...patch };
    admitWriter(context, actionType, corrected);
    checkDetails(actionType, corrected);
  }

  return amendments.insert(context, {
    targetId,
    actionId,
    targetType: actionType,
    targetLabel: subjectIn(action.details),
    changeKind,
    patch,
    changes: patch && changesOf(action, patch),
    reason,
    mode: isApplied(context, actionType) ? 'direct' : 'approval',
    status: 'pending',
    requestedByUserId: context.userId,
    requestedByRole: context.member.roles[0],
    requestedAt: now().toISOString(),
  });
}

export const amendmentsArea = defineArea({
  modules: ['manufacturing', 'hotel'],
  routes: [
    serve('GET /manufacturing/amendments', (context) => {
      const where = holdsModule(context, ['manufacturing']) ? {} : { targetType: { in: CATALOGUE_TYPES } };
      const canApprove = isAdmin(context.member);
      return {
        amendments: amendments.latest(context, MOST_LISTED, where).flatMap((row) => present(context, row)),
        canRequest: mayAmend(context),
        canApprove,
        approvalRequired: !canApprove,
        selfApprovalAllowed: canApprove,
        reasonMinLength: USUAL_REASON_LENGTH,
      };
    }),

    serve('POST /manufacturing/amendments', { body: amendmentRequest }, (context) => {
      const amendment = fileRequest(context, context.body);
      const { amendmentId } = amendment;
      const applied = amendment.mode === 'direct';
      const refusal = applied && applyAmendment(context, amendment);
      if (!refusal) return { ok: true, applied, amendmentId };
      // Nobody is waiting to decide it, so it must not hold up the next try.
      amendments.update(context, amendmentId, { status: 'rejected', patch: undefined });
      return notApplied(refusal);
    }),

    serve('POST /manufacturing/amendments/decide', { body: decisionRequest }, (context) => {
      const { amendmentId, decision, note } = context.body;
      const amendment = amendments.get(context, amendmentId);
      if (decision !== 'cancel') requireAdmin(context.member);
      else if (amendment.requestedByUserId !== context.userId) {
        refuse(403, 'not_requester', [
          'Only the person who asked can withdraw it.',
          'Ni aliyeomba pekee anayeweza kuondoa ombi.',
        ]);
      }
      if (amendment.status !== 'pending')
        refuse(409, 'amendment_not_pending', ['This has already been decided.', 'Hili limeshaamuliwa.']);
      if (decision === 'approve') {
        const refusal = applyAmendment(context, amendment, note);
        return refusal ? notApplied(refusal) : { ok: true };
      }
      if (decision === 'reject' && !note)
        refuse(400, 'decision_note_required', ['Say why it is rejected.', 'Eleza kwa nini yanakataliwa.']);
      amendments.update(context, amendmentId, {
        ...decidedBy(context, amendment),
        selfApproved: false,
        status: decision === 'reject' ? 'rejected' : 'cancelled',
        decisionNote: note,
        patch: undefined,
      });
      return { ok: true };
    }),
  ],
});
