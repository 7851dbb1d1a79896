/*
 * Turns the clashes found while syncing into a single warning toast. Clashes in fields that the
 * page fills in by itself are dropped, each of the others becomes a sentence in the member's
 * language, and equal sentences are told once. The toast waits until the page is shown, then names
 * the first few and counts the rest.
 */
import { firstText } from '#contract/fields.ts';
import type { Clash } from '#contract/joining.ts';
import { lang } from '#core/language.ts';
import { formatQuantity } from '#core/money.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { untilShown } from '#core/time/polling.ts';
import { WORDS } from '#ui/common-words.ts';
import { toast } from '#ui/feedback/toast.tsx';

const MOST_NAMED = 3;
const READING_MS = 20_000;

/** Links and times that no person types. */
const KEPT_BY_THE_PAGE = /^selected|(Ids?|At|ReferenceNumber)$/;

/**
 * Gives a dash for null, undefined or empty text, and undefined for what has no short wording,
 * such as a list, an object or a boolean. On undefined, `sentence` falls back to wording that
 * names neither value.
 */
function shown(value: unknown): string | undefined {
  if (typeof value === 'number') return formatQuantity(value);
  if (typeof value !== 'string') return value == null ? '—' : undefined;
  return /^\d{4}-\d\d-\d\d$/.test(value) ? formatCalendarDate(value) : value || '—';
}

const nameOf = (record: unknown) => firstText(record, ['name', 'action', 'description', 'buyer']) ?? WORDS.settings();

function sentence({ record, field, own, theirs, hasReplaced }: Clash): string {
  const name = nameOf(record);
  if (!field) {
    return lang(
      `“${name}” was deleted for good by a colleague, so your change to it is gone.`,
      `“${name}” imefutwa kabisa na mwenzako, hivyo badiliko lako halipo tena.`,
    );
  }
  const [mine, standing] = [shown(own), shown(theirs)];
  if (hasReplaced) {
    return mine && standing
      ? lang(
          `“${name}”: a colleague had changed this to ${standing}. Your ${mine} has replaced it.`,
          `“${name}”: mwenzako alikuwa amebadilisha kuwa ${standing}. Sasa ni ${mine} uliyoweka wewe.`,
        )
      : lang(
          `“${name}”: your change has replaced a colleague's.`,
          `“${name}”: badiliko lako limechukua nafasi ya la mwenzako.`,
        );
  }
  return mine && standing
    ? lang(
        `“${name}”: a colleague has changed this to ${standing}. Your ${mine} was not kept.`,
        `“${name}”: mwenzako amebadilisha kuwa ${standing}. ${mine} uliyoweka haikuhifadhiwa.`,
      )
    : lang(`“${name}”: a colleague's later change was kept.`, `“${name}”: badiliko la baadaye la mwenzako limebaki.`);
}

/** Tells which of two people's changes of the same gave way, and to what. */
export async function reportClashes(clashes: Clash[]): Promise<void> {
  // A clash without a field is a deletion. It does not match the pattern, so it is still told,
  // while one in `accountingInvoiceId` is dropped for its ending.
  const sentences = new Set(clashes.filter(({ field }) => !KEPT_BY_THE_PAGE.test(field)).map(sentence));
  if (sentences.size === 0) return;
  // With 5 sentences this is 2, so three are spelled out and "And 2 more." follows. With three or
  // fewer it is zero or less, and nothing is added.
  const more = sentences.size - MOST_NAMED;
  const rest = more > 0 ? [lang(`And ${more} more.`, `Na nyingine ${more}.`)] : [];
  // A phone may find its network again in a pocket.
  await untilShown();
  toast([...[...sentences].slice(0, MOST_NAMED), ...rest].join(' '), 'warning', { duration: READING_MS });
}
