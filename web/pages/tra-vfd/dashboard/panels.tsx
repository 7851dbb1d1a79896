/*
 * Holds the dashboard's four panels: sales by month, receipts by status, recent receipts and
 * devices. Each wraps its content in `Loaded`, so it draws only from a resource that has arrived.
 * The first three read `receiptOverview`: the charts count and sum its full list, `all`, while the
 * receipt list shows its `recent` part. The device panel reads `deviceProfiles`. Sums and counts
 * come from the same helpers as the key figures, which keeps the panels in line with them.
 */
import { lastSixMonths, today } from '#contract/calendar-day.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney, formatNumber } from '#core/money.ts';
import { showSection } from '#core/page-navigation.ts';
import { formatDateTime, formatMonth } from '#core/time/dates.ts';
import { Button } from '#ui/actions/button.tsx';
import { BarChart } from '#ui/charts/bar-chart.tsx';
import { DonutChart } from '#ui/charts/donut-chart.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Badge, type BadgeLook } from '#ui/display/badge.tsx';
import { Card } from '#ui/display/card.tsx';
import { Item, ItemList } from '#ui/display/item-list.tsx';
import { Text } from '#ui/display/text.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { deviceLook, deviceProfiles, providerName } from '../devices/device-data.ts';
import { receiptOverview } from '../receipts/receipt-data.ts';
import { receiptLook } from '../receipts/receipt-look.ts';
import type { ReceiptRow } from '../receipts/receipt-rows.ts';
import { fmtTSh } from '../short-money.ts';
import { countOf, filedIn, sumOf, withStatus } from './receipt-figures.ts';

/**
 * A function, so that the language is looked up when a panel is drawn and not once when the module
 * loads. Both charts and the receipt list use it for their empty state.
 */
const noReceipts = () => lang('No fiscal receipts yet.', 'Bado hakuna risiti za kodi.');
const badgeOf = ({ tone, label }: BadgeLook) => <Badge tone={tone}>{label}</Badge>;

/**
 * Moves to another section by the name given, here `receipts` or `devices`.
 */
function ViewAll({ section }: { section: string }) {
  return (
    <Button class="vxmh-repeat" variant="link" size="small" onClick={() => showSection(section)}>
      {WORDS.viewAll()}
    </Button>
  );
}

export function MonthlyChart() {
  const title = lang('Sales filed by month', 'Mauzo yaliyowasilishwa kwa mwezi');
  // Both the labels and the two series are mapped from this one list, so position 0 is the same
  // month in all three. Building either from another list would put amounts under the wrong month.
  const months = lastSixMonths(today());
  // Gives one sum per month, counting completed receipts only. Two of them with a net of 100 and
  // 50 in March, in the same currency, give 150 at March's place, and a month without receipts
  // still keeps its place.
  const monthly = (rows: ReceiptRow[], part: 'net' | 'vat') => months.map((month) => sumOf(filedIn(rows, month), part));
  return (
    <Card title={title}>
      <Loaded resource={receiptOverview}>
        {({ all: rows }) => (
          <BarChart
            stacked
            label={title}
            labels={months.map((month) => formatMonth(month, 'short'))}
            format={formatMoney}
            empty={noReceipts()}
            series={[
              { name: lang('Net', 'Kabla ya VAT'), values: monthly(rows, 'net') },
              { name: 'VAT', values: monthly(rows, 'vat') },
            ]}
          />
        )}
      </Loaded>
    </Card>
  );
}

export function StatusChart() {
  const title = lang('Receipts by status', 'Risiti kwa hali');
  // Only these three statuses get a segment. Label and tone come from `receiptLook`, so the ring
  // uses the same words and colours as the badges in the receipt list.
  const segmentsOf = (rows: ReceiptRow[]) =>
    ['completed', 'pending', 'failed'].map((status) => {
      const { label, tone } = receiptLook(status);
      // Uses `countOf` and not the number of rows, because one row can stand for several receipts:
      // a row with a count of 12 and one without a count make 13. The tone becomes the name of a
      // style variable, so `success` is drawn as `var(--success)`.
      return { label, value: countOf(withStatus(rows, status)), color: `var(--${tone})` };
    });
  return (
    <Card title={title}>
      <Loaded resource={receiptOverview}>
        {({ all }) => (
          <DonutChart label={title} segments={segmentsOf(all)} format={formatNumber} empty={noReceipts()} />
        )}
      </Loaded>
    </Card>
  );
}

/**
 * The total is shown in the receipt's own currency, unlike the charts, whose sums go through
 * `restate`. A row without amounts shows only its badge; a total of 0 is still shown, since the
 * test is on `amounts` and not on the number.
 */
function ReceiptItem({ row }: { row: ReceiptRow }) {
  return (
    <Item
      title={row.customer || row.reference}
      detail={dotted(row.reference, formatDateTime(row.when))}
      trailing={
        <>
          {row.amounts && <Text figure>{fmtTSh(row.amounts.total, row.amounts.currencyCode)}</Text>}
          {badgeOf(receiptLook(row.status))}
        </>
      }
    />
  );
}

/**
 * The rows keep the order in which `recent` delivers them; no sorting or cutting happens here.
 */
export function RecentReceipts() {
  return (
    <Card flush title={lang('Recent receipts', 'Risiti za karibuni')} actions={<ViewAll section="receipts" />}>
      <Loaded resource={receiptOverview}>
        {({ recent }) =>
          recent.length === 0 ? (
            <EmptyState compact>{noReceipts()}</EmptyState>
          ) : (
            <ItemList>
              {recent.map((row) => (
                <ReceiptItem key={row.key} row={row} />
              ))}
            </ItemList>
          )
        }
      </Loaded>
    </Card>
  );
}

/**
 * `providerName` looks in the provider catalogue and falls back to the provider's key, so a device
 * can be listed before the catalogue has loaded.
 */
export function DevicesPanel() {
  return (
    <Card flush title={lang('Devices', 'Vifaa')} actions={<ViewAll section="devices" />}>
      <Loaded resource={deviceProfiles}>
        {(profiles) =>
          profiles.length === 0 ? (
            <EmptyState compact>{lang('No device is connected.', 'Hakuna kifaa kilichounganishwa.')}</EmptyState>
          ) : (
            <ItemList>
              {profiles.map((profile) => (
                <Item
                  key={profile.profileId}
                  title={profile.displayName}
                  detail={providerName(profile)}
                  trailing={badgeOf(deviceLook(profile))}
                />
              ))}
            </ItemList>
          )
        }
      </Loaded>
    </Card>
  );
}
