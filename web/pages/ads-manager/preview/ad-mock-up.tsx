/*
 * Draws an approximate ad from a creative and a media library in one of four frames. AdMockUp
 * resolves the creative's media ids against the library and passes what it finds to Visual, which
 * chooses between a placeholder, an image and AdVideo. AdVideo takes its state from the events of
 * the video element, so the button follows what the element really does.
 */
import { Play } from 'lucide-preact';
import { useRef, useState } from 'preact/hooks';
import type { CreativeInput } from '#contract/ads-manager/creation.ts';
import { type AdsMedia, isVideo, mediaWithIds } from '#contract/ads-manager/media.ts';
import { clamp } from '#contract/numbers.ts';
import { lang } from '#core/language.ts';
import { Avatar } from '#ui/display/avatar.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { PlatformMark } from '../frame/marks.tsx';
import { mediaAddress } from '../media/media-tiles.tsx';
import { toggleVideo } from './toggle-video.ts';
import './ad-mock-up.css';

/**
 * frameOn does not return 'story'; a caller that wants that frame passes it directly.
 */
export type Frame = 'feed' | 'story' | 'search' | 'display';

export const callsToAction = vocabulary({
  LEARN_MORE: ['Learn more', 'Fahamu zaidi'],
  SHOP_NOW: ['Shop now', 'Nunua sasa'],
  SIGN_UP: ['Sign up', 'Jisajili'],
  BOOK_NOW: ['Book now', 'Weka nafasi'],
  GET_QUOTE: ['Get quote', 'Pata bei'],
  CONTACT_US: ['Contact us', 'Wasiliana nasi'],
});

/**
 * The channel counts on google alone: 'meta' with 'search' gives 'feed'. On google a missing
 * channel means 'search', and one other than 'search' gives 'display'.
 */
export function frameOn(platform: string, channel = 'search'): Frame {
  if (platform !== 'google') return 'feed';
  return channel === 'search' ? 'search' : 'display';
}

function AdVideo({ src }: { src: string }) {
  const video = useRef<HTMLVideoElement>(null);
  // Set by the element's events and not by the click, because the toggle of another AdVideo can
  // pause this one. 'failed' lasts as long as the instance, since the video is no longer drawn;
  // Visual keys by src, so a new address starts afresh.
  const [state, setState] = useState<'paused' | 'playing' | 'failed'>('paused');

  function toggle() {
    // Pausing the others first keeps two previews from playing together. Videos inside an iframe
    // belong to another document and are not reached.
    for (const other of document.querySelectorAll('video')) if (other !== video.current) other.pause();
    if (video.current) void toggleVideo(video.current);
  }

  if (state === 'failed') return <>{lang('This video could not be played here.', 'Video hii haichezeki hapa.')}</>;
  // Older desktop shells block a web video in their own pages.
  if ('VexlaDesktop' in window && src.startsWith('https:')) {
    // The address is encoded because videoAddressIn reads u= only up to the next &. It also
    // accepts https alone, which is why other addresses stay with the plain element below.
    return (
      <iframe
        title={lang('Ad video', 'Video ya tangazo')}
        src={`/ads-manager/video-frame#u=${encodeURIComponent(src)}`}
      />
    );
  }
  return (
    <button
      type="button"
      aria-label={lang('Play video', 'Cheza video')}
      aria-pressed={state === 'playing'}
      onClick={toggle}
    >
      <video
        ref={video}
        src={src}
        loop
        playsInline
        preload="metadata"
        onPlay={() => setState('playing')}
        onPause={() => setState('paused')}
        onError={() => setState('failed')}
      />
      {state === 'paused' && <Play class="ads-thumb-play" />}
    </button>
  );
}

function Visual({ media, ratio }: { media: AdsMedia | undefined; ratio?: number | undefined }) {
  const src = mediaAddress(media);
  // The media's own shape, held between 0.8 and 1.91: 1080 by 1920 is 0.56 and becomes 0.8, while
  // a square stays 1. A missing or zero size gives 1.91. A ratio passed in overrides the result.
  const ownRatio = media?.width && media.height ? clamp(media.width / media.height, 0.8, 1.91) : 1.91;
  return (
    <div class="mock-up-visual" style={{ aspectRatio: String(ratio ?? ownRatio) }}>
      {!src && lang('No picture or video yet', 'Bado hakuna picha wala video')}
      {src && media && (isVideo(media) ? <AdVideo key={src} src={src} /> : <img src={src} alt="" />)}
    </div>
  );
}

interface MockUpProps {
  platform: string;
  frame: Frame;
  /** The Page or the business that the ad is shown as. */
  advertiser: string;
  creative: CreativeInput;
  library: readonly AdsMedia[];
}

/** An ad roughly as its platform draws it. */
export function AdMockUp({ platform, frame, advertiser, creative, library }: MockUpProps) {
  const { headline, primaryText, callToAction, cards = [], mediaIds = [], storyMediaId } = creative;
  const site = creative.destinationUrl?.replace(/^https?:\/\/(www\.)?/i, '').split('/')[0];
  const mediaOf = (id = '') => mediaWithIds(library, [id])[0];
  // storyMediaId counts in the story frame alone; without one, the story falls back to the first
  // media id like the other frames.
  const media = mediaOf((frame === 'story' && storyMediaId) || mediaIds[0]);
  // Cards take the place of the single visual, and in the feed only.
  const showsCards = cards.length > 0 && frame === 'feed';
  // On X an ad without media is drawn with no visual at all, where other platforms show the
  // placeholder.
  const isOptional = platform === 'x' && !media;

  return (
    <figure class={`mock-up mock-up-${frame}`} aria-label={lang('Ad preview', 'Mwonekano wa tangazo')}>
      <div class="mock-up-head">
        <Avatar name={advertiser} size="small" />
        <span>
          <strong>{advertiser}</strong>
          <small>{frame === 'search' && site ? site : lang('Sponsored', 'Tangazo')}</small>
        </span>
        <PlatformMark platform={platform} />
      </div>
      {frame === 'feed' && primaryText && <p>{primaryText}</p>}
      {showsCards && (
        <div class="mock-up-cards" tabIndex={0}>
          {cards.map((card) => (
            <div key={card.mediaId}>
              <Visual media={mediaOf(card.mediaId)} ratio={1} />
              <strong>{card.headline || headline}</strong>
            </div>
          ))}
        </div>
      )}
      {frame !== 'search' && !showsCards && !isOptional && (
        <Visual media={media} ratio={frame === 'story' ? 9 / 16 : undefined} />
      )}
      <div class="mock-up-foot">
        <span>
          {frame === 'feed' && <small>{site}</small>}
          <strong>{headline}</strong>
          {(frame === 'search' || frame === 'display') && primaryText}
        </span>
        {callToAction && <span class="mock-up-action">{callsToAction.label(callToAction)}</span>}
      </div>
    </figure>
  );
}
