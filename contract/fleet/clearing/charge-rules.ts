import { roundMoney, sumBy } from '../../money.ts';
import { withoutVat } from '../fleet-rules.ts';
import type { ChargeHead, ClearingCharge, ClearingJob, ClientLedgerEntry } from './clearing-records.ts';

export const stands = ({ status }: { status?: string | undefined }) => status !== 'cancelled' && status !== 'void';

export const headAmount = ({ quantity = 1, unitAmount = 0 }: ChargeHead) => roundMoney(quantity * unitAmount);

/** An internal cost is the agent's own, whatever its tick says. */
export const isBillable = (head: ChargeHead) => head.billableToClient !== false && head.chargeType !== 'expense';

/** Whether the client owes a charge of a job. */
export const isBilled = (charge: ChargeHead & { status?: string | undefined }) =>
  isBillable(charge) && stands(charge) && charge.status !== 'draft';

export const quotedTotal = (lines: readonly ChargeHead[] = []) =>
  roundMoney(sumBy(lines.filter(isBillable), headAmount));

/** Without its VAT, where it bears any. */
export const earnedOn = ({ totalAmount, taxTreatment = 'vatable', chargeType }: ClearingCharge, vatRate: number) =>
  withoutVat(totalAmount, taxTreatment === 'vatable' && (chargeType ?? 'revenue') === 'revenue' ? vatRate : 0);

/** What was agreed for whole jobs beyond their billed charges is the agency's own fee, on which it owes VAT. */
export function earnedOnAgreed(
  jobs: readonly ClearingJob[],
  charges: readonly ClearingCharge[],
  vatRate: number,
): number {
  const billed = Map.groupBy(charges.filter(isBilled), ({ clearingJobId = '' }) => clearingJobId);
  return sumBy(jobs, ({ clearingJobId, chargeAmount = 0, status }) => {
    const charged = sumBy(billed.get(clearingJobId) ?? [], ({ totalAmount }) => totalAmount);
    return status === 'cancelled' ? 0 : withoutVat(Math.max(chargeAmount - charged, 0), vatRate);
  });
}

export function chargeTotals(charges: readonly ClearingCharge[], jobs: readonly ClearingJob[], vatRate: number) {
  const totalOf = (type: string) =>
    sumBy(charges, (charge) =>
      stands(charge) && (charge.chargeType ?? 'revenue') === type ? earnedOn(charge, vatRate) : 0,
    );
  const revenue = totalOf('revenue') + earnedOnAgreed(jobs, charges, vatRate);
  const expense = totalOf('expense');
  return { revenue, expense, disbursement: totalOf('disbursement'), margin: revenue - expense };
}

export function ledgerBalance(entries: readonly ClientLedgerEntry[]): number {
  return roundMoney(
    sumBy(entries.filter(stands), ({ debitAmount = 0, creditAmount = 0 }) => debitAmount - creditAmount),
  );
}
