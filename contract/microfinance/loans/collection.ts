/*
 * Holds the shapes of collection cases, of the actions taken on them and of reminders, with the
 * rule that turns days late into a priority. The statuses and priorities are runtime lists from
 * which the union types are derived, so a value added to a list also widens its type.
 */
import type { Channel } from '../lending-policy.ts';

export const CASE_STATUSES = ['open', 'in_progress', 'promise_to_pay', 'escalated', 'legal', 'resolved'] as const;
export const PRIORITIES = ['low', 'medium', 'high', 'critical'] as const;

export type CaseStatus = (typeof CASE_STATUSES)[number];
export type Priority = (typeof PRIORITIES)[number];

/** One late loan that is being pursued. */
export interface CollectionCase {
  caseId: string;
  caseNumber: string;
  loanId: string;
  loanNumber?: string;
  clientId?: string;
  clientName?: string;
  assignedOfficerUserId: string;
  priority: Priority;
  status: CaseStatus;
  arrearsAmount?: number;
  daysInArrears?: number;
  openedAt?: string;
  createdAt?: string;
}

export interface ActionDetails {
  actionType: string;
  actionDate: string;
  performedByUserId: string;
  description: string;
  followUpRequired: boolean;
  contactPerson?: string;
  contactPhone?: string;
  outcome?: string;
  followUpDate?: string;
  followUpNotes?: string;
}

export interface CollectionAction extends ActionDetails {
  actionId: string;
  caseId: string;
  loanId: string;
  clientId?: string;
}

export interface Reminder {
  reminderId: string;
  loanId?: string;
  /** One that holds "overdue" is about a late payment. */
  reminderType?: string;
  channel: Channel;
  phoneNumber: string;
  message: string;
  status: string;
  sentAt?: string;
}

/**
 * The limits are exclusive and must be tested from the highest down: 181 is critical, while 180
 * falls through to high. Zero or negative days give low.
 */
export function priorityFor(daysInArrears: number): Priority {
  if (daysInArrears > 180) return 'critical';
  if (daysInArrears > 90) return 'high';
  return daysInArrears > 30 ? 'medium' : 'low';
}
