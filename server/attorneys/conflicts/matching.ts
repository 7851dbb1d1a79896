import { readClientNotes } from '#contract/attorneys/client-notes.ts';
import type { Screened } from '#contract/attorneys/client-requests.ts';
import type { CONFLICT_REASONS, ConflictMatch, FirmClient } from '#contract/attorneys/firm.ts';
import { normalizePhone } from '#contract/phone-number.ts';

export interface Candidate {
  type: 'client' | 'party';
  name: string;
  phone?: string | undefined;
  tin?: string | undefined;
  /** A party that stands against one of the firm's clients. */
  opposes?: boolean;
  /** Where a name comes from that is on no record. */
  source?: keyof typeof CONFLICT_REASONS;
}

export function clientCandidate({ displayName = '', phone, notes }: FirmClient): Candidate {
  return { type: 'client', name: displayName, phone, tin: readClientNotes(notes).tin };
}

/** Words that say what kind of body a name belongs to, and not which. */
const LEGAL_FORMS = new Set(['ltd', 'limited', 'plc', 'co', 'company', 'inc', 'llc', 'the', 'and', 't', 'tz']);

const wordsOf = (name = '') => name.toLowerCase().match(/[\p{L}\p{N}]+/gu) ?? [];
const digitsOf = (text = '') => text.replaceAll(/\D/gu, '');

export const plainWords = (name?: string) => wordsOf(name).join(' ');

/** One letter added, dropped or changed. A short word must be spelt the same. */
function isNearlySame(one: string, other: string): boolean {
  if (one === other) return true;
  const [shorter, longer] = one.length <= other.length ? [one, other] : [other, one];
  if (shorter.length < 5 || longer.length - shorter.length > 1) return false;
  let at = 0;
  while (shorter[at] === longer[at]) at += 1;
  return shorter.slice(shorter.length === longer.length ? at + 1 : at) === longer.slice(at + 1);
}

const tellingWords = (name?: string) => wordsOf(name).filter((word) => !LEGAL_FORMS.has(word));

/** "Bahari Ltd" stands whole in "Mrisho v Bahari". */
export function standsIn(name: string | undefined, text: string): boolean {
  const [sought, words] = [tellingWords(name), tellingWords(text)].map((some) => ` ${some.join(' ')} `);
  return sought !== undefined && sought.trim() !== '' && words?.includes(sought) === true;
}

/** Every telling word of the shorter name is in the longer, in any order: "Bahari Ltd" and "Bahari Traders". */
function isSimilarName(one: string | undefined, other: string): boolean {
  const [fewer = [], more = []] = [tellingWords(one), tellingWords(other)].sort(
    (first, second) => first.length - second.length,
  );
  return fewer.length > 0 && fewer.every((word) => more.some((candidate) => isNearlySame(word, candidate)));
}

const isSame = (one: string, other: string) => one !== '' && one === other;

interface Likeness {
  strength: string;
  reason: keyof typeof CONFLICT_REASONS;
}

/** The strongest first. */
function likenesses({ name, phone, tin }: Screened, candidate: Candidate) {
  const sameName = isSame(plainWords(name), plainWords(candidate.name));
  const all: (Likeness | false)[] = [
    sameName && { strength: 'exact', reason: 'Same name' },
    isSame(digitsOf(tin), digitsOf(candidate.tin)) && { strength: 'tin', reason: 'Same TIN' },
    isSame(normalizePhone(phone), normalizePhone(candidate.phone)) && { strength: 'phone', reason: 'Same phone' },
    !sameName && isSimilarName(name, candidate.name) && { strength: 'fuzzy', reason: 'Names are alike' },
  ];
  return all.filter((likeness) => likeness !== false);
}

/** No reason names a case, since whoever screens may stand behind its ethical wall. */
export function findConflicts(screened: Screened, candidates: readonly Candidate[]) {
  const blocking: ConflictMatch[] = [];
  const others: ConflictMatch[] = [];
  for (const candidate of candidates) {
    const found = likenesses(screened, candidate);
    const strength = found[0]?.strength;
    if (!strength) continue;
    const reasons = found.map(({ reason }) => reason);
    if (candidate.opposes) reasons.push('Opposes a client of the firm');
    if (candidate.source) {
      reasons.push(candidate.source);
      const known = [...blocking, ...others].find(
        ({ displayName }) => plainWords(displayName) === plainWords(candidate.name),
      );
      if (known) {
        known.reasons = [...new Set([...(known.reasons ?? []), ...reasons])];
        continue;
      }
    }
    const match = { displayName: candidate.name, type: candidate.type, strength, reasons };
    (candidate.opposes && strength !== 'fuzzy' ? blocking : others).push(match);
  }
  const matches = [...blocking, ...others];
  if (blocking.length > 0) return { result: 'blocked', matches };
  return { result: matches.length > 0 ? 'potential' : 'clear', matches };
}
