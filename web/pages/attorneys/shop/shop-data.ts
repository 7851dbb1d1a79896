/*
 * Holds the template and job lists that the shop's screens and forms share, along with the wording
 * of each job status.
 */
import { vocabulary } from '#ui/vocabulary.ts';
import { firm } from '../firm-data.ts';

export const docTemplates = firm.list('GET /attorneys/doc-templates', 'templates?');
export const docJobs = firm.list('GET /attorneys/doc-jobs', 'jobs?');

/**
 * Gives undefined both for an unknown id and while the templates haven't loaded, so callers can't
 * tell the two apart.
 */
export const templateOf = (id: string) => docTemplates.data?.find(({ templateId }) => templateId === id);

export const jobStatuses = vocabulary<string>({
  draft: ['Draft', 'Rasimu'],
  submitted: ['Submitted', 'Limewasilishwa', 'info'],
  awaiting_payment: ['Awaiting payment', 'Linasubiri malipo', 'warning'],
  paid: ['Paid — ready to review', 'Limelipiwa — tayari kukaguliwa', 'accent'],
  in_review: ['In review', 'Linakaguliwa', 'info'],
  sealed: ['Sealed', 'Limegongwa muhuri', 'success'],
  delivered: ['Delivered', 'Limekabidhiwa', 'success'],
  cancelled: ['Cancelled', 'Limeghairiwa'],
});
