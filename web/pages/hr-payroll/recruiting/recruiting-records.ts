import type { Candidate } from '#contract/recruiting/candidate.ts';
import type { Interview } from '#contract/recruiting/interview.ts';
import type { Pipeline } from '#contract/recruiting/library.ts';
import type { Offer } from '#contract/recruiting/offer.ts';
import type { Requisition } from '#contract/recruiting/requisition.ts';
import { createResource } from '#core/resource.ts';
import { readList } from '#core/session/tenant-api.ts';
import { findEmployee } from '#features/hr/people.ts';

export const requisitions = createResource(() => readList<Requisition>('/hr-payroll/requisitions', 'requisitions'));
export const candidates = createResource(() => readList<Candidate>('/hr-payroll/candidates', 'candidates'));
export const interviews = createResource(() => readList<Interview>('/hr-payroll/interviews', 'interviews'));
export const offers = createResource(() => readList<Offer>('/hr-payroll/offers', 'offers'));

export const pipelineTemplates = createResource(() =>
  readList<Pipeline>('/hr-payroll/pipelines', 'pipelines', { isTemplate: true }),
);

const HIRING_LISTS = [requisitions, candidates, interviews, offers];

/** One step of hiring touches several lists: an accepted offer moves its candidate and may fill the job. */
export const recruitingRecords = {
  invalidate: () => HIRING_LISTS.forEach((list) => list.invalidate()),
  renew: (maxAgeMs: number) => HIRING_LISTS.forEach((list) => list.renew(maxAgeMs)),
};

export const recordPath = (kind: string, id: string) => `/hr-payroll/${kind}/${encodeURIComponent(id)}`;

export const findJob = (id: string | undefined) => requisitions.data?.find((job) => job.requisitionId === id);
export const findCandidate = (id: string) => candidates.data?.find((candidate) => candidate.candidateId === id);

export const employeeName = (id = '') => findEmployee(id)?.fullName ?? id;
