/*
 * Lists what a conflict check matched, one row for each match, with its kind, the reasons and a
 * badge for its strength. Wording and tones come from the two vocabularies, and fallbacks keep a
 * row readable when the match lacks a name, type or strength.
 */
import { CONFLICT_REASONS, type ConflictCheck, type ConflictMatch } from '#contract/attorneys/firm.ts';
import { capitalise } from '#contract/wording.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { Badge } from '#ui/display/badge.tsx';
import { Item, ShortList } from '#ui/display/item-list.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { humanLabel, shownName } from '../labels/human-label.ts';

const types = vocabulary({ client: ['Client', 'Mteja'], party: ['Party', 'Mhusika'], matter: ['Case', 'Shauri'] });

const strengths = vocabulary({
  exact: ['Exact match', 'Inalingana kabisa', 'danger'],
  high: ['High', 'Juu', 'warning'],
  medium: ['Medium', 'Wastani', 'warning'],
  low: ['Low', 'Chini'],
  fuzzy: ['Similar name', 'Jina linalofanana', 'warning'],
  phone: ['Phone match', 'Simu inalingana', 'danger'],
  tin: ['TIN match', 'TIN inalingana', 'danger'],
});

/**
 * The wider type lets a reason that is not in the map be looked up; it gives undefined, which the
 * next function handles.
 */
const swahiliReasons: Partial<Record<string, string>> = CONFLICT_REASONS;

/**
 * A reason without Swahili wording shows the same name in both languages.
 */
const reasonText = (reason: string) => lang(shownName(reason), swahiliReasons[reason] ?? shownName(reason));

function MatchRow({ match: { displayName, name, type, strength, reasons = [] } }: { match: ConflictMatch }) {
  const kind = type ? types.label(type) : lang('Match', 'Linganisho');
  const look = strength ? strengths.look(strength) : undefined;
  return (
    <Item
      title={humanLabel(displayName || name) || kind}
      detail={dotted(kind, reasons.map(reasonText).join(', '))}
      trailing={look && <Badge tone={look.tone}>{capitalise(look.label)}</Badge>}
    />
  );
}

export function ConflictMatches({ check: { matches = [] } }: { check: ConflictCheck }) {
  // The limit is the full length of the list, so it holds no match back from whoever decides on
  // the check.
  return (
    <ShortList
      most={matches.length}
      empty={lang('No matches — clear to proceed.', 'Hakuna kinacholingana — unaweza kuendelea.')}
    >
      {matches.map((match, index) => (
        <MatchRow key={index} match={match} />
      ))}
    </ShortList>
  );
}
