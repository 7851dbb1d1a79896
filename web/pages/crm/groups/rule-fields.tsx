/*
 * Draws the inputs in which a group's conditions are typed or ticked. A table of sections gives
 * the text boxes and a vocabulary of yes/no conditions gives the checkboxes. No state is kept
 * here: the inputs read the `typed` and `flags` form fields handed in and put a new object or
 * array back on a change. Whatever is typed stays plain text, numbers and comma lists included,
 * until rulesOf turns it into rules.
 */
import type { FlagCondition } from '#contract/crm/group-rules.ts';
import { lang } from '#core/language.ts';
import { type Fields } from '#ui/form/field.ts';
import { FieldSet } from '#ui/form/form-layout.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { CheckboxField } from '#ui/form/tick-field.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import type { RuleForm, TypedCondition } from './rule-form.ts';

/**
 * The key names the entry in `typed` and also ends the input's id. The example is shown as a
 * placeholder, so it doesn't count as a condition; an empty one leaves the box without a hint.
 */
type Input = [key: TypedCondition, label: string, example: string];

/**
 * The pairs are English first, then Swahili. The keys are the very strings that RuleInputs puts
 * into `flags`.
 */
const flagWords = vocabulary<FlagCondition>({
  hasPhone: ['Has a phone', 'Ana simu'],
  hasEmail: ['Has an email', 'Ana barua pepe'],
  hasCompany: ['Has a company', 'Ana kampuni'],
  noPhone: ['No phone', 'Hana simu'],
  noEmail: ['No email', 'Hana barua pepe'],
  noCompany: ['No company', 'Hana kampuni'],
  noFirstName: ['No first name', 'Hana jina la kwanza'],
  noLastName: ['No last name', 'Hana jina la ukoo'],
  phoneAsName: ['Name is a phone number', 'Jina ni namba ya simu'],
  allCaps: ['Name in capitals', 'Jina kwa herufi kubwa'],
  excludeTitles: ['No title (Mr, Dr…)', 'Bila cheo (Bw, Dkt…)'],
});

/**
 * A function rather than a constant, so lang() is asked at each drawing and not once when the
 * module loads. Examples with commas, such as 'vip, wholesale', show the form that rulesOf splits
 * into a list.
 */
function sections(): [legend: string, inputs: Input[]][] {
  return [
    [
      lang('Company and contact details', 'Kampuni na mawasiliano'),
      [
        ['companyContains', lang('Company contains', 'Kampuni ina'), 'Ltd'],
        ['emailDomain', lang('Email domain', 'Kikoa cha barua pepe'), 'example.com'],
        ['phoneStartsWith', lang('Phone starts with', 'Simu inaanza na'), '0754'],
        ['source', lang('Source', 'Chanzo'), 'google_contacts'],
        ['tagsAny', lang('Any of these tags', 'Lebo yoyote kati ya'), 'vip, wholesale'],
      ],
    ],
    [
      lang('Name (separate several with commas)', 'Jina (tenganisha kwa koma)'),
      [
        ['nameContainsAny', lang('Contains any of', 'Lina chochote kati ya'), 'duka, shop'],
        ['nameContainsAll', lang('Contains all of', 'Lina vyote kati ya'), ''],
        ['excludeNameContainsAny', lang('Contains none of', 'Halina chochote kati ya'), ''],
        ['containsWordAny', lang('Any of these words', 'Neno lolote kati ya'), 'fundi, mteja'],
        ['containsWordAll', lang('All of these words', 'Maneno yote haya'), ''],
        ['excludeWordsAny', lang('None of these words', 'Bila maneno haya'), 'mama, baba'],
      ],
    ],
    [
      lang('Shape of the name', 'Muundo wa jina'),
      [
        ['nameStartsWith', lang('Name starts with', 'Jina linaanza na'), ''],
        ['nameEndsWith', lang('Name ends with', 'Jina linaishia na'), ''],
        ['nameRegex', lang('Matches pattern', 'Linalingana na ruwaza'), '^(Dr|Eng)'],
        ['excludeNameRegex', lang('Does not match pattern', 'Halilingani na ruwaza'), ''],
        ['minWords', lang('Fewest words', 'Maneno machache zaidi'), '2'],
        ['maxWords', lang('Most words', 'Maneno mengi zaidi'), ''],
        ['minWordLength', lang('Shortest word', 'Neno fupi zaidi'), '3'],
        ['maxWordLength', lang('Longest word', 'Neno refu zaidi'), ''],
      ],
    ],
  ];
}

/**
 * Assigning a new object or array, instead of changing the old one in place, is what tells the
 * form that something changed. A cleared box leaves '' under its key, which rulesOf later drops.
 * Ticks are kept in the order they were made: with ['hasPhone'], ticking noEmail gives
 * ['hasPhone', 'noEmail'], and unticking hasPhone then leaves ['noEmail'].
 */
export function RuleInputs({ fields: { typed, flags } }: { fields: Fields<RuleForm> }) {
  return (
    <>
      {sections().map(([legend, inputs]) => (
        <FieldSet legend={legend} columns={3}>
          {inputs.map(([key, label, example]) => (
            <TextField
              id={`sgb-${key}`}
              label={label}
              placeholder={example}
              value={typed.value[key] ?? ''}
              onChange={(text: string) => (typed.value = { ...typed.value, [key]: text })}
            />
          ))}
        </FieldSet>
      ))}
      <FieldSet legend={lang('Only contacts with', 'Anwani zenye haya pekee')} columns={3}>
        {flagWords.options().map(({ value: key, label }) => (
          <CheckboxField
            id={`sgb-${key}`}
            label={label}
            value={flags.value.includes(key)}
            onChange={(isOn: boolean) =>
              (flags.value = isOn ? [...flags.value, key] : flags.value.filter((other) => other !== key))
            }
          />
        ))}
      </FieldSet>
    </>
  );
}
