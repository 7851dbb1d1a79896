/*
 * Shows what the coffee works took in: cherry deliveries, parchment deliveries and purchases from
 * outside vendors, each in its own panel. Both delivery panels share one set of columns, which
 * shows the weight in stages and ends with a payment badge. That badge depends on a second
 * reading, the set of settled batches, which may not have arrived when the columns are built.
 * Weights and amounts come from the shared weight-chain functions, while the cells here decide how
 * they are worded and coloured.
 */
import { dayOfRecord, detailNumber, type Details, detailText, plainNumber } from '#contract/manufacturing/action.ts';
import { batchOf } from '#contract/manufacturing/coffee/chain.ts';
import { farmerOf, SETTLEMENT } from '#contract/manufacturing/coffee/growers.ts';
import {
  acceptedKg,
  chainAt,
  isConsigned,
  outrightAmount,
  PRICE_KEY,
  settlementTypeOf,
  weighedKg,
} from '#contract/manufacturing/coffee/weight-chain.ts';
import { lang } from '#core/language.ts';
import { formatQuantity } from '#core/money.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { readFrom } from '#features/manufacturing-records/action-data.ts';
import type { BadgeLook } from '#ui/display/badge.tsx';
import { Text } from '#ui/display/text.tsx';
import { badgeColumn, numberColumn, textColumn } from '#ui/table/columns.tsx';
import { detailColumn, figureColumn } from '../../history/detail-columns.ts';
import { RecordTabs } from '../../shared-mode/record-tabs.tsx';
import { stageLabel } from '../frame/figures.ts';
import { tabName } from '../frame/tab-names.ts';
import { HEADS } from '../frame/terms.ts';
import { seesPrices } from '../frame/works.ts';
import { batchColumn, moistureColumn, moneyColumn, type RecordColumn, termColumn, typePanel } from './record-panel.tsx';

/**
 * Reduced to a set of batches because the badge asks only whether a settlement exists for a batch,
 * not what it paid.
 */
const settledBatches = readFrom(
  [SETTLEMENT],
  (settlements) => new Set(settlements.map(({ details }) => batchOf(details))),
);

/**
 * The order of the tests matters. Own harvest is taken out first, then deliveries bought outright,
 * so only consigned ones are compared with the settlements.
 */
function settlementBadge(delivery: Details, settled: Set<string> | undefined): BadgeLook | undefined {
  if (settlementTypeOf(delivery) === 'own-harvest') return { label: lang('Own harvest', 'Mavuno yetu'), tone: 'info' };
  // The awaiting-price badge needs both an amount of 0 and a viewer who sees prices, so it does
  // not tell other roles that a price is missing.
  if (!isConsigned(delivery))
    return seesPrices() && outrightAmount(delivery) === 0
      ? { label: lang('Awaiting price', 'Inasubiri bei'), tone: 'warning' }
      : { label: lang('Paid (outright)', 'Imelipwa (papo)'), tone: 'success' };
  // Without the settlements, nothing can be said about a consigned delivery. No badge is drawn,
  // rather than one that wrongly reports it as awaiting settlement.
  if (!settled) return undefined;
  // A settlement without a batch can put an empty entry in the set. The first test keeps a
  // delivery without a batch from matching it.
  if (batchOf(delivery) && settled.has(batchOf(delivery)))
    return { label: lang('Settled', 'Imelipwa'), tone: 'success' };
  return { label: lang('Awaiting settlement', 'Inasubiri malipo'), tone: 'warning' };
}

function grossCell(delivery: Details) {
  const deduction = detailNumber(delivery, 'Deduction %');
  // A gross weight on the record wins. The fallback works from the weighed kg and the deduction,
  // and because it uses ?? a recorded zero does not trigger it.
  const gross = plainNumber(delivery['Gross kg']) ?? chainAt(weighedKg(delivery), deduction, 0).gross;
  const why =
    deduction > 0
      ? `${lang('Less ', 'Toa ')}${deduction}% ${lang('over-moisture', 'unyevu kupita kiasi')}`
      : lang('No over-moisture deduction.', 'Hakuna punguzo la unyevu.');
  return (
    <Text figure title={why} tone={deduction > 0 ? 'warning' : undefined}>
      {formatQuantity(gross)}
    </Text>
  );
}

/**
 * The weight shown is the recorded tare, not one worked out here from the percentage. The
 * percentage decides whether there is a tare to show and supplies the hover text, so 2 gives the
 * bag type followed by "2% of gross".
 */
function tareCell(delivery: Details) {
  const share = detailNumber(delivery, 'Tare %');
  if (share <= 0)
    return (
      <Text title={lang('No sack type recorded — no tare deducted.', 'Hakuna aina ya gunia — hakuna tare.')}>—</Text>
    );
  const why = `${detailText(delivery, 'Bag type')} — ${share}% ${lang('of gross', 'ya gross')}`;
  return (
    <Text figure title={why}>
      −{formatQuantity(detailNumber(delivery, 'Tare kg'))}
    </Text>
  );
}

/**
 * Called while the page renders, once for each delivery panel. The false in the return type comes
 * from moneyColumn, which yields no column for a role that sees no prices.
 */
function deliveryColumns(): (RecordColumn | false)[] {
  const settled = settledBatches.data;
  return [
    textColumn(HEADS.farmer(), ({ details }) => farmerOf(details), {
      strong: true,
      // The date sits under the farmer's name, which is why both delivery panels pass dated:
      // false; otherwise the list would add a date column as well.
      detail: (delivery) => formatCalendarDate(dayOfRecord(delivery)),
    }),
    batchColumn(),
    { ...moistureColumn('Intake moisture %'), phone: 'hidden' },
    numberColumn(lang('Weighed', 'Iliyopimwa'), ({ details }) => weighedKg(details), { phone: 'hidden' }),
    {
      header: lang('Gross', 'Kilo za jumla'),
      align: 'end',
      phone: 'hidden',
      cell: ({ details }) => grossCell(details),
    },
    { header: 'Tare', align: 'end', phone: 'hidden', cell: ({ details }) => tareCell(details) },
    numberColumn(lang('Accepted kg', 'Kilo zilizopokelewa'), ({ details }) => acceptedKg(details), {
      strong: true,
      total: true,
    }),
    moneyColumn(HEADS.value(), ({ details }) => outrightAmount(details)),
    badgeColumn(lang('Payment', 'Malipo'), ({ details }) => settlementBadge(details, settled), { phone: 'status' }),
  ];
}

/**
 * Purchases have no settlement, so their cost is worked out directly: 500 kg at 4,000 per kg gives
 * 2,000,000. If either figure is 0 the product is 0 and the cell shows a dash. This panel leaves
 * dated at its default, so it gets the usual date column.
 */
export function View() {
  return (
    <RecordTabs
      title={tabName('coffee-intake')}
      panels={[
        typePanel('coffee-cherry-intake', deliveryColumns(), { dated: false }),
        typePanel('coffee-parchment-intake', deliveryColumns(), { dated: false }),
        typePanel('coffee-external-purchase', [
          detailColumn('Vendor', 'Muuzaji', { strong: true }),
          batchColumn(),
          termColumn('Stage', 'Hatua', { label: stageLabel }),
          figureColumn('Kg', 'Kilo'),
          figureColumn('Bag count', 'Magunia'),
          moneyColumn(
            lang('Cost', 'Gharama'),
            ({ details }) => detailNumber(details, 'Kg') * detailNumber(details, PRICE_KEY),
          ),
        ]),
      ]}
    />
  );
}
