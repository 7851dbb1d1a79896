/*
 * Offers the tax types for one line, along with a row that adds a custom tax. The picker keeps no
 * choice of its own: it shows the tax in its props and reports a new one through `onChange`. A
 * changed rate goes to `onRateEdited` instead, and the caller updates the lines.
 */
import { computed } from '@preact/signals';
import { Settings } from 'lucide-preact';
import { toFraction } from '#contract/accounting/document-totals.ts';
import { lang } from '#core/language.ts';
import { formatRate } from '#core/money.ts';
import { WORDS } from '#ui/common-words.ts';
import { SelectField } from '#ui/form/select-field.tsx';
import { openCustomTax, openTaxRateEdit } from './tax-dialogs.tsx';
import { type ChosenTax, getTaxTypes, type TaxType, taxTypeOf } from './tax-types.ts';

/**
 * These share the options' value space with the tax ids. Ids from `addCustomTax` begin with
 * `custom_`, so they cannot clash.
 */
const ADD_TAX = 'add';
const OWN_RATE = 'own';

// Read from storage once for all the pickers of a long sheet.
const taxTypes = computed(getTaxTypes);

interface TaxPickerProps extends ChosenTax {
  onChange: (tax: ChosenTax) => void;
  /** The company changed a tax's rate: the lines that carry the tax should follow. */
  onRateEdited: (before: TaxType, taxRate: number) => void;
}

function RateGear({ onPress }: { onPress: () => void }) {
  function press(event: Event) {
    // Keeps the click from bubbling to the row around the gear, which has its own handling.
    event.stopPropagation();
    onPress();
  }
  return (
    <span class="input-button" title={lang('Edit rate', 'Badilisha kiwango')} onClick={press}>
      <Settings size={14} />
    </span>
  );
}

export function TaxPicker({ onChange, onRateEdited, ...chosen }: TaxPickerProps) {
  const types = taxTypes.value;
  const type = taxTypeOf(chosen, types);
  // A line at 0.07 with no type of 7% gets a row for its own rate, so that the rate stays visible.
  // A rate of 0 gets no such row.
  const ownRate = !type && chosen.taxRate > 0 ? [{ value: OWN_RATE, label: formatRate(chosen.taxRate) }] : [];
  const options = [
    ...ownRate,
    ...types.map(({ id, name, rate }) => ({ value: id, label: `${name} ${rate}%` })),
    { value: ADD_TAX, label: lang('+ Add custom tax', '+ Ongeza kodi maalum') },
  ];

  async function choose(id: string) {
    // The row of the line's own rate matches no type, and a closed dialog gives nothing; in both
    // cases the line stays as it is.
    const tax = id === ADD_TAX ? await openCustomTax() : types.find((candidate) => candidate.id === id);
    if (tax) onChange({ taxId: tax.id, taxRate: toFraction(tax.rate) });
  }

  const editable = (id: string) => types.find((tax) => tax.id === id && tax.configurable);

  async function editRate(id: string) {
    const tax = editable(id);
    const edited = tax && (await openTaxRateEdit(tax));
    // The caller gets the tax as it was before the edit, with the new rate as a fraction: from 18
    // to 20, `tax.rate` is 18 and the second argument 0.2.
    if (tax && edited) onRateEdited(tax, toFraction(edited.rate));
  }

  return (
    <SelectField<string>
      aria-label={WORDS.tax()}
      placeholder={WORDS.tax()}
      options={options}
      search={false}
      value={type?.id ?? OWN_RATE}
      onChange={(id) => void choose(id)}
      rowAction={({ value }) => editable(value) && <RateGear onPress={() => void editRate(value)} />}
      onRowAction={(id) => void editRate(id)}
    />
  );
}
