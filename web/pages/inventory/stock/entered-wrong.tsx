import { calendarDay } from '#contract/calendar-day.ts';
import { hasPrice } from '#contract/inventory/catalog.ts';
import { lang } from '#core/language.ts';
import { formatQuantity } from '#core/money.ts';
import { loadWholesaleBook, wholesaleBook } from '#features/wholesale/wholesale-book.ts';
import { Button } from '#ui/actions/button.tsx';
import { Facts } from '#ui/display/facts.tsx';
import { Dialog } from '#ui/overlay/dialog.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import type { StockItem } from '../catalog/stock-item.ts';
import { momentOf } from './adjustment.ts';

interface Difference {
  item: StockItem;
  systemQty: number;
  physicalQty: number;
  /** The count before this one, where there was one and the server tells. */
  lastCountId: string | null | undefined;
}

/**
 * Ten times as much, or as little, is rather a slip of the keyboard or another unit than a loss. Goods for sale are asked about
 * sooner, since deliveries hide a slip: of 1,000 typed for 100, with 30 sold and 60 delivered, 1,030 are expected and 130 there.
 * What is not for sale is used up from one count to the next.
 */
function isSlip({ item, systemQty, physicalQty, lastCountId }: Difference): boolean {
  const isForSale = hasPrice(item, wholesaleBook.value.prices.get(item.itemId));
  const isFarLess = isForSale ? systemQty >= 5 * physicalQty : !lastCountId && systemQty >= 10 * physicalQty;
  return Math.min(systemQty, physicalQty) > 0 && (isFarLess || physicalQty >= 10 * systemQty);
}

type Answer = 'entered wrong' | 'changed since';

function askAbout(differences: readonly Difference[]): Promise<Answer | undefined> {
  return openDialog<Answer>((close) => (
    <Dialog
      title={lang('Was this stock entered wrong at the start?', 'Je, stoki hii iliingizwa vibaya mwanzoni?')}
      size="small"
      footer={
        <>
          {/* Used up, carried to another shop, lost or found. */}
          <Button onClick={() => close('changed since')}>{lang('No, it changed since', 'Hapana, ilibadilika')}</Button>
          <Button variant="primary" onClick={() => close('entered wrong')}>
            {lang('Yes, correct it', 'Ndiyo, rekebisha')}
          </Button>
        </>
      }
    >
      <Facts
        layout="rows"
        facts={differences.map(({ item, systemQty, physicalQty }) => {
          const [system, counted] = [formatQuantity(systemQty), formatQuantity(physicalQty)];
          return {
            label: item.name,
            value: lang(`System ${system}, counted ${counted}`, `Mfumo ${system}, iliyohesabiwa ${counted}`),
          };
        })}
      />
    </Dialog>
  ));
}

/**
 * Only the member knows whether so large a difference was there from the start. Answers by item id when those were entered
 * that were entered wrong, and nothing when the question was closed. On the day of entry itself, any difference is of that kind.
 */
export async function askWhatWasWrong(
  differences: readonly Difference[],
  countedOn: string,
): Promise<ReadonlyMap<string, string> | undefined> {
  if (!differences.every(({ item }) => hasPrice(item))) await loadWholesaleBook();
  const doubtful = differences.filter(
    (difference) =>
      difference.item.createdAt && calendarDay(difference.item.createdAt) < countedOn && isSlip(difference),
  );
  if (doubtful.length === 0) return new Map();
  const answer = await askAbout(doubtful);
  if (!answer) return undefined;
  const wrong = answer === 'entered wrong' ? doubtful : [];
  return new Map(wrong.map(({ item }) => [item.itemId, momentOf(calendarDay(item.createdAt))]));
}
