/*
 * Imports contacts from a table file, from pasted lines, or from both at once. A chosen file is
 * read into a table with a guessed target for its columns, which the user can change while
 * doubtful rows are listed below. Validation and sending both derive the people afresh from the
 * form values, so what is checked is what is sent. The contacts go out in portions, and the
 * resulting tally, with the rows that could not be read added, goes to the shared import report.
 */
import { useSignal } from '@preact/signals';
import { useMemo } from 'preact/hooks';
import { GROUP_NAME_LENGTH } from '#contract/solvane/bulk.ts';
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { failureText, mapResult } from '#core/requests/request.ts';
import { WORDS } from '#ui/common-words.ts';
import { Notice } from '#ui/feedback/notice.tsx';
import type { Field } from '#ui/form/field.ts';
import { FileField } from '#ui/form/files/file-field.tsx';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { Stack } from '#ui/screen/layout.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { readTable } from '#widgets/data-import/read-table.ts';
import { ImportProgress, sendInPortions } from '#widgets/data-import/send-in-portions.tsx';
import { SkippedRows } from '#widgets/data-import/skipped-rows.tsx';
import { bulkData, groupOptions, signed } from '../bulk-data.ts';
import { BULK_WORDS, refusals } from '../words.ts';
import {
  mappedContacts,
  mapTable,
  type ParsedImport,
  pastedContacts,
  type ReadContacts,
  type Target,
} from './column-mapping.ts';
import { withNewGroup } from './contact-dialog.tsx';
import { everyoneInGroup, tellImport } from './google-import.tsx';

/**
 * Stands in the group select for a group still to be made. It must differ from real group ids, and
 * submit has to turn it into a name before anything is sent.
 */
const NEW_GROUP = '+';
const MOST_BIRTHDAYS_LISTED = 10;

const targets = vocabulary<Target>({
  name: ['Name', 'Jina'],
  first: ['First name', 'Jina la kwanza'],
  middle: ['Middle name', 'Jina la kati'],
  last: ['Last name', 'Jina la ukoo'],
  phone: ['Phone', 'Simu'],
  email: ['Email', 'Barua pepe'],
  birthday: ['Birthday', 'Siku ya kuzaliwa'],
  groups: ['Groups', 'Makundi'],
  field: ['Extra field', 'Taarifa ya ziada'],
  skip: ['Skip', 'Ruka'],
});

/**
 * Lists at most ten unreadable birthdays, with their rows. Twelve notes give ten entries and an
 * ellipsis; exactly ten give no ellipsis, since the lengths are then equal. These contacts are
 * still imported, unlike the rows in issues.
 */
function Doubts({ contacts, issues, notes }: ReadContacts) {
  const birthdays = notes.slice(0, MOST_BIRTHDAYS_LISTED).map(({ row, message }) => `${message} (${row})`);
  if (notes.length > birthdays.length) birthdays.push('…');
  return (
    <div class="is-wide">
      <Stack gap="small">
        <SkippedRows issues={issues} isAll={contacts.length === 0} />
        {notes.length > 0 && (
          <Notice tone="warning">
            {lang(
              `Imported without a birthday, since it cannot be read (with its row): ${birthdays.join(', ')}`,
              `Wataingia bila siku ya kuzaliwa, kwa kuwa haisomeki (na mstari wake): ${birthdays.join(', ')}`,
            )}
          </Notice>
        )}
      </Stack>
    </div>
  );
}

/**
 * The form field holds the parsed table with its column map, while the chosen files and the read
 * error stay local to this component. Changing a column's target stores a new object, which is
 * what makes the memo below map the contacts again.
 */
function FileColumns({ field }: { field: Field<ParsedImport | null> }) {
  const [files, problem] = [useSignal<File[]>([]), useSignal('')];
  const parsed = field.value;
  const read = useMemo(() => parsed && mappedContacts(parsed), [parsed]);

  async function choose(chosen: File[]) {
    // The chosen array is stored before the wait so that it can serve as a mark of the latest
    // choice.
    const [file] = (files.value = chosen);
    const table = file && (await readTable(file));
    // If another file was chosen during the read, this result is dropped. Without the check, a
    // slow first file could overwrite the table of a quicker second one.
    if (files.value !== chosen) return;
    problem.value = table && !table.ok ? failureText(table) : '';
    // A failed read or an emptied choice sets null, so contacts of the previous file do not stay
    // in the form.
    field.value = table?.ok ? mapTable(table.data) : null;
  }

  return (
    <>
      <FileField
        label={lang('File (.csv, .xlsx)', 'Faili (.csv, .xlsx)')}
        accept=".csv,.txt,.xlsx,.xls"
        value={files.value}
        onChange={choose}
        error={problem.value || false}
        wide
      />
      {parsed && (
        <h3 class="is-wide">
          {lang(
            `File columns (${counted(parsed.rows.length, 'row')})`,
            `Safu za faili (mistari ${parsed.rows.length})`,
          )}
        </h3>
      )}
      {parsed?.map.map((target, place) => (
        <SelectField
          key={place}
          label={parsed.headers[place] || `#${place + 1}`}
          hint={parsed.rows[0]?.cells[place]?.slice(0, 24)}
          options={targets.options()}
          value={target}
          onChange={(chosen) => (field.value = { ...parsed, map: parsed.map.with(place, chosen) })}
        />
      ))}
      {read && <Doubts {...read} />}
    </>
  );
}

type ImportValues = Record<'pasted' | 'groupId' | 'newName', string> & { parsed: ParsedImport | null };

/**
 * Puts the file's contacts before the pasted ones. A number present in both stays in the list
 * twice, as nothing is merged here.
 */
const peopleOf = ({ parsed, pasted }: ImportValues) => [
  ...(parsed ? mappedContacts(parsed).contacts : []),
  ...pastedContacts(pasted),
];

export function openImport(): void {
  const initial: ImportValues = { parsed: null, pasted: '', groupId: '', newName: '' };
  void openFormDialog({
    title: lang('Import contacts', 'Ingiza anwani'),
    description: lang(
      'Upload a CSV or Excel file with a Phone column (plus Name, Birthday, Group, etc.), or paste numbers directly.',
      'Pakia faili la CSV au Excel lenye safu ya Simu (na Jina, Siku ya kuzaliwa, Kundi, n.k.), au bandika namba moja kwa moja.',
    ),
    size: 'large',
    submitLabel: WORDS.import(),
    initial,
    // One contact with a phone is enough to pass, whether it came from the file or the paste. The
    // result is false when the form may be sent, and otherwise the text to show.
    validate: (values) =>
      !peopleOf(values).some(({ phones }) => phones.length > 0) &&
      lang('Choose a Phone column, or paste some numbers.', 'Chagua safu ya Simu, au bandika namba.'),
    submit(values) {
      const isNew = values.groupId === NEW_GROUP;
      // Rows with issues are left out of the contacts sent, so the server cannot count them. They
      // are counted here for the final tally: 4 unread rows and 2 skipped by the server are told
      // as 6.
      const unread = values.parsed ? mappedContacts(values.parsed).issues.length : 0;
      // An empty name means no new group. The marker is kept out of the id list, and the callback
      // sends the group ids it is handed, not the form's own choice.
      return withNewGroup(
        isNew ? values.newName : '',
        values.groupId && !isNew ? [values.groupId] : [],
        async (groupIds) =>
          mapResult(
            await sendInPortions(peopleOf(values), (contacts) =>
              bulkData.call('POST /solvane/bulk/contacts/import', { body: signed({ contacts, groupIds }) }),
            ),
            (tally) => ({ ...tally, skipped: (tally.skipped ?? 0) + unread }),
          ),
      );
    },
    failure: refusals(),
    // The name field exists while the new group marker is selected, so its required rule does not
    // hold back an import into no group or an existing one.
    body: ({ fields }) => (
      <>
        <FileColumns field={fields.parsed} />
        <TextAreaField
          field={fields.pasted}
          label={lang('Or paste (Name, Phone per line)', 'Au bandika (Jina, Simu kwa kila mstari)')}
          placeholder={'Asha Juma, 0712345678\n0754000111'}
          rows={4}
          wide
        />
        <SelectField
          field={fields.groupId}
          label={everyoneInGroup()}
          options={[
            { value: '', label: '—' },
            ...groupOptions(),
            { value: NEW_GROUP, label: `+ ${BULK_WORDS.newGroup()}` },
          ]}
        />
        {fields.groupId.value === NEW_GROUP && (
          <TextField
            field={fields.newName}
            label={BULK_WORDS.newGroup()}
            placeholder={WORDS.name()}
            maxLength={GROUP_NAME_LENGTH}
            required
          />
        )}
        <ImportProgress />
      </>
    ),
  }).then(tellImport);
}
