/*
 * Builds omnichannel drafts and answers questions about stored ones. Drafting turns one brief into
 * a channel per platform, a slot per format and a list of copy variants. Budgets are not stored
 * per channel but worked out from the record on each call, so they follow later edits to the
 * total. Approval and the detail view use the same budget function and so agree on which channels
 * take part.
 */
import * as v from 'valibot';
import { canAdvertise } from '#contract/ads-manager/account.ts';
import type { CopyVariant } from '#contract/ads-manager/ai-requests.ts';
import { budgetType, geoSpecInput } from '#contract/ads-manager/creation.ts';
import { FIT_WORDS } from '#contract/ads-manager/fit-words.ts';
import { blocks, checkMedia, shapeOf, specFor } from '#contract/ads-manager/media-rules.ts';
import type { AdsMedia } from '#contract/ads-manager/media.ts';
import {
  type AdFormatOption,
  FORMAT_CATALOG,
  type FormatSlot,
  type OmniBrief,
  type OmniChannel,
  type OmniChoices,
} from '#contract/ads-manager/omni.ts';
import { inBoth } from '#contract/both-languages.ts';
import { amount, requiredLongText, requiredName, shortText } from '#contract/field-shapes.ts';
import { AI_ACTOR, logActivity } from '../activity-log.ts';
import { copyPrompt } from '../ai/ads-model.ts';
import { writeCopy } from '../ai/copy-rules.ts';
import { splitEqually } from '../creation/budget-split.ts';
import { adsMedia } from '../media/media-library.ts';
import { MEDIA_SPECS, SHAPE_RULES } from '../media/media-specs.ts';
import { accounts, adsCollection, type Owned } from '../records.ts';
import { type AdsContext, chosenClientId, getInScope, inScope } from '../scope.ts';

export const omniBrief = v.object({
  name: requiredName(),
  brief: requiredLongText,
  objective: shortText,
  budgetTzs: amount,
  budgetType,
  geoLocations: v.array(shortText),
  geoSpec: geoSpecInput,
});

export interface Channel {
  platform: string;
  /**
   * Without an account the channel stays in the draft but gets no share of the budget.
   */
  adAccountId?: string | undefined;
  /** Made on the first approval. */
  campaignId?: string | undefined;
  /**
   * 'skipped' is not a stored status: describeChannel derives it whenever channelBudget gives a
   * reason instead of an amount.
   */
  status: 'draft' | 'approved' | 'failed';
  reason?: string | undefined;
}

/**
 * Slots of all platforms lie in one flat list, and the catalogue is keyed by platform first, so
 * each slot must carry its platform.
 */
export type StoredSlot = FormatSlot & { platform: string };

export interface OmniRecord extends OmniBrief, Owned {
  omniId: string;
  status: string;
  platforms: string[];
  channels: Channel[];
  formatSlots: StoredSlot[];
  copy: CopyVariant[];
}

export const omnis = adsCollection<OmniRecord, 'omniId'>('omnichannel campaign', 'omniId');

/**
 * Gives undefined for a platform or key that the catalogue does not have; judgeSlot accepts that.
 */
export const formatOf = ({ platform, slotKey }: StoredSlot) =>
  FORMAT_CATALOG[platform]?.find(({ key }) => key === slotKey);

/** `review` still runs, cropped or blurry; `missing` is left out of the campaign. */
export function judgeSlot(platform: string, option: AdFormatOption | undefined, media: AdsMedia | undefined) {
  // An unknown option is judged as 'search'. The missing-spec check must come before the media
  // check, or a slot without media rules would be reported as needing a picture.
  const spec = specFor(MEDIA_SPECS, platform, option?.format ?? 'search');
  if (!spec) return { status: 'ok', note: undefined };
  if (!media) return { status: 'missing', note: inBoth(['Needs a picture', 'Inahitaji picha']) };
  const problems = checkMedia(spec, media);
  // A blocking problem is reported ahead of milder ones: if the first only warns and the second
  // blocks, the slot is 'missing' with the second one's words.
  const worst = problems.find(blocks) ?? problems[0];
  if (worst) {
    const [english, swahili] = FIT_WORDS[worst.code];
    return {
      status: blocks(worst) ? 'missing' : 'review',
      note: inBoth([`Check the media: ${english.toLowerCase()}`, `Kagua picha au video: ${swahili.toLowerCase()}`]),
    };
  }
  // Google slots need their exact shape even when checkMedia finds no problem: a square picture in
  // a landscape slot counts as missing.
  const isOtherShape = platform === 'google' && shapeOf(media) !== option?.shape;
  return isOtherShape
    ? { status: 'missing', note: inBoth(['Needs a picture of this shape', 'Inahitaji picha ya umbo hili']) }
    : { status: 'ok', note: undefined };
}

function draftSlot(platform: string, option: AdFormatOption, chosen: AdsMedia[]): StoredSlot {
  // An option without a shape is text only, so it is given no media at all.
  const shape = option.shape && SHAPE_RULES[option.shape];
  const usable = shape ? chosen.filter((media) => judgeSlot(platform, option, media).status !== 'missing') : [];
  // Prefers the slot's own shape and otherwise takes the first usable item. A portrait slot
  // offered a square and a portrait picture takes the portrait, whatever their order.
  const media = usable.find((item) => shapeOf(item) === option.shape) ?? usable[0];
  return {
    platform,
    slotKey: option.key,
    placement: option.label,
    requirement: shape ? `${shape.label} · ${shape.recW}×${shape.recH}` : inBoth(['Text only', 'Maandishi pekee']),
    mediaId: media?.mediaId,
    ...judgeSlot(platform, option, media),
  };
}

export function draftOmni(
  context: AdsContext,
  input: OmniBrief & Partial<OmniChoices> & { language: string },
): OmniRecord {
  // The names taken out here only steer the drafting and are not stored as they came. `rest` may
  // still hold the requested platforms, which the insert replaces with the list free of
  // duplicates.
  const { accountsByPlatform = {}, formats, mediaIds = [], copyText, language, ...rest } = input;
  const usable = inScope(context, accounts.list(context)).filter(canAdvertise);
  // Accounts on meta, meta and x give ['meta', 'x']: the Set drops repeats and keeps the first
  // order.
  const platforms = [...new Set(input.platforms ?? usable.map(({ platform }) => platform))];
  const chosen = mediaIds.map((id) => getInScope(context, adsMedia, id));
  const written = writeCopy(copyPrompt(context, { brief: input.brief, language }));

  const channels = platforms.map((platform): Channel => {
    const picked = accountsByPlatform[platform];
    const account = picked ? getInScope(context, accounts, picked) : usable.find((each) => each.platform === platform);
    // An account picked from a different platform is not used; the channel then has none, and
    // channelBudget reports that.
    return { platform, adAccountId: account?.platform === platform ? account.adAccountId : undefined, status: 'draft' };
  });
  const formatSlots = platforms.flatMap((platform) =>
    (FORMAT_CATALOG[platform] ?? [])
      .filter(({ key }) => !formats || formats.includes(key))
      .map((option) => draftSlot(platform, option, chosen)),
  );
  // The caller's own text goes first because slotWords takes its defaults from the first variant.
  // It borrows the headline of the first written one.
  const copy = copyText ? [{ headline: written[0]?.headline, primaryText: copyText }, ...written] : written;
  logActivity(context, 'Omnichannel drafts created', input, AI_ACTOR);
  return omnis.insert(context, {
    ...rest,
    clientId: chosenClientId(context),
    status: 'draft',
    platforms,
    channels,
    formatSlots,
    copy,
  });
}

export const slotsOn = ({ formatSlots }: OmniRecord, platform: string) =>
  formatSlots.filter((slot) => slot.platform === platform);

/**
 * A slot's own words win, then the first variant's. `??` falls through only on null or undefined,
 * so a headline deliberately left empty on a slot stays empty.
 */
export function slotWords({ copy: [first] }: OmniRecord, slot: FormatSlot) {
  return {
    headline: slot.headline ?? first?.headline ?? '',
    primaryText: slot.primaryText ?? first?.primaryText ?? '',
  };
}

/** A channel's shillings, or the reason why it takes no part. */
export function channelBudget(omni: OmniRecord, { platform, adAccountId }: Channel): number | string {
  if (!adAccountId) return inBoth(['No connected account', 'Hakuna akaunti iliyounganishwa']);
  if (slotsOn(omni, platform).length === 0) return inBoth(['No format was chosen', 'Hakuna muundo uliochaguliwa']);
  // The total is split only among channels with an account and at least one slot. With three
  // platforms, one of them lacking an account, the budget is shared by two.
  const taking = omni.channels.filter((channel) => channel.adAccountId && slotsOn(omni, channel.platform).length > 0);
  const { shares } = splitEqually(
    omni.budgetTzs,
    taking.map((channel) => channel.platform),
  );
  return (
    shares.find((share) => share.platform === platform)?.amount ??
    inBoth(['The budget is below TSh 5,000 a day for it', 'Bajeti yake iko chini ya TSh 5,000 kwa siku'])
  );
}

export function describeChannel(omni: OmniRecord, channel: Channel): OmniChannel {
  const { platform, status, reason } = channel;
  const budget = channelBudget(omni, channel);
  const slots = slotsOn(omni, platform);
  // Variants have no ids of their own, so their positions serve: three variants give '0', '1' and
  // '2'. Reordering omni.copy would change what an id points to.
  const copyVariantIds = omni.copy.map((_, index) => String(index));
  // A missing slot shows as missing whatever the channel's state; other slots show the channel's
  // status.
  const ads = slots.map(({ placement, mediaId, status: slotStatus }) => ({
    name: placement,
    status: slotStatus === 'missing' ? slotStatus : status,
    creative: { mediaIds: mediaId ? [mediaId] : [], copyVariantIds },
  }));
  const state = typeof budget === 'string' ? { status: 'skipped', reason: budget } : { status, reason };
  return { platform, ...state, slots, copy: omni.copy, adSets: [{ adSet: { name: omni.name, status }, ads }] };
}
