/*
 * Holds the lists that the recruiting screens share, with lookups by id. Interviews and offers are
 * fetched as plain lists and exported in joined form, with names and job titles taken from the
 * candidates and requisitions. Renewal acts on the fetched lists, and the joined ones are derived
 * from them.
 */
import type { ServedOffer } from '#contract/recruiting/candidate-requests.ts';
import type { Interview } from '#contract/recruiting/interview.ts';
import type { ServedJob } from '#contract/recruiting/job-requests.ts';
import { joined } from '#core/requests/joined.ts';
import { hrData } from '#features/hr/hr-data.ts';
import { findEmployee } from '#features/hr/people.ts';

export const requisitions = hrData.list('GET /hr-payroll/requisitions', 'requisitions?');
export const candidates = hrData.list('GET /hr-payroll/candidates', 'candidates?');
export const pipelineTemplates = hrData.list('GET /hr-payroll/pipelines', 'pipelines?', {
  query: { isTemplate: true },
});

/**
 * Not exported: other modules get the joined versions below.
 */
const listedInterviews = hrData.list('GET /hr-payroll/interviews', 'interviews?');
const listedOffers = hrData.list('GET /hr-payroll/offers', 'offers?');

/**
 * Looks through loaded data alone, so undefined can mean an unknown id or a list that has not
 * arrived.
 */
export const findJob = (id: string | undefined) => requisitions.data?.find((job) => job.requisitionId === id);
export const findCandidate = (id: string) => candidates.data?.find((candidate) => candidate.candidateId === id);

/** An interview or an offer names its people and its job by their ids alone. */
export const interviews = joined(
  [listedInterviews],
  () =>
    (listedInterviews.data ?? []).map((interview: Interview) => ({
      ...interview,
      candidateName: findCandidate(interview.candidateId)?.fullName,
      requisitionTitle: findJob(interview.requisitionId)?.title,
    })),
  [candidates, requisitions],
);

export type ListedInterview = NonNullable<typeof interviews.data>[number];

/**
 * An offer whose candidate is not found stays in the list with an undefined name. Its own job
 * title goes first, and the candidate's fills in when it has none.
 */
export const offers = joined(
  [listedOffers],
  () =>
    (listedOffers.data ?? []).map((offer: ServedOffer) => {
      const candidate = findCandidate(offer.candidateId);
      return {
        ...offer,
        candidateName: candidate?.fullName,
        requisitionTitle: offer.requisitionTitle ?? candidate?.requisitionTitle,
      };
    }),
  [candidates],
);

export type ListedOffer = NonNullable<typeof offers.data>[number];

/** One step of hiring touches several lists: an accepted offer moves its candidate and may fill the job. */
export const recruitingRecords = {
  // The pipeline templates are not renewed here.
  renew: (maxAgeMs: number) =>
    [requisitions, candidates, listedInterviews, listedOffers].forEach((list) => list.renew(maxAgeMs)),
};

/**
 * Without a number the first 8 characters of the id are used: "3f2a91bc-77d0" gives "#3f2a91bc".
 */
export const jobNumber = ({ requisitionNumber, requisitionId }: ServedJob) =>
  `#${requisitionNumber || requisitionId.slice(0, 8)}`;

/**
 * An id with no matching employee is returned as it is.
 */
export const employeeName = (id = '') => findEmployee(id)?.fullName ?? id;
