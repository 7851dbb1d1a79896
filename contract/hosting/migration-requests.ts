/*
 * Types the routes under `/whmcs-connector/migrations` and the records that they exchange. A
 * destination is stored and tested, the old account is looked up, and then one of two POST routes
 * makes a job of accounts or of mailboxes. The `jobId` in its reply goes into the paths that read,
 * start, cancel or delete the job, and a task is restored by its own id below that. Making a job
 * and starting it are separate requests.
 */
import type { OfTenant } from '#contract/requests.ts';
import type { HostingMailbox } from './records.ts';

/**
 * The kind goes into the query that lists jobs, but `MigrationJob` does not carry it, so a caller
 * has to remember which list a job came from.
 */
export type JobKind = 'hosting' | 'email';

/**
 * The PUT route takes `Required<Destination>`, which removes the `?` but keeps `null`: `port` must
 * then be sent, and may be `null`. The API token is in that request's body and not in this record.
 */
export interface Destination {
  host: string;
  username: string;
  port?: number | null;
  verifyCertificate?: boolean;
}

/**
 * Password and token are both required strings, so the type does not tell which of them is in use.
 * The host is added by the requests that need it.
 */
export interface OldAccount {
  domain: string;
  username: string;
  password: string;
  apiToken: string;
}

/**
 * When a job is made from an archive, these fields are sent under other names: `path` as
 * `archivePath`, `name` as `archiveName` and `sizeBytes` as `archiveBytes`.
 */
export interface BackupArchive {
  path: string;
  name: string;
  sizeBytes: number;
}

export interface MigrationJob {
  jobId: string;
  label?: string;
  createdAt: string;
  status: string;
  /**
   * The whole object and each count in it may be missing. Check `tasks` before dividing: 3 done of
   * 4 is 75 percent, but 0 of 0 is `NaN`.
   */
  totals?: Partial<Record<'tasks' | 'tasksDone' | 'tasksFailed' | 'messagesCopied' | 'messagesSkipped', number>>;
}

export interface MigrationTask {
  taskId: string;
  name: string;
  status: string;
  log: string[];
  canRestore?: boolean;
}

/**
 * Each finding is optional, so a missing `source` is a different case from a `source` whose `ok`
 * is false.
 */
export interface PreparedMailbox {
  domain?: string;
  advice?: string;
  source?: { ok: boolean };
  destinationAccount?: { user?: string };
  mailboxExists?: boolean;
}

interface Verdict {
  ok: boolean;
  detail?: string;
}

/**
 * A verdict that is absent is neither a pass nor a failure. The entries of `checks` are verdicts
 * too, each with a name.
 */
export interface DestinationTest {
  controlPanel?: Verdict;
  imap?: Verdict;
  checks?: (Verdict & { name: string; privilege?: string })[];
}

/**
 * Nothing is optional, so the caller decides on each option and the type supplies no default.
 */
export interface HostingJobOptions {
  mode: string;
  ftpPort: number;
  ftpTls: string;
  destinationDirectory: string;
  transferThreads: number;
  restoreThreads: number;
  unrestrictedRestore: boolean;
  skipHomedir: boolean;
  skipDatabases: boolean;
  skipBandwidthData: boolean;
  copyResellerPrivileges: boolean;
  backupTransport: string;
  backupRemoteDirectory: string;
  notifyEmail: string;
}

export interface EmailJobOptions {
  skipFolders: string[];
  skipAllMailFolder: boolean;
  onlySince: string;
  maxMessageBytes: number;
  concurrency: number;
  provisionDestinationMailboxes: boolean;
  copyQuotas: boolean;
  resetExistingDestinationPasswords: boolean;
  resetSourceMailboxPasswords: boolean;
}

/**
 * The quota is in megabytes, while `HostingMailbox` gives sizes in bytes, so a quota that was read
 * from there has to be converted first.
 */
export interface MailboxMove {
  sourceEmail: string;
  sourcePassword: string;
  destinationEmail: string;
  destinationPassword: string;
  quotaMb?: number;
}

/**
 * The client id is text here, although the billing records allow a number, so convert it before
 * making the job.
 */
interface NewJob {
  label: string;
  source: OldAccount & { host: string };
  whmcsClientId: string;
  createdByUserId: string;
}

/**
 * `connector-requests.ts` has its own unexported copies of these two helpers. A change made here
 * does not reach the routes there.
 */
type Read<Reply, Query = unknown> = { query: OfTenant & Query; reply: Reply };
type Write<Body = unknown, Reply = unknown> = { body: OfTenant & Body; reply: Reply };

declare module '#contract/requests.ts' {
  interface Requests {
    'GET /whmcs-connector/migrations/destination': Read<{ destination?: Destination }>;
    'PUT /whmcs-connector/migrations/destination': Write<
      Required<Destination> & { apiToken: string; updatedByUserId: string },
      { destination?: Destination }
    >;
    'POST /whmcs-connector/migrations/destination/test': Write<unknown, DestinationTest>;
    'POST /whmcs-connector/migrations/destination/login-url': Write<
      { user: string; service: 'cpaneld' | 'webmaild' },
      { url: string }
    >;
    'POST /whmcs-connector/migrations/source/account': Write<
      OldAccount & { host: string },
      { username: string; backups: BackupArchive[] }
    > & { own: true };
    'POST /whmcs-connector/migrations/source/mailboxes': Write<OldAccount, { mailboxes?: HostingMailbox[] }>;
    'POST /whmcs-connector/migrations/prepare/mailbox': Write<
      { email: string; password: string; destination: { user: string; apiToken: string } },
      PreparedMailbox
    >;
    'POST /whmcs-connector/migrations/mailboxes/create': Write<
      { user: string; apiToken: string; mailboxes: { email: string }[] },
      { results?: { status: string; detail?: string; password?: string }[] }
    >;
    'POST /whmcs-connector/migrations/jobs/hosting': Write<
      NewJob & {
        /**
         * The three archive fields are optional one by one, so the compiler accepts a path without
         * its name or size.
         */
        accounts: {
          user: string;
          destinationUser: string;
          sourcePassword: string;
          archivePath?: string;
          archiveName?: string;
          archiveBytes?: number;
        }[];
        options: HostingJobOptions;
      },
      { job: MigrationJob }
    >;
    'POST /whmcs-connector/migrations/jobs/email': Write<
      NewJob & {
        mailboxes: MailboxMove[];
        rewriteFromDomain: string;
        rewriteToDomain: string;
        destinationCpanelUser: string;
        destinationApiToken: string;
        options: EmailJobOptions;
      },
      { job: MigrationJob; tasks?: MigrationTask[]; warnings?: string[] }
    >;
    'GET /whmcs-connector/migrations/jobs': Read<{ jobs?: MigrationJob[] }, { kind: JobKind }>;
    'GET /whmcs-connector/migrations/jobs/:jobId': Read<{ job: MigrationJob; tasks?: MigrationTask[] }>;
    'DELETE /whmcs-connector/migrations/jobs/:jobId': Read<unknown>;
    'POST /whmcs-connector/migrations/jobs/:jobId/start': Write;
    'POST /whmcs-connector/migrations/jobs/:jobId/cancel': Write;
    'POST /whmcs-connector/migrations/jobs/:jobId/tasks/:taskId/restore': Write;
    'GET /whmcs-connector/migrations/jobs/:jobId/credentials': Read<{
      credentials?: { mailbox: string; destinationPassword: string }[];
    }>;
  }
}
