/**
 * Gives the shape of a complaint: the details, and the full record that adds its ids and
 * timestamps. The status type is derived from the runtime list.
 */
export const COMPLAINT_STATUSES = ['open', 'investigating', 'escalated', 'resolved'] as const;

export interface ComplaintDetails {
  subject: string;
  category: string;
  description: string;
  status: (typeof COMPLAINT_STATUSES)[number];
  assignedToUserId?: string;
  escalatedToUserId?: string;
  targetResolutionDate?: string;
  resolution?: string;
}

export interface Complaint extends ComplaintDetails {
  complaintId: string;
  complaintNumber: string;
  clientId: string;
  loanId?: string;
  branchId?: string;
  createdAt?: string;
  resolvedAt?: string;
}
