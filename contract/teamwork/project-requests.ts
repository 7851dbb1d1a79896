import type { OfTenant, Own } from '../requests.ts';
import type {
  BoqItem,
  BoqItemInput,
  BudgetLine,
  Claim,
  ClaimInput,
  Variation,
  VariationInput,
} from './project-money.ts';
import type { ProjectFlags, ProjectSettings } from './project-roles.ts';
import type { DiaryEntry, DiaryInput, ResourceInput, SiteResource, Snag, SnagInput } from './project-site.ts';
import type {
  CostEntry,
  HandoverCheck,
  OutlinedTask,
  Project,
  ProjectEvent,
  ProjectFigures,
  ProjectInput,
  ProjectStage,
} from './project.ts';

type Read<Reply> = { query: OfTenant; reply: Reply };
type Write<Body = unknown> = { body: OfTenant & Body };

type OwnRequests = Own<{
  'GET /teamwork/projects/portfolio': Read<{ projects: (Project & ProjectFigures)[] }>;
  'GET /teamwork/projects/:projectId': Read<{ project: Project; stages: ProjectStage[]; figures: ProjectFigures }>;
  'DELETE /teamwork/projects/:projectId': { query: OfTenant };
  'GET /teamwork/projects/:projectId/activity': Read<{ events: ProjectEvent[] }>;
  'POST /teamwork/projects/:projectId/claims': Write<ClaimInput> & { reply: { claim: Claim } };
  'POST /teamwork/snags/:snagId/close': Write;
  'GET /teamwork/templates': Read<{ templates: { templateId: string; name: string }[] }>;
}>;

declare module '#contract/requests.ts' {
  interface Requests extends OwnRequests {
    'GET /teamwork/projects': {
      query: OfTenant & { limit: number };
      reply: { projects?: Project[]; can?: ProjectFlags };
    };
    'POST /teamwork/projects': Write<ProjectInput> & { reply: { project: Project } };
    'PUT /teamwork/projects/:projectId': Write<ProjectInput>;
    'GET /teamwork/projects/settings': Read<{ settings?: ProjectSettings; can?: ProjectFlags }>;
    'PUT /teamwork/projects/settings': Write<{ settings: ProjectSettings }> & {
      reply: { rejected?: { key: string; reason: string }[] };
    };
    'GET /teamwork/projects/catalog': { reply: { permissions?: (string | { key: string })[] } };
    'POST /teamwork/templates': Write<{ name: string; fromProjectId: string; description?: string }>;

    'GET /teamwork/projects/:projectId/wbs': Read<{ tasks: OutlinedTask[]; percentComplete?: number | undefined }>;
    'POST /teamwork/projects/:projectId/baseline': Write<{ overwrite: boolean }> & {
      reply: { frozen?: number; skipped?: number };
    };
    'GET /teamwork/projects/:projectId/handover-check': Read<HandoverCheck>;

    'GET /teamwork/projects/:projectId/boq': Read<{ items: BoqItem[] }>;
    'POST /teamwork/projects/:projectId/boq': Write<BoqItemInput>;
    'PUT /teamwork/boq/:boqItemId': Write<BoqItemInput>;
    'GET /teamwork/projects/:projectId/budget': Read<{ lines: BudgetLine[] }>;
    'PUT /teamwork/projects/:projectId/budget': Write<{ lines: Omit<BudgetLine, 'revisedAmount'>[] }>;
    'GET /teamwork/projects/cost-entries': {
      query: OfTenant & { projectId: string; limit: number; search?: string | undefined };
      reply: { entries: CostEntry[]; total: number };
    };
    'POST /teamwork/projects/cost-entries/retag': Write<{ journalEntryIds: string[]; projectId: string | null }> & {
      reply: { journalEntriesMatched?: number };
    };

    /** Production: until a claim is certified, its values follow the priced work list, here and on the certificate. */
    'GET /teamwork/projects/:projectId/claims': Read<{ claims: Claim[]; certifiedTotal: number }>;
    'GET /teamwork/claims/:claimId': Read<{ claim?: Claim }>;
    /**
     * Production: a company with a VRN charges VAT on top of the work. The invoice is for the work less retention, with
     * the withholding tax entered as kept back, so its balance is the net; a second one, due when the project ends, is for
     * the retention. A claim whose invoice is voided, deleted or credited in full awaits a decision again, and a credit
     * takes the retention back on its own day, until it is voided or deleted. `invoiceDate` is our own field: a certificate
     * that comes late is invoiced on its own day. Where the day or the customer of that invoice is corrected, its
     * withholding tax and the retention go along.
     */
    'POST /teamwork/claims/:claimId/certify': Write<{ raiseInvoice: boolean; invoiceDate?: string }> & {
      reply: { invoiceError?: string | undefined };
    };
    /** Production: a certified claim too, whose invoices are voided with it. With payments on one it is refused. */
    'POST /teamwork/claims/:claimId/reject': Write<{ reason: string }>;
    'GET /teamwork/projects/:projectId/variations': Read<{ variations: Variation[]; approvedTotal: number }>;
    'POST /teamwork/projects/:projectId/variations': Write<VariationInput>;
    'POST /teamwork/variations/:variationId/approve': Write;
    'POST /teamwork/variations/:variationId/reject': Write<{ reason: string }>;

    'GET /teamwork/resources': Read<{ resources: SiteResource[] }>;
    'POST /teamwork/resources': Write<ResourceInput>;
    'PUT /teamwork/resources/:resourceId': Write<ResourceInput>;
    'GET /teamwork/projects/:projectId/site-diary': Read<{ entries: DiaryEntry[] }>;
    'POST /teamwork/projects/:projectId/site-diary': Write<DiaryInput>;
    /** Its `photos` join those of the entry. */
    'PUT /teamwork/site-diary/:diaryId': Write<DiaryInput> & { updates: boolean };
    'GET /teamwork/projects/:projectId/snags': Read<{ snags: Snag[] }>;
    'POST /teamwork/projects/:projectId/snags': Write<SnagInput>;
  }
}
