/*
 * Holds the wording that the filing pages share, in English and Swahili. Each entry is a function,
 * so `lang` is called when the text is needed and not once when the module loads. `errorWording`
 * gathers the phrases that the task forms use to report a failed request.
 */
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import type { FailureOptions } from '#core/requests/request.ts';

/**
 * Call an entry while drawing. A result kept in a module constant would stay in the language that
 * applied when it was made.
 */
export const FILING_WORDS = {
  filing: () => lang('Filing', 'Uwasilishaji'),
  filingType: () => lang('Filing Type', 'Aina ya Uwasilishaji'),
  activeFilings: () => lang('Active Filings', 'Mawasilisho Yanayoendelea'),
  newFiling: () => lang('New Filing', 'Uwasilishaji Mpya'),
  /** Without a filing, nothing is known to be on time. */
  noneEntered: () => lang('No filing has been entered yet.', 'Bado hakuna uwasilishaji uliowekwa.'),
  tasks: () => lang('Tasks', 'Kazi'),
  addTask: () => lang('Add Task', 'Ongeza Kazi'),
  assignTo: () => lang('Assign To', 'Mkabidhi'),
  priority: () => lang('Priority', 'Kipaumbele'),
  dueDate: () => lang('Due Date', 'Tarehe ya Mwisho'),
  filedOn: () => lang('Filed On', 'Tarehe ya Kuwasilisha'),
  filedBy: () => lang('Filed By', 'Aliyewasilisha'),
  authority: () => lang('Authority', 'Mamlaka'),
  upcoming: () => lang('Upcoming (30 days)', 'Yajayo (siku 30)'),
  filedThisYear: () => lang('Filed this FY', 'Yaliyowasilishwa mwaka huu'),
  nextDeadline: () => lang('Next deadline', 'Tarehe ya mwisho ijayo'),
  taxLiabilities: () => lang('Tax liabilities', 'Madeni ya kodi'),
  complianceReport: () => lang('Compliance Report', 'Ripoti ya Uzingatiaji'),
  documents: () => lang('Documents', 'Hati'),
  newDocument: () => lang('New Document', 'Hati Mpya'),
  documentDeleted: () => lang('Document deleted', 'Hati imefutwa'),
  textKept: () =>
    lang('You changed the text meanwhile, so it stays as it is', 'Umebadilisha maandishi, hivyo yamebaki yalivyo'),
  documentNotLoaded: () => lang('Could not load document', 'Imeshindwa kupakia hati'),
  smartCreate: () => lang('Smart Create', 'Andaa kwa AI'),
  uploads: () => lang('Uploaded Docs', 'Hati Zilizopakiwa'),
};

/**
 * The English text leaves singular and plural to `counted`; the Swahili noun stays the same, so 1
 * gives "siku 1" and 5 gives "siku 5".
 */
export const daysText = (days: number) => lang(counted(days, 'day'), `siku ${days}`);

/**
 * `opening` is a lead-in that ends in a space, ready for the reason to follow, while `unreachable`
 * stands for a server that gave no answer. The default `fallback` is worked out on each call, so
 * it too follows the current language.
 */
export function errorWording(fallback = lang('Failed', 'Imeshindwa')): FailureOptions {
  return {
    opening: lang('Error: ', 'Hitilafu: '),
    fallback,
    unreachable: lang('Network error', 'Hitilafu ya mtandao'),
  };
}
