/*
 * Pins down the arithmetic of clearing: duty, revenue, landed cost, demurrage and typed quotation
 * lines. The cases call the rule functions directly with small records and compare exact results,
 * mostly at the edges where a rule changes its answer. Demurrage cases share one settings object
 * and a helper that sets the time.
 */
import { expect, it } from 'vitest';
import { DAY_MS } from '#contract/durations.ts';
import { chargeTotals } from '#contract/fleet/clearing/charge-rules.ts';
import { computeDuty } from '#contract/fleet/clearing/customs-duty.ts';
import { STATUS_FLOW } from '#contract/fleet/record-types.ts';
import { clearingClients } from './accounts/account-rows.ts';
import { demurrageCharge, demurrageRows, unbilledDays } from './demurrage/demurrage-clock.ts';
import { dutyReconRows, landedCostRows } from './documents/duty-checks.ts';
import { boardColumn } from './jobs/job-rules.ts';
import { parseQuotationLines } from './quotation-lines.ts';

// For 8716, 20,000,000 becomes 25,000,000 with duty and 29,500,000 with 18% VAT. A VAT rate of 0
// still lands at 29,500,000, so switching VAT off takes the separate flag. An empty code adds VAT
// alone.
it.each([
  ['8703.23', 10_000_000, {}, 16_225_000],
  ['8703.21', 20_000_000, {}, 29_500_000],
  ['8716', 20_000_000, { vatRatePercent: 0 }, 29_500_000],
  ['8716', 20_000_000, { vatCalculationEnabled: false }, 25_000_000],
  ['', 1_000_000, {}, 1_180_000],
])('lands HS %s of %i with %o at %i', (hsCode, cif, settings, landed) => {
  expect(computeDuty(hsCode, cif, settings).landed).toBe(landed);
});

it('counts an agreed total as revenue, and a client once however the name was typed', () => {
  const jobs = [
    { clearingJobId: 'one', clientName: 'Kariakoo Electronics', chargeAmount: 3_000_000 },
    { clearingJobId: 'two', clientName: 'KARIAKOO  electronics', chargeAmount: 590_000 },
    { clearingJobId: 'three', clientName: 'Kariakoo Electronics', chargeAmount: 70_000, status: 'cancelled' },
  ];
  const charges = [
    { clearingJobId: 'one', chargeType: 'disbursement', totalAmount: 1_820_000 },
    { clearingJobId: 'one', chargeType: 'expense', totalAmount: 100_000 },
    { clearingJobId: 'two', chargeType: 'revenue', totalAmount: 590_000 },
  ].map((charge, index) => ({ ...charge, chargeId: String(index) }));
  // Job one: 3,000,000 less the 1,820,000 disbursement is 1,180,000, or 1,000,000 before VAT. Job
  // two adds 500,000, and its revenue charge is not counted again. The expense of 100,000 then
  // leaves 1,400,000, and the cancelled job adds nothing.
  expect(chargeTotals(charges, jobs, 0.18)).toMatchObject({ revenue: 1_500_000, margin: 1_400_000 });

  const entry = { ledgerEntryId: 'one', clientName: 'Kariakoo electronics', debitAmount: 590_000 };
  expect(clearingClients(jobs, [entry])).toMatchObject([{ name: 'Kariakoo Electronics', jobs: 2, balance: 590_000 }]);
});

it('counts duty once in a landed cost, also where the agent paid it and bills it on', () => {
  const clearingJobId = 'one';
  const charges = [
    { category: 'customs_duty', totalAmount: 3_400_000 },
    { category: 'agency_fee', totalAmount: 800_000 },
  ].map((charge, index) => ({ ...charge, clearingJobId, chargeId: String(index) }));
  const declaration = { declarationId: 'one', clearingJobId, customsValueAmount: 34_000_000, dutyAmount: 3_400_000 };
  const landed = (declarations: (typeof declaration)[]) =>
    landedCostRows({ jobs: [{ clearingJobId }], declarations, hsLines: [], packages: [], charges })[0]?.landed;
  // With the declaration: 34,000,000 + 3,400,000 + 800,000, where the duty charge is not added a
  // second time. Without it, that charge is the sole record of the duty and does count, giving
  // 4,200,000.
  expect([landed([declaration]), landed([])]).toEqual([38_200_000, 4_200_000]);
});

it('flags a duty that is off by more than 2% and 1,000', () => {
  const line = { hsLineId: 'line', declarationId: 'one', hsCode: '8704', customsValueAmount: 160_000 };
  // Both limits must be passed. Against an expected 40,000, a gap of 900 is over 2% but under
  // 1,000, while 1,001 is over both.
  const flags = [40_900, 41_001].map(
    (dutyAmount) => dutyReconRows([{ declarationId: 'one', dutyAmount }], [line])[0]?.flag,
  );
  expect(flags).toEqual([false, true]);
});

const SETTINGS = {
  demurrageFreeDaysDry: 14,
  demurrageFreeDaysReefer: 7,
  demurrageFreeDaysTransit: 0,
  demurrageDailyRate: 60_000,
  demurrageAlertLeadDays: 3,
};

/**
 * Sets the current time to the receipt plus the given days, so results do not depend on when the
 * tests run.
 */
function clockOf(daysIn: number, cargo = {}) {
  const received = {
    packageId: 'one',
    packageNumber: 'PKG-1',
    clearingJobId: 'job',
    receivedAt: '2026-01-01T09:00:00Z',
    ...cargo,
  };
  return demurrageRows([received], [], SETTINGS, Date.parse(received.receivedAt) + daysIn * DAY_MS);
}

// With 14 free days, day 14 is still free but at risk, and day 17 costs 3 × 60,000. Reefer goes
// before transit: day 8 is one past its 7 days. A transit setting of 0 does not mean charging from
// the first day, and a container that has left the gate gives no row.
it.each([
  [14, {}, [['at_risk', 0]]],
  [17, {}, [['overdue', 180_000]]],
  [8, { description: 'Reefer in transit' }, [['overdue', 60_000]]],
  [17, { description: 'Transit' }, [['ok', 0]]],
  [17, { gateStatus: 'gate_out' }, []],
])('clocks %i days of %o', (daysIn, cargo, expected) => {
  expect(clockOf(daysIn, cargo).map(({ status, amount }) => [status, amount])).toEqual(expected);
});

it('takes off only the days that standing charges billed for the same container', () => {
  // Day 19 is 5 days over, and a standing charge for 3 leaves 2. A cancelled charge, one for
  // PKG-10 or one on another job takes nothing off PKG-1. A charge for 9 days leaves 0, not -4.
  const left = clockOf(19).flatMap((row) =>
    [
      {},
      { status: 'cancelled' },
      { chargeName: 'Demurrage — PKG-10 (3 days)' },
      { clearingJobId: 'other' },
      { quantity: 9 },
    ].map((changes) => unbilledDays(row, [{ chargeId: 'billed', ...demurrageCharge(row, 3), ...changes }])),
  );
  expect(left).toEqual([2, 5, 5, 5, 0]);
});

it('has a column of the board for every open status', () => {
  // The set keeps first appearances, so this checks the order of the columns as well as their
  // names.
  const columns = new Set(STATUS_FLOW.clearing_job?.map((status) => boardColumn({ clearingJobId: '', status })));
  expect([...columns]).toEqual(['draft', 'documents', 'customs', 'released', 'delivered', 'completed', 'cancelled']);
});

it('reads typed quotation lines', () => {
  // A comma is accepted as a thousands separator, as in 150,000, but 2,5 becomes NaN rather than
  // 25 or 2.5. The line without a name is dropped, and blank fields take defaults such as quantity
  // 1 and price 0.
  expect(parseQuotationLines('Haulage | 2,5')[0]?.quantity).toBeNaN();
  expect(parseQuotationLines('Agency fee | 2 | 150,000\n | 5\nRunner ||||expense||FALSE')).toMatchObject([
    {
      quantity: 2,
      unitAmount: 150_000,
      category: 'other',
      chargeType: 'revenue',
      taxTreatment: 'vatable',
      billableToClient: true,
    },
    { quantity: 1, unitAmount: 0, chargeType: 'expense', billableToClient: false },
  ]);
});
