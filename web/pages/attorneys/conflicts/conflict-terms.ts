/*
 * Holds what the conflict views share: the list of checks, the three results with their wording
 * and tones, and the text that tells what was screened.
 */
import type { ConflictCheck } from '#contract/attorneys/firm.ts';
import { vxTaxIdLine } from '#contract/documents/tax-id.ts';
import { dotted } from '#core/dotted.ts';
import { vocabulary } from '#ui/vocabulary.ts';
import { firm } from '../firm-data.ts';

const results = vocabulary({
  clear: ['Clear', 'Hakuna mgongano', 'success'],
  potential: ['Potential', 'Huenda upo', 'warning'],
  blocked: ['Blocked', 'Imezuiwa', 'danger'],
});

export const resultOptions = results.options;

/** Any result but these two is a clear one. */
export function resultOf({ result, status }: ConflictCheck): 'clear' | 'potential' | 'blocked' {
  // The status is read only when the result is null or undefined.
  const told = result ?? status;
  return told === 'blocked' || told === 'potential' ? told : 'clear';
}

export const resultLook = (check: ConflictCheck) => results.look(resultOf(check));

export function screenedText({ query, searchText, subject }: ConflictCheck): string {
  // An object is joined from its parts; otherwise the first text present of the three is used.
  if (typeof query === 'object') return dotted(query.name, query.phone, vxTaxIdLine('TIN', query.tin, ' '));
  return query ?? searchText ?? subject ?? '';
}

export const conflictChecks = firm.list('GET /attorneys/conflict-checks', 'conflictChecks?');
