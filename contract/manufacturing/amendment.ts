export type TargetKind = 'action' | 'production-order';

export type Decision = 'approve' | 'reject' | 'cancel';

export interface FieldChange {
  field: string;
  before?: unknown;
  after?: unknown;
}

/** A request to correct or cancel a record, and what became of it. */
export interface Amendment {
  amendmentId: string;
  targetId: string;
  targetType: string;
  targetLabel?: string;
  changeKind: 'edit' | 'void';
  /** `direct` when it applied at once, `approval` when it had to wait. */
  mode?: string;
  status: 'pending' | 'applied' | 'rejected' | 'cancelled';
  reason: string;
  changes?: FieldChange[];
  requestedByUserId: string;
  requestedByRole?: string;
  requestedAt: string;
  decidedByUserId?: string;
  decidedAt?: string;
  selfApproved?: boolean;
  decisionNote?: string;
  applyError?: string;
}

export interface AmendmentPolicy {
  canRequest: boolean;
  canApprove: boolean;
  approvalRequired: boolean;
  selfApprovalAllowed: boolean;
  reasonMinLength: number;
}

export const USUAL_REASON_LENGTH = 5;
