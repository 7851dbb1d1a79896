/*
 * Types the log of who opened which report, and the calls that mail a report or a filled form. A
 * mailed report travels as finished cells, whereas a form travels as the records behind it.
 */
import type { OfTenant } from '#contract/requests.ts';

export interface AccessLogEntry {
  at: string;
  userId?: string;
  userEmail?: string;
  /** A report's id, or `form.` and a form's. */
  reportId: string;
  action: string;
}

/**
 * Unlike a `ReportValue`, a mailed cell cannot be null or undefined, so gaps have to be filled
 * before sending.
 */
export type MailedCell = string | number;

interface MailedTable {
  columns: string[];
  rows: MailedCell[][];
}

interface Letter {
  title: string;
  to: string;
}

declare module '#contract/requests.ts' {
  interface Requests {
    'GET /mf/reports/access-log': { query: OfTenant & { limit: number }; reply: { entries?: AccessLogEntry[] } };
    'POST /mf/reports/access-log': {
      body: OfTenant & { reportId: string; action: string; detail: Partial<Record<string, string>> };
      own: true;
    };
    'POST /mf/reports/email': {
      /**
       * `title`, `to`, `columns` and `rows` lie directly in the body. The `summary` is rows
       * without headings, and each of the `sheets` brings a name, columns and rows of its own.
       */
      body: OfTenant &
        Letter &
        MailedTable & { reportId: string; summary: MailedCell[][]; sheets: (MailedTable & { name: string })[] };
    };
    'POST /mf/forms/email': {
      /** The records are sent whole, with all that the form was filled from. */
      body: OfTenant & Letter & { formId: string; client: { clientId: string }; loan: { loanId: string } | null };
    };
  }
}
