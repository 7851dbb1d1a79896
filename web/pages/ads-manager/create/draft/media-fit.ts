/*
 * Checks the draft's media against each platform's rules and puts the first obstacle into words.
 * mediaError walks the funded targets; for each, targetError builds the same creative that is
 * sent, finds the spec for its format and asks mediaObstacle about the items. Checking the
 * creative and not the raw choice matters, because the slots may have swapped or left out a
 * picture.
 */
import { platformLabel } from '#contract/ads-manager/account.ts';
import {
  adFormat,
  blocks,
  checkMedia,
  type MediaSpec,
  mediaObstacle,
  needsMedia,
  specFor,
} from '#contract/ads-manager/media-rules.ts';
import { type AdsMedia, isVideo, mediaWithIds } from '#contract/ads-manager/media.ts';
import { lang } from '#core/language.ts';
import { problemText } from '../../media/fit-words.ts';
import { creativeFor } from './creative.ts';
import type { LoadedDraft } from './draft.ts';
import { mainMedia } from './slots.ts';
import { fundedTargets, leadingNetwork, platformsOf, type Target } from './targets.ts';

/** The rules that the ad meets on each of the draft's platforms. */
export function specsOf(draft: LoadedDraft): MediaSpec[] {
  // One network stands for all of Google's here, so Google adds at most one spec. A platform
  // without a spec adds none.
  const channel = leadingNetwork(draft);
  return platformsOf(draft).flatMap((platform) => {
    const format = adFormat(platform, { ...creativeFor(draft, { platform, channel }), channel });
    return specFor(draft.specs, platform, format) ?? [];
  });
}

/**
 * A problem that blocks comes before a warning, whatever the order of the specs; undefined means
 * that nothing was found.
 */
export function worstFit(specs: readonly MediaSpec[], media: AdsMedia) {
  const found = specs.flatMap((spec) => checkMedia(spec, media).map((problem) => ({ problem, spec })));
  return found.find(({ problem }) => blocks(problem)) ?? found[0];
}

function obstacleText(spec: MediaSpec, items: AdsMedia[]): string | undefined {
  const obstacle = mediaObstacle(spec, items);
  const platform = platformLabel(spec.platform);
  if (!obstacle) return undefined;
  if (obstacle.kind === 'too_many') {
    return `${platform}: ${lang('That is the most this ad can hold', 'Tangazo hili halibebi zaidi')}`;
  }
  if (obstacle.kind === 'shape_needed') {
    return lang(
      `${platform} needs a ${obstacle.label} picture too`,
      `${platform} inahitaji picha ya ${obstacle.label} pia`,
    );
  }
  return `${platform}: ${lang('item', 'kipengele')} ${obstacle.position} — ${problemText(obstacle.problem)}`;
}

function storyError(draft: LoadedDraft, main: AdsMedia, story: AdsMedia): string | undefined {
  // The kind is compared first and needs no spec; the shape and size checks below are skipped when
  // there is no story spec.
  if (isVideo(main) !== isVideo(story)) {
    return lang(
      'The Stories version must be the same kind (picture or video) as the main one',
      'Toleo la Stories lazima liwe la aina ile ile (picha au video) na lile kuu',
    );
  }
  const spec = specFor(draft.specs, 'meta', 'story');
  const problem = spec && checkMedia(spec, story).find(blocks);
  return problem && `${lang('Stories version', 'Toleo la Stories')} — ${problemText(problem)}`;
}

function targetError(draft: LoadedDraft, target: Target): string | undefined {
  const creative = creativeFor(draft, target);
  const format = adFormat(target.platform, { ...creative, channel: target.channel });
  const items = mediaWithIds(draft.library, creative.mediaIds ?? []);
  const [main] = items;
  const spec = specFor(draft.specs, target.platform, format);
  if (!main) {
    // No slot took a picture although one may have been chosen, such as a video for LinkedIn.
    // Checking that main media by itself gives the real reason; the general text is used when it
    // shows no obstacle, or when nothing was chosen and the format needs media.
    const leftOut = spec && mainMedia(draft);
    const code = target.platform === 'google' ? 'wide_square' : 'none';
    const text = `${platformLabel(target.platform)}: ${problemText({ code, severity: 'error' })}`;
    return (
      (leftOut && obstacleText(spec, [leftOut])) ?? (leftOut || needsMedia(target.platform, format) ? text : undefined)
    );
  }
  const [story] = mediaWithIds(draft.library, [creative.storyMediaId ?? '']);
  return (spec && obstacleText(spec, items)) ?? (story && storyError(draft, main, story));
}

/** The first problem that keeps the ad's media from being sent. A warning never does. */
export function mediaError(draft: LoadedDraft): string | undefined {
  return fundedTargets(draft)
    .map((target) => targetError(draft, target))
    .find(Boolean);
}
