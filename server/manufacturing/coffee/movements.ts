/*
 * Follows coffee goods from one location to another through request, approval, dispatch and
 * receipt. A movement has no row of its own: its state is worked out from the action records that
 * share a movement ID, with the last one deciding the status. movementRegister turns those records
 * into what the screen shows. Decisions are written by decideMovement, while requests and
 * weighings pass through the rules registered at the end. Every later step first goes through
 * movementAt, which checks the status, copies the goods from the request and supplies the weight
 * that the next weighing is compared with.
 */
import * as v from 'valibot';
import { longText } from '#contract/field-shapes.ts';
import { detailNumber, type Details, detailText, plainNumber } from '#contract/manufacturing/action.ts';
import { batchOf, isFlowOn, MOVEMENT_TYPES } from '#contract/manufacturing/coffee/chain.ts';
import {
  type Movement,
  MOVEMENT_DECISIONS,
  type MovementStatus,
  type TrailStep,
  USUAL_TOLERANCE_PCT,
} from '#contract/manufacturing/coffee/movement.ts';
import { COFFEE_RULES, PERMISSION } from '#contract/manufacturing/coffee/roles.ts';
import { rateOf } from '#contract/manufacturing/coffee/settings.ts';
import { stageNamed } from '#contract/manufacturing/coffee/stock.ts';
import { legNetKg, twoPlaces } from '#contract/manufacturing/coffee/weight-chain.ts';
import { roundMoney } from '#contract/money.ts';
import { percentOf } from '#contract/numbers.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { nextNumber } from '#server/platform/store/counters.ts';
import { newId } from '#server/platform/store/ids.ts';
import { type ActionRecord, liveActions } from '../action-records.ts';
import { defineActionRules } from '../action-rules.ts';
import { recordAction } from '../record-action.ts';
import { nonNegative, requireRole } from '../shared-mode/mode-rights.ts';
import { coffeeAccess, coffeeSettings, mayRecord, requireInScope, requireSite } from './coffee-rights.ts';

const ID = 'Movement ID';
const VALUE = 'Value (TZS)';

/** What every later step repeats of the request, so that each record can be read alone. */
const GOODS_KEYS = ['Movement ref', 'Stage', 'Grade', 'Crop type', 'Batch', 'From location ID', 'To location ID'];

/**
 * 'coffee-movement-dispatch' becomes 'dispatch'. These short kinds are the keys of SUMMARIES and
 * what movementOf searches by.
 */
const kindOf = ({ actionType }: ActionRecord) => actionType.replace('coffee-movement-', '');

/**
 * Holds both step kinds and decisions. An approval record is looked up by its decision, so there
 * is no 'approval' key; a word not listed here is shown as its bare kind.
 */
const SUMMARIES: Partial<Record<string, string>> = {
  request: 'Requested',
  approved: 'Approved',
  returned: 'Returned to the requester',
  rejected: 'Rejected',
  cancelled: 'Withdrawn',
  dispatch: 'Weighed out',
  receipt: 'Weighed in',
};

/** A movement is its records: the request, and each step since. */
function stepsByMovement(context: MemberContext): Map<string, ActionRecord[]> {
  // Grouping keeps the order in which the records are listed. The code below takes the first of a
  // group as the request and the last as the present state, so the records have to come oldest
  // first.
  return Map.groupBy(liveActions(context, ...MOVEMENT_TYPES), ({ details }) => detailText(details, ID));
}

function statusOf(steps: readonly ActionRecord[]): MovementStatus {
  const last = steps.at(-1);
  if (last?.actionType === 'coffee-movement-receipt') return 'received';
  if (last?.actionType === 'coffee-movement-dispatch') return 'dispatched';
  // A request that carries 'approved', because approval is switched off, counts as approved at
  // once. One without a decision is still waiting.
  return MOVEMENT_DECISIONS.find((decision) => decision === last?.details['_decision']) ?? 'pending_approval';
}

/**
 * Weighings carry 'Net kg', requests and approvals carry 'Kg'. A rejection or return has neither.
 */
const weightOf = (details: Details = {}) => plainNumber(details['Net kg'] ?? details.Kg) ?? null;

/**
 * For a member who may not see prices the value is 0, so a zero here doesn't mean that the goods
 * are worthless.
 */
function trailStep(step: ActionRecord, seesPrices: boolean): TrailStep {
  const { details, actorUserId, createdAt } = step;
  const kind = kindOf(step);
  return {
    kind,
    summary: SUMMARIES[kind === 'approval' ? detailText(details, '_decision') : kind] ?? kind,
    actorUserId,
    at: createdAt,
    netKg: weightOf(details),
    bags: detailNumber(details, 'Bag count'),
    valueTzs: seesPrices ? detailNumber(details, VALUE) : 0,
    remarks: detailText(details, 'Remarks', 'Reason'),
  };
}

function movementOf(request: ActionRecord, steps: ActionRecord[], seesPrices: boolean): Movement {
  const text = (key: string) => detailText(request.details, key);
  const step = (kind: string) => steps.find((other) => kindOf(other) === kind);
  const receipt = step('receipt')?.details ?? {};
  const dispatchedKg = weightOf(step('dispatch')?.details);
  const varianceKg = plainNumber(receipt['Variance kg']) ?? null;
  // With 1,000 kg sent and 985 kg received, the variance is -15 kg, or -1.5 percent. The flag
  // below ignores the sign, so a surplus counts as much as a loss, and it tests the percentage
  // before rounding.
  const variancePct = percentOf(varianceKg ?? 0, dispatchedKg ?? 0);
  return {
    movementId: text(ID),
    movementRef: text('Movement ref'),
    status: statusOf(steps),
    requestedByUserId: request.actorUserId,
    // Where no approval is needed, the request itself holds the decision, and nobody took it.
    approvedByUserId: steps.find(({ details }, index) => index > 0 && details['_decision'] === 'approved')?.actorUserId,
    requestedAt: request.createdAt,
    requestedKg: detailNumber(request.details, 'Kg'),
    dispatchedKg,
    receivedKg: weightOf(receipt),
    varianceKg,
    variancePct: twoPlaces(variancePct),
    varianceValueTzs: (seesPrices ? plainNumber(receipt['Variance value (TZS)']) : null) ?? null,
    varianceFlagged: Math.abs(variancePct) > USUAL_TOLERANCE_PCT,
    stageLabel: stageNamed(text('Stage'))?.en ?? text('Stage'),
    grade: text('Grade'),
    cropType: text('Crop type'),
    batch: batchOf(request.details),
    fromLocationId: text('From location ID'),
    fromLocationName: text('From location'),
    toLocationId: text('To location ID'),
    toLocationName: text('To location'),
    trail: steps.map((other) => trailStep(other, seesPrices)),
  };
}

/**
 * Only an explicit false switches approval off; a setting that was never made still requires it.
 */
const needsApproval = (context: MemberContext) => coffeeSettings(context).movementApprovalRequired !== false;

export function movementRegister(context: MemberContext) {
  const { isSuspended, seesPrices, holds, worksAt } = coffeeAccess(context);
  const all = [...stepsByMovement(context).values()].flatMap((steps) =>
    steps[0] ? movementOf(steps[0], steps, seesPrices) : [],
  );
  // A movement is listed for members at either end, the latest request first. A suspended member
  // gets an empty list.
  return {
    movements: all
      .filter((one) => !isSuspended && (worksAt(one.fromLocationId) || worksAt(one.toLocationId)))
      .toReversed(),
    can: {
      approve: holds(PERMISSION.approve),
      dispatch: mayRecord(context, 'coffee-movement-dispatch'),
      receive: mayRecord(context, 'coffee-movement-receipt'),
    },
    policy: { approvalRequired: needsApproval(context), varianceTolerancePct: USUAL_TOLERANCE_PCT },
  };
}

/** The movement's request and its latest step, if it stands where the next step can follow. */
function movementAt(context: MemberContext, movementId: string, statuses: MovementStatus[]) {
  const steps = stepsByMovement(context).get(movementId) ?? [];
  const [request, latest] = [steps[0], steps.at(-1)];
  if (!request || !latest) refuse(404, 'movement_not_found', ['Movement not found.', 'Uhamishaji haukupatikana.']);
  // This also stops a step from being entered twice: after one dispatch the status is
  // 'dispatched', so a second dispatch is refused.
  if (!statuses.includes(statusOf(steps)))
    refuse(409, 'invalid_status', ['This movement has already moved on.', 'Uhamishaji huu umeshasonga mbele.']);
  // Taken from the request and not from the latest step, so each record of a movement describes
  // the same goods and the same two sites.
  const goods: Details = Object.fromEntries(GOODS_KEYS.map((key) => [key, request.details[key]]));
  // Before dispatch this is the approved weight, or the requested one where no approval is needed.
  // Before receipt it is the weight that was sent.
  return { request, goods, latestKg: weightOf(latest.details) ?? 0 };
}

function valueOf(context: MemberContext, goods: Details, kg: number): number {
  // A negative weight gives a negative value, which the receipt uses for a loss: 10 kg short at
  // 5,000 a kilo is -50,000.
  return roundMoney(kg * rateOf(coffeeSettings(context), stageNamed(detailText(goods, 'Stage'))?.commodity ?? ''));
}

/** The highest among the member's approving roles. One without a ceiling lifts the others'. */
function ceilingOf(context: MemberContext): number {
  const { custom } = coffeeAccess(context);
  // A member's custom limit replaces the limits by role. Zero or no limit means no ceiling.
  if (custom) return custom.approvalLimitKg || Infinity;
  const limits = coffeeSettings(context).movementApprovalLimitsKg ?? {};
  const held = context.member.roles.filter((role) => COFFEE_RULES.fullAccess.includes(role));
  // Limits of 500 and 2,000 kg give 2,000. Holding none of these roles also gives no ceiling,
  // because the right to approve is tested separately, in decideMovement.
  return held.length > 0 ? Math.max(...held.map((role) => limits[role] ?? Infinity)) : Infinity;
}

/**
 * An approvedKg of 0, or none, stands for the full requested weight.
 */
export const decisionInput = v.object({
  movementId: v.string(),
  decision: v.picklist(MOVEMENT_DECISIONS),
  remarks: v.optional(longText, ''),
  approvedKg: v.optional(nonNegative, 0),
});

export function decideMovement(context: MemberContext, input: v.InferOutput<typeof decisionInput>): void {
  const { movementId, decision, remarks } = input;
  const access = coffeeAccess(context);
  const isWithdrawal = decision === 'cancelled';
  requireInScope(isFlowOn(coffeeSettings(context), 'coffee-movement-approval'));
  // A returned movement can only be withdrawn; the other decisions need one that is still pending.
  const { request, goods } = movementAt(
    context,
    movementId,
    isWithdrawal ? ['pending_approval', 'returned'] : ['pending_approval'],
  );
  // Withdrawing belongs to the requester alone and needs no approval right. Any other decision
  // needs that right and, below, access to the sending site.
  requireRole(
    isWithdrawal ? request.actorUserId === context.userId && !access.isSuspended : access.holds(PERMISSION.approve),
  );
  if (!isWithdrawal) requireSite(access, detailText(goods, 'From location ID'));
  const requested = detailNumber(request.details, 'Kg');
  // Stays undefined for anything but an approval, which is why the next check asks for a remark on
  // every other decision, withdrawals included.
  const kg = decision === 'approved' ? input.approvedKg || requested : undefined;
  if (!kg && !remarks) refuse(400, 'remarks_required', ['A remark is required.', 'Maelezo yanahitajika.']);
  if (kg && kg > requested)
    refuse(400, 'above_requested', ['That is more than was asked for.', 'Ni zaidi ya kilichoombwa.']);
  if (kg && kg > ceilingOf(context))
    refuse(403, 'approval_limit_exceeded', [
      `You may approve ${ceilingOf(context).toLocaleString('en-US')} kg at most.`,
      `Unaweza kuidhinisha kilo ${ceilingOf(context).toLocaleString('en-US')} au chini.`,
    ]);
  // If 800 kg were requested and 600 approved, the Kg stored here is 600, and the dispatch is then
  // measured against 600.
  recordAction(context, 'coffee-movement-approval', {
    ...goods,
    [ID]: movementId,
    _decision: decision,
    ...(kg && { Kg: kg }),
    Remarks: remarks,
  });
}

// Refuses every entry, because the checks on status, ceiling and remarks are made in
// decideMovement.
defineActionRules('coffee-movement-approval', {
  admit: () =>
    refuse(400, 'decision_path_required', [
      'A movement is decided on its own screen.',
      'Uhamishaji huamuliwa kwenye skrini yake.',
    ]),
});

defineActionRules('coffee-movement-request', {
  admit: (context, details) => {
    // Either end may ask: the sender to push goods out, or the receiver to call for them.
    const { worksAt } = coffeeAccess(context);
    requireRole(worksAt(detailText(details, 'From location ID')) || worksAt(detailText(details, 'To location ID')));
  },
  check(details) {
    if (details['From location ID'] === details['To location ID'])
      refuse(400, 'same_location', [
        'From and To locations must be different.',
        'Maeneo ya Kutoka na Kwenda lazima yawe tofauti.',
      ]);
    if (!stageNamed(detailText(details, 'Stage')))
      refuse(400, 'invalid_stage', ['The stage is not known.', 'Hatua haijulikani.']);
  },
  // With approval off, the decision is written on the request itself, so dispatch can follow
  // directly, with the requested weight as its limit.
  complete: (context, details) => ({
    [ID]: newId('movement'),
    'Movement ref': nextNumber(context, 'MV-'),
    [VALUE]: valueOf(context, details, detailNumber(details, 'Kg')),
    ...(!needsApproval(context) && { _decision: 'approved' }),
  }),
});

/**
 * Shared by both weighings, which differ in the status they follow and the site that must do the
 * weighing. The value is worked out again from the weight on the scale.
 */
function weighLeg(context: MemberContext, details: Details, from: MovementStatus, siteKey: string) {
  const { goods, latestKg } = movementAt(context, detailText(details, ID), [from]);
  requireSite(coffeeAccess(context), detailText(goods, siteKey));
  const kg = legNetKg(details);
  if (kg <= 0) refuse(400, 'weight_required', ['Weigh the goods.', 'Pima mzigo.']);
  return { kg, latestKg, weighed: { ...goods, 'Net kg': kg, [VALUE]: valueOf(context, goods, kg) } };
}

defineActionRules('coffee-movement-dispatch', {
  complete(context, details) {
    // Only loading too much is refused. A lighter load gives a negative percentage and passes, and
    // the receipt is then compared with what was really loaded.
    const { kg, latestKg, weighed } = weighLeg(context, details, 'approved', 'From location ID');
    // Otherwise a ceiling could be passed by asking for less than is loaded.
    if (percentOf(kg - latestKg, latestKg) > USUAL_TOLERANCE_PCT) {
      const approved = latestKg.toLocaleString('en-US');
      refuse(409, 'above_approved', [`Only ${approved} kg were approved.`, `Kilo ${approved} tu ziliidhinishwa.`]);
    }
    return weighed;
  },
});

defineActionRules('coffee-movement-receipt', {
  complete(context, details) {
    // A receipt is not refused for its variance, however large: the difference is recorded, and
    // movementOf flags it when it is beyond the tolerance.
    const { kg, latestKg, weighed } = weighLeg(context, details, 'dispatched', 'To location ID');
    const variance = twoPlaces(kg - latestKg);
    return { ...weighed, 'Variance kg': variance, 'Variance value (TZS)': valueOf(context, weighed, variance) };
  },
});
