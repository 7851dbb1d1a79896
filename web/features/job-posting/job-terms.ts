/*
 * Gives the employment and workplace types of a requisition their English and Swahili labels,
 * keyed by the requisition's own values, so a key must change together with the contract.
 */
import type { Requisition } from '#contract/recruiting/requisition.ts';
import { vocabulary } from '#ui/vocabulary.ts';

export const EMPLOYMENT_TYPES = vocabulary<Requisition['employmentType']>({
  'full-time': ['Full-time', 'Muda wote'],
  'part-time': ['Part-time', 'Muda mfupi'],
  contract: ['Contract', 'Mkataba'],
  intern: ['Intern', 'Mafunzo kazini'],
});

export const WORKPLACE_TYPES = vocabulary<Requisition['workplaceType']>({
  on_site: ['On-site', 'Ofisini'],
  remote: ['Remote', 'Kufanyia nyumbani'],
  hybrid: ['Hybrid', 'Mseto'],
});
