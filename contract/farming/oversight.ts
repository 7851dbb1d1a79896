/*
 * Describes the farming audit trail and the requests that wait for approval. Both point to their
 * record by `entityType` and `entityId`, and both carry it as it was before and after the change.
 */
import type { Activity, FarmExpense } from './manage/farm-records.ts';

/** The note of a payment, until Accounting holds its document. */
export const NOT_POSTED = 'Paid, but not posted to Accounting.';

export interface AuditEvent {
  id: string;
  /** `activity`, `expense`, `kibarua` or `settings`. */
  entityType: string;
  entityId: string;
  action: string;
  actorUserId: string;
  actorName: string;
  actorRole: string;
  before: object | null;
  after: object | null;
  note: string;
  createdAt: string;
}

export interface Approval {
  by: string;
  name: string;
  at: string;
  /** Given by paying the record directly. */
  auto?: boolean;
}

export interface ApprovalRequest {
  id: string;
  entityType: 'activity' | 'expense';
  entityId: string;
  type: 'paid_activity_edit' | 'activity_payment_request' | 'expense_payment_request';
  status: 'pending' | 'approved';
  before: Activity | FarmExpense;
  after: Activity | FarmExpense;
  /**
   * The accountant's entry is there in any request, as an approval or `null`. `owner_admin` can
   * also be absent, so a reader has to expect `undefined` there too.
   */
  approvals: { accountant: Approval | null; owner_admin?: Approval | null };
  requestedByUserId: string;
  requestedByName: string;
  requestedByRole: string;
  requestedAt: string;
  approvedAt?: string;
  autoResolved?: boolean;
}
