/*
 * Marks activities and expenses as paid, one at a time or all that are ready, and posts them to
 * Accounting. A member who may not pay sends a payment request instead. A payment first passes
 * `staysAt`, which rereads the farms and stops if the amount has moved since the button was
 * pressed. Then the record is changed, open requests are cleared and the audit entry is written,
 * all before the posting is awaited, so the payment stands even if Accounting does not confirm it.
 * The answer of `payActivity` and `payExpense` is about the posting, not about the mark.
 */
import { type Activity, type FarmExpense, isExpensePaid } from '#contract/farming/manage/farm-records.ts';
import { activityCost, awaitingPayment, expenseAmount } from '#contract/farming/manage/roll-ups.ts';
import { NOT_POSTED } from '#contract/farming/oversight.ts';
import { sumBy } from '#contract/money.ts';
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { pause } from '#core/time/pause.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { vxConfirm } from '#ui/overlay/questions.tsx';
import { clearPaymentRequests, requestActivityPayment, requestExpensePayment } from '../../oversight/approvals.ts';
import { noteAudit, recordAudit } from '../../oversight/audit-trail.ts';
import { may, mayPay } from '../../oversight/rights.ts';
import { changeRecord, farmBlob, farmStore, findRecord } from '../../store/farm-store.ts';
import { fanOutActivity, fanOutExpense } from '../../store/postings.ts';

/** Without a connection the payment is marked here, and posted later. */
const LONGEST_READ_MS = 4000;

interface Notes {
  /** For a payment request that the payment settles. */
  resolved: string;
  /** For the audit trail, once Accounting holds the document. */
  posted: string;
}

/** Answers whether Accounting holds the document. */
async function payActivity(id: string, notes: Notes): Promise<boolean> {
  // A pull may have brought a colleague's payment while the question was open.
  const before = findRecord('activities', id);
  // Stores the cost as it is at this moment as the paid amount. For a record that is missing or
  // already paid this is not an object, so `changeRecord` is skipped.
  const payment = before && !before.paid && { paid: true, paidAmount: activityCost(before) };
  const after = payment && changeRecord('activities', id, payment);
  // Nothing was changed, so nothing is posted again. The answer then comes from the invoice id
  // that the record already has.
  if (!after) return Boolean(before?.accountingInvoiceId);
  clearPaymentRequests('activity', id, notes.resolved);
  // Recorded before the posting, which the member may not wait for.
  const event = recordAudit('activity', id, 'Activity marked paid', { before, after, note: NOT_POSTED });
  const isPosted = await fanOutActivity(after);
  // The entry says `NOT_POSTED` from the start and is corrected after a confirmed posting, so it
  // stays true if the page is closed in between.
  if (isPosted) noteAudit(event, notes.posted);
  return isPosted;
}

/** Checks no permission, and answers whether Accounting holds the document. */
export async function payExpense({ id }: FarmExpense, note: string): Promise<boolean> {
  // Looked up again by id, because the expense passed in may be older than what the last pull
  // brought.
  const before = findRecord('expenses', id);
  // An expense paid in the meantime is neither changed nor posted a second time; its invoice id
  // gives the answer.
  if (!before || isExpensePaid(before)) return Boolean(before?.accountingInvoiceId);
  const payment = {
    paid: true,
    paymentStatus: 'paid',
    paidAmount: expenseAmount(before),
    paidAt: new Date().toISOString(),
    paidBy: before.paidBy || 'Cash',
  };
  const after = changeRecord('expenses', id, payment);
  // The expense could not be changed, so no request is cleared, no audit entry is written and
  // nothing is posted.
  if (!after) return false;
  clearPaymentRequests('expense', id, 'Resolved on direct expense payment.');
  const event = recordAudit('expense', id, 'Expense marked paid', { before, after, note: NOT_POSTED });
  const isPosted = await fanOutExpense(after);
  if (isPosted) noteAudit(event, note);
  return isPosted;
}

/**
 * Zero is tested first, so an item that cost nothing brings neither a claim that money was posted
 * nor a warning that it was not.
 */
export function reportPayment(amount: number, isPosted: boolean): void {
  const money = formatMoney(amount);
  if (amount === 0) {
    toast(lang('Marked PAID. It cost nothing.', 'IMELIPWA. Haikuwa na gharama.'));
  } else if (isPosted) {
    toast(lang(`Marked PAID — ${money} posted to Accounting.`, `IMELIPWA — ${money} imeingizwa kwenye Uhasibu.`));
  } else {
    toast(
      lang(
        `Marked PAID, but ${money} is not confirmed in Accounting.`,
        `IMELIPWA, lakini ${money} haijathibitishwa kwenye Uhasibu.`,
      ),
      'warning',
    );
  }
}

/**
 * Reads what colleagues have changed, as the farm records are read only now and then. Answers whether the amount is what
 * the member saw when they pressed the button; Accounting would get the old one, and the farm's record keep the new.
 */
export async function staysAt(amountOf: () => number, asked: Promise<boolean> = Promise.resolve(true)) {
  // Taken before the reload starts, as this is the amount that the member had on screen.
  const seen = amountOf();
  // The read starts while the question is still open, so the time spent answering counts towards
  // the limit. If the answer takes 6 seconds, the 4 second pause is already over and there is no
  // further wait.
  const read = Promise.race([farmStore.reload(), pause(LONGEST_READ_MS)]);
  // A refusal returns at once, without waiting for the read and without a message.
  if (!(await asked)) return false;
  await read;
  const amount = formatMoney(amountOf());
  // Compares the numbers themselves, not their formatted text. If 50,000 was seen and the reload
  // brings 60,000, the member is told the new amount and must press again. If the pause ended
  // first, the comparison uses whatever the store holds by then.
  if (amountOf() === seen) return true;
  toast(
    lang(
      `Not paid: a colleague has changed the amount to ${amount}. Check it, then pay.`,
      `Haijalipwa: mwenzako amebadilisha kiasi kuwa ${amount}. Kihakiki, kisha ulipe.`,
    ),
    'warning',
  );
  return false;
}

/**
 * Both look the record up on each call, which is what lets `staysAt` notice a change. A record
 * that is gone is counted as one with nothing but an id, so the calculation can still run.
 */
const costOf = (id: string) => activityCost(findRecord('activities', id) ?? { id });
const amountOf = (id: string) => expenseAmount(findRecord('expenses', id) ?? { id });

/**
 * Resolves to the member's answer, which `staysAt` takes as `asked`.
 */
function confirmPayment(record: 'activity' | 'expense'): Promise<boolean> {
  return vxConfirm(
    lang(
      `Mark this ${record} Paid? It will post to Accounting and cannot be un-posted from here.`,
      'Weka kuwa imelipwa? Itaingizwa kwenye Uhasibu na haiwezi kuondolewa kutoka hapa.',
    ),
  );
}

/** A list asks first, since a row is easily mistaken for its neighbour. */
export async function markActivityPaid(id: string, { fromList = false } = {}): Promise<void> {
  const activity = findRecord('activities', id);
  if (!activity) return;
  // Tested before the permission, so nobody is led to request payment for something already paid.
  if (activity.paid) return toast(lang('Activity is already paid.', 'Shughuli imeshalipwa.'), 'info');
  // The request is sent without the confirmation question and without rereading the farms.
  if (!mayPay()) return void requestActivityPayment(activity);
  // Outside a list the second argument is undefined, so `staysAt` uses its default and goes ahead
  // without a question.
  if (!(await staysAt(() => costOf(id), fromList ? confirmPayment('activity') : undefined))) return;
  const notes = fromList
    ? {
        resolved: 'Resolved on direct Mark Paid (Pending Payments list).',
        posted: 'Activity cost posted to Accounting from pending payments.',
      }
    : { resolved: 'Resolved on direct Mark Paid.', posted: 'Activity cost posted to Accounting.' };
  // The activity read at the start still gives the right amount to report, because `staysAt` has
  // just found the cost unchanged.
  reportPayment(activityCost(activity), await payActivity(id, notes));
}

/**
 * Takes the same steps as `markActivityPaid`: already paid, then permission, then the amount, then
 * the payment.
 */
export async function markExpensePaid(id: string, { fromList = false } = {}): Promise<void> {
  const expense = findRecord('expenses', id);
  if (!expense) return;
  if (isExpensePaid(expense)) return toast(lang('Expense is already paid.', 'Matumizi yameshalipwa.'), 'info');
  if (!mayPay()) return void requestExpensePayment(expense);
  if (!(await staysAt(() => amountOf(id), fromList ? confirmPayment('expense') : undefined))) return;
  const note = `Manual expense marked paid from ${fromList ? 'pending payments' : 'expense detail'}.`;
  reportPayment(expenseAmount(expense), await payExpense(expense, note));
}

interface Ready {
  activities: Activity[];
  expenses: FarmExpense[];
}

/**
 * Takes what awaits payment and leaves out what has a pending request. A pending request to edit a
 * paid activity does not count, as it asks for no payment.
 */
function readyToPay(): Ready {
  const blob = farmBlob();
  const requests = blob.approvalRequests.filter(
    ({ status, type }) => status === 'pending' && type !== 'paid_activity_edit',
  );
  // Activities and expenses share one set of ids, as a request names its record by `entityId` in
  // both cases.
  const requested = new Set(requests.map(({ entityId }) => entityId));
  const { activities, expenses } = awaitingPayment(blob);
  return {
    activities: activities.filter(({ id }) => !requested.has(id)),
    expenses: expenses.filter(({ id }) => !requested.has(id)),
  };
}

function requestAll({ activities, expenses }: Ready, count: number): void {
  // Checked once for the whole batch, before the first request is made, so a refusal leaves no
  // part of it submitted.
  if (!may('payment.request')) {
    return toast(lang('You do not have permission to request payment.', 'Huna ruhusa ya kuomba malipo.'), 'error');
  }
  for (const activity of activities) requestActivityPayment(activity);
  for (const expense of expenses) requestExpensePayment(expense);
  toast(lang(`${counted(count, 'payment request')} submitted.`, `Maombi ${count} ya malipo yamewasilishwa.`));
}

async function payAll({ activities, expenses }: Ready, count: number): Promise<void> {
  // The total in the question is worked out from the same records that `payAll` was given, and is
  // repeated in the closing message.
  const total = formatMoney(sumBy(activities, activityCost) + sumBy(expenses, expenseAmount));
  const question = lang(
    `Mark ${counted(count, 'ready item')} Paid? Total: ${total} — posts to Accounting.`,
    `Weka malipo ${count} kuwa yamelipwa? Jumla: ${total} — yataingizwa kwenye Uhasibu.`,
  );
  // Goes by id and not by the records in hand. Those are the ones read before the reload, and
  // summing them again might miss a colleague's change.
  const sum = () => sumBy(activities, ({ id }) => costOf(id)) + sumBy(expenses, ({ id }) => amountOf(id));
  if (!(await staysAt(sum, vxConfirm(question)))) return;

  const notes = { resolved: 'Resolved in bulk Mark Paid.', posted: 'Bulk paid from pending payments.' };
  // The payments run side by side, and one that is not confirmed by Accounting does not hold up
  // the rest.
  const outcomes = await Promise.all([
    ...activities.map(({ id }) => payActivity(id, notes)),
    ...expenses.map((expense) => payExpense(expense, 'Manual expense bulk paid from pending payments.')),
  ]);
  // Counts postings that were not confirmed. With five outcomes of which one is false, the message
  // says that 5 items are marked paid but 1 is not confirmed.
  const failed = outcomes.filter((isPosted) => !isPosted).length;
  const paid = lang(`${counted(count, 'item')} marked PAID`, `Malipo ${count} YAMELIPWA`);
  if (failed === 0) toast(paid + lang(` — ${total} posted to Accounting.`, ` — ${total} imeingizwa kwenye Uhasibu.`));
  else {
    const rest = lang(
      `, but ${failed} not confirmed in Accounting.`,
      `, lakini ${failed} hayajathibitishwa kwenye Uhasibu.`,
    );
    toast(paid + rest, 'warning');
  }
}

/** Pays, or asks for, every finished activity and every expense that nobody has asked for yet. */
export async function markAllReadyPaid(): Promise<void> {
  // The same list serves both paths: a member who may pay settles it, another requests it. When it
  // is empty, neither path is taken and no question is asked.
  const ready = readyToPay();
  const count = ready.activities.length + ready.expenses.length;
  if (count > 0) return mayPay() ? payAll(ready, count) : requestAll(ready, count);
  toast(
    lang(
      'Nothing to act on — all eligible items are already paid or requested.',
      'Hakuna cha kufanya — vyote vimeshalipwa au kuombewa malipo.',
    ),
    'info',
  );
}
