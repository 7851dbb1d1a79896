/*
 * Types the requests that create, list, edit, publish, send and export a client's engagement
 * reports, and those that keep their schedules. The block below merges its entries into the shared
 * `Requests` interface, each under its method and path, so nothing here runs. The shapes of
 * reports and schedules come from engagement-report.ts, and only the request bodies and filters
 * are put together here.
 */
import type { Channel, ChannelResults, Letter } from '#contract/documents/sending.ts';
import type { InlineFile } from '../task-requests.ts';
import type {
  AskedPeriod,
  ClientReceipts,
  EngagementReport,
  ReportSchedule,
  ReportSections,
  ScheduleInput,
} from './engagement-report.ts';

type Basics = { period: AskedPeriod; language: 'en' | 'sw' };
/**
 * `mode` may be left out here but not in `Attached`, so a body without it is read as one to
 * generate. `includeUnpublished` has the type `true`, so a caller has to send it and cannot send
 * false.
 */
type Generated = Basics & { mode?: 'generate'; polish: boolean; includeUnpublished: true; includeInternal?: boolean };
type Attached = Basics & InlineFile & { mode: 'attach' };

export type LibraryFilters = Partial<Record<'q' | 'status' | 'category' | 'source', string | undefined>>;

declare module '#contract/requests.ts' {
  interface Requests {
    'GET /attorneys/clients/:clientId/progress-report': { reply: { displayName?: string | undefined } };
    'POST /attorneys/clients/:clientId/engagement-reports': { body: Generated | Attached; reply: EngagementReport };
    'GET /attorneys/engagement-reports': {
      query: LibraryFilters & { limit: number };
      reply: { reports?: EngagementReport[] };
    };
    'GET /attorneys/engagement-reports/overview': {
      reply: { totalReports?: number; publishedReports?: number; clients?: ClientReceipts[] };
    };
    'GET /attorneys/engagement-reports/schedules': { reply: { schedules?: ReportSchedule[] } };
    'POST /attorneys/engagement-reports/schedules': { body: ScheduleInput };
    'DELETE /attorneys/engagement-reports/schedules/:scheduleId': {};
    'PATCH /attorneys/engagement-reports/:reportId': { body: { sections: ReportSections }; reply: EngagementReport };
    'DELETE /attorneys/engagement-reports/:reportId': {};
    'POST /attorneys/engagement-reports/:reportId/transition': {
      /**
       * A report cannot be moved back to a draft through this type. Publishing does not settle
       * visibility, which has its own request: `isOnPortal` also looks at `clientVisible`.
       */
      body: { to: 'review' | 'published' };
      reply: EngagementReport;
    };
    'POST /attorneys/engagement-reports/:reportId/visibility': { body: { clientVisible: boolean } };
    'POST /attorneys/engagement-reports/:reportId/attachment': { body: InlineFile };
    'POST /attorneys/engagement-reports/:reportId/send-whatsapp': { body: { phone: string }; sends: true };
    'POST /attorneys/engagement-reports/:reportId/send': {
      body: Letter & { channels: Channel[]; recipientPhone: string };
      reply: { channelResults: ChannelResults };
      own: true;
    };
    'GET /attorneys/engagement-reports/:reportId/export.pdf': { reply: Blob };
    'GET /attorneys/engagement-reports/:reportId/export.docx': { reply: Blob };
  }
}
