import { isInternationalPhone, isValidTzPhone } from '#contract/phone-number.ts';
import { lang } from '#core/language.ts';
import { WORDS } from '#ui/common-words.ts';
import { phoneColumn, textColumn } from '#ui/table/columns.tsx';
import { Table } from '#ui/table/table.tsx';
import { PREVIEW_LIMIT } from '../data-import/preview-step.tsx';
import { SkippedRows } from '../data-import/skipped-rows.tsx';
import { leadStages } from '../lead-stages.ts';
import type { ImportedPerson, ReadPeople, RecordType } from './rows-to-contacts.ts';

function phoneNote({ person: { phoneNumber } }: ImportedPerson): string | undefined {
  if (!phoneNumber || isValidTzPhone(phoneNumber)) return undefined;
  return isInternationalPhone(phoneNumber)
    ? lang('Outside Tanzania', 'Nje ya Tanzania')
    : lang('Not a Tanzanian mobile number', 'Si namba ya simu ya mkononi ya Tanzania');
}

export function PeoplePreview({ people, issues, type }: ReadPeople & { type: RecordType }) {
  const isOdd = ({ unknownStage }: ImportedPerson) => type === 'lead' && Boolean(unknownStage);
  const shown = people.toSorted((one, other) => Number(isOdd(other)) - Number(isOdd(one))).slice(0, PREVIEW_LIMIT);
  return (
    <>
      <SkippedRows issues={issues} isAll={people.length === 0} />
      <div class="card">
        <Table<ImportedPerson>
          cards
          rows={shown}
          columns={[
            textColumn(WORDS.name(), ({ person }) => person.fullName, {
              detail: ({ person }) => person.companyName,
            }),
            phoneColumn(({ person }) => person.phoneNumber, {
              detail: phoneNote,
              tone: (entry) => Boolean(phoneNote(entry)) && 'warning',
            }),
            textColumn(WORDS.email(), ({ person }) => person.emailAddress),
            type === 'lead' &&
              textColumn(lang('Stage', 'Hatua'), ({ status }) => leadStages.label(status), {
                detail: ({ source, unknownStage }) =>
                  unknownStage ? lang(`“${unknownStage}” is no stage`, `“${unknownStage}” si hatua`) : source,
                tone: (entry) => isOdd(entry) && 'warning',
              }),
          ]}
        />
      </div>
      <p class="muted">
        {lang(`Showing ${shown.length} of ${people.length}.`, `Inaonyesha ${shown.length} kati ya ${people.length}.`)}
      </p>
    </>
  );
}
