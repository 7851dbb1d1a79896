/*
 * Renders the choice of an identity document and the field for its number, and keeps the birth
 * date in step with a NIDA number. Changes go through `followNida`, which strips the number to
 * digits, reads a date from it and writes that date into a field the caller owns. Labels, hint and
 * problem are worked out from the current kind and number. The three values live with the caller;
 * the component itself keeps just the date last read from a number.
 */
import { useRef } from 'preact/hooks';
import { birthDateOfNida, isNida, NIDA_DIGITS } from '#contract/microfinance/clients/identity.ts';
import { lang } from '#core/language.ts';
import type { Field } from '#ui/form/field.ts';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { vocabulary } from '#ui/vocabulary.ts';

/** Room for a pasted number with its dashes. */
const LONGEST_TYPED_NIDA = 32;

export const identityKinds = vocabulary({
  nida: ['NIDA', 'NIDA'],
  passport: ['Passport', 'Pasipoti'],
  voter: ['Voter ID', 'Kadi ya kupigia kura'],
  drivers_license: ['Driver license', 'Leseni ya udereva'],
});

function numberWords(kind: string): { label: string; placeholder: string } {
  switch (kind) {
    case 'passport':
      return {
        label: lang('Passport Number', 'Namba ya Pasipoti'),
        placeholder: lang('Enter passport number', 'Weka namba ya pasipoti'),
      };
    case 'voter':
      return {
        label: lang('Voter ID Number', 'Namba ya Kadi ya Kupigia Kura'),
        placeholder: lang('Enter voter ID number', 'Weka namba ya kadi ya kupigia kura'),
      };
    case 'drivers_license':
      return {
        label: lang('Driver License Number', 'Namba ya Leseni ya Udereva'),
        placeholder: lang('Enter driver license number', 'Weka namba ya leseni ya udereva'),
      };
    // An empty or unknown kind ends here together with 'nida'.
    default:
      return { label: lang('NIDA Number', 'Namba ya NIDA'), placeholder: '20001234567890123456' };
  }
}

export type IdentityWords = Record<'badDate' | 'dateRead', string> & {
  /** In place of an example of each kind. */
  placeholder?: ((isNidaNumber: boolean) => string) | undefined;
};

/**
 * Called whenever `words` is left out, so `lang` is asked at render and not once on import. Words
 * from a caller replace the whole set; the two are not merged.
 */
const usualWords = (): IdentityWords => ({
  badDate: lang('The first 8 digits must be a valid birth date.', 'Tarakimu 8 za mwanzo ziwe tarehe halali.'),
  dateRead: lang('DOB was read from NIDA.', 'Tarehe ya kuzaliwa imesomwa kutoka NIDA.'),
});

const digitsOf = (text: string) => text.replaceAll(/\D/g, '');

function nidaProblem(number: string, words: IdentityWords): string | undefined {
  // An empty number is no problem here; `required` is passed to the field separately.
  if (!number || birthDateOfNida(number)) return undefined;
  // Reached when no date could be read. With the full count of digits the date must be at fault;
  // with 12 digits, say, the message is about the length.
  return number.length === NIDA_DIGITS
    ? words.badDate
    : lang('NIDA must be exactly 20 digits.', 'NIDA lazima iwe tarakimu 20 kamili.');
}

function numberHint(kind: string, number: string, words: IdentityWords): string {
  if (!isNida(kind)) return lang('Enter the ID exactly as printed.', 'Weka namba kama ilivyo kwenye kitambulisho.');
  if (number) return words.dateRead;
  return lang(
    'NIDA must be 20 digits. Spaces and dashes are removed automatically.',
    'NIDA lazima iwe tarakimu 20. Nafasi na alama huondolewa moja kwa moja.',
  );
}

interface IdentityFieldsProps {
  kind: Field<string>;
  number: Field<string>;
  /** Filled from a NIDA number, unless the person typed another date. */
  birthDate: Field<string>;
  required?: boolean;
  words?: IdentityWords | undefined;
}

/** The kind of identity document and its number. */
export function IdentityFields({ kind, number, birthDate, required, words = usualWords() }: IdentityFieldsProps) {
  // Outlives a half-edited number: while no date can be read, the last one stays, so a derived
  // birth date can still be told from a typed one.
  const derivedDate = useRef('');
  // A restored draft or a reset brings its number without anyone typing it.
  derivedDate.current = birthDateOfNida(number.value) || derivedDate.current;
  const isNidaNumber = isNida(kind.value);

  function followNida() {
    if (!isNida(kind.value)) return;
    // Runs after the check of the kind, because a passport number would lose its letters here.
    number.value = digitsOf(number.value);
    const date = birthDateOfNida(number.value);
    if (!date) return;
    // Suppose the number gave 1 January and a corrected digit now gives 2 January. A birth date
    // still equal to the first follows the number; one that the person typed differs from it and
    // stays.
    if (!birthDate.value || birthDate.value === derivedDate.current) birthDate.value = date;
  }

  // Later props win, so a placeholder from `words` replaces the example in `numberWords`. The
  // digit keyboard, the length limit and the problem check are added for NIDA alone.
  return (
    <>
      <SelectField<string>
        label={lang('ID type', 'Aina ya kitambulisho')}
        field={kind}
        options={identityKinds.options()}
        // Whoever touches NIDA by mistake finds the letters of a passport again.
        onChange={() => birthDateOfNida(digitsOf(number.value)) && followNida()}
      />
      <TextField
        {...numberWords(kind.value)}
        {...(words.placeholder && { placeholder: words.placeholder(isNidaNumber) })}
        {...(isNidaNumber && {
          inputMode: 'numeric',
          maxLength: LONGEST_TYPED_NIDA,
          problem: (text: string) => nidaProblem(text, words),
        })}
        field={number}
        required={required}
        hint={numberHint(kind.value, number.value, words)}
        showProblem
        onChange={followNida}
      />
    </>
  );
}
