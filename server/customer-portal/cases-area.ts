/*
 * Serves the customer portal's legal matters: the summary, one matter, its documents, report PDFs
 * and messages to the firm. Each route first works out who is visiting with personAt and looks
 * records up in what publishedTo gives for that person, so anything outside it is refused as
 * missing, just like an id that does not exist. A message is stored as a comment on a published
 * thread, with its files saved as documents of the same matter.
 */
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { MOST_MESSAGE_BYTES, MOST_MESSAGE_FILES } from '#contract/customer-portal/case-requests.ts';
import { longText, requiredName, shortText } from '#contract/field-shapes.ts';
import { sumBy } from '#contract/money.ts';
import { threadComments } from '#server/attorneys/cases/activities-area.ts';
import { reportFileName, reportPdf } from '#server/attorneys/client-reports/report-records.ts';
import { documents } from '#server/attorneys/firm-records.ts';
import { defineArea } from '#server/platform/area.ts';
import { readStoredFile, storeFile } from '#server/platform/files.ts';
import { refuse } from '#server/platform/refuse.ts';
import { refuseAsMissing } from '#server/platform/store/collection.ts';
import { caseDetail, legalSummary, publishedTo, threadsOf } from './published-cases.ts';
import { customerPortal, isStaffView, personAt, type VisitContext } from './visitors.ts';

const { portalRoute } = customerPortal;
const inBase64 = (bytes: Uint8Array) => Buffer.from(bytes).toString('base64');

/**
 * The files list is required but may be empty. Its limit is on the number of files; their total
 * size can be judged only after decoding, in writeToFirm.
 */
const messageInput = v.object({
  kind: v.picklist(['matter', 'activity', 'task']),
  recordId: shortText,
  body: longText,
  files: v.pipe(
    v.array(v.object({ fileName: requiredName(), contentType: shortText, fileData: v.string() })),
    v.maxLength(
      MOST_MESSAGE_FILES,
      inBoth(['Up to 3 files per message.', 'Ujumbe mmoja unaweza kuwa na mafaili 3 au chini.']),
    ),
  ),
});

/**
 * All refusals come before the first write, so a message that is turned down leaves neither a file
 * nor a document behind.
 */
function writeToFirm(context: VisitContext, { kind, recordId, body, files }: v.InferOutput<typeof messageInput>) {
  if (isStaffView(context))
    refuse(403, 'read_only', [
      'You are viewing as the client, so you cannot write in their name.',
      'Anayetazama kama mteja hawezi kuandika kwa jina la mteja.',
    ]);
  const person = personAt(context);
  // Threads of activities go by the bare id, the others by kind and id, so matter "m1" becomes
  // "matter:m1".
  const activityId = kind === 'activity' ? recordId : `${kind}:${recordId}`;
  // The matter, title and addressee are taken from the thread found and not from the request, so a
  // client cannot attach a message to a matter of someone else.
  const { matterId, title, userId } =
    threadsOf(publishedTo(context, person)).find(({ threadId }) => threadId === activityId) ?? refuseAsMissing(kind);
  // Decoded once and used for both the size check and the storing. The spread leaves the base64
  // text out of what is passed on.
  const sent = files.map(({ fileData, ...file }) => ({ ...file, bytes: Buffer.from(fileData, 'base64') }));
  // A file without text is a valid message, and so is text without a file.
  if (!body && sent.length === 0)
    refuse(400, 'message_empty', ['Write a message or attach a file.', 'Andika ujumbe au ambatisha faili.']);
  // Measures the decoded bytes of all files together. Base64 is about a third longer, so the
  // request itself is larger than this limit.
  if (sumBy(sent, ({ bytes }) => bytes.length) > MOST_MESSAGE_BYTES)
    refuse(413, 'files_too_large', [
      'Files are too big — together up to 7 MB.',
      'Mafaili ni makubwa mno — jumla hadi MB 7.',
    ]);

  const attachments = sent.map(({ fileName, contentType, bytes }) => {
    // The file is stored while the record's fields are being worked out, so the record is inserted
    // with a storedName that already exists. It is marked visible to the client, who sent it.
    const { documentId } = documents.insert(context, {
      matterId,
      fileName,
      contentType,
      clientId: person.client?.clientId,
      title: fileName,
      category: 'correspondence',
      clientVisible: true,
      storedName: storeFile(context, { name: fileName, bytes }).fileName,
      sizeBytes: bytes.length,
      uploadedByName: person.name,
    });
    return { documentId, title: fileName };
  });
  const author = { authorKind: 'client', authorName: person.name, clientName: person.name };
  // Comes after the attachments because it refers to them by documentId.
  threadComments.insert(context, {
    ...author,
    activityId,
    matterId,
    body,
    attachments,
    threadKind: kind,
    activityPurpose: title,
    addressedToUserId: userId,
  });
  return { ok: true };
}

/** A file goes out when it is published itself, or with the activity or report that it is attached to. */
function sharedDocument(context: VisitContext, documentId: string) {
  const published = publishedTo(context, personAt(context));
  // The ids attached to published activities and hearing reports count too, so a document that is
  // not published by itself can still be opened from there.
  const isShared =
    published.documents.some((document) => document.documentId === documentId) ||
    [...published.activities, ...published.hearingReports].some(({ attachmentFileIds }) =>
      attachmentFileIds?.includes(documentId),
    );
  // The full record is fetched only once the id has passed the check above.
  return isShared ? documents.get(context, documentId) : refuseAsMissing('document');
}

export const portalCasesArea = defineArea({
  modules: [],
  routes: [
    portalRoute('GET /portals/customer/matters', (context) => legalSummary(context, personAt(context))),
    portalRoute('GET /portals/customer/matters/:matterId', (context) => {
      const person = personAt(context);
      const published = publishedTo(context, person);
      // Searches the published cases, so a matter that exists but is not published gives the same
      // answer as an unknown id.
      const matter =
        published.cases.find(({ matterId }) => matterId === context.params.matterId) ?? refuseAsMissing('matter');
      return { matter: caseDetail(context, person, published, matter) };
    }),
    portalRoute('GET /portals/customer/matters/documents/:documentId/content', (context) => {
      const { storedName, externalUrl, title, fileName, contentType } = sharedDocument(
        context,
        context.params.documentId,
      );
      // A stored file travels as base64 inside the answer. A document without one gives just its
      // external link, with no title or file data.
      return storedName
        ? { title, fileName, contentType, fileData: inBase64(readStoredFile(context, storedName)) }
        : { externalUrl };
    }),
    portalRoute('GET /portals/customer/engagement-reports/:reportId/pdf', (context) => {
      const { reports } = publishedTo(context, personAt(context));
      // The PDF is made on request, and only for a report found among those published to this
      // visitor.
      const report = reports.find(({ reportId }) => reportId === context.params.reportId) ?? refuseAsMissing('report');
      return {
        fileName: `${reportFileName(report)}.pdf`,
        contentType: 'application/pdf',
        fileData: inBase64(reportPdf(context, report)),
      };
    }),
    portalRoute('POST /portals/customer/messages', { body: messageInput }, (context) =>
      writeToFirm(context, context.body),
    ),
  ],
});
