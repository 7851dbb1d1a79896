/*
 * Types the requests for an event's messages, templates and automations, and for the SMS settings.
 * Each key joins an HTTP method and a path, and its value gives what is sent and what comes back.
 * The shapes declared first serve as the building blocks of those entries, and nothing here runs.
 */
import type { SmsBalance } from '../sms-credits/sms-credits.ts';
import type { AutomationRun, Automations, RuleWording } from './automation.ts';
import type { OurPath, Read, Removal, Write } from './event-requests.ts';
import type { JobAudience, NewSmsJob, SmsJob } from './sms-job.ts';

/**
 * Returned when the settings are read or saved. It has a masked user name and no password field;
 * the password appears only in the body of the save.
 */
export interface SmsLink {
  provider?: string;
  senderName?: string;
  maskedUsername?: string;
  enabled?: boolean;
  updatedAt?: string;
}

/**
 * Either language may be missing from what is read. Saving goes through `Required<Wording>`, so
 * both must then be sent.
 */
export interface Wording {
  bodySw?: string;
  bodyEn?: string;
}

export type SmsTemplate = Wording & { id: string; name: string };
export type ReportTemplate = Wording & { id: string; labelSw: string; labelEn: string; isCustom?: boolean };
/**
 * Joins a job's progress and counts to the texts and audience it was created with, so one row of
 * the list holds both.
 */
export type ListedJob = SmsJob & NewSmsJob & { createdAt?: string };

export interface SmsTab {
  jobs: ListedJob[];
  templates: SmsTemplate[];
  waTemplates: ReportTemplate[];
  waVarsHelp?: string;
  /** By audience key, with or without a phone. */
  audienceSizes: Partial<Record<string, number>>;
}

type TemplateInput = Required<Wording> & { name: string };
/**
 * Saving or deleting a WhatsApp template replies with this, and the list may be absent.
 */
type ReportTemplates = { templates?: ReportTemplate[] };

/**
 * Interfaces of one name merge, so these keys join those that `Requests` already has. Repeating a
 * key with a different type fails to compile.
 */
declare module '#contract/requests.ts' {
  interface Requests {
    'GET /solvane/events/:eventId/sms': Read<SmsTab> & OurPath;
    /**
     * Production: with a `text`, the reply tells how many get it and how many credits it takes from the balance. Without
     * enough of them, nothing of a job is sent.
     */
    'GET /solvane/events/:eventId/sms/audience-preview': Read<
      { count?: number; skippedNoPhone?: number; credits?: number },
      JobAudience & { text?: string }
    >;
    /** Production: `scheduledAt` becomes the moment of the send, since the list shows it. */
    'POST /solvane/events/:eventId/sms/jobs/:jobId/execute': Write<unknown, Partial<SmsJob> & { job?: SmsJob }>;
    'POST /solvane/events/:eventId/sms/templates': Write<TemplateInput> & OurPath;
    'PUT /solvane/events/:eventId/sms/templates/:templateId': Write<TemplateInput> & OurPath;
    'DELETE /solvane/events/:eventId/sms/templates/:templateId': Removal;
    'PUT /solvane/events/:eventId/whatsapp-templates/:styleId': Write<Required<Wording>, ReportTemplates>;
    'DELETE /solvane/events/:eventId/whatsapp-templates/:styleId': Removal & { reply: ReportTemplates };

    'GET /solvane/events/:eventId/automations': Read<Automations>;
    'PUT /solvane/events/:eventId/automations/:ruleId': Write<RuleWording>;
    'POST /solvane/events/:eventId/automations/:ruleId/switch': Write<{ active: boolean }> & OurPath;
    'POST /solvane/events/:eventId/automations/preview': Write<
      unknown,
      { preview?: { ruleKey: string; sent: number }[] }
    >;
    'GET /solvane/automation-sms-report': Read<
      { rows?: AutomationRun[]; kpis?: Partial<Record<'total' | 'delivered' | 'failed' | 'segments', number>> },
      { from: string; to: string; eventId?: string }
    >;

    'GET /solvane/settings/sms': Read<{ sms?: SmsLink | null }>;
    'PUT /solvane/settings/sms': Write<
      { provider: string; senderName: string; username: string; password: string },
      SmsLink
    >;
    'DELETE /solvane/settings/sms': Removal;
    'GET /solvane/settings/sms-balance': Read<SmsBalance>;
  }
}
