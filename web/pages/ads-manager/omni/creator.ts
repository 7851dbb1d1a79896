/*
 * Holds the rules of the campaign form: its starting values, how one choice changes the others,
 * and how the values become a request. The functions for picking media, an account or a platform
 * do not touch the values they get; they return only the changed part for the caller to merge.
 * Their common aim is to keep accounts, platforms and media with one client. A new campaign is
 * sent with all choices, an edited one with its brief part only.
 */
import { type AdAccount, PLATFORMS } from '#contract/ads-manager/account.ts';
import type { BudgetType } from '#contract/ads-manager/creation.ts';
import { type CreatorPayload, FORMAT_CATALOG, type Omni, type OmniBrief } from '#contract/ads-manager/omni.ts';
import { mapResult } from '#core/requests/request.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { adsData } from '../ads-data.ts';
import { besideAccount, isFor } from '../frame/account-options.ts';
import { worded } from '../frame/failures.ts';
import { toggled } from '../frame/tick-chips.tsx';
import { idsOf, mediaLibrary } from '../media/media-library.ts';
import { chipsOf, type GeoChip, locationsOf } from './geo-chips.ts';

/**
 * accountIds maps a platform to its account and may still hold a platform that is no longer
 * ticked, since unticking changes only `platforms`. creatorPayload leaves such entries out.
 */
export interface Creator {
  name: string;
  brief: string;
  copyText: string;
  objective: string;
  budgetTzs: number;
  budgetType: BudgetType;
  language: string;
  chips: GeoChip[];
  mediaIds: string[];
  platforms: string[];
  accountIds: Record<string, string>;
  formats: string[];
}

export interface WizardOptions {
  edited?: Omni;
  brief?: string;
}

/**
 * A platform that the catalogue does not list has no formats.
 */
const formatKeys = (platform: string) => (FORMAT_CATALOG[platform] ?? []).map(({ key }) => key);

/** On each platform this account, or the first one of the same client. */
function accountsBeside(usable: AdAccount[], chosenId: string | undefined): Record<string, string> {
  // Holds one account, or none when the id is undefined or not among the usable ones.
  const chosen = usable.filter(({ adAccountId }) => adAccountId === chosenId);
  // fromEntries keeps the last entry of a repeated key, hence the reversal. With A chosen on meta
  // and B also on meta, the order becomes B, A, and meta gets A. Among the others, the one listed
  // first wins its platform.
  return Object.fromEntries(
    [...chosen, ...besideAccount(usable, chosenId)]
      .toReversed()
      .map(({ platform, adAccountId }) => [platform, adAccountId]),
  );
}

/**
 * Also undefined while the library has no data yet.
 */
const mediaWith = (id: string | undefined) => mediaLibrary().data?.find(({ mediaId }) => mediaId === id);

/**
 * A picture not found in the library is judged as one without a client.
 */
const suiting = (mediaIds: string[], client: string | undefined) =>
  mediaIds.filter((id) => isFor(client, mediaWith(id) ?? {}));

/** Choosing a client's picture takes the campaign to that client's accounts. */
export function withMedia({ accountIds }: Creator, usable: AdAccount[], mediaIds: string[]): Partial<Creator> {
  // The last id in the list decides the owner. An empty list or an unknown picture has none, and
  // then only mediaIds changes.
  const owner = mediaWith(mediaIds.at(-1))?.clientId;
  const ofOwner = usable.filter(({ clientId }) => clientId === owner);
  // If an account of the owner is already selected, the accounts and platforms stay as the user
  // set them.
  const isTheirs = ofOwner.some(({ adAccountId }) => Object.values(accountIds).includes(adAccountId));
  if (!owner || isTheirs) return { mediaIds };
  const theirs = accountsBeside(usable, ofOwner[0]?.adAccountId);
  return {
    mediaIds: suiting(mediaIds, owner),
    accountIds: theirs,
    platforms: PLATFORMS.filter((platform) => theirs[platform]),
  };
}

/** Choosing another client's account takes the other platforms to that client, or leaves them out. */
export function withAccount(values: Creator, usable: AdAccount[], id: string): Partial<Creator> {
  const { accountIds, platforms, mediaIds } = values;
  // Looked up against the accounts selected so far. If one of them belongs to the same client,
  // only this platform's account is swapped, and platforms and media stay.
  const isSameClient = besideAccount(usable, id).some(({ adAccountId }) =>
    Object.values(accountIds).includes(adAccountId),
  );
  const { platform = '', clientId } = usable.find(({ adAccountId }) => adAccountId === id) ?? {};
  if (isSameClient) return { accountIds: { ...accountIds, [platform]: id } };
  // Platforms are only narrowed here: one that was not ticked stays out even if the new client has
  // an account there. Media of other clients go too.
  const ofClient = accountsBeside(usable, id);
  return {
    accountIds: ofClient,
    platforms: platforms.filter((each) => ofClient[each]),
    mediaIds: suiting(mediaIds, clientId),
  };
}

/** A platform on which only other clients have an account brings the first of those. */
export function withPlatform(values: Creator, usable: AdAccount[], platform: string): Partial<Creator> {
  const platforms = toggled(values.platforms, platform);
  const first = usable.find((account) => account.platform === platform);
  // Unticking, a platform without a usable account, and one that already has its account need no
  // change beyond the ticks.
  if (!first || !platforms.includes(platform) || values.accountIds[platform]) return { platforms };
  // The toggled list is passed in because, on a change of client, withAccount filters the
  // platforms it is given; the old list would lose the new tick.
  return withAccount({ ...values, platforms }, usable, first.adAccountId);
}

/**
 * Accounts start with those beside the first usable one, and the platforms follow from them. All
 * formats start ticked, even of platforms without an account, so a platform ticked later brings
 * its formats along. An edited campaign fills in its brief, budget and places, while media and
 * copy start empty.
 */
export function firstValues({ edited, brief = '' }: WizardOptions, usable: AdAccount[]): Creator {
  const accountIds = accountsBeside(usable, usable[0]?.adAccountId);
  return {
    name: edited?.name ?? '',
    brief: edited?.brief ?? brief,
    copyText: '',
    objective: edited?.objective ?? 'traffic',
    budgetTzs: edited?.budgetTzs ?? 20_000,
    budgetType: edited?.budgetType ?? 'daily',
    language: 'sw',
    chips: chipsOf(edited),
    mediaIds: [],
    platforms: PLATFORMS.filter((platform) => accountIds[platform]),
    accountIds,
    formats: PLATFORMS.flatMap(formatKeys),
  };
}

function briefOf({ name, brief, objective, budgetTzs, budgetType, chips }: Creator): OmniBrief {
  return { name: name.trim(), brief: brief.trim(), objective, budgetTzs, budgetType, ...locationsOf(chips) };
}

export function creatorPayload(values: Creator): CreatorPayload {
  // Filtering PLATFORMS gives a fixed order whatever the order of ticking; the first one left
  // becomes the main platform.
  const platforms = PLATFORMS.filter((platform) => values.platforms.includes(platform));
  // With nothing ticked the main platform is meta, though `platforms` stays empty. The account is
  // then meta's, if one is held, or 'pending'.
  const [platform = 'meta'] = platforms;
  const library = mediaLibrary().data;
  return {
    ...briefOf(values),
    platform,
    platforms,
    adAccountId: values.accountIds[platform] ?? 'pending',
    accountsByPlatform: Object.fromEntries(
      Object.entries(values.accountIds).filter(([each]) => values.platforms.includes(each)),
    ),
    formats: platforms.flatMap(formatKeys).filter((key) => values.formats.includes(key)),
    copyText: values.copyText.trim(),
    language: values.language,
    // A deleted picture is left out. While the library is not known, all are kept.
    mediaIds: library ? values.mediaIds.filter((id) => idsOf(library).includes(id)) : values.mediaIds,
  };
}

export async function saveCreator(values: Creator, edited: Omni | undefined) {
  if (edited) {
    // `edited` serves as params because it carries the omniId. Accounts, formats, media, copy and
    // language are not part of an edit.
    const reply = await worded(
      adsData.call('PATCH /ads-manager/omni/:omniId', { params: edited, body: briefOf(values) }),
    );
    // The answer is reduced to an empty object so that both branches share a shape; an edit
    // returns no omniId.
    return mapResult(reply, (): { omniId?: string } => ({}));
  }
  const { language, platforms, accountsByPlatform, formats, mediaIds, copyText } = creatorPayload(values);
  // Empty choices are left out of the body rather than sent as [] or ''. Spreading false adds
  // nothing.
  const choices = {
    ...(platforms.length > 0 && { platforms }),
    ...(Object.keys(accountsByPlatform).length > 0 && { accountsByPlatform }),
    ...(formats.length > 0 && { formats }),
    ...(mediaIds.length > 0 && { mediaIds }),
    ...(copyText && { copyText }),
  };
  return worded(
    adsData.call('POST /ads-manager/omni', {
      body: { userId: actingUserId(), language, ...briefOf(values), ...choices },
    }),
  );
}
