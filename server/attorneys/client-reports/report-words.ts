/*
 * Keeps the fixed wording of a report in English and Swahili and lays a report out as passages for
 * the paper. The writer of reports takes the tally and step phrases from here when it drafts the
 * sections. The headings and the sentences for empty sections are added only when the passages are
 * built, so they are not part of the stored sections.
 */
import { type EngagementReport, REPORT_TEXTS } from '#contract/attorneys/client-reports/engagement-report.ts';
import { formatDayFirst } from '#contract/calendar-day.ts';
import { counted } from '#contract/wording.ts';
import type { Passage } from '../papers.ts';

/**
 * The figures for the opening sentence of the summary. Here tasks means completed ones.
 */
export interface Tally {
  cases: number;
  sessions: number;
  entries: number;
  documents: number;
  bookings: number;
  tasks: number;
}

/**
 * The section keys must match the names in REPORT_TEXTS, since reportPassages looks up each
 * heading by that name.
 */
const ENGLISH = {
  title: 'Legal Service Report',
  client: 'Client',
  period: 'Period',
  reference: 'Reference',
  executiveSummary: 'Summary',
  developments: 'Developments',
  deliverablesNarrative: 'Work delivered',
  nextSteps: 'Next steps',
  decisionsNeeded: 'What we need from you',
  nothing: 'Nothing to report for this period.',
  nothingNeeded: 'Nothing at the moment.',
  // Activities pass their plural form too, since adding an s to "activity" would not give it.
  tally: ({ cases, sessions, entries, documents, bookings, tasks }: Tally) =>
    `In this period we handled ${counted(cases, 'case')} for you, with ${counted(sessions, 'court session')}, ` +
    `${counted(entries, 'logged activity', 'logged activities')}, ${counted(documents, 'document')}, ` +
    `${counted(bookings, 'meeting')} and ${counted(tasks, 'completed task')}.`,
  steps: (done: number, all: number) => `${done} of ${all} steps done`,
};

/**
 * Typed by the English set, so a phrase added there and left out here fails the type check.
 */
const SWAHILI: typeof ENGLISH = {
  title: 'Ripoti ya Huduma za Kisheria',
  client: 'Mteja',
  period: 'Kipindi',
  reference: 'Kumbukumbu',
  executiveSummary: 'Muhtasari',
  developments: 'Maendeleo',
  deliverablesNarrative: 'Kazi zilizokamilika',
  nextSteps: 'Hatua zinazofuata',
  decisionsNeeded: 'Tunachohitaji kutoka kwako',
  nothing: 'Hakuna cha kuripoti katika kipindi hiki.',
  nothingNeeded: 'Hakuna kwa sasa.',
  // The number follows the noun here, so one wording fits every count: "nyaraka 1", "nyaraka 4".
  tally: ({ cases, sessions, entries, documents, bookings, tasks }) =>
    `Katika kipindi hiki tulishughulikia mashauri ${cases} kwa ajili yako: vikao vya mahakama ${sessions}, ` +
    `shughuli ${entries}, nyaraka ${documents}, mikutano ${bookings} na kazi zilizokamilika ${tasks}.`,
  steps: (done, all) => `hatua ${done} kati ya ${all} zimekamilika`,
};

/**
 * A missing or unknown language gives English.
 */
export const wordsOf = (language = 'en') => (language === 'sw' ? SWAHILI : ENGLISH);

export function reportPassages({ language, clientDisplayName, period, sections, v2 }: EngagementReport): Passage[] {
  const words = wordsOf(language);
  const facts = [
    `${words.client}: ${clientDisplayName}`,
    `${words.period}: ${formatDayFirst(period?.startAt)} - ${formatDayFirst(period?.endAt)}`,
    `${words.reference}: ${v2?.reference}`,
  ];
  // The facts come first as one block, then a heading and a text for each section. The fallback
  // covers an empty text as well as a missing one, so a section with no lines still says that
  // there is nothing to report.
  return [
    { text: facts.join('\n') },
    ...REPORT_TEXTS.flatMap((name) => [
      { text: words[name], isHeading: true },
      { text: sections?.[name] || (name === 'decisionsNeeded' ? words.nothingNeeded : words.nothing) },
    ]),
  ];
}
