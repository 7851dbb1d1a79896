import { refuse } from '../refuse.ts';

const MAX_BODY_BYTES = 40 * 1024 * 1024;
const DEEPEST_NESTING = 100;

async function readForm(request: Request): Promise<object> {
  const parts = [...(await request.formData())].map(async ([name, value]): Promise<[string, unknown]> => [
    name,
    typeof value === 'string' ? value : { name: value.name, bytes: new Uint8Array(await value.arrayBuffer()) },
  ]);
  return Object.fromEntries(await Promise.all(parts));
}

async function parse(request: Request): Promise<unknown> {
  try {
    if (request.headers.get('content-type')?.startsWith('multipart/form-data')) return await readForm(request);
    return JSON.parse((await request.text()) || '{}');
  } catch {
    return refuse(400, 'invalid_body', ['The request body could not be read.', 'Ombi halikuweza kusomwa.']);
  }
}

function nestsDeeperThan(levels: number, value: unknown): boolean {
  if (typeof value !== 'object' || value === null || value instanceof Uint8Array) return false;
  return levels === 0 || Object.values(value).some((inner) => nestsDeeperThan(levels - 1, inner));
}

/** JSON or a multipart form. No body at all reads as an empty object. */
export async function readBody(request: Request): Promise<unknown> {
  if (request.method === 'GET') return {};
  if (Number(request.headers.get('content-length')) > MAX_BODY_BYTES) {
    refuse(413, 'payload_too_large', ['The request is larger than 40 MB.', 'Ombi linazidi MB 40.']);
  }
  const body = await parse(request);
  if (nestsDeeperThan(DEEPEST_NESTING, body))
    refuse(400, 'invalid_body', ['The request body is nested too deeply.', 'Ombi lina ngazi nyingi mno.']);
  return body;
}
