/*
 * Keeps two lists of the crushing setup: stock locations and equipment types. A location is a
 * record with its own id, so renaming it goes through withEntry like the other catalogues. An
 * equipment type is a bare string that serves as its own identity, so it is wrapped in an object
 * for the form and the table, and renaming it means replacing the string in the list. Either list
 * may be absent from the settings and is then treated as empty.
 */
import type { StockPlace } from '#contract/manufacturing/crushing/settings.ts';
import { lang } from '#core/language.ts';
import { WORDS } from '#ui/common-words.ts';
import { editedRecord } from '#ui/form/edited-record.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { textColumn } from '#ui/table/columns.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { settings } from '../frame/quarry.ts';
import { CatalogueCard, nameTaken, readList, submitChange } from './catalogue-card.tsx';
import { isNameTaken, withEntry } from './catalogue-rules.ts';

const placeTypes = vocabulary<string>({
  stockpile: ['Stockpile', 'Rundo'],
  pit: ['Quarry pit', 'Shimo la machimbo'],
  yard: ['Sales yard', 'Yadi ya mauzo'],
});

/**
 * A place without a type counts as a stockpile, in the form as in the table, and saving writes
 * that type out.
 */
const placeValues = (place?: StockPlace) => ({ name: place?.name ?? '', type: place?.type ?? 'stockpile' });

function editPlace(edited?: StockPlace) {
  return openFormDialog({
    title: edited?.name ?? lang('New location', 'Eneo jipya'),
    size: 'small',
    submitLabel: lang('Save location', 'Hifadhi eneo'),
    initial: placeValues(edited),
    record: editedRecord(
      readList(({ locations }) => locations),
      'id',
      edited,
      placeValues,
    ),
    validate: ({ name }) => ({ name: isNameTaken(settings().locations ?? [], name, edited?.id) && nameTaken() }),
    // The stored fields come first, so whatever the form does not show survives an edit. For a new
    // place there is nothing stored, and the spread adds nothing.
    submit: ({ name, type }) =>
      submitChange(({ locations }) => ({
        locations: withEntry(locations ?? [], { id: edited?.id, name }, (named, stored) => ({
          ...stored,
          ...named,
          type,
        })),
      })),
    body: ({ fields }) => (
      <>
        <TextField
          autoFocus
          label={WORDS.name()}
          field={fields.name}
          required={lang('Location name is required.', 'Jina la eneo linahitajika.')}
        />
        <SelectField label={WORDS.type()} options={placeTypes.options()} field={fields.type} />
      </>
    ),
  });
}

/**
 * Takes the present name as the only handle on the type; undefined means a new one.
 */
function editEquipmentType(edited?: string) {
  // Keeping the name unchanged is allowed. The comparison is exact, so 'Loader' and 'loader' count
  // as two types.
  const isTaken = (name: string) => name !== edited && settings().equipmentTypes?.includes(name);
  // The strings are wrapped as { name } because editedRecord finds its record by a field, here the
  // name itself.
  return openFormDialog({
    title: edited ?? lang('New equipment type', 'Aina mpya ya mtambo'),
    size: 'small',
    submitLabel: lang('Save type', 'Hifadhi aina'),
    initial: { name: edited ?? '' },
    record: editedRecord(
      readList(({ equipmentTypes }) => equipmentTypes?.map((name) => ({ name }))),
      'name',
      edited ? { name: edited } : undefined,
      ({ name }) => ({ name }),
    ),
    // Trimmed as on saving, so a trailing space cannot pass off an existing type as new.
    validate: ({ name }) => ({
      name: isTaken(name.trim()) && lang('That type already exists.', 'Aina hiyo tayari ipo.'),
    }),
    submit: ({ name }) =>
      submitChange(({ equipmentTypes }) => {
        // Renames in place, so the type keeps its position. For a new type edited is undefined and
        // matches no entry.
        const renamed = (equipmentTypes ?? []).map((type) => (type === edited ? name.trim() : type));
        // The name is appended in both cases and the Set keeps its first occurrence: renaming B to
        // D in A, B, C gives A, D, C, D and then A, D, C. A new type simply ends up last, and so
        // does a renamed one whose old name has meanwhile gone.
        return { equipmentTypes: [...new Set([...renamed, name.trim()])] };
      }),
    body: ({ fields }) => (
      <TextField
        autoFocus
        label={WORDS.name()}
        field={fields.name}
        required={lang('Type a name first.', 'Andika jina kwanza.')}
      />
    ),
  });
}

/**
 * Equipment types become rows of { id } holding the string, which is why the edit and remove
 * handlers pass the id on as the name.
 */
export function Site() {
  return (
    <>
      <CatalogueCard<StockPlace>
        title={lang('Stock locations', 'Maeneo ya stoki')}
        noun={lang('location', 'eneo')}
        entries={settings().locations ?? []}
        edit={editPlace}
        without={({ id }) =>
          ({ locations }) => ({ locations: locations?.filter((other) => other.id !== id) })}
        columns={[
          textColumn(WORDS.name(), ({ name }) => name, { strong: true }),
          textColumn(WORDS.type(), ({ type }) => placeTypes.label(type ?? 'stockpile')),
        ]}
      />
      <CatalogueCard<{ id: string }>
        title={lang('Equipment types', 'Aina za mitambo')}
        noun={lang('equipment type', 'aina ya mtambo')}
        entries={(settings().equipmentTypes ?? []).map((id) => ({ id }))}
        edit={(type) => editEquipmentType(type?.id)}
        without={({ id }) =>
          ({ equipmentTypes }) => ({ equipmentTypes: equipmentTypes?.filter((other) => other !== id) })}
        columns={[textColumn(WORDS.name(), ({ id }) => id, { strong: true })]}
      />
    </>
  );
}
