/*
 * Adds the dashboard read and the report export to the shared table of requests, both bounded by
 * one period. It holds types only, which merge into `Requests` when the program is compiled.
 */
import type { OfTenant, PerBranch } from '../requests.ts';
import type { ExportReply, ReportKey } from './report-export.ts';
import type { ServedDashboard } from './served-dashboard.ts';

/** Instants in UTC. */
interface Bounds {
  periodStart: string;
  periodEnd: string;
}

declare module '#contract/requests.ts' {
  interface Requests {
    'GET /reporting/executive-dashboard': { query: OfTenant & PerBranch & Bounds; reply: ServedDashboard };
    'POST /reporting/export': {
      body: OfTenant & Bounds & { format: 'csv'; reportKey: ReportKey; requestedByUserId: string };
      reply: ExportReply;
    };
  }
}
