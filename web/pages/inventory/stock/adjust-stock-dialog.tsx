/*
 * Opens the dialog that sets, adds, removes or transfers stock of one product. Places and catalog
 * are loaded before the form opens, and its values then go one of two ways: a transfer is posted
 * directly, while the other modes read the stock again, plan a movement from it and post that. A
 * count that differs may first ask the member what was wrong. When the plan finds no change,
 * nothing is posted and a signal makes the form say so.
 */
import { signal } from '@preact/signals';
import { today } from '#contract/calendar-day.ts';
import type { Item } from '#contract/inventory/item.ts';
import { lang } from '#core/language.ts';
import { formatQuantity } from '#core/money.ts';
import { failureText } from '#core/requests/request.ts';
import { headersAt } from '#core/session/fetch/request-headers.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { stockLocations } from '#features/stock-locations/stock-locations.ts';
import { Notice } from '#ui/feedback/notice.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { catalog, countVersion, inventoryData } from '../catalog/inventory-data.ts';
import { workingBranchId, workingLocation } from '../locations/stock-locations.ts';
import {
  AdjustmentFields,
  comparedOn,
  placeOf,
  readStockAt,
  transferEnds,
  unitCostOf,
  type AdjustmentForm,
} from './adjust-stock-fields.tsx';
import { momentOf, planAdjustment } from './adjustment.ts';
import { type BoughtGoods, takeBoughtGoods } from './bought-goods.ts';
import { askWhatWasWrong } from './entered-wrong.tsx';

/**
 * Spread into both kinds of request, so that a transfer and a movement on the same day get their
 * moment by the same rule.
 */
const madeOn = (day: string) => ({ createdByUserId: actingUserId(), occurredAt: momentOf(day) });

function transfer({ itemId, fromId, toId, quantity, narration, day }: AdjustmentForm) {
  const places = { warehouseId: fromId, toWarehouseId: toId };
  const body = { ...places, itemId, quantity: quantity ?? 0, narration, ...madeOn(day) };
  return inventoryData.call('POST /inventory/stock-transfers', { body });
}

/** Reads the stock afresh, since a sale may have changed it while the dialog was open. */
async function adjust(values: AdjustmentForm, onUnchanged: () => void) {
  const { itemId, mode, day } = values;
  const place = placeOf(values);
  // A count is compared with the stock at the end of its own day, an addition or removal with that
  // of today.
  const live = await readStockAt(itemId, place, comparedOn(values));
  // A count cannot be turned into a movement without the quantity held, so it stops here. Adding
  // and removing do not need that quantity and go on.
  if (!live.ok && mode === 'set') {
    return lang(
      'Could not load current branch stock. Nothing was recorded.',
      'Imeshindwa kupakia stoki ya tawi. Hakuna kilichorekodiwa.',
    );
  }

  // After a failed read the held cost is 0 too, so an addition without a typed or paid cost falls
  // back on the item's standard cost.
  const held = live.ok ? live.data : { quantity: 0, cost: 0, value: 0, lastCountId: undefined };
  const item = catalog.data?.stocked.find((candidate) => candidate.itemId === itemId);
  const unitCost = unitCostOf(values, held, item);
  // Counting 34 where 40 are held plans a movement of 6 out. Adding 10 plans 10 in, whatever is
  // held.
  const plan = planAdjustment({ ...values, quantity: values.quantity ?? 0, unitCost }, held);
  if (plan === 'unchanged') {
    onUnchanged();
    return undefined;
  }
  if (plan === 'cost_needed') {
    return lang(
      'Enter the unit cost of the stock being added — it has no cost yet, so it would be valued at TSh 0.',
      'Weka gharama ya stoki unayoongeza — bado haina gharama, hivyo ingethaminiwa TSh 0.',
    );
  }
  const { quantity: systemQty, lastCountId } = held;
  const difference = { systemQty, physicalQty: values.quantity ?? 0, lastCountId };
  const isCount = mode === 'set' && !values.projectId && item;
  // An empty list is passed for additions, removals, project issues and items that the catalog
  // does not know, so there is no difference to explain.
  const enteredAt = await askWhatWasWrong(isCount ? [{ ...difference, item }] : [], day);
  // Without an answer nothing is posted.
  if (!enteredAt) return undefined;
  // A moment found here replaces the one from madeOn, because it is spread after it in the body.
  // Otherwise the chosen day stands.
  const occurredAt = enteredAt.get(itemId);
  return inventoryData.call('POST /inventory/stock-movements', {
    headers: { ...headersAt(place), ...(mode === 'set' && countVersion(lastCountId)) },
    body: {
      ...plan,
      itemId,
      ...place,
      warehouseId: place.warehouseId || undefined,
      ...madeOn(day),
      ...(occurredAt && { occurredAt }),
    },
  });
}

/**
 * A count names the new level, and also the day when that is a past one, since the stock of today
 * may then be another figure.
 */
function successText({ mode, quantity, day }: AdjustmentForm): string {
  if (mode !== 'set') return lang('Stock adjusted successfully', 'Stoki imerekebishwa');
  if (day < today()) {
    const [count, on] = [formatQuantity(quantity), formatCalendarDate(day)];
    return lang(`Stock on ${on} set to ${count}`, `Stoki ya ${on} imewekwa kuwa ${count}`);
  }
  return lang(`Stock set to ${formatQuantity(quantity)}`, `Stoki imewekwa kuwa ${formatQuantity(quantity)}`);
}

/**
 * Without an item the picker starts empty. With bought goods the form starts in add mode, with the
 * day and the sum paid, instead of as a count of today.
 */
export async function openAdjustStockModal(item?: Item, bought?: BoughtGoods): Promise<void> {
  const read = await forDialog(Promise.all([stockLocations.load(), catalog.load()]));
  if (!read) return;
  const [places, items] = read;
  if (!places.ok) return toast(failureText(places), 'error');
  if (!items.ok) return toast(failureText(items), 'error');
  const locations = places.data;
  const start = workingLocation(locations);
  // Holds the very values object for which no change was found. The body compares it by identity,
  // so the notice disappears once the form holds a new object after an edit.
  const unchanged = signal<AdjustmentForm>();

  await openFormDialog<AdjustmentForm, unknown>({
    title: lang('Adjust Stock', 'Rekebisha Stoki'),
    submitLabel: lang('Record', 'Rekodi'),
    initial: {
      itemId: item?.itemId ?? '',
      branchId: workingBranchId(locations),
      mode: bought ? 'add' : 'set',
      ...transferEnds(locations, start?.id),
      quantity: null,
      typedCost: null,
      spent: bought?.spent ?? 0,
      day: bought?.day ?? today(),
      narration: '',
      projectId: '',
    },
    submit: (values) =>
      values.mode === 'transfer' ? transfer(values) : adjust(values, () => (unchanged.value = values)),
    failure: lang('Failed to record movement.', 'Imeshindwa kurekodi mabadiliko ya stoki.'),
    success: (_saved, values) => successText(values),
    body(form) {
      const count = formatQuantity(form.values.quantity);
      return (
        <>
          <AdjustmentFields form={form} locations={locations} />
          {unchanged.value === form.values && (
            <Notice tone="success">
              {form.values.day < today()
                ? lang(
                    `No adjustment needed. Stock on that day was already ${count}.`,
                    `Hakuna marekebisho. Stoki ya siku hiyo tayari ni ${count}.`,
                  )
                : lang(
                    `No adjustment needed. Current stock is already ${count}.`,
                    `Hakuna marekebisho. Stoki iliyopo tayari ni ${count}.`,
                  )}
            </Notice>
          )}
        </>
      );
    },
  });
}

/** For the page's own action, to which an expense for goods links. */
export const openLinkedAdjustment = () => openAdjustStockModal(undefined, takeBoughtGoods());
