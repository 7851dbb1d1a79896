/*
 * Downloads one attachment, or all of a letter's as a zip, with the session's token in the header.
 * The bytes are counted on their way only when the caller wants progress and the server has told
 * the length.
 */
import type { MailPlace } from '#contract/mail/messenger-requests.ts';
import { addressOf } from '#core/requests/call.ts';
import { mailToken } from '../session/mail-session.ts';

export type LetterAddress = MailPlace & { uid: number };
type OnProgress = (percent: number) => void;

/**
 * Passes each piece on unchanged. With a total of 2000, pieces of 500 and 1000 report 25 and then
 * 75. The cap matters when a compressed reply unpacks to more than its stated length.
 */
function counting(total: number, onProgress: OnProgress) {
  let loaded = 0;
  return new TransformStream<Uint8Array, Uint8Array>({
    transform(piece, stream) {
      loaded += piece.length;
      onProgress(Math.min(100, (loaded / total) * 100));
      stream.enqueue(piece);
    },
  });
}

/** Past `mailCall`, which cannot tell how much has arrived. Rejects when the file does not arrive whole. */
async function download(address: string, onProgress?: OnProgress): Promise<Blob> {
  const headers = { Authorization: `Bearer ${mailToken.peek()}` };
  const reply = await fetch(address, { headers });
  if (!reply.ok) throw new Error('download_failed');
  const total = Number(reply.headers.get('content-length'));
  // A missing length becomes 0, and the file then arrives without progress.
  if (!onProgress || !total || !reply.body) return reply.blob();
  // The headers are carried over so that the blob keeps its content type, which `previewOf` reads.
  return new Response(reply.body.pipeThrough(counting(total, onProgress)), { headers: reply.headers }).blob();
}

export function fetchAttachment(
  { uid, mailbox, folder }: LetterAddress,
  index: number,
  opening?: { onProgress: OnProgress },
) {
  const query = { mailbox, folder, index, inline: opening && (1 as const) };
  const address = addressOf('GET /mail/messenger/messages/:uid/attachment', { params: { uid }, query });
  return download(address, opening?.onProgress);
}

export const fetchAllAttachments = ({ uid, mailbox, folder }: LetterAddress) =>
  download(
    addressOf('GET /mail/messenger/messages/:uid/attachments.zip', { params: { uid }, query: { mailbox, folder } }),
  );
