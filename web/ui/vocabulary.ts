import { inWords } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import type { BadgeLook } from './display/badge.tsx';
import type { Tone } from './theme/tone.ts';

export type Term = readonly [english: string, swahili: string, tone?: Tone];

/** The words for a field's stored values. One that is not listed is shown as it comes, a code like `on_hold` in words. */
export function vocabulary<Value extends string>(terms: Record<Value, Term>) {
  const known = new Map<string, Term>(Object.entries(terms));
  const values = [...known.keys()].filter((value): value is Value => value in terms);

  function look(value = ''): BadgeLook {
    const term = known.get(value);
    return term
      ? { label: lang(term[0], term[1]), tone: term[2] }
      : { label: /^[a-z]+(_[a-z]+)+$/.test(value) ? inWords(value) : value || '—' };
  }

  const label = (value?: string) => look(value).label;
  const optionOf = (value: Value) => ({ value, label: label(value), also: terms[value].slice(0, 2) });
  return { values, look, label, options: () => values.map(optionOf) };
}
