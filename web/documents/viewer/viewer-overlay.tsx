/*
 * Draws the frame of a document viewer: a bar of buttons wired straight to the view's own methods,
 * and a body that holds the view's iframe. While the view has a message, the body is hidden and
 * the message stands in its place.
 */
import { Download, ExternalLink, Printer, X } from 'lucide-preact';
import { useLayoutEffect, useRef } from 'preact/hooks';
import { lang } from '#core/language.ts';
import { isInstalledAppShell } from '#core/surface/surface.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import type { View } from './view-state.ts';
import './viewer-overlay.css';

export function ViewerOverlay({ view }: { view: View }) {
  const holder = useRef<HTMLDivElement>(null);
  // The iframe exists before this component is drawn, so it is appended by hand. It must stay in
  // this one holder: a browser reloads an iframe that is taken out and put back, which would lose
  // anything written into it.
  useLayoutEffect(() => holder.current?.append(view.frame), [view]);

  return (
    <div class="vxdv-root" role="dialog" aria-modal="true" aria-label={view.title.value} tabIndex={-1}>
      <div class="vxdv-bar">
        <h2 class="vxdv-title">{view.title}</h2>
        <Button class="vxdv-primary" variant="primary" icon={Printer} onClick={view.print}>
          {WORDS.print()}
        </Button>
        <Button icon={Download} onClick={view.save}>
          {lang('Save PDF', 'Hifadhi PDF')}
        </Button>
        {isInstalledAppShell() && (
          <Button icon={ExternalLink} onClick={view.openInBrowser}>
            {lang('Open in browser', 'Fungua kwenye kivinjari')}
          </Button>
        )}
        <Button icon={X} onClick={view.close}>
          {WORDS.close()}
        </Button>
      </div>
      <div class="vxdv-body" ref={holder} hidden={view.message.value !== ''} />
      {view.message.value && (
        <p class="vxdv-message" role="status">
          {view.message}
        </p>
      )}
    </div>
  );
}
