/*
 * Decides which picture or video fills each placement of an ad, and how the choice of media
 * changes. slotsOn lists a platform's placements with the shapes they accept, and slotFill finds
 * the media for one of them from the draft's picks, its chosen media and the sizes derived from
 * these. chooseMedia, addMedia and withoutForeignMedia answer with the fields to change; the first
 * two keep the cards in step with the media. The first chosen id is the main media, on which the
 * fallbacks rest.
 */
import { shapeOf } from '#contract/ads-manager/media-rules.ts';
import { type AdsMedia, isVideo, mediaWithIds, type Shape } from '#contract/ads-manager/media.ts';
import { lang } from '#core/language.ts';
import { isFor } from '../../frame/account-options.ts';
import type { DraftChange, LoadedDraft } from './draft.ts';
import { linkFor } from './links.ts';
import { accountsOf, distinct, isCarousel, isPooled, leadingNetwork, onlyPlatform, platformsOf } from './targets.ts';

/**
 * Applied by addMedia only; chooseMedia takes the list as it is given.
 */
const MOST_CHOSEN = 10;

export interface Slot {
  /**
   * Also the key in the draft's slot record, under which a pick for this placement is kept.
   */
  key: string;
  platform: string;
  label: string;
  /** The first is the one asked for. */
  accepts: [Shape, ...Shape[]];
  /**
   * The main media is not cropped to fill this slot; without a fitting one it stays missing.
   */
  strict?: boolean;
  required?: boolean;
  imageOnly?: boolean;
}

export interface SlotFill {
  media?: AdsMedia;
  /**
   * With crop the media is there but its shape is not among those accepted; with missing there is
   * no media.
   */
  state: 'ok' | 'crop' | 'missing';
}

/**
 * Search has no pictures. Display requires both shapes, app neither, and any other network only
 * the square.
 */
function googleSlots(network: string): Slot[] {
  if (network === 'search') return [];
  const shared = { platform: 'google', strict: true, imageOnly: true };
  return [
    {
      ...shared,
      key: 'google:landscape',
      label: lang('Google wide picture', 'Picha pana ya Google'),
      accepts: ['landscape'],
      required: network === 'display',
    },
    {
      ...shared,
      key: 'google:square',
      label: lang('Google square picture', 'Picha ya mraba ya Google'),
      accepts: ['square'],
      required: network !== 'app',
    },
  ];
}

export function slotsOn(draft: LoadedDraft, platform: string): Slot[] {
  if (platform === 'google') return googleSlots(leadingNetwork(draft));
  if (platform === 'x') {
    const label = lang('X post', 'Chapisho la X');
    return [
      {
        key: 'x:card',
        platform,
        label,
        accepts: ['landscape', 'square', 'wide'],
        strict: Boolean(linkFor(draft, platform)),
      },
    ];
  }
  // Every platform other than Google, X and Meta gets LinkedIn's slot.
  if (platform !== 'meta') {
    const label = lang('LinkedIn post', 'Chapisho la LinkedIn');
    return [{ key: 'linkedin:single', platform, label, accepts: ['landscape', 'square'], imageOnly: true }];
  }
  // The pictures of a carousel belong to its cards, so it has no placements to fill.
  if (isCarousel(draft)) return [];
  const feed = lang('Facebook & Instagram feed', 'Mlisho wa Facebook na Instagram');
  // The feed must stay first and the story second: metaParts in creative.ts reads them by
  // position.
  return [
    { key: 'meta:feed', platform, label: feed, accepts: ['square', 'portrait'], required: true },
    { key: 'meta:story', platform, label: lang('Stories & Reels', 'Stories na Reels'), accepts: ['vertical'] },
  ];
}

export const slotsOf = (draft: LoadedDraft) => platformsOf(draft).flatMap((platform) => slotsOn(draft, platform));

export const mainMedia = ({ library, mediaIds }: LoadedDraft) => mediaWithIds(library, mediaIds.slice(0, 1))[0];

function assetPool({ library, mediaIds, storyMediaId, slot }: LoadedDraft): AdsMedia[] {
  // Other sizes of the chosen media, found by the id they were derived from, so a square cut of a
  // chosen wide picture can fill a square slot without being chosen itself.
  const sizes = library.filter(({ derivedFrom = '' }) => mediaIds.includes(derivedFrom)).map(({ mediaId }) => mediaId);
  const picked = Object.values(slot).filter((id) => id !== undefined);
  return mediaWithIds(library, distinct([...mediaIds, storyMediaId, ...picked, ...sizes]));
}

export function slotFill(draft: LoadedDraft, slot: Slot): SlotFill {
  const suits = (media: AdsMedia) => !(slot.imageOnly && isVideo(media));
  const fits = (media: AdsMedia) => slot.accepts.some((shape) => shape === shapeOf(media));
  const picked = draft.library.find(({ mediaId }) => mediaId === draft.slot[slot.key]);
  // A pick made by hand wins even in the wrong shape, and even where the slot is strict. Only a
  // video in a slot for pictures is passed over.
  if (picked && suits(picked)) return { media: picked, state: fits(picked) ? 'ok' : 'crop' };

  const main = mainMedia(draft);
  const fitting = assetPool(draft).filter((media) => suits(media) && fits(media));
  // Media of the main one's kind comes first: beside a main video, a vertical video is taken for
  // Stories before a vertical picture. The other kind is used only when there is no such match.
  const best = fitting.find((media) => main && isVideo(media) === isVideo(main)) ?? fitting[0];
  if (best) return { media: best, state: 'ok' };
  return main && suits(main) && !slot.strict ? { media: main, state: 'crop' } : { state: 'missing' };
}

/** A carousel has a card for each picture; Google and a pool take each placement's shape from those chosen. */
export function takesSeveral(draft: LoadedDraft): boolean {
  return isCarousel(draft) || isPooled(draft) || onlyPlatform(draft) === 'google';
}

/** The cards follow the choice. Another main picture ends what was picked for the placements of the former one. */
export function chooseMedia(draft: LoadedDraft, mediaIds: string[]): DraftChange {
  const cards = mediaIds.map(
    (mediaId) => draft.cards.find((card) => card.mediaId === mediaId) ?? { mediaId, headline: '', url: '' },
  );
  // Cards are matched by id, so their typed headline and link survive a new order. Moving another
  // picture to the front counts as a new main one and clears the picks.
  return { mediaIds, cards, ...(mediaIds[0] !== draft.mediaIds[0] && { slot: {}, storyMediaId: '' }) };
}

export function addMedia(draft: LoadedDraft, added: string[]): DraftChange {
  if (added.length === 0) return {};
  const all = distinct([...draft.mediaIds, ...added]);
  // With nine chosen and three more added, the first ten stay and two are dropped. Where only one
  // is taken, the last one added replaces the former choice.
  return chooseMedia(draft, takesSeveral(draft) ? all.slice(0, MOST_CHOSEN) : added.slice(-1));
}

/**
 * The media must suit the client of every account in the draft; with no accounts it may be used.
 */
export const mayUse = (draft: LoadedDraft, media: AdsMedia): boolean =>
  accountsOf(draft).every(({ clientId }) => isFor(clientId, media));

export function withoutForeignMedia(draft: LoadedDraft): DraftChange {
  // An id for which the library yields nothing passes, since every holds for an empty list.
  const isOwn = (id = '') => mediaWithIds(draft.library, [id]).every((media) => mayUse(draft, media));
  return {
    ...chooseMedia(draft, draft.mediaIds.filter(isOwn)),
    storyMediaId: isOwn(draft.storyMediaId) ? draft.storyMediaId : '',
    slot: Object.fromEntries(Object.entries(draft.slot).filter(([, id]) => isOwn(id))),
  };
}
