/*
 * Shows an open letter's body along with what surrounds it: the button for held images, a one-time
 * code, the attachments and the selection tools. A letter with bodyHtml goes to LetterFrame, any
 * other to PlainBody. The frame hands its Document back through setFramed, and from there it
 * reaches both the zoom and SelectionTools. Theme, history and image choices travel down together
 * as one reading.
 */
import { Copy, Image } from 'lucide-preact';
import type { ComponentChildren } from 'preact';
import { useLayoutEffect, useMemo, useRef, useState } from 'preact/hooks';
import type { MailMessage } from '#contract/mail/letter.ts';
import { lang } from '#core/language.ts';
import { sanitizeDraftHtml } from '#core/outside-text/sanitise-mail.ts';
import { theme } from '#shell/top-bar/appearance.ts';
import { Button } from '#ui/actions/button.tsx';
import { SafeHtml } from '#ui/display/safe-html.tsx';
import { Skeleton } from '#ui/feedback/skeleton.tsx';
import { AttachmentList } from '../attachments/attachment-list.tsx';
import { createZoom } from '../zoom/zoom-controller.ts';
import { copyAndTell } from './copy-letter.ts';
import { LetterFrame } from './letter-frame.tsx';
import { htmlToPlainText } from './letter-text.ts';
import { findOtpCode } from './one-time-code.ts';
import { hasQuotedLines, plainBodyOf, plainTextToNestedQuoteHtml } from './plain-quotes.ts';
import { stripQuotedHistoryText } from './quoted-history.ts';
import { SelectionTools } from './selection-tools.tsx';
import './letter-content.css';

/**
 * Catches text that is really a style sheet, such as "p{color:red}", so that PlainBody can hold it
 * back while the real body is on its way.
 */
const looksLikeStyleDump = (text: string) => /@media\b|@font-face|\{[^{}]*:[^{}]*[;}]/.test(text);

function CodeCard({ letter }: { letter: MailMessage }) {
  const { subject = '', bodyText, bodyHtml = '', body = '', bodyPending } = letter;
  // Searched only once the body has arrived, and remembered because turning HTML into text on
  // every render would be costly. The HTML is converted only if there is no bodyText, and body is
  // the last resort.
  const code = useMemo(
    () => !bodyPending && findOtpCode({ subject, text: bodyText || htmlToPlainText(bodyHtml) || body })?.code,
    [bodyPending, bodyText, bodyHtml],
  );
  // Covers the three ways of having no code: false while pending, undefined when none was found,
  // and an empty string.
  if (!code) return null;
  const label = lang('One-time code', 'Msimbo wa mara moja');
  return (
    <div class="otp-card" role="group" aria-label={label}>
      <div>
        <div class="muted">{label}</div>
        <div class="otp-digits" role="img" aria-label={code}>
          {code.split('').map((character) => (
            <span>{character}</span>
          ))}
        </div>
      </div>
      <Button
        id="readOtpCopy"
        icon={Copy}
        onClick={() => copyAndTell(code, lang('Code copied.', 'Msimbo umenakiliwa.'))}
      >
        {lang('Copy code', 'Nakili msimbo')}
      </Button>
    </div>
  );
}

/**
 * While the body is pending, whatever readable text there is stands in for it, unstripped and
 * marked busy. Folding the history and drawing nested quotes wait for the final text.
 */
function PlainBody({ letter, withHistory }: { letter: MailMessage; withHistory: boolean }) {
  const whole = plainBodyOf(letter);
  // The skeleton shows only when there is nothing worth reading yet. Once the letter is no longer
  // pending, even an empty body is drawn as it is.
  if (letter.bodyPending && (!whole.trim() || looksLikeStyleDump(whole))) return <Skeleton />;
  const text = withHistory || letter.bodyPending ? whole : stripQuotedHistoryText(whole);
  if (hasQuotedLines(text) && !letter.bodyPending) {
    // Here the text becomes markup, so it passes a sanitiser; the branch below leaves escaping to
    // Preact.
    return <SafeHtml class="thread-body" html={plainTextToNestedQuoteHtml(text)} sanitise={sanitizeDraftHtml} />;
  }
  return (
    <div class="thread-body" aria-busy={letter.bodyPending}>
      {text}
    </div>
  );
}

interface LetterContentProps {
  letter: MailMessage;
  withHistory: boolean;
  /** Stands just above the body. */
  children: ComponentChildren;
}

/** All of an open letter below its sender. Remote images are shown for this one opening only. */
export function LetterContent({ letter, withHistory, children }: LetterContentProps) {
  const [withRemoteImages, setWithRemoteImages] = useState(false);
  // Stays undefined for a plain letter. When the frame reports a new document, the effect below
  // runs again and mounts the zoom on that one.
  const [framed, setFramed] = useState<Document>();
  // createZoom is passed, not called, so Preact runs it once and the same controller lasts as long
  // as the component.
  const [zoom] = useState(createZoom);
  const host = useRef<HTMLDivElement>(null);
  // Bound before the letter shows: a pinch whose first touch is missed doesn't zoom.
  useLayoutEffect(() => (host.current ? zoom.mount(host.current, framed) : undefined), [framed]);

  // Falls to 0 once the reader has asked for the images, which also takes the button away.
  const held = withRemoteImages ? 0 : (letter.blockedRemoteImages ?? 0);
  // A change to any of these makes LetterFrame build a new document.
  const reading = { theme: theme.value, withHistory, withRemoteImages };
  return (
    <div class="letter-content">
      {held > 0 && (
        <Button
          id="showImages"
          size="small"
          icon={Image}
          title={lang(`Remote images held back: ${held}`, `Picha za nje zilizozuiwa: ${held}`)}
          onClick={() => setWithRemoteImages(true)}
        >
          {lang('Show images', 'Onyesha picha')}
        </Button>
      )}
      <CodeCard letter={letter} />
      <AttachmentList letter={letter} />
      {children}
      <div id="readZoomHost" class="zoom-host" ref={host}>
        <div>
          {letter.bodyHtml ? (
            <LetterFrame html={letter.bodyHtml} {...reading} onDocument={setFramed} />
          ) : (
            <PlainBody letter={letter} withHistory={withHistory} />
          )}
        </div>
      </div>
      <SelectionTools host={host} framed={framed} />
    </div>
  );
}
