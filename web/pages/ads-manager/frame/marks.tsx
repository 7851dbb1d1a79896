/*
 * Holds the small marks that identify platforms, statuses and unusable accounts across the ads
 * pages. Status words and their colours come from one table, so a status reads the same wherever
 * `StatusBadge` or `statuses` is used.
 */
import { type AdAccount, canAdvertise, platformLabel } from '#contract/ads-manager/account.ts';
import { lang } from '#core/language.ts';
import { Badge } from '#ui/display/badge.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import './marks.css';

/**
 * A platform needs an entry here to get a mark; without one `PlatformMark` draws nothing.
 */
const GLYPHS: Partial<Record<string, string>> = { meta: 'f', google: 'G', x: 'X', linkedin: 'in' };

/**
 * A missing platform counts as Meta. The mark is hidden from screen readers, so the platform's
 * name has to stand in text nearby where it matters.
 */
export function PlatformMark({ platform = 'meta' }: { platform?: string | undefined }) {
  const glyph = GLYPHS[platform];
  return glyph ? (
    <span
      class={`platform-mark platform-mark-${platform}`}
      data-glyph={glyph}
      title={platformLabel(platform)}
      aria-hidden="true"
    />
  ) : null;
}

/**
 * Each entry holds the English word, the Swahili word and, except for a draft, a tone. `active`
 * and `running` are two keys for one wording, so change them together.
 */
export const statuses = vocabulary({
  active: ['Running', 'Inaendelea', 'success'],
  running: ['Running', 'Inaendelea', 'success'],
  paused: ['Paused', 'Imesitishwa', 'warning'],
  draft: ['Draft', 'Rasimu'],
  scheduled: ['Scheduled', 'Imepangwa', 'info'],
  pending: ['Pending', 'Inasubiri', 'warning'],
  verified: ['Verified', 'Imethibitishwa', 'success'],
  connected: ['Connected', 'Imeunganishwa', 'success'],
  expired: ['Expired', 'Imeisha muda', 'warning'],
  revoked: ['Revoked', 'Imebatilishwa', 'danger'],
  error: ['Error', 'Hitilafu', 'danger'],
  action: ['Action needed', 'Hatua inahitajika', 'danger'],
});

export function StatusBadge({ status }: { status: string | undefined }) {
  const { label, tone } = statuses.look(status);
  return <Badge tone={tone}>{label}</Badge>;
}

/** Why an account cannot run ads; empty for one that can. */
export function accountNote(account: AdAccount): string {
  // Comes first, so a leftover `statusNote` on an account that can advertise is ignored. Any note
  // not named below, or none, gets the general line.
  if (canAdvertise(account)) return '';
  if (account.statusNote === 'manager') {
    return lang(
      'Manager account: cannot run ads. Use a client account under it.',
      'Akaunti ya meneja: haiwezi kutangaza. Tumia akaunti ya mteja iliyo chini yake.',
    );
  }
  return account.statusNote === 'not_enabled'
    ? lang(
        'Not enabled by Google yet: finish setup and billing in Google Ads.',
        'Google bado haijaiwezesha: kamilisha usanidi na malipo kwenye Google Ads.',
      )
    : lang('Cannot run ads right now.', 'Haiwezi kutangaza kwa sasa.');
}
