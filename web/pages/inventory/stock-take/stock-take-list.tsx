/*
 * Shows past stock takes as a table fed by the shared history resource, with a button that opens a
 * new count sheet. The net variance of a take is worked out from its details at display time and
 * drives both the text and the tone of the last column. Leaving the page marks the resource as
 * stale.
 */
import { useEffect } from 'preact/hooks';
import { roundQuantity } from '#contract/inventory/stock.ts';
import { sumBy } from '#contract/money.ts';
import { lang } from '#core/language.ts';
import { WORDS } from '#ui/common-words.ts';
import { Screen } from '#ui/screen/screen.tsx';
import { badgeColumn, dateColumn, numberColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { signTone } from '../item-editor/item-hints.ts';
import { openCountSheet } from './count-sheet.tsx';
import { signedText } from './stock-count.ts';
import { stockTakes, type StockTake } from './stock-take-history.ts';

/**
 * Surpluses and shortages offset each other: variances of 3 and -3 give a net of 0, although the
 * adjustments column still says 2.
 */
const netVariance = ({ details }: StockTake) => roundQuantity(sumBy(details, ({ variance }) => variance));

function netText(take: StockTake): string {
  const variance = netVariance(take);
  const net = signedText(variance);
  // The absolute value makes both 1 and -1 singular in English; 0 and 1.5 take the plural.
  return lang(`Net: ${net} ${Math.abs(variance) === 1 ? 'unit' : 'units'}`, `Tofauti halisi: ${net}`);
}

/**
 * The empty dependency list ties the cleanup to leaving the page, and the microtask delays the
 * invalidation until the running teardown code has finished.
 */
export function View() {
  // Another device may count meanwhile, so the next visit asks again.
  useEffect(() => () => queueMicrotask(stockTakes.invalidate), []);

  return (
    <Screen
      title={lang('Stock Takes', 'Hesabu za Stoki')}
      description={lang(
        'Count what is on the shelves; the differences are adjusted for you.',
        'Hesabu kilichopo rafuni; tofauti zitarekebishwa.',
      )}
      mainAction={{ label: lang('New Stock Take', 'Hesabu Mpya ya Stoki'), run: () => void openCountSheet() }}
    >
      <RecordList<StockTake>
        id="stockTakeHistory"
        source={stockTakes}
        rowKey={(take) => take.id}
        search={false}
        empty={lang(
          'No stock takes recorded yet. Click "New Stock Take" to begin a physical count.',
          'Bado hakuna hesabu za stoki. Bofya "Hesabu Mpya ya Stoki" kuanza kuhesabu.',
        )}
        columns={[
          textColumn(lang('Ref', 'Kumb.'), (take) => take.id, { strong: true }),
          dateColumn(WORDS.date(), (take) => take.date),
          numberColumn(lang('Items Counted', 'Bidhaa Zilizohesabiwa'), (take) => take.itemsCounted),
          badgeColumn(lang('Adjustments', 'Marekebisho'), ({ adjustments }) => ({
            label: String(adjustments),
            tone: adjustments > 0 ? 'warning' : 'success',
          })),
          textColumn(lang('Details', 'Maelezo'), netText, { tone: (take) => signTone(netVariance(take)) }),
        ]}
      />
    </Screen>
  );
}
