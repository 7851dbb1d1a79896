import { randomUUID } from 'node:crypto';
import { appendFile, mkdir, rm } from 'node:fs/promises';
import { join } from 'node:path';
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { refuse } from '../refuse.ts';

const MAX_MEDIA_BYTES = 500 * 1024 * 1024;
const MAX_TEXT_BYTES = 16 * 1024;
const MAX_PARTS = 20;
const END_OF_HEADERS = Buffer.from('\r\n\r\n');

/** An uploaded file that waits on the disk. It is gone after the request, unless the route keeps it with `storeMedia`. */
export class SpooledFile {
  readonly name: string;
  readonly claimedType: string;
  readonly path: string;
  size = 0;

  constructor(name: string, claimedType: string, folder: string) {
    this.name = name;
    this.claimedType = claimedType;
    this.path = join(folder, `${randomUUID()}.part`);
  }
}

/** A file part of a route with `spoolsFiles`: `v.object({ file: spooledFile })`. */
export const spooledFile = v.instance(SpooledFile, inBoth(['A file is required.', 'Faili linahitajika.']));

function refuseAsUnreadable(): never {
  refuse(400, 'invalid_body', ['The request body could not be read.', 'Ombi halikuweza kusomwa.']);
}

/** Hands out a stream piece by piece, each piece ending at a mark. */
function createScanner(body: ReadableStream<Uint8Array>) {
  const reader = body.getReader();
  // The first boundary has no line break before it.
  let held = Buffer.from('\r\n');

  async function readMore(): Promise<void> {
    const { value } = await reader.read();
    held = Buffer.concat([held, value ?? refuseAsUnreadable()]);
  }

  async function* until(mark: Buffer): AsyncGenerator<Buffer> {
    while (!held.includes(mark)) {
      // The tail may be the start of the mark.
      const safe = Math.max(0, held.length - mark.length);
      yield held.subarray(0, safe);
      held = held.subarray(safe);
      await readMore();
    }
    const end = held.indexOf(mark);
    yield held.subarray(0, end);
    held = held.subarray(end + mark.length);
  }

  async function textUntil(mark: Buffer): Promise<string> {
    let text = Buffer.alloc(0);
    for await (const piece of until(mark)) {
      text = Buffer.concat([text, piece]);
      if (text.length > MAX_TEXT_BYTES) refuseAsUnreadable();
    }
    return text.toString();
  }

  async function isAtEnd(): Promise<boolean> {
    while (held.length < 2) await readMore();
    return held.toString('latin1', 0, 2) === '--';
  }

  return { until, textUntil, isAtEnd };
}

async function spool(file: SpooledFile, pieces: AsyncIterable<Buffer>): Promise<void> {
  for await (const piece of pieces) {
    file.size += piece.length;
    if (file.size > MAX_MEDIA_BYTES)
      refuse(413, 'file_too_large', ['The file is larger than 500 MB.', 'Faili linazidi MB 500.']);
    await appendFile(file.path, piece);
  }
}

/** Reads a multipart form whose files go straight to the disk, so that a long video is never held in memory. */
export async function withSpooledForm<Outcome>(
  request: Request,
  folder: string,
  use: (form: object) => Promise<Outcome>,
): Promise<Outcome> {
  const boundary = /boundary="?([^";]+)/.exec(request.headers.get('content-type') ?? '')?.[1];
  if (!boundary || !request.body) refuseAsUnreadable();
  const mark = Buffer.from(`\r\n--${boundary}`);
  const scanner = createScanner(request.body);
  const parts: [name: string, value: string | SpooledFile][] = [];

  try {
    await mkdir(folder, { recursive: true });
    await scanner.textUntil(mark);
    while (!(await scanner.isAtEnd())) {
      if (parts.length === MAX_PARTS) refuseAsUnreadable();
      const headers = await scanner.textUntil(END_OF_HEADERS);
      const name = /\bname="([^"]*)"/.exec(headers)?.[1] ?? '';
      const fileName = /\bfilename="([^"]*)"/.exec(headers)?.[1];
      const claimedType = /content-type: *(\S+)/i.exec(headers)?.[1] ?? '';
      const value =
        fileName === undefined ? await scanner.textUntil(mark) : new SpooledFile(fileName, claimedType, folder);
      parts.push([name, value]);
      if (value instanceof SpooledFile) await spool(value, scanner.until(mark));
    }
    return await use(Object.fromEntries(parts));
  } finally {
    for (const [, value] of parts) if (value instanceof SpooledFile) await rm(value.path, { force: true });
  }
}
