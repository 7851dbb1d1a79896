/*
 * Describes the dashboard's figures and works out those that come from the day's summary.
 * `FIRM_KPIS` says how each key looks and where it leads, while `Figures` holds the loadable
 * counts for the same keys, so a tile is the two joined by key. The helpers turn a loaded list
 * into a count and are also used for the fuller set of figures. `TODAY_FIGURES` reads one shared
 * resource, so its four entries need no lists of their own.
 */
import {
  CalendarClock,
  CalendarDays,
  Gavel,
  Handshake,
  Inbox,
  ListChecks,
  type LucideIcon,
  ReceiptText,
  RefreshCw,
  Repeat,
  Scale,
  ShieldAlert,
  Users,
} from 'lucide-preact';
import { isOpenCase, type Matter } from '#contract/attorneys/matter.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { joined } from '#core/requests/joined.ts';
import type { Resource } from '#core/requests/resource.ts';
import { formatDateTime } from '#core/time/dates.ts';
import { type Loadable, partOf } from '#ui/feedback/loaded.tsx';
import type { Tone } from '#ui/theme/tone.ts';
import { todaySummary } from '../firm-data.ts';
import type { KpiKey } from '../roles/kpi-choice.ts';

/**
 * `note` may be set to undefined outright, as the unpaid invoices do when nothing is owed.
 */
interface Figure {
  count: number;
  note?: string | undefined;
}

/** What a section counts. Showing a figure loads the list that it counts. */
export type Figures = Partial<Record<KpiKey, Loadable<Figure>>>;

/**
 * The label holds both languages because the table below is built once at load, when a call to
 * `lang` would fix one of them. A figure has either `go` or `reveals`; of the entries below, the
 * pending tasks alone use `reveals`.
 */
export interface FirmKpi {
  label: readonly [english: string, swahili: string];
  icon: LucideIcon;
  tone?: Tone;
  /** Where a tap leads. */
  go?: [section: string, query?: { section: string }];
  /** The id of the dashboard's panel that a tap reveals. */
  reveals?: string;
}

/**
 * The `Record` type makes the compiler demand an entry for each `KpiKey`, so a new key does not
 * build until it is described here. The query in `go` picks a part of the section, as unpaid
 * invoices and renewals do within reports.
 */
export const FIRM_KPIS: Record<KpiKey, FirmKpi> = {
  'open-matters': {
    label: ['Open cases', 'Mashauri yanayoendelea'],
    icon: Scale,
    tone: 'success',
    go: ['matters'],
  },
  'intake-queue': { label: ['Intake queue', 'Yaliyo mapokezi'], icon: Inbox, go: ['matters'] },
  'hearings-today': { label: ['Proceedings today', 'Vikao vya leo'], icon: Gavel, go: ['calendar'] },
  'appointments-today': { label: ['Appointments today', 'Miadi ya leo'], icon: CalendarClock, go: ['calendar'] },
  'bookings-month': { label: ['Bookings', 'Ratiba'], icon: CalendarDays, go: ['calendar'] },
  'unpaid-invoices': {
    label: ['Unpaid invoices', 'Ankara zisizolipwa'],
    icon: ReceiptText,
    tone: 'warning',
    go: ['reports', { section: 'unpaid-invoices' }],
  },
  renewals: {
    label: ['Renewals due', 'Uhuishaji unaokaribia'],
    icon: RefreshCw,
    tone: 'warning',
    go: ['reports', { section: 'compliance-renewals' }],
  },
  'clients-count': { label: ['Clients', 'Wateja'], icon: Users, go: ['clients'] },
  'parties-count': { label: ['Parties', 'Wahusika'], icon: Handshake, go: ['parties'] },
  'conflict-open': {
    label: ['Open conflict flags', 'Migongano ya maslahi isiyotatuliwa'],
    icon: ShieldAlert,
    tone: 'warning',
    go: ['conflict'],
  },
  'referrals-open': { label: ['Open referrals', 'Uelekezaji unaoendelea'], icon: Repeat, go: ['referrals'] },
  'diy-open': { label: ['Open document requests', 'Maombi ya nyaraka yanayosubiri'], icon: Inbox, go: ['diy'] },
  'pending-tasks': {
    label: ['Pending tasks', 'Kazi zinazosubiri'],
    icon: ListChecks,
    tone: 'highlight',
    reveals: 'attTasksDisclosure',
  },
};

/** How many the dashboard reads to count the open ones. */
export const FIRST_CASES = 200;

/** A list that may have been cut off gives way to the server's own count. */
export function openCases(list: Resource<Matter[]>): Loadable<Figure> {
  // With 200 rows the list may be incomplete, so the summary's number wins: 150 open among 200
  // rows and a summary of 310 gives 310. With 180 rows, 120 of them open, the list is whole and
  // gives 120. If the summary has no number, the count from the rows stands. The caller must
  // request the list with the same limit, or the comparison with `FIRST_CASES` means nothing.
  return joined([list, todaySummary], () => {
    const cases = list.data ?? [];
    const counted = cases.filter(isOpenCase).length;
    return { count: cases.length >= FIRST_CASES ? (todaySummary.data?.openMattersCount ?? counted) : counted };
  });
}

/**
 * Without a `counts` test each row counts, so the result is the length of the list. With one, as
 * for open referrals, just the rows that pass are counted.
 */
export const countOf = <Row>(list: Loadable<Row[]>, counts: (row: Row) => boolean = () => true) =>
  partOf(list, (rows): Figure => ({ count: rows.filter(counts).length }));

/**
 * A missing list counts as empty and gives 0. The note shows the first moment as it arrives, with
 * no sorting here, so it is the earliest one just when the list comes in order of time.
 */
function scheduled(moments: string[] = []): Figure {
  return {
    count: moments.length,
    note: formatDateTime(moments[0]) || lang('Nothing scheduled', 'Hakuna kilichopangwa'),
  };
}

/** These come with the summary of the day. */
export const TODAY_FIGURES = {
  'hearings-today': partOf(todaySummary, ({ hearingsToday }) =>
    scheduled(hearingsToday?.map((hearing) => hearing.scheduledAt)),
  ),
  'appointments-today': partOf(todaySummary, ({ appointmentsToday }) =>
    scheduled(appointmentsToday?.map((appointment) => appointment.startsAt)),
  ),
  'unpaid-invoices': partOf(todaySummary, ({ unpaidInvoiceCount = 0, unpaidInvoiceOutstandingTzs: owed }) => ({
    count: unpaidInvoiceCount,
    note: owed ? formatMoney(owed) : undefined,
  })),
  renewals: partOf(todaySummary, ({ renewalsDue = [] }) => ({ count: renewalsDue.length })),
} satisfies Figures;
