/*
 * Holds the state shared by the Google list, its screen and the analysis card. Contacts and
 * analysis are kept apart and joined by contact id on reading, so either can be replaced without
 * touching the other.
 */
import { computed, signal } from '@preact/signals';
import { GOOGLE_SOURCE } from '#contract/crm/google-people.ts';
import type { BookAnalysis, Verdict } from '#contract/crm/group-requests.ts';
import type { ListedContact } from '#contract/crm/people-requests.ts';
import { follow } from '#core/requests/changes.ts';
import { mapResult } from '#core/requests/request.ts';
import { createResource } from '#core/requests/resource.ts';
import { crmData } from '#features/crm-data.ts';
import type { Status } from '#features/status-line.tsx';
import { readContact } from '../records.ts';

export const googleContacts = follow(
  createResource(async () =>
    mapResult(await crmData.rows('GET /crm/contacts', 'contacts?', { query: { source: GOOGLE_SOURCE } }), (rows) =>
      rows.map(readContact),
    ),
  ),
  '/crm/contacts',
);

export const status = signal<Status>();

/** The last analysis. It outlives reloads of the list. */
export const analysis = signal<BookAnalysis>();

/**
 * Rebuilt only when the analysis changes. Of two verdicts with the same id the later one wins, and
 * without an analysis the map is empty.
 */
const verdicts = computed(
  () => new Map(analysis.value?.results?.map((verdict) => [verdict.contactId ?? verdict.id, verdict])),
);

/**
 * The empty object lets callers destructure a missing verdict.
 */
export const verdictOn = ({ contactId }: ListedContact): Verdict => verdicts.value.get(contactId) ?? {};

/**
 * Stored tags come first and repeats are dropped: stored vip, church with suggested vip, supplier
 * gives vip, church, supplier. Case counts, so "VIP" and "vip" stay separate.
 */
export const tagsOf = (contact: ListedContact) => [
  ...new Set([...(contact.tags ?? []), ...(verdictOn(contact).suggestedTags ?? [])]),
];

/** The list's filters, which the tiles of the summary set too. */
export const chosen = { quality: signal(''), category: signal(''), tag: signal(''), special: signal('') };
