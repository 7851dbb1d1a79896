/*
 * Records a payment to a casual worker and then either posts it or asks for its approval. The
 * right to pay is read once, into the activity's paid flag, and that flag decides the path
 * afterwards. Both paths start from the stored activity, so it is added before anything is
 * requested or posted.
 */
import { today } from '#contract/calendar-day.ts';
import { withBothDates } from '#contract/farming/manage/farm-blob.ts';
import { kibaruaPayTitle } from '#contract/farming/manage/farm-documents.ts';
import { onlyFarm } from '#contract/farming/manage/farm-index.ts';
import type { Kibarua } from '#contract/farming/manage/farm-records.ts';
import { counted } from '#contract/wording.ts';
import { requestActivityPayment } from '../../oversight/approvals.ts';
import { mayPay } from '../../oversight/rights.ts';
import { addRecords, farmBlob, newRecordId } from '../../store/farm-store.ts';
import { fanOutKibaruaPay } from '../../store/postings.ts';
import { reportPayment } from '../payments/mark-paid.ts';

export interface KibaruaPayment {
  kibarua: Kibarua;
  /**
   * May be 0, when a payment is not for counted days. The activity then has a quantity of 0 and
   * the posting an empty note.
   */
  days: number;
  amount: number;
  /**
   * Trimmed before use, and a blank value is stored as Cash.
   */
  paidBy: string;
}

/** A payment is kept as a Labour activity. For a member who may not pay, that stays unpaid and is asked for. */
export async function payKibarua({ kibarua, days, amount, paidBy }: KibaruaPayment): Promise<void> {
  const date = today();
  const worker = { workerId: kibarua.id, workerName: kibarua.name };
  const activity = withBothDates({
    id: newRecordId('act'),
    farmId: onlyFarm(farmBlob())?.id,
    action: kibaruaPayTitle(kibarua.name),
    kind: 'Labour',
    qty: days,
    unitQty: 'day',
    totalCost: amount,
    ...worker,
    status: 'done',
    paid: mayPay(),
    paidBy: paidBy.trim() || 'Cash',
    activityDate: date,
    loggedAt: new Date().toISOString(),
  });
  addRecords('activities', activity);
  if (!activity.paid) return void requestActivityPayment(activity);

  const note = days ? counted(days, 'day') : '';
  // The posting carries the activity's id, which ties the two together.
  const pay = { id: activity.id, ...worker, amount, date, note };
  reportPayment(amount, await fanOutKibaruaPay(pay, activity.paidBy));
}
