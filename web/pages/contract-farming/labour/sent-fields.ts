const isEmpty = (value: unknown) => (typeof value === 'string' ? value.trim() : (value ?? '')) === '';

/** An empty field is left out, unless the stored record has a value there: then it is sent empty, which clears it. */
export function sentFields<Values extends object>(values: Values, stored: object = {}): Partial<Values> {
  const before = new Map(Object.entries(stored));
  const sent: Partial<Values> = {};
  for (const [name, value] of Object.entries(values)) {
    if (isEmpty(value) && isEmpty(before.get(name))) continue;
    Object.assign(sent, { [name]: typeof value === 'string' ? value.trim() : value });
  }
  return sent;
}

/** A form's first values: each blank, unless the record holds something under its name. */
export function startingValues<Values extends object>(blanks: Values, stored: object = {}): Values {
  const held = Object.entries(stored).filter(([name, value]) => name in blanks && !isEmpty(value));
  return { ...blanks, ...Object.fromEntries(held) };
}

export const noNumber = (): number | null => null;

export const commaList = (text: string) =>
  text
    .split(',')
    .map((part) => part.trim())
    .filter(Boolean);
