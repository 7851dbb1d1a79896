import type { InferInput as Input } from 'valibot';
import type * as records from './case-records.ts';
import type { Activity, ClientMessage, MatterPack, ThreadComment } from './case-records.ts';
import type { ProgressLink } from './firm.ts';
import type { Milestone } from './matter.ts';

type Empty = Record<string, never>;
type Referenced = { referenceNumber?: string; reference_number?: string };
type Thread = { reply: { comments?: ThreadComment[] } };
type ThreadReply = { body: { body: string }; reply: { comment?: ThreadComment } };

export interface NewCase {
  title: string;
  serviceTypeId?: string | undefined;
  clientId?: string | undefined;
  conflictCheckId?: string | undefined;
  trackProgress?: false | undefined;
}

export interface PaymentLinkReply {
  checkoutUrl?: string;
  paymentLink?: { paymentLinkUrl?: string; providerCheckoutUrl?: string; checkoutUrl?: string; url?: string };
  notified?: boolean;
}

export interface PortalInviteReply {
  progressLink?: ProgressLink;
  portalInvite?: { magicLinkUrl?: string; link?: { magicLinkUrl?: string } };
}

declare module '#contract/requests.ts' {
  interface Requests {
    'POST /attorneys/matters': { body: NewCase; reply: { matterId: string } };
    'GET /attorneys/matters/:matterId/pack': { reply: MatterPack; own: true };
    /**
     * Production: a status that closes the case cancels the planned reminders of its proceedings, filings and compliance
     * dates with the reason `case_closed`, and pauses its retainer. Opening it again plans those that are still ahead.
     */
    'PATCH /attorneys/matters/:matterId': {
      /** Production: `title` is our own field, sent where it has been corrected. */
      body: { clientId: string; status?: string | undefined; title?: string | undefined };
    };
    'PUT /attorneys/matters/:matterId/milestones': {
      body: { milestones: Milestone[] };
      reply: { milestones?: Milestone[] };
    };
    'PUT /attorneys/matters/:matterId/litigation': { body: Input<typeof records.litigationInput> };
    /**
     * Production: once its day is over, a renewal with a frequency moves on to its next date, and the client is reminded
     * of that too.
     */
    'PUT /attorneys/matters/:matterId/compliance': { body: Input<typeof records.complianceInput> };
    'POST /attorneys/matters/:matterId/parties': { body: Input<typeof records.partyLinkInput> };
    'POST /attorneys/matters/:matterId/ethical-walls': { body: Input<typeof records.wallInput> };
    /** It lets the member see the case again, and is noted in the audit trail. */
    'DELETE /attorneys/matters/:matterId/ethical-walls/:userId': { own: true };
    /** It takes a party off this one case, and is noted in the audit trail. */
    'DELETE /attorneys/matters/:matterId/parties/:partyId': { query: { role: string }; own: true };
    'POST /attorneys/matters/:matterId/assignments': { body: Input<typeof records.assignmentInput> };
    /** It takes a colleague off this one case, and is noted in the audit trail. */
    'DELETE /attorneys/matters/:matterId/assignments/:userId': { own: true };
    'POST /attorneys/matters/:matterId/engagements': { body: Input<typeof records.engagementInput> };
    /** For a fee that was written down wrongly, and for a draft that the client signs. What the body lacks is emptied. */
    'PUT /attorneys/matters/:matterId/engagements/:engagementId': {
      body: Input<typeof records.engagementInput>;
      own: true;
    };
    /**
     * Production: a filing with a `filedAt` completes the open one of the same title, type and `dueAt`, if there is one,
     * and cancels its reminders with the reason `filed`. `filingId` is our own field and names that filing: one that a
     * colleague has meanwhile marked with another day is refused.
     */
    'POST /attorneys/matters/:matterId/filings': { body: Input<typeof records.filingInput> };
    /** For a deadline that was written down wrongly, which its reminders follow, and for a day of service that comes later. */
    'PATCH /attorneys/filings/:filingId': { body: Input<typeof records.filingChanges>; own: true };
    'POST /attorneys/matters/:matterId/hearings': { body: Input<typeof records.hearingInput> };
    'PATCH /attorneys/hearings/:hearingId': {
      body: Input<typeof records.hearingChanges>;
      reply: { followUp?: object | undefined };
    };
    'POST /attorneys/reminders/send-now': { body: { kind: string; entityId: string }; own: true; sends: true };

    'POST /attorneys/matters/:matterId/documents': { body: Input<typeof records.documentLinkInput> };
    'POST /attorneys/matters/:matterId/documents/upload': {
      body: Input<typeof records.documentUploadInput>;
      reply: { document?: { documentId?: string }; documentId?: string };
    };
    'POST /attorneys/documents/upload': { body: Input<typeof records.documentUploadInput> };
    'PATCH /attorneys/documents/:documentId': { body: { clientVisible: boolean } };
    /**
     * Production: a case's paper is deleted only by a member who also has `matters.write`. The case's timeline then says,
     * to the firm alone, which paper it was and who deleted it.
     */
    'DELETE /attorneys/documents/:documentId': {};
    'POST /attorneys/documents/:documentId/publish': { body: Empty };
    'GET /attorneys/documents/:documentId/file': {
      reply: { fileData?: string; contentType?: string; fileName?: string };
      own: true;
    };

    'GET /attorneys/activities': {
      query: { clientId?: string | undefined };
      reply: { activities?: Activity[]; scope?: string };
    };
    'GET /attorneys/activities/:activityId': { reply: Activity | { activity: Activity } };
    /** Production: the minutes of a billable activity also become a billable time entry of the case. */
    'POST /attorneys/matters/:matterId/activities': { body: Input<typeof records.activityInput> };
    'POST /attorneys/activities/:activityId/publish': { body: Empty };
    'GET /attorneys/activities/:activityId/comments': Thread;
    'POST /attorneys/activities/:activityId/comments': ThreadReply;
    'GET /attorneys/threads/:threadKind/:recordId/comments': Thread & { own: true };
    'POST /attorneys/threads/:threadKind/:recordId/comments': ThreadReply & { own: true };
    'GET /attorneys/client-messages': {
      query: { limit: number };
      reply: { messages?: ClientMessage[]; unread?: number };
    };

    'POST /attorneys/time-entries': { body: Input<typeof records.timeEntryInput> };
    'POST /attorneys/expenses': { body: Input<typeof records.expenseInput> };
    /**
     * `workId` is a time entry or an expense that is on no invoice. Its `billingStatus` is `written_off` from then on,
     * and no invoice takes it.
     */
    'POST /attorneys/matters/:matterId/write-offs': { body: { workId: string }; own: true };
    /**
     * Production: deleting the payment that a movement made on an invoice cancels the movement, on its own day in both
     * trust accounts, and restoring the payment brings it back.
     */
    'POST /attorneys/matters/:matterId/trust-intents': { body: Input<typeof records.trustInput> };
    /**
     * Cancels a deposit, a refund or a fee that was entered wrongly, on its own day in both trust accounts. What paid an
     * invoice goes back with that payment, and a deposit that has been used stays.
     */
    'DELETE /attorneys/matters/:matterId/trust-intents/:trustIntentId': { own: true };
    /**
     * Production: each line names its time entry or expense in `sourceRecordId`, and keeps it when it is saved again.
     * Work that no line names is `unbilled` again. The TIN in the client's notes is the invoice's and its customer's, also
     * when it is written there later. While it is a draft, the invoice goes along when the case passes to another client.
     * An expense is no sale: its line is booked on the account “Paid for Clients”, which the first billable one opens.
     */
    'POST /attorneys/matters/:matterId/invoices/draft': { body: Empty; reply: { invoice?: Referenced } };
    /**
     * Production: money that comes by a link without an invoice is held for the case's client, and pays the case's next
     * invoice as soon as that is sent. A link collects shillings, so it is refused for an invoice in another currency.
     */
    'POST /attorneys/matters/:matterId/payment-links': {
      body: Input<typeof records.paymentLinkInput>;
      reply: PaymentLinkReply;
    };
    'POST /attorneys/matters/:matterId/recurring-invoices': {
      body: Input<typeof records.retainerInput>;
      reply: { accountingInvoice?: Referenced };
    };
    /** Production: a case's client is invited at the phone and e-mail on their record, whatever `phone` and `email` say. */
    'POST /attorneys/matters/:matterId/portal-invite': {
      body: Input<typeof records.portalInviteInput>;
      reply: PortalInviteReply;
    };
  }
}
