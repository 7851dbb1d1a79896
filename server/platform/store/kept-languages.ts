import { halvesOf } from '#contract/both-languages.ts';
import { fieldsOf } from '#contract/fields.ts';

/** Hands every text within a record to `visit`, with the name of the field that it stands in, and takes its answer. */
function mapTexts(value: unknown, visit: (text: string, field: string) => string, field = ''): unknown {
  if (typeof value === 'string') return visit(value, field);
  if (Array.isArray(value)) return value.map((entry) => mapTexts(entry, visit, field));
  if (Object.prototype.toString.call(value) !== '[object Object]') return value;
  return Object.fromEntries(
    Object.entries(fieldsOf(value)).map(([name, inner]) => [name, mapTexts(inner, visit, name)]),
  );
}

/**
 * A page sends back the half of a text that its reader saw. Where that is still one half of what is stored in a field of
 * this name, the stored text stays, and with it the other language.
 */
export function keepLanguages<Changes extends object>(stored: object, changes: Changes): Changes;
export function keepLanguages(stored: object, changes: object): unknown {
  const known = new Map<string, string>();
  mapTexts(stored, (text, field) => {
    for (const half of halvesOf(text)) known.set(`${field} ${half}`, text);
    return text;
  });
  return known.size === 0 ? changes : mapTexts(changes, (text, field) => known.get(`${field} ${text}`) ?? text);
}
