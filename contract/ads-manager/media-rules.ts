/*
 * Decides whether pictures and videos fit an ad's platform and format. `adFormat` turns an ad's
 * outline into a format, `specFor` finds the rules for it, and `checkMedia` tests one item against
 * them. `adProblems` gathers all findings for an existing ad, whereas `mediaObstacle` stops at the
 * first one that prevents sending. The functions keep no state; the specs and the library are
 * passed in.
 */
import { type AdsMedia, isVideo, type Shape, SHAPES } from './media.ts';

const MEGABYTE = 1024 * 1024;
/**
 * A relative tolerance of 3% on width over height: 1200×628 is about 1.911 and counts as 1.91.
 */
const NEAR_ENOUGH = 0.03;
const SHARP_ENOUGH = 0.6;

/**
 * Width divided by height. The values lie far enough apart that their 3% bands do not overlap, so
 * at most one shape fits; a new ratio should keep that.
 */
const SHAPE_RATIOS: Record<Shape, number> = {
  square: 1,
  portrait: 4 / 5,
  vertical: 9 / 16,
  landscape: 1.91,
  wide: 16 / 9,
};

/**
 * Below `minW` or `minH` a file is refused; `recW` and `recH` serve the warning about blur.
 */
export interface ShapeRule {
  key: Shape;
  label: string;
  minW: number;
  minH: number;
  recW: number;
  recH: number;
}

export interface KindRules {
  types: string[];
  maxMb: number;
  maxSec?: number;
  minSec?: number;
  shapes: ShapeRule[];
  /** Another shape is refused; otherwise the platform crops it. */
  strictShape: boolean;
}

/**
 * Looked up by `platform` and `format` together. A missing `image` or `video` means that the
 * format refuses that kind.
 */
export interface MediaSpec {
  platform: string;
  format: string;
  image?: KindRules;
  video?: KindRules;
  maxItems?: number;
  /** Shapes that the ad's pictures must cover together. */
  needShapes?: Shape[];
  videoNote?: 'google_video_youtube';
}

/**
 * The same codes are the keys of `FIT_WORDS`, so a new one needs its words there.
 */
export type FitCode =
  | 'image_not_taken'
  | 'video_not_taken'
  | 'file_type'
  | 'file_too_big'
  | 'too_long'
  | 'too_short'
  | 'shape'
  | 'cropped'
  | 'too_small'
  | 'low_res'
  | 'missing'
  | 'none'
  | 'wide_square';

export interface FitProblem {
  code: FitCode;
  severity: 'error' | 'warn';
  /**
   * The limit that was missed, for display: megabytes, seconds, a size such as `300×300`, or the
   * labels of the accepted shapes.
   */
  v?: string | number | undefined;
  mediaId?: string;
}

/**
 * Only `cropped` and `low_res` are warnings; a new code is an error, and so blocks, unless it is
 * added here.
 */
function fitProblem(code: FitCode, v?: string | number): FitProblem {
  return { code, severity: code === 'cropped' || code === 'low_res' ? 'warn' : 'error', v };
}

export const blocks = (problem: FitProblem) => problem.severity === 'error';

/**
 * Undefined both when a side is unknown or zero and when no ratio is near. 1000×1020 is 2% off and
 * square; 1000×1040 is nearly 4% off and has no shape.
 */
export function shapeOf({ width, height }: AdsMedia): Shape | undefined {
  if (!width || !height) return undefined;
  return SHAPES.find((shape) => Math.abs(width / height / SHAPE_RATIOS[shape] - 1) <= NEAR_ENOUGH);
}

export interface AdOutline {
  layout?: string | undefined;
  /** The campaign's network, on Google. */
  channel?: string | undefined;
  destinationUrl?: string | undefined;
  mediaIds?: readonly string[] | undefined;
}

/**
 * A Google channel outside the three listed counts as `search`, for which `specFor` finds no
 * rules. On X, a link with two or more items makes a `post`, not a `card`.
 */
export function adFormat(platform: string, { layout, channel = '', destinationUrl, mediaIds = [] }: AdOutline): string {
  if (platform === 'meta') return layout === 'carousel' ? 'carousel' : 'feed';
  if (platform === 'google') return ['display', 'demand_gen', 'app'].includes(channel) ? channel : 'search';
  if (platform === 'x') return destinationUrl && mediaIds.length <= 1 ? 'card' : 'post';
  return 'single';
}

/** A search ad carries no media, so nothing applies to it. */
export function specFor(specs: readonly MediaSpec[], platform: string, format: string): MediaSpec | undefined {
  return format === 'search' ? undefined : specs.find((spec) => spec.platform === platform && spec.format === format);
}

/**
 * An unknown size or duration counts as 0, which passes every limit; `seconds > 0` keeps an
 * unmeasured video from being called too short.
 */
function fileProblems(rules: KindRules, media: AdsMedia): FitProblem[] {
  const { contentType, sizeBytes = 0 } = media;
  const seconds = isVideo(media) ? (media.durationSec ?? 0) : 0;
  return [
    contentType && !rules.types.includes(contentType) ? fitProblem('file_type') : [],
    sizeBytes > rules.maxMb * MEGABYTE ? fitProblem('file_too_big', rules.maxMb) : [],
    rules.maxSec && seconds > rules.maxSec ? fitProblem('too_long', rules.maxSec) : [],
    rules.minSec && seconds > 0 && seconds < rules.minSec ? fitProblem('too_short', rules.minSec) : [],
  ].flat();
}

/**
 * Gives at most one problem, and the shape comes first: 200×100 against square rules is `cropped`
 * or `shape`, never also `too_small`.
 */
function sizeProblems(rules: KindRules, shape: ShapeRule | undefined, { width, height }: AdsMedia): FitProblem[] {
  if (!width || !height) return [];
  if (!shape) {
    return [fitProblem(rules.strictShape ? 'shape' : 'cropped', rules.shapes.map(({ label }) => label).join(' / '))];
  }
  if (width < shape.minW || height < shape.minH) return [fitProblem('too_small', `${shape.minW}×${shape.minH}`)];
  // Width alone is enough, because the matched shape already ties the height to it.
  return width < SHARP_ENOUGH * shape.recW ? [fitProblem('low_res', `${shape.recW}×${shape.recH}`)] : [];
}

/** A fact that the record lacks is not tested. */
export function checkMedia(spec: MediaSpec, media: AdsMedia): FitProblem[] {
  const rules = isVideo(media) ? spec.video : spec.image;
  if (!rules) return [fitProblem(isVideo(media) ? 'video_not_taken' : 'image_not_taken')];
  // Undefined for an unmeasured file as well as for a wrong shape; `sizeProblems` tells them apart
  // by testing the sides first.
  const shape = rules.shapes.find(({ key }) => key === shapeOf(media));
  return [...fileProblems(rules, media), ...sizeProblems(rules, shape, media)];
}

export type MediaObstacle =
  | { kind: 'too_many' }
  | { kind: 'unfit'; position: number; problem: FitProblem }
  | { kind: 'shape_needed'; label: string };

/** The first thing that keeps these items from being sent as one ad. */
export function mediaObstacle(spec: MediaSpec, items: readonly AdsMedia[]): MediaObstacle | undefined {
  if (items.length > (spec.maxItems ?? Infinity)) return { kind: 'too_many' };
  for (const [index, media] of items.entries()) {
    // Warnings are passed over, so an item that would merely be cropped does not stop the ad.
    const problem = checkMedia(spec, media).find(blocks);
    if (problem) return { kind: 'unfit', position: index + 1, problem };
  }
  // An unmeasured item might be the very shape that is needed, so coverage is judged only when all
  // are measured.
  if (items.length === 0 || !items.every(({ width, height }) => width && height)) return undefined;
  const needed = spec.needShapes?.find((shape) => !items.some((media) => shapeOf(media) === shape));
  if (!needed) return undefined;
  return { kind: 'shape_needed', label: spec.image?.shapes.find(({ key }) => key === needed)?.label ?? needed };
}

const takesWideAndSquare = (format: string) => format === 'display' || format === 'demand_gen';

export function needsMedia(platform: string, format: string): boolean {
  return platform === 'meta' || platform === 'linkedin' || takesWideAndSquare(format);
}

interface ExistingAd extends AdOutline {
  platform: string;
  /** The platform holds the pictures of a live ad. */
  isLive: boolean;
}

export function adProblems(ad: ExistingAd, library: readonly AdsMedia[], specs: readonly MediaSpec[]): FitProblem[] {
  const { platform, mediaIds = [] } = ad;
  const format = adFormat(platform, ad);
  const spec = specFor(specs, platform, format);
  // A live ad without ids has no problem. Nor has a draft for which no spec is found or whose
  // format can do without media.
  if (mediaIds.length === 0) return spec && !ad.isLive && needsMedia(platform, format) ? [fitProblem('none')] : [];

  const items = mediaIds.map((mediaId) => ({ mediaId, media: library.find((item) => item.mediaId === mediaId) }));
  const problems = items.flatMap(({ mediaId, media }) => {
    if (!media) return [{ ...fitProblem('missing'), mediaId }];
    // `checkMedia` builds new problems on each call, so writing the id into them changes nothing
    // shared.
    return (spec ? checkMedia(spec, media) : []).map((problem) => Object.assign(problem, { mediaId }));
  });
  // Missing and unmeasured items add `undefined`, which covers neither shape. A 16:9 picture is
  // `wide`, not `landscape`, so it does not count either.
  const shapes = new Set(items.map(({ media }) => media && shapeOf(media)));
  const lacksShape = takesWideAndSquare(format) && !(shapes.has('landscape') && shapes.has('square'));
  return lacksShape ? [...problems, fitProblem('wide_square')] : problems;
}
