/*
 * Builds what one target is sent: its link, its words and the ids of its media. creativeFor takes
 * the link from linkFor and then branches by platform: Google gets lists of words, Meta its page,
 * layout and story, and the rest one headline, one text and their media. Except for a Meta
 * carousel, media come from what slotFill gives each placement, not straight from the draft's
 * choice. Nothing here changes the draft.
 */
import type { CreativeInput } from '#contract/ads-manager/creation.ts';
import type { LoadedDraft } from './draft.ts';
import { linkFor } from './links.ts';
import { slotFill, slotsOn } from './slots.ts';
import { distinct, isCarousel, type Target } from './targets.ts';
import { filled, GOOGLE_LIMITS, wordsOf } from './words.ts';

/**
 * An empty slot keeps its place as undefined, so that metaParts can read feed and story by
 * position; present drops the gaps afterwards.
 */
function slotMedia(draft: LoadedDraft, platform: string): (string | undefined)[] {
  return slotsOn(draft, platform).map((slot) => slotFill(draft, slot).media?.mediaId);
}

const present = (ids: (string | undefined)[]) => distinct(ids.filter((id) => id !== undefined));

function googleCreative(draft: LoadedDraft, channel = 'search'): CreativeInput {
  const words = wordsOf(draft, 'google');
  const isSearch = channel === 'search';
  const headlines = filled(words.headlines).slice(0, isSearch ? GOOGLE_LIMITS.headlines : GOOGLE_LIMITS.offSearch);
  const descriptions = filled(words.descriptions);
  return {
    headline: headlines.slice(0, 3).join(' | ') || draft.headline,
    primaryText: descriptions[0] ?? draft.primary,
    headlines,
    descriptions,
    mediaIds: isSearch ? [] : present(slotMedia(draft, 'google')),
    enhancements: draft.gAuto,
    ...(!isSearch && {
      longHeadline: words.longHeadline || headlines[0],
      businessName: words.businessName || draft.companyName,
    }),
  };
}

function metaParts(draft: LoadedDraft): CreativeInput {
  const identity = { callToAction: draft.cta, pageId: draft.pageId, igId: draft.igId, enhancements: draft.metaAi };
  if (isCarousel(draft)) return { ...identity, layout: 'carousel', mediaIds: draft.mediaIds, cards: draft.cards };
  const [feed, story] = slotMedia(draft, 'meta');
  // If one picture fills both placements, as when the main one is cropped for Stories, story
  // equals feed and no separate story is sent.
  return { ...identity, layout: 'single', mediaIds: present([feed]), storyMediaId: story === feed ? undefined : story };
}

/** The ad as it is previewed, checked and sent. */
export function creativeFor(draft: LoadedDraft, { platform, channel }: Omit<Target, 'account'>): CreativeInput {
  const destinationUrl = linkFor(draft, platform);
  if (platform === 'google') return { destinationUrl, ...googleCreative(draft, channel) };
  const { headline, primary } = wordsOf(draft, platform);
  const media = platform === 'meta' ? metaParts(draft) : { mediaIds: present(slotMedia(draft, platform)) };
  return { destinationUrl, headline: headline.trim(), primaryText: primary.trim(), ...media };
}
