import type { ImportColumn, Mapping } from './import-spec.ts';

/** Shorter forms, such as `tin`, occur inside too many other words. */
const SHORTEST_CONTAINED = 4;

export function normalizeHeader(header: string): string {
  return header.toLowerCase().replace(/[^\p{L}\p{N}]/gu, '');
}

const formsOf = ({ key, label, aliases = [] }: ImportColumn) => [key, label, ...aliases].map(normalizeHeader);

/** Whether a cell is the heading of a column that must be there. */
export function headsRequired(columns: readonly ImportColumn[], heading: string): boolean {
  return columns.some((column) => column.required && formsOf(column).includes(normalizeHeader(heading)));
}

const equals = (wanted: string, header: string) => wanted === header;
const overlaps = (wanted: string, header: string) =>
  wanted.length >= SHORTEST_CONTAINED && (header.includes(wanted) || wanted.includes(header));

/** Exact matches claim their headers first, so that Address cannot take "Email Address" from Email. */
export function guessMapping(columns: readonly ImportColumn[], headers: readonly string[]): Mapping {
  const mapping: Mapping = Object.fromEntries(columns.map(({ key }) => [key, null]));
  const unclaimed = new Set(headers.filter(normalizeHeader));

  for (const fits of [equals, overlaps]) {
    for (const column of columns) {
      const { key } = column;
      if (mapping[key] !== null) continue;
      const forms = formsOf(column);
      const header = [...unclaimed].find((text) => forms.some((form) => fits(form, normalizeHeader(text))));
      if (header === undefined) continue;
      mapping[key] = header;
      unclaimed.delete(header);
    }
  }
  return mapping;
}
