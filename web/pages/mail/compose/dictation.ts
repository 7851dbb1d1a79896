/*
 * Turns one spoken take into paragraphs at the letter's caret. Control runs from start, which
 * opens the microphone, through finish, which stops the take, to writeDown, which has the
 * recording transcribed and then inserts the text or shows an alert. All of it shares one signal,
 * empty while idle. Each step that waits compares the signal with the very object it stored there,
 * so a result that arrives after dispose, or during a newer run, is dropped.
 */
import { signal } from '@preact/signals';
import { MINUTE_MS } from '#contract/durations.ts';
import { fieldsOf } from '#contract/fields.ts';
import { blobToBase64 } from '#core/files/base64.ts';
import { lang } from '#core/language.ts';
import { escapeHtml } from '#core/outside-text/escape-html.ts';
import { isPassing, mapResult, type Result } from '#core/requests/request.ts';
import { WORDS } from '#ui/common-words.ts';
import { canRecord, startTake, type Take } from '#widgets/voice-recorder/take.ts';
import { errorCode, failWith, mailCall } from '../session/mail-call.ts';
import { mailPlugin } from '../shell/mail-shell.ts';
import { openAppSettings, requestMicrophone } from '../shell/microphone.ts';
import type { Alert } from './writing.ts';

/** Absent while nothing is being dictated. */
export interface DictationState {
  phase: 'starting' | 'listening' | 'transcribing';
  /**
   * Set only while listening. Because of that, finish does nothing in the other phases.
   */
  take?: Take;
}

export interface DictationTarget {
  insertAtCaret: (html: string) => void;
  /** Is given nothing when the alert should go. */
  showAlert: (alert?: Alert) => void;
}

/**
 * A take that is still running after this long is finished by the timer, and what was said until
 * then is transcribed, not thrown away.
 */
const MAX_MS = 2 * MINUTE_MS;
/**
 * In bytes. A smaller recording counts as silence and is not sent, which leaves the words heard on
 * the device as the only source.
 */
const SMALLEST_RECORDING = 64;

/**
 * The codes come from the server as well as from this module. Those without a case of their own,
 * such as audio_read_failed, get the general text at the end.
 */
function failureText(code: string): string {
  switch (code.trim()) {
    case 'transcript_or_audio_required':
    case 'transcription_empty':
      return lang('Nothing captured. Try again.', 'Hakuna kilichosikika. Jaribu tena.');
    case 'audio_unsupported':
      return lang(
        'Voice recording is not available for AI yet. Try Chrome, or type the message.',
        'Rekodi ya sauti bado haipatikani kwa AI. Jaribu Chrome, au andika ujumbe.',
      );
    case 'audio_too_large':
      return lang('That recording was too long. Try a shorter take.', 'Rekodi ilikuwa ndefu mno. Jaribu fupi zaidi.');
    case 'transcription_unavailable':
    case 'rate_limited':
      return lang(
        'Dictation is busy or offline. Type for now, or try again shortly.',
        'Imla haipatikani kwa sasa. Andika, au jaribu tena baadaye kidogo.',
      );
    case 'mic_denied':
      return lang(
        'Microphone is off. Tap Enable microphone to allow it, or type the message.',
        'Maikrofoni imezimwa. Gusa Washa maikrofoni kuiruhusu, au andika ujumbe.',
      );
    case 'mic_unavailable':
      return lang(
        'No microphone found. Plug one in, or type the message.',
        'Hakuna maikrofoni. Chomeka moja, au andika ujumbe.',
      );
    default:
      return lang(
        'Could not turn speech into text. Try again, or type.',
        'Imeshindwa kugeuza sauti kuwa maandishi. Jaribu tena, au andika.',
      );
  }
}

/**
 * Blank lines part the paragraphs and single line breaks become br, so "a\nb\n\nc" gives two divs,
 * the first holding a<br>b. Escaping has to come before the br is put in, or the tag itself would
 * show up as text.
 */
const paragraphsOf = (text: string) =>
  text
    .split(/\n{2,}/)
    .map((paragraph) => `<div>${escapeHtml(paragraph).replaceAll('\n', '<br>') || '<br>'}</div>`)
    .join('');

/** A take, or the code of why there is none. */
async function openMicrophone(): Promise<Take | string> {
  if (!canRecord()) return 'mic_unavailable';
  // Only a plain denial ends here. With other answers startTake makes the attempt, and its
  // rejection is turned into one of the same two codes.
  if ((await requestMicrophone()) === 'denied') return 'mic_denied';
  return startTake().catch((error: unknown) =>
    fieldsOf(error).name === 'NotAllowedError' ? 'mic_denied' : 'mic_unavailable',
  );
}

async function transcribe(recording: Blob, hint: string): Promise<Result<string>> {
  // False when the recording is too small. Spreading false into the body below adds no keys, so
  // the request then carries the hint alone.
  const audio = recording.size >= SMALLEST_RECORDING && {
    audioBase64: await blobToBase64(recording),
    audioMimeType: recording.type,
  };
  if (!audio && !hint) return failWith('transcript_or_audio_required');
  const body = { locale: lang('en', 'sw'), transcriptHint: hint || undefined, ...audio };
  const result = mapResult(
    await mailCall('POST /mail/ai/transcribe', { body }),
    ({ transcript }) => transcript?.trim() ?? '',
  );
  // A successful answer without words becomes a failure here, so the caller does not put an empty
  // paragraph into the letter.
  return result.ok && !result.data ? failWith('transcription_empty') : result;
}

/** Each step checks that the state is still the one it set: anything else means that it was cancelled. */
export function attachToCompose({ insertAtCaret, showAlert }: DictationTarget, state = signal<DictationState>()) {
  let timer = 0;

  // When the settings did open, the user has to start dictation again after coming back. Otherwise
  // the microphone is asked for again at once.
  async function retryMicOrSettings() {
    showAlert();
    if (!(await openAppSettings())) await start();
  }

  function showRefusal(code: string) {
    const label = mailPlugin().openAppSettings
      ? lang('Open settings', 'Fungua mipangilio')
      : lang('Enable microphone', 'Washa maikrofoni');
    // For refusals other than mic_denied the action is false, and the alert comes without a
    // button.
    showAlert({
      text: failureText(code),
      action: code === 'mic_denied' && { id: 'cMicEnable', label, run: retryMicOrSettings },
    });
  }

  async function start() {
    // A second start during any phase is ignored, so two takes cannot run side by side.
    if (state.peek()) return;
    showAlert();
    const starting = (state.value = { phase: 'starting' });
    const take = await openMicrophone();
    // Dictation was cancelled while the microphone was being opened. A take that arrives now has
    // no owner and must be stopped here, or it would go on recording.
    if (state.peek() !== starting) return void (typeof take === 'string' || take.stop());
    state.value = typeof take === 'string' ? undefined : { phase: 'listening', take };
    if (typeof take === 'string') showRefusal(take);
    else timer = window.setTimeout(() => void finish(), MAX_MS);
  }

  // Takes the promise of the recording, not the blob, so that a retry can read the same sound
  // again.
  async function writeDown(recording: Promise<Blob>, words: string) {
    const transcribing = (state.value = { phase: 'transcribing' });
    // The catch covers a recording that could not be finished as well as a throw inside
    // transcribe. Without it the state would stay at transcribing and block each later start.
    const result = await recording.then((sound) => transcribe(sound, words)).catch(() => failWith('audio_read_failed'));
    if (state.peek() !== transcribing) return;
    // Cleared before the alert is shown, since its retry button works only while the state is
    // empty.
    state.value = undefined;
    if (result.ok) return insertAtCaret(paragraphsOf(result.data));
    // Nobody should have to say it all again because the connection dropped.
    const action = isPassing(result) && { id: 'cDictateRetry', label: WORDS.retry(), run: retry };
    showAlert({ text: failureText(errorCode(result)), action });

    // Does nothing when a new dictation has begun in the meantime, whose state it would otherwise
    // overwrite.
    function retry() {
      showAlert();
      return state.peek() ? undefined : writeDown(recording, words);
    }
  }

  async function finish() {
    const take = state.peek()?.take;
    if (!take) return;
    clearTimeout(timer);
    await writeDown(take.stop(), take.words.peek());
  }

  // Emptying the state is what cancels a pending start or transcription. The sound of a take
  // stopped here is not used.
  function dispose() {
    clearTimeout(timer);
    void state.peek()?.take?.stop();
    state.value = undefined;
  }

  return {
    get phase() {
      return state.peek()?.phase ?? 'idle';
    },
    start,
    finish,
    dispose,
  };
}
