import { today } from '#contract/calendar-day.ts';
import {
  activityDocument,
  expenseDocument,
  type FarmDocument,
  farmTagOf,
  isKibaruaPay,
  type KibaruaPay,
  kibaruaPayDocument,
  saleDocument,
} from '#contract/farming/manage/farm-documents.ts';
import { placeOf } from '#contract/farming/manage/farm-index.ts';
import type { Activity, FarmExpense, Posted, Sale } from '#contract/farming/manage/farm-records.ts';
import type { NoticeModule } from '#contract/farming/manage/manage-requests.ts';
import { activityCost, expenseAmount } from '#contract/farming/manage/roll-ups.ts';
import { roundMoney, sumBy, toAmount } from '#contract/money.ts';
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { handOn } from '#core/requests/hand-on.ts';
import { failureText, isPassing } from '#core/requests/request.ts';
import { companyData } from '#core/session/company-data.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { storedCostKind } from '#features/financial-data/cost-kinds.ts';
import { addToToast } from '#ui/feedback/toast.tsx';
import { usesStock } from '../manage/cost-kinds.ts';
import { stillPostedText } from '../oversight/uncorrected-expense.ts';
import { changeRecord, findRecord } from './farm-store.ts';
import { farmIndex } from './farm-view.ts';

/** Keyed by the record, so that two devices that act on it at once are served only once. */
const onceFor = (key: string) => ({ 'idempotency-key': encodeURIComponent(key) });

/** Tells another module. Nothing waits for the reply. */
function notify(module: NoticeModule, actionType: string, details: object): void {
  const body = { actionType, actorUserId: actingUserId(), details };
  void companyData.call(`POST /${module}/actions`, { body });
}

/** Answers whether Accounting is known to hold the record's document. Without a reply, it may hold it all the same. */
async function post(
  list: 'activities' | 'expenses' | 'revenues',
  record: Posted & { id: string },
  document: FarmDocument,
): Promise<boolean> {
  if (record.accountingInvoiceId) return true;
  const result = await handOn(
    (headers) => companyData.call('POST /accounting/invoices', { body: document, headers }),
    onceFor(farmTagOf(document.notes) ?? record.id),
  );
  if (!result.ok || !result.data.invoiceId) return false;
  const { invoiceId, referenceNumber = '', totalAmount } = result.data;
  const asked = roundMoney(sumBy(document.lines, ({ quantity, unitPrice }) => quantity * unitPrice));
  // The reply to an earlier try was lost, and the record has been corrected since.
  if (totalAmount !== undefined && toAmount(totalAmount) !== asked)
    addToToast(stillPostedText(referenceNumber, totalAmount), 'warning');
  changeRecord(list, record.id, { accountingInvoiceId: invoiceId, accountingReferenceNumber: referenceNumber });
  return true;
}

function paidActivityDocument(activity: Activity): FarmDocument {
  if (!isKibaruaPay(activity)) {
    return activityDocument({ ...activity, kind: storedCostKind(activity.kind) }, placeOf(farmIndex(), activity));
  }
  const { id, workerId = '', workerName = '', qty = 0, activityDate = today() } = activity;
  const note = qty ? counted(qty, 'day') : '';
  const pay = { id, workerId, workerName, amount: activityCost(activity), date: activityDate, note };
  return kibaruaPayDocument(pay, activity.paidBy);
}

const paidExpenseDocument = (expense: FarmExpense): FarmDocument =>
  expenseDocument({ ...expense, category: storedCostKind(expense.category) });

/** For an expense that has just been paid. Like the others here, it answers whether the document was stored. */
export async function fanOutExpense(expense: FarmExpense): Promise<boolean> {
  const { id: expenseId, paidBy: method, category, description } = expense;
  const amount = expenseAmount(expense);
  if (amount <= 0) return false;
  notify('accounting', 'farm-manual-expense', expense);
  if (method) notify('payments', 'farm-manual-expense-pay', { expenseId, amount, method, category, description });
  return post('expenses', expense, paidExpenseDocument(expense));
}

/**
 * Takes the input out of the stock. Answers false when the server gave no answer: the expense then waits too, or its cost
 * would be paid a second time. A refusal, as of more than is in stock, is for the member to see, and holds up nothing.
 * `said` belongs beside what is told once all is done.
 */
async function issueInput(activity: Activity): Promise<{ isSettled: boolean; said: string }> {
  const { id: activityId, kind, input: item, plotId, activityDate: date } = activity;
  if (!item || !usesStock(kind)) return { isSettled: true, said: '' };
  const qty = activity.qty ?? activity.quantity ?? 0;
  const unit = activity.unitQty || activity.unit;
  const result = await companyData.call('POST /inventory/actions', {
    body: {
      actionType: 'farm-input-deduct',
      actorUserId: actingUserId(),
      details: { item, qty, unit, plotId, activityId, ...(date && { date }) },
    },
    headers: onceFor(`farm-input-${activityId}`),
  });
  // A server that knows nothing of farms has nothing to say about them either.
  const inputWaits = !result.ok && result.status !== 404;
  if (inputWaits !== Boolean(activity.inputWaits)) changeRecord('activities', activityId, { inputWaits });
  if (!result.ok && isPassing(result)) {
    const isFree = activityCost(activity) === 0;
    return { isSettled: false, said: isFree ? lang(`${item} is still in stock.`, `${item} bado iko stoki.`) : '' };
  }
  notify('procurement', 'farm-input-usage', { item, qty, unit, cost: activityCost(activity) });
  const opening = lang(`${item} stays in stock: `, `${item} imebaki stoki: `);
  return { isSettled: true, said: inputWaits ? failureText(result, { opening }) : '' };
}

/** After a try that failed. Answers whether the stock is right by now; it takes an activity's input once. */
export async function takeInputAgain(id: string): Promise<boolean> {
  const activity = findRecord('activities', id);
  if (!activity) return false;
  const { isSettled, said } = await issueInput(activity);
  addToToast(said, 'warning');
  return isSettled && !findRecord('activities', id)?.inputWaits;
}

async function postActivity(activity: Activity): Promise<boolean> {
  const { isSettled, said } = await issueInput(activity);
  const isPosted =
    isSettled &&
    activity.paid === true &&
    activityCost(activity) > 0 &&
    (await post('activities', activity, paidActivityDocument(activity)));
  addToToast(said, 'warning');
  return isPosted;
}

export function fanOutActivity(activity: Activity): Promise<boolean> {
  const { plotId, action, kind, workerId, workerName, paidBy: method } = activity;
  const amount = activityCost(activity);
  const movesMoney = activity.paid === true && amount > 0;
  if (movesMoney) notify('accounting', 'farm-expense', { plotId, action, amount, kind });
  if (movesMoney && method) notify('payments', 'farm-activity-pay', { workerId, workerName, amount, method });
  notify('notifications', 'farm-activity', { action, plotId, kind });
  return postActivity(activity);
}

/** The payment has the id of the Labour activity that records it. */
export function fanOutKibaruaPay(pay: KibaruaPay, paidBy: string | undefined): Promise<boolean> {
  notify('payments', 'vibarua-pay', pay);
  notify('accounting', 'vibarua-expense', { workerName: pay.workerName, amount: pay.amount });
  const posted = post('activities', pay, kibaruaPayDocument(pay, paidBy));
  notify('notifications', 'vibarua-payment', pay);
  return posted;
}

export function fanOutSale(sale: Sale): Promise<boolean> {
  notify('accounting', 'farm-revenue', sale);
  notify('notifications', 'farm-sale', sale);
  return post('revenues', sale, saleDocument(sale));
}

/**
 * After a post that failed. Accounting keeps one document for a record, and an input leaves the stock once, so a reply
 * that was lost does no harm.
 */
export async function postAgain(list: 'activities' | 'expenses' | 'revenues', id: string): Promise<boolean> {
  if (list === 'expenses') {
    const expense = findRecord(list, id);
    return expense !== undefined && post(list, expense, paidExpenseDocument(expense));
  }
  if (list === 'revenues') {
    const sale = findRecord(list, id);
    return sale !== undefined && post(list, sale, saleDocument(sale));
  }
  const activity = findRecord(list, id);
  return activity !== undefined && postActivity(activity);
}

export function syncTaskToTeamwork(activity: Activity): void {
  const { farm, plot } = placeOf(farmIndex(), activity);
  const { id, action, day = 0, kind = '', workerId = '', workerName = '', status } = activity;
  const details = {
    sourceModule: 'farm-manager',
    sourceId: id,
    title: [action, (plot ?? farm)?.name].filter(Boolean).join(' — '),
    description: `Farm: ${farm?.name ?? '?'} | Plot: ${plot?.name ?? '?'} | Day ${day} | ${kind}`,
    assignedTo: workerId,
    assignedToName: workerName,
    status: status || 'pending',
    kind,
    cost: activityCost(activity),
  };
  void companyData.call('POST /teamwork/actions', {
    body: { actionType: 'farm-task-sync', actorUserId: actingUserId(), details },
  });
}
