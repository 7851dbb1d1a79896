/*
 * Holds the pixel sizes of each shape and the media rules for each platform and ad format. Small
 * builders fill in the shared defaults, and their results are put together once, when the module
 * loads. SHAPE_RULES must therefore stand above MEDIA_SPECS, whose builders look shapes up in it.
 */
import type { KindRules, MediaSpec, ShapeRule } from '#contract/ads-manager/media-rules.ts';
import type { Shape } from '#contract/ads-manager/media.ts';

export const SHAPE_RULES: Record<Shape, ShapeRule> = {
  square: { key: 'square', label: '1:1', minW: 300, minH: 300, recW: 1080, recH: 1080 },
  portrait: { key: 'portrait', label: '4:5', minW: 480, minH: 600, recW: 1080, recH: 1350 },
  vertical: { key: 'vertical', label: '9:16', minW: 500, minH: 888, recW: 1080, recH: 1920 },
  landscape: { key: 'landscape', label: '1.91:1', minW: 600, minH: 314, recW: 1200, recH: 628 },
  wide: { key: 'wide', label: '16:9', minW: 600, minH: 338, recW: 1920, recH: 1080 },
};

/**
 * Since `more` is spread last, it can replace any default here, even the list of types.
 */
function pictures(shapes: Shape[], maxMb: number, more?: Partial<KindRules>): KindRules {
  const types = ['image/jpeg', 'image/png'];
  return { types, maxMb, shapes: shapes.map((shape) => SHAPE_RULES[shape]), strictShape: false, ...more };
}

function videos(shapes: Shape[], maxMb: number, maxSec: number, more?: Partial<KindRules>): KindRules {
  // Reuses pictures() and swaps the image types for video ones through `more`. The caller's own
  // `more` comes later still, so it could also override minSec or maxSec.
  return pictures(shapes, maxMb, { types: ['video/mp4', 'video/quicktime'], minSec: 1, maxSec, ...more });
}

const strict = { strictShape: true };

function google(format: string, shapes: Shape[], more: Partial<MediaSpec>): MediaSpec {
  // Google formats share this strict 5 MB picture rule and carry no video rules, only a note.
  // `more` adds needShapes where a format requires certain shapes.
  const image = pictures(shapes, 5, strict);
  return { platform: 'google', format, image, maxItems: 15, videoNote: 'google_video_youtube', ...more };
}

const X_SHAPES: Shape[] = ['landscape', 'square', 'wide'];

/**
 * Sizes are in MB and lengths in seconds, so 14_400 is four hours. The search entry has neither
 * image nor video rules.
 */
export const MEDIA_SPECS: MediaSpec[] = [
  {
    platform: 'meta',
    format: 'feed',
    image: pictures(['square', 'portrait', 'landscape'], 30),
    video: videos(['square', 'portrait', 'wide'], 4096, 14_400),
    maxItems: 1,
  },
  {
    platform: 'meta',
    format: 'carousel',
    image: pictures(['square'], 30),
    video: videos(['square'], 4096, 14_400),
    maxItems: 10,
  },
  {
    platform: 'meta',
    format: 'story',
    image: pictures(['vertical'], 30),
    video: videos(['vertical'], 4096, 120),
    maxItems: 1,
  },
  { platform: 'google', format: 'search' },
  google('display', ['landscape', 'square'], { needShapes: ['landscape', 'square'] }),
  google('demand_gen', ['landscape', 'square', 'portrait'], { needShapes: ['square'] }),
  google('app', ['landscape', 'square', 'portrait'], {}),
  {
    platform: 'x',
    format: 'card',
    image: pictures(X_SHAPES, 5, strict),
    video: videos(X_SHAPES, 512, 140, strict),
    maxItems: 1,
  },
  { platform: 'x', format: 'post', image: pictures(X_SHAPES, 5), video: videos(X_SHAPES, 512, 140), maxItems: 4 },
  { platform: 'linkedin', format: 'single', image: pictures(['landscape', 'square'], 5), maxItems: 1 },
];
