/*
 * Keeps one progress card over the page during a sending and turns it into the outcome at the end.
 * The card reads its words and look from a module signal, so code outside the component can change
 * it while it is open. Callers show the progress first and finish it afterwards; the card then
 * closes itself after a short hold.
 */
import { signal } from '@preact/signals';
import { Check, Send, X } from 'lucide-preact';
import { lang } from '#core/language.ts';
import { IconBox } from '#ui/display/icon-box.tsx';
import { Progress } from '#ui/feedback/progress.tsx';
import { Dialog } from '#ui/overlay/dialog.tsx';
import { type DialogHandle, mountDialog } from '#ui/overlay/open-dialog.tsx';
import { Row, Stack } from '#ui/screen/layout.tsx';

const LOOKS = {
  sending: { icon: Send, tone: 'accent' },
  sent: { icon: Check, tone: 'success' },
  failed: { icon: X, tone: 'danger' },
} as const;

const shown = signal<{ stage: keyof typeof LOOKS; title: string; sub: string }>({
  stage: 'sending',
  title: '',
  sub: '',
});
/**
 * Undefined means that no card is open, which is what decides between mounting and reusing one.
 */
let card: DialogHandle<void> | undefined;
let closing: ReturnType<typeof setTimeout> | undefined;

function ProgressCard() {
  const { stage, title, sub } = shown.value;
  return (
    <Dialog title={title} size="small" dismissible={false}>
      <Stack>
        <Row wrap={false}>
          <IconBox {...LOOKS[stage]} />
          <p role="status">{sub}</p>
        </Row>
        {stage === 'sending' && <Progress label={title} />}
      </Stack>
    </Dialog>
  );
}

/** Covers the page while messages go out. */
export function showSmsProgress({
  title = lang('Sending SMS…', 'Inatuma SMS…'),
  sub = lang('Please wait — don’t close this page.', 'Tafadhali subiri — usifunge ukurasa.'),
} = {}): void {
  // A new sending may start while the last outcome is still held on screen. Without this, the
  // earlier timer would close the card in the middle of the new sending.
  clearTimeout(closing);
  shown.value = { stage: 'sending', title, sub };
  // An open card is reused and simply redraws from the signal, so a second call does not stack
  // another dialog.
  card ??= mountDialog(() => <ProgressCard />);
}

/** The outcome of a sending that must not look complete. */
export const someNotSent = () => lang('Some SMS were not sent', 'Baadhi ya SMS hazikutumwa');

/** Shows the outcome on the same card, and then takes it away. */
export function finishSmsProgress({ ok = true, title = '', sub = '', holdMs = 1400 }): void {
  shown.value = { stage: ok ? 'sent' : 'failed', title, sub };
  // With the default hold the outcome stays for 1400 ms. Clearing the handle after closing lets
  // the next sending mount a fresh card.
  closing = setTimeout(() => {
    card?.close();
    card = undefined;
  }, holdMs);
}
