/*
 * Shows the current preview in a full-size dialog: progress while the bytes are fetched, a retry
 * if that failed, and otherwise the drawn file. The content is drawn straight into a DOM element
 * that Preact leaves empty, and one zoom controller serves both the buttons and the stage. The
 * sheet follows `shownPreview` and closes itself when that is cleared. Jobs started from its
 * buttons report on the card inside it.
 */
import { Download, ExternalLink, FileX, ZoomIn, ZoomOut } from 'lucide-preact';
import { useEffect, useRef, useState } from 'preact/hooks';
import { lang } from '#core/language.ts';
import { Button, IconButton } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { Progress } from '#ui/feedback/progress.tsx';
import { Dialog } from '#ui/overlay/dialog.tsx';
import { openSheet } from '../frame/sheets.ts';
import { createZoom } from '../zoom/zoom-controller.ts';
import {
  downloadFile,
  type HeldFile,
  isJobRunning,
  openWithApp,
  type Preview,
  shownPreview,
} from './attachment-jobs.ts';
import { handsFilesToDevice } from './device-files.ts';
import { JOB_LOOKS, JobCard } from './job-card.tsx';

type Content = NonNullable<Preview['content']>;
type Zoom = ReturnType<typeof createZoom>;

async function draw({ kind, blob }: Content, paper: HTMLElement): Promise<void> {
  if (kind === 'pdf') {
    // Imported here so that the PDF code loads only when a PDF is drawn.
    const { openPdf, drawPages } = await import('#documents/viewer/pdf-pages.ts');
    // The last argument grows with the screen's density up to 3: a ratio of 1 gives 1.5, 2 gives
    // 3, and 3 would give 4.5 but is held at 3.
    return drawPages(await openPdf({ data: await blob.arrayBuffer() }), paper, Math.min(3, devicePixelRatio * 1.5));
  }
  // Set as `textContent`, so markup in the file appears as text and is not parsed.
  if (kind === 'text')
    return paper.append(Object.assign(document.createElement('pre'), { textContent: await blob.text() }));
  const image = Object.assign(new Image(), { alt: '', src: URL.createObjectURL(blob) });
  // Once decoded, the picture no longer needs its URL. `finally` releases it after a failure too,
  // and the rejection still reaches `Stage`.
  await image.decode().finally(() => URL.revokeObjectURL(image.src));
  paper.append(image);
}

/**
 * A percentage of 42.6 reads as 43%; an absent or zero one shows no figure.
 */
function Waiting({ phase, percent }: { phase: 'busy' | 'opening'; percent?: number | undefined }) {
  return (
    <div class="att-preview-wait" role="status">
      <Progress label={JOB_LOOKS[phase].title()} value={percent} detail={percent ? `${Math.round(percent)}%` : ''} />
    </div>
  );
}

function Failed({ retry }: { retry: () => unknown }) {
  const title = lang('This file could not be shown', 'Imeshindwa kuonyesha faili hili');
  return <EmptyState icon={FileX} title={title} action={<Button onClick={retry}>{WORDS.retry()}</Button>} />;
}

function Stage({ content, zoom }: { content: Content; zoom: Zoom }) {
  const host = useRef<HTMLDivElement>(null);
  const paper = useRef<HTMLDivElement>(null);
  const [hasFailed, setFailed] = useState(false);
  useEffect(() => {
    // Both refs are empty while `Failed` stands in for the stage. A retry resets `hasFailed`,
    // which renders the stage again and, as a dependency, runs this effect again to draw anew.
    if (!host.current || !paper.current) return undefined;
    // Preact does not know of the drawn nodes, so they must be removed by hand before other
    // content is drawn.
    paper.current.replaceChildren();
    draw(content, paper.current).catch(() => setFailed(true));
    // What `mount` returns serves as the effect's cleanup.
    return zoom.mount(host.current);
  }, [content, hasFailed]);

  if (hasFailed) return <Failed retry={() => setFailed(false)} />;
  return (
    <div id="mailAttachStage" class="zoom-host" ref={host}>
      <div class="att-preview-paper" ref={paper} />
      <Waiting phase="opening" />
    </div>
  );
}

function Tools({ file, zoom }: { file: HeldFile; zoom: Zoom }) {
  // The bytes are at hand, so this job goes straight to saving.
  const save = () => downloadFile(file.name, () => Promise.resolve(file.blob));
  return (
    <>
      <IconButton icon={ZoomOut} size="small" label={lang('Zoom out', 'Punguza')} onClick={zoom.zoomOut} />
      <IconButton icon={ZoomIn} size="small" label={lang('Zoom in', 'Kuza')} onClick={zoom.zoomIn} />
      {handsFilesToDevice() && (
        <Button id="openAttachNative" size="small" icon={ExternalLink} onClick={() => openWithApp(file)}>
          {lang('Open with app', 'Fungua kwa programu')}
        </Button>
      )}
      <Button id="downloadAttachPreview" size="small" icon={Download} disabled={isJobRunning()} onClick={save}>
        {WORDS.download()}
      </Button>
    </>
  );
}

function PreviewSheet({ close }: { close: () => void }) {
  // Passed as an initializer, so each sheet creates its controller once and keeps it across
  // renders.
  const [zoom] = useState(createZoom);
  const preview = shownPreview.value;
  // The preview can vanish while the sheet is open, as when the fetched bytes turn out not to be
  // showable and `openFile` hands the file over instead.
  useEffect(() => {
    if (!preview) close();
  }, [preview]);
  // The defaults cover the render between the preview's clearing and the sheet's closing.
  const { name = '', content, retry, percent } = preview ?? {};
  const tools = content && <Tools file={{ name, blob: content.blob }} zoom={zoom} />;
  return (
    <Dialog title={name} size="full" class="att-preview" flush actions={tools}>
      {content && <Stage content={content} zoom={zoom} />}
      {!content && (retry ? <Failed retry={retry} /> : <Waiting phase="busy" percent={percent} />)}
      <JobCard />
    </Dialog>
  );
}

export const openPreviewSheet = () => openSheet((close) => <PreviewSheet close={close} />);
