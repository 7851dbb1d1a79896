/*
 * Types the back-office calls for end-of-day runs, audit logs, the trash, credit reports and
 * complaints. Nothing here runs: the entries merge into the shared `Requests` interface at compile
 * time, and the key of each, a method and a path, ties the query and body of a call to its reply.
 * The records themselves come from the neighbouring modules, so a change to one of those shapes
 * reaches the calls by itself.
 */
import type { ListedOrBare, OfTenant } from '#contract/requests.ts';
import type { Channel } from '../lending-policy.ts';
import type { Acting } from '../loans/loan-requests.ts';
import type { CreditReport } from '../reports/credit-report.ts';
import type { Complaint, ComplaintDetails } from './complaint.ts';
import type { AuditEntry, EodRun, TrashItem } from './office-records.ts';

/**
 * The filters are all optional and hold plain strings, so several records are asked for through
 * one text in `entityIds`, not through an array.
 */
interface AuditQuery {
  entityType?: string;
  userId?: string;
  /** Joined by commas. */
  entityIds?: string;
  clientId?: string;
}

/**
 * `Pick` keeps the optional marks of `Complaint`: what may be absent there may be absent here too.
 */
type NewComplaint = Pick<
  Complaint,
  'clientId' | 'loanId' | 'category' | 'subject' | 'description' | 'assignedToUserId'
>;

/**
 * The imports above make this a module, and so the block adds to `Requests` instead of declaring a
 * new module of that name. A key that is declared twice with different types does not compile.
 */
declare module '#contract/requests.ts' {
  interface Requests {
    'GET /mf/eod/runs': { query: OfTenant; reply: ListedOrBare<'runs?', EodRun> };
    /**
     * A date that was done already is refused as `eod_already_completed`, with its `run`. Production: once that run was
     * deleted, the next one judges the write-offs of its date by the limit that holds now.
     */
    'POST /mf/eod/run': { body: OfTenant & { runDate: string }; reply: EodRun };
    'DELETE /mf/eod/:eodRunId': { body: Acting };

    'GET /mf/audit-logs': { query: OfTenant & AuditQuery; reply: ListedOrBare<'logs?', AuditEntry> };

    'GET /mf/trash': { query: OfTenant; reply: { items?: TrashItem[] } };
    'DELETE /mf/trash/:resourceType/:resourceId': { query: OfTenant; body: OfTenant & Acting };

    'GET /mf/credit-reports': { query: OfTenant; reply: ListedOrBare<'reports?', CreditReport> };
    'POST /mf/credit-reports/generate': {
      body: OfTenant & { clientId: string; generatedByUserId: string };
      /**
       * The reply has no `reportId`. A caller that goes on to the PDF or to sending the report has
       * to take the id from the list.
       */
      reply: Pick<CreditReport, 'creditScore' | 'riskGrade'>;
    };
    'GET /mf/credit-reports/:reportId/pdf': { query: { lang?: 'sw' }; reply: Blob };
    'POST /mf/credit-reports/:reportId/send': { body: { channel: Channel | 'email'; lang?: 'sw' }; own: true };
    'GET /mf/crb-export': { query: OfTenant & { institutionName?: string }; reply: Blob };

    'GET /mf/complaints': { query: OfTenant; reply: { complaints?: Complaint[] } };
    'POST /mf/complaints': { body: OfTenant & NewComplaint; reply: Pick<Complaint, 'complaintNumber'> };
    'PUT /mf/complaints/:complaintId': { body: Required<ComplaintDetails> & { editReason: string } };
  }
}
