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
import { isOpenJob } from '#contract/attorneys/shop/shop.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { joined } from '#core/requests/joined.ts';
import type { Resource } from '#core/requests/resource.ts';
import { formatDateTime } from '#core/time/dates.ts';
import { type Loadable, partOf } from '#ui/feedback/loaded.tsx';
import type { Tone } from '#ui/theme/tone.ts';
import { collectBookings } from '../bookings/booking-items.ts';
import { firmCalendar } from '../bookings/firm-calendar.ts';
import { conflictChecks, resultOf } from '../conflicts/conflict-terms.ts';
import { clients, firm, matters, parties, todaySummary } from '../firm-data.ts';
import { referrals } from '../referrals/referral-data.ts';
import type { KpiKey } from '../roles/kpi-choice.ts';
import { docJobs } from '../shop/shop-data.ts';
import { myTasks } from '../tasks/task-data.ts';

interface Figure {
  count: number;
  note?: string | undefined;
}

export interface FirmKpi {
  label: readonly [english: string, swahili: string];
  icon: LucideIcon;
  tone?: Tone;
  /** Showing it loads the list that it counts. */
  figure: Loadable<Figure>;
  /** Where a tap leads. */
  go?: [section: string, query?: { section: string }];
  /** The id of the dashboard's panel that a tap reveals. */
  reveals?: string;
}

const FIRST_CASES = 200;
const firstCases = firm.list('GET /attorneys/matters', 'matters?', { query: { limit: FIRST_CASES } });
const casesInIntake = firm.list('GET /attorneys/matters', 'matters?', { query: { status: 'intake' } });

/** A list that may have been cut off gives way to the server's own count. */
function openCases(list: Resource<Matter[]>): Loadable<Figure> {
  return joined([list, todaySummary], () => {
    const cases = list.data ?? [];
    const counted = cases.filter(isOpenCase).length;
    return { count: cases.length >= FIRST_CASES ? (todaySummary.data?.openMattersCount ?? counted) : counted };
  });
}

const countOf = <Row>(list: Loadable<Row[]>, counts: (row: Row) => boolean = () => true) =>
  partOf(list, (rows): Figure => ({ count: rows.filter(counts).length }));

function scheduled(moments: string[] = []): Figure {
  return {
    count: moments.length,
    note: formatDateTime(moments[0]) || lang('Nothing scheduled', 'Hakuna kilichopangwa'),
  };
}

const KPIS: Record<KpiKey, FirmKpi> = {
  'open-matters': {
    label: ['Open cases', 'Mashauri yanayoendelea'],
    icon: Scale,
    tone: 'success',
    figure: openCases(firstCases),
    go: ['matters'],
  },
  'intake-queue': {
    label: ['Intake queue', 'Yaliyo mapokezi'],
    icon: Inbox,
    figure: countOf(casesInIntake),
    go: ['matters'],
  },
  'hearings-today': {
    label: ['Proceedings today', 'Vikao vya leo'],
    icon: Gavel,
    figure: partOf(todaySummary, ({ hearingsToday }) =>
      scheduled(hearingsToday?.map((hearing) => hearing.scheduledAt)),
    ),
    go: ['calendar'],
  },
  'appointments-today': {
    label: ['Appointments today', 'Miadi ya leo'],
    icon: CalendarClock,
    figure: partOf(todaySummary, ({ appointmentsToday }) =>
      scheduled(appointmentsToday?.map((appointment) => appointment.startsAt)),
    ),
    go: ['calendar'],
  },
  'bookings-month': {
    label: ['Bookings', 'Ratiba'],
    icon: CalendarDays,
    figure: partOf(firmCalendar, (calendar) => ({
      count: collectBookings(calendar).length,
      note: lang('In this month', 'Katika mwezi huu'),
    })),
    go: ['calendar'],
  },
  'unpaid-invoices': {
    label: ['Unpaid invoices', 'Ankara zisizolipwa'],
    icon: ReceiptText,
    tone: 'warning',
    figure: partOf(todaySummary, ({ unpaidInvoiceCount = 0, unpaidInvoiceOutstandingTzs: owed }) => ({
      count: unpaidInvoiceCount,
      note: owed ? formatMoney(owed) : undefined,
    })),
    go: ['reports', { section: 'unpaid-invoices' }],
  },
  renewals: {
    label: ['Renewals due', 'Uhuishaji unaokaribia'],
    icon: RefreshCw,
    tone: 'warning',
    figure: partOf(todaySummary, ({ renewalsDue = [] }) => ({ count: renewalsDue.length })),
    go: ['reports', { section: 'compliance-renewals' }],
  },
  'clients-count': { label: ['Clients', 'Wateja'], icon: Users, figure: countOf(clients), go: ['clients'] },
  'parties-count': { label: ['Parties', 'Wahusika'], icon: Handshake, figure: countOf(parties), go: ['parties'] },
  'conflict-open': {
    label: ['Open conflict flags', 'Migongano ya maslahi isiyotatuliwa'],
    icon: ShieldAlert,
    tone: 'warning',
    figure: partOf(conflictChecks, (checks) => ({
      count: checks.filter((check) => resultOf(check) !== 'clear').length,
      note: checks.length > 0 ? lang(`${checks.length} total`, `Jumla ${checks.length}`) : undefined,
    })),
    go: ['conflict'],
  },
  'referrals-open': {
    label: ['Open referrals', 'Uelekezaji unaoendelea'],
    icon: Repeat,
    figure: countOf(referrals, ({ status }) => !['completed', 'closed'].includes(status)),
    go: ['referrals'],
  },
  'diy-open': {
    label: ['Open document requests', 'Maombi ya nyaraka yanayosubiri'],
    icon: Inbox,
    figure: countOf(docJobs, isOpenJob),
    go: ['diy'],
  },
  'pending-tasks': {
    label: ['Pending tasks', 'Kazi zinazosubiri'],
    icon: ListChecks,
    tone: 'highlight',
    figure: partOf(myTasks, ({ length }) => ({
      count: length,
      note:
        length > 0 ? lang('From Teamwork', 'Kutoka Kazi za Timu') : lang('No open tasks', 'Hakuna kazi zinazosubiri'),
    })),
    reveals: 'attTasksDisclosure',
  },
};

/** The case list has every case in hand, so its cards count those. */
const OF_CASE_LIST: Partial<Record<KpiKey, Loadable<Figure>>> = {
  'open-matters': openCases(matters),
  'intake-queue': countOf(matters, ({ status }) => status === 'intake'),
};

export function firmKpi(key: KpiKey, section: string): FirmKpi {
  return { ...KPIS[key], figure: (section === 'matters' && OF_CASE_LIST[key]) || KPIS[key].figure };
}
