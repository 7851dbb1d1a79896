/*
 * Runs a microphone recording from the permission request to the finished blob, publishing level,
 * words and pause state as signals. `startTake` opens one stream that the recorder and the meter
 * share. Meter and speech recognition are extras that end on pause and are built afresh on resume,
 * while the recorder lasts throughout. Stopping ends the extras, waits for the recorder, then
 * frees the microphone.
 */
import { type ReadonlySignal, type Signal, signal } from '@preact/signals';
import { createRecogniser } from './speech-recogniser.ts';

const CHUNK_MS = 250;
const RECORDING_TYPES = ['audio/webm;codecs=opus', 'audio/webm', 'audio/mp4', 'audio/ogg'];

/** One recording that is under way. */
export interface Take {
  /** What the web view has understood so far; stays empty where it cannot. */
  words: ReadonlySignal<string>;
  /** From 0 to 1. */
  level: ReadonlySignal<number>;
  isPaused: ReadonlySignal<boolean>;
  /** Pauses or resumes. Absent where the web view cannot pause. */
  togglePause: (() => void) | undefined;
  /** Lets go of the microphone, and answers what was recorded. */
  stop: () => Promise<Blob>;
}

type Stop = () => unknown;

export const canRecord = () => isSecureContext && !!navigator.mediaDevices && typeof MediaRecorder === 'function';

function startMeter(stream: MediaStream, level: Signal<number>): Stop {
  const audio = new AudioContext();
  const analyser = Object.assign(audio.createAnalyser(), { fftSize: 256 });
  audio.createMediaStreamSource(stream).connect(analyser);
  const bins = new Uint8Array(analyser.frequencyBinCount);
  let frame = requestAnimationFrame(function measure() {
    analyser.getByteFrequencyData(bins);
    // Bins run from 0 to 255; a mean of 40 gives 0.5, and 80 or more gives 1.
    level.value = Math.min(1, bins.reduce((sum, bin) => sum + bin, 0) / bins.length / 80);
    frame = requestAnimationFrame(measure);
  });
  return () => {
    cancelAnimationFrame(frame);
    audio.close().catch(() => {});
  };
}

function startSpeech(words: Signal<string>): Stop | undefined {
  const recogniser = createRecogniser();
  if (!recogniser) return undefined;
  // Each resume starts a new recogniser with no results, so the words understood earlier are kept
  // as a prefix.
  const beforePause = words.peek();
  recogniser.interimResults = recogniser.continuous = true;
  recogniser.onresult = ({ results }) => {
    // Rebuilt from the whole result list, so a revised interim phrase replaces its earlier wording
    // instead of being appended.
    words.value = [beforePause, ...Array.from(results, (result) => result[0]?.transcript.trim())].join(' ').trim();
  };
  recogniser.start();
  return () => recogniser.stop();
}

/** A recording goes on without its meter or its live words. */
function optional(start: () => Stop | undefined): Stop | undefined {
  try {
    return start();
  } catch {
    return undefined;
  }
}

function record(stream: MediaStream) {
  const mimeType = RECORDING_TYPES.find((type) => MediaRecorder.isTypeSupported(type));
  const recorder = new MediaRecorder(stream, { mimeType });
  const chunks: Blob[] = [];
  recorder.addEventListener('dataavailable', ({ data }) => chunks.push(data));
  // Listening begins before the recorder starts, so a stop event that comes before `finish` is
  // called still settles this promise.
  const stopped = new Promise((resolve) => recorder.addEventListener('stop', resolve));
  recorder.start(CHUNK_MS);
  async function finish(): Promise<Blob> {
    if (recorder.state !== 'inactive') recorder.stop();
    // The recorder delivers its last chunk before its stop event, so `chunks` is complete after
    // this wait.
    await stopped;
    return new Blob(chunks, { type: mimeType ?? 'audio/webm' });
  }
  return { recorder, finish };
}

/** Rejects as the web view does, with `NotAllowedError` when the person refuses the microphone. */
export async function startTake(): Promise<Take> {
  const stream = await navigator.mediaDevices.getUserMedia({ audio: true });
  const release = () => stream.getTracks().forEach((track) => track.stop());
  try {
    const { recorder, finish } = record(stream);
    const [words, level, isPaused] = [signal(''), signal(0), signal(false)];
    const startExtras = () => [optional(() => startMeter(stream, level)), optional(() => startSpeech(words))];
    const extras = startExtras();
    function stopExtras() {
      // `splice(0)` empties the list as it hands over the entries, so stopping while paused does
      // not end the same extras twice.
      for (const stopExtra of extras.splice(0)) stopExtra?.();
      level.value = 0;
    }
    function togglePause() {
      if (recorder.state === 'recording') {
        recorder.pause();
        stopExtras();
      } else if (recorder.state === 'paused') {
        recorder.resume();
        extras.push(...startExtras());
      }
      isPaused.value = recorder.state === 'paused';
    }
    function stop() {
      stopExtras();
      return finish().finally(release);
    }
    return {
      words,
      level,
      isPaused,
      togglePause: typeof recorder.pause === 'function' ? togglePause : undefined,
      stop,
    };
  } catch (error) {
    // With no take returned, the caller would have no means to free the microphone.
    release();
    throw error;
  }
}
