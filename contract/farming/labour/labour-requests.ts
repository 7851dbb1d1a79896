/*
 * Types the labour, pay and project requests under `/contract-farming` by their query, body and
 * reply. Nothing here runs: the imports are type-only and the result is merged into the shared
 * `Requests` interface. Bodies are inferred from the schemas that check them, so a changed schema
 * shows up as a type error at the callers. Some requests pass through `Own` first and are
 * inherited; the others are written straight into the interface.
 */
import type * as v from 'valibot';
import type { Own } from '../../requests.ts';
import type {
  entryChanges,
  entryInput,
  FarmWorker,
  groupInput,
  GroupMember,
  jobInput,
  PieceRateJob,
  Subject,
  WorkerGroup,
  workerInput,
  WorkerPerformance,
  WorkLogEntry,
} from './labour-records.ts';
import type { Advance, advanceInput, ExpenseGroup, expenseGroupInput, WeeklyRun, WeeklySettlement } from './pay.ts';
import type {
  attachmentInput,
  CustomFieldDef,
  FarmProject,
  fieldDefInput,
  ProjectDetail,
  projectInput,
  stageInput,
  taskInput,
} from './projects.ts';

/**
 * Uses the input side of the schema, the shape before parsing, so fields with a default may be
 * left out. A new worker can be sent without `workerType`, though the parsed record has one.
 */
interface Sends<Schema extends v.GenericSchema> {
  body: v.InferInput<Schema>;
}

/** A form sends the whole record; a dashboard's edit panel sends one field. */
interface Patches<Schema extends v.GenericSchema> {
  /**
   * No field is required, so even an empty object fits the type, but a field that is sent keeps
   * the schema's type.
   */
  body: Partial<v.InferInput<Schema>>;
}

/**
 * For requests whose path says everything. The body is still an object, and `never` makes any
 * property in it a type error.
 */
interface Action {
  body: Record<string, never>;
}

/**
 * Each filter is text and may be left out; only `limit` is a number. `Narrowed<'status'>` allows
 * `{ status: 'draft', limit: 20 }`.
 */
type Narrowed<Key extends string> = Partial<Record<Key, string>> & { limit?: number };
/**
 * `keyof Subject` adds `workerId` and `groupId`, so these names follow that type.
 */
type EntryFilter = 'from' | 'to' | 'projectId' | 'linkedActivityId' | 'plotId' | 'subPlotId' | 'status' | keyof Subject;

/**
 * Only the worker is sure to come. A reader has to allow for each of the lists being absent, not
 * just empty.
 */
export interface WorkerDetail {
  worker: FarmWorker;
  logs?: WorkLogEntry[];
  advances?: Advance[];
  recentSettlements?: WeeklySettlement[];
}

/**
 * Kept as one map because the whole of it goes through `Own` before `Requests` extends the result.
 * An interface can extend only a type whose members are known statically, so the paths must stay
 * literal.
 */
type OwnChoices = Own<{
  'GET /contract-farming/workers/:workerId': { reply: WorkerDetail };
  'GET /contract-farming/worker-groups': { reply: { groups?: WorkerGroup[] } };
  'GET /contract-farming/worker-groups/:groupId': {
    /**
     * A member comes back as it was sent, perhaps with a name added. Without one, the name has to
     * be found through `workerId`.
     */
    reply: { group: WorkerGroup; groupMembers?: (GroupMember & { workerName?: string })[]; logs?: WorkLogEntry[] };
  };
  'GET /contract-farming/piece-rate-jobs': { reply: { jobs?: PieceRateJob[] } };
  'POST /contract-farming/work-log/:logId/dispute': Action & { reply: { log?: WorkLogEntry } };
  'POST /contract-farming/expense-groups': Sends<typeof expenseGroupInput>;
  'GET /contract-farming/projects/:projectId': { reply: ProjectDetail };
  'POST /contract-farming/projects/:projectId/tasks': Sends<typeof taskInput>;
  'PUT /contract-farming/projects/:projectId/tasks/:taskId': Sends<typeof taskInput>;
  'DELETE /contract-farming/projects/:projectId/tasks/:taskId': {};
  'POST /contract-farming/attachments': Sends<typeof attachmentInput>;
  'GET /contract-farming/attachments/:attachmentId/file': { reply: Blob };
}>;

/**
 * Adds to the interface in that module and does not replace it. The imports above are needed for
 * this: in a file without any import or export, the same block would declare a module instead of
 * extending one.
 */
declare module '#contract/requests.ts' {
  // A path written below must not also stand in `OwnChoices` with an incompatible type, because an
  // interface cannot redefine an inherited member that way.
  interface Requests extends OwnChoices {
    'GET /contract-farming/workers': {
      query: Narrowed<'type' | 'status' | 'q' | 'groupId'>;
      reply: { workers: FarmWorker[] };
    };
    'POST /contract-farming/workers': Sends<typeof workerInput> & { reply: { worker: FarmWorker } };
    'PATCH /contract-farming/workers/:workerId': Patches<typeof workerInput> & { reply: { worker: FarmWorker } };
    'DELETE /contract-farming/workers/:workerId': { body: { reason: string } };
    'POST /contract-farming/workers/:workerId/photo': { body: { dataUrl: string } };
    'GET /contract-farming/workers/:workerId/performance': { reply: WorkerPerformance };

    'POST /contract-farming/worker-groups': Sends<typeof groupInput>;
    'PATCH /contract-farming/worker-groups/:groupId': Patches<typeof groupInput>;
    'POST /contract-farming/worker-groups/:groupId/members': { body: { members: GroupMember[] } };
    'DELETE /contract-farming/worker-groups/:groupId/members/:workerId': {};

    'POST /contract-farming/piece-rate-jobs': Sends<typeof jobInput> & { reply: { job: PieceRateJob } };
    'PATCH /contract-farming/piece-rate-jobs/:jobId': Patches<typeof jobInput>;

    'GET /contract-farming/work-log': { query: Narrowed<EntryFilter>; reply: { logs?: WorkLogEntry[] } };
    'POST /contract-farming/work-log': Sends<typeof entryInput> & { reply: { log?: WorkLogEntry } };
    'PATCH /contract-farming/work-log/:logId': Sends<typeof entryChanges> & { reply: { log?: WorkLogEntry } };
    'DELETE /contract-farming/work-log/:logId': {};
    'POST /contract-farming/work-log/:logId/approve': Action & { reply: { log?: WorkLogEntry } };

    'GET /contract-farming/advances': { query: Narrowed<'status' | keyof Subject>; reply: { advances?: Advance[] } };
    'POST /contract-farming/advances': Sends<typeof advanceInput>;
    /** Production: only while nothing of it has been deducted. Its journal entry is taken back too. */
    'POST /contract-farming/advances/:advanceId/cancel': Action & { own: true };

    'GET /contract-farming/weekly-settlements': {
      /**
       * The same filters as for the advances: status, worker, group and limit.
       */
      query: Narrowed<'status' | keyof Subject>;
      reply: { settlements?: WeeklySettlement[] };
    };
    'GET /contract-farming/weekly-settlements/:settlementId': {
      /**
       * The settlement is optional even when asked for by id, so a caller must handle a reply
       * without one.
       */
      reply: { settlement?: WeeklySettlement; logs?: WorkLogEntry[] };
    };
    'POST /contract-farming/weekly-settlements/preview': {
      /**
       * The same body as the request that creates the settlements, so a run can be previewed and
       * then sent unchanged. The preview's drafts promise no more than a net amount, and even that
       * may be missing.
       */
      body: WeeklyRun;
      reply: { drafts?: { netPayableTzs?: number }[] };
    };
    'POST /contract-farming/weekly-settlements': { body: WeeklyRun; reply: { created: WeeklySettlement[] } };
    'POST /contract-farming/weekly-settlements/:settlementId/approve': Action;
    /** Production: `payDate` is our own field: wages that were paid on another day are booked on that one. */
    'POST /contract-farming/weekly-settlements/:settlementId/pay': { body: { payDate?: string } };
    /**
     * Production: frees the work-log entries and the advances that were deducted, and takes a paid settlement's expense
     * out of the books.
     */
    'POST /contract-farming/weekly-settlements/:settlementId/cancel': Action & { own: true };

    'GET /contract-farming/expense-groups': {
      query: Narrowed<'status' | 'projectId' | 'q'>;
      reply: { groups?: ExpenseGroup[] };
    };
    'POST /contract-farming/expense-groups/:expenseGroupId/post': Action;

    'GET /contract-farming/projects': {
      query: Narrowed<'status' | 'q' | 'tenantId'>;
      reply: { projects?: FarmProject[] };
    };
    'POST /contract-farming/projects': Sends<typeof projectInput>;
    'PATCH /contract-farming/projects/:projectId': Patches<typeof projectInput>;
    'POST /contract-farming/projects/:projectId/advance-stage': Sends<typeof stageInput>;
    'DELETE /contract-farming/attachments/:attachmentId': {};

    'GET /contract-farming/custom-fields': { query: { entityType: string }; reply: { defs?: CustomFieldDef[] } };
    'POST /contract-farming/custom-fields': Sends<typeof fieldDefInput>;
    'DELETE /contract-farming/custom-fields/:fieldDefId': {};
  }
}
