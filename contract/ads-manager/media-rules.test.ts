/*
 * Tests the media rules against one Google display spec. The first table puts a single item
 * through `checkMedia`, the second a whole ad through `adProblems`. Both compare ordered lists of
 * codes, so changing the order of the checks breaks them.
 */
import { expect, it } from 'vitest';
import { adProblems, checkMedia, type MediaSpec } from './media-rules.ts';
import type { AdsMedia } from './media.ts';

/**
 * With a recommended width of 1000, the sharpness limit of 0.6 falls at 600 pixels: 600 passes and
 * 599 is `low_res`.
 */
const square = { key: 'square', label: '1:1', minW: 300, minH: 300, recW: 1000, recH: 1000 } as const;
const image = { types: ['image/png'], maxMb: 1, shapes: [square], strictShape: false };
const spec: MediaSpec = { platform: 'google', format: 'display', image };

// 1,048,576 bytes is exactly the 1 MB allowed, and one byte more is too big.
it.each<[Partial<AdsMedia>, string[]]>([
  [{ sizeBytes: 1_048_576, width: 600, height: 600 }, []],
  [{ sizeBytes: 1_048_577, contentType: 'image/gif' }, ['file_type', 'file_too_big']],
  [{ width: 599, height: 599 }, ['low_res']],
  [{ width: 200, height: 200 }, ['too_small']],
  [{ width: 200, height: 100 }, ['cropped']],
  [{ type: 'video' }, ['video_not_taken']],
])('%o has the problems %o', (facts, codes) => {
  expect(checkMedia(spec, { mediaId: 'a', ...facts }).map(({ code }) => code)).toEqual(codes);
});

it.each([
  [['a', 'gone'], false, ['missing', 'wide_square']],
  [[], false, ['none']],
  [[], true, []],
])('a display ad with %o, live %s, has the problems %o', (mediaIds, isLive, codes) => {
  // The one known picture is square, so the display ad still lacks a wide one.
  const library = [{ mediaId: 'a', width: 900, height: 900 }];
  const problems = adProblems({ platform: 'google', channel: 'display', mediaIds, isLive }, library, [spec]);
  expect(problems.map(({ code }) => code)).toEqual(codes);
});
