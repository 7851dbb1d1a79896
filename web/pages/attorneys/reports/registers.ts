/*
 * Builds the registers and logs of the practice: court dates, bookings, cases, clients, parties,
 * conflict checks, time, referrals, document requests and renewals. Every builder fetches through
 * firm, lets mapResult handle the outcome, and describes its rows to table as columns with a small
 * cell function. Cells cannot wait, so builders whose labels come from loadable terms load those
 * terms alongside the data and map only when both are done. The period is applied by the server
 * for proceedings and bookings, and in the browser for time entries. The other builders declare no
 * period, which the reports screen takes to mean undated.
 */
import type { ListedHearing } from '#contract/attorneys/case-records.ts';
import { inPeriod, type Period } from '#contract/ledger/report-period.ts';
import { sumBy } from '#contract/money.ts';
import { formatPhone } from '#contract/phone-number.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { mapResult } from '#core/requests/request.ts';
import { formatDateTime } from '#core/time/dates.ts';
import { WORDS } from '#ui/common-words.ts';
import { resultLook, screenedText } from '../conflicts/conflict-terms.ts';
import { firm } from '../firm-data.ts';
import { humanLabel, shownName } from '../labels/human-label.ts';
import { caseStatusTerms, partyRoleTerms, proceedingKindTerms, proceedingTitle } from '../labels/own-terms.ts';
import { caseTitle, clientName, partyName } from '../labels/record-names.ts';
import {
  appointmentStatuses,
  appointmentTypes,
  entityKinds,
  hearingStatuses,
  kycStatuses,
  referralStatuses,
} from '../labels/terms.ts';
import { directions, isOpenReferral } from '../referrals/referral-data.ts';
import { jobStatuses } from '../shop/shop-data.ts';
import { type Column, during, figure, table } from './report-parts.ts';

/**
 * Shared by the client and party tables, which spread these columns in last. Both fields may be
 * absent from a row.
 */
const CONTACT_COLUMNS: Column<{ phone?: string | undefined; email?: string | undefined }>[] = [
  ['Phone', 'Simu', (row) => formatPhone(row.phone)],
  ['Email', 'Barua pepe', (row) => row.email],
];

/** Older proceedings and some replies name their kind only in words. */
const purposeOf = ({ kind, kindLabel, purpose }: ListedHearing & { kindLabel?: string | undefined }) =>
  proceedingTitle(kind ? { kind, purpose } : { purpose: kindLabel || purpose });

/**
 * The period is sent with the request, and the reply is shown in the order it arrives.
 */
async function proceedings(period: Period | null) {
  // purposeOf names a proceeding through proceedingTitle, so the kind terms are loaded before the
  // rows are mapped. The second result is not needed and is dropped.
  const [listed] = await Promise.all([
    firm.rows('GET /attorneys/reports/hearings-week', 'hearings?', during(period)),
    proceedingKindTerms.load(),
  ]);
  return mapResult(listed, (hearings) =>
    table(
      hearings,
      [figure('Listed', 'Vilivyopangwa', hearings.length)],
      [
        ['When', 'Lini', (row) => formatDateTime(row.scheduledAt)],
        ['Case', 'Shauri', (row) => row.matterNo],
        ['Title', 'Kichwa', (row) => humanLabel(row.matterTitle)],
        ['Purpose', 'Lengo', purposeOf],
        ['Status', 'Hali', (row) => hearingStatuses.label(row.status)],
        ['Venue', 'Mahali', (row) => shownName(row.venue)],
      ],
    ),
  );
}

/**
 * Merges two lists from one calendar reply into a single timeline. Terms are loaded first because
 * purposeOf runs while the merged rows are being built.
 */
async function bookings(period: Period | null) {
  const [booked] = await Promise.all([
    firm.call('GET /attorneys/calendar', during(period)),
    proceedingKindTerms.load(),
  ]);
  return mapResult(booked, ({ hearings = [], appointments = [] }) => {
    // Both kinds of record are brought to the same five fields so that one set of columns can show
    // them. The case number wins, and an empty one falls through to the title because the test is
    // || and not ??. The second argument of dotted is false unless the item is vacated or
    // cancelled.
    const events = [
      ...hearings.map((hearing) => ({
        at: hearing.scheduledAt,
        // What will not take place says so.
        kind: dotted(lang('Proceeding', 'Kikao'), hearing.status === 'vacated' && hearingStatuses.label('vacated')),
        about: hearing.matterNo || humanLabel(hearing.matterTitle),
        purpose: purposeOf(hearing),
        venue: hearing.venue,
      })),
      ...appointments.map(({ startsAt, matterNo, title, type, location, status }) => ({
        at: startsAt,
        kind: dotted(lang('Appointment', 'Miadi'), status === 'cancelled' && appointmentStatuses.label(status)),
        about: matterNo || shownName(title),
        purpose: appointmentTypes.label(type),
        venue: location,
      })),
    ];
    // Sorting by parsed time mixes the two lists: a 09:00 appointment comes before a 10:00
    // proceeding although proceedings were added first. At equal times the stable sort keeps
    // proceedings ahead. The figures count the source lists, so vacated and cancelled items are
    // included.
    return table(
      events.toSorted((first, second) => Date.parse(first.at) - Date.parse(second.at)),
      [figure('Proceedings', 'Vikao', hearings.length), figure('Appointments', 'Miadi', appointments.length)],
      [
        ['When', 'Lini', (row) => formatDateTime(row.at)],
        ['Kind', 'Aina', (row) => row.kind],
        ['Case / title', 'Shauri / kichwa', (row) => row.about],
        ['Purpose', 'Lengo', (row) => row.purpose],
        ['Venue', 'Mahali', (row) => shownName(row.venue)],
      ],
    );
  });
}

/**
 * The status terms are used both in the figures and in the rows, so they are loaded together with
 * the cases before anything is mapped.
 */
async function cases() {
  const [listed] = await Promise.all([firm.rows('GET /attorneys/matters', 'matters?'), caseStatusTerms.load()]);
  // Only open and intake get their own count, and other statuses show up in the total alone: ten
  // cases with four open and two intake give 10, 4 and 2. Those two figures are written as plain
  // objects because their labels come from the status terms, not from an English and Swahili pair
  // as figure expects.
  return mapResult(listed, (matters) =>
    table(
      matters,
      [
        figure('Files', 'Mafaili', matters.length),
        ...['open', 'intake'].map((key) => ({
          label: caseStatusTerms.label(key),
          value: matters.filter(({ status }) => status === key).length,
        })),
      ],
      [
        ['No.', 'Na.', (row) => row.matterNo],
        ['Title', 'Kichwa', (row) => shownName(row.title)],
        ['Status', 'Hali', (row) => caseStatusTerms.label(row.status)],
        ['Opened', 'Lilifunguliwa', (row) => formatDateTime(row.openedAt)],
      ],
    ),
  );
}

/**
 * The name column passes clientName itself as the cell function, so it receives the whole row and
 * can choose among its fields.
 */
const clientRoster = async () =>
  mapResult(await firm.rows('GET /attorneys/clients', 'clients?'), (clients) =>
    table(
      clients,
      [figure('Clients', 'Wateja', clients.length)],
      [
        ['Name', 'Jina', clientName],
        ['Kind', 'Aina', (row) => entityKinds.label(row.clientKind)],
        ['KYC', 'KYC', (row) => kycStatuses.label(row.kycStatus)],
        ...CONTACT_COLUMNS,
      ],
    ),
  );

/**
 * The role terms must be ready before the role cells run, hence the joint wait.
 */
async function partyRegister() {
  const [listed] = await Promise.all([firm.rows('GET /attorneys/parties', 'parties?'), partyRoleTerms.load()]);
  // The role cell tries role, then partyRole, then the kind of entity. The destructuring default
  // steps in only when role is undefined; a null or empty role skips partyRole and shows the kind.
  return mapResult(listed, (parties) =>
    table(
      parties,
      [figure('Parties', 'Wahusika', parties.length)],
      [
        ['Name', 'Jina', partyName],
        [
          'Role',
          'Nafasi',
          ({ partyRole, role = partyRole, kind }) => (role ? partyRoleTerms.label(role) : entityKinds.label(kind)),
        ],
        ...CONTACT_COLUMNS,
      ],
    ),
  );
}

/**
 * A stored query may be an object with a name or take another form. The name is used when there is
 * one, and otherwise screenedText works out the text from the whole row. The date prefers
 * createdAt and falls back to checkedAt.
 */
const conflictLog = async () =>
  mapResult(await firm.rows('GET /attorneys/conflict-checks', 'conflictChecks?'), (checks) =>
    table(
      checks,
      [figure('Checks', 'Ukaguzi', checks.length)],
      [
        ['When', 'Lini', (row) => formatDateTime(row.createdAt ?? row.checkedAt)],
        [
          'Query',
          'Kilichotafutwa',
          (row) => shownName((typeof row.query === 'object' && row.query.name) || screenedText(row)),
        ],
        ['Result', 'Matokeo', (row) => resultLook(row).label],
      ],
    ),
  );

/**
 * All entries are fetched, since the request takes no period, and are then narrowed in the
 * browser.
 */
const timeRegister = async (period: Period | null) =>
  mapResult(await firm.rows('GET /attorneys/time-entries', 'timeEntries?'), (all) => {
    // The date column repeats this same fallback from workedAt to createdAt. Change both together,
    // or a row could show a date other than the one it was filtered by.
    const entries = all.filter((row) => inPeriod(row.workedAt ?? row.createdAt, period));
    // Entries without minutes add nothing: 30, none and 45 give 75. Billable reads No only for an
    // explicit false, so an entry that lacks the flag reads Yes.
    return table(
      entries,
      [
        figure('Entries', 'Maingizo', entries.length),
        figure(
          'Minutes',
          'Dakika',
          sumBy(entries, ({ minutes = 0 }) => minutes),
        ),
      ],
      [
        ['When', 'Lini', (row) => formatDateTime(row.workedAt ?? row.createdAt)],
        ['Case', 'Shauri', (row) => row.matterNo ?? row.matterId],
        ['Minutes', 'Dakika', (row) => row.minutes ?? 0],
        ['Billable', 'Inatozwa', (row) => (row.billable === false ? WORDS.no() : WORDS.yes())],
        ['Note', 'Maelezo', (row) => shownName(row.narrative ?? row.note)],
      ],
    );
  });

/**
 * The open count relies on isOpenReferral, the shared test from the referral data, so the rule is
 * not restated here. The case cell takes the first non-empty of case number, case title and
 * subject.
 */
const referralPipeline = async () =>
  mapResult(await firm.rows('GET /attorneys/referrals', 'referrals?'), (referrals) =>
    table(
      referrals,
      [
        figure('Referrals', 'Uelekezaji', referrals.length),
        figure('Open', 'Zinazoendelea', referrals.filter(isOpenReferral).length),
      ],
      [
        ['When', 'Lini', (row) => formatDateTime(row.createdAt)],
        ['Direction', 'Mwelekeo', (row) => directions.label(row.direction)],
        ['Status', 'Hali', (row) => referralStatuses.label(row.status)],
        ['Case', 'Shauri', (row) => row.matterNo || humanLabel(row.matterTitle) || shownName(row.subject)],
      ],
    ),
  );

/**
 * When shownName gives nothing for the template, its id is shown, so the row can still be told
 * apart.
 */
const documentRequests = async () =>
  mapResult(await firm.rows('GET /attorneys/doc-jobs', 'jobs?'), (jobs) =>
    table(
      jobs,
      [figure('Jobs', 'Maombi', jobs.length)],
      [
        ['When', 'Lini', (row) => formatDateTime(row.createdAt)],
        ['Template', 'Kiolezo', (row) => shownName(row.templateName) || row.templateId],
        ['Status', 'Hali', (row) => jobStatuses.label(row.status)],
        ['Client', 'Mteja', (row) => shownName(row.clientName)],
      ],
    ),
  );

/**
 * Uses the same endpoint as the unpaid invoices report but takes the renewals list from it. No
 * date test is made here: the rows are whatever the reply lists as due.
 */
const renewals = async () =>
  mapResult(await firm.rows('GET /attorneys/today', 'renewalsDue?'), (due) =>
    table(
      due,
      [figure('Due in 30 days', 'Ndani ya siku 30', due.length)],
      [
        ['Due', 'Tarehe', (row) => formatDateTime(row.renewalAt)],
        ['Case', 'Shauri', caseTitle],
        ['Kind', 'Aina', (row) => shownName(row.engagementSubtype)],
        ['Institutions', 'Taasisi', (row) => row.institutions?.map(shownName).join(', ')],
      ],
    ),
  );

/**
 * These keys have to match those in the report rules, because the screen indexes the merged
 * builders by rule key. A key that also stood in the money reports would override the builder
 * there.
 */
export const REGISTERS = {
  'hearings-week': proceedings,
  'calendar-period': bookings,
  'matter-register': cases,
  'client-roster': clientRoster,
  'party-register': partyRegister,
  'conflict-log': conflictLog,
  'time-register': timeRegister,
  'referral-pipeline': referralPipeline,
  'diy-jobs': documentRequests,
  'compliance-renewals': renewals,
};
