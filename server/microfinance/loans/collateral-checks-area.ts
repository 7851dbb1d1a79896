/*
 * Keeps the valuations and inspections of pledged items, which can be listed, added and corrected.
 * Every route first passes the item through one scope check, whether its id comes from the query,
 * the body or the stored record. A saved valuation travels further: the newest one is copied to
 * the item, and the total of the loan's items then goes to the loan. An inspection is stored and
 * changes neither.
 */
import * as v from 'valibot';
import { amount, day, longText, optionalLongText, requiredLongText, shortText } from '#contract/field-shapes.ts';
import { lending } from '#contract/microfinance/lending-roles.ts';
import type { Inspection, Revaluation } from '#contract/microfinance/loans/collateral-check-requests.ts';
import { defineArea } from '#server/platform/area.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { serve } from '#server/platform/serve.ts';
import { defineCollection, refuseAsMissing } from '#server/platform/store/collection.ts';
import { changeRecord, createRecord } from '../change-log.ts';
import { isSecurityInScope } from '../files/stored-files.ts';
import { collateral } from '../records.ts';
import { loans } from './loan-records.ts';
import { pledgedValue } from './payout.ts';

/**
 * Indexed by item, since both the list and the search for the latest valuation ask for one item's
 * records.
 */
const revaluations = defineCollection<Revaluation, 'revaluationId'>({
  name: 'mf-collateral-revaluations',
  module: 'microfinance',
  noun: 'revaluation',
  idField: 'revaluationId',
  indexes: ['collateralId'],
});

const inspections = defineCollection<Inspection, 'inspectionId'>({
  name: 'mf-collateral-inspections',
  module: 'microfinance',
  noun: 'inspection',
  idField: 'inspectionId',
  indexes: ['collateralId'],
});

/**
 * Shared by adding and correcting. The item's id is left out, so a correction cannot move a
 * valuation to another item.
 */
const revaluationFields = {
  newValue: v.pipe(amount, v.integer()),
  valuationDate: day,
  valuedByUserId: shortText,
  reason: requiredLongText,
  notes: optionalLongText,
};

/**
 * The estimated value here is an observation: it does not reach the item or its loan, which follow
 * revaluations alone.
 */
const inspectionFields = {
  inspectionDate: day,
  inspectedByUserId: shortText,
  condition: shortText,
  isAccessible: v.boolean(),
  isInOriginalLocation: v.boolean(),
  observations: requiredLongText,
  currentEstimatedValue: v.nullish(amount),
  nextInspectionDate: v.nullish(day),
  recommendations: v.nullish(longText),
};

/**
 * Asked of the four routes that write; the two lists name no right and go by the item's scope.
 */
const permission = lending.right('appraise_loan');
const ofItem = { collateralId: v.string() };
/**
 * A correction must say why. The routes take the reason out of the body, and it goes with the
 * change, not into the record's fields.
 */
const asEdit = { editReason: requiredLongText };

/**
 * An item outside the member's scope is refused as missing, so the answer does not give away that
 * it exists.
 */
function itemInScope(context: MemberContext, collateralId = '') {
  const item = collateral.get(context, collateralId);
  return isSecurityInScope(context, item) ? item : refuseAsMissing(collateral.noun);
}

/** An item is worth what its latest valuation says, so correcting an older one leaves it as it is. */
function applyLatestValuation(context: MemberContext, collateralId: string): void {
  // The list runs from the oldest valuation date to the newest, so the last one counts, whatever
  // order they were entered in.
  const latest = revaluations.list(context, { collateralId }, { orderBy: 'valuationDate' }).at(-1);
  if (!latest) return;
  // The reason is that of the latest valuation, even when a correction to an older one led here.
  const why = { action: 'revalued', reason: latest.reason };
  const { status } = collateral.get(context, collateralId);
  // A first valuation verifies an item that was waiting for it; any other status stays as it was.
  const changes = {
    valuationAmount: latest.newValue,
    valuedAt: latest.valuationDate,
    status: status === 'pending_valuation' ? 'verified' : status,
  };
  // The item is changed first, because the total below is read from the stored items and must
  // include its new value. An item whose loan does not exist yet, as while its application is
  // still open, ends here.
  const loan = loans.find(context, changeRecord(context, collateral, collateralId, changes, why).loanId);
  if (!loan) return;
  const { loanId } = loan;
  // Summed again over all the items of the loan, not adjusted by the difference, so repeating it
  // does no harm.
  loans.update(context, loanId, { collateralValue: pledgedValue(collateral.list(context, { loanId })) });
}

export const collateralChecksArea = defineArea({
  modules: ['microfinance'],
  routes: [
    serve('GET /mf/collateral-revaluations', (context) => {
      const { collateralId } = itemInScope(context, context.query.collateralId);
      return { revaluations: revaluations.list(context, { collateralId }, { orderBy: 'valuationDate' }).toReversed() };
    }),
    serve(
      'POST /mf/collateral-revaluations',
      { permission, body: v.object({ ...revaluationFields, ...ofItem }) },
      (context) => {
        const item = itemInScope(context, context.body.collateralId);
        // The earlier value is taken from the item before the next line overwrites it.
        const saved = createRecord(context, revaluations, { ...context.body, previousValue: pledgedValue([item]) });
        applyLatestValuation(context, item.collateralId);
        return saved;
      },
    ),
    serve(
      'PUT /mf/collateral-revaluations/:revaluationId',
      { permission, body: v.object({ ...revaluationFields, ...asEdit }) },
      (context) => {
        const { editReason, ...changes } = context.body;
        // The item is taken from the stored valuation, so the scope check concerns the item it
        // really belongs to.
        const { revaluationId, collateralId } = revaluations.get(context, context.params.revaluationId);
        itemInScope(context, collateralId);
        const saved = changeRecord(context, revaluations, revaluationId, changes, { reason: editReason });
        // Needed after a correction too: a new date can make another valuation the latest, and a
        // new amount may be the one that counts.
        applyLatestValuation(context, collateralId);
        return saved;
      },
    ),

    serve('GET /mf/collateral-inspections', (context) => {
      const { collateralId } = itemInScope(context, context.query.collateralId);
      return { inspections: inspections.list(context, { collateralId }, { orderBy: 'inspectionDate' }).toReversed() };
    }),
    serve(
      'POST /mf/collateral-inspections',
      { permission, body: v.object({ ...inspectionFields, ...ofItem }) },
      (context) => {
        // Called for its refusal alone; the item itself is not needed.
        itemInScope(context, context.body.collateralId);
        return createRecord(context, inspections, context.body);
      },
    ),
    serve(
      'PUT /mf/collateral-inspections/:inspectionId',
      { permission, body: v.object({ ...inspectionFields, ...asEdit }) },
      (context) => {
        const { editReason, ...changes } = context.body;
        // As with valuations, the stored record tells which item to check, and the check comes
        // before the change.
        const { inspectionId, collateralId } = inspections.get(context, context.params.inspectionId);
        itemInScope(context, collateralId);
        return changeRecord(context, inspections, inspectionId, changes, { reason: editReason });
      },
    ),
  ],
});
