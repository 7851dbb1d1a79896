/*
 * Decides pending requests: edits to paid activities need two approvals, payments need one. An
 * edit fills one slot at a time, and the approval that fills the second changes the activity,
 * closes the request and writes the audit event together. A payment first awaits `staysAt`, then
 * looks its request up again, is marked paid and is posted to Accounting. Toasts and the audit
 * trail tell whether the posting was confirmed; an activity stays paid here even when it was not.
 */
import { activityCost, expenseAmount } from '#contract/farming/manage/roll-ups.ts';
import { type ApprovalRequest, NOT_POSTED } from '#contract/farming/oversight.ts';
import { lang } from '#core/language.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { payExpense, staysAt } from '../manage/payments/mark-paid.ts';
import { changeRecord, findRecord } from '../store/farm-store.ts';
import { fanOutActivity } from '../store/postings.ts';
import { changeRequest, myApproval, pendingRequests } from './approvals.ts';
import { recordAudit } from './audit-trail.ts';
import { changedFields } from './changed-fields.ts';
import { actorRole, mayPay } from './rights.ts';
import { uncorrectedExpense } from './uncorrected-expense.ts';

const refuse = (english: string, swahili: string) => toast(lang(english, swahili), 'error');

/**
 * The type has to match as well as the id, so a payment request cannot be approved as an edit, nor
 * the reverse. A request that is already approved is not found either.
 */
const pendingOf = (wanted: ApprovalRequest['type'], requestId: string) =>
  pendingRequests().find(({ id, type }) => id === requestId && type === wanted);

/** The two approvals always come from two people, also where a member's role has changed between them. */
export function myApprovalSlot(request?: ApprovalRequest) {
  const role = actorRole();
  const { accountant, owner_admin: owner } = request?.approvals ?? {};
  // Someone who already fills one slot gets no other, even if their role now fits it. Called
  // without a request, the function just tells whether the member's role can approve at all.
  if (accountant?.by === actingUserId() || owner?.by === actingUserId()) return undefined;
  return role === 'accountant' || role === 'owner_admin' ? role : undefined;
}

/** Answers whether both have approved. Two devices that find that out at once write the same. */
function applyApproved(request: ApprovalRequest, approvals: ApprovalRequest['approvals']): boolean {
  const { accountant, owner_admin: owner } = approvals;
  if (!accountant || !owner) return false;
  const { id, entityId, before, after } = request;
  // ISO times sort correctly as text, so the later one wins: '2026-05-02' and '2026-05-03' give
  // the latter. It comes from the approvals and not from the clock, as the audit id comes from the
  // request, so two devices arrive at the same values.
  const approvedAt = accountant.at > owner.at ? accountant.at : owner.at;
  // Whatever else has happened to the activity since the request must stay.
  const applied = changeRecord('activities', entityId, { ...changedFields(before, after), updatedAt: approvedAt });
  // If the change was not made though the activity can still be found, the request stays pending.
  // If the activity cannot be found at all, the request is closed all the same, as there is
  // nothing left to edit.
  if (!applied && findRecord('activities', entityId)) return false;
  changeRequest(request, { approvals, status: 'approved', approvedAt });
  const note = 'Dual approval completed.';
  recordAudit('activity', entityId, 'Paid edit approved and applied', { id: `audit-${id}`, before, after, note });
  return true;
}

/** Approvals that were given at the same time on two devices come together only here. */
export function applyJointApprovals(): void {
  // Members whose role is neither accountant nor owner/admin leave the work to those who can
  // approve.
  if (!myApprovalSlot()) return;
  // The pending requests come as a filtered copy, so closing one inside the loop does not skip the
  // next.
  for (const request of pendingRequests()) {
    if (request.type === 'paid_activity_edit' && applyApproved(request, request.approvals)) {
      const uncorrected = uncorrectedExpense(request.entityId, request.before, request.after);
      if (uncorrected) toast(uncorrected, 'warning');
    }
  }
}

/**
 * Adds this member's approval to a paid edit and applies the edit if that completes the pair.
 * Having no slot can mean an unsuitable role or an approval already given; both get the same
 * refusal.
 */
export function approvePaidActivityChange(requestId: string): void {
  const request = pendingOf('paid_activity_edit', requestId);
  if (!request) return refuse('Approval request not found.', 'Ombi la idhini halikupatikana.');
  const slot = myApprovalSlot(request);
  if (!slot) {
    return refuse(
      'Only accountant and owner/admin can approve paid edits.',
      'Mhasibu na mmiliki/msimamizi pekee huidhinisha mabadiliko ya yaliyolipwa.',
    );
  }
  const { entityId } = request;
  // Fills the member's own slot and keeps the other. With the accountant's approval present and
  // `slot` being `owner_admin`, both are now set and the edit can be applied.
  const approvals = { ...request.approvals, [slot]: myApproval() };
  // The new approval is not stored yet at this point. When the edit cannot be applied, it is saved
  // here so that it waits for the other one.
  if (!applyApproved(request, approvals)) {
    const recorded = changeRequest(request, { approvals });
    recordAudit('activity', entityId, 'Paid edit approval recorded', {
      after: recorded,
      note: `${slot} approval recorded.`,
    });
    return toast(lang('Approval recorded.', 'Idhini imerekodiwa.'));
  }
  const applied = lang('Paid activity change applied.', 'Badiliko la shughuli iliyolipwa limetumika.');
  const uncorrected = uncorrectedExpense(request.entityId, request.before, request.after);
  toast([applied, uncorrected].filter(Boolean).join(' '), uncorrected ? 'warning' : 'success');
}

/** The request, if this member may approve it. */
function payable(type: ApprovalRequest['type'], requestId: string): ApprovalRequest | undefined {
  // The request is looked up before the right to pay is checked, so each of the two failures gets
  // its own message.
  const request = pendingOf(type, requestId);
  if (request && mayPay()) return request;
  if (request)
    refuse(
      'Only accountant or owner/admin can approve payment posting.',
      'Mhasibu au mmiliki/msimamizi pekee huidhinisha malipo.',
    );
  else refuse('Payment request not found.', 'Ombi la malipo halikupatikana.');
  return undefined;
}

/**
 * A payment needs one approval, which is kept in the accountant slot whatever the role of the
 * member who gave it.
 */
function grant(request: ApprovalRequest): void {
  const accountant = myApproval();
  changeRequest(request, { approvals: { accountant }, status: 'approved', approvedAt: accountant.at });
}

/**
 * `posted` is false when Accounting did not confirm. The approval is then still audited, with the
 * `NOT_POSTED` note, and the toast is a warning.
 */
function report(
  request: ApprovalRequest,
  after: object | undefined,
  posted: false | { note: string; message: string },
): void {
  const { entityType, entityId, before } = request;
  if (posted) {
    recordAudit(entityType, entityId, 'Payment request approved and posted', { before, after, note: posted.note });
    return toast(posted.message);
  }
  recordAudit(entityType, entityId, 'Payment request approved', { before, after, note: NOT_POSTED });
  toast(lang('Paid, but not confirmed in Accounting.', 'Imelipwa, lakini haijathibitishwa kwenye Uhasibu.'), 'warning');
}

export async function approveActivityPaymentRequest(requestId: string): Promise<void> {
  const asked = payable('activity_payment_request', requestId);
  // The amount is passed as a function that reads the store anew when called, so it is not fixed
  // at the moment of asking.
  if (!asked || !(await staysAt(() => activityCost(findRecord('activities', asked.entityId) ?? { id: '' })))) return;
  // Looked up a second time because the request may have been settled, or the member's rights
  // changed, during the wait.
  const request = payable('activity_payment_request', requestId);
  if (!request) return;
  const { entityId } = request;
  // Worked out after the wait, from the activity as it now is, so the paid amount does not rest on
  // the copy kept in the request.
  const paidAmount = activityCost(findRecord('activities', entityId) ?? { id: entityId });
  const payment = { paid: true, paidAmount, updatedAt: new Date().toISOString() };
  // The activity is marked paid before the request is granted. If it cannot be changed, the
  // request stays pending and nothing is posted.
  const paid = changeRecord('activities', entityId, payment);
  if (!paid) return refuse('Activity not found.', 'Shughuli haikupatikana.');
  grant(request);
  // An activity that already has an invoice id counts as posted and is not sent again.
  const isPosted = Boolean(paid.accountingInvoiceId) || (await fanOutActivity(paid));
  const note = 'Activity payment posted to Accounting.';
  // The activity is read again, so that the audit event shows it as it stands after the posting.
  report(
    request,
    findRecord('activities', paid.id),
    isPosted && { note, message: lang(note, 'Malipo ya shughuli yameingizwa kwenye Uhasibu.') },
  );
}

export async function approveExpensePaymentRequest(requestId: string): Promise<void> {
  const asked = payable('expense_payment_request', requestId);
  if (!asked || !(await staysAt(() => expenseAmount(findRecord('expenses', asked.entityId) ?? { id: '' })))) return;
  const request = payable('expense_payment_request', requestId);
  if (!request) return;
  // Read after the wait, so the payment works on the current expense; if it has gone, the request
  // is left pending.
  const expense = findRecord('expenses', request.entityId);
  if (!expense) return refuse('Expense not found.', 'Matumizi hayakupatikana.');
  // Granted before the payment is awaited, so a second approval in the meantime no longer finds a
  // pending request. An unconfirmed posting does not take the approval back.
  grant(request);
  const isPosted = await payExpense(expense, 'Manual expense payment request approved and posted to Accounting.');
  const message = lang('Expense payment posted to Accounting.', 'Malipo ya matumizi yameingizwa kwenye Uhasibu.');
  report(
    request,
    findRecord('expenses', expense.id),
    isPosted && { note: 'Manual expense posted to Accounting.', message },
  );
}
