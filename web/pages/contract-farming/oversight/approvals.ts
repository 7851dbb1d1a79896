/*
 * Files, finds and closes the requests that hold back payments and changes to paid activities
 * until they are approved. A request keeps the record as it was and as it should become, so filing
 * one leaves the record itself alone. Requests live in the farm blob and are replaced there by
 * changed copies; filing or auto-approving one also writes an audit event. A payment request is
 * filed just when none is found pending for the same record.
 */
import { type Activity, type FarmExpense, isExpensePaid } from '#contract/farming/manage/farm-records.ts';
import type { Approval, ApprovalRequest } from '#contract/farming/oversight.ts';
import { lang } from '#core/language.ts';
import { actingUserId, memberName } from '#core/session/session-store.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { changeFarm, farmBlob } from '../store/farm-store.ts';
import { recordAudit, timedId } from './audit-trail.ts';
import { actorRole, may } from './rights.ts';

type EntityType = ApprovalRequest['entityType'];
type Asked = Pick<ApprovalRequest, 'entityType' | 'type' | 'before' | 'after' | 'approvals'>;

export const pendingRequests = () => farmBlob().approvalRequests.filter(({ status }) => status === 'pending');

/**
 * The type is put together from the entity type, so 'expense' looks for `expense_payment_request`.
 * A pending paid edit of the same activity has another type and does not match.
 */
const paymentRequestsFor = (entityType: EntityType, id: string) =>
  pendingRequests().filter(({ type, entityId }) => type === `${entityType}_payment_request` && entityId === id);

export function myApproval(): Approval {
  return { by: actingUserId() || 'system', name: memberName(), at: new Date().toISOString() };
}

/**
 * Merges one level deep onto the request passed in, not onto the stored copy. The caller therefore
 * needs a current request, and `approvals` in the changes replaces both slots at once, so an
 * approval to be kept has to be passed along.
 */
export function changeRequest(request: ApprovalRequest, changes: Partial<ApprovalRequest>): ApprovalRequest {
  const changed = { ...request, ...changes };
  changeFarm(({ approvalRequests }) => ({
    approvalRequests: approvalRequests.map((other) => (other.id === request.id ? changed : other)),
  }));
  return changed;
}

/**
 * The entity's id is taken from `before`, and the asker is stamped with the same user, name and
 * time that an approval would carry.
 */
function fileRequest(asked: Asked, action: string, note: string): ApprovalRequest {
  const { by, name, at } = myApproval();
  const request: ApprovalRequest = {
    id: timedId('apr'),
    entityId: asked.before.id,
    status: 'pending',
    ...asked,
    requestedByUserId: by,
    requestedByName: name,
    requestedByRole: actorRole(),
    requestedAt: at,
  };
  changeFarm(({ approvalRequests }) => ({ approvalRequests: [...approvalRequests, request] }));
  recordAudit(asked.entityType, request.entityId, action, { before: asked.before, after: asked.after, note });
  return request;
}

/** The activity stays as it is until an accountant and an owner/admin have both approved. */
export function submitPaidActivityChange(activity: Activity, fields: Partial<Activity>): ApprovalRequest {
  // `after` is a full record and not just the edited fields, so the two can be compared when the
  // edit is applied. Both slots start as null, which means not yet approved.
  return fileRequest(
    {
      entityType: 'activity',
      type: 'paid_activity_edit',
      before: activity,
      after: { ...activity, ...fields },
      approvals: { accountant: null, owner_admin: null },
    },
    'Paid edit submitted for approval',
    'Requires accountant and owner/admin approval.',
  );
}

interface RequestWords {
  pending: string;
  submitted: string;
  note: string;
}

/**
 * Answers undefined when the member may not ask. Otherwise it answers a request in both cases, the
 * one already waiting or the new one.
 */
function requestPayment(entityType: EntityType, before: Asked['before'], after: Asked['after'], words: RequestWords) {
  if (!may('payment.request')) {
    toast(lang('You do not have permission to request payment.', 'Huna ruhusa ya kuomba malipo.'), 'error');
    return undefined;
  }
  const [pending] = paymentRequestsFor(entityType, before.id);
  toast(pending ? words.pending : words.submitted, pending ? 'info' : 'success');
  const asked: Asked = {
    entityType,
    type: `${entityType}_payment_request`,
    before,
    after,
    approvals: { accountant: null },
  };
  // `??` skips the filing when a request is pending, so asking twice gives the first request back
  // and adds no second audit event.
  return pending ?? fileRequest(asked, 'Payment requested', words.note);
}

export function requestActivityPayment(activity: Activity): ApprovalRequest | undefined {
  return requestPayment(
    'activity',
    activity,
    { ...activity, paid: true },
    {
      pending: lang('Payment request already pending.', 'Ombi la malipo tayari linasubiri.'),
      submitted: lang('Payment request submitted.', 'Ombi la malipo limetumwa.'),
      note: 'Activity payment request submitted.',
    },
  );
}

export function requestExpensePayment(expense: FarmExpense): ApprovalRequest | undefined {
  // Checked ahead of the permission, so a paid expense is reported as paid whoever asks.
  if (isExpensePaid(expense)) {
    toast(lang('Expense is already paid.', 'Matumizi haya yameshalipwa.'), 'info');
    return undefined;
  }
  return requestPayment(
    'expense',
    expense,
    { ...expense, paid: true, paymentStatus: 'paid' },
    {
      pending: lang('Expense payment request already pending.', 'Ombi la kulipa matumizi tayari linasubiri.'),
      submitted: lang('Expense payment request submitted.', 'Ombi la kulipa matumizi limetumwa.'),
      note: 'Manual expense payment request submitted.',
    },
  );
}

/** For a record that was paid directly. Answers whether a request was waiting. */
export function clearPaymentRequests(
  entityType: EntityType,
  id: string,
  note = 'Auto-approved because the entity was marked paid directly by an authorised user.',
): boolean {
  // A filtered copy: approving a request in the loop takes it off the pending ones without
  // disturbing the loop, and the length still tells that some were waiting.
  const waiting = paymentRequestsFor(entityType, id);
  for (const request of waiting) {
    // `auto` here and `autoResolved` below set this apart from an approval given by hand. One
    // stamp supplies both the approval's time and `approvedAt`.
    const accountant = { ...myApproval(), auto: true };
    const after = changeRequest(request, {
      status: 'approved',
      approvals: { accountant },
      approvedAt: accountant.at,
      autoResolved: true,
    });
    recordAudit(entityType, id, 'Payment request auto-approved', { after, note });
  }
  return waiting.length > 0;
}
