import type { Query } from '#core/request.ts';
import { companyData } from '#core/session/company-data.ts';

/** HR's requests name the company: in the query of a read, and in the body of a write. */
export const hrApi = {
  ...companyData.untyped,
  get: <Data>(path: string, query?: Query) => companyData.untyped.get<Data>(path, { query }),
};

/** Trims the texts, and leaves out the values that are empty. */
export function filledIn<Values extends object>(values: Values): { [Name in keyof Values]?: NonNullable<Values[Name]> };
export function filledIn(values: object): object {
  const trimmed = Object.entries(values).map(([name, value]) => [
    name,
    typeof value === 'string' ? value.trim() : value,
  ]);
  return Object.fromEntries(trimmed.filter(([, value]) => value !== '' && value != null));
}
