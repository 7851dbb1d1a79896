/*
 * Takes a finished `Output` to the screen, a PDF file, the printer, Excel or email. `deliver`
 * chooses the route, and the preview dialog offers the same routes as buttons. The dialog first
 * shows the paper as live markup; its Preview button captures a PDF, whose pages then take the
 * markup's place.
 */
import { useSignal } from '@preact/signals';
import { Download, Eye, FileSpreadsheet, Mail, Printer } from 'lucide-preact';
import { render } from 'preact';
import { useLayoutEffect, useRef } from 'preact/hooks';
import { lang } from '#core/language.ts';
import { capturePdf } from '#documents/pdf/capture-pdf.ts';
import { downloadPaper, printPaper } from '#features/microfinance/papers/paper-output.ts';
import { OnScreen } from '#features/microfinance/papers/paper-table.tsx';
import type { Paper } from '#features/microfinance/papers/paper.tsx';
import { ActionButtons } from '#ui/actions/action-buttons.tsx';
import { askAndSend } from '#ui/actions/ask-and-send.ts';
import { WORDS } from '#ui/common-words.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { Dialog } from '#ui/overlay/dialog.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { isPhoneLayout } from '#ui/theme/phone-layout.ts';
import screenStyles from './preview.css?inline';

const PDF_SCALE = 2;

export type OutputAction = 'preview' | 'excel' | 'pdf' | 'print' | 'email';

/** A report or a form that is ready to be shown, saved or sent. */
export interface Output {
  paper: Paper;
  fileName: string;
  onDownloaded?: () => void;
  saveExcel?: () => Promise<void>;
  /**
   * Holds just the parts that differ between outputs; `email` adds the question and the success
   * message.
   */
  sending?: Pick<Parameters<typeof askAndSend>[0], 'request' | 'failure'>;
}

async function download({ paper, fileName, onDownloaded }: Output): Promise<void> {
  // The callback waits for a truthy result from `downloadPaper`, so a download that reports false
  // does not trigger it.
  if (await downloadPaper(paper, fileName)) onDownloaded?.();
}

async function email({ sending }: Output): Promise<void> {
  if (!sending) return;
  await askAndSend({
    question: lang('Email address to send to:', 'Barua pepe ya kutuma:'),
    success: lang('Sent.', 'Imetumwa.'),
    ...sending,
  });
}

async function drawPdf(pdf: Blob, container: HTMLElement): Promise<void> {
  // Imported here so that the PDF viewer is loaded only once there are pages to draw.
  const { drawPages, openPdf } = await import('#documents/viewer/pdf-pages.ts');
  await drawPages(await openPdf({ data: await pdf.arrayBuffer() }), container, PDF_SCALE);
}

/**
 * Returns undefined so that, used as a catch handler, it lets `showPages` fall back to the
 * previous PDF.
 */
function sayPreviewFailed(): undefined {
  toast(lang('Failed to build report.', 'Imeshindwa.'), 'error');
}

/** Shows the paper, or the pages of its PDF, apart from the page's own styles. */
function PaperView({ paper, pdf }: { paper: Paper; pdf: Blob | undefined }) {
  const host = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => {
    // A host accepts `attachShadow` only once and throws on a second call, so later runs of the
    // effect must reuse the existing root.
    const root = host.current?.shadowRoot ?? host.current?.attachShadow({ mode: 'open' });
    if (!root) return undefined;
    const styleSheet = new CSSStyleSheet();
    // The paper's styles come last, so they win over the screen styles at equal specificity.
    styleSheet.replaceSync(screenStyles + paper.styles);
    // Assigning a fresh array replaces the earlier sheet; adding to it would let the styles of old
    // papers pile up.
    root.adoptedStyleSheets = [styleSheet];
    const box = Object.assign(document.createElement('div'), {
      className: pdf ? 'pages' : `sheet ${paper.orientation}`,
    });
    // Each run gets its own box. If an older PDF is still being drawn, its pages land in the
    // detached box and do not mix with the new content.
    root.replaceChildren(box);
    if (pdf) drawPdf(pdf, box).catch(sayPreviewFailed);
    else render(<OnScreen.Provider value>{paper.content}</OnScreen.Provider>, box);
    // The content was rendered as a separate Preact root, which the dialog's own tree does not
    // unmount, so it is taken down here.
    return () => render(null, box);
  }, [paper, pdf]);
  return <div id="mfRptBody" ref={host} />;
}

function Preview({ output }: { output: Output }) {
  const { paper, fileName, saveExcel, sending } = output;
  const pdf = useSignal<Blob>();

  async function showPages() {
    const progressTitle = lang('Building preview…', 'Inatengeneza onyesho…');
    // A failed first capture leaves the live markup in place, and a failed refresh keeps the last
    // pages. A successful one yields a new Blob, which makes the effect in `PaperView` run again.
    pdf.value = (await capturePdf({ ...paper, progressTitle }).catch(sayPreviewFailed)) ?? pdf.value;
  }

  // Excel and Email take a place only when the output carries the means for them.
  const actions = [
    { label: 'PDF', icon: Download, run: () => download(output) },
    { label: WORDS.print(), icon: Printer, run: () => printPaper(paper, fileName) },
    saveExcel && { label: 'Excel', icon: FileSpreadsheet, run: saveExcel },
    sending && { label: 'Email', icon: Mail, run: () => email(output) },
    { label: lang('Preview', 'Tazama'), hint: lang('Refresh preview', 'Onyesha upya'), icon: Eye, run: showPages },
  ];
  const footer = <ActionButtons actions={actions} size="medium" inline={isPhoneLayout.value ? 2 : undefined} />;
  return (
    <Dialog id="mfRptModal" title={paper.title} size="wide" flush footer={footer}>
      <PaperView paper={paper} pdf={pdf.value} />
    </Dialog>
  );
}

/** An action that the output lacks opens its preview. */
export async function deliver(output: Output, action: OutputAction = 'preview'): Promise<void> {
  if (action === 'pdf') return download(output);
  if (action === 'print') return printPaper(output.paper, output.fileName);
  if (action === 'excel' && output.saveExcel) return output.saveExcel();
  if (action === 'email' && output.sending) return email(output);
  // The dialog is not awaited, so for a preview the promise resolves without waiting for it to
  // close. The other routes resolve when their work is done.
  void openDialog(() => <Preview output={output} />);
}
