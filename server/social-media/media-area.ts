/*
 * Takes files for social posts into the shared media store, deletes them by key and serves them
 * back by address. The upload route lists four modules of its own, so it is not tied to
 * social_media alone as the area's default is.
 */
import * as v from 'valibot';
import { defineArea } from '#server/platform/area.ts';
import { findMedia, mediaReply, removeMedia, storeMedia } from '#server/platform/media/media-store.ts';
import { spooledFile } from '#server/platform/media/spooled-form.ts';
import { serve, serveFile } from '#server/platform/serve.ts';

export const socialMediaFilesArea = defineArea({
  modules: ['social_media'],
  routes: [
    serve(
      'POST /social-media/media/upload',
      {
        modules: ['messaging', 'crm', 'social_media', 'ads_manager'],
        spoolsFiles: true,
        body: v.object({ file: spooledFile }),
      },
      (context) => {
        // Only these three fields go back to the caller, whatever else the stored file carries.
        const { url, filename, contentType } = storeMedia(context, context.body.file);
        return { url, filename, contentType };
      },
    ),

    // A file that is gone already counts as deleted, so that its posts can still be cleared of it.
    serve('POST /social-media/media/delete', { body: v.object({ key: v.string() }) }, (context) => {
      // The lookup comes first so that an unknown key skips the removal; sending the same delete
      // twice gives the same reply.
      const file = findMedia(context, context.body.key);
      if (file) removeMedia(context, file);
      return { ok: true };
    }),

    serveFile('/media/social-media/:mediaId/:name', (context) =>
      mediaReply(context, context.params.mediaId, context.request),
    ),
  ],
});
