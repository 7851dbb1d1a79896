/*
 * Accepts a picture from an administrator, checks its size against the limit for its purpose,
 * stores it and answers with its address.
 */
import * as v from 'valibot';
import { defineArea } from '#server/platform/area.ts';
import { storePicture, uploadedFile } from '#server/platform/files.ts';
import { refuse } from '#server/platform/refuse.ts';
import { reply } from '#server/platform/route.ts';
import { serve } from '#server/platform/serve.ts';

const PURPOSES = ['logo', 'favicon', 'og-image', 'seal', 'staff_signature'] as const;
/**
 * Its keys must match PURPOSES, since the validated purpose looks up the limit.
 */
const MOST_MEGABYTES = { logo: 2, favicon: 1, 'og-image': 5, seal: 2, staff_signature: 2 };

const upload = v.object({ file: uploadedFile, purpose: v.picklist(PURPOSES) });

/** An upload only stores the picture. It takes effect when its address is saved in the settings. */
export const uploadsArea = defineArea({
  modules: 'any-member',
  routes: [
    serve('POST /tenants/upload', { admin: true, body: upload }, (context) => {
      const { file, purpose } = context.body;
      const limit = MOST_MEGABYTES[purpose];
      // Megabytes are binary here: a logo of 2,097,152 bytes passes and one byte more is refused.
      // The check precedes storing, so a refused picture leaves no file.
      if (file.bytes.length > limit * 1024 * 1024)
        refuse(413, 'file_too_large', [
          `The picture must be under ${limit} MB.`,
          `Picha lazima iwe chini ya MB ${limit}.`,
        ]);
      return reply(201, { url: storePicture(context, file).url });
    }),
  ],
});
