/*
 * Adds the media library's endpoints to the shared `Requests` interface, tying each method and
 * path to the types of its query, body, form and reply. It produces no run-time code. The two file
 * uploads send a form, with the scope in the query, while import, repurposing and sending to an ad
 * account go through `AdsWrite`.
 */
import type { Listed } from '../requests.ts';
import type { AdsScope } from './account.ts';
import type { AdsRead, AdsWrite } from './console-requests.ts';
import type { MediaSpec } from './media-rules.ts';
import type { AdsMedia, Shape } from './media.ts';

/** Measured in the page. The server measures a picture again, but never a video's frame. */
export type FileDimensions = Pick<AdsMedia, 'width' | 'height' | 'durationSec'>;

/**
 * Merges with the interface declared in that module; the imports above make this an augmentation
 * instead of a new module.
 */
declare module '#contract/requests.ts' {
  interface Requests {
    'GET /ads-manager/media': AdsRead<Listed<'media?', AdsMedia>>;
    'GET /ads-manager/media/specs': { own: true } & AdsRead<Listed<'specs', MediaSpec>>;
    'POST /ads-manager/media/upload': {
      /**
       * The form holds just the file, so its measurements travel in the query. Each may be absent.
       */
      query: AdsScope & FileDimensions & { userId: string };
      form: { file: Blob };
      reply: { media?: AdsMedia; url?: string };
    };
    'POST /ads-manager/media/upload-reference': {
      query: AdsScope;
      form: { file: Blob };
      reply: { name?: string; notes?: string };
    };
    'POST /ads-manager/media/import': AdsWrite<{ url: string }, { media?: AdsMedia }>;
    'POST /ads-manager/media/:mediaId/repurpose': AdsWrite<
      { shapes: Shape[] },
      { media?: AdsMedia[]; failed?: unknown[] }
    >;
    'POST /ads-manager/media/:mediaId/upload': AdsWrite<
      { adAccountId: string },
      { skipped?: boolean; reason?: string; platform?: string }
    >;
    'DELETE /ads-manager/media/:mediaId': AdsWrite & { query: AdsScope };
  }
}
