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
import { counted } from '#contract/wording.ts';
import { companyData } from '#core/session/company-data.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { changeRecord, findRecord } from './farm-store.ts';
import { farmIndex } from './farm-view.ts';

/** A formula calls planting "plant", and so does the work that was planned from it. */
const KINDS_THAT_USE_STOCK = new Set(['herbicide', 'pesticide', 'fertilizer', 'planting', 'plant']);

/** Keyed by the record, so that two devices that act on it at once are served only once. */
const onceFor = (key: string) => ({ 'idempotency-key': encodeURIComponent(key) });

/** Tells another module. Nothing waits for the reply. */
function notify(module: NoticeModule, actionType: string, details: object): void {
  const body = { actionType, actorUserId: actingUserId(), details };
  void companyData.call(`POST /${module}/actions`, { body });
}

/** Answers whether Accounting holds the record's document. */
async function post(
  list: 'activities' | 'expenses' | 'revenues',
  record: Posted & { id: string },
  document: FarmDocument,
): Promise<boolean> {
  if (record.accountingInvoiceId) return true;
  const headers = onceFor(farmTagOf(document.notes) ?? record.id);
  const result = await companyData.call('POST /accounting/invoices', { body: document, headers });
  if (!result.ok || !result.data.invoiceId) return false;
  const { invoiceId, referenceNumber = '' } = result.data;
  changeRecord(list, record.id, { accountingInvoiceId: invoiceId, accountingReferenceNumber: referenceNumber });
  return true;
}

function paidActivityDocument(activity: Activity): FarmDocument {
  if (!isKibaruaPay(activity)) return activityDocument(activity, placeOf(farmIndex(), activity));
  const { id, workerId = '', workerName = '', qty = 0, activityDate = today() } = activity;
  const note = qty ? counted(qty, 'day') : '';
  const pay = { id, workerId, workerName, amount: activityCost(activity), date: activityDate, note };
  return kibaruaPayDocument(pay, activity.paidBy);
}

/** For an expense that has just been paid. Like the others here, it answers whether the document was stored. */
export async function fanOutExpense(expense: FarmExpense): Promise<boolean> {
  const { id: expenseId, paidBy: method, category, description } = expense;
  const amount = expenseAmount(expense);
  if (amount <= 0) return false;
  notify('accounting', 'farm-manual-expense', expense);
  if (method) notify('payments', 'farm-manual-expense-pay', { expenseId, amount, method, category, description });
  return post('expenses', expense, expenseDocument(expense));
}

export async function fanOutActivity(activity: Activity): Promise<boolean> {
  const { plotId, action, kind, input: item, workerId, workerName, paidBy: method } = activity;
  const qty = activity.qty ?? activity.quantity ?? 0;
  const unit = activity.unitQty || activity.unit;
  const amount = activityCost(activity);
  const movesMoney = activity.paid === true && amount > 0;

  if (movesMoney) notify('accounting', 'farm-expense', { plotId, action, amount, kind });
  const posted = movesMoney && post('activities', activity, paidActivityDocument(activity));
  if (item && KINDS_THAT_USE_STOCK.has(kind?.toLowerCase() ?? '')) {
    void companyData.call('POST /inventory/actions', {
      body: { actionType: 'farm-input-deduct', actorUserId: actingUserId(), details: { item, qty, unit, plotId } },
      headers: onceFor(`farm-input-${activity.id}`),
    });
    notify('procurement', 'farm-input-usage', { item, qty, unit, cost: amount });
  }
  if (movesMoney && method) notify('payments', 'farm-activity-pay', { workerId, workerName, amount, method });
  notify('notifications', 'farm-activity', { action, plotId, kind });
  return posted;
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

/** After a post that failed. Accounting keeps one document for a record, so a reply that was lost does no harm. */
export async function postAgain(list: 'activities' | 'expenses' | 'revenues', id: string): Promise<boolean> {
  if (list === 'expenses') {
    const expense = findRecord(list, id);
    return expense !== undefined && post(list, expense, expenseDocument(expense));
  }
  if (list === 'revenues') {
    const sale = findRecord(list, id);
    return sale !== undefined && post(list, sale, saleDocument(sale));
  }
  const activity = findRecord(list, id);
  return activity !== undefined && post(list, activity, paidActivityDocument(activity));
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
