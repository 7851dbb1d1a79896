/*
 * Holds the bilingual wording that the project pages share: vocabularies that turn a stored code
 * into a label, and plain words for headings and fields. A vocabulary entry lists the English, the
 * Swahili and, for statuses and decisions, a tone. The keys are the stored codes, so they must
 * match the contract types, while the texts can change freely.
 */
import type { CostCode } from '#contract/teamwork/project-money.ts';
import type { Project } from '#contract/teamwork/project.ts';
import type { TaskStatus } from '#contract/teamwork/task.ts';
import { lang } from '#core/language.ts';
import { vocabulary } from '#ui/vocabulary.ts';

/**
 * The type argument ties the keys to the project's status type. These options feed both the status
 * field of the project form and the status filter of the portfolio.
 */
export const projectStatuses = vocabulary<Project['status']>({
  planned: ['Planned', 'Umepangwa', 'neutral'],
  active: ['Active', 'Unaendelea', 'info'],
  on_hold: ['On hold', 'Umesitishwa', 'warning'],
  completed: ['Completed', 'Umekamilika', 'success'],
  cancelled: ['Cancelled', 'Umeghairiwa', 'neutral'],
});

/**
 * Kept apart from the project statuses because the codes differ (a task has 'pending' and no
 * 'on_hold') and because Swahili agrees with the noun: a completed project is 'Umekamilika', a
 * completed task 'Imekamilika'.
 */
export const planStatuses = vocabulary<TaskStatus>({
  pending: ['Pending', 'Inasubiri', 'neutral'],
  in_progress: ['In progress', 'Inaendelea', 'info'],
  completed: ['Completed', 'Imekamilika', 'success'],
  cancelled: ['Cancelled', 'Imeghairiwa', 'neutral'],
});

/** Of claims, changes and snags. */
export const decisions = vocabulary({
  draft: ['Draft', 'Rasimu', 'neutral'],
  submitted: ['Submitted', 'Imewasilishwa', 'warning'],
  certified: ['Certified', 'Imethibitishwa', 'success'],
  approved: ['Approved', 'Imeidhinishwa', 'success'],
  rejected: ['Rejected', 'Imekataliwa', 'danger'],
  open: ['Open', 'Iko wazi', 'warning'],
  closed: ['Closed', 'Imefungwa', 'success'],
});

/**
 * These entries carry no tone, unlike the statuses above.
 */
export const costCodes = vocabulary<CostCode>({
  material: ['Material', 'Vifaa'],
  labour: ['Labour', 'Nguvukazi'],
  plant: ['Plant', 'Mitambo'],
  subcontract: ['Subcontract', 'Mkandarasi mdogo'],
  preliminaries: ['Preliminaries', 'Maandalizi'],
  other: ['Other', 'Nyingine'],
});

/**
 * Puts a blank choice, shown as a dash, ahead of the real codes. `as const` keeps its type the
 * literal '' instead of any string, and building the list on each call lets the labels follow the
 * current language.
 */
export const costCodeOptions = () => [{ value: '' as const, label: '—' }, ...costCodes.options()];

export const PROJECT_WORDS = {
  project: () => lang('Project', 'Mradi'),
  newProject: () => lang('New Project', 'Mradi Mpya'),
  noProjects: () => lang('No projects yet', 'Bado hakuna miradi'),
  client: () => lang('Client', 'Mteja'),
  contract: () => lang('Contract', 'Mkataba'),
  budget: () => lang('Budget', 'Bajeti'),
  actualCost: () => lang('Actual cost', 'Gharama halisi'),
  profit: () => lang('Profit', 'Faida'),
  certified: () => lang('Certified', 'Imethibitishwa'),
  certificate: () => lang('Certificate', 'Cheti'),
  retention: () => lang('Retention', 'Zuio la dhamana'),
  withholdingTax: () => lang('Withholding tax', 'Kodi ya zuio'),
  progress: () => lang('Progress', 'Maendeleo'),
  costCode: () => lang('Cost code', 'Aina ya gharama'),
  value: () => lang('Value', 'Thamani'),
  start: () => lang('Start', 'Kuanza'),
  due: () => lang('Due', 'Mwisho'),
  notSet: () => lang('Not set', 'Haijawekwa'),
  saved: () => lang('Saved.', 'Imehifadhiwa.'),
  notSaved: () => lang('Could not save', 'Imeshindwa kuhifadhi'),
};
