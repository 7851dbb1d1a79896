/*
 * Defines the six collections that hold recruiting records: jobs, candidates, offers, forms,
 * pipelines and scorecards. Each ties a record type to its id field under the same module, and the
 * routes, the application intake and the demo read and write through these shared definitions.
 */
import type { Candidate } from '#contract/recruiting/candidate.ts';
import type { ApplicationForm, Pipeline, Scorecard } from '#contract/recruiting/library.ts';
import type { Offer } from '#contract/recruiting/offer.ts';
import type { Requisition } from '#contract/recruiting/requisition.ts';
import { defineCollection } from '#server/platform/store/collection.ts';

/**
 * Public pages know a job only by its slug and search for it across tenants, hence the index.
 */
export const requisitions = defineCollection<Requisition, 'requisitionId'>({
  name: 'recruiting-requisitions',
  module: 'hr_payroll',
  noun: 'job',
  idField: 'requisitionId',
  indexes: ['publicSlug'],
});

/**
 * Each public job card counts its applicants by requisitionId, so that lookup is indexed.
 */
export const candidates = defineCollection<Candidate, 'candidateId'>({
  name: 'recruiting-candidates',
  module: 'hr_payroll',
  noun: 'candidate',
  idField: 'candidateId',
  indexes: ['requisitionId'],
});

export const offers = defineCollection<Offer, 'offerId'>({
  name: 'recruiting-offers',
  module: 'hr_payroll',
  noun: 'offer',
  idField: 'offerId',
});

export const applicationForms = defineCollection<ApplicationForm, 'formId'>({
  name: 'recruiting-forms',
  module: 'hr_payroll',
  noun: 'form',
  idField: 'formId',
});

export const pipelines = defineCollection<Pipeline, 'pipelineId'>({
  name: 'recruiting-pipelines',
  module: 'hr_payroll',
  noun: 'pipeline',
  idField: 'pipelineId',
});

export const scorecards = defineCollection<Scorecard, 'scorecardId'>({
  name: 'recruiting-scorecards',
  module: 'hr_payroll',
  noun: 'scorecard',
  idField: 'scorecardId',
});
