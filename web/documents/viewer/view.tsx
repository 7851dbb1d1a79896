import { signal } from '@preact/signals';
import { cleanFileName } from '#contract/file-name.ts';
import { lang } from '#core/language.ts';
import { mountDialog } from '#ui/overlay/open-dialog.tsx';
import type { View, ViewOptions } from './view-state.ts';
import { ViewerOverlay } from './viewer-overlay.tsx';

/** Writing into a frame raises no event when the title is set, so it is sampled. */
const TITLE_SAMPLES_MS = [300, 1200, 3000];

const loadOutput = () => import('./view-output.ts');
const loadContent = () => import('./view-content.ts');

function sampleTitle(view: View): void {
  const samples = TITLE_SAMPLES_MS.map((delay) => setTimeout(adoptFrameTitle, delay));

  function adoptFrameTitle() {
    const title = view.frame.contentDocument?.title.trim();
    if (view.destroyed || !title || /^Preparing document/i.test(title)) return;
    for (const sample of samples) clearTimeout(sample);
    view.title.value = title;
    view.fileName ||= cleanFileName(title);
  }
}

/** Opens an empty overlay whose frame can be written into at once. */
export function openView({ title, fileName = '', publicUrl = '' }: ViewOptions = {}): View {
  // Without a source the frame has its empty document from the start, and no later load wipes it.
  const frame = Object.assign(document.createElement('iframe'), {
    className: 'vxdv-frame',
    title: title || 'Document',
  });

  const view: View = {
    frame,
    kind: 'html',
    fileName,
    publicUrl,
    currentUrl: 'about:blank',
    destroyed: false,
    title: signal(title || lang('Document', 'Hati')),
    message: signal(''),
    navigate: async (address) => (await loadContent()).navigate(view, address),
    showPdf: async (...pdf) => (await loadContent()).showPdf(view, ...pdf),
    print: async () => (await loadOutput()).print(view),
    save: async () => (await loadOutput()).save(view),
    openInBrowser: async () => (await loadOutput()).openInBrowser(view),
    close() {
      view.destroyed = true;
      dialog.close();
    },
  };

  function closeOnEscape(event: KeyboardEvent) {
    if (event.key !== 'Escape') return;
    event.stopPropagation();
    view.close();
  }

  /** A print call on the frame's own window must go the overlay's way too. */
  function bindFrameWindow() {
    const frameWindow = frame.contentDocument?.defaultView;
    if (!frameWindow) return;
    frameWindow.addEventListener('keydown', closeOnEscape);
    if (frameWindow.print === printThroughView) return;
    view.nativePrint = frameWindow.print.bind(frameWindow);
    frameWindow.print = printThroughView;
  }

  const printThroughView = () => void view.print();
  const dialog = mountDialog(() => <ViewerOverlay view={view} />);
  bindFrameWindow();
  frame.addEventListener('load', bindFrameWindow);
  sampleTitle(view);

  document.addEventListener('keydown', closeOnEscape, true);
  void dialog.outcome.then(() => {
    view.destroyed = true;
    document.removeEventListener('keydown', closeOnEscape, true);
  });
  return view;
}
