/*
 * Records a voice note in the inbox. RecordButton asks for the microphone and hands the running
 * take to its parent, which is expected to show VoiceBar with it. VoiceBar counts the seconds,
 * stops the take on sending or at the time limit, and passes the sound on as a file through onEnd.
 */
import { useSignal } from '@preact/signals';
import { Mic, Send } from 'lucide-preact';
import { useEffect, useRef } from 'preact/hooks';
import { lang } from '#core/language.ts';
import { Button, IconButton } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { TakeStrip } from '#widgets/voice-recorder/take-strip.tsx';
import { canRecord, startTake, type Take } from '#widgets/voice-recorder/take.ts';

const LONGEST_SECONDS = 300;
const ENDINGS = new Map([
  ['audio/mp4', 'm4a'],
  ['audio/ogg', 'ogg'],
]);

function voiceFile(sound: Blob): File {
  // The type may carry a codec, which is cut off: 'audio/ogg;codecs=opus' becomes 'audio/ogg' and
  // the file ends in .ogg. A type that ENDINGS does not list gets .webm.
  const [type = 'audio/webm'] = sound.type.split(';');
  const ending = ENDINGS.get(type) ?? 'webm';
  return new File([sound], `voice-${Date.now()}.${ending}`, { type });
}

export function RecordButton({ onStarted }: { onStarted: (take: Take) => void }) {
  const isShown = useRef(true);
  useEffect(() => () => void (isShown.current = false), []);

  async function start(): Promise<unknown> {
    if (!canRecord())
      return toast(
        lang('Voice recording not supported in this browser', 'Kivinjari hiki hakiwezi kurekodi sauti'),
        'error',
      );
    const take = await startTake().catch(() => undefined);
    if (!take) return toast(lang('Microphone access denied', 'Ruhusa ya maikrofoni imekataliwa'), 'error');
    // The button may have left the screen while the browser was asking for permission. The take is
    // then stopped, or the microphone would stay open with no bar to end it.
    return isShown.current ? onStarted(take) : take.stop();
  }
  return (
    <IconButton size="small" icon={Mic} label={lang('Record a voice note', 'Rekodi ujumbe wa sauti')} onClick={start} />
  );
}

/** Ends with the note to send, or with nothing when it is cancelled. Leaving lets go of the microphone. */
export function VoiceBar({ take, onEnd }: { take: Take; onEnd: (note?: File) => unknown }) {
  const seconds = useSignal(0);

  async function finish() {
    const sound = await take.stop();
    // An empty recording ends like a cancelled one, with no file.
    onEnd(sound.size > 0 ? voiceFile(sound) : undefined);
  }

  useEffect(() => {
    const timer = setInterval(() => {
      seconds.value += 1;
      // The equality holds for one tick only, so the limit calls finish once although the timer
      // runs on until the bar leaves.
      if (seconds.value === LONGEST_SECONDS) void finish();
    }, 1000);
    // Cancel only calls onEnd, so it is this cleanup that stops the take; the parent has to remove
    // the bar for that. After finish it calls stop a second time.
    return () => {
      clearInterval(timer);
      void take.stop();
    };
  }, [take]);

  return (
    <TakeStrip take={take} caption={lang('Recording…', 'Inarekodi…')}>
      <span id="sm-voice-timer">{`${Math.floor(seconds.value / 60)}:${String(seconds.value % 60).padStart(2, '0')}`}</span>
      <Button size="small" variant="ghost" onClick={() => onEnd()}>
        {WORDS.cancel()}
      </Button>
      <IconButton
        size="small"
        variant="primary"
        icon={Send}
        label={lang('Send the voice note', 'Tuma ujumbe wa sauti')}
        onClick={finish}
      />
    </TakeStrip>
  );
}
