import { isOpenJob } from '#contract/attorneys/shop/shop.ts';
import { lang } from '#core/language.ts';
import { partOf } from '#ui/feedback/loaded.tsx';
import { collectBookings } from '../bookings/booking-items.ts';
import { firmCalendar } from '../bookings/firm-calendar.ts';
import { conflictChecks, resultOf } from '../conflicts/conflict-terms.ts';
import { clients, firm, parties } from '../firm-data.ts';
import { isOpenReferral, referrals } from '../referrals/referral-data.ts';
import type { KpiKey } from '../roles/kpi-choice.ts';
import { docJobs } from '../shop/shop-data.ts';
import { myTasks } from '../tasks/task-data.ts';
import { countOf, type Figures, FIRST_CASES, openCases, TODAY_FIGURES } from './firm-kpis.ts';

/** For a section that counts more than the lists which it shows. */
export const EVERY_FIGURE = {
  ...TODAY_FIGURES,
  'open-matters': openCases(firm.list('GET /attorneys/matters', 'matters?', { query: { limit: FIRST_CASES } })),
  'intake-queue': countOf(firm.list('GET /attorneys/matters', 'matters?', { query: { status: 'intake' } })),
  'bookings-month': partOf(firmCalendar, (calendar) => ({
    count: collectBookings(calendar).filter(({ status = '' }) => !['cancelled', 'vacated'].includes(status)).length,
    note: lang('In this month', 'Katika mwezi huu'),
  })),
  'clients-count': countOf(clients),
  'parties-count': countOf(parties),
  'conflict-open': partOf(conflictChecks, (checks) => ({
    count: checks.filter((check) => resultOf(check) !== 'clear').length,
    note: checks.length > 0 ? lang(`${checks.length} total`, `Jumla ${checks.length}`) : undefined,
  })),
  'referrals-open': countOf(referrals, isOpenReferral),
  'diy-open': countOf(docJobs, isOpenJob),
  'pending-tasks': partOf(myTasks, ({ length }) => ({
    count: length,
    note: length > 0 ? lang('From Teamwork', 'Kutoka Kazi za Timu') : lang('No open tasks', 'Hakuna kazi zinazosubiri'),
  })),
} satisfies Record<KpiKey, Figures[KpiKey]>;
