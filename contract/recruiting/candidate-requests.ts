import type { OfTenant } from '../requests.ts';
import type { Candidate, CandidateStage } from './candidate.ts';
import type { Interview, InterviewInput, VideoConnection } from './interview.ts';
import type { ServedActivity } from './job-requests.ts';
import type { Offer, OfferInput, OfferStep } from './offer.ts';

type CandidateBasis = 'candidateId' | 'requisitionId' | 'fullName' | 'stage';

/** A candidate as a server gives them: they may lack whatever was left empty. */
export type ServedCandidate = Pick<Candidate, CandidateBasis> & Partial<Candidate>;

type Texts = Record<'fullName' | 'email' | 'phone' | 'nationality' | 'candidateLocation' | 'locationCity', string>;

/** An empty text clears its field. Of the rest, what is empty is left out, unless it clears a stored value. */
type CandidateProfile = Texts &
  Pick<Candidate, 'source' | 'gender'> & { experienceYears?: number | null; expectedSalary?: number | null };

type OfferBasis = 'offerId' | 'candidateId' | 'status';

/** It names its job, but not its candidate. */
export type ServedOffer = Pick<Offer, OfferBasis> & Partial<Offer>;

/** The employee that the hire made, if it made one. */
interface HireOutcome {
  createdEmployee?: unknown;
}

declare module '#contract/requests.ts' {
  interface Requests {
    'GET /hr-payroll/candidates': { query: OfTenant; reply: { candidates?: ServedCandidate[] } };
    'POST /hr-payroll/candidates': {
      body: OfTenant & { requisitionId: string } & CandidateProfile;
      own: true;
    };
    'PATCH /hr-payroll/candidates/:candidateId': {
      body: OfTenant & (CandidateProfile | { rating: number } | { notes: string });
    };
    /**
     * Production: a hire links whoever is active in HR with the same e-mail address and first name, or with the same e-mail
     * address or phone number and the same names in any order, also by an accepted offer, and makes no second employee. The
     * address alone may be a family's.
     */
    'POST /hr-payroll/candidates/:candidateId/stage': {
      body: OfTenant & { stage: CandidateStage };
      reply: HireOutcome;
    };
    'POST /hr-payroll/candidates/:candidateId/screen': { body: OfTenant };
    'GET /hr-payroll/candidates/:candidateId/activity': {
      query: OfTenant;
      reply: { activity?: ServedActivity[] };
      own: true;
    };
    /** A file that came with an application. */
    'GET /hr-payroll/candidates/:candidateId/files/:fileName': { query: OfTenant; reply: Blob; own: true };

    'GET /hr-payroll/interviews': { query: OfTenant; reply: { interviews?: Interview[] } };
    /** An online meeting gets its link from the connected service. */
    'POST /hr-payroll/interviews': { body: OfTenant & InterviewInput; own: true };
    'POST /hr-payroll/interviews/:interviewId/status': {
      body: OfTenant & { status: Interview['status'] };
      own: true;
    };

    'GET /hr-payroll/integrations/video/connections': {
      query: OfTenant;
      reply: { connections?: VideoConnection[] };
    };
    /** `service` is `zoom` or `google`. */
    'GET /hr-payroll/integrations/:service/start': {
      query: OfTenant;
      reply: { authorizationUrl?: string; error?: string };
    };
    'DELETE /hr-payroll/integrations/:service': { query: OfTenant; body: OfTenant };

    'GET /hr-payroll/offers': { query: OfTenant; reply: { offers?: ServedOffer[] } };
    'POST /hr-payroll/offers': {
      body: OfTenant & OfferInput & { createdByUserId: string };
    };
    'POST /hr-payroll/offers/:offerId/status': { body: OfTenant & { status: OfferStep }; reply: HireOutcome };
  }
}
