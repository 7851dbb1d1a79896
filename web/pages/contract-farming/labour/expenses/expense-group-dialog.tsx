/*
 * Builds the form for a new expense group: a few header fields and a table of item rows. The row
 * totals, the footer's sum and the validation all use lineTotal, so the amount that is checked is
 * the amount the user sees. On submit the rows pass through itemOf, and the header and items leave
 * together in one POST. Groups already loaded in expenseGroups add their item names and categories
 * to the suggestions.
 */
import { today } from '#contract/calendar-day.ts';
import { type ExpenseItem, lineTotal } from '#contract/farming/labour/pay.ts';
import { sumBy } from '#contract/money.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { WORDS } from '#ui/common-words.ts';
import { DateField } from '#ui/form/date-field.tsx';
import type { Field } from '#ui/form/field.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { MoneyField, NumberField } from '#ui/form/number-field.tsx';
import { RowsField } from '#ui/form/rows-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { SuggestField } from '#ui/form/suggest-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { FARM_WORDS } from '../../manage/terms.ts';
import { manageData } from '../../store/farm-requests.ts';
import { expenseGroups } from '../labour-data.ts';
import { expenseCategories, FAILED, LABOUR_WORDS } from '../labour-terms.ts';
import { ProjectPicker, suggestions, WorkUnitField } from '../pickers.tsx';
import { commaList, sentFields } from '../sent-fields.ts';

/**
 * Fixed suggestions for item names, placed ahead of those from earlier groups. A name here must
 * not contain a comma, since that is what separates the entries.
 */
const MATERIALS = commaList(
  `Seeds, Fertilizer (DAP), Fertilizer (Urea), Fertilizer (NPK), Pesticide, Herbicide, Fungicide, Glyphosate, DAP, Urea,
  NPK, Sprayer, Hoe, Panga, Gumboots, Gloves, Storage bags`,
);

/**
 * A function, so that each row gets an object of its own. The quantity starts at 1, which leaves a
 * single purchase needing just a name and a price.
 */
const newRow = () => ({ itemName: '', quantity: 1, unit: '', unitPriceTzs: 0 });

type ItemRow = ReturnType<typeof newRow>;

/**
 * Turns a form row into the item that is sent. The order is the row's index and counts from 0,
 * while the fallback name counts from 1: a third row left unnamed goes out as 'Item 3' with
 * sortOrder 2.
 */
function itemOf({ itemName, unit, ...figures }: ItemRow, sortOrder: number): ExpenseItem {
  return { ...figures, ...sentFields({ unit }), itemName: itemName.trim() || `Item ${sortOrder + 1}`, sortOrder };
}

/**
 * Until expenseGroups has data, or where a group comes without items, the gap counts as an empty
 * list, and the fixed materials are still offered.
 */
function Items({ field }: { field: Field<ItemRow[]> }) {
  const bought = (expenseGroups.data ?? []).flatMap(({ items = [] }) => items.map(({ itemName }) => itemName));
  const materials = suggestions(...MATERIALS, ...bought);
  const unitPrice = lang('Unit price', 'Bei ya kipimo');
  return (
    <RowsField
      label={lang('Items', 'Vipengele')}
      field={field}
      newRow={newRow}
      minRows={1}
      columns={[
        {
          header: WORDS.item(),
          width: '2fr',
          cell: ({ itemName }) => <SuggestField aria-label={WORDS.item()} options={materials} field={itemName} />,
        },
        {
          header: WORDS.quantity(),
          cell: ({ quantity }) => <NumberField aria-label={WORDS.quantity()} min={0} field={quantity} />,
        },
        { header: FARM_WORDS.unit(), cell: ({ unit }) => <WorkUnitField bare field={unit} /> },
        {
          header: unitPrice,
          cell: ({ unitPriceTzs }) => <MoneyField aria-label={unitPrice} field={unitPriceTzs} />,
        },
        { header: WORDS.total(), align: 'end', cell: (_fields, row) => formatMoney(lineTotal(row)) },
      ]}
      footer={<strong id="cfeg_total">{formatMoney(sumBy(field.value, lineTotal))}</strong>}
    />
  );
}

/**
 * Adds categories found on loaded groups to the built-in ones, so one from outside the vocabulary
 * can be chosen again. Underscores are replaced in the label alone; the value that is sent keeps
 * them.
 */
function categoryOptions() {
  const used = (expenseGroups.data ?? []).map(({ category }) => category);
  return suggestions(...expenseCategories.values, ...used).map(({ value }) => ({
    value,
    label: expenseCategories.label(value).replaceAll('_', ' '),
  }));
}

/**
 * The form starts with one row, in line with the table's minRows, and with a category key that
 * must exist in expenseCategories.
 */
export function openExpenseGroupDialog() {
  return openFormDialog({
    title: lang('New expense group', 'Kundi jipya la matumizi'),
    size: 'wide',
    submitLabel: LABOUR_WORDS.create(),
    initial: {
      subject: '',
      vendorName: '',
      expenseDate: today(),
      category: 'farm_inputs',
      projectId: '',
      items: [newRow()],
    },
    body: ({ fields }) => (
      <>
        <TextField
          label={lang('Subject', 'Mada')}
          hint={lang('The one line that Accounting receives.', 'Mstari mmoja unaoingia Uhasibu.')}
          required
          wide
          field={fields.subject}
        />
        <TextField label={WORDS.supplier()} field={fields.vendorName} />
        <DateField label={WORDS.date()} required field={fields.expenseDate} />
        <SelectField<string> label={WORDS.category()} options={categoryOptions()} field={fields.category} />
        <ProjectPicker field={fields.projectId} />
        <Items field={fields.items} />
      </>
    ),
    // The sum is tested, not each row: rows worth 500 and 0 pass together, while a lone row worth
    // 0 is refused. A sum above zero makes the expression false, which stands for no error.
    validate: ({ items }) =>
      sumBy(items, lineTotal) <= 0 &&
      lang('Enter a quantity and a price for at least one item.', 'Weka idadi na bei ya angalau kipengele kimoja.'),
    // Here rest holds vendorName and projectId, the two header fields not marked as required. The
    // others are written out after it, so they are in the body whatever sentFields does with the
    // rest. The index that map passes along becomes itemOf's sortOrder.
    submit: ({ subject, expenseDate, category, items, ...rest }) =>
      manageData.call('POST /contract-farming/expense-groups', {
        body: { ...sentFields(rest), subject: subject.trim(), expenseDate, category, items: items.map(itemOf) },
      }),
    failure: FAILED.create(),
    success: lang('Expense group created', 'Kundi la matumizi limeundwa'),
  });
}
