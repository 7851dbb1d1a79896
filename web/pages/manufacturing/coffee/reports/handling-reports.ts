/*
 * Turns coffee records and stock movements into reports made of key figures, column heads and
 * rows. Some builders filter records by type and roll them up per driver or per order, while the
 * movement builders work on movement objects and share small cell helpers. Two builders also take
 * a second list covering the whole history, because a balance or a fulfilment can reach beyond the
 * chosen period. Rows are plain arrays with no keys, so the order of cells has to follow the order
 * of the heads.
 */
import { inOrder } from '#contract/in-order.ts';
import { dayOfRecord, detailNumber, detailText } from '#contract/manufacturing/action.ts';
import { batchOf, TAB_FLOWS } from '#contract/manufacturing/coffee/chain.ts';
import { isOpenMovement, type Movement } from '#contract/manufacturing/coffee/movement.ts';
import { twoPlaces } from '#contract/manufacturing/coffee/weight-chain.ts';
import { sumBy } from '#contract/money.ts';
import { nameKey } from '#contract/name-key.ts';
import { lang } from '#core/language.ts';
import { formatQuantity } from '#core/money.ts';
import { formatCalendarDate, formatDateTime } from '#core/time/dates.ts';
import { kpi, type Report } from '#documents/reports/report.ts';
import { WORDS } from '#ui/common-words.ts';
import { shillingCell } from '../../reports/shilling-cell.ts';
import { typeName } from '../frame/chain-words.ts';
import { ofType, type Records, shareText, totalOf } from '../frame/figures.ts';
import { driverAccounts, releaseProgress } from '../frame/roll-ups.ts';
import { HEADS, releaseStates } from '../frame/terms.ts';
import { seesPrices } from '../frame/works.ts';
import {
  goodsText,
  kgOrDash,
  movementHeads,
  movementStatuses,
  personName,
  routeText,
  shortfallOf,
  signedKg,
  stepIcon,
  stepQuantity,
  stepSummaries,
} from '../movements/movement-data.ts';
import { kgCell } from './report-cells.ts';

/**
 * Driver accounts are worked out twice with the same helper, once over the period for the rows and
 * once over the whole history for the balances. A shortage from an earlier period therefore still
 * shows as outstanding, even though its trip is not counted here.
 */
export function reception(records: Records, all: Records): Report {
  const accountsIn = (some: Records) => driverAccounts(ofType(some, ...TAB_FLOWS['coffee-weighbridge']));
  // Keyed by the normalised driver name, so the lookup in the rows has to pass the name through
  // `nameKey` too. The outstanding key figure sums this whole map, so it also includes drivers who
  // have no row in the period.
  const owed = new Map(accountsIn(all).map(({ driver, outstanding }) => [nameKey(driver), outstanding]));
  // Keeps a driver who only settled in the period: 0 trips plus 40 kg settled is 40, which passes.
  // A driver with neither is left out of the rows.
  const drivers = accountsIn(records).filter(({ trips, settled }) => trips + settled > 0);
  return {
    subtitle: lang(
      'What is outstanding is counted over the whole history.',
      'Kilichobaki kinahesabiwa kwa historia yote.',
    ),
    kpis: [
      kpi('Permits', 'Vibali', ofType(records, 'coffee-permit').length),
      kpi(
        'Trips',
        'Safari',
        sumBy(drivers, ({ trips }) => trips),
      ),
      kpi('Shortage', 'Upungufu', kgCell(sumBy(drivers, ({ shortage }) => shortage))),
      { label: HEADS.outstanding(), value: kgCell(sumBy([...owed.values()], (kg) => kg)) },
    ],
    headers: [
      HEADS.driver(),
      lang('Trips', 'Safari'),
      lang('Declared', 'Iliyotajwa'),
      lang('Weighed', 'Iliyopimwa'),
      lang('Shortage', 'Upungufu'),
      lang('Settled', 'Imelipwa'),
      HEADS.outstanding(),
    ],
    rows: drivers.map(({ driver, trips, declared, actual, shortage, settled }) => [
      driver,
      trips,
      ...[declared, actual, shortage, settled, owed.get(nameKey(driver)) ?? 0].map(kgCell),
    ]),
  };
}

/**
 * Lists four kinds of handling step in one table. Their details are not named alike, so the bag,
 * weight and "With" cells each offer several field names, and a missing text becomes a dash.
 */
export function baggingAndCustody(records: Records): Report {
  // Sums bags for one record type at a time. Bagging and handoff stay separate figures, since the
  // same bags can be filled and later handed over, and one joint total would count them twice.
  const bagsOf = (type: string) => totalOf(ofType(records, type), 'Bag count');
  const steps = ofType(
    records,
    'coffee-bagging',
    'coffee-custody-handoff',
    'coffee-transit-hold',
    'coffee-stock-transfer',
  );
  return {
    kpis: [
      kpi('Bags filled', 'Magunia yaliyofungwa', bagsOf('coffee-bagging')),
      kpi('Bagged', 'Iliyofungwa', kgCell(totalOf(ofType(records, 'coffee-bagging'), 'Net kg'))),
      kpi('Bags handed over', 'Magunia yaliyokabidhiwa', bagsOf('coffee-custody-handoff')),
      kpi('Transit holds', 'Zilizozuiwa njiani', ofType(records, 'coffee-transit-hold').length),
    ],
    headers: [
      WORDS.date(),
      lang('Step', 'Hatua'),
      HEADS.batch(),
      HEADS.grade(),
      HEADS.bags(),
      HEADS.kg(),
      lang('With', 'Kwa'),
    ],
    rows: steps.map((step) => [
      formatCalendarDate(dayOfRecord(step)),
      typeName(step.actionType),
      batchOf(step.details) || '—',
      detailText(step.details, 'Grade') || '—',
      detailNumber(step.details, 'Bag count', 'Bags'),
      kgCell(detailNumber(step.details, 'Net kg', 'Kg')),
      detailText(step.details, 'Handed to', 'Held at', 'To location') || '—',
    ]),
  };
}

/**
 * Matches the orders of the period with fulfilments from the whole history, so that a shipment
 * recorded after the period still counts towards its order. Passing period records as `all` would
 * understate what was released.
 */
export function releaseDispatch(records: Records, all: Records): Report {
  const orders = releaseProgress(ofType(records, 'coffee-release-order'), ofType(all, 'coffee-release-fulfil'));
  // Yields one count per state, in the order of `releaseStates.values`. The "Open / Partial /
  // Done" label below is fixed text, so that order must stay open, partial, done; 2, 1 and 4
  // orders read as "2 / 1 / 4".
  const counts = releaseStates.values.map((wanted) => orders.filter(({ state }) => state === wanted).length);
  // Held in variables because the same two heads label both the key figures and the table columns.
  const [orderedHead, releasedHead] = [lang('Ordered', 'Imeagizwa'), lang('Released', 'Imetolewa')];
  // The "Required by" cell falls back to the creation time of the order when no required date was
  // entered.
  return {
    title: lang('Release Orders & Dispatch', 'Oda za Kutoa & Usafirishaji'),
    subtitle: lang(
      'Every release order raised in this period, how much the warehouse has actually shipped against it, and what is still outstanding.',
      'Kila oda ya kutoa, kilichosafirishwa, na kilichobaki.',
    ),
    kpis: [
      kpi('Orders', 'Oda', orders.length),
      kpi('Open / Partial / Done', 'Wazi / Sehemu / Imekamilika', counts.join(' / ')),
      { label: orderedHead, value: kgCell(sumBy(orders, ({ ordered }) => ordered)) },
      { label: releasedHead, value: kgCell(sumBy(orders, ({ shipped }) => shipped)) },
    ],
    headers: [
      lang('Release Ref', 'Kumb. ya Oda'),
      lang('Buyer', 'Mnunuzi'),
      HEADS.grade(),
      orderedHead,
      releasedHead,
      HEADS.outstanding(),
      lang('Permit', 'Kibali'),
      lang('Required by', 'Inahitajika'),
      WORDS.status(),
    ],
    rows: orders.map(({ order: { details, createdAt }, ordered, shipped, outstanding, state }) => [
      ...['Release ref', 'Buyer', 'Grade'].map((key) => detailText(details, key) || '—'),
      ...[ordered, shipped, outstanding].map(kgCell),
      detailText(details, 'Permit ref') || '—',
      formatCalendarDate(detailText(details, 'Required date') || createdAt),
      releaseStates.label(state),
    ]),
  };
}

/**
 * Appends the warning sign to the weight text, so a flagged variance stands out within the one
 * cell. The cell is therefore text, not a number.
 */
const flaggedVariance = ({ varianceKg, varianceFlagged }: Movement) =>
  signedKg(varianceKg) + (varianceFlagged ? ' ⚠' : '');

/**
 * The four leading cells shared by the register and the loss report. Both must start their heads
 * with reference, date, goods and route, in that order.
 */
const identityOf = (movement: Movement) => [
  movement.movementRef,
  formatCalendarDate(movement.requestedAt),
  goodsText(movement),
  routeText(movement),
];

/**
 * Gives each movement one row, whatever its state. "Completed" and "Still Open" come from separate
 * tests, so a movement that is neither received nor open is in neither count, and the two need not
 * add up to the total.
 */
export function movementRegister(movements: readonly Movement[]): Report {
  const { title, reference, goods, route, requested, weighedOut, weighedIn, variance } = movementHeads();
  // Dispatched weight comes before received weight, because the key figure joins the pair with an
  // arrow from out to in.
  const weighed = [
    sumBy(movements, ({ dispatchedKg }) => dispatchedKg),
    sumBy(movements, ({ receivedKg }) => receivedKg),
  ];
  // The approver's name is looked up only when an approver id is present; otherwise the cell is a
  // dash.
  return {
    title,
    subtitle: lang(
      'Every movement raised in this period, its final state, and who handled each leg.',
      'Kila uhamishaji wa kipindi hiki, hali yake ya mwisho, na aliyeshughulikia kila hatua.',
    ),
    kpis: [
      kpi('Movements', 'Uhamishaji', movements.length),
      kpi('Completed', 'Zimekamilika', movements.filter(({ status }) => status === 'received').length),
      kpi('Still Open', 'Bado Zinaendelea', movements.filter(isOpenMovement).length),
      kpi('Weighed Out → In (kg)', 'Nje → Ndani (kg)', weighed.map((kg) => formatQuantity(twoPlaces(kg))).join(' → ')),
    ],
    headers: [
      reference,
      WORDS.date(),
      goods,
      route,
      requested,
      lang('Approved by', 'Aliyeidhinisha'),
      weighedOut,
      weighedIn,
      variance,
      lang('Final State', 'Hali ya Mwisho'),
    ],
    rows: movements.map((movement) => [
      ...identityOf(movement),
      kgCell(movement.requestedKg),
      movement.approvedByUserId ? personName(movement.approvedByUserId) : '—',
      kgOrDash(movement.dispatchedKg),
      kgOrDash(movement.receivedKg),
      flaggedVariance(movement),
      movementStatuses.label(movement.status),
    ]),
  };
}

/**
 * Flattens the trails of the movements into a single timeline, so steps from different movements
 * are interleaved by time.
 */
export function movementTrail(movements: readonly Movement[]): Report {
  // Each step is copied with its movement's reference, because sorting across movements would
  // otherwise lose which one it belongs to. `toSorted` returns a new array and leaves the input
  // alone.
  const steps = movements
    .flatMap(({ movementRef, trail }) => trail.map((step) => ({ ...step, movementRef })))
    .toSorted((one, other) => inOrder(one.at, other.at));
  // Counts steps, not movements: a movement whose trail holds two steps of the same kind adds two.
  const counted = (wanted: string) => steps.filter(({ kind }) => kind === wanted).length;
  // A step's value is shown only to users for whom `seesPrices()` holds. Others get the same dash
  // as a step without a value, so this check must stay if the column is reworked.
  return {
    subtitle: lang(
      'Every step of every movement, oldest change to newest, with the person who made it.',
      'Kila hatua ya kila uhamishaji, na aliyeifanya.',
    ),
    kpis: [
      kpi('Requests Raised', 'Maombi Yaliyowasilishwa', counted('request')),
      kpi('Decisions Made', 'Maamuzi Yaliyotolewa', counted('approval')),
      kpi('Weigh-outs', 'Vipimo vya Kutoka', counted('dispatch')),
      kpi('Weigh-ins', 'Vipimo vya Kuingia', counted('receipt')),
    ],
    headers: [
      movementHeads().reference,
      lang('When', 'Lini'),
      lang('Step', 'Hatua'),
      lang('Who', 'Nani'),
      lang('Quantity', 'Kiasi'),
      HEADS.value(),
      HEADS.remarks(),
    ],
    rows: steps.map((step) => [
      step.movementRef,
      formatDateTime(step.at),
      `${stepIcon(step)} ${stepSummaries.label(step.summary)}`,
      step.actorUserId ? personName(step.actorUserId) : '—',
      stepQuantity(step) || '—',
      step.valueTzs && seesPrices() ? shillingCell(step.valueTzs) : '—',
      step.remarks || '—',
    ]),
  };
}

/**
 * Narrows the movements in two stages, first to those received and then to those that came up
 * short. The rows use the second list, while the share of weight lost is measured against the
 * first.
 */
export function transitLosses(movements: readonly Movement[]): Report {
  const { reference, goods, route, weighedOut, weighedIn, variance } = movementHeads();
  // A movement not yet received has no final arrival weight to compare, so it stays out of both
  // the losses and the weight they are divided by.
  const arrived = movements.filter(({ status }) => status === 'received');
  // `shortfallOf` serves as the test here and as the amount in the sum below. A shortfall of 0 is
  // falsy, so full arrivals drop out.
  const short = arrived.filter(shortfallOf);
  const lost = sumBy(short, shortfallOf);
  // The share is taken over every arrival, not only the short ones: 30 kg lost from two arrivals
  // sent out at 1,000 and 2,000 kg is 30 of 3,000, or 1%.
  return {
    subtitle: lang(
      'Movements that weighed less on arrival than when they left.',
      'Uhamishaji uliopungua uzito kati ya kutoka na kufika.',
    ),
    kpis: [
      kpi('Short arrivals', 'Zilizofika pungufu', short.length),
      kpi('Lost in transit', 'Iliyopotea njiani', kgCell(lost)),
      kpi(
        'Share of weight sent',
        'Sehemu ya uzito uliotumwa',
        shareText(
          lost,
          sumBy(arrived, ({ dispatchedKg }) => dispatchedKg),
        ),
      ),
      kpi('Flagged Variances', 'Tofauti Zilizoripotiwa', short.filter(({ varianceFlagged }) => varianceFlagged).length),
    ],
    headers: [reference, WORDS.date(), goods, route, weighedOut, weighedIn, variance, '%'],
    rows: short.map((movement) => [
      ...identityOf(movement),
      kgOrDash(movement.dispatchedKg),
      kgOrDash(movement.receivedKg),
      flaggedVariance(movement),
      `${movement.variancePct}%`,
    ]),
  };
}
