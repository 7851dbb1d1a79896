/*
 * Records one spoken take in a dialog and answers with the recording and its recognised words.
 * recordSpeech starts the take before it opens the dialog and hands over the promise, so LiveStage
 * can show that the microphone is starting. The button, the volume key and the time limit all end
 * in send, which stops the take and closes the dialog with the result.
 */
import { useSignal } from '@preact/signals';
import { Pause, Play } from 'lucide-preact';
import { useEffect, useRef } from 'preact/hooks';
import { MINUTE_MS } from '#contract/durations.ts';
import { lang } from '#core/language.ts';
import { Button } from '#ui/actions/button.tsx';
import { Text } from '#ui/display/text.tsx';
import { CancelButton, Dialog } from '#ui/overlay/dialog.tsx';
import { type CloseDialog, openDialog } from '#ui/overlay/open-dialog.tsx';
import { TakeStrip } from '#widgets/voice-recorder/take-strip.tsx';
import { startTake, type Take } from '#widgets/voice-recorder/take.ts';

/**
 * Counted from the opening of the dialog, pauses included. At the limit the take is sent as it
 * stands, not thrown away.
 */
const LONGEST_TAKE_MS = 3 * MINUTE_MS;
/**
 * Decides only which caption shows, not what is recorded.
 */
const SPEAKING_LEVEL = 0.3;

type Spoken = { recording: Blob; words: string } | 'no-microphone';

/** Takes the key for itself, unless someone is typing. */
export function useVolumeKey(key: 'AudioVolumeUp' | 'AudioVolumeDown', run: () => unknown): void {
  // Holds the run of the latest render, so the listener sees current state without being added
  // anew each time.
  const latest = useRef(run);
  latest.current = run;
  useEffect(() => {
    function onKeyDown(event: KeyboardEvent) {
      const isTyping =
        event.target instanceof Element && event.target.matches('input, textarea, select, [contenteditable]');
      // A held key repeats its event; only the first one counts.
      if (event.key !== key || event.repeat || isTyping) return;
      event.preventDefault();
      event.stopPropagation();
      latest.current();
    }
    // Listening in the capture phase gets the key before handlers on inner elements do.
    document.addEventListener('keydown', onKeyDown, true);
    return () => document.removeEventListener('keydown', onKeyDown, true);
  }, [key]);
}

const startingText = () => lang('Starting mic…', 'Inawasha maikrofoni…');

function Caption({ take }: { take: Take | undefined }) {
  if (!take) return <>{startingText()}</>;
  if (take.isPaused.value) {
    return (
      <>
        {lang(
          'Paused — tap Resume to continue, or Send when finished.',
          'Imesitishwa — gusa Endelea, au Tuma ukimaliza.',
        )}
      </>
    );
  }
  const isHeard = take.level.value > SPEAKING_LEVEL;
  return (
    <>{isHeard ? lang('Hearing you…', 'Nakusikia…') : lang('Speak now — I’m listening', 'Ongea sasa — nasikiliza')}</>
  );
}

function PauseButton({ take }: { take: Take | undefined }) {
  const isPaused = take?.isPaused.value ?? false;
  const unsupported = lang(
    'Pause is not supported in this browser. Tap Send when finished.',
    'Kivinjari hiki hakiwezi kusitisha. Gusa Tuma ukimaliza.',
  );
  // While the microphone opens the button is disabled without a reason; the title appears only for
  // a take that cannot pause.
  return (
    <Button
      icon={isPaused ? Play : Pause}
      aria-pressed={isPaused}
      disabled={!take?.togglePause}
      title={take && !take.togglePause ? unsupported : undefined}
      onClick={() => take?.togglePause?.()}
    >
      {isPaused ? lang('Resume', 'Endelea') : lang('Pause', 'Sitisha')}
    </Button>
  );
}

function LiveStage({ opening, close }: { opening: Promise<Take>; close: CloseDialog<Spoken> }) {
  const take = useSignal<Take>();

  /** A stop that comes while the microphone is opening waits for it. */
  async function send() {
    // A failed opening is left to the effect below, which closes with 'no-microphone'.
    const running = await opening.catch(() => undefined);
    // The words are read after the stop has finished, so those recognised up to then are included.
    if (running) close({ recording: await running.stop(), words: running.words.peek() });
  }

  useVolumeKey('AudioVolumeDown', send);
  useEffect(() => {
    opening.then((running) => (take.value = running)).catch(() => close('no-microphone'));
    const limit = setTimeout(() => void send(), LONGEST_TAKE_MS);
    // Keeps the timer from sending once the dialog has gone.
    return () => clearTimeout(limit);
  }, []);

  const footer = (
    <>
      <CancelButton />
      <PauseButton take={take.value} />
      <Button variant="primary" disabled={!take.value} onClick={send}>
        {take.value ? lang('Send', 'Tuma') : startingText()}
      </Button>
    </>
  );
  return (
    <Dialog size="small" title={lang('Listening…', 'Inasikiliza…')} footer={footer}>
      <Text strong block>
        <Caption take={take.value} />
      </Text>
      <TakeStrip
        take={take.value}
        caption={lang('Your words will appear here as you speak…', 'Maneno yako yataonekana hapa unapoongea…')}
      />
    </Dialog>
  );
}

/** Resolves with nothing when the take is cancelled. The microphone is let go however it ends. */
export async function recordSpeech(): Promise<Spoken | undefined> {
  const opening = startTake();
  const spoken = await openDialog<Spoken>((close) => <LiveStage opening={opening} close={close} />);
  // A cancel can come before the microphone is open, so the stop is chained to the promise. A
  // failed opening leaves nothing to stop.
  if (!spoken) opening.then((take) => take.stop()).catch(() => {});
  return spoken;
}
