/*
 * Sums up fleet, clearing and rental in one card of key figures, with revenue per mode for all
 * time beneath. Most sums pass through counted, which drops cancelled and waived records and
 * applies a Within test; the same revenue code thus serves this month and all time by swapping
 * that test. Figures puts the results together, and AllModes makes sure the records are asked for
 * first. Counts of links to other modules come from moduleLinks, apart from the records.
 */
import { calendarDay, today } from '#contract/calendar-day.ts';
import { earnedOn, earnedOnAgreed } from '#contract/fleet/clearing/charge-rules.ts';
import { hasStatus, isCounted, isPlanned, isUnfinished } from '#contract/fleet/fleet-rules.ts';
import { firstTextIn, MODE_API, numberIn, type RecordOf, type RecordType } from '#contract/fleet/record-types.ts';
import { sumBy } from '#contract/money.ts';
import { lang } from '#core/language.ts';
import { formatMoney, formatNumber } from '#core/money.ts';
import { Card } from '#ui/display/card.tsx';
import { present } from '#ui/present.ts';
import { label } from '../../register/display.ts';
import { DOCUMENT_RISK_NEEDS, documentRisk } from '../../register/document-risk.ts';
import { earned, tripEarned, vatRate } from '../../register/earnings.ts';
import { Bars, Kpis } from '../../register/panels.tsx';
import { moduleLinks, readsMode, rowsOf } from '../../register/records.ts';
import { WithRecords } from '../../register/register-list.tsx';
import { fleetKpis } from '../overview/fleet-figures.ts';

/**
 * The spread takes over whatever documentRisk declares as its needs, so a change there carries
 * through to this card.
 */
const NEEDS = [
  ...DOCUMENT_RISK_NEEDS,
  'trip',
  'fuel_log',
  'maintenance',
  'work_order',
  'parts_usage',
  'tyre_record',
  'clearing_job',
  'clearing_charge',
  'rental_extra',
  'damage_record',
] as const;

/**
 * Takes a bare object, so one test can be applied to records of every type.
 */
type Within = (record: object) => boolean;

/**
 * The order of the fields matters: the date of the event comes before createdAt, which is the last
 * resort. A trip dated last month but entered this month therefore belongs to last month. The
 * comparison is on the leading year and month, the first 7 characters of today's date.
 */
const isOfThisMonth: Within = (record) =>
  calendarDay(
    firstTextIn(
      record,
      'tripDate',
      'fuelDate',
      'maintenanceDate',
      'openedAt',
      'usageDate',
      'installedAt',
      'pickupAt',
      'createdAt',
    ),
  ).startsWith(today().slice(0, 7));

/**
 * The common filter for the sums. The optional test narrows by type-specific fields, and leaving
 * it out lets all remaining records through.
 */
function counted<Type extends RecordType>(
  within: Within,
  type: Type,
  only: (record: RecordOf<Type>) => boolean = () => true,
): RecordOf<Type>[] {
  return rowsOf(type).filter((record) => !hasStatus(record, 'cancelled', 'waived') && within(record) && only(record));
}

/**
 * The field is a plain string, so the compiler won't catch a misspelt name. An absent test is
 * passed on as undefined, which sets off the default in counted.
 */
const total = <Type extends RecordType>(
  within: Within,
  type: Type,
  field: string,
  only?: (record: RecordOf<Type>) => boolean,
): number => sumBy(counted(within, type, only), (record) => numberIn(record, field));

/**
 * Each amount goes through earned together with its record before it is added, so the result can
 * differ from a plain total of the field.
 */
const earnedIn = (within: Within, type: RecordType, field: string): number =>
  sumBy(counted(within, type), (record) => earned(record, numberIn(record, field)));

/**
 * Applied to trip revenue and to trip expenses alike, so a planned trip touches neither side of
 * the profit.
 */
const isMade = (trip: RecordOf<'trip'>) => !isPlanned(trip);

/** A disbursement passes through, so it stands among both the revenue and the expenses. */
function revenueRows(within: Within) {
  // All three amounts are worked out first and the modes are picked afterwards. Under clearing,
  // charges of type expense are left out and agreed amounts of jobs are added. For that second
  // part the jobs are limited by the test, but the charges are handed over whole, so a job of this
  // month is still seen with charges of other dates.
  const amounts = {
    fleet: sumBy(counted(within, 'trip', isMade), tripEarned),
    clearing:
      sumBy(
        counted(within, 'clearing_charge', ({ chargeType }) => chargeType !== 'expense'),
        (charge) => earnedOn(charge, vatRate()),
      ) + earnedOnAgreed(counted(within, 'clearing_job'), rowsOf('clearing_charge'), vatRate()),
    rental:
      earnedIn(within, 'rental_booking', 'totalAmount') +
      earnedIn(within, 'rental_extra', 'totalAmount') +
      earnedIn(within, 'damage_record', 'customerChargeAmount'),
  };
  // Modes the user doesn't read get no row, and so are missing from the monthly revenue as well,
  // which is the sum of these rows.
  return (['fleet', 'clearing', 'rental'] as const)
    .filter(readsMode)
    .map((mode) => ({ label: label(MODE_API[mode]), amount: amounts[mode] }));
}

/**
 * Adds up seven sources for the current month. A work order totalling 200,000 that includes a part
 * of 30,000 adds 200,000; a part of 10,000 used without a work order adds its own 10,000, which
 * makes 210,000.
 */
function monthlyExpenses(): number {
  return (
    total(isOfThisMonth, 'trip', 'expenseAmount', isMade) +
    total(isOfThisMonth, 'fuel_log', 'totalCost') +
    total(isOfThisMonth, 'maintenance', 'costAmount') +
    total(isOfThisMonth, 'work_order', 'totalCostAmount') +
    // Those of a work order are in its total.
    total(isOfThisMonth, 'parts_usage', 'totalCostAmount', ({ workOrderId }) => !workOrderId) +
    total(isOfThisMonth, 'tyre_record', 'costAmount') +
    total(
      isOfThisMonth,
      'clearing_charge',
      'totalAmount',
      ({ chargeType }) => chargeType === 'expense' || chargeType === 'disbursement',
    )
  );
}

/**
 * Gives undefined while the links have no data, which keeps "not known" apart from a true count of
 * 0. A link counts when its status is any one of those given.
 */
function linkCount(module: string, ...statuses: string[]): string | undefined {
  const links = moduleLinks.data?.filter(
    ({ targetModule, status }) => targetModule === module && statuses.includes(status),
  );
  return links && formatNumber(links.length);
}

function Figures() {
  // The month's revenue is the total of the same rows that the bars show for all time, so both
  // follow one set of rules. Estimated profit is this less the expenses: 900,000 against 650,000
  // leaves 250,000.
  const revenue = sumBy(revenueRows(isOfThisMonth), (row) => row.amount);
  const expenses = monthlyExpenses();
  // A booking counts as active by exclusion: any counted status other than these three qualifies,
  // and a newly introduced status would too.
  const bookings = rowsOf('rental_booking').filter(
    (booking) => isCounted(booking) && !hasStatus(booking, 'draft', 'returned', 'completed'),
  );
  // For a mode the user doesn't read, the && leaves false in the list; present is there to take
  // such gaps out before Kpis gets the cards.
  return (
    <>
      <Kpis
        compact
        cards={present([
          ...fleetKpis(),
          {
            label: lang('Active trips', 'Safari zinazoendelea'),
            value: formatNumber(rowsOf('trip').filter(isUnfinished).length),
            caption: lang('Fleet', 'Magari'),
          },
          readsMode('clearing') && {
            label: lang('Clearing jobs', 'Kazi za ugomboaji'),
            value: formatNumber(rowsOf('clearing_job').filter(isUnfinished).length),
            caption: label('open'),
          },
          readsMode('rental') && {
            label: lang('Active rentals', 'Ukodishaji unaoendelea'),
            value: formatNumber(bookings.length),
            caption: lang('Booked', 'Yamekodishwa'),
          },
          {
            label: lang('Pending invoices', 'Ankara zinazosubiri'),
            value: linkCount('accounting', 'pending', 'requested'),
            caption: label('accounting'),
          },
          {
            label: lang('Pending payments', 'Malipo yanayosubiri'),
            value: linkCount('payments', 'pending', 'requested', 'linked'),
            caption: label('payments'),
          },
          {
            label: lang('EFD receipts', 'Risiti za EFD'),
            value: linkCount('tra_vfd', 'ready', 'linked'),
            caption: 'TRA/VFD',
          },
          {
            label: lang('Expiring docs', 'Hati zinazoisha'),
            value: formatNumber(documentRisk().items.length),
            caption: lang('Compliance', 'Uzingatiaji'),
          },
          {
            label: lang('Pending tasks', 'Kazi zinazosubiri'),
            value: linkCount('teamwork', 'pending', 'requested'),
            caption: label('teamwork'),
          },
          {
            label: lang('Monthly revenue', 'Mapato ya mwezi'),
            value: formatMoney(revenue),
            caption: lang('Linked + operational', 'Yaliyounganishwa + ya uendeshaji'),
          },
          {
            label: lang('Monthly expenses', 'Matumizi ya mwezi'),
            value: formatMoney(expenses),
            caption: lang('Costs', 'Gharama'),
          },
          {
            label: lang('Estimated profit', 'Makadirio ya faida'),
            value: formatMoney(revenue - expenses),
            caption: lang('Revenue less costs', 'Mapato toa gharama'),
          },
        ])}
      />
      <h3>{lang('Revenue by mode, all time', 'Mapato kwa kila hali, muda wote')}</h3>
      <Bars money rows={revenueRows(() => true)} />
    </>
  );
}

/** The state of things today, whatever the report's filters. */
export function AllModes() {
  return (
    <Card title={lang('Fleet, clearing & rental operations at a glance', 'Magari, ugomboaji na ukodishaji kwa ufupi')}>
      <WithRecords types={NEEDS}>{() => <Figures />}</WithRecords>
    </Card>
  );
}
