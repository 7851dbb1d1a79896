/*
 * Shows one document as a rendered PDF in a dialog, with actions to print, edit, download and send
 * it. Opening the dialog fetches the PDF as a blob; once that has loaded, the pages are drawn into
 * an element on the page. Fetching and drawing can fail separately, and both end in the same
 * message. The wizard and the send dialog take over from here when the user goes on to edit or
 * send.
 */
import { Download, Maximize2, Pencil, Send } from 'lucide-preact';
import { useEffect, useRef, useState } from 'preact/hooks';
import type { BusinessDocument } from '#contract/filing-pro/business-document.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { useResource } from '#core/requests/resource.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { drawPages, openPdf } from '#documents/viewer/pdf-pages.ts';
import { Button, IconButton } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { Dialog } from '#ui/overlay/dialog.tsx';
import { openDialog, forDialog } from '#ui/overlay/open-dialog.tsx';
import { designName, displayTitle, typeName } from './document-data.ts';
import { downloadPdf, fetchPdf, showPdf } from './document-requests.ts';
import { openSendDialog } from './send-dialog.tsx';
import './document-list.css';

const previewFailed = () => lang('PDF preview failed', 'Imeshindwa kuonyesha PDF');

/** Drawn by the page, since a phone shows no PDF in a frame. */
function PdfPages({ pdf }: { pdf: Blob }) {
  const pages = useRef<HTMLDivElement>(null);
  const [hasFailed, setFailed] = useState(false);
  useEffect(() => {
    async function draw() {
      // Opening the file is asynchronous, so the dialog may have closed by the time it finishes.
      // The ref is then null and drawing is skipped.
      const opened = await openPdf({ data: await pdf.arrayBuffer() });
      if (pages.current) await drawPages(opened, pages.current, 2);
    }
    // A rejection inside an effect would not reach the component by itself. Catching it here turns
    // a damaged or unreadable file into the notice below in place of a blank area.
    draw().catch(() => setFailed(true));
  }, [pdf]);
  if (hasFailed) return <Notice tone="danger">{previewFailed()}</Notice>;
  return (
    <div
      ref={pages}
      id="dgPdfPreviewWrap"
      class="document-pdf"
      role="img"
      aria-label={lang('PDF Preview', 'Onyesho la PDF')}
      tabIndex={0}
    />
  );
}

function DocumentDetail({ document, close }: { document: BusinessDocument; close: () => void }) {
  const { documentId, referenceNumber } = document;
  // Fetched through a resource so that Loaded can cover the waiting and the failed request;
  // PdfPages is mounted only with a blob in hand.
  const pdf = useResource(() => fetchPdf(documentId));
  // The wizard is loaded only when editing starts. It is handed this dialog's close function, so
  // it can dismiss the preview, which shows the PDF as fetched before the edit.
  const edit = async () => (await forDialog(import('./wizard/wizard-dialog.tsx')))?.editDocument(documentId, close);
  return (
    <Dialog
      id="dgDocDetailModal"
      size="large"
      title={displayTitle(document)}
      description={dotted(
        typeName(document.documentType),
        referenceNumber,
        designName(document.templateDesign),
        formatCalendarDate(document.createdAt),
      )}
      actions={
        <IconButton
          icon={Maximize2}
          label={lang('Open to print', 'Fungua ili kuchapisha')}
          onClick={() => showPdf(documentId, typeName(document.documentType), 'preview')}
        />
      }
      footer={
        <>
          <Button icon={Pencil} onClick={edit}>
            {WORDS.edit()}
          </Button>
          <Button icon={Download} onClick={() => downloadPdf(documentId)}>
            PDF
          </Button>
          <Button variant="primary" icon={Send} onClick={() => void openSendDialog(document)}>
            {WORDS.send()}
          </Button>
        </>
      }
    >
      <Loaded resource={pdf} failed={previewFailed()}>
        {(file) => <PdfPages pdf={file} />}
      </Loaded>
    </Dialog>
  );
}

/**
 * The close function comes from openDialog and is passed down, as the component has no other way
 * to dismiss itself.
 */
export const openDocumentDetail = (document: BusinessDocument) =>
  openDialog((close) => <DocumentDetail document={document} close={close} />);
