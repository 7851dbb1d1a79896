/** What `nameKey` does, but for capitals that are not English. */
export function nameKeyIn(text: string): string {
  const spaced = ['9', '10', '13', '160'].reduce((sql, code) => `replace(${sql}, char(${code}), ' ')`, text);
  // Of several blanks, each is marked, and those that follow a mark go with it.
  const single = `trim(replace(replace(replace(${spaced}, ' ', ' ' || char(1)), char(1) || ' ', ''), char(1), ''))`;
  return `lower(${['’', '‘', 'ʼ', '`'].reduce((sql, sign) => `replace(${sql}, '${sign}', '''')`, single)})`;
}
