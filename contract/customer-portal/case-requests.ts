/*
 * Types what a law firm's client sees in the customer portal, and the message the client can send
 * back. One request gives a `LegalSummary` of cases, tasks, appointments and documents; a second
 * takes a `matterId` from it and gives that case in full, either bare or wrapped in `matter`.
 * Documents and reports are fetched by their own ids as a `SharedFile`. The requests carry the
 * session in the query, the posted message included. Apart from ids and a few dates, little is
 * guaranteed, so a screen has to cope with gaps.
 */
import type { Activity, Filing, Hearing, HearingReport, Litigation, ThreadComment } from '../attorneys/case-records.ts';
import type { Milestone } from '../attorneys/matter.ts';
import type { InlineFile } from '../attorneys/task-requests.ts';
import type { PortalInvoice } from './invoice-requests.ts';
import type { OfSession } from './session-requests.ts';

export const MOST_MESSAGE_FILES = 3;
/**
 * 7 × 1,024 × 1,024 = 7,340,032 bytes.
 */
export const MOST_MESSAGE_BYTES = 7 * 1024 * 1024;

export interface CaseUpdate {
  title?: string;
  kind?: string;
  occurredAt?: string;
  summary?: string;
}

export interface SharedDocument {
  documentId: string;
  title?: string;
  category?: string;
  matterTitle?: string;
  matterNo?: string;
  publishedAt?: string;
  externalUrl?: string;
  downloadable?: boolean;
}

/**
 * An interface cannot make an inherited required member optional, so `activityId` is taken out
 * first and declared again. Code that needs the id, as to send a message about the activity, has
 * to check that it is there.
 */
export interface SharedActivity extends Omit<Activity, 'activityId'> {
  activityId?: string;
  title?: string;
  attachments?: SharedDocument[];
  comments?: ThreadComment[];
}

export interface ClientTask {
  taskId: string;
  title?: string;
  status?: string;
  assignedAt?: string;
  completedAt?: string;
  dueDate?: string;
  activityCount?: number;
  lastActivityAt?: string;
  progressPercent?: number;
  nextMilestone?: string;
  comments?: ThreadComment[];
}

/**
 * Only the start is certain; an appointment may come without an end, a title or a place.
 */
export interface ClientAppointment {
  title?: string;
  type?: string;
  startsAt: string;
  endsAt?: string;
  status?: string;
  meetingMode?: string;
  location?: string;
  withNames?: string[];
  matterTitle?: string;
  purpose?: string;
  agenda?: string[];
}

/**
 * The price, the preview, the draft and the download paths are all optional and not tied to
 * `unlocked` by the type, so check the member itself before using it.
 */
export interface DocumentJob {
  jobId: string;
  title?: string;
  unlocked?: boolean;
  priceTzs?: number;
  preview?: { heading?: string; subheading?: string; freeText?: string };
  draftText?: string;
  downloadPdfPath?: string;
  downloadDocxPath?: string;
  buyUrl?: string;
}

/**
 * A hearing without its own id and its case's: it is read inside a `ClientCase`, which has the
 * `matterId`, and nothing here can be used to ask for one hearing.
 */
export type Proceeding = Omit<Hearing, 'hearingId' | 'matterId'>;
export type ProceedingReport = Partial<HearingReport>;

/** The list gives the members down to `timelinePreview`, and the case's own request all of them. */
export interface ClientCase {
  matterId: string;
  matterNo?: string;
  title?: string;
  status?: string;
  courtName?: string;
  caseNumber?: string;
  nextHearingAt?: string;
  progressPercent?: number;
  milestones?: Milestone[];
  timelinePreview?: CaseUpdate[];
  hearings?: Proceeding[];
  hearingReports?: ProceedingReport[];
  activities?: SharedActivity[];
  documents?: SharedDocument[];
  /**
   * Only these three members of a filing are typed here; one that is needed on screen has to be
   * added to the `Pick`.
   */
  filings?: Pick<Filing, 'title' | 'dueAt' | 'filedAt'>[];
  upcomingReminders?: { sendAt: string }[];
  comments?: ThreadComment[];
  appointments?: ClientAppointment[];
  timeline?: CaseUpdate[];
  litigation?: Litigation;
  compliance?: { engagementSubtype?: string; institutions?: string[]; renewalAt?: string };
  invoices?: PortalInvoice[];
}

/**
 * Each list may be absent, which a reader should treat like an empty one. Cases here come in the
 * shorter form described at `ClientCase`.
 */
export interface LegalSummary {
  matters?: ClientCase[];
  docJobs?: DocumentJob[];
  engagementReports?: { reportId: string; title?: string; publishedAt?: string }[];
  activities?: SharedActivity[];
  tasks?: ClientTask[];
  appointments?: ClientAppointment[];
  documents?: SharedDocument[];
  staffWork?: { attorneysActive?: boolean };
}

/**
 * A file may come with its content inline or as a link to follow. The type demands neither, so
 * test for both before opening it.
 */
export type SharedFile = Partial<InlineFile> & { title?: string; externalUrl?: string };

/**
 * `recordId` means nothing without `kind`, which says whether it is the id of a case, an activity
 * or a task.
 */
export interface MessageTarget {
  kind: 'matter' | 'activity' | 'task';
  recordId: string;
}

declare module '#contract/requests.ts' {
  interface Requests {
    'GET /portals/customer/matters': { query: OfSession; reply: LegalSummary };
    'GET /portals/customer/matters/:matterId': { query: OfSession; reply: { matter: ClientCase } | ClientCase };
    'GET /portals/customer/matters/documents/:documentId/content': { query: OfSession; reply: SharedFile };
    'GET /portals/customer/engagement-reports/:reportId/pdf': { query: OfSession; reply: SharedFile };
    'POST /portals/customer/messages': {
      query: OfSession;
      /**
       * `files` is required, so a message of text alone sends an empty list.
       */
      body: MessageTarget & { body: string; files: InlineFile[] };
      own: true;
    };
  }
}
