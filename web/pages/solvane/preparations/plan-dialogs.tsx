/*
 * Opens the form dialogs for a plan's categories, bundles and card batches. Each saves through
 * savePlan with a callback that builds the new list from the one it is given, so entries added
 * meanwhile are not lost to an old copy. Fresh ids are made when a dialog opens and not when it is
 * submitted, so a second try after a failure means the same record. Bundles and batches can be
 * added or edited; a category is only added here, and the drawer for its first activity follows.
 */
import { slugOf } from '#contract/solvane/guest.ts';
import type { Bundle, CardBatch } from '#contract/solvane/plan.ts';
import { lang } from '#core/language.ts';
import { randomUuid } from '#core/uuid.ts';
import { WORDS } from '#ui/common-words.ts';
import { editedRecord } from '#ui/form/edited-record.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { MoneyField, NumberField } from '#ui/form/number-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { withWorkspace } from '../event-data.ts';
import { EVENT_WORDS } from '../words.ts';
import { showActivity } from './activity-drawer.tsx';
import { ContactFields, contactValues } from './contact-fields.tsx';
import { cardStatuses, cardTypes, categoriesOf, CUSTOM_CATEGORIES_FROM } from './plan-rules.ts';
import { readPlanned, savePlan, shownPlan, withEdited, withRecord } from './save-plan.ts';

/**
 * Blank text is saved as no value at all, not as an empty string.
 */
const unlessEmpty = (text: string) => text.trim() || undefined;

/**
 * The caller's onAdded gets the new id, and only after the save succeeded.
 */
export const showCategory = withWorkspace((workspace, onAdded: (id: string) => void) => {
  const freshId = randomUuid();
  // One language is enough, as each name stands in for the other: "Usafiri" with no English name
  // is saved as both.
  const namesOf = ({ sw, en }: { sw: string; en: string }) => ({
    nameSw: sw.trim() || en.trim(),
    nameEn: en.trim() || sw.trim(),
  });
  // The id is made from the name where slugOf leaves something of it, else from freshId. If the
  // plan has that id already, three characters of freshId are added, so cat_usafiri becomes
  // cat_usafiri_3f2 when freshId starts with 3f2.
  function idOf(nameSw: string): string {
    const id = slugOf(nameSw) ? `cat_${slugOf(nameSw)}` : freshId;
    return categoriesOf(shownPlan(workspace)).some(({ value }) => value === id) ? `${id}_${freshId.slice(0, 3)}` : id;
  }
  // Kept, so that a name corrected after a lost reply leaves no second category behind.
  let id = '';
  return openFormDialog({
    title: lang('+ New category', '+ Aina mpya'),
    size: 'small',
    initial: { sw: '', en: '' },
    // Testing the Swahili name covers both fields, because namesOf leaves it empty only when both
    // are blank.
    validate: (values) => ({ sw: !namesOf(values).nameSw && lang('Enter a category name', 'Andika jina la aina') }),
    submit(values) {
      const names = namesOf(values);
      // Set at the first submit, when the name is known. Worked out again on a retry, idOf could
      // find the category that the first try stored and give a different id.
      id ||= idOf(names.nameSw);
      // The number of stored categories is added to the starting number, so with two stored the
      // next gets CUSTOM_CATEGORIES_FROM + 2 and sorts behind them.
      return savePlan(workspace, ({ categories }) => ({
        categories: withRecord(categories, {
          id,
          ...names,
          sortOrder: CUSTOM_CATEGORIES_FROM + categories.length,
        }),
      }));
    },
    success: EVENT_WORDS.saved(),
    // The id is told before the drawer opens, so the caller knows the category by then. The
    // drawer's promise is not waited for.
    onSaved() {
      onAdded(id);
      void showActivity({ category: id });
    },
    body: ({ fields }) => (
      <>
        <TextField
          field={fields.sw}
          label={lang('Name (Swahili)', 'Jina (Kiswahili)')}
          placeholder={lang('e.g. Guest transport', 'Mf. Usafiri wa wageni')}
        />
        <TextField field={fields.en} label={lang('Name (English)', 'Jina (English)')} placeholder="Guest transport" />
      </>
    ),
  });
});

export const showBundle = withWorkspace((workspace, bundle?: Bundle) => {
  // An edited bundle keeps its id, to which activities refer by their bundleId.
  const id = bundle?.id ?? randomUuid();
  const valuesOf = (known?: Bundle) => ({
    title: known?.title ?? '',
    ...contactValues(known),
    agreedCostTzs: known?.agreedCostTzs ?? 0,
    notes: known?.notes ?? '',
  });
  return openFormDialog({
    title: bundle ? lang('Edit bundle', 'Hariri kifurushi') : lang('+ Bundle', '+ Kifurushi'),
    initial: valuesOf(bundle),
    record: editedRecord(readPlanned(workspace, 'bundles'), 'id', bundle, valuesOf),
    // The id is no field of the form, so it is added here. The title is required and only trimmed,
    // while blank contacts and notes are dropped.
    submit: ({ title, contactName, contactPhone, agreedCostTzs, notes }) =>
      savePlan(workspace, ({ bundles }) => ({
        bundles: withEdited(bundles, bundle, {
          id,
          title: title.trim(),
          agreedCostTzs,
          contactName: unlessEmpty(contactName),
          contactPhone: unlessEmpty(contactPhone),
          notes: unlessEmpty(notes),
        }),
      })),
    success: EVENT_WORDS.saved(),
    body: ({ fields }) => (
      <>
        <TextField
          field={fields.title}
          label={lang('Bundle name', 'Jina la kifurushi')}
          placeholder={lang('e.g. Church day package', 'Mf. Siku ya kanisa')}
          required={lang('Enter a bundle name', 'Andika jina la kifurushi')}
          wide
        />
        <ContactFields fields={fields} />
        <MoneyField
          field={fields.agreedCostTzs}
          label={lang('Bundle agreed cost (TZS)', 'Gharama ya kifurushi (TZS)')}
          wide
        />
        <TextAreaField field={fields.notes} label={WORDS.notes()} rows={2} wide />
      </>
    ),
  });
});

export const showCardBatch = withWorkspace((workspace, batch?: CardBatch) => {
  // A batch stored without one of these numbers is shown and saved with 0.
  const counts = {
    quantity: 0,
    printedCount: 0,
    distributedCount: 0,
    agreedCostTzs: 0,
    printCostTzs: 0,
    distributeCostTzs: 0,
  };
  const newId = randomUuid();
  // The order matters: the defaults come first, the known batch overrides them along with the new
  // id, and contactValues comes last to turn missing contacts into empty strings.
  const valuesOf = (known?: CardBatch): Required<CardBatch> => ({
    id: newId,
    title: '',
    type: 'mchango',
    status: 'planned',
    ...counts,
    ...known,
    ...contactValues(known),
  });
  return openFormDialog<Required<CardBatch>, unknown>({
    title: lang('Card batch', 'Fungu la kadi'),
    initial: valuesOf(batch),
    record: editedRecord(readPlanned(workspace, 'cards'), 'id', batch, valuesOf),
    // The opened batch is passed through valuesOf as well, because the submitted values have the
    // defaults filled in. Compared with the raw batch, a count that was merely missing would look
    // like one changed to 0.
    submit: (values) =>
      savePlan(workspace, ({ cards }) => ({
        cards: withEdited(cards, batch && valuesOf(batch), { ...values, title: values.title.trim() }),
      })),
    success: EVENT_WORDS.saved(),
    body: ({ fields }) => (
      <>
        <SelectField field={fields.type} label={WORDS.type()} options={cardTypes.options()} />
        <TextField field={fields.title} label={WORDS.name()} />
        <SelectField field={fields.status} label={WORDS.status()} options={cardStatuses.options()} />
        <NumberField field={fields.quantity} label={WORDS.quantity()} min={0} whole />
        <NumberField field={fields.printedCount} label={lang('Printed', 'Zilizochapishwa')} min={0} whole />
        <NumberField field={fields.distributedCount} label={lang('Distributed', 'Zilizosambazwa')} min={0} whole />
        <MoneyField field={fields.printCostTzs} label={lang('Printing cost', 'Gharama ya uchapishaji')} />
        <MoneyField field={fields.distributeCostTzs} label={lang('Distribution cost', 'Gharama ya usambazaji')} />
        <MoneyField field={fields.agreedCostTzs} label={lang('Agreed cost, for both', 'Makubaliano ya jumla')} wide />
        <ContactFields fields={fields} />
      </>
    ),
  });
});
