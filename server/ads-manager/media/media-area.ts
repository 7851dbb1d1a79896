/*
 * Runs the ads media library: uploads, imports, AI-made variants, pushes to an ad account and
 * deletion. Uploaded files are judged by their bytes before they are stored. Handlers that work on
 * an existing item fetch it in the caller's scope first, then act on that record. Imports and
 * variants are painted by the same library code, so they end up as ordinary items. The sandbox
 * pictures have a public route of their own.
 */
import { parse } from 'node:path';
import * as v from 'valibot';
import { canAdvertise } from '#contract/ads-manager/account.ts';
import { ADS_MEDIA_TYPES, isVideo, mediaLabel, SHAPES } from '#contract/ads-manager/media.ts';
import { inBoth } from '#contract/both-languages.ts';
import { longText, shortText } from '#contract/field-shapes.ts';
import { defineArea } from '#server/platform/area.ts';
import { fileHeaders, kindOf, uploadedFile } from '#server/platform/files.ts';
import { readHead } from '#server/platform/media/file-head.ts';
import { findMedia, removeMedia } from '#server/platform/media/media-store.ts';
import { spooledFile } from '#server/platform/media/spooled-form.ts';
import { serve, servePublic } from '#server/platform/serve.ts';
import { refuseAsMissing } from '#server/platform/store/collection.ts';
import { logActivity } from '../activity-log.ts';
import { askAdsModel } from '../ai/ads-model.ts';
import { sandboxId } from '../delivery.ts';
import { isDryRun } from '../guardrails.ts';
import { type Account, accounts } from '../records.ts';
import { getInScope, inScope, onlyScope, refuseAds, scopedBody } from '../scope.ts';
import { addToLibrary, adsMedia, paintIntoLibrary } from './media-library.ts';
import { MEDIA_SPECS } from './media-specs.ts';
import { pdfText } from './pdf-notes.ts';
import { pictureSize } from './picture-size.ts';
import { PLATFORM_PICTURES } from './platform-pictures.ts';
import { sandboxPicture } from './sandbox-picture.ts';

/**
 * Takes whole numbers from 1 to 999,999 out of the query. "0", "12.5", "007" and a missing value
 * all become undefined, not an error.
 */
const measured = (text: string | undefined) => (/^[1-9]\d{0,5}$/.test(text ?? '') ? Number(text) : undefined);

/**
 * Gives the first reason that applies, in both languages, or undefined when the push may go ahead.
 * The general switch is asked first, then the account, then the kind of file.
 */
function whyNotPushed(account: Account, video: boolean): string | undefined {
  if (isDryRun()) return inBoth(['live publishing is off', 'uchapishaji halisi umezimwa']);
  if (!canAdvertise(account)) return inBoth(['this account cannot run ads', 'akaunti hii haiwezi kuendesha matangazo']);
  // One spec that takes video is enough for the platform to count as taking it.
  const takesVideo = MEDIA_SPECS.some((spec) => spec.platform === account.platform && spec.video);
  return video && !takesVideo
    ? inBoth(['this platform takes no video upload', 'jukwaa hili halipokei video'])
    : undefined;
}

export const adsMediaArea = defineArea({
  modules: ['ads_manager'],
  routes: [
    serve('GET /ads-manager/media', (context) => ({ media: inScope(context, adsMedia.list(context)).toReversed() })),
    serve('GET /ads-manager/media/specs', () => ({ specs: MEDIA_SPECS })),

    serve('POST /ads-manager/media/upload', { spoolsFiles: true, body: v.object({ file: spooledFile }) }, (context) => {
      const { body, query } = context;
      // Only the start of the spooled file is read, enough to tell its type and, for many
      // pictures, its size.
      const head = readHead(body.file.path);
      const { type } = kindOf(head);
      if (!ADS_MEDIA_TYPES.includes(type))
        refuseAds(422, 'ads_media_type', ['That file is not a picture or a video.', 'Faili hilo si picha wala video.']);
      // The size found in the file wins. The caller's width and height count only when none can be
      // read, and may then be undefined.
      const size = pictureSize(head, type) ?? { width: measured(query.width), height: measured(query.height) };
      return { media: addToLibrary(context, body.file, { ...size, durationSec: measured(query.durationSec) }) };
    }),

    serve('POST /ads-manager/media/upload-reference', { body: v.object({ file: uploadedFile }) }, (context) => {
      const { name, bytes } = context.body.file;
      if (kindOf(bytes).type !== 'application/pdf')
        refuseAds(422, 'ads_not_a_pdf', ['That file is not a PDF.', 'Faili hilo si PDF.']);
      // When the model returns no text, the notes fall back to the file name without its ending:
      // "brief.pdf" gives "brief".
      return askAdsModel(context, pdfText(bytes), (text) => ({ name, notes: text || parse(name).name }));
    }),

    // An address is only ever looked up among the pictures that were offered, never fetched.
    serve('POST /ads-manager/media/import', { body: scopedBody({ url: longText }) }, (context) => {
      const offered = PLATFORM_PICTURES.find(({ url }) => url === context.body.url);
      if (!offered)
        refuseAds(422, 'ads_import_refused', [
          'Only pictures from your ad accounts can be imported.',
          'Ni picha za akaunti zako za matangazo pekee zinazoweza kuingizwa.',
        ]);
      // The picture is painted afresh from the offered name, so the address serves only as a key.
      return { media: paintIntoLibrary(context, offered.name, 'square') };
    }),

    servePublic('GET /ads-manager/sandbox-pictures/:name', ({ params }) => {
      // The name from the path is only compared with the known pictures; the one used for painting
      // and for the file name comes from the list.
      const { name, width, height } =
        PLATFORM_PICTURES.find((picture) => picture.name === params.name) ?? refuseAsMissing('picture');
      const bytes = Buffer.from(sandboxPicture(name, width, height));
      return new Response(bytes, { headers: fileHeaders('image/png', `${name}.png`) });
    }),

    serve(
      'POST /ads-manager/media/:mediaId/repurpose',
      { body: scopedBody({ shapes: v.array(v.picklist(SHAPES)) }) },
      (context) => {
        const source = getInScope(context, adsMedia, context.params.mediaId);
        // Checked before the model is asked, so a video costs no model call.
        if (isVideo(source))
          refuseAds(422, 'ads_video_not_recut', ['AI does not re-cut videos.', 'AI haikati video upya.']);
        // A "-square" ending is dropped so that it does not pile up: "sunset-square.png" gives the
        // subject "sunset".
        const subject = parse(mediaLabel(source)).name.replace(/-square$/, '');
        const made = { aiGenerated: true, derivedFrom: source.mediaId };
        // The set removes repeats, so a shape asked for twice is painted once.
        return askAdsModel(context, [...new Set(context.body.shapes)], (shapes) => ({
          media: shapes.map((shape) => paintIntoLibrary(context, subject, shape, made)),
          failed: [],
        }));
      },
    ),

    serve('POST /ads-manager/media/:mediaId/upload', { body: scopedBody({ adAccountId: shortText }) }, (context) => {
      const media = getInScope(context, adsMedia, context.params.mediaId);
      const account = getInScope(context, accounts, context.body.adAccountId);
      const reason = whyNotPushed(account, isVideo(media));
      // A push that cannot happen is a normal answer with its reason, not a refusal, and nothing
      // is stored or logged.
      if (reason) return { skipped: true, reason };
      // The key joins platform and account, so one item can be pushed to several accounts. Pushing
      // again to the same account replaces only that entry; the spread below keeps the others.
      const reference = { [`${account.platform}:${account.externalAccountId}`]: sandboxId(media.mediaId) };
      adsMedia.update(context, media.mediaId, { platformRefs: { ...media.platformRefs, ...reference } });
      logActivity(context, 'Media pushed', { ...account, name: mediaLabel(media) });
      return { platform: account.platform };
    }),

    serve('DELETE /ads-manager/media/:mediaId', onlyScope, (context) => {
      const media = getInScope(context, adsMedia, context.params.mediaId);
      // The file is looked up while the record still exists, because its address comes from there.
      const file = findMedia(context, media.url ?? '');
      adsMedia.remove(context, media.mediaId);
      logActivity(context, 'Media deleted', { clientId: media.clientId, name: mediaLabel(media) });
      // The file goes last, after the record that points to it. An item without a stored file is
      // still deleted.
      if (file) removeMedia(context, file);
      return { ok: true };
    }),
  ],
});
