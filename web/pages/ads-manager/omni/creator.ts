import { type AdAccount, PLATFORMS } from '#contract/ads-manager/account.ts';
import type { BudgetType } from '#contract/ads-manager/creation.ts';
import { type CreatorPayload, FORMAT_CATALOG, type Omni, type OmniBrief } from '#contract/ads-manager/omni.ts';
import { mapResult } from '#core/requests/request.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { adsData } from '../ads-data.ts';
import { worded } from '../frame/failures.ts';
import { idsOf, mediaLibrary } from '../media/media-library.ts';
import { chipsOf, type GeoChip, locationsOf } from './geo-chips.ts';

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

const formatKeys = (platform: string) => (FORMAT_CATALOG[platform] ?? []).map(({ key }) => key);

export function firstValues({ edited, brief = '' }: WizardOptions, usable: AdAccount[]): Creator {
  const accountIds = Object.fromEntries(
    usable.toReversed().map(({ platform, adAccountId }) => [platform, adAccountId]),
  );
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
  const platforms = PLATFORMS.filter((platform) => values.platforms.includes(platform));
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
    const reply = await worded(
      adsData.call('PATCH /ads-manager/omni/:omniId', { params: edited, body: briefOf(values) }),
    );
    return mapResult(reply, (): { omniId?: string } => ({}));
  }
  const { language, platforms, accountsByPlatform, formats, mediaIds, copyText } = creatorPayload(values);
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
