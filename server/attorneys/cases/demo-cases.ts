/*
 * Holds the example cases as plain data, with no ids and no fixed dates: clients, services and
 * parties are named, and days are counted from the day on which the demo is filled. The filling
 * code in cases-demo.ts turns each entry into requests, in the order of the list. That order also
 * sets the age of a case, since earlier entries are made to have been opened longer ago.
 */
import type { Litigation } from '#contract/attorneys/case-records.ts';

/**
 * Describes one case as the filling code reads it. What is left out is not entered at all, apart
 * from `status` and `stepsDone`, which have defaults.
 */
export interface DemoCase {
  title: string;
  /**
   * Must equal the `displayName` of a stored client. Otherwise no id is found, and the request
   * that sets the case's status lacks the client it requires.
   */
  client: string;
  service: string;
  /**
   * Defaults to 'open', the one status with which the case is also given a lead. Any other value
   * must be a key among the firm's matter statuses, or the change is refused.
   */
  status?: string;
  /**
   * Counted from the first step. A number above the count of the service's steps marks them all as
   * done.
   */
  stepsDone?: number;
  /**
   * The name must already be in the firm's list of parties: the request sends only the id found
   * for it, and without an id it is refused for want of a name.
   */
  parties?: [name: string, role: string][];
  court?: Litigation;
  /**
   * Days from today, negative for the past: -14 is two weeks ago, 0 is today.
   */
  proceedings?: [kind: string, inDays: number][];
  /**
   * `days` says how far ahead the renewal lies; the rest goes into the compliance profile as it
   * stands.
   */
  renewal?: { engagementSubtype: string; institutions: string[]; days: number };
  /**
   * With `clientSays` the activity is also published and answered in the client's name.
   */
  activity?: { purpose: string; findings: string; location?: string; clientSays?: string };
  /**
   * The work entered for a billed case reaches back 42 days. It fits the first two places of the
   * list, where cases are 50 and 45 days old; further down, work would be dated before the case
   * was opened.
   */
  isBilled?: boolean;
}

/**
 * The first entry is the only one with every kind of content except a renewal, and the only billed
 * one. The entries also show a case in intake, one on hold and one closed.
 */
export const DEMO_CASES: DemoCase[] = [
  {
    title: 'Tanganyika Freight Ltd v Bahari Ltd',
    client: 'Tanganyika Freight Ltd',
    service: 'Civil litigation',
    stepsDone: 3,
    isBilled: true,
    parties: [
      ['Bahari Ltd', 'defendant'],
      ['Mariam Lukindo', 'witness'],
    ],
    court: {
      caseNumber: 'Commercial Case No. 84',
      courtName: 'High Court (Commercial Division)',
      judgeName: 'Hon. Mwakalasi, J.',
      natureOfClaim: 'Unpaid haulage charges of TSh 86,400,000.',
    },
    proceedings: [
      ['mention', -14],
      ['mediation', 0],
      ['hearing', 21],
    ],
    activity: {
      purpose: 'Served the notice to produce',
      findings: 'Received and stamped by the defendant’s advocates.',
      location: 'Samora Avenue',
      clientSays: 'Thank you. Should our accountant come to the mediation?',
    },
  },
  {
    title: 'Asha Mrisho v Omari Chande',
    client: 'Asha Mrisho',
    service: 'Civil litigation',
    stepsDone: 4,
    parties: [['Omari Chande', 'respondent']],
    court: {
      caseNumber: 'Land Application No. 212',
      courtName: 'Kinondoni District Land and Housing Tribunal',
      natureOfClaim: 'Trespass on Plot 318, Mbezi Beach.',
    },
    proceedings: [['mention', 3]],
    activity: {
      purpose: 'Visited the plot with the surveyor',
      findings: 'The wall stands 2.4 metres inside the boundary.',
      location: 'Mbezi Beach',
      clientSays: 'Asante. Nimepata ramani ya zamani, nitaileta kesho.',
    },
  },
  {
    title: 'Upendo Microfinance Ltd v Pwani Builders Ltd',
    client: 'Upendo Microfinance Ltd',
    service: 'Civil litigation',
    stepsDone: 5,
    parties: [['Pwani Builders Ltd', 'defendant']],
    court: {
      caseNumber: 'Civil Case No. 147',
      courtName: 'Kisutu Resident Magistrate’s Court',
      natureOfClaim: 'Recovery of a loan of TSh 32,000,000.',
    },
    proceedings: [['judgement', 10]],
  },
  {
    title: 'Transfer of Plot 77, Kigamboni',
    client: 'Daudi Mwakasege',
    service: 'Land transfer',
    stepsDone: 2,
    parties: [['Registrar of Titles', 'institution']],
    activity: {
      purpose: 'Official search at the Land Registry',
      findings: 'The title is free of encumbrances.',
      location: 'Ardhi House',
    },
  },
  {
    title: 'Annual returns of Tanganyika Freight',
    client: 'Tanganyika Freight Ltd',
    service: 'Annual compliance',
    stepsDone: 1,
    renewal: { engagementSubtype: 'Annual return', institutions: ['BRELA'], days: 18 },
  },
  {
    title: 'Licence renewal of Upendo Microfinance',
    client: 'Upendo Microfinance Ltd',
    service: 'Annual compliance',
    renewal: { engagementSubtype: 'Business licence', institutions: ['BOT'], days: 26 },
  },
  {
    title: 'Subsidiary for oilseed exports',
    client: 'Serengeti Agro Processors Ltd',
    service: 'Company registration',
    status: 'intake',
  },
  { title: 'Opinion on a tenancy dispute', client: 'Fatuma Kassim', service: 'Legal opinion', status: 'on_hold' },
  {
    title: 'Purchase of a flat in Upanga',
    client: 'Asha Mrisho',
    service: 'Land transfer',
    status: 'closed',
    stepsDone: 4,
  },
];
