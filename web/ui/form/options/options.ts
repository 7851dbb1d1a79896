import type { LucideIcon } from 'lucide-preact';

export type OptionValue = string | number;

export interface Option<Value extends OptionValue = string> {
  value: Value;
  label: string;
  /** A second line, also searched. */
  sub?: string | undefined;
  /** The heading that the option stands under. */
  group?: string | undefined;
  /** A short text at the end of the row, such as a currency symbol or a balance. */
  aside?: string | undefined;
  /** What a picker shows before the label. */
  icon?: LucideIcon | undefined;
  /** Of a person or a company, whose initials stand before the label. */
  initialsOf?: string | undefined;
  /** Searched, but not shown. */
  keywords?: string | undefined;
  disabled?: boolean | undefined;
}

/** A plain value is an option that is its own label. */
export type Options<Value extends OptionValue> = readonly (Option<Value> | Value)[];

export function toOptions<Value extends OptionValue>(options: Options<Value>): Option<Value>[] {
  return options.map((option) => (typeof option === 'object' ? option : { value: option, label: String(option) }));
}

/** Longer values are generated ids, in which almost any two letters occur by chance. */
const LONGEST_SEARCHED_VALUE = 20;

function matches({ label, sub, keywords, value }: Option<OptionValue>, query: string): boolean {
  const code = String(value);
  return (
    label.toLowerCase().includes(query) ||
    Boolean(sub?.toLowerCase().includes(query)) ||
    Boolean(keywords?.toLowerCase().includes(query)) ||
    (code.length <= LONGEST_SEARCHED_VALUE && code.toLowerCase().includes(query))
  );
}

/**
 * The options that contain the text, gathered under their headings in order of first occurrence. Where none does, its
 * words may stand `inAnyOrder`.
 */
export function matchOptions<Item extends Option<OptionValue>>(
  options: readonly Item[],
  text: string,
  limit = Infinity,
  inAnyOrder = false,
): Item[] {
  const query = text.trim().replace(/\s+/g, ' ').toLowerCase();
  let found = options.filter((option) => !query || matches(option, query));
  if (found.length === 0 && inAnyOrder)
    found = options.filter((option) => query.split(' ').every((word) => matches(option, word)));
  const groups = new Map<string | undefined, Item[]>();
  for (const option of found) {
    const members = groups.get(option.group);
    if (!members) groups.set(option.group, [option]);
    else if (members.length < limit) members.push(option);
  }
  return [...groups.values()].flat().slice(0, limit);
}

/** The one option named exactly so, else the one whose name contains the text. */
export function onlyMatch<Item extends Option>(
  options: readonly Item[],
  text: string,
  { exactly = false } = {},
): Item | undefined {
  const query = text.trim().toLowerCase();
  const containing = options.filter(({ label, disabled }) => !disabled && label.toLowerCase().includes(query));
  const equal = containing.filter(({ label }) => label.trim().toLowerCase() === query);
  if (equal.length === 1) return equal[0];
  return !exactly && containing.length === 1 ? containing[0] : undefined;
}
