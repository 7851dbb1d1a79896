import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';

/** A file that travels inside a JSON body. */
export const base64Bytes = v.pipe(
  v.string(),
  v.regex(
    /^[A-Za-z\d+/]+={0,2}$/u,
    inBoth(['The file is empty or could not be read.', 'Faili halina kitu au halikuweza kusomwa.']),
  ),
  v.transform((text) => Buffer.from(text, 'base64')),
);
