/*
 * Shows the files of one document and lets them be read, added and removed through a shared list
 * widget. The document's id steers it all: it decides what is fetched, whether uploading is
 * enabled and which hint an empty list shows.
 */
import { lang } from '#core/language.ts';
import { succeed } from '#core/requests/request.ts';
import { useResource } from '#core/requests/resource.ts';
import {
  deleteAttachment,
  type DocumentAttachment,
  fetchAttachmentFile,
  fetchAttachments,
  MAX_ATTACHMENT_BYTES,
  uploadAttachment,
} from '#features/document-attachments.ts';
import { AttachmentList } from '#widgets/attachment-list.tsx';

/** Receipts and supporting files of a stored document. Without an id there is nothing to attach them to yet. */
export function Attachments({ invoiceId = '' }: { invoiceId?: string | undefined }) {
  // Without an id the answer is an empty list and no request is made. The id is a dependency, so a
  // document that has just been saved gets its own list.
  const attachments = useResource(async () => (invoiceId ? fetchAttachments(invoiceId) : succeed([])), [invoiceId]);
  // The size is written out in both texts, apart from the constant that sets the limit, so change
  // them together.
  const empty = invoiceId
    ? lang(
        'Receipts or supporting documents, up to 10 MB each.',
        'Risiti au nyaraka za ushahidi, kila moja hadi MB 10.',
      )
    : lang(
        'Save the invoice first to attach receipts or supporting documents.',
        'Hifadhi ankara kwanza ili kuambatisha risiti au nyaraka za ushahidi.',
      );

  return (
    <AttachmentList<DocumentAttachment>
      source={attachments}
      describe={({ fileName, size }) => ({ name: fileName, size })}
      read={fetchAttachmentFile}
      upload={{
        send: (file) => uploadAttachment(invoiceId, file),
        maxBytes: MAX_ATTACHMENT_BYTES,
        disabled: !invoiceId,
        inputId: 'inv_attachInput',
      }}
      remove={(attachment) => deleteAttachment(invoiceId, attachment)}
      words={{ empty }}
    />
  );
}
