/*
 * Holds the text and audience being composed in one module-level signal that the compose parts
 * read and change. Edits go through changeDraft, and audienceOf turns the typed lines into the
 * list that requests carry.
 */
import { signal } from '@preact/signals';
import type { CampaignAudience } from '#contract/solvane/bulk.ts';
import { keepSignals } from '#core/drafts/keep-signals.ts';

/** The message in progress. It outlives the page, and only a successful submission empties it. */
export interface Draft extends Omit<CampaignAudience, 'phones'> {
  contactNames: Partial<Record<string, string>>;
  /** One number on each line. */
  phones: string;
  body: string;
  name: string;
}

export const EMPTY_DRAFT: Draft = {
  allContacts: false,
  groupIds: [],
  contactIds: [],
  contactNames: {},
  phones: '',
  body: '',
  name: '',
  numberMode: 'one',
};

export const draft = signal(EMPTY_DRAFT);
keepSignals('event-sms', { draft });

export function changeDraft(changes: Partial<Draft>): void {
  // A new object is what makes the signal notify its readers. The merge is shallow, so callers
  // pass whole new lists.
  draft.value = { ...draft.value, ...changes };
}

/**
 * Trims lines and drops blank ones, but neither checks numbers nor removes duplicates.
 */
export function audienceOf({ allContacts, groupIds, contactIds, phones, numberMode }: Draft): CampaignAudience {
  return {
    allContacts,
    groupIds,
    contactIds,
    numberMode,
    phones: phones
      .split('\n')
      .map((line) => line.trim())
      .filter(Boolean),
  };
}

export function isEmptyAudience({ allContacts, groupIds, contactIds, phones }: CampaignAudience): boolean {
  return !allContacts && groupIds.length + contactIds.length + phones.length === 0;
}
