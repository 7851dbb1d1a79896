import { useEffect, useMemo, useRef, useState } from 'preact/hooks';
import { lang } from '#core/language.ts';
import { fitHtmlMailToFrame, readFrameDocument, type Reading } from './frame-document.ts';

interface LetterFrameProps extends Reading {
  html: string;
  /** Hears of each document once it can be reached. */
  onDocument: (letter: Document) => void;
}

function keepFitted(frame: HTMLIFrameElement, body: HTMLElement): () => void {
  let scheduled = 0;
  function fit() {
    // The well keeps the height while the frame is measured, so that the page does not jump.
    frame.parentElement?.style.setProperty('height', `${fitHtmlMailToFrame(frame, body)}px`);
  }
  function fitSoon() {
    cancelAnimationFrame(scheduled);
    scheduled = requestAnimationFrame(fit);
  }
  const sizes = new ResizeObserver(fitSoon);
  for (const element of [frame, body]) sizes.observe(element);
  fit();
  return () => {
    sizes.disconnect();
    cancelAnimationFrame(scheduled);
  };
}

/** The frame's `load` waits for every remote image, which on a slow network would leave the letter cut off for long. */
function whenParsed(frame: HTMLIFrameElement, hear: (body: HTMLElement) => void): () => void {
  let scheduled = requestAnimationFrame(function look() {
    const letter = frame.contentDocument;
    if (letter?.URL === 'about:srcdoc' && letter.readyState !== 'loading') hear(letter.body);
    else scheduled = requestAnimationFrame(look);
  });
  return () => cancelAnimationFrame(scheduled);
}

/** The sandbox lets no script run, while the page can still measure the letter and follow its selection. */
export function LetterFrame({ html, theme, withHistory, withRemoteImages, onDocument }: LetterFrameProps) {
  const frame = useRef<HTMLIFrameElement>(null);
  const [body, setBody] = useState<HTMLElement>();
  const source = useMemo(
    () => readFrameDocument(html, { theme, withHistory, withRemoteImages }),
    [html, theme, withHistory, withRemoteImages],
  );

  useEffect(() => (frame.current ? whenParsed(frame.current, setBody) : undefined), [source]);
  useEffect(() => {
    if (!frame.current || !body) return undefined;
    onDocument(body.ownerDocument);
    return keepFitted(frame.current, body);
  }, [body]);

  return (
    <div class="read-well">
      {/* A new frame for each document: loading another into the old one would add a step to the history. */}
      <iframe
        key={source}
        ref={frame}
        id="readFrame"
        title={lang('Message body', 'Maandishi ya ujumbe')}
        sandbox="allow-same-origin allow-popups allow-popups-to-escape-sandbox"
        srcdoc={source}
      />
    </div>
  );
}
