import { language } from '#core/language.ts';
import type { Field } from '#ui/form/field.ts';
import { TextField } from '#ui/form/text-field.tsx';

/** A flag is written as the code's two letters in the alphabet of regional indicators. */
const INDICATOR_OFFSET = 0x1f1e6 - 'A'.charCodeAt(0);

function countryName(code: string): string | undefined {
  if (!/^[a-z]{2}$/i.test(code)) return undefined;
  return new Intl.DisplayNames(language.value, { type: 'region', fallback: 'none' }).of(code.toUpperCase());
}

/** The flag and the name of a two-letter code; anything else is shown as it is. */
export function countryText(code = ''): string {
  const name = countryName(code);
  if (!name) return code;
  const flag = Array.from(code.toUpperCase(), (letter) =>
    String.fromCodePoint(letter.charCodeAt(0) + INDICATOR_OFFSET),
  );
  return `${flag.join('')} ${name}`;
}

interface CountryFieldProps {
  label: string;
  placeholder: string;
  field: Field<string>;
  required?: string;
}

export function CountryField(props: CountryFieldProps) {
  return <TextField {...props} maxLength={2} suffix={countryName(props.field.value)} />;
}
