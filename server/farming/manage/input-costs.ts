import { methodNamed } from '#contract/accounting/payment-source.ts';
import { inBoth } from '#contract/both-languages.ts';
import { now } from '#contract/clock.ts';
import { MINUTE_MS } from '#contract/durations.ts';
import { activityCost } from '#contract/farming/manage/roll-ups.ts';
import { ACCOUNT } from '#contract/ledger/account-codes.ts';
import { sumBy, toAmount, toMinorUnits } from '#contract/money.ts';
import { cashAccountFor } from '#server/accounting/documents/document-postings.ts';
import { credit, debit, postEntry } from '#server/ledger/posting.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { defineCompanyValue } from '#server/platform/store/company-value.ts';
import type { MovementRecord } from '#server/stock/stock-records.ts';
import { farmBlobOf } from './farm-copy.ts';

/** The farm's records follow within seconds. What they never explain is a cost of its own. */
const LONGEST_WAIT_MS = 10 * MINUTE_MS;

interface InputUsed {
  item: string;
  qty: number;
  unit?: string | undefined;
  plotId?: string | undefined;
  activityId?: string | undefined;
  date?: string | undefined;
}

interface IssuedInput extends InputUsed {
  movementId: string;
  itemName: string;
  branchId: string;
  value: number;
  at: number;
}

/** Inputs of activities that are not in the farm's records yet: those are sent only when the member pauses. */
const awaited = defineCompanyValue<{ inputs: IssuedInput[] }>(
  'farming-awaited-inputs',
  { inputs: [] },
  { module: 'contract_farming', inBackups: false },
);

/**
 * The paid expense of the activity covers its input too, as though that had been bought for the job. What came from
 * the stock was not, so its cost is taken back: of 210,000 with 150,000 of stock, 60,000 left the till. Answers
 * whether the activity is known.
 */
function takeBack(context: TenantContext, used: IssuedInput): boolean {
  const activity = farmBlobOf(context).activities.findLast(
    ({ id, input, qty, quantity, unitQty, unit = '', plotId = '' }) =>
      used.activityId
        ? id === used.activityId
        : input?.trim() === used.item &&
          toAmount(qty ?? quantity) === used.qty &&
          (unitQty || unit) === (used.unit ?? '') &&
          plotId === (used.plotId ?? ''),
  );
  if (!activity) return false;
  const counted = toMinorUnits(Math.min(used.value, activityCost(activity)));
  postEntry(context, {
    date: used.date,
    narration: inBoth([
      `${used.itemName}: from stock, so not paid for again`,
      `${used.itemName}: kutoka stoki, kwa hiyo haikulipiwa tena`,
    ]),
    branchId: used.branchId,
    source: { type: 'farm_input', id: used.movementId },
    lines: [debit(cashAccountFor(methodNamed(activity.paidBy)), counted), credit(ACCOUNT.stockAdjustments, counted)],
  });
  return true;
}

export function countCostOnce(context: TenantContext, used: InputUsed, issued: readonly MovementRecord[]): void {
  const [first] = issued;
  if (!first) return;
  const { id: movementId, itemName, branchId } = first;
  const value = -sumBy(issued, ({ bookValue }) => bookValue);
  const input = { ...used, movementId, itemName, branchId, value, at: now().getTime() };
  if (!takeBack(context, input)) awaited.merge(context, { inputs: [...awaited.read(context).inputs, input] });
}

/** For farm records that have just arrived. */
export function settleAwaitedInputs(context: TenantContext): void {
  const { inputs } = awaited.read(context);
  if (inputs.length === 0) return;
  const earliest = now().getTime() - LONGEST_WAIT_MS;
  awaited.merge(context, { inputs: inputs.filter((input) => input.at > earliest && !takeBack(context, input)) });
}
