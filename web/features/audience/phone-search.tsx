import { useSignal } from '@preact/signals';
import { lang } from '#core/language.ts';
import { mapResult } from '#core/requests/request.ts';
import { SelectField } from '#ui/form/select-field.tsx';
import { SuggestField } from '#ui/form/suggest-field.tsx';
import { leadStages } from '#widgets/lead-stages.ts';
import { firstOfEach, searchPeople } from './people-search.ts';

const MOST_FOUND = 8;

async function phoneOptions(text: string, segment: string) {
  return mapResult(await searchPeople(text.trim(), MOST_FOUND, segment), (people) =>
    firstOfEach(people, (person) => person.phoneNumber).map(
      ({ phoneNumber = '', fullName = '', companyName, label }) => ({
        value: phoneNumber,
        label: fullName,
        sub: [phoneNumber, companyName].filter(Boolean).join(' · '),
        aside: label,
      }),
    ),
  );
}

/** Two fields of a form, which find a lead or a contact that has a phone. */
export function PhoneSearch({ onPick }: { onPick: (phone: string, fullName: string) => void }) {
  const segment = useSignal('all');
  const typed = useSignal('');
  return (
    <>
      <SelectField
        field={segment}
        label={lang('Lead stage', 'Hatua ya mtarajiwa')}
        options={[{ value: 'all', label: lang('All stages', 'Hatua zote') }, ...leadStages.options()]}
      />
      <SuggestField
        key={segment.value}
        field={typed}
        label={lang('Find a lead or contact', 'Tafuta mtarajiwa au anwani')}
        search={(text) => phoneOptions(text, segment.value)}
        loadingText={lang('Searching...', 'Inatafuta...')}
        noMatch={lang('No contacts found', 'Hakuna anwani iliyopatikana')}
        onSelect={({ value, label }) => {
          typed.value = '';
          onPick(value, label);
        }}
      />
    </>
  );
}
