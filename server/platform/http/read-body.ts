/*
 * Reads a request body into plain values, within limits on size and nesting. Size is checked
 * before parsing, from the declared length or by counting pieces, and nesting afterwards on the
 * parsed value. Language marks are taken out of incoming texts.
 */
import { withoutMarks } from '#contract/both-languages.ts';
import { refuse } from '../refuse.ts';

const MAX_BODY_BYTES = 40 * 1024 * 1024;
const DEEPEST_NESTING = 100;

/**
 * What parsing needs, so that a request and the `Response` built from pieces can both be read.
 */
type Readable = Pick<Request, 'formData' | 'text'>;

const unmarked = (value: unknown) => (typeof value === 'string' ? withoutMarks(value) : value);

/**
 * Files become the shape that `uploadedFile` expects. Of parts with the same name, the last one
 * stays.
 */
async function readForm(body: Readable): Promise<object> {
  const parts = [...(await body.formData())].map(async ([name, value]): Promise<[string, unknown]> => [
    name,
    typeof value === 'string'
      ? withoutMarks(value)
      : { name: value.name, bytes: new Uint8Array(await value.arrayBuffer()) },
  ]);
  return Object.fromEntries(await Promise.all(parts));
}

async function parse(body: Readable, type: string): Promise<unknown> {
  try {
    if (type.startsWith('multipart/form-data')) return await readForm(body);
    const text = withoutMarks((await body.text()) || '{}');
    // Escaped ones come to light only within the parsed texts.
    return JSON.parse(text, /\\ue01/iu.test(text) ? (_name, value) => unmarked(value) : undefined);
  } catch {
    return refuse(400, 'invalid_body', ['The request body could not be read.', 'Ombi halikuweza kusomwa.']);
  }
}

/**
 * With 100 levels, 100 objects or arrays inside each other pass and the 101st is refused. File
 * bytes are not walked through.
 */
function nestsDeeperThan(levels: number, value: unknown): boolean {
  if (typeof value !== 'object' || value === null || value instanceof Uint8Array) return false;
  return levels === 0 || Object.values(value).some((inner) => nestsDeeperThan(levels - 1, inner));
}

function refuseAsTooLarge(): never {
  refuse(413, 'payload_too_large', ['The request is larger than 40 MB.', 'Ombi linazidi MB 40.']);
}

/** A body that comes in pieces declares no length, so they are counted as they arrive. */
async function readPieces(body: ReadableStream<Uint8Array<ArrayBuffer>>, type: string): Promise<Readable> {
  const pieces: Uint8Array<ArrayBuffer>[] = [];
  let size = 0;
  for await (const piece of body) {
    size += piece.byteLength;
    // Stops before the piece is kept, so no more than the limit is gathered.
    if (size > MAX_BODY_BYTES) refuseAsTooLarge();
    pieces.push(piece);
  }
  // The type carries the boundary, without which a multipart form could not be split.
  return new Response(new Blob(pieces), { headers: { 'content-type': type } });
}

/** JSON or a multipart form. No body at all reads as an empty object. */
export async function readBody(request: Request): Promise<unknown> {
  if (request.method === 'GET') return {};
  const declared = request.headers.get('content-length');
  // A missing length counts as 0 here and is left to `readPieces`.
  if (Number(declared) > MAX_BODY_BYTES) refuseAsTooLarge();
  const type = request.headers.get('content-type') ?? '';
  const readable = declared === null && request.body ? await readPieces(request.body, type) : request;
  const body = await parse(readable, type);
  if (nestsDeeperThan(DEEPEST_NESTING, body))
    refuse(400, 'invalid_body', ['The request body is nested too deeply.', 'Ombi lina ngazi nyingi mno.']);
  return body;
}
