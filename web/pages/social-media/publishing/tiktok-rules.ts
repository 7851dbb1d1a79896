import type { TikTokCreator, TikTokPost } from '#contract/social-media/post.ts';
import { lang } from '#core/language.ts';
import { tooManyTikTokPosts } from '../posts/failure-reason.ts';
import { missingMedia } from '../posts/post-rules.ts';

export const ONLY_ME = 'SELF_ONLY';

/** Nothing is chosen for the poster. */
export const NO_CHOICES = {
  privacy: '',
  comment: false,
  duet: false,
  stitch: false,
  commercial: false,
  organic: false,
  branded: false,
};

export type TikTokChoices = typeof NO_CHOICES;

/** Branded content is never private: the later of the two choices undoes the earlier. */
export function withChoice(before: TikTokChoices, change: Partial<TikTokChoices>): TikTokChoices {
  const next = { ...before, ...change };
  if (!next.commercial) return { ...next, organic: false, branded: false };
  if (!next.branded || next.privacy !== ONLY_ME) return next;
  return change.branded ? { ...next, privacy: '' } : { ...next, branded: false };
}

function disclosureHint({ commercial, organic, branded }: TikTokChoices): string {
  if (!commercial || organic || branded) return '';
  return lang(
    'You need to indicate if your content promotes yourself, a third party, or both.',
    'Eleza kama maudhui yako yanakutangaza wewe, mtu mwingine, au wote wawili.',
  );
}

export interface TikTokVideo {
  /** Undefined while it is being measured, and null when it could not be. */
  seconds: number | null | undefined;
}

/** What is still to be chosen. No later screen asks for it, so a draft needs it too. */
export function choicesProblem({ privacyLevels }: TikTokCreator, choices: TikTokChoices): string {
  // A level chosen for another account may not be offered to this one.
  if (!privacyLevels.includes(choices.privacy))
    return lang('Choose who can view this TikTok video.', 'Chagua nani anaweza kuona video hii ya TikTok.');
  return disclosureHint(choices);
}

/** Why nothing may go to TikTok yet; empty when it may. */
export function tikTokGate(
  creator: TikTokCreator | undefined,
  choices: TikTokChoices,
  video: TikTokVideo | undefined,
): string {
  if (!creator) return lang('Loading TikTok account settings…', 'Inapakia mipangilio ya akaunti ya TikTok…');
  if (!creator.canPost) return creator.blockReason || tooManyTikTokPosts();
  const unchosen = choicesProblem(creator, choices);
  if (unchosen) return unchosen;
  if (!video) return missingMedia('tiktok', []);
  const most = creator.maxVideoSeconds;
  if (!most || video.seconds === null) return '';
  if (video.seconds === undefined)
    return lang(
      "Checking the video length against TikTok's limit…",
      'Inakagua urefu wa video dhidi ya kikomo cha TikTok…',
    );
  if (video.seconds <= most) return '';
  return lang(
    `This video is longer than TikTok allows for this account (${most} seconds).`,
    `Video hii ni ndefu kuliko TikTok inavyoruhusu kwa akaunti hii (sekunde ${most}).`,
  );
}

export function tikTokPostOf(creator: TikTokCreator | undefined, choices: TikTokChoices): TikTokPost | undefined {
  if (!creator?.privacyLevels.includes(choices.privacy)) return undefined;
  return {
    privacyLevel: choices.privacy,
    disableComment: !choices.comment || !!creator.commentDisabled,
    disableDuet: !choices.duet || !!creator.duetDisabled,
    disableStitch: !choices.stitch || !!creator.stitchDisabled,
    brandOrganic: choices.organic,
    brandContent: choices.branded,
  };
}
