import * as v from 'valibot';
import { documentDay, emailAddress, wholeNumber } from '../field-shapes.ts';
import type { DocumentType } from './document.ts';

const billingCycle = v.picklist(['weekly', 'biweekly', 'monthly', 'quarterly', 'semiannual', 'yearly', 'custom']);
const scheduleStatus = v.picklist(['active', 'paused', 'cancelled']);
const addresses = v.array(emailAddress);

const settings = {
  billingCycle: v.optional(billingCycle),
  customDays: v.optional(wholeNumber(1, 365)),
  autoSend: v.optional(v.boolean()),
  ccEmails: v.optional(addresses),
  bccEmails: v.optional(addresses),
};

export const scheduleInput = v.object({
  ...settings,
  startDate: v.optional(documentDay),
  /** The schedule whose billing this one takes over. */
  replaces: v.optional(v.string()),
});

export const scheduleChanges = v.object({
  ...settings,
  nextBillingAt: v.optional(documentDay),
  status: v.optional(scheduleStatus),
});

export type BillingCycle = v.InferOutput<typeof billingCycle>;
export type ScheduleStatus = v.InferOutput<typeof scheduleStatus>;
export type ScheduleInput = v.InferOutput<typeof scheduleInput>;
export type ScheduleChanges = v.InferOutput<typeof scheduleChanges>;

/** Issues a copy of its source invoice, bill or expense on every billing day. */
export interface RecurringSchedule {
  recurringId: string;
  sourceInvoiceId: string;
  sourceDocumentType: DocumentType;
  status: ScheduleStatus;
  billingCycle: BillingCycle;
  customDays?: number;
  nextBillingAt: string;
  /** The day of the month to return to after a short month: 31 January, 28 February, 31 March. */
  billingDay: number;
  lastBilledAt?: string;
  /** Why the last due document could not be issued, or not sent, or why the schedule is paused. */
  lastError?: string;
  autoSend: boolean;
  ccEmails: string[];
  bccEmails: string[];
  sourceReferenceNumber?: string;
  sourceCustomerName?: string;
  sourceDescription?: string;
  sourceLabel?: string;
}
