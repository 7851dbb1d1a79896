/*
 * Lets the person speak text into the letter, with a microphone button and a strip that shows
 * progress. Both draw from one `state` signal, which is handed to the recorder's controller, and
 * both use the same `press`. With no state nothing is going on; otherwise its phase is starting,
 * listening or transcribing. The compose sheet also calls `cancel` when it closes or the sender
 * changes.
 */
import { useSignal } from '@preact/signals';
import { Check, Mic, X } from 'lucide-preact';
import { useEffect, useRef } from 'preact/hooks';
import { lang } from '#core/language.ts';
import { onDemand } from '#shell/on-demand.ts';
import { Button, IconButton } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { TakeStrip } from '#widgets/voice-recorder/take-strip.tsx';
import type { attachToCompose, DictationState } from './dictation.ts';
import type { Alert, Writing } from './writing.ts';

const doneLabel = () => lang('Done', 'Nimemaliza');

export type Dictation = ReturnType<typeof useDictation>;

/** The recorder loads at the first press, and lets go of the microphone when the sheet closes. */
export function useDictation({ editor, alert }: Writing) {
  const state = useSignal<DictationState>();
  const controller = useRef<ReturnType<typeof attachToCompose>>(undefined);
  const cancel = () => controller.current?.dispose();
  // Returns `cancel` as the cleanup, so it runs on unmount. It reads the ref at that moment and so
  // finds a controller made after the first render.
  useEffect(() => cancel, []);

  async function press() {
    const target = { insertAtCaret: editor.insertAtCaret, showAlert: (next?: Alert) => (alert.value = next) };
    // Later presses reuse the controller. If loading yields nothing the ref stays unset, and the
    // next press tries again.
    controller.current ??= (await onDemand(import('./dictation.ts')))?.attachToCompose(target, state);
    // The sheet may have closed during the load, and recording must not start without an editor.
    if (!editor.box.current) return;
    // One button, three meanings: a press while starting cancels, a press with any other state
    // finishes, and a press with no state starts.
    if (state.peek()?.phase === 'starting') cancel();
    else void (state.peek() ? controller.current?.finish() : controller.current?.start());
  }

  return { state, press, cancel };
}

export function DictateButton({ dictation: { state, press } }: { dictation: Dictation }) {
  const phase = state.value?.phase;
  const isLive = phase === 'listening';
  const restingLabel = phase === 'starting' ? lang('Allow mic…', 'Ruhusu maikrofoni…') : lang('Dictate', 'Imla');
  return (
    <IconButton
      icon={Mic}
      variant={isLive ? 'danger' : 'ghost'}
      label={isLive ? doneLabel() : restingLabel}
      aria-pressed={isLive}
      disabled={phase === 'transcribing'}
      onClick={press}
    />
  );
}

export function DictationStrip({ dictation: { state, press, cancel } }: { dictation: Dictation }) {
  // While the microphone is being allowed, the button's label says so and no strip is needed.
  // After that, a `take` means listening, and its absence means the speech is being turned into
  // text, when Done is left out but Cancel stays.
  if (!state.value || state.value.phase === 'starting') return null;
  const { take } = state.value;
  const caption = take
    ? lang(
        'Listening… tap Done on the mic, or Done below.',
        'Inasikiliza… gusa Nimemaliza kwenye maikrofoni, au hapa chini.',
      )
    : lang('Turning speech into polished text…', 'Inageuza sauti kuwa maandishi safi…');
  return (
    <TakeStrip take={take} caption={caption}>
      {take && (
        <Button size="small" icon={Check} onClick={press}>
          {doneLabel()}
        </Button>
      )}
      <IconButton icon={X} size="small" label={WORDS.cancel()} onClick={cancel} />
    </TakeStrip>
  );
}
