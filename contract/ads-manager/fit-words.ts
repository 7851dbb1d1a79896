import type { Words } from '#contract/wording.ts';

/** What is wrong with a picture or video, by the problem's code. */
export const FIT_WORDS = {
  image_not_taken: ['Takes no pictures', 'Haipokei picha'],
  video_not_taken: ['Takes no video', 'Haipokei video'],
  file_type: ['Wrong file type', 'Aina ya faili si sahihi'],
  file_too_big: ['File too big', 'Faili ni kubwa mno'],
  too_long: ['Too long', 'Ndefu mno'],
  too_short: ['Too short', 'Fupi mno'],
  shape: ['Wrong shape', 'Umbo si sahihi'],
  cropped: ['Will be cropped', 'Itakatwa'],
  too_small: ['Too small', 'Ndogo mno'],
  low_res: ['May look blurry', 'Inaweza kufifia'],
  missing: ['Its picture is no longer in the library', 'Picha yake haipo tena kwenye maktaba'],
  none: ['No picture or video yet', 'Bado hakuna picha wala video'],
  wide_square: ['Add one wide (1.91:1) and one square picture', 'Ongeza picha moja pana (1.91:1) na moja ya mraba'],
} as const satisfies Record<string, Words>;
