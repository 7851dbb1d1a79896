import { signal } from '@preact/signals';
import { cleanFileName } from '#contract/files/file-name.ts';
import { lang } from '#core/language.ts';
import { mountDialog } from '#ui/overlay/open-dialog.tsx';
import type { View, ViewOptions } from './view-state.ts';
import { ViewerOverlay } from './viewer-overlay.tsx';

/** Writing into a frame raises no event when the title is set, so it is sampled. */
const TITLE_SAMPLES_MS = [300, 1200, 3000];

const loadContent = () => import('./view-content.ts');

function adoptFrameTitle(view: View): void {
  const title = view.frame.contentDocument?.title.trim();
  if (view.destroyed || view.titleAdopted || !title || /^Preparing document/i.test(title)) return;
  view.titleAdopted = true;
  view.title.value = title;
  view.fileName ||= cleanFileName(title);
}

function loadOutput(view: View) {
  // A document that is saved between two samples still gets its own name.
  adoptFrameTitle(view);
  return import('./view-output.ts');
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
    titleAdopted: false,
    title: signal(title || lang('Document', 'Hati')),
    message: signal(''),
    navigate: async (address) => (await loadContent()).navigate(view, address),
    showPdf: async (...pdf) => (await loadContent()).showPdf(view, ...pdf),
    print: async () => (await loadOutput(view)).print(view),
    save: async () => (await loadOutput(view)).save(view),
    openInBrowser: async () => (await loadOutput(view)).openInBrowser(view),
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
  for (const delay of TITLE_SAMPLES_MS) setTimeout(adoptFrameTitle, delay, view);

  document.addEventListener('keydown', closeOnEscape, true);
  void dialog.outcome.then(() => {
    view.destroyed = true;
    document.removeEventListener('keydown', closeOnEscape, true);
  });
  return view;
}
