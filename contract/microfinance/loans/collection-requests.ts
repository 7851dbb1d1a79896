/*
 * Types the requests for pursuing late loans: cases, promises to pay, the actions taken on a case,
 * and reminders. The shapes come from the collection and loan modules, and each entry is merged
 * into the shared `Requests` interface under its method and path.
 */
import type { ListedOrBare, OfTenant } from '#contract/requests.ts';
import type { Channel } from '../lending-policy.ts';
import type { ActionDetails, CaseStatus, CollectionAction, CollectionCase, Priority, Reminder } from './collection.ts';
import type { EditReason } from './loan-requests.ts';
import type { Loan } from './loan.ts';

/**
 * Sent when a case is opened and again when it is changed. The change also needs a status and a
 * reason.
 */
interface CaseHandling {
  assignedOfficerUserId: string;
  priority: Priority;
}

declare module '#contract/requests.ts' {
  interface Requests {
    'GET /mf/collections/cases': {
      query: OfTenant & { status?: string };
      reply: ListedOrBare<'cases?', CollectionCase>;
    };
    'POST /mf/collections/cases': {
      body: OfTenant & CaseHandling & { loanId: string; clientId: string };
      reply: { caseNumber?: string };
    };
    'GET /mf/collections/cases/:caseId': {
      reply: { case: CollectionCase; loan: Loan; actions?: CollectionAction[] };
      own: true;
    };
    'PUT /mf/collections/cases/:caseId': { body: CaseHandling & EditReason & { status: CaseStatus }; own: true };
    'POST /mf/collections/cases/:caseId/promises': {
      body: OfTenant & { amount: number; promisedDate: string; notes: string };
      own: true;
    };

    'POST /mf/collections/actions': {
      /**
       * The case, loan and client are named only when an action is added. An edit has no field for
       * them.
       */
      body: OfTenant & ActionDetails & { caseId: string; loanId: string; clientId: string };
    };
    'PUT /mf/collections/actions/:actionId': { body: Required<ActionDetails> & EditReason };

    'GET /mf/reminders': { query: OfTenant; reply: { reminders?: Reminder[] } };
    'POST /mf/reminders/send-dues': { body: OfTenant & { channel: Channel }; reply: { dispatched: number } };
  }
}
