import type { OfTenant } from '../requests.ts';
import type { RecruitingActivity, Requisition, RequisitionStatus } from './requisition.ts';

/** A job as a server gives it: it may lack whatever was left empty. */
export type ServedJob = Pick<Requisition, 'requisitionId' | 'title'> & Partial<Requisition>;

type Basics = Pick<Requisition, 'title' | 'employmentType' | 'openings' | 'department' | 'hiringManagerUserId'>;

/** From the quick dialogs. An empty text clears its field. */
type QuickJob = Basics & { location: string; salaryRange: string; description: string };

/** From the wizard's first step. What is empty is left out, unless it clears what was saved before. */
export type JobDetails = Basics &
  Pick<Requisition, 'location' | 'workplaceType' | 'salaryMin' | 'salaryMax' | 'applicationDeadline'> & {
    salaryCurrency: string;
    salaryInterval: string;
    showSalaryOnBoard: boolean;
  };

interface JobPosting {
  descriptionHtml: string;
  requirements: string[];
  benefits: string[];
}

/** Some servers name the actor, who need not be an employee. */
export type ServedActivity = Partial<RecruitingActivity>;

declare module '#contract/requests.ts' {
  interface Requests {
    'GET /hr-payroll/requisitions': { query: OfTenant; reply: { requisitions?: ServedJob[] } };
    'POST /hr-payroll/requisitions': {
      body: OfTenant & (QuickJob | JobDetails) & { createdByUserId: string };
      reply: { requisitionId: string } | { requisition: { requisitionId: string } };
    };
    'PATCH /hr-payroll/requisitions/:requisitionId': {
      body: OfTenant & (QuickJob | JobDetails | JobPosting | { applyFormId: string });
    };
    'POST /hr-payroll/requisitions/:requisitionId/status': { body: OfTenant & { status: RequisitionStatus } };
    'POST /hr-payroll/requisitions/:requisitionId/publish': {
      body: OfTenant & { publicEnabled: true };
      reply: { publicSlug?: string };
    };
    'POST /hr-payroll/requisitions/:requisitionId/pipeline': { body: OfTenant & { pipelineId: string } };
    'POST /hr-payroll/requisitions/:requisitionId/scorecard': { body: OfTenant & { scorecardId: string } };
    'POST /hr-payroll/requisitions/:requisitionId/featured-image': {
      body: OfTenant & ({ filename: string; dataBase64: string } | { remove: true });
      reply: { featuredImageUrl?: string };
    };
    'GET /hr-payroll/requisitions/:requisitionId/activity': {
      query: OfTenant;
      reply: { activity?: ServedActivity[]; activities?: ServedActivity[] };
    };
  }
}
