/*
 * Shows the stock movements as a filterable list, with a button that opens the stock adjustment.
 * The list source is either wholly in hand or served in pages, and the filters serve both cases:
 * their names go into the page request, and their match functions test movements in hand. The two
 * date fields write to signals shared with the data module, which this screen reads while
 * rendering and empties when it is left.
 */
import { SlidersHorizontal } from 'lucide-preact';
import { useEffect } from 'preact/hooks';
import { calendarDay } from '#contract/calendar-day.ts';
import { narrationWords, type StockMovement } from '#contract/inventory/stock.ts';
import { lang } from '#core/language.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { stockLocations } from '#features/stock-locations/stock-locations.ts';
import { WORDS } from '#ui/common-words.ts';
import { Badge } from '#ui/display/badge.tsx';
import { DateField } from '#ui/form/date-field.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { dateColumn, textColumn, type Column } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { locationName } from '../locations/stock-locations.ts';
import { openAdjustStockModal } from './adjust-stock-dialog.tsx';
import { movements, recordedFrom, recordedTo } from './movement-data.ts';
import { isOfType, movedBetween, quantityText, signedQuantity } from './movement-rules.ts';

function TypeBadge({ movement: { movementType, direction } }: { movement: StockMovement }) {
  // Comes before the direction, because a landed cost changes the value only: a green IN or red
  // OUT would suggest that goods had moved.
  if (movementType === 'cost_adjustment') {
    const hint = lang(
      'Landed cost: stock value changed, quantity unchanged',
      'Gharama za kufikisha: thamani imebadilika, idadi haijabadilika',
    );
    return (
      <Badge tone="info" title={hint}>
        {lang('COST', 'GHARAMA')}
      </Badge>
    );
  }
  if (direction === 'in') return <Badge tone="success">{lang('IN', 'IMEINGIA')}</Badge>;
  if (direction === 'out') return <Badge tone="danger">{lang('OUT', 'IMETOKA')}</Badge>;
  // With neither direction, the movement type itself is shown in capitals, or ADJ where there is
  // none.
  return <Badge tone="info">{movementType?.toUpperCase() || 'ADJ'}</Badge>;
}

/**
 * The date column shows when a movement was recorded, so this adds the day it was meant for.
 * Recorded on 5 March for 3 March, it reads "for" and 3 March. Two times within the same calendar
 * day give no note.
 */
function backDatedNote({ createdAt, occurredAt }: StockMovement): string {
  if (!occurredAt || calendarDay(occurredAt) === calendarDay(createdAt)) return '';
  return lang(`for ${formatCalendarDate(occurredAt)}`, `ya ${formatCalendarDate(occurredAt)}`);
}

/**
 * Called anew at each render, so that the headers follow the current language. The quantity column
 * has the signed number as its value but shows a text of its own, since a landed cost is shown as
 * an amount of money and not as a quantity.
 */
function columns(): Column<StockMovement>[] {
  return [
    dateColumn(WORDS.date(), (movement) => movement.createdAt || movement.occurredAt, {
      detail: backDatedNote,
      sortKey: 'createdAt',
    }),
    textColumn(lang('Ref', 'Kumb.'), (movement) => movement.id.slice(0, 12), {
      nowrap: true,
      phone: 'hidden',
      // The same tone for each row, as a reference says nothing good or bad about the movement.
      tone: () => 'neutral',
    }),
    textColumn(WORDS.product(), (movement) => movement.itemName || movement.itemId, {
      strong: true,
      phone: 'title',
      sortKey: 'itemName',
    }),
    { header: WORDS.type(), phone: 'status', cell: (movement) => <TypeBadge movement={movement} /> },
    { header: WORDS.quantity(), align: 'end', nowrap: true, value: signedQuantity, cell: quantityText },
    textColumn(lang('Location', 'Eneo'), locationName, { nowrap: true }),
    textColumn(lang('Narration', 'Maelezo'), ({ narration }) => lang(...narrationWords(narration))),
  ];
}

/**
 * The warehouse goes before the branch, which stands in only where a movement names no warehouse.
 */
const placeOf = ({ warehouseId, branchId }: StockMovement) => warehouseId || branchId;

/**
 * The first two values are directions and the others movement types. They can share one filter
 * because `isOfType` accepts either: a movement of type `transfer_in` with direction `in` is found
 * under both "Stock in" and "Transfers in". Older spellings are covered too, so "Sales" also finds
 * `sale_out`.
 */
function typeOptions() {
  return Object.entries({
    in: lang('Stock in', 'Zilizoingia'),
    out: lang('Stock out', 'Zilizotoka'),
    purchase_receipt: lang('Purchases', 'Manunuzi'),
    sale_issue: lang('Sales', 'Mauzo'),
    adjustment_in: lang('Adjustments in', 'Marekebisho ya kuongeza'),
    adjustment_out: lang('Adjustments out', 'Marekebisho ya kupunguza'),
    transfer_in: lang('Transfers in', 'Uhamisho ulioingia'),
    transfer_out: lang('Transfers out', 'Uhamisho uliotoka'),
    project_issue: lang('Issued to projects', 'Zilizotolewa kwa miradi'),
    cost_adjustment: lang('Landed costs', 'Gharama za kufikisha'),
  }).map(([value, label]) => ({ value, label }));
}

export function View() {
  useEffect(
    () => () => {
      // The signals live in the module and outlast the screen. Without this clean-up, the next
      // visit would open with the days of the last one.
      recordedFrom.value = '';
      recordedTo.value = '';
    },
    [],
  );

  const { current } = movements;
  // A page of a long list does not name all the places.
  const places = 'show' in current ? (stockLocations.data ?? []).map(({ id }) => id) : current.data?.map(placeOf);
  // The set leaves each place once, however many movements name it. While nothing is loaded it is
  // empty, and so is the choice of locations.
  const locations = [...new Set(places)].map((id) => ({ value: id, label: locationName({ warehouseId: id }) }));
  const [fromLabel, toLabel] = [lang('From date', 'Kuanzia tarehe'), lang('To date', 'Hadi tarehe')];

  return (
    <Screen
      id="tab-movements"
      title={lang('Stock Movements', 'Mabadiliko ya Stoki')}
      mainAction={{
        label: lang('Adjust Stock', 'Rekebisha Stoki'),
        icon: SlidersHorizontal,
        // The promise of the dialog is dropped on purpose, as nothing here waits for its answer.
        run: () => void openAdjustStockModal(),
      }}
    >
      <RecordList
        source={movements}
        rowKey={(movement) => movement.id}
        columns={columns()}
        search={false}
        filters={[
          {
            id: 'mvTypeFilter',
            label: WORDS.type(),
            all: lang('All types', 'Aina zote'),
            options: typeOptions(),
            name: 'type',
            matches: isOfType,
          },
          {
            id: 'mvWarehouseFilter',
            label: lang('Location', 'Eneo'),
            all: lang('All locations', 'Maeneo yote'),
            name: 'place',
            options: locations,
            // Either id will do. A movement with both is offered under its warehouse alone, yet
            // choosing its branch, where that is on offer, finds it as well.
            matches: ({ warehouseId, branchId }, id) => warehouseId === id || branchId === id,
          },
        ]}
        controls={
          ('show' in current || Boolean(current.data?.length)) && (
            <>
              <DateField id="mvDateFrom" aria-label={fromLabel} placeholder={fromLabel} field={recordedFrom} />
              <DateField id="mvDateTo" aria-label={toLabel} placeholder={toLabel} field={recordedTo} />
            </>
          )
        }
        filter={movedBetween(recordedFrom.value, recordedTo.value)}
        isNarrowed={Boolean(recordedFrom.value || recordedTo.value)}
        filterKey={`${recordedFrom.value} ${recordedTo.value}`}
        empty={lang(
          'No stock movements yet. Whatever you buy, sell or adjust is listed here.',
          'Bado hakuna mabadiliko ya stoki. Unachonunua, kuuza au kurekebisha kitaonekana hapa.',
        )}
        noMatch={lang(
          'No stock movements match your filters.',
          'Hakuna mabadiliko ya stoki yanayolingana na vichujio vyako.',
        )}
        failed={lang('Could not load movements.', 'Imeshindwa kupakia mabadiliko ya stoki.')}
      />
    </Screen>
  );
}
