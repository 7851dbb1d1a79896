/*
 * Puts media rules into short texts in the user's language. `problemText` words one failed check
 * and adds the limit where there is one to name; `limitsLine` sums up what a spec accepts,
 * pictures before video. Both write lengths of time through `durationText`.
 */
import { FIT_WORDS } from '#contract/ads-manager/fit-words.ts';
import type { FitProblem, KindRules, MediaSpec } from '#contract/ads-manager/media-rules.ts';
import { lang } from '#core/language.ts';
import { vocabulary } from '#ui/vocabulary.ts';

export const shapeNames = vocabulary({
  square: ['square (1:1)', 'mraba (1:1)'],
  portrait: ['portrait (4:5)', 'wima (4:5)'],
  vertical: ['tall (9:16)', 'ndefu (9:16)'],
  landscape: ['wide (1.91:1)', 'pana (1.91:1)'],
  wide: ['widescreen (16:9)', 'skrini pana (16:9)'],
});

export const fitCodes = vocabulary(FIT_WORDS);

/** 140 seconds are `2:20`. */
export function durationText(seconds: number): string {
  // Only whole hours are written as hours: 7200 gives `2 h`, but 5400 gives `90:00`, in minutes
  // and seconds.
  if (seconds >= 3600 && seconds % 3600 === 0) return `${seconds / 3600} h`;
  return seconds < 60 ? `${seconds} s` : `${Math.floor(seconds / 60)}:${String(seconds % 60).padStart(2, '0')}`;
}

/**
 * The code decides what `v` means: a size, megabytes, seconds or a shape. Other codes give
 * undefined, and `problemText` then leaves out the brackets.
 */
function limitText({ code, v }: FitProblem): string | undefined {
  if (code === 'too_small') return lang(`at least ${v}`, `angalau ${v}`);
  if (code === 'file_too_big') return lang(`up to ${v} MB`, `hadi MB ${v}`);
  if (code === 'too_long') return `${lang('up to', 'hadi')} ${durationText(Number(v))}`;
  return code === 'shape' || code === 'cropped' ? lang(`use ${v}`, `tumia ${v}`) : undefined;
}

export function problemText(problem: FitProblem): string {
  const limit = limitText(problem);
  return limit ? `${fitCodes.label(problem.code)} (${limit})` : fitCodes.label(problem.code);
}

/**
 * Drops everything up to the last slash: `image/jpeg` becomes `jpg` and `video/quicktime` becomes
 * `mov`. `pictureLimits` puts the result in capitals.
 */
const typeName = (type: string) => type.replace(/.*\//, '').replace('jpeg', 'jpg').replace('quicktime', 'mov');

function pictureLimits({ shapes, types, maxMb }: KindRules): string {
  const sizes = shapes.map(({ label, recW, recH }) => `${label} ${recW}×${recH}`);
  return `${sizes.join(' · ')} · ${types.map(typeName).join('/').toUpperCase()} ≤${maxMb} MB`;
}

function videoLimits({ video, videoNote }: MediaSpec): string {
  if (!video) {
    return videoNote === 'google_video_youtube'
      ? lang('Google video ads use a YouTube link', 'Matangazo ya video ya Google hutumia kiungo cha YouTube')
      : lang('no video upload', 'haipakii video');
  }
  // `maxMb` counts 1024 to the gigabyte: 4096 reads `4 GB`, 500 stays `500 MB`. A missing or zero
  // `maxSec` leaves the length out.
  const size = video.maxMb >= 1024 ? `${Math.round(video.maxMb / 1024)} GB` : `${video.maxMb} MB`;
  const length = video.maxSec ? ` ≤${durationText(video.maxSec)}` : '';
  return `video ${video.shapes.map(({ label }) => label).join('/')}${length} ≤${size}`;
}

export function limitsLine(spec: MediaSpec): string {
  return spec.image ? `${pictureLimits(spec.image)} — ${videoLimits(spec)}` : videoLimits(spec);
}
