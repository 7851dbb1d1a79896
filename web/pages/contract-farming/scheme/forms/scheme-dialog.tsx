/*
 * Draws any of the scheme's forms from its description in `SCHEME_FORMS`, checks it and posts it
 * as a farming action. The values live in the form's state as strings under each field's key:
 * `controls` picks the fields to draw, `Control` picks the widget, and `detailsOf` turns the
 * values into what is sent. The inputs form waits for farmers and contracts before it shows its
 * fields. After a grading is saved, `leadToReview` may offer the settlement form, which comes back
 * through `openSchemeDialog`.
 */
import { signal } from '@preact/signals';
import { itemOfCrop } from '#contract/farming/scheme-words.ts';
import type { ActionType, Details, Farmer } from '#contract/farming/scheme.ts';
import { isUnpriced } from '#contract/farming/settling.ts';
import { inItemUnit } from '#contract/inventory/counted-units.ts';
import type { Item } from '#contract/inventory/item.ts';
import { isSameName } from '#contract/name-key.ts';
import { lang } from '#core/language.ts';
import { companyData } from '#core/session/company-data.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { catalogue } from '#features/item-catalogue/catalogue.ts';
import { Skeleton } from '#ui/feedback/skeleton.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { DateField } from '#ui/form/date-field.tsx';
import { editedRecord } from '#ui/form/edited-record.ts';
import type { Field } from '#ui/form/field.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { FieldSet } from '#ui/form/form-layout.tsx';
import { MoneyField, NumberField } from '#ui/form/number-field.tsx';
import { toOptions } from '#ui/form/options/options.ts';
import { SuggestField } from '#ui/form/suggest-field.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import type { FormState } from '#ui/form/use-form.ts';
import { inReadersWords } from '../../frame/readers-words.ts';
import { farmerDetails, idOfFarmer } from '../farmer-rules.ts';
import { contracts, farmers, idOfSettlement, listedFarmers, settlements } from '../scheme-data.ts';
import { amountToReview, settlementCalled } from '../settlement-amounts.ts';
import { fieldsIn, keyOf, SCHEME_FORMS, type SchemeField, type SchemeForm } from './scheme-forms.ts';

const REVIEW_TOAST_MS = 12_000;

/**
 * Finds nothing while the catalogue is unread, so whoever relies on the answer must load it first.
 */
const itemNamed = (typed = '') => itemOfCrop(catalogue.data ?? [], typed);

/** Nobody but the member knows how many kg are in a sack. */
const takesHarvest = ({ unitOfMeasure }: Item) => inItemUnit(unitOfMeasure, 1, 'kg') !== undefined;

function itemOptions() {
  return (catalogue.data ?? []).map(({ name, sku, itemType }) => ({
    value: name,
    label: name,
    sub: itemType === 'package' ? `${sku} package` : sku,
  }));
}

/**
 * The first case that fits is shown, so the order matters: a failed catalogue comes before "no
 * inventory item", which cannot be known without it. The hints mirror what `detailsOf` does with
 * the item's id.
 */
function stockHint(typed: string, isInput: boolean): string | undefined {
  const { status } = catalogue.state.value;
  if (!typed.trim() || status === 'loading') return undefined;
  if (status === 'failed') {
    return lang(
      'The inventory could not be read: recorded by name alone.',
      'Stoki haikusomeka: itaandikwa kwa jina tu.',
    );
  }
  const item = itemNamed(typed);
  // Only a harvest is weighed in kg. An input is counted in the item's own unit, so it skips this
  // case.
  if (item && !isInput && !takesHarvest(item)) {
    const { name, unitOfMeasure } = item;
    return lang(
      `The stock of ${name} is counted in ${unitOfMeasure}, and a harvest in kg: recorded by name alone.`,
      `Stoki ya ${name} huhesabiwa kwa ${unitOfMeasure}, na mavuno kwa kg: itaandikwa kwa jina tu.`,
    );
  }
  // The item can be found under another wording than its own name. Then its name is shown, so the
  // user sees whose stock will move.
  if (item && !isSameName(item.name, typed)) {
    return lang(
      `The inventory item "${item.name}": its stock will follow.`,
      `Ni bidhaa ya stoki "${item.name}": stoki yake itabadilika.`,
    );
  }
  if (item) return lang('An inventory item: its stock will follow.', 'Ni bidhaa ya stoki: stoki yake itabadilika.');
  return isInput
    ? lang(
        'No inventory item: recorded by name alone, with no cost to recover.',
        'Si bidhaa ya stoki: itaandikwa kwa jina tu, bila gharama ya kukata.',
      )
    : lang('No inventory item: recorded by name alone.', 'Si bidhaa ya stoki: itaandikwa kwa jina tu.');
}

interface ControlProps {
  described: SchemeField;
  field: Field<string>;
  hint: string | undefined;
  /**
   * Called with the text that was chosen, so that the form can bring in what belongs to it.
   */
  onChange: (value: string) => void;
}

/**
 * The order of the cases is a rule: `kind` decides before `terms`, and `terms` before `options`. A
 * number field that also listed options would never offer them.
 */
function Control({ described, field, hint, onChange }: ControlProps) {
  const { kind, options, terms, required, placeholder } = described;
  const look = {
    label: lang(...described.label),
    placeholder: typeof placeholder === 'object' ? lang(...placeholder) : placeholder,
    required,
    hint,
  };
  if (kind === 'note') return <TextAreaField {...look} field={field} />;
  // Only label and hint are passed on, so `required` or a placeholder on a date would have no
  // effect.
  if (kind === 'date') return <DateField label={look.label} hint={hint} field={field} />;
  if (kind === 'item')
    return (
      <SuggestField
        {...look}
        field={field}
        options={itemOptions()}
        madeFrom={catalogue}
        hint={stockHint(field.value, keyOf(described) === 'Input type')}
      />
    );
  if (kind === 'number' || kind === 'money') {
    const Figure = kind === 'money' ? MoneyField : NumberField;
    // The form holds strings, the number fields a number or null. The empty string needs its own
    // case because `Number('')` is 0, and an untouched field would then read as zero. On the way
    // back, 20 becomes "20" and null becomes "".
    const value = field.value === '' ? null : Number(field.value);
    return (
      <Figure
        {...look}
        nullable
        min={0}
        value={value}
        onChange={(typed: number | null) => (field.value = String(typed ?? ''))}
      />
    );
  }
  if (terms) {
    // The names offered are in the reader's language, so the field is wrapped as well, to match
    // them with the words it stores.
    const names = toOptions(terms.values.map((value) => terms.label(value)));
    return <SuggestField {...look} field={inReadersWords(field, terms)} options={names} />;
  }
  // `onChange` is passed on only in this case, so `brings` works only for a field that has
  // `options` and neither `terms` nor a kind handled above.
  return options ? (
    <SuggestField {...look} field={field} options={options()} ofPeople={described.ofPeople} onChange={onChange} />
  ) : (
    <TextField {...look} type={kind} field={field} />
  );
}

function controls(listed: SchemeField[], { fields, resume, values }: FormState<Details>) {
  // A field that is not asked for is merely left undrawn. Its value stays among the values and is
  // still sent if it is not empty.
  const asked = listed.filter(({ isAsked }) => isAsked?.(values) ?? true);
  return asked.map((described) => {
    const key = keyOf(described);
    const field = fields[key];
    function follow(named: string) {
      // `brings` gets the newly chosen text beside the form's values, so it can compare the new
      // choice with the former one.
      const brought = described.brings?.(named, values) ?? {};
      resume(brought, brought);
    }
    const hint = described.hint?.(values);
    return field && <Control key={key} described={described} field={field} hint={hint} onChange={follow} />;
  });
}

/** How a colleague's change to one of the form's listed words reads. */
const wordsIn = (form: SchemeForm) =>
  Object.fromEntries(fieldsIn(form).flatMap((field) => (field.terms ? [[keyOf(field), field.terms.label]] : [])));

/** An empty field is left out, unless it `clears` what is stored. */
async function detailsOf(form: SchemeForm, values: Details, clears: (key: string) => boolean): Promise<Details> {
  // The catalogue must be loaded before the lookup, or an item typed quickly would be sent without
  // its id. Only `fields` is searched, so an item field has to stand there and not under `more`.
  const itemField = form.fields.find(({ kind }) => kind === 'item');
  if (itemField) await catalogue.load();
  const item = itemField && itemNamed(values[keyOf(itemField)]);
  // A harvest moves stock only if the item's unit can be reckoned from kg; inputs need no such
  // check. Otherwise the id is the empty string, which the filter below removes, and the record
  // goes by name alone.
  const isStocked = item && (form !== SCHEME_FORMS.intake || takesHarvest(item));
  const entries = Object.entries({ ...values, 'Inventory item ID': isStocked ? item.itemId : '' });
  return Object.fromEntries(
    entries.map(([key, value]) => [key, value.trim()] as const).filter(([key, value]) => value || clears(key)),
  );
}

/**
 * A plain string is a problem of the whole form, an object names the field at fault. Forms without
 * a farmer's name pass the second check, because undefined is not the empty string.
 */
function problemsOf(actionType: ActionType, values: Details) {
  if (actionType === 'farmer-update' && !values['Farmer ID']) {
    return lang('Choose a farmer before editing.', 'Chagua mkulima kabla ya kuhariri.');
  }
  const isNameless = values['Farmer name']?.trim() === '';
  return { 'Farmer name': isNameless && lang('Farmer name is required.', 'Jina la mkulima linahitajika.') };
}

/** Where no price was known, the harvest's worth is entered in its review. */
async function leadToReview({ 'Intake reference': reference = '' }: Details): Promise<void> {
  // The grading has just been saved, so the settlements are loaded before one is looked for by the
  // intake's reference.
  await settlements.load();
  const settlement = settlements.data?.find(
    (own) => isSameName(own.intakeId, reference) && isUnpriced(own) && !own.grossAmount,
  );
  // No match means a price was known or a worth is already entered, and nothing needs saying.
  if (!settlement) return;
  // The amount is given along with the reference, because `brings` runs only when the user picks a
  // settlement in the form.
  const given = { Settlement: idOfSettlement(settlement), 'Net payable': amountToReview(settlement) };
  const review = { label: lang('Review', 'Kagua'), run: () => openSchemeDialog('settlement', given) };
  toast(
    lang(
      'Saved. No price was agreed: enter in the review what the harvest is worth.',
      'Imehifadhiwa. Hakuna bei iliyokubaliwa: weka thamani ya mavuno kwenye ukaguzi.',
    ),
    'warning',
    { duration: REVIEW_TOAST_MS, action: review },
  );
}

/** Inputs that were entered since the page was read have changed the amount: nobody approves the old one unseen. */
const reviewedAmount = ({ Settlement: reference }: Details) =>
  editedRecord(
    settlements,
    idOfSettlement,
    settlementCalled(reference),
    (settlement): Details => ({ 'Net payable': amountToReview(settlement) }),
    { total: (values) => values['Net payable'] },
  );

/** `given` fills the fields of those keys; its other entries are sent unseen. */
export async function openSchemeDialog(actionType: ActionType, given: Details, farmer?: Farmer): Promise<void> {
  const form = SCHEME_FORMS[actionType];
  // A farmer who is chosen before they are known would get his inputs for nothing.
  const isRead = signal(actionType !== 'inputs' || Boolean(farmers.data && contracts.data));
  // The body reads `isRead.value`, so setting it redraws the dialog with the fields in place of
  // the skeleton. The other forms start with it true.
  if (!isRead.value) void Promise.all([farmers.load(), contracts.load()]).then(() => (isRead.value = true));
  // Only a farmer's profile can have a value cleared, and only one that was there at the start. A
  // region that was filled and is now empty is sent as "", while a note that was empty all along
  // is left out.
  const clears = (key: string) => actionType === 'farmer-update' && Boolean(given[key]);
  const failed = lang('Farming action failed. Please retry.', 'Imeshindwa kuhifadhi. Tafadhali jaribu tena.');
  // Each field starts as a string, its own `initial` or the empty one, and `given` then overrides
  // it. For a settlement the record that is watched for changes is its amount; for the other forms
  // it is the farmer being edited, if there is one.
  await openFormDialog({
    id: 'flowOverlay',
    title: lang(...form.title),
    description: lang(...form.description),
    initial: {
      ...Object.fromEntries(fieldsIn(form).map((field) => [keyOf(field), field.initial?.() ?? ''])),
      ...given,
    },
    record:
      actionType === 'settlement'
        ? reviewedAmount
        : editedRecord(listedFarmers, idOfFarmer, farmer, farmerDetails, { inWords: wordsIn(form) }),
    validate: (values) => problemsOf(actionType, values),
    body: (state) =>
      isRead.value ? (
        <>
          {controls(form.fields, state)}
          {form.more && <FieldSet legend={lang(...form.more.legend)}>{controls(form.more.fields, state)}</FieldSet>}
        </>
      ) : (
        <Skeleton />
      ),
    submit: async (values) =>
      companyData.call('POST /contract-farming/actions', {
        body: { actionType, actorUserId: actingUserId(), details: await detailsOf(form, values, clears) },
      }),
    success: lang('Farming action saved.', 'Imehifadhiwa.'),
    // Not awaited: the toast comes when the settlements have been read, without holding up the
    // dialog.
    onSaved: (_saved, values) => void (actionType === 'intake-grade' && leadToReview(values)),
    failure: { fallback: failed, unreachable: failed },
  });
}
