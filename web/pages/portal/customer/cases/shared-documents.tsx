/*
 * Lists the documents a client may see and opens or saves their content. Both download functions
 * fetch a SharedFile and leave the rest to present, which reports a failure, follows an external
 * address, shows a PDF in the viewer or saves the file. The case workspace and the cases page
 * share the list, and remarks use the same download for their attachments.
 */
import type { SharedDocument, SharedFile } from '#contract/customer-portal/case-requests.ts';
import { inWords } from '#contract/wording.ts';
import { dotted } from '#core/dotted.ts';
import { base64ToBytes } from '#core/files/base64.ts';
import { showableFile } from '#core/files/open-uploaded-file.ts';
import { saveFile } from '#core/files/save-file.ts';
import { lang } from '#core/language.ts';
import { openExternal } from '#core/outside-text/safe-url.ts';
import { failureText, type Result } from '#core/requests/request.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { CASE_DOCUMENT_CATEGORIES } from '#features/case-document-categories.ts';
import { openAnsweredPage } from '#ui/actions/answered-page.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Item, ShortList } from '#ui/display/item-list.tsx';
import { vxAlert } from '#ui/overlay/questions.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { portal } from '../session/visit.ts';
import { CASE_WORDS, displayLabel } from './case-words.ts';

const categories = vocabulary<string>(CASE_DOCUMENT_CATEGORIES);

/**
 * Every way out ends in something the client can see, so callers need not look at the result. The
 * failed text serves both a refused request and a reply without content.
 */
async function present(result: Result<SharedFile>, defaultName: string, failed: string): Promise<unknown> {
  if (!result.ok) return vxAlert(failureText(result, failed));
  const { externalUrl, fileData, fileName, title } = result.data;
  // An external address wins over file data, and nothing is decoded in that case.
  if (externalUrl) return openAnsweredPage(externalUrl);
  if (!fileData) return vxAlert(failed);
  const name = fileName || title || defaultName;
  const file = new Blob([base64ToBytes(fileData)]);
  const showable = await showableFile(file);
  // Only what showableFile finds to be a PDF goes to the viewer. Other kinds, and content it gives
  // no answer for, are saved under the name chosen above. The check is on the result for the
  // content, so a file merely named .pdf does not qualify by its name.
  if (showable?.extension !== 'pdf') return saveFile(file, name);
  // Imported at this point so that the viewer's code is loaded only once there is a PDF to show.
  return (await import('#documents/document-viewer.ts')).VexlaDocViewer.openPdfBlob(showable.blob, name);
}

export async function downloadDocument(documentId: string): Promise<void> {
  const result = await portal.call('GET /portals/customer/matters/documents/:documentId/content', {
    params: { documentId },
  });
  await present(result, 'document.bin', lang('Could not download document', 'Imeshindwa kupakua hati'));
}

export async function downloadReport(reportId: string): Promise<void> {
  const result = await portal.call('GET /portals/customer/engagement-reports/:reportId/pdf', { params: { reportId } });
  await present(result, 'engagement-report.pdf', lang('Could not download report', 'Imeshindwa kupakua ripoti'));
}

function DocumentRow({
  documentId,
  title,
  category = '',
  matterTitle,
  matterNo,
  publishedAt,
  externalUrl,
  downloadable,
}: SharedDocument) {
  // A downloadable document is fetched by its id even if it also has an external address. The
  // address is used only when the document is not downloadable, and with neither the button still
  // tries the download.
  const link = downloadable ? undefined : externalUrl;
  // Gives, say, "Land claim (M-12)", or just the title without a number. A number alone is not
  // shown.
  const ofCase = matterTitle && displayLabel(matterTitle) + (matterNo ? ` (${matterNo})` : '');
  const button = (
    <Button size="small" onClick={() => (link ? openExternal(link) : downloadDocument(documentId))}>
      {link ? WORDS.open() : WORDS.download()}
    </Button>
  );
  return (
    <Item
      title={displayLabel(title)}
      detail={dotted(inWords(categories.label(displayLabel(category))), ofCase, formatCalendarDate(publishedAt))}
      trailing={button}
    />
  );
}

export function SharedDocuments({ documents = [] }: { documents: SharedDocument[] | undefined }) {
  // Infinity lifts the short list's limit, so all documents are listed at once.
  return (
    <ShortList most={Infinity} empty={CASE_WORDS.nothingYet()}>
      {documents.map((document) => (
        <DocumentRow key={document.documentId} {...document} />
      ))}
    </ShortList>
  );
}
