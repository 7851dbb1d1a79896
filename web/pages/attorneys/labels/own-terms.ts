/*
 * Joins the built-in words for case statuses, party roles and proceeding kinds with terms that the
 * firm added, and works out the kind and title of a proceeding from them. Each set of terms reads
 * its resource at the time of the call, so the same object serves before and after the list has
 * loaded. Proceedings go through those terms first and fall back to matching the words of their
 * purpose.
 */
import type { Hearing } from '#contract/attorneys/case-records.ts';
import type { FirmTerm } from '#contract/attorneys/firm.ts';
import { CASE_STATUS_WORDS, PARTY_ROLE_WORDS, PROCEEDING_WORDS } from '#contract/attorneys/matter.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import type { Resource } from '#core/requests/resource.ts';
import type { BadgeLook } from '#ui/display/badge.tsx';
import type { Option } from '#ui/form/options/options.ts';
import { matterStatuses, partyRoles, proceedingTypes } from '../firm-data.ts';
import { shownName } from './human-label.ts';
import { firmVocabulary } from './terms.ts';

/**
 * The part of a vocabulary that is needed here: its keys and the look of one key.
 */
interface BuiltIn {
  values: string[];
  look: (key?: string) => BadgeLook;
}

/** Built-in words together with the firm's own. The firm's list, once loaded, holds both. */
function extendable(builtIn: BuiltIn, list: Resource<FirmTerm[]>, describe?: (own: FirmTerm) => string) {
  // Terms marked standard are left out, as their words come from the built-in set.
  const own = () => (list.data ?? []).filter((term) => !term.standard);

  // A built-in key keeps its built-in look even if the firm has a term with the same key. The
  // firm's own term gets a label but no tone, and a key found in neither goes to the built-in
  // look, which makes it readable.
  function look(key = ''): BadgeLook {
    const term = builtIn.values.includes(key) ? undefined : own().find((candidate) => candidate.key === key);
    return term ? { label: shownName(term.label) } : builtIn.look(key);
  }

  // An absent or empty list gives the built-in keys, marked standard so that they get no
  // description.
  function options(): Option[] {
    const terms = list.data?.length
      ? list.data
      : builtIn.values.map((key): FirmTerm => ({ key, label: key, standard: true }));
    // The label is taken from look and not from the list, so a standard term shows its built-in
    // words in the current language.
    return terms.map((term) => ({
      value: term.key,
      label: look(term.key).label,
      sub: term.standard ? undefined : describe?.(term),
    }));
  }

  // A report is no component, so it asks for the firm's own words itself.
  return { own, look, options, label: (key?: string) => look(key).label, load: () => list.load() };
}

/**
 * The spread keeps the statuses that are not named below it, and each named one gets a tone as its
 * third entry. The last argument tells, for the firm's own statuses, whether they end the case.
 */
export const caseStatusTerms = extendable(
  firmVocabulary({
    ...CASE_STATUS_WORDS,
    intake: [...CASE_STATUS_WORDS.intake, 'info'],
    conflict_review: [...CASE_STATUS_WORDS.conflict_review, 'warning'],
    open: [...CASE_STATUS_WORDS.open, 'success'],
    on_hold: [...CASE_STATUS_WORDS.on_hold, 'warning'],
    dismissed: [...CASE_STATUS_WORDS.dismissed, 'danger'],
    struck_out: [...CASE_STATUS_WORDS.struck_out, 'danger'],
  }),
  matterStatuses,
  ({ closes }) =>
    closes ? lang('Ends the case', 'Humaliza shauri') : lang('Case still running', 'Shauri bado linaendelea'),
);

export const partyRoleTerms = extendable(firmVocabulary(PARTY_ROLE_WORDS), partyRoles);

export const proceedingKindTerms = extendable(firmVocabulary(PROCEEDING_WORDS), proceedingTypes);

/**
 * The patterns are tried from the top and match only the start of a purpose. They hold small
 * letters alone, so the text must be lowercased first.
 */
const KIND_BY_PURPOSE: [RegExp, string][] = [
  [/^mention/, 'mention'],
  [/^(hearing|trial|usikilizwaji)/, 'hearing'],
  [/^(ruling|uamuzi)/, 'ruling'],
  [/^(judge?ment|hukumu)/, 'judgement'],
  [/^(mediation|usuluhishi)/, 'mediation'],
  [/^(adjourn|kuahirish)/, 'adjournment'],
];

type Proceeding = Pick<Hearing, 'kind' | 'purpose'>;

/** An older proceeding has no kind, and names it in its purpose. */
export function proceedingKindOf({ kind, purpose = '' }: Proceeding): string {
  // A stored kind counts at once only if the current options hold it; otherwise the purpose is
  // consulted before the stored kind is used after all.
  if (kind && proceedingKindTerms.options().some(({ value }) => value === kind)) return kind;
  const words = purpose.trim().toLowerCase();
  const own = proceedingKindTerms.own().find(({ label }) => shownName(label).toLowerCase() === words);
  // The firm's own label must equal the whole purpose, while a built-in pattern needs only its
  // start. With no kind, "Trial of the suit" becomes hearing; a kind that is not among the options
  // survives if the purpose matches nothing, and with neither the result is hearing.
  return own?.key ?? KIND_BY_PURPOSE.find(([start]) => start.test(words))?.[1] ?? (kind || 'hearing');
}

/**
 * A purpose that only repeats the kind is dropped, whatever its capitals: kind Mention with
 * purpose "mention" shows the word once.
 */
export function proceedingTitle(proceeding: Proceeding): string {
  const kind = proceedingKindTerms.label(proceedingKindOf(proceeding));
  const details = shownName(proceeding.purpose);
  return dotted(kind, details.toLowerCase() !== kind.toLowerCase() && details);
}
