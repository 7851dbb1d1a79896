/*
 * Opens a form from a table of descriptions, draws its fields and saves them as one record. The
 * form holds what was entered, and the fields on show are worked out from it anew for each
 * drawing, check and save, so the three agree on what counts. Saving loads the inventory first if
 * the form has items, checks their units, and only then builds the details and sends them. A text
 * that comes back from checking or saving is the reason why it did not go through.
 */
import { useLayoutEffect } from 'preact/hooks';
import type { Details } from '#contract/manufacturing/action.ts';
import { lang } from '#core/language.ts';
import {
  type CurrencyValues,
  currencyValues,
  DocumentCurrencyFields,
  rateProblem,
  savedCurrency,
} from '#features/currency/document-currency-fields.tsx';
import { catalogue as inventory } from '#features/item-catalogue/catalogue.ts';
import { actionFailureText, postAction } from '#features/manufacturing-records/action-data.ts';
import { emptyRow } from '#features/manufacturing-records/item-rows-field.tsx';
import { unitProblem } from '#features/manufacturing-records/stock-units.ts';
import { Text } from '#ui/display/text.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { FormDialog } from '#ui/form/form-dialog.tsx';
import { type FormState, useForm } from '#ui/form/use-form.ts';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { present } from '#ui/present.ts';
import { locationStamp } from '../locations/locations.ts';
import { COMMON_FORMS, RECEIPT_FORM } from './common-forms.ts';
import { FieldControl } from './field-control.tsx';
import { filledDetails, linkedRows, withFirstValues } from './form-details.ts';
import { enteredItems, ItemsEditor, type ItemsValues } from './items-editor.tsx';
import type { FormTable, PlainForm, Typed } from './plain-form.ts';

interface Values extends ItemsValues, CurrencyValues {
  typed: Typed;
}

/** The fields on show, which may rest on the first values of others, and all that they hold. */
function stateOf(plain: PlainForm, values: Values) {
  // The currency lives beside the typed texts, and is put among them so that fields, notes and
  // checks can read it.
  const given = { ...values.typed, ...(plain.hasCurrency && { Currency: values.currencyCode }) };
  // The fields are asked for twice because one may show only for the first value of another. If A
  // starts as "x" and B shows when A is "x", the first round finds A, and the second, given A's
  // "x", finds B as well.
  const fields = present(plain.fields(withFirstValues(present(plain.fields(given)), given)));
  return { fields, typed: withFirstValues(fields, given) };
}

function problemsOf(plain: PlainForm, values: Values) {
  // Rows and pasted lines both count here, whichever of the two is on show.
  if (plain.items && enteredItems(values).length === 0)
    return lang('Add at least one item.', 'Ongeza angalau kitu kimoja.');
  // The form's own objection goes first. Only without one is the rate checked, and its problem is
  // tied to the `exchangeRate` field.
  return plain.validate?.(stateOf(plain, values).typed) || { exchangeRate: plain.hasCurrency && rateProblem(values) };
}

async function save(flow: string, plain: PlainForm, values: Values) {
  // Without the inventory a row would lose its link, and stock would be booked as an expense.
  const stock = plain.items && (await inventory.load());
  // Saving stops here, before anything is sent, so the entered items can be saved again once the
  // inventory loads.
  if (stock && !stock.ok) return actionFailureText(stock);
  // The units can only be checked against loaded inventory, which is why this is not part of
  // `problemsOf`.
  const problem = stock && unitProblem(enteredItems(values), stock.data);
  if (problem) return problem;
  const { fields, typed } = stateOf(plain, values);
  const { currencyCode, exchangeRate } = savedCurrency(values);
  // Later spreads win, so the saved currency replaces any field of that key. Going by `fields`
  // drops the texts of hidden fields and the notes that `fillIn` keeps under keys of its own.
  const details: Details = {
    ...filledDetails(fields, typed),
    ...(stock && { items: linkedRows(enteredItems(values), stock.data) }),
    ...(plain.hasCurrency && { Currency: currencyCode, 'Exchange rate': exchangeRate }),
    ...locationStamp(),
  };
  const outcome = await (plain.save?.(details) ?? postAction(flow, details));
  // A text from the form's own `save` passes through as its failure, and only a failed result has
  // to be put into words.
  return typeof outcome === 'string' || outcome.ok ? outcome : actionFailureText(outcome);
}

function PlainFields({ plain, form }: { plain: PlainForm; form: FormState<Values> }) {
  const { fields, typed } = stateOf(plain, form.values);
  // Changes are merged into the raw texts, not into `typed`, which holds first values too. An
  // untouched field thus keeps following its first value.
  const set = (changes: Typed) => form.set({ typed: { ...form.values.typed, ...changes } });
  // Long texts are drawn apart from the others so that they come below the currency and the items.
  const controls = (areLong: boolean) =>
    fields
      .filter(({ kind }) => (kind === 'long') === areLong)
      .flatMap((field) => [
        field.heading && (
          <Text key={field.heading} strong>
            {field.heading}
          </Text>
        ),
        <FieldControl key={field.key} field={field} typed={typed} set={set} />,
      ]);
  return (
    <>
      {plain.Art && <plain.Art />}
      {controls(false)}
      {plain.hasCurrency && <DocumentCurrencyFields prefix="flow" fields={form.fields} asksInLabel />}
      {plain.items && <ItemsEditor items={plain.items} fields={form.fields} typed={typed} />}
      {controls(true)}
      {plain.Note && <plain.Note typed={typed} />}
    </>
  );
}

interface SheetProps {
  flow: string;
  plain: PlainForm;
  prefill: Typed;
  close: () => void;
}

function FormSheet({ flow, plain, prefill, close }: SheetProps) {
  const form = useForm<Values, unknown>({
    initial: { typed: prefill, entry: 'rows', rows: [emptyRow()], lines: '', ...currencyValues() },
    validate: (values) => problemsOf(plain, values),
    submit: (values) => save(flow, plain, values),
    onSaved() {
      close();
      toast(plain.success?.() ?? lang('Saved.', 'Imehifadhiwa.'));
    },
  });
  // Runs once for each opened sheet, before the browser paints it.
  useLayoutEffect(() => {
    for (const list of plain.renews ?? []) list.renew(0);
  }, []);
  // Kept as a function so that `Loaded` is handed it uncalled, and the fields that read the lists
  // of `needs` are not drawn beforehand.
  const body = () => <PlainFields plain={plain} form={form} />;
  return (
    <FormDialog
      id="flowOverlay"
      form={form}
      title={plain.title()}
      description={plain.subtitle?.()}
      size={plain.items ? 'large' : 'medium'}
      submitDisabled={plain.needs && plain.needs.state.value.status !== 'loaded'}
    >
      {plain.needs ? <Loaded resource={plain.needs}>{body}</Loaded> : body()}
    </FormDialog>
  );
}

/** Resolves once the form is on show. A key that no table has opens the receipt. */
export async function openFromTable(own: FormTable, key: string, prefill: Typed): Promise<void> {
  // The mode's own form replaces a common one of the same key. A Map, unlike a plain object, does
  // not answer to inherited names such as "toString".
  const known = new Map(Object.entries({ ...COMMON_FORMS, ...own })).get(key);
  // The flow changes together with the form, so the receipt is saved as "stock-receive" and not
  // under the unknown key.
  const [flow, entry] = known ? [key, known] : ['stock-receive', RECEIPT_FORM];
  // The dialog's promise is left alone, since waiting for it would hold the caller beyond the form
  // being on show.
  if (typeof entry === 'function') await entry(prefill);
  else void openDialog((close) => <FormSheet flow={flow} plain={entry} prefill={prefill} close={close} />);
}
