import * as v from 'valibot';

/** A file that travels inside a JSON body. */
export const base64Bytes = v.pipe(
  v.string(),
  v.regex(/^[A-Za-z\d+/]+={0,2}$/u, 'The file is empty or could not be read.'),
  v.transform((text) => Buffer.from(text, 'base64')),
);
