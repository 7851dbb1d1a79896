/*
 * Takes stock of one item off the shelf, as a loss or as a return to the supplier. The places that
 * hold the item are read first, and the form refers to them by their index, which gives the cost,
 * the upper limit and the warehouse of the request. While the member types, a summary works out
 * what is lost after the supplier's credit. If part of an expired item stays behind, a new expiry
 * date is asked for and saved on the item once the disposal has succeeded.
 */
import { fieldsOf } from '#contract/fields.ts';
import { expiryState } from '#contract/inventory/expiry.ts';
import type { StockBalance } from '#contract/inventory/stock.ts';
import { sumBy } from '#contract/money.ts';
import { lang } from '#core/language.ts';
import { formatMoney, formatNumber, formatQuantity } from '#core/money.ts';
import { failureText, mapResult, type Result, succeed } from '#core/requests/request.ts';
import { headersAt } from '#core/session/fetch/request-headers.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { SupplierPicker } from '#features/suppliers/supplier-picker.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Facts } from '#ui/display/facts.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { RadioField } from '#ui/form/choice-field.tsx';
import { DateField } from '#ui/form/date-field.tsx';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { MoneyField, NumberField } from '#ui/form/number-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import {
  AS_IT_IS_NOW,
  catalog,
  inventoryData,
  readBalances,
  shownPlace,
  updateItem,
} from '../catalog/inventory-data.ts';
import { itemLabel, type StockItem } from '../catalog/stock-item.ts';
import { locationName } from '../locations/stock-locations.ts';

interface Disposal {
  outcome: 'disposed' | 'returned';
  /** Which of the item's balances the stock is taken from. */
  place: number;
  /**
   * Stays null until typed; the summary then counts it as 0.
   */
  quantity: number | null;
  /** Null means the whole value of the stock. */
  supplierCredit: number | null;
  returnCost: number;
  supplierId: string;
  supplierName: string;
  narration: string;
  /** When what is left of an expired item goes bad. */
  restExpires: string;
}

/**
 * The figures are for display only; the request carries the entered values and not this loss.
 * Stock worth 10,000 with a credit of 8,000 and a return cost of 500 gives a loss of 2,500. A
 * credit above the value can make the result negative, which is shown in the success tone.
 */
function LossSummary({ disposal, value, currency }: { disposal: Disposal; value: number; currency: string }) {
  const isReturn = disposal.outcome === 'returned';
  // Only null stands for the full value. A typed 0 means that the supplier credits nothing, and
  // the whole value is then lost.
  const credit = isReturn ? (disposal.supplierCredit ?? value) : 0;
  const returnCost = isReturn ? disposal.returnCost : 0;
  const loss = value - credit + returnCost;
  return (
    <Facts
      layout="rows"
      facts={[
        { label: lang('Value of stock', 'Thamani ya stoki'), value: formatMoney(value, currency) },
        isReturn && {
          label: lang('Supplier credits back', 'Msambazaji anarudisha'),
          value: `− ${formatMoney(credit, currency)}`,
        },
        returnCost > 0 && {
          label: lang('Cost of returning', 'Gharama ya kurudisha'),
          value: `+ ${formatMoney(returnCost, currency)}`,
        },
        {
          label: lang('Actual loss', 'Hasara halisi'),
          value: formatMoney(loss, currency),
          strong: true,
          tone: loss > 0 ? 'danger' : 'success',
        },
      ]}
    />
  );
}

/** Wherever the item is held, also beyond the shop in view, which comes first. */
async function placesOf(itemId: string): Promise<Result<StockBalance[]>> {
  const shown = shownPlace.peek();
  // Scores 2 when branch and warehouse both match the place in view, 1 when one of them does and 0
  // otherwise. The higher score sorts first, and equal scores keep the order in which they were
  // read.
  const nearness = ({ branchId, warehouseId }: StockBalance) =>
    Number(branchId === shown.branchId) + Number(warehouseId === shown.warehouseId);
  return mapResult(await readBalances({ branchId: '', warehouseId: '' }, AS_IT_IS_NOW), (rows) =>
    rows
      .filter((row) => row.itemId === itemId && row.quantityOnHand > 0)
      .toSorted((one, other) => nearness(other) - nearness(one)),
  );
}

/** Takes stock off the shelf at the cost that it is carried at. */
export async function invOpenDisposeModal(
  item: StockItem,
  outcome: Disposal['outcome'] = 'disposed',
): Promise<unknown> {
  const { itemId, currencyCode } = item;
  // Read before the form opens, because its first place, its limits and its costs all depend on
  // this list.
  const held = await forDialog(placesOf(itemId));
  if (!held) return undefined;
  if (!held.ok)
    return toast(failureText(held, lang('Failed to read its stock.', 'Imeshindwa kusoma stoki yake.')), 'error');
  // This same list serves the form and the submission, so an index chosen in the form still points
  // to the same balance when it is sent.
  const places = held.data;
  if (places.length === 0)
    return toast(lang(`${item.name} is not in stock.`, `${item.name} haipo kwenye stoki.`), 'error');

  // Counts the item in all places, not just the chosen one. With 10 in one shop and 5 in another,
  // taking the 10 still leaves 5 that need a date.
  const all = sumBy(places, ({ quantityOnHand }) => quantityOnHand);
  // True when an expired item is taken in part. It decides both whether the date field appears and
  // whether submit saves that date, so the two cannot disagree. Taking the last unit asks for no
  // date, as nothing is left to go bad.
  const leavesExpired = (quantity: number | null) =>
    expiryState(item) === 'expired' && quantity !== null && quantity > 0 && quantity < all;

  return openFormDialog<Disposal, unknown>({
    title: lang('Dispose or return', 'Tupa au rudisha'),
    description: itemLabel(item),
    submitLabel: lang('Confirm', 'Thibitisha'),
    danger: true,
    initial: {
      outcome,
      place: 0,
      quantity: null,
      supplierCredit: null,
      returnCost: 0,
      supplierId: '',
      supplierName: '',
      narration: '',
      restExpires: '',
    },
    // The supplier's name is taken out because it only serves the picker, and the new expiry date
    // because it belongs to the item. Outcome, return cost and reason pass on unchanged through
    // the rest.
    async submit({ place, quantity, supplierCredit, supplierId, supplierName: _name, restExpires, ...disposal }) {
      const { branchId, warehouseId } = places[place] ?? {};
      const body = {
        ...disposal,
        quantity: quantity ?? 0,
        itemId,
        branchId,
        warehouseId,
        supplierCredit: supplierCredit ?? undefined,
        supplierId: supplierId || undefined,
        createdByUserId: actingUserId(),
      };
      const headers = headersAt({ branchId, warehouseId });
      // The disposal goes first, and a failure returns before the item is touched, so the expiry
      // date does not change for goods that are still on the shelf.
      const disposed = await inventoryData.call('POST /inventory/stock-disposals', { headers, body });
      if (!disposed.ok || !leavesExpired(quantity)) return disposed;
      const dated = await updateItem(item, { tracksExpiry: true, expiryDate: restExpires });
      // Corrected and confirmed again, it would take the goods off the shelf twice.
      return succeed({ isUndated: !dated.ok });
    },
    onSaved(saved) {
      // What was saved is either the answer to the disposal or the note made in submit, so the
      // flag is looked up without relying on a type. Without the flag the plain message is shown.
      if (!fieldsOf(saved).isUndated) return toast(lang('Stock taken off the shelf', 'Stoki imeondolewa'));
      const text = lang(
        'Stock taken off the shelf, but the new expiry date was not saved.',
        'Stoki imeondolewa, lakini tarehe mpya ya kuisha muda haikuhifadhiwa.',
      );
      toast(text, 'warning');
    },
    body({ fields, values }) {
      const held = places[values.place];
      // The average cost belongs to the chosen place, so picking another location can change the
      // value, and also whether a supplier's credit has to be typed.
      const unitCost = held?.averageUnitCost ?? 0;
      // Taking 4 at an average of 2,500 gives 10,000. The same figure is the placeholder for the
      // credit and what an empty credit counts as in the summary.
      const value = (values.quantity ?? 0) * unitCost;
      return (
        <>
          <RadioField
            aria-label={lang('Outcome', 'Hatua')}
            layout="cards"
            field={fields.outcome}
            options={[
              {
                value: 'disposed',
                label: lang('Dispose of it', 'Tupa'),
                sub: lang('Written off as a loss', 'Inahesabiwa kama hasara'),
              },
              {
                value: 'returned',
                label: lang('Return to supplier', 'Rudisha kwa msambazaji'),
                sub: lang('The supplier credits you', 'Msambazaji anakurudishia'),
              },
            ]}
          />
          <SelectField
            label={lang('Location', 'Eneo')}
            options={places.map((row, index) => ({
              value: index,
              label: locationName(row),
              aside: formatQuantity(row.quantityOnHand),
            }))}
            field={fields.place}
          />
          <NumberField
            label={WORDS.quantity()}
            suffix={item.unitOfMeasure}
            nullable
            required
            min={0.001}
            max={held?.quantityOnHand}
            field={fields.quantity}
          />
          {leavesExpired(values.quantity) && (
            <DateField
              label={lang('Expiry date of what is left', 'Mwisho wa matumizi wa zinazobaki')}
              required
              hint={lang(
                `If that has expired too: ${formatCalendarDate(item.expiryDate)}`,
                `Kama nazo zimeisha muda: ${formatCalendarDate(item.expiryDate)}`,
              )}
              field={fields.restExpires}
            />
          )}
          {values.outcome === 'returned' && (
            <>
              <SupplierPicker wide required field={fields.supplierId} nameField={fields.supplierName} />
              <MoneyField
                label={lang('Supplier credit', 'Kiasi anachorudisha msambazaji')}
                hint={lang(
                  'Without the VAT that you can claim, which is added.',
                  'Bila VAT unayoweza kuidai, ambayo inaongezwa.',
                )}
                currency={currencyCode}
                nullable
                // Goods without a cost do not tell it.
                required={unitCost === 0}
                placeholder={unitCost > 0 ? formatNumber(value, 2) : undefined}
                field={fields.supplierCredit}
              />
              <MoneyField
                label={lang('Cost of returning', 'Gharama ya kurudisha')}
                hint={lang('Paid from cash on hand.', 'Hulipwa kwa fedha taslimu.')}
                currency={currencyCode}
                field={fields.returnCost}
              />
            </>
          )}
          <TextField label={lang('Reason or reference', 'Sababu au kumbukumbu')} wide field={fields.narration} />
          <LossSummary disposal={values} value={value} currency={currencyCode} />
        </>
      );
    },
  });
}

/** For a supplier's credit that was begun in Accounting. */
export async function openReturn(itemId: string): Promise<void> {
  const result = await forDialog(catalog.load());
  // Looks among the stocked items of the catalog only. If the loading fails or is given up, or the
  // item is not found, nothing opens and no message is given here.
  const item = result?.ok && result.data.stocked.find((known) => known.itemId === itemId);
  if (item) await invOpenDisposeModal(item, 'returned');
}
