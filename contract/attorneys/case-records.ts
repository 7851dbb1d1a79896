import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import {
  amount,
  longText,
  optionalDay,
  optionalLongText,
  optionalText,
  positiveAmount,
  requiredLongText,
  requiredName,
  shortText,
  wholeNumber,
} from '#contract/field-shapes.ts';
import type { Matter, MatterPartyLink } from './matter.ts';

const isMoment = (text: string) => /^\d{4}-\d\d-\d\dT/u.test(text) && !Number.isNaN(Date.parse(text));

/** An instant, kept in UTC so that texts sort by time. An empty text means none. */
const momentOrNone = v.pipe(
  v.string(),
  v.check((text) => text === '' || isMoment(text), inBoth(['Enter a date and a time.', 'Weka tarehe na saa sahihi.'])),
  v.transform((text) => text && new Date(text).toISOString()),
);
const moment = v.pipe(
  momentOrNone,
  v.nonEmpty(inBoth(['A date and time are required.', 'Tarehe na saa vinahitajika.'])),
);
const optionalMoment = v.optional(momentOrNone);
const optionalShortText = v.optional(shortText);
const countryCode = v.optional(v.picklist(['TZ', 'KE', 'RW']), 'TZ');

interface OfCase {
  matterId: string;
}

type Output<Schema extends v.GenericSchema> = v.InferOutput<Schema>;

export const milestonesInput = v.object({
  milestones: v.pipe(
    v.array(
      v.object({
        milestoneId: optionalText,
        title: requiredName(inBoth(['A step needs a title.', 'Hatua inahitaji kichwa.'])),
        status: v.picklist(['pending', 'in_progress', 'done']),
        dueDate: optionalDay,
      }),
    ),
    v.maxLength(100),
  ),
});

export const litigationInput = v.object({
  countryCode,
  caseNumber: optionalShortText,
  courtName: optionalShortText,
  courtLevel: optionalShortText,
  registry: optionalShortText,
  division: optionalShortText,
  judgeName: optionalShortText,
  natureOfClaim: optionalLongText,
});
export type Litigation = v.InferInput<typeof litigationInput>;

export const complianceInput = v.object({
  engagementSubtype: shortText,
  institutions: v.array(shortText),
  renewalAt: momentOrNone,
  renewalFrequency: v.picklist(['once', 'monthly', 'quarterly', 'biannual', 'annual']),
  countryCode,
  responsibleUserId: optionalText,
  notes: optionalLongText,
});
export type Compliance = Partial<Output<typeof complianceInput>> & { complianceId?: string };

export const hearingInput = v.object({
  scheduledAt: moment,
  kind: optionalText,
  purpose: optionalLongText,
  venue: optionalShortText,
});

export const hearingChanges = v.object({
  status: v.picklist(['scheduled', 'held', 'adjourned', 'vacated']),
  purpose: optionalLongText,
  venue: shortText,
  outcome: longText,
  scheduledAt: v.optional(moment),
  nextHearingAt: momentOrNone,
  kind: optionalText,
  nextKind: optionalText,
});

/** A proceeding: a mention, a hearing, a ruling or any other sitting. */
export interface Hearing extends OfCase, Output<typeof hearingInput> {
  hearingId: string;
  status?: Output<typeof hearingChanges>['status'];
  outcome?: string;
  nextHearingAt?: string;
  deletedAt?: string;
}

/** A proceeding away from its case, as on the dashboard and the calendar. */
export type ListedHearing = Hearing & { matterNo?: string | undefined; matterTitle?: string | undefined };

/** What the advocate who attended a proceeding wrote of it. The client sees it once it has `publishedAt`. */
export interface HearingReport extends OfCase {
  reportId: string;
  hearingId: string;
  summary: string;
  actionsTaken?: string | undefined;
  nextSteps?: string | undefined;
  attachmentFileIds?: string[] | undefined;
  createdAt?: string;
  publishedAt?: string | undefined;
}

export const filingInput = v.object({
  title: requiredName(inBoth(['Title is required.', 'Kichwa kinahitajika.'])),
  type: v.picklist(['pleading', 'affidavit', 'notice', 'application', 'other']),
  notes: optionalLongText,
  filedAt: optionalMoment,
  servedAt: optionalMoment,
  dueAt: optionalMoment,
  /** Ours: the open filing that is completed, which a title alone may not tell. */
  filingId: optionalText,
});
export type Filing = OfCase & Output<typeof filingInput> & { filingId: string };
export const filingChanges = v.omit(filingInput, ['filingId']);

const DOCUMENT_CATEGORIES = [
  'pleading',
  'evidence',
  'correspondence',
  'engagement',
  'fee_share',
  'court_order',
  'other',
] as const;

const documentFacts = {
  title: requiredName(inBoth(['Title is required.', 'Kichwa kinahitajika.'])),
  category: v.picklist(DOCUMENT_CATEGORIES),
  notes: optionalLongText,
  clientVisible: v.optional(v.boolean(), false),
};

export const documentLinkInput = v.object({
  ...documentFacts,
  filingProFileId: optionalText,
  externalUrl: v.optional(
    v.pipe(
      longText,
      v.regex(/^https?:\/\//iu, inBoth(['The link must be a web address.', 'Kiungo lazima kiwe anwani ya tovuti.'])),
    ),
  ),
});

export const documentUploadInput = v.object({
  ...documentFacts,
  fileName: requiredName(),
  contentType: shortText,
  fileData: v.pipe(v.string(), v.nonEmpty(inBoth(['The file is empty.', 'Faili halina kitu.']))),
  matterId: optionalText,
  clientId: optionalText,
  uploadedByName: optionalShortText,
});

export const MAX_FILE_MEGABYTES = 7;

/** A paper of a case, or of a client alone. */
export interface CaseDocument extends Output<typeof documentLinkInput> {
  documentId: string;
  matterId?: string | undefined;
  clientId?: string | undefined;
  fileName?: string;
  contentType?: string;
  sizeBytes?: number;
  uploadedByName?: string | undefined;
  createdAt?: string;
}

export interface ChannelResult {
  channel: string;
  ok: boolean;
}

export interface ClientReminder extends Partial<OfCase> {
  kind: string;
  /** The proceeding, filing, compliance profile or appointment that it is about. */
  entityId: string;
  status: 'pending' | 'sending' | 'sent' | 'skipped' | 'cancelled';
  sendAt: string;
  sentAt?: string | undefined;
  offsetKey: string;
  manual?: boolean;
  channels?: string[];
  results?: ChannelResult[];
  reason?: string | undefined;
}

export const activityInput = v.object({
  purpose: requiredLongText,
  findings: optionalLongText,
  location: optionalShortText,
  durationMinutes: v.optional(wholeNumber(1, 100_000)),
  billable: v.boolean(),
});

/** An entry of the field log. */
export interface Activity extends Partial<Output<typeof activityInput>> {
  activityId: string;
  clientId?: string | undefined;
  matterId?: string | undefined;
  matterNo?: string | undefined;
  matterTitle?: string | undefined;
  actionsTaken?: string | undefined;
  nextSteps?: string | undefined;
  institution?: string | undefined;
  taskId?: string | undefined;
  taskTitle?: string | undefined;
  attachmentFileIds?: string[] | undefined;
  geo?: { lat: number; lng: number } | undefined;
  kind?: string;
  occurredAt?: string;
  createdAt?: string;
  createdByUserId?: string;
  authorName?: string | undefined;
  clientVisible?: boolean;
}

/** One message of the conversation about a published activity, a task or a case. */
export interface ThreadComment {
  commentId?: string;
  /** `client`, or anything else for staff. */
  authorKind?: string;
  authorName?: string | undefined;
  body?: string;
  attachments?: { documentId: string; title?: string }[];
  createdAt?: string;
}

export interface ClientMessage extends ThreadComment {
  /** On a task's or a case's thread: the kind, one separator and that record's id. */
  activityId: string;
  threadKind?: string;
  clientName?: string | undefined;
  activityPurpose?: string | undefined;
  readByStaffAt?: string | undefined;
}

export type BillingStatus = 'unbilled' | 'on_invoice' | 'written_off';

export const timeEntryInput = v.object({
  matterId: v.string(),
  userId: v.string(),
  narrative: requiredLongText,
  minutes: wholeNumber(1, 100_000),
  /** Shillings an hour. */
  rateSnapshot: v.pipe(amount, v.maxValue(1e9, inBoth(['The hourly rate is too large.', 'Bei ya saa ni kubwa mno.']))),
  billable: v.boolean(),
  startedAt: moment,
});
export type TimeEntry = Output<typeof timeEntryInput> & { timeEntryId: string; billingStatus?: BillingStatus };

export const expenseInput = v.object({
  matterId: v.string(),
  description: requiredLongText,
  amountTzs: positiveAmount,
  billable: v.boolean(),
  incurredAt: moment,
});
export type CaseExpense = Output<typeof expenseInput> & { expenseId: string; billingStatus?: BillingStatus };

export const trustInput = v.object({
  kind: v.picklist(['deposit', 'apply_to_invoice', 'refund', 'transfer_fee']),
  amountTzs: positiveAmount,
  notes: optionalLongText,
  accountingInvoiceId: optionalText,
  /** The day on which the money moved, today when it is left out. Production: our own field. */
  date: optionalDay,
});

export interface TrustIntent extends OfCase, Output<typeof trustInput> {
  trustIntentId: string;
  status: 'pending' | 'posted' | 'failed' | 'cancelled';
  createdAt?: string;
}

export const paymentLinkInput = v.object({
  amountTzs: positiveAmount,
  description: optionalLongText,
  customerEmail: optionalShortText,
  customerPhone: optionalShortText,
  accountingInvoiceId: optionalText,
});

export const retainerInput = v.object({
  amountTzs: positiveAmount,
  cycle: v.picklist(['weekly', 'monthly', 'quarterly', 'yearly']),
  description: requiredLongText,
  currency: v.literal('TZS'),
});

/** What an invoice stands at. Production: our own field. */
export interface InvoiceStanding {
  referenceNumber: string;
  status: string;
  totalAmount: number;
  outstandingAmount: number;
  /** Shillings when it is left out. */
  currencyCode?: string;
  exchangeRate?: number;
}

export interface FinanceLink extends OfCase {
  financeLinkId: string;
  kind: 'trust_deposit' | 'trust_apply' | 'payment_link' | 'invoice' | 'recurring_retainer';
  accountingInvoiceId?: string | undefined;
  checkoutUrl?: string;
  /** Parts joined by " · ". */
  notes?: string | undefined;
  amountTzs?: number;
  /** The day of a trust movement or an invoice. Production: our own field. */
  date?: string | undefined;
  invoice?: InvoiceStanding | undefined;
  /** Whether a payment link has brought its money. Production: our own field. */
  paymentStatus?: 'pending' | 'completed' | 'failed';
  createdAt?: string;
}

export interface TimelineItem extends OfCase {
  title: string;
  occurredAt: string;
  kind: string;
  summary?: string | undefined;
  clientVisible?: boolean;
}

export const engagementInput = v.object({
  feeModel: v.picklist(['hourly', 'fixed', 'retainer', 'contingency']),
  status: v.picklist(['draft', 'sent', 'signed', 'active', 'terminated']),
  notes: optionalLongText,
  documentRef: optionalShortText,
  retainerAmountTzs: v.optional(positiveAmount),
});
export type Engagement = OfCase &
  Output<typeof engagementInput> & {
    /** Production: our own field. Without it an engagement cannot be edited. */
    id?: string;
  };

export const wallInput = v.object({ userId: v.string(), reason: longText });
export type EthicalWall = OfCase & Output<typeof wallInput>;

export const assignmentInput = v.object({
  userId: v.string(),
  role: v.picklist(['lead', 'advocate', 'paralegal', 'clerk']),
});
export type StaffAssignment = OfCase & Output<typeof assignmentInput>;

/** A party or a role that was typed and not picked comes by its name, and is found or made. */
export const partyLinkInput = v.object({
  partyId: optionalText,
  partyName: optionalShortText,
  role: optionalText,
  roleLabel: optionalShortText,
});

export const portalInviteInput = v.object({
  email: optionalShortText,
  phone: optionalShortText,
  counterpartyName: shortText,
  counterpartyId: shortText,
  branchId: v.string(),
  sendProgressLink: v.boolean(),
});

/** A case with all that hangs on it. A member that is absent counts as empty. */
export interface MatterPack {
  detail: Matter;
  parties?: MatterPartyLink[];
  litigation?: Litigation | undefined;
  compliance?: Compliance | undefined;
  hearings?: Hearing[];
  hearingReports?: HearingReport[];
  filings?: Filing[];
  reminders?: ClientReminder[];
  activities?: Activity[];
  timeEntries?: TimeEntry[];
  timeline?: TimelineItem[];
  engagements?: Engagement[];
  documents?: CaseDocument[];
  expenses?: CaseExpense[];
  trustIntents?: TrustIntent[];
  financeLinks?: FinanceLink[];
  ethicalWalls?: EthicalWall[];
  assignments?: StaffAssignment[];
}
